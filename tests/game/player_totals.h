// What a player owns, as the server has stored it or as the client shows it.
#pragma once

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/crc.h"
#include "economy/chests/player_chest_slots_manager.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/gear/kit_manager.h"
#include "server/store.h"

#include <ostream>

namespace tidewake {

struct PlayerTotals {
    int64_t Coins = 0, Cash = 0, Baits = 0, Passes = 0, Gear = 0, XP = 0, Chests = 0;
    int64_t Fish = 0; // fish in the fish book; upgrades use them up, and Shown() leaves this 0

    bool operator==(const PlayerTotals& other) const {
        return std::tie(Coins, Cash, Baits, Passes, Gear, XP, Chests) ==
               std::tie(other.Coins, other.Cash, other.Baits, other.Passes, other.Gear, other.XP, other.Chests);
    }
    friend std::ostream& operator<<(std::ostream& to, const PlayerTotals& totals) {
        return to << totals.Coins << " coins, " << totals.Cash << " cash, " << totals.Baits << " baits, "
                  << totals.Passes << " passes, " << totals.Gear << " pieces of gear, " << totals.XP << " XP, "
                  << totals.Chests << " chests, " << totals.Fish << " fish";
    }

    // Reads what is stored in this folder's database, by default for its only player.
    static PlayerTotals Kept(const std::string& folder, const std::string& uid = "%") {
        server::Store kept(folder + "/server.db");
        auto number = [&](server::Query query, std::initializer_list<server::Value> values = {}) {
            return kept.Select(query, values)[0].Number(0);
        };
        auto amount = [&](GoodsType type, uint16_t id) {
            return number("SELECT SUM(amount) FROM goods WHERE type = ? AND id = ? AND uid LIKE ?",
                          {int(type), id, uid});
        };
        return {amount(GoodsType::Loot, uint16_t(LootID::Coin)),
                amount(GoodsType::Loot, uint16_t(LootID::Cash)),
                number("SELECT SUM(amount) FROM goods WHERE type = ? AND uid LIKE ?", {int(GoodsType::Bait), uid}),
                amount(GoodsType::License, uint16_t(LicenseID::AdventureVIP)),
                number("SELECT COUNT(*) FROM kits WHERE uid <> '' AND uid LIKE ?", {uid}),
                number("SELECT SUM(xp) FROM users WHERE uid LIKE ?", {uid}),
                number("SELECT COUNT(*) FROM chest_slots WHERE status > 0 AND uid LIKE ?", {uid}),
                number("SELECT SUM(count) FROM fish_book WHERE uid LIKE ?", {uid})};
    }
    // Sets the money of all players, who must be offline.
    static void Give(const std::string& folder, int coins, int cash = 50) {
        server::Store kept(folder + "/server.db");
        for (auto [loot, amount] : {std::pair{LootID::Coin, coins}, {LootID::Cash, cash}})
            kept.Change("INSERT INTO goods (uid, type, id, amount) SELECT uid, ?, ?, ? FROM users WHERE true "
                        "ON CONFLICT DO UPDATE SET amount = excluded.amount",
                        {int(GoodsType::Loot), int(loot), amount});
    }
    static PlayerTotals Shown(GameContext& game) {
        const PlayerGoodsManager& goods = game.Player().GoodsManager();
        auto amount = [&](GoodsType type, uint16_t id) { return goods.Get(type, id).Amount; };
        int64_t baits = 0;
        for (const BaitConfig& bait : game.Databases().BaitDB().GetConfigs())
            baits += amount(GoodsType::Bait, bait.HashedId());
        return {amount(GoodsType::Loot, uint16_t(LootID::Coin)),
                amount(GoodsType::Loot, uint16_t(LootID::Cash)),
                baits,
                amount(GoodsType::License, uint16_t(LicenseID::AdventureVIP)),
                int64_t(game.KitManager().GetInventory().size()),
                game.Player().LevelManager().GetXP(),
                std::ranges::count_if(game.Player().ChestSlotsManager().GetSlots(),
                                      [](auto& slot) { return !slot.second.Is(SlotStatus::Empty); })};
    }
};

}
