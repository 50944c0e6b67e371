// What a player wears: one piece of gear in each slot. Whatever there is six of, from the messages to the screens, goes
// by the one list of slots here.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

// A slot goes by the type of the goods that fit. This is their order in messages and wherever they are listed.
inline constexpr std::array GEAR_SLOTS{GoodsType::Boat, GoodsType::Fisher, GoodsType::Gloves,
                                       GoodsType::Hat,  GoodsType::Reel,   GoodsType::Rod};

constexpr bool IsGear(GoodsType type) { return std::ranges::find(GEAR_SLOTS, type) != GEAR_SLOTS.end(); }

// One value a slot, found by its name: worn[GoodsType::Hat]. What is no gear does not compile.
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
