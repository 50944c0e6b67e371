// One player in a room: everything about them that doesn't affect the other players. Sends all changes to the player's
// client.
#pragma once

#include "protocol/wire_table.h"
#include "server/game/chest_slots.h"
#include "server/game/mission_tracker.h"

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
    MissionTracker Missions;
    uint32_t TutorialStates; // bit n: the tutorial with number n is completed
    uint16_t Prize = 0;      // chest won while all slots were full, until the player opens or discards it
    ByteWriter Out;          // messages that the room's next Flush sends

    template<class Create> void SendMessage(Create create) { WriteTable(Out, create); }
    void Tick();            // begins a new day after midnight, and sends the message that UpdateScores has delayed
    void SendNewAmounts();  // sends the amounts of all goods that have changed
    void SendPossessions(); // sends all gear and goods, when the player joins
    bool MayChat() const;
    uint16_t BaitMultiplier() const { return HasBaitMultiplier ? Profile.BaitMultiplier() : 1; }
    void UpdateScores(const FishConfig& fish);
    void BringScores(); // enters all of the player's scores on this game mode's leaderboards

    // player_gear.cpp
    void SendGear(GoodsType type); // sends all of the player's gear of this type
    void SendKits(const Kits& kits);
    Kits OwnKits() const;
    Kits WornKits() const;
    void ActOnKit(KitAction action, uint64_t kit);
    bool IsDueForRodLesson() const; // true if the player can afford to upgrade the rod, but hasn't been shown how

    // player_fish_book.cpp
    void SendFishBook(); // sends the whole fish book
    void UpgradeFish(uint16_t species);
    void SendCollections();
    void RedeemCollection(Element element, Rarity rarity);

    // player_shop.cpp
    void BuyProduct(uint16_t product);
    void SendKitOffers();
    // Set when the client requests the offers. They are sent after all messages of the same network frame, and only
    // once, because looking them up takes long.
    bool AsksForKitOffers = false;
    void RewardAdView(uint16_t placement, uint16_t product);

    // player_gifts.cpp
    void RewardLevel(); // gives the rewards of the level that the player has just reached
    void MaybeGivePass();
    void CheckIn();

    // player_chests.cpp
    void SendChestSlots();
    void ActOnChestSlot(int slot, SlotAction action);
    void SkipChestTimer(int slot, uint16_t placement);
    void OpenChest(uint16_t id); // opens a chest that has no lock

    // player_missions.cpp
    void Count(const MissionEvent& event);
    // Counts a catch for missions. The event must have its fields about the bait set, see Room::MissionEventWith.
    void CountCatch(const FishConfig& fish, float scale, int coins, MissionEvent event);
    void SendMissions(); // updates and sends all open missions
    void RedeemMission(uint16_t mission);

    // player_mail.cpp
    static void SendMail(Store& store, const std::string& uid, const std::string& text, const GoodsInventory& gift);
    void OpenMail(const std::string& id);

    // player_tutorials.cpp
    // Returns the completed lessons, in the form of TutorialStates.
    static uint32_t CompletedTutorials(const ServerData& data, const std::string& uid);
    bool HasCompleted(TutorialID id) const { return TutorialStates >> int(id) & 1; }
    void CompleteTutorial(int tutorial);
    void SendTutorials();

private:
    static int64_t Today();                        // days since 1970
    void SendBoardChange(const std::string& name); // tells the client that this leaderboard has changed
    void SendMissions(const MissionTracker::Missions& missions);
    void SendGoods(GoodsType type, const GoodsInventory& goods);
    void SendKitInventory(const Kits& kits);
    void ReceiveKit(uint64_t kit);
    void SendKitRemoval(uint64_t kit);
    // Called if the server refuses an action that the client has already applied. Sends the correct balance, and
    // whether the player owns the kit.
    void RefuseKit(uint64_t kit, const GoodsItem& price);
    void SendFishBook(const std::vector<FishBookEntryProfile>& fishes);
    flatbuffers::Offset<wire::RedeemedRating> NextRatings(flatbuffers::FlatBufferBuilder& b) const;
    void BuyOfferedKit(const ProductConfig& product);
    void SendPurchase(uint16_t product, const GoodsInventory& reward, uint64_t kit = 0);
    void DrawKitOffers();
    bool CountAdView(uint16_t placement); // false if today's limit has been reached
    void GiveChestContents(uint16_t id);

    const ServerData& _data;
    const GameStageConfig& _stage;
    const GameModeConfig& _mode;
    int64_t _checkedIn = 0;             // the day of the last check-in
    std::optional<double> _tellScoreAt; // time of the delayed SendBoardChange, see UpdateScores
};

}
