// Tests the exact bytes of packets, and how damaged packets are read.

#include "engine/log.h"
#include "protocol/activity_messages.h"
#include "protocol/chat_messages.h"
#include "protocol/entity_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/packet.h"
#include "protocol/session_messages.h"
#include "protocol/wire_table.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

template<class Message> std::string Packed(Message message) {
    Packet packet;
    EXPECT_TRUE(packet.TryAddMessage(std::make_shared<Message>(std::move(message))));
    ByteWriter writer;
    EXPECT_EQ(packet.Write(writer), packet.Size());
    std::string text;
    for (uint8_t byte : writer.Take()) {
        constexpr auto DIGITS = "0123456789abcdef";
        text += {DIGITS[byte / 16], DIGITS[byte % 16]};
    }
    return text;
}

// Each message consists of its type, its length and a FlatBuffers body: the offset of the table, the offsets of its
// slots, and the table itself, from the last field to the first.
TEST(PacketTest, AMessageIsWrittenAsItsTypeItsLengthAndAFlatBuffersBody) {
    EXPECT_EQ(Packed(NetworkMessageActivityRequest{}), "c00c00"
                                                       "08000000"
                                                       "04000400"
                                                       "04000000"
                                                       "ff");
    EXPECT_EQ(Packed(NetworkMessageClientDisconnect{.Reason = DisconnectReason::ByRequest}), "851400"
                                                                                             "0c000000"
                                                                                             "0000"
                                                                                             "060008000700"
                                                                                             "06000000"
                                                                                             "00000009"
                                                                                             "ff");
    EXPECT_EQ(Packed(NetworkMessageClientCameraInfo{.ViewWidth = 36, .CameraX = -0.5f}), "011400"
                                                                                         "0c000000"
                                                                                         "0800080007000400"
                                                                                         "08000000"
                                                                                         "80ff"
                                                                                         "00"
                                                                                         "24"
                                                                                         "ff");
    EXPECT_EQ(Packed(NetworkMessageKitActionRequest{.Action = KitAction::Sell, .KitID = 5}), "c62000"
                                                                                             "0c000000"
                                                                                             "0800140013000400"
                                                                                             "08000000"
                                                                                             "0500000000000000"
                                                                                             "00000000000000"
                                                                                             "01"
                                                                                             "ff");
    EXPECT_EQ(Packed(NetworkMessageChatMessage{.Message = "hi", .SenderClientID = 7}), "842800"
                                                                                       "0c000000"
                                                                                       "0800140010000400"
                                                                                       "08000000"
                                                                                       "0700000000000000"
                                                                                       "00000000"
                                                                                       "04000000"
                                                                                       "02000000"
                                                                                       "68690000"
                                                                                       "ff");
    // Lists are written in reverse order. Even an empty list is written.
    EXPECT_EQ(Packed(NetworkMessageSyncEntities{.States = {{1, 2, {1, 2}, 90}, {3, 4, {-1, 0}, 0}}}), "053000"
                                                                                                      "0c000000"
                                                                                                      "0000"
                                                                                                      "060008000400"
                                                                                                      "06000000"
                                                                                                      "04000000"
                                                                                                      "02000000"
                                                                                                      "03000000"
                                                                                                      "0400"
                                                                                                      "00ff0000"
                                                                                                      "0000"
                                                                                                      "01000000"
                                                                                                      "0200"
                                                                                                      "00010002"
                                                                                                      "4000"
                                                                                                      "ff");
    EXPECT_EQ(Packed(NetworkMessageMissionStateRequest{}), "ce1800"
                                                           "0c000000"
                                                           "0000"
                                                           "060008000400"
                                                           "06000000"
                                                           "04000000"
                                                           "00000000"
                                                           "ff");
    // A missing id differs from an empty one.
    EXPECT_EQ(Packed(NetworkMessageInboxOpenRequest{}), "9e0c00"
                                                        "08000000"
                                                        "04000400"
                                                        "04000000"
                                                        "ff");
    EXPECT_NE(Packed(NetworkMessageInboxOpenRequest{.MessageID = ""}), Packed(NetworkMessageInboxOpenRequest{}));
}

// A chat message that takes this many bytes in a packet. The size of any message is 3 more than a multiple of 4.
std::shared_ptr<NetworkMessage> ChatOf(int64_t size) {
    int64_t smallest = NetworkMessageChatMessage().Size();
    return std::make_shared<NetworkMessageChatMessage>(
        NetworkMessageChatMessage{.Message = std::string(size_t(size - smallest), 'x')});
}

TEST(PacketTest, HoldsAtMost1200Bytes) {
    LogCapture log;
    Packet full;
    EXPECT_TRUE(full.TryAddMessage(ChatOf(1199)));
    EXPECT_EQ(full.Size(), 1200);
    Packet pair;
    EXPECT_TRUE(pair.TryAddMessage(ChatOf(599)));
    EXPECT_FALSE(pair.TryAddMessage(ChatOf(603)));
    EXPECT_TRUE(pair.TryAddMessage(ChatOf(599)));
    EXPECT_EQ(log.Text(), "");

    Packet none;
    EXPECT_FALSE(none.TryAddMessage(ChatOf(1203)));
    // This message has no body, so it is dropped. The result is still true, so that the client doesn't try again.
    EXPECT_TRUE(none.TryAddMessage(std::make_shared<NetworkMessageClientQuit>()));
    EXPECT_EQ(none.Size(), 1);
    EXPECT_TRUE(log.Has("Message dropped because it is too big to be ever sent, message type is ChatMessage"));
    EXPECT_TRUE(log.Has("Serialize() not implemented for type NetworkMessageClientQuit"));
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

struct FrameTest : testing::Test {
    LogCapture Log;

    // Reads a packet. Returns the types of its messages, followed by "end" or "error".
    static std::string Read(std::span<const uint8_t> frame) {
        std::string text;
        try {
            ByteReader reader(frame);
            while (auto message = NetworkMessage::ReadMessage(reader)) text += std::string(message->TypeName()) + " ";
            return text + "end";
        } catch (const ReadError&) {
            return text + "error";
        }
    }

    static void Add(ByteWriter& frame, uint32_t entity) {
        WriteTable(frame, [&](auto& b) { return wire::CreateMessageEntityUpdate(b, entity, 2); });
    }
};

TEST_F(FrameTest, ReadingStopsAtTheEndByteOrAnUnknownMessageCode) {
    EXPECT_EQ(Read(std::vector<uint8_t>{255, 139, 7}), "end");
    EXPECT_EQ(Log.Text(), "");
    for (uint8_t code : {0, 1, 128, 140, 152, 176, 199, 210, 254}) {
        ByteWriter frame;
        Add(frame, 1);
        frame.WriteByte(code);
        Add(frame, 2);
        EXPECT_EQ(Read(frame.Take()), "EntityUpdate end");
        EXPECT_TRUE(Log.Has("Received unknown message code: " + std::to_string(code)));
    }
}

TEST_F(FrameTest, MessagesBeforeACorruptedMessageAreStillRead) {
    ByteWriter writer;
    Add(writer, 1);
    size_t first = writer.Position();
    Add(writer, 2);
    auto frame = writer.Take();
    EXPECT_EQ(Read(frame), "EntityUpdate EntityUpdate error"); // the end byte is missing
    for (size_t size = first; size < frame.size(); ++size)
        EXPECT_EQ(Read(std::span(frame).first(size)), "EntityUpdate error")
            << "Frame cut off after " << size << " bytes";
    frame[first + 3] = 200; // the second message's table now lies outside its body
    EXPECT_EQ(Read(frame), "EntityUpdate error");
}

TEST_F(FrameTest, ASpawnMessageWithoutAPositionIsRejected) {
    auto read = [](auto create) {
        ByteWriter frame;
        WriteTable(frame, create);
        return Read(frame.Take());
    };
    EXPECT_EQ(read([](auto& b) { return wire::CreateMessageEntitySpawn(b, 1, 2, 3, 4); }), "error");
    EXPECT_EQ(read([](auto& b) { return wire::CreateMessageFishSpawn(b, 1); }), "error");
    EXPECT_EQ(read([](auto& b) { return wire::CreateMessageKitLoadoutUpdate(b, 1); }), "error");
}

// 60 KB, in which thousands of kits share one long list of effects. With a copy of the list for each kit, they would
// take up 250 MB.
TEST_F(FrameTest, RejectsASmallMessageThatWouldExpandToTooMuchMemory) {
    ByteWriter frame;
    WriteTable(frame, [](auto& b) {
        std::vector<wire::EffectData> effects(7500);
        std::vector kits(7500, wire::CreateKitDataDirect(b, 1, 2, &effects));
        return wire::CreateMessageKitDataUpdateDirect(b, &kits);
    });
    EXPECT_EQ(Read(frame.Take()), "error");
}
}
}
