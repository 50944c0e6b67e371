#include "common/collections.h"
#include "common/crc.h"
#include "common/enum_util.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/text/font.h"
#include "model/fixed_point.h"
#include "model/wire_enums.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(FormatTest, FormatsPlaceholdersAndRoundsNumbers) {
    LogCapture log;
    EXPECT_EQ(FormatText("{0} {1:N0} {2:0.00} {{3}} {1:000000000}", {"a", 1234567, 2.675}),
              "a 1,234,567 2.68 {3} 001234567");
    EXPECT_EQ(FormatText("{0} {0:0.0} {0:N1} {1}", {0.1f, 9.6f + 0.3f}), "0.1 0.1 0.1 9.9");
    EXPECT_EQ(FormatText("{0:N0} {1:N0} {2:0.0} {3:0.0}", {2.5, 3.5, -9.95, -0.01}), "2 4 -10.0 0.0");
    EXPECT_EQ(FormatText("{0} {7} {x} } {", {1}), "1 {7} {x} } {");
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    EXPECT_EQ(FixedDecimals(99.999, 2), "100.00");
    EXPECT_EQ(UnitUtil::GetFormattedLength(0.354f) + UnitUtil::GetFormattedLength(100), "35.40cm100.00m");
}

TEST(FormatTest, JoinsTheLinesOfATextIntoOneAndLimitsItsLength) {
    EXPECT_EQ(OneLine("\t two\r\n\nlines\n", 20), " two lines");
    EXPECT_EQ(OneLine("ab\U0001F41Fc", 3), "ab"); // the fish emoji takes two UTF-16 units
    EXPECT_EQ(OneLine("äöü", 2), "äö");
}

TEST(FormatTest, AcceptsOnlyCharactersThatTheFontHas) {
    EXPECT_TRUE(CanBeShown("Zoë & Łukasz, Ελένη, Юля 12"));
    EXPECT_FALSE(CanBeShown("Zoë\u200b") || CanBeShown("\U0001F41F"));
    for (int weight : {500, 700})
        for (char32_t c = 1; c < 0x10000; ++c) {
            std::string text;
            AppendCharacter(text, c);
            ASSERT_EQ(CanBeShown(text), Font::OfWeight(weight).Find(c) != nullptr) << "Character " << int(c);
        }
}

TEST(FormatTest, ParsesAndFormatsDates) {
    DateTime date = TimeUtil::Parse("2026-12-22T20:30:05Z", {});
    EXPECT_EQ(TimeUtil::Format(date), "2026-12-22T20:30:05Z");
    EXPECT_EQ(date.UnixSeconds(), 1797971405);
    EXPECT_NEAR(TimeUtil::Parse("2026-12-22T20:30:07.250+01:00", {}).SecondsSince(date), -3597.75, 1e-6);
    EXPECT_EQ(TimeUtil::Parse("2026-02-30x", date), date);
    EXPECT_EQ(TimeUtil::Parse("0001-01-01T00:00:00Z", date), DateTime::Min());
    EXPECT_EQ(TimeUtil::Parse("9999-12-31T23:59:59Z", date), DateTime::Max());
    EXPECT_EQ(DateTime::Min().AddSeconds(-5), DateTime::Min());
    EXPECT_EQ(DateTime::Max().AddSeconds(3600), DateTime::Max());
}

TEST(HashTest, MatchesKnownValues) {
    EXPECT_EQ(CRC::CRC16("123456789"), 0xBB3D);
    EXPECT_EQ(CRC::CRC16("baitWorld0"), 64733);
    EXPECT_EQ(Hashing::Sha256Hex("abc").substr(0, 16), "ba7816bf8f01cfea");
    Hashing::SetKey("key");
    EXPECT_EQ(Hashing::ComputeHash({"The quick brown fox ", "jumps over the lazy dog"}),
              "3nybhbi3iqa8ino29wqQcBydtNk=");
    EXPECT_EQ(Hashing::FromBase64(Hashing::Base64("ab\0c" + std::string(1, 0))), "ab\0c" + std::string(1, 0));
    EXPECT_FALSE(Hashing::FromBase64("a?=="));
}

TEST(LocalizationTest, FallsBackToEnglishAndThenToTheKey) {
    LogCapture log;
    StringDatabase strings;
    FromJson(R"({"_stringConfig":[{"Key":"txt_fish","English":"fish","French":"poisson","German":"Fisch"},
        {"Key":"txt_got","English":"{0}: {1}","French":""},{"Key":"txt_timeDays","English":"{0}d "},
        {"Key":"txt_timeHours","English":"{0}h "},{"Key":"txt_timeSeconds","English":"{0}s"}]})",
             strings);
    LocalizationManager texts(&strings);
    texts.SetLanguage(Language::French);
    EXPECT_EQ(texts.GetString("txt_got", {"txt_fish", 3}), "poisson: 3");
    EXPECT_EQ(texts.GetString("txt_fish", Language::Italian), "fish");
    EXPECT_EQ(texts.GetString("txt_fish", Language::Debug), "poisson");
    EXPECT_EQ(texts.GetString("plain") + texts.GetString(""), "plain");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
    EXPECT_EQ(texts.GetString("txt_none"), "txt_none");
    EXPECT_TRUE(log.Has("Missing localized string : txt_none"));
    EXPECT_EQ(TimeUtil::FormatTime(texts, 90061, 2) + TimeUtil::FormatTime(texts, 90061, 1) +
                  TimeUtil::FormatTime(texts, 0, 2) + TimeUtil::FormatTime(texts, -5, 2),
              "1d 1h1d0s");
    EXPECT_EQ(StringUtil::UppercaseFirst("éclair") + StringUtil::SplitWithSpacesOnUppercase("ÉclairBigFish"),
              "ÉclairÉclair Big Fish");
}

TEST(CollectionTest, AWeightedListPicksEntriesInProportionToTheirWeights) {
    WeightedList<char> list;
    EXPECT_EQ(list.Pick(), 0);
    list.Add('a', 1);
    list.Add('b', 0);
    list.Add('c', 3);
    EXPECT_EQ(std::string({list.PickX(0), list.PickX(1), list.PickX(3)}), "acc");

    struct Ring : IPoolable<Ring> {
        Pool<Ring>* Home = nullptr;
        int Ended = 0;
        void Recycle() override { ++Ended, Home->Recycle(*this); }
        void OnInit(Pool<Ring>& pool) override { Home = &pool; }
    } rings[3];
    int made = 0;
    CircularPool<Ring> circle(2, [&] { return &rings[made++]; });
    Ring* first = circle.Get();
    circle.Get();
    EXPECT_EQ(circle.Get(), first);
    EXPECT_EQ(first->Ended, 1);
}

TEST(EnumTest, ConvertsEnumValuesToTextAndBack) {
    LogCapture log;
    EXPECT_EQ(EnumUtil::Name(Rating::S), "S");
    EXPECT_EQ(EnumUtil::Name(GoodsType::None), "None");
    EXPECT_EQ(EnumUtil::Parse("Chest", GoodsType::None, true), GoodsType::Chest);
    EXPECT_EQ(EnumUtil::Parse("14", GoodsType::None, true), GoodsType::Chest);
    EXPECT_EQ(EnumUtil::Parse("99", GoodsType::Bait, true), GoodsType::Bait);
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
    EXPECT_EQ(EnumUtil::Parse("Boot", GoodsType::Bait, true), GoodsType::Bait);
    EXPECT_TRUE(log.Has("Invalid Enum (typeof: GoodsType): Boot"));
    EXPECT_EQ(int(TutorialID::AttackUpgrade) * 1000 + int(DisconnectReason::WebSocketNoConnect), 23013);

    using Net = NetworkMessageUtil;
    EXPECT_EQ(Net::PosToNet(1.5f) + Net::PosToNet(-0.003f), 384);
    EXPECT_EQ(Net::NetToPos(Net::PosToNet(130)), -126);
    EXPECT_EQ(Net::PosToNet(NAN) + Net::PosToNet(INFINITY), 0);
    EXPECT_EQ(Net::RotToNet(-90), 192);
    EXPECT_EQ(Net::RotToNet(360) + Net::RotToNet(45), 32);
}

}
}
