// What a player has equipped: one piece of gear in each slot. To add a slot, begin here. The compiler then names the
// other places that need it, and the check of the game data names what is missing in the tables in data/. Two places
// are easy to forget: data/Chest.tsv lists the types of gear in each chest, and fishing/fisher/fisher_controller.cpp
// shows what a player wears.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

// Each slot is named after the type of goods that fits into it. Messages use the same order, so add new slots at the
// end.
inline constexpr std::array GEAR_SLOTS{GoodsType::Boat, GoodsType::Fisher, GoodsType::Gloves,
                                       GoodsType::Hat,  GoodsType::Reel,   GoodsType::Rod};

constexpr bool IsGear(GoodsType type) { return std::ranges::find(GEAR_SLOTS, type) != GEAR_SLOTS.end(); }

// One value for each slot, as in worn[GoodsType::Hat]. A type that isn't gear doesn't compile.
template<class T> class GearSet {
    struct Slot {
        constexpr Slot(GoodsType type) __attribute__((diagnose_if(!IsGear(type), "no slot takes such goods", "error")))
            : Place(size_t(std::ranges::find(GEAR_SLOTS, type) - GEAR_SLOTS.begin())) {}
        size_t Place;
    };

public:
    T& operator[](Slot slot) { return _values.at(slot.Place); }
    const T& operator[](Slot slot) const { return _values.at(slot.Place); }
    auto begin() { return _values.begin(); }
    auto begin() const { return _values.begin(); }
    auto end() { return _values.end(); }
    auto end() const { return _values.end(); }

    bool operator==(const GearSet&) const = default;

private:
    std::array<T, GEAR_SLOTS.size()> _values{};
};

}
