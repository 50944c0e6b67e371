// What a player owns: as the server keeps it, and as the client shows it.
#pragma once

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/crc.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "server/store.h"

#include <ostream>

namespace tidewake {

struct Books {
    int64_t Coins = 0, Shrimp = 0, XP = 0;
    int64_t Fish = 0; // that the book counts; only the server's

    bool operator==(const Books& other) const {
        return std::tie(Coins, Shrimp, XP) == std::tie(other.Coins, other.Shrimp, other.XP);
    }
    friend std::ostream& operator<<(std::ostream& to, const Books& books) {
        return to << books.Coins << " coins, " << books.Shrimp << " shrimp, " << books.XP << " XP, " << books.Fish
                  << " fish";
    }

    // Of the only player in this folder's database
    static Books Kept(const std::string& folder) {
        server::Store kept(folder + "/server.db");
        auto number = [&](const char* sql, std::initializer_list<server::Value> values = {}) {
            return kept.Select(sql, values)[0].Number(0);
        };
        constexpr const char* AMOUNT = "SELECT SUM(amount) FROM goods WHERE type = ? AND id = ?";
        return {number(AMOUNT, {int(GoodsType::Loot), int(LootID::Coin)}),
                number(AMOUNT, {int(GoodsType::Bait), CRC::CRC16("baitShrimp")}), number("SELECT SUM(xp) FROM users"),
                number("SELECT SUM(count) FROM fish_book")};
    }
    static void Give(const std::string& folder, int coins) { // while the player is away
        server::Store(folder + "/server.db")
            .Change("INSERT OR REPLACE INTO goods SELECT uid, ?, ?, ? FROM users",
                    {int(GoodsType::Loot), int(LootID::Coin), coins});
    }
    static Books Shown(GameContext& game) {
        const PlayerGoodsManager& goods = game.Player().GoodsManager();
        return {goods.Get(GoodsType::Loot, uint16_t(LootID::Coin)).Amount,
                goods.Get(GoodsType::Bait, CRC::CRC16("baitShrimp")).Amount, game.Player().LevelManager().GetXP()};
    }
};

}
