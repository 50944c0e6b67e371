// Players without a screen, who fish by sending messages.
#pragma once

#include "common/crc.h"
#include "protocol/bait_messages.h"
#include "protocol/entity_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/fishing_messages.h"
#include "protocol/goods_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/session_messages.h"
#include "tests/headless_client/headless_client.h"
#include "tests/server/server_process.h"

namespace tidewake::server {

using Type = NetworkMessageType;

struct Angler : Tracked {
    HeadlessClient* Player = nullptr;
    std::vector<Type> Heard; // messages received since the last clear()
    uint32_t Boat = 0, Hook = 0, Fish = 0;
    uint64_t FishOwner = 0;
    std::map<uint32_t, int> Strength; // hit points of each fish
    int Shrimp = -1, Coins = -1, BookEntries = 0;
    NetworkMessageFishCollected Catch;
    NetworkKitLoadoutData Loadout;

    uint64_t Id() const { return Player->ClientId(); }
    bool Has(Type type) const { return std::ranges::find(Heard, type) != Heard.end(); }

    void Hear(const NetworkMessage& message) {
        auto* gone = message.As<NetworkMessageEntityDespawn>();
        if (gone && gone->EntityId != Fish) return; // other fish may leave at any time
        Heard.push_back(message.GetMessageType());
        if (auto* spawn = message.As<NetworkMessageEntitySpawn>(); spawn && spawn->OwnerId == Id())
            (spawn->Kind == EntityKind::Boat ? Boat : Hook) = spawn->EntityId;
        if (auto* update = message.As<NetworkMessageEntityUpdate>()) FishOwner = update->OwnerId;
        if (auto* spawn = message.As<NetworkMessageFishSpawn>()) Strength[spawn->EntityId] = spawn->HP;
        if (auto* status = message.As<NetworkMessageFishStatusUpdate>()) Strength[status->EntityID] = status->HP;
        if (auto* hooked = message.As<NetworkMessageFishHooked>()) {
            Fish = hooked->HookedEntityID;
            Strength[Fish] -= hooked->Damage;
        }
        if (auto* caught = message.As<NetworkMessageFishCollected>()) Catch = *caught;
        if (auto* book = message.As<NetworkMessageFishBookUpdate>()) BookEntries = int(book->Fishes.size());
        if (auto* worn = message.As<NetworkMessageKitLoadoutUpdate>(); worn && worn->ClientID == Id())
            Loadout = worn->Loadout;
        if (auto* goods = message.As<NetworkMessageGoodsInventoryUpdate>())
            for (const GoodsItem& item : goods->Inventory) {
                if (item.GoodsType == GoodsType::Bait && item.ID == CRC::CRC16("baitShrimp")) Shrimp = item.Amount;
                if (item.GoodsType == GoodsType::Loot && item.ID == uint16_t(LootID::Coin)) Coins = item.Amount;
            }
    }
    template<class Message> void Say(Message message) { Player->Connection()->Send(std::move(message)); }
};

struct SeaTest : testing::Test {
    LogCapture Log;
    ServerProcess Server{OwnAddress(), {"--speed", "4"}};
    Scene TestScene;
    std::vector<HeadlessClient*> Players;
    double SpeakAt = 0;

    template<class Condition> bool WaitFor(Condition condition, double seconds = 20) {
        for (double end = Clock::Seconds() + seconds; Clock::Seconds() < end && !condition();) {
            if (Clock::Seconds() > SpeakAt) { // the server disconnects silent clients
                SpeakAt = Clock::Seconds() + 1;
                for (HeadlessClient* player : Players)
                    if (player->Connection()) player->Connection()->Send(NetworkMessageClientCameraInfo());
            }
            TestScene.RunFrame(1 / 100.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return condition();
    }
    std::unique_ptr<Angler> Arrive(const std::string& name) {
        auto angler = std::make_unique<Angler>();
        angler->Player = &NewChild<HeadlessClient>(TestScene.Root()).Setup(OwnAddress(), name, [](auto&) {});
        angler->Player->HeardEvent.Join(*angler, &Angler::Hear);
        Players.push_back(angler->Player);
        // Wait for the weather, one of the last messages that a new client gets: on a busy machine, they take several
        // frames.
        EXPECT_TRUE(WaitFor([&] { return angler->Has(Type::MeteoStatusUpdate); })) << Log.Text();
        return angler;
    }
    // Casts, and holds the hook still in the middle of the water until something bites.
    bool WaitForBite(Angler& angler) {
        angler.Fish = 0;
        NetworkMessageLineCast cast;
        cast.SenderEntityID = angler.Boat;
        angler.Say(cast);
        uint16_t sequence = 0;
        double next = 0;
        return WaitFor(
            [&] {
                if (Clock::Seconds() < next) return angler.Fish != 0;
                next = Clock::Seconds() + 0.1;
                NetworkMessageSyncEntities states;
                states.States = {{angler.Hook, ++sequence, {0, -5}, 0}};
                angler.Say(states);
                return angler.Fish != 0;
            },
            30);
    }
    // Returns false if the fish has no hit points left, so that the player can land it. Otherwise, breaks the line,
    // waits for a new hook, and returns true.
    bool ReleaseIfTooStrong(Angler& angler) {
        if (angler.Strength[angler.Fish] <= 0) return false;
        uint32_t hook = angler.Hook;
        NetworkMessageLineBroken broken;
        broken.HookEntityID = hook;
        angler.Say(broken);
        return WaitFor([&] { return angler.Hook != hook; }) && !WaitFor([] { return false; }, 0.2);
    }
    void Collect(Angler& angler, uint32_t hook, uint32_t fish) {
        NetworkMessageHookCollected collected;
        collected.HookEntityID = hook;
        collected.HookedEntityID = fish;
        angler.Say(collected);
    }
};

}
