// Outlines of the species, for whoever moves fish without drawing them. The client reads none of it.
#pragma once

#include "engine/vector.h"
#include "gamedata/fish_database.h"

namespace tidewake {

struct FishCollisionConfig {
    struct Pair : Vec2 {
        template<class Visitor> void Fields(Visitor& field) {
            field("x", X);
            field("y", Y);
        }
    };

    std::string Id;
    Pair CollisionOffset, CollisionSize, MouthOffset; // world units from the middle of the body

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("CollisionOffset", CollisionOffset);
        field("CollisionSize", CollisionSize);
        field("MouthOffset", MouthOffset);
    }
};

class FishCollisionsDatabase {
public:
    const char* GetConfigName() const { return "FishCollisions"; }
    const std::vector<FishCollisionConfig>& GetConfigs() const { return _fishCollisionConfig; }

    template<class Visitor> void Fields(Visitor& field) { field("_fishCollisionConfig", _fishCollisionConfig); }

private:
    std::vector<FishCollisionConfig> _fishCollisionConfig;
};

}
