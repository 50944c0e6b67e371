// Who hears what the server sends. The order within one message is a promise: records before their readers.
#include "app/entities/decorator_manager.h"
#include "app/entities/entity_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "protocol/chat_messages.h"
#include "protocol/session_messages.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

void ClientContext::RegisterNetworkMessageHandlers() {
    class ClientsManager& clients = *_clientsManager;
    class GameContext& game = *_gameContext;
    EntityManager& entities = game.EntityManager();
    DecoratorManager& decorators = game.DecoratorManager();
    PlayerContext& player = game.Player();

    AddHandler<NetworkMessageClientInfoUpdate>([&](auto& message) {
        clients.OnReceiveClientInfoUpdate(message);
        player.OnClientInfoUpdate(message);
    });
    AddHandler<NetworkMessageClientQuit>([&](auto& message) { clients.RemoveClient(message.ClientId); });
    AddHandler<NetworkMessageDecoratorDespawn>(
        [&](auto& message) { decorators.DecoratorDespawn(message.DecoratorId); });
    AddHandler<NetworkMessageDecoratorSpawn>([&](auto& message) { decorators.SpawnDecorator(message); });
    AddHandler<NetworkMessageEntityDespawn>([&](auto& message) { entities.EntityDespawn(message.EntityId); });
    AddHandler<NetworkMessageEntitySpawn>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.SpawnEntity(message);
    });
    AddHandler<NetworkMessageEntityUpdate>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.UpdateEntity(message);
    });
    AddHandler<NetworkMessageFishSpawn>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.FishSpawn(message);
    });
    AddHandler<NetworkMessageSyncEntities>([&](auto& message) { entities.SyncEntities(message); });
    AddHandler<NetworkMessageTutorialUpdate>(
        [&](auto& message) { player.TutorialManager().UpdateStates(message.TutorialStates); });
}

}
