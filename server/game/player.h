// One player in a room, and everything that doesn't affect the others. The client is told of all changes.
#pragma once

#include "protocol/wire_table.h"
#include "server/game/chest_slots.h"
#include "server/game/mission_book.h"

namespace tidewake::server {

inline std::vector<wire::SyncGoodsItem> ToNet(const GoodsInventory& goods) {
    std::vector<wire::SyncGoodsItem> items;
    for (const GoodsItem& item : goods) items.emplace_back(uint8_t(item.GoodsType), item.ID, item.Amount);
    return items;
}

const GameModeConfig& ModeOf(const GameStageConfig& stage, const GameDatabases& tables);

class Player {
public:
    static constexpr uint32_t ALL_TUTORIALS = [] {
        uint32_t all = 0;
        for (TutorialID id : EnumUtil::Values<TutorialID>())
            if (id != TutorialID::None) all |= 1u << int(id);
        return all;
    }();
    using Kits = std::vector<const NetworkKitData*>;

    // A visitor has followed a friend to a stage that is closed to the player, or back to the tutorial.
    Player(const ServerData& data, const GameStageConfig& stage, std::string uid, bool isVisitor = false);

    const std::string Uid;
    const bool HasBaitMultiplier;
    bool IsSimulated = false, IsOnBoards = true;
    server::Profile Profile;
    ChestSlots Chests;
    MissionBook Missions;
    uint32_t TutorialStates; // bit n: the tutorial with number n is completed
    uint16_t Prize = 0;      // the last chest won, while it waits for a slot and the player may be asked about it
    ByteWriter Out;          // messages that the room's next Flush sends

    template<class Create> void Tell(Create create) { WriteTable(Out, create); }
    void Tick();            // whatever depends on the time
    void TellNews();        // the amounts of all goods that have changed
    void TellPossessions(); // all of them, after the player has joined
    bool MayChat() const;
    uint16_t BaitMultiplier() const { return HasBaitMultiplier ? Profile.BaitMultiplier() : 1; }
    void UpdateScores(const FishConfig& fish);
    void BringScores(); // from the tutorial to this game mode, which has its own leaderboards

    // player_gear.cpp
    void TellGear(GoodsType type); // all that the player has of this type
    void TellKits(const Kits& kits);
    Kits OwnKits() const;
    Kits WornKits() const;
    void ActOnKit(KitAction action, uint64_t kit);

    // player_fish_book.cpp
    void TellFishBook(); // all of it
    void UpgradeFish(uint16_t species);
    void TellCollections();
    void RedeemCollection(Element element, Rarity rarity);

    // player_shop.cpp
    void BuyProduct(uint16_t product);
    void TellKitOffers();
    bool AsksForKitOffers = false; // answered once per frame, because they take long to look up
    void RewardAdView(uint16_t placement, uint16_t product);

    // player_gifts.cpp
    void MaybeGivePass();
    void CheckIn();

    // player_chests.cpp
    void TellChestSlots();
    void ActOnChestSlot(int slot, SlotAction action);
    void SkipChestTimer(int slot, uint16_t placement);
    void OpenChest(uint16_t id); // one that has no lock

    // player_missions.cpp
    void Count(const Deed& deed);
    void CountCatch(const FishConfig& fish, float scale, int coins, Deed deed); // the deed describes the bait
    void TellMissions();                                                        // all, after measuring them again
    void RedeemMission(uint16_t mission);

    // player_mail.cpp
    static void SendMail(Store& store, const std::string& uid, const std::string& text, const GoodsInventory& gift);
    void OpenMail(const std::string& id);

    // player_lessons.cpp
    static uint32_t LessonsOf(const ServerData& data, const std::string& uid); // those completed, as bits
    bool HasCompleted(TutorialID id) const { return TutorialStates >> int(id) & 1; }
    void CompleteLesson(int lesson);
    void TellLessons();

private:
    static int64_t Today();                  // days since 1970
    void TellBoard(const std::string& name); // that this leaderboard has changed
    void TellMissions(const MissionBook::Missions& missions);
    void TellGoods(GoodsType type, const GoodsInventory& goods);
    void TellKitInventory(const Kits& kits);
    void ReceiveKit(uint64_t kit);
    void TellGone(uint64_t kit);
    // The client has already applied what is refused: corrects its balance, and whether it owns the kit.
    void RefuseKit(uint64_t kit, const GoodsItem& price);
    void TellFishBook(const std::vector<FishBookEntryProfile>& fishes);
    flatbuffers::Offset<wire::RedeemedRating> NextRatings(flatbuffers::FlatBufferBuilder& b) const;
    void BuyOfferedKit(const ProductConfig& product);
    void TellBought(uint16_t product, const GoodsInventory& reward, uint64_t kit = 0);
    void DrawKitOffers();
    bool CountAdView(uint16_t placement); // false if today's limit was already reached
    void GiveChest(uint16_t id);          // gives its contents

    const ServerData& _data;
    const GameStageConfig& _stage;
    const GameModeConfig& _mode;
    int64_t _checkedIn = 0;             // the day of the last check-in
    std::optional<double> _tellScoreAt; // again, for clients that fetched the score too recently to do so now
};

}
