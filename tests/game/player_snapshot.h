// Everything that a player has, item by item, as the servers have stored it or as the client shows it.
#pragma once

#include "accounts_services/friends/social_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "backend/mailbox_manager.h"
#include "economy/chests/player_chest_slots_manager.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "economy/missions/mission_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "server/store.h"

namespace tidewake {

struct PlayerSnapshot : std::map<std::string, std::string> {
    // Gear with an id above "newest" is only counted, because the contents of chests are random.
    static PlayerSnapshot Kept(const std::string& folder, const std::string& uid, uint64_t newest) {
        PlayerSnapshot kept;
        server::Store store(folder + "/server.db");
        for (const server::Row& row : store.Select("SELECT id, effects || attributes FROM kits WHERE uid = ?", {uid}))
            kept.AddGear(uint64_t(row.Number(0)), newest, row.Text(1));
        for (const server::Row& row : store.Select(R"(
SELECT 'goods ' || type || ' ' || id, amount FROM goods WHERE uid = ?1 AND amount > 0 UNION ALL
SELECT 'worn ' || slot, kit FROM worn WHERE uid = ?1 UNION ALL
SELECT 'fish ' || species, count || ' of level ' || level FROM fish_book WHERE uid = ?1 UNION ALL
SELECT 'collection ' || collection, rating FROM collections JOIN users USING (uid) WHERE uid = ?1 AND stage = last_stage
UNION ALL
SELECT 'chest ' || slot, chest || ' in state ' || status FROM chest_slots WHERE uid = ?1 AND status > 0 UNION ALL
SELECT 'mission ' || mission, redeemed FROM missions WHERE uid = ?1 AND redeemed > 0 UNION ALL
SELECT 'friend ' || friend, '' FROM friends WHERE uid = ?1 UNION ALL
SELECT 'sign-in ' || provider, '' FROM providers WHERE uid = ?1 UNION ALL
SELECT 'mails', COUNT(*) FROM inbox WHERE uid = ?1 UNION ALL
SELECT 'bait', bait || ' x ' || multiplier FROM players WHERE uid = ?1 UNION ALL
SELECT 'experience', xp FROM users WHERE uid = ?1 UNION ALL
SELECT 'name', name FROM users WHERE uid = ?1 UNION ALL
SELECT 'stage', last_stage FROM users WHERE uid = ?1)",
                                                   {uid}))
            kept[row.Text(0)] = row.Text(1);
        return kept;
    }
    static PlayerSnapshot Shown(GameContext& game, uint64_t newest) {
        PlayerSnapshot shown;
        PlayerContext& mine = game.Player();
        auto number = [](auto value) { return std::to_string(int64_t(value)); };
        for (const GoodsItem& item : mine.GoodsManager().Granted())
            if (int amount = mine.GoodsManager().Get(item.GoodsType, item.ID).Amount)
                shown["goods " + number(item.GoodsType) + " " + number(item.ID)] = number(amount);
        for (auto& [id, kit] : game.KitManager().GetInventory()) {
            std::string effects;
            for (const Effect& effect : kit->Effects())
                effects += number(effect.Config->HashedID()) + ":" + number(effect.Level) + " ";
            int marks = int(kit->IsNew()) | 2 * int(kit->HasAttribute(KitAttributeFlag::Favorite));
            shown.AddGear(id, newest, effects + number(marks));
        }
        if (const KitLoadout* loadout = game.KitManager().GetMyLoadout())
            for (GoodsType slot : GEAR_SLOTS) shown["worn " + number(slot)] = number(loadout->ToNetwork()[slot]);
        for (const FishConfig& fish : game.Databases().FishDB().GetConfigs())
            if (auto entry = mine.FishBook().GetByHashedId(fish.HashedId()); entry.Scale > 0)
                shown["fish " + number(entry.HashedId)] = number(entry.Count) + " of level " + number(entry.Level);
        for (const MicroCollection& collection : mine.MicroCollection().Collections())
            if (collection.NextRedeemRating != Rating::D)
                shown["collection " +
                      number(int(collection.Element) ? 16 + int(collection.Element) : int(collection.Rarity))] =
                    number(collection.NextRedeemRating);
        for (auto& [index, slot] : mine.ChestSlotsManager().GetSlots())
            if (!slot.Is(SlotStatus::Empty))
                shown["chest " + number(index)] = number(slot.Chest.ID) + " in state " + number(slot.Status);
        for (const Mission* mission : game.MissionManager().GetMissions())
            if (mission->RedeemedLevel)
                shown["mission " + number(mission->Config.HashedID())] = number(mission->RedeemedLevel);
        for (const Friend& known : game.SocialManager().GetFriends()) shown["friend " + known.Uid] = "";
        for (const std::string& id : CloudAuthHelper::GetProviderIds()) shown["sign-in " + id] = "";
        if (CloudAuthHelper::IsCurrentAccountLinkedToEmail()) shown["sign-in password"] = "";
        shown["mails"] = number(game.Backend().MailboxManager()->GetMessagesCount());
        if (BoatEntity* boat = game.GameplayManager().PlayerBoat(); boat && boat->Hook())
            shown["bait"] =
                number(boat->Hook()->Bait().HashedId()) + " x " + number(mine.BaitManager().BaitMultiplier());
        shown["experience"] = number(mine.LevelManager().GetXP());
        shown["name"] = game.Backend().CurrentUser()->PlayerName;
        shown["stage"] = game.GameParameters().GameStageConfig.Id;
        return shown;
    }

    std::string Changes(const PlayerSnapshot& to) const { // one line per difference; empty if there are none
        std::string changes;
        auto state = [](const PlayerSnapshot& in, const std::string& what) {
            return in.contains(what) ? in.at(what) : "none";
        };
        PlayerSnapshot all = *this;
        all.insert(to.begin(), to.end());
        for (auto& [what, any] : all)
            if (std::string before = state(*this, what), now = state(to, what); before != now)
                changes += "\n  " + what + ": " + now + " instead of " + before;
        return changes;
    }

private:
    void AddGear(uint64_t id, uint64_t newest, const std::string& state) {
        id <= newest ? (*this)["gear " + std::to_string(id)] = state : (*this)["new gear"] += "+";
    }
};

}
