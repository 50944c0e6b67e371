// Ready-made chat messages that players send with one tap. A message's id is also the key of its text.
#pragma once

#include "gamedata/config_table.h"

namespace tidewake {

struct ChatConfig {
    std::string Id;

    uint16_t HashedId() const { return CRC::CRC16(Id); }

    template<class Visitor> void Fields(Visitor& field) { field("Id", Id); }
};

class ChatDatabase : public ConfigTable<ChatConfig> {
public:
    ChatDatabase() : ConfigTable("Chat", "_chatConfig") {}
    const ChatConfig* GetConfig(std::string_view id) const { return Find(id); }
    const ChatConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    void ParseConfig(const CSVData& sheet);

    // Returns the key for the translations of a simulated player's chat message. These messages are written in English,
    // and each client shows them in its own language.
    static std::string KeyOfLine(const std::string& line) { return "txt_chat " + line; }
};

}
