// The time to receive a message, compared with FlatBuffers alone on the same data.

#include "benchmarks/bench.h"
#include "engine/scene.h"
#include "protocol/handover_queue.h"
#include "protocol/network_message.h"
#include "protocol/wire_table.h"

namespace tidewake {
namespace {

// Adds up all numbers in a table, a struct or a list, so that all of it is read.
template<class Value> double Sum(const Value& value) {
    if constexpr (std::is_arithmetic_v<Value>) {
        return double(value);
    } else if constexpr (std::is_pointer_v<Value>) {
        return value ? Sum(*value) : 0;
    } else if constexpr (requires { typename Value::Traits; }) {
        return [&]<size_t... SLOT>(std::index_sequence<SLOT...>) {
            return (Sum(value.template get_field<SLOT>()) + ...);
        }(std::make_index_sequence<Value::Traits::fields_number>());
    } else {
        double sum = 0;
        for (auto element : value) sum += Sum(element);
        return sum;
    }
}

// The messages that a room sends most often, in one packet.
struct Traffic {
    struct Body {
        std::vector<uint8_t> Bytes;
        double (*VerifyAndSum)(const std::vector<uint8_t>& bytes);
    };
    ByteWriter Packet;
    std::vector<Body> Bodies;

    Traffic() {
        wire::Vec2 place(300, -200);
        std::vector<wire::SyncEntityState> states(8, {7, 1, place, 3});
        std::vector<wire::SyncGoodsState> goods(6, {1, 50});
        using Type = NetworkMessageType;
        Add([&](auto& b) { return wire::CreateMessageSyncEntitiesDirect(b, &states); });
        Add([&](auto& b) { return wire::CreateMessageFishSpawn(b, 1, 2, 3, 1.5f, &place, 7); });
        Add([&](auto& b) { return wire::CreateMessageEntityUpdate(b, 1, 2); });
        Add([&](auto& b) { return wire::CreateMessageFishHooked(b, 1, 2, 3, 25, true); });
        Add([&](auto& b) {
            return wire::CreateMessageClientInfoUpdate(b, 1, wire::CreatePlayerConfigDirect(b, "player17", 2, 3, 4, 5));
        });
        Add([&](auto& b) { return wire::CreateMessageGoodsInventoryUpdateDirect(b, 1, &goods); });
        Packet.WriteByte(uint8_t(Type::EOP));
    }

private:
    template<class Create> void Add(Create create) {
        WriteTable(Packet, create);
        flatbuffers::FlatBufferBuilder builder;
        auto root = create(builder);
        builder.Finish(root);
        auto bytes = builder.GetBufferSpan();
        Bodies.push_back({{bytes.begin(), bytes.end()}, VerifyAndSum(root)});
    }
    template<class Table> static auto VerifyAndSum(flatbuffers::Offset<Table>) {
        return [](const std::vector<uint8_t>& bytes) {
            bool isSound = flatbuffers::Verifier(bytes.data(), bytes.size()).VerifyBuffer<Table>(nullptr);
            return isSound ? Sum(*flatbuffers::GetRoot<Table>(bytes.data())) : 0.0;
        };
    }
};

class Receiver : public Component {
public:
    void Take(const NetworkMessage& message) { Count += int(message.GetMessageType()); }
    int64_t Count = 0;
};

// The time that a message takes from the bytes of a packet to its handler, through the queue between the threads.
const Bench RECEIVE("wire/receive-ns", "ns", [] {
    Traffic traffic;
    auto frame = traffic.Packet.Take();
    Scene scene;
    auto& receiver = NewChild<Receiver>(scene.Root());
    std::array<Event<const NetworkMessage&>, 256> handlers;
    for (auto& event : handlers) event.Join(receiver, &Receiver::Take);
    HandoverQueue<std::shared_ptr<NetworkMessage>> queue;
    return SecondsOf([&] {
               ByteReader reader(frame);
               while (auto message = NetworkMessage::ReadMessage(reader)) queue.Push(std::move(message));
               for (auto& message : queue.TakeAll()) handlers[size_t(message->GetMessageType())].Raise(*message);
           }) /
           double(traffic.Bodies.size()) * 1e9;
});

const Bench FLATBUFFERS("wire/flatbuffers-ns", "ns", [] {
    Traffic traffic;
    volatile double sum = 0;
    return SecondsOf([&] {
               for (auto& body : traffic.Bodies) sum = sum + body.VerifyAndSum(body.Bytes);
           }) /
           double(traffic.Bodies.size()) * 1e9;
});

}
}
