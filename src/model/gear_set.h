// What a player wears: one piece of gear a slot. A new slot begins here: the compiler names the other places that need
// it, and the check of the game data what the sheets lack.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

// Each slot is named by the type of goods that fits. Their order is that of the messages, so a new one comes last.
inline constexpr std::array GEAR_SLOTS{GoodsType::Boat, GoodsType::Fisher, GoodsType::Gloves,
                                       GoodsType::Hat,  GoodsType::Reel,   GoodsType::Rod};

constexpr bool IsGear(GoodsType type) { return std::ranges::find(GEAR_SLOTS, type) != GEAR_SLOTS.end(); }

// Something for each slot: worn[GoodsType::Hat]. A type that is no gear does not compile.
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
