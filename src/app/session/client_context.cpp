#include "app/session/client_context.h"

#include "app/session/clients_manager.h"
#include "app/session/deferred_updates.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "backend/backend_manager.h"
#include "common/metronome.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "protocol/activity_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"

namespace tidewake {

ClientContext& ClientContext::Setup(SystemContext& systemContext, WebSocketClient& network, std::string realm) {
    _systemContext = &systemContext;
    _realm = std::move(realm);
    network.Object().SetParent(Object());
    _network = network;
    _clientId = network.GetClientId();
    network.MessageReceivedEvent.Join(*this, &ClientContext::Receive);
    BackendContext& backend = systemContext.Backend();
    _clientsManager =
        &NewChild<class ClientsManager>(*this).Setup(*this, *backend.SocialManager(), backend.Manager().Events());

    AddHandler<NetworkMessageGameInit>([this](const NetworkMessageGameInit& message) { OnGameInit(message); });
    AddHandler<NetworkMessageClientDisconnect>([this](const NetworkMessageClientDisconnect& message) {
        if (_network && message.Reason != DisconnectReason::None) _network->Disconnect(message.Reason);
    });
    RegisterClient();
    return *this;
}

bool ClientContext::IsConnected() const { return _network.Live() && _network->IsConnected(); }
const ConnectionStats* ClientContext::GetNetworkStats() const { return _network ? &_network->GetStats() : nullptr; }
std::string ClientContext::GetServerEndPointAddress() const {
    return _network ? _network->GetServerEndPointAddress() : "";
}

void ClientContext::Receive(const NetworkMessage& message) {
    if (!_deferredUpdates || !_deferredUpdates->Keeps(message)) Dispatch(message);
}

void ClientContext::Dispatch(const NetworkMessage& message) {
    // Messages without a handler are dropped. Before the game begins, hardly any message has one.
    auto handlers = _networkMessageHandlers.find(message.GetMessageType());
    if (handlers != _networkMessageHandlers.end()) handlers->second.Raise(message);
}

void ClientContext::OnGameInit(const NetworkMessageGameInit& message) {
    if (_gameContext) return LogWarning("Ignoring a second game init on the same connection");
    const GameDatabases& databases = _systemContext->Databases();
    const GameStageConfig* stage = databases.GameStageDB().GetGameStageConfig(message.GameStageId);
    const WorldConfig* world = stage ? databases.WorldDB().GetWorldConfig(stage->WorldId) : nullptr;
    const GameModeConfig* mode = stage ? databases.GameModeDB().GetGameModeConfig(stage->GameModeID) : nullptr;
    if (!world || !mode) {
        LogError("Could not load the config for the game stage, world or game mode. This is a fatal error.");
        // The server may have newer game data than this client. The player sees an error message, and then the client
        // restarts and loads the new data.
        return _network->Disconnect(DisconnectReason::ServerError);
    }

    auto parameters = std::make_shared<GameParameters>();
    parameters->GameStageConfig = *stage;
    parameters->GameModeConfig = *mode;
    parameters->WorldConfig = *world;
    parameters->Time = GameDateTime(message.ServerOffset);
    parameters->Width = message.WorldWidth;
    parameters->Height = message.WorldHeight;
    parameters->GroundDepth = message.GroundDepth;
    parameters->GroundCurveRandomValue = message.GroundCurveRandomValue;
    parameters->DecorationRandomSeed = message.DecorationRandomSeed;
    _gameParameters = parameters;
    _systemContext->SetDateTimeOffset(message.ServerOffset);

    _gameContext = &NewChild<class GameContext>(*this).Setup(*_systemContext, *this, _gameParameters);
    _deferredUpdates = &NewChild<DeferredUpdates>(*this).Setup(*this, _gameContext->KitManager());
    RegisterNetworkMessageHandlers();
    Start(Metronome::PreciseLoopCR(10, [this] { Tick(); }));
    Send(NetworkMessageActivityRequest());
    Send(NetworkMessageCollectionStateRequest());
}

void ClientContext::Tick() {
    HandleCameraInfo();
    HandleSyncEntities();
}

void ClientContext::HandleCameraInfo() {
    const GameCameraController& camera = _gameContext->GameCamera();
    auto width = uint8_t(std::clamp(int(std::ceil(camera.Width())), 0, 255));
    Send(NetworkMessageClientCameraInfo{.ViewWidth = width, .CameraX = camera.GetPosition().X});
}

void ClientContext::HandleSyncEntities() {
    constexpr size_t MOST = 20; // states per message, so that each message fits into a packet
    NetworkMessageSyncEntities message;
    for (Entity* entity : _gameContext->EntityManager().GetMasterEntities()) {
        message.States.push_back(entity->GetState(_syncEntitiesSequence));
        if (message.States.size() == MOST) Send(std::exchange(message, {}));
    }
    if (!message.States.empty()) Send(std::move(message));
    ++_syncEntitiesSequence;
}

}
