#include "engine/json.h"
#include "engine/log.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

enum class Mood : uint8_t { Calm, Wild };

struct Catch {
    uint64_t Id = 7;
    float Length = 1.5f;
    Mood State = Mood::Calm;
    std::optional<std::string> Note;
    int Read = 0;

    template<class Visitor> void Fields(Visitor& field) {
        field("_id", Id);
        field("Length", Length);
        field("State", State);
        field("Note", Note);
    }
    void AfterReading() { ++Read; }
};

struct Book {
    std::string Owner = "nobody";
    std::vector<Catch> Catches;

    template<class Visitor> void Fields(Visitor& field) {
        field("Owner", Owner);
        field("Catches", Catches);
    }
};

TEST(JsonTest, AMissingOrInvalidFieldKeepsItsOldValueWhileOthersAreRead) {
    Book book;
    ASSERT_TRUE(FromJson(R"({"Catches":[{"State":1,"_id":18446744073709551615,"extra":[{}]},
                            {"Note":"a \"big\"\none","Length":"long","_id":-1}],"Owner":null})",
                         book));
    EXPECT_EQ(book.Owner, "nobody");
    ASSERT_EQ(book.Catches.size(), 2u);
    EXPECT_EQ(book.Catches[0].Read, 1);
    book.Catches[1].Length = 0.1f;
    EXPECT_EQ(ToJson(book), R"({"Owner":"nobody","Catches":[{"_id":18446744073709551615,"Length":1.5,"State":1},)"
                            R"({"_id":7,"Length":0.1,"State":0,"Note":"a \"big\"\none"}]})");
    book.Owner = "Zo\xC3"; // ends with an incomplete UTF-8 character
    EXPECT_EQ(JsonDocument(ToJson(book)).Error(), "");
}

TEST(JsonTest, InvalidJsonLeavesTheRecordUnchangedAndIsLogged) {
    LogCapture log;
    Book book;
    EXPECT_FALSE(FromJson(R"({"Owner":"x",)", book));
    EXPECT_FALSE(FromJson(std::string(1'000'000, '['), book));
    EXPECT_EQ(book.Owner, "nobody");
    EXPECT_TRUE(log.Has("Unreadable JSON: "));
}

}
}
