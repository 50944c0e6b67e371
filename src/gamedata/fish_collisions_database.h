// Outlines of the species, for whoever moves fish without drawing them. The client reads none of it.
#pragma once

#include "engine/vector.h"
#include "gamedata/config_table.h"

namespace tidewake {

class FishDatabase;

struct FishCollisionConfig {
    struct Pair : Vec2 {
        template<class Visitor> void Fields(Visitor& field) {
            field("x", X);
            field("y", Y);
        }
    };

    std::string Id;
    Pair CollisionOffset, CollisionSize, MouthOffset; // world units from the middle of the body, at a scale of 1

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("CollisionOffset", CollisionOffset);
        field("CollisionSize", CollisionSize);
        field("MouthOffset", MouthOffset);
    }
};

class FishCollisionsDatabase : public ConfigTable<FishCollisionConfig> {
public:
    explicit FishCollisionsDatabase(const FishDatabase& fishDB)
        : ConfigTable("FishCollisions", "_fishCollisionConfig", false)
        , _fishDB(fishDB) {}
    const FishCollisionConfig* GetConfig(std::string_view fishId) const { return Find(fishId); }

    void Generate(); // measures the drawing of every species

private:
    const FishDatabase& _fishDB;
};

}
