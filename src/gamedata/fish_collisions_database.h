// Sizes of the species and positions of their mouths. The server needs them to move fish, as it has no drawings. The
// client doesn't use them.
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
    Pair CollisionOffset, CollisionSize, MouthOffset; // world units at scale 1; offsets from the middle of the body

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

    void Generate(); // takes the values of each species from its drawing

private:
    const FishDatabase& _fishDB;
};

}
