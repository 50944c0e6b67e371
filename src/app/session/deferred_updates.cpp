#include "app/session/deferred_updates.h"

#include "app/session/client_context.h"
#include "fishing/gear/kit_manager.h"
#include "protocol/activity_messages.h"
#include "protocol/chat_messages.h"
#include "protocol/chest_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/goods_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/session_messages.h"

namespace tidewake {

// Removes from the earlier list all records that the later list replaces. Returns true if none are left.
template<class Record>
static bool RemoveReplaced(std::vector<Record>& earlier, const std::vector<Record>& later, auto key) {
    std::erase_if(earlier, [&](const Record& record) {
        return std::ranges::find(later, std::invoke(key, record), key) != later.end();
    });
    return earlier.empty();
}

// The following overloads do the same for whole messages. They return true if the later message replaces everything in
// the earlier one.
static bool RemoveReplaced(NetworkMessageGoodsInventoryUpdate& earlier,
                           const NetworkMessageGoodsInventoryUpdate& later) {
    return RemoveReplaced(earlier.Inventory, later.Inventory,
                          [](const GoodsItem& item) { return std::pair(item.GoodsType, item.ID); });
}
static bool RemoveReplaced(NetworkMessageFishBookUpdate& earlier, const NetworkMessageFishBookUpdate& later) {
    return RemoveReplaced(earlier.Fishes, later.Fishes, &FishBookEntryProfile::HashedId);
}
static bool RemoveReplaced(NetworkMessageMissionStateUpdate& earlier, const NetworkMessageMissionStateUpdate& later) {
    return RemoveReplaced(earlier.MissionsState, later.MissionsState, &NetworkMissionStateData::ID);
}
static bool RemoveReplaced(NetworkMessageKitDataUpdate& earlier, const NetworkMessageKitDataUpdate& later) {
    return RemoveReplaced(earlier.Kits, later.Kits, &NetworkKitData::ID);
}
static bool RemoveReplaced(NetworkMessageKitInventoryUpdate& earlier, const NetworkMessageKitInventoryUpdate& later) {
    return RemoveReplaced(earlier.KitsID, later.KitsID, std::identity());
}
// A message of any other type contains all data of its kind, so it replaces an earlier one.
template<class Message> static bool RemoveReplaced(Message&, const Message&) { return true; }

DeferredUpdates& DeferredUpdates::Setup(ClientContext& client, const KitManager& kits) {
    _client = &client;
    _kits = &kits;
    client.AddHandler<NetworkMessagePong>([this](auto& message) { OnPong(message.PingSequence); });
    return *this;
}

void DeferredUpdates::OnChange() { _client->Send(NetworkMessagePing{.PingSequence = ++_latest}); }

std::function<bool()> DeferredUpdates::Awaits() const {
    return [this, change = _latest] { return int16_t(_heard - change) < 0; }; // compares numbers that wrap around
}

bool DeferredUpdates::Keeps(const NetworkMessage& message) {
    if (_heard == _latest || _serverAnswersPings == false || !IsOwn(message)) return false;
    // With this message, the server reports that it has deleted a kit. The inventory lists that are held back may still
    // contain the kit, so remove it from them.
    if (auto* order = message.As<NetworkMessageKitActionRequest>())
        for (auto& earlier : _waiting)
            if (auto* gear = earlier->As<NetworkMessageKitInventoryUpdate>()) std::erase(gear->KitsID, order->KitID);
    bool isKept = Keep<NetworkMessageChestSlotsStatusReply>(message) || Keep<NetworkMessageClientInfoUpdate>(message) ||
                  Keep<NetworkMessageFishBookUpdate>(message) || Keep<NetworkMessageGoodsInventoryUpdate>(message) ||
                  Keep<NetworkMessageKitDataUpdate>(message) || Keep<NetworkMessageKitInventoryUpdate>(message) ||
                  Keep<NetworkMessageKitLoadoutUpdate>(message) || Keep<NetworkMessageMissionStateUpdate>(message) ||
                  Keep<NetworkMessageProductKitOffersReply>(message) || Keep<NetworkMessageTutorialUpdate>(message);
    if (isKept && !_patience && !_serverAnswersPings) WaitForPong();
    return isKept;
}

// True if the message is about this player's own data and may be held back. Data of kits that are all new to the player
// must not wait, because the next message, such as the content of an opened chest, refers to them.
bool DeferredUpdates::IsOwn(const NetworkMessage& message) const {
    uint64_t me = _client->ClientId();
    if (auto* info = message.As<NetworkMessageClientInfoUpdate>()) return info->ClientID == me;
    if (auto* worn = message.As<NetworkMessageKitLoadoutUpdate>()) return worn->ClientID == me;
    auto* gear = message.As<NetworkMessageKitDataUpdate>();
    return !gear ||
           std::ranges::any_of(gear->Kits, [this](auto& kit) { return _kits->GetInventory().contains(kit.ID); });
}

template<class Message> bool DeferredUpdates::Keep(const NetworkMessage& message) {
    const Message* later = message.As<Message>();
    if (!later) return false;
    std::erase_if(_waiting, [later](auto& earlier) {
        auto* same = earlier->template As<Message>();
        return same && RemoveReplaced(*same, *later);
    });
    _waiting.push_back(std::make_shared<Message>(*later));
    return true;
}

void DeferredUpdates::OnPong(uint16_t sequence) {
    _serverAnswersPings = true;
    // This server answers pings, so wait for the latest pong, however slow the connection is. If messages were
    // delivered earlier, they would undo newer changes on the screen.
    _patience.Stop();
    if (sequence != _latest) return;
    _heard = sequence;
    DeliverAll();
}

void DeferredUpdates::WaitForPong() {
    constexpr float PATIENCE = 5; // seconds to wait for the server's first pong
    After(_patience, RealSeconds(PATIENCE), [this] {
        _serverAnswersPings = false; // from now on, no message is held back, unless a pong arrives after all
        DeliverAll();
    });
}

void DeferredUpdates::DeliverAll() {
    for (auto& message : std::exchange(_waiting, {})) _client->Dispatch(*message);
}

}
