// Chat messages, emotes, and the tutorials that a player has completed.
#pragma once

#include "model/wire_enums.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageChatMessage : MessageOf<NetworkMessageType::ChatMessage> {
    static constexpr int MOST_CHARACTERS = 100;
    std::string Message;
    uint64_t SenderClientID = 0;

    void Slots(auto& slots) { slots(Message, SenderClientID); }
};

struct NetworkMessageEmoteMessage : MessageOf<NetworkMessageType::EmoteMessage> {
    uint16_t EmoteHashedID = 0;
    uint64_t SenderClientID = 0;
    uint32_t SenderEntityID = 0; // the boat; filled in by the server

    void Slots(auto& slots) { slots(EmoteHashedID, SenderClientID, SenderEntityID); }
};

struct NetworkMessageTutorialCompleted : MessageOf<NetworkMessageType::TutorialCompleted> {
    enum TutorialID TutorialID = TutorialID::None;

    void Slots(auto& slots) { slots(TutorialID); }
};

struct NetworkMessageTutorialUpdate : MessageOf<NetworkMessageType::TutorialUpdate> {
    uint32_t TutorialStates = 0; // bit n: the tutorial with number n is completed

    void Slots(auto& slots) { slots(TutorialStates); }
};

}
