// One session with the game server. All messages go through this class: it has functions that send them, and a table of
// handlers for those that it receives.
#pragma once

#include "engine/component.h"
#include "engine/event.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"

#include <map>

namespace tidewake {

class ClientsManager;
class ConnectionStats;
class GameContext;
class DeferredUpdates;
class SystemContext;
class WebSocketClient;
struct GameParameters;
struct NetworkMessageGameInit;

class ClientContext : public Component {
public:
    // Takes over an open connection and registers with the server at once. The game begins when the server replies with
    // a description of the room.
    ClientContext& Setup(SystemContext& systemContext, WebSocketClient& network, std::string realm);

    bool IsReady() const { return _gameContext; }
    bool IsConnected() const;
    const char* GetNetworkState() const { return IsConnected() ? "connected" : "disconnected"; }
    const ConnectionStats* GetNetworkStats() const; // null once the connection has ended
    std::string GetServerEndPointAddress() const;
    uint64_t ClientId() const { return _clientId; } // also the owner id of all entities that this client simulates
    const std::string& Realm() const { return _realm; }
    class ClientsManager& ClientsManager() const { return *_clientsManager; }
    class GameContext* GameContext() const { return _gameContext; } // null until the game begins

    // The handler receives every message of this type until the session ends, because handlers can't be removed. A menu
    // closes earlier, so it should instead subscribe to an event of the manager that handles the message. Handlers are
    // called in the order in which they were added.
    template<class Message> void AddHandler(std::function<void(const Message&)> handler) {
        _networkMessageHandlers[Message::TYPE].Join(
            *this, [handler](const NetworkMessage& message) { handler(*message.As<Message>()); });
    }

    void Dispatch(const NetworkMessage& message); // calls the message's handlers

    // Messages are queued and sent ten times per second.
    template<std::derived_from<NetworkMessage> Message> void Send(Message message) {
        Send(std::make_shared<Message>(std::move(message)));
    }
    void RegisterClient();
    void SendDisconnectRequest();
    void SendClientInfoRequest(uint64_t clientID);
    void SendPlayerOccupationSync(PlayerOccupation currentOccupation);
    void SendEntityRequest(uint32_t entityId);
    void SendDecoratorRequest(uint32_t decoratorId);
    void SendSyncFisherAnimation(uint32_t boatEntityID, FisherAnimationState state);
    void SendMeteoStatusRequest();
    void SendLineCast(uint32_t senderEntityID); // senderEntityID: the player's boat
    void SendLineBroken(uint32_t hookEntityID);
    void SendHookCollected(uint32_t hookEntityID, uint32_t hookedEntityID); // hookedEntityID: the fish, or 0
    void SendFishUpgrade(uint16_t hashedFishID);
    void SendRequestFishBook();
    void SendCollectionRedeemRequest(Element element, Rarity rarity);
    void SendChatMessage(const std::string& message);
    void SendEmoteMessage(uint16_t emoteHashedID);
    void SendTutorialCompleted(TutorialID tutorialID);
    void SendProductBuyRequest(uint16_t hashedProductID);
    void SendProductKitOffersRequest();
    void SendAdRewardRequest(uint16_t adPlacementHashedID, uint16_t productHashedID);
    void SendAdRewardOpenSlotRequest(uint16_t adPlacementHashedID, int chestSlotIndex);
    void SendBaitEquip(uint16_t hashedBaitID);
    void SendPowerUpUse(uint16_t hashedPowerUpID);
    void SendBaitMultiplierRequest(int baitMultiplier);
    void SendKitActionRequest(KitAction action, uint64_t kitID);
    void SendKitInventoryRequest(GoodsType gearType);
    void SendKitLoadoutUpdate(const NetworkKitLoadoutData& loadout); // this player's loadout
    void SendChestOpenRequest(uint16_t chestHashedID);
    void SendChestSlotsStatusRequest();
    void SendChestSlotOpenRequest(int slotIndex);
    void SendChestSlotUnlockRequest(int slotIndex);
    void SendChestSlotQueueRequest(int slotIndex);
    void SendChestSlotOpenOverflowRequest();
    void SendChestSlotDiscardOverflowRequest();
    void SendInboxOpenRequest(const std::string& messageID);
    void SendMissionStateRequest(const std::vector<uint16_t>& missionsID);
    void SendMissionActionRequest(uint16_t missionID, MissionAction action);
    // Returns a function that returns true until the server has answered the latest request that changes the player's
    // data. If more such requests follow, it may return true until these are answered, too.
    std::function<bool()> AwaitsAnswer() const;

private:
    void Send(std::shared_ptr<NetworkMessage> message);
    void Receive(const NetworkMessage& message);
    void OnGameInit(const NetworkMessageGameInit& message);
    void RegisterNetworkMessageHandlers();
    void Tick();
    void HandleCameraInfo();
    void HandleSyncEntities();

    SystemContext* _systemContext = nullptr;
    Weak<WebSocketClient> _network;
    uint64_t _clientId = 0;
    std::string _realm;
    class ClientsManager* _clientsManager = nullptr;
    std::shared_ptr<const GameParameters> _gameParameters;
    class GameContext* _gameContext = nullptr;
    DeferredUpdates* _deferredUpdates = nullptr; // null until the game begins
    uint16_t _syncEntitiesSequence = 0;          // wraps around
    std::map<NetworkMessageType, Event<const NetworkMessage&>> _networkMessageHandlers;
};

}
