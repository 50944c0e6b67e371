#include "engine/scene.h"
#include "engine/text/text_mesh.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(RichTextTest, AppliesTagsAndShowsInvalidOnesAsText) {
    auto show = [](std::string_view text, bool rich = true) {
        std::string shown;
        for (const TextPiece& piece : ParseText(text, rich)) {
            if (piece.Bold) shown += '*';
            if (piece.Tint) shown += piece.Tint->R > 0.9f ? 'R' : 'C';
            if (piece.Alpha) shown += '~';
            if (piece.SizeFactor != 1) shown += std::to_string(int(piece.SizeFactor * 10));
            if (piece.SizeOffset != 0)
                shown += (piece.SizeOffset > 0 ? "+" : "") + std::to_string(int(piece.SizeOffset));
            if (piece.Sprite >= 0)
                shown += "[" + std::to_string(piece.Sprite) + "]";
            else
                AppendCharacter(shown, piece.Character);
        }
        return shown;
    };
    EXPECT_EQ(show("a<b>b</b></b>c"), "a*bc");
    EXPECT_EQ(show("<color=red>a<#00ff0080>b</color>c</color>d</color>e"), "RaCbRcde");
    EXPECT_EQ(show("<alpha=#80>a</color>b"), "~ab");
    EXPECT_EQ(show("<size=80%>a<size=-4>b</size>c</size>d</size>"), "8a8-4b8cd");
    EXPECT_EQ(show("<sprite=3>7<sprite=x>"), "[3]7<sprite=x>");
    EXPECT_EQ(show("1 < 2 > <color=nocolor>x <size=1e99> <"), "1 < 2 > <color=nocolor>x <size=1e99> <");
    EXPECT_EQ(show("<b>", false), "<b>");
    EXPECT_EQ(show("<b>" + EscapeTags("<size=9></b><lt>")), "*<*s*i*z*e*=*9*>*<*/*b*>*<*l*t*>");
    EXPECT_EQ(show("\xFF\xC3"), "\uFFFD\uFFFD");
}

struct TextTest : testing::Test {
    Scene TestScene;
    TextMesh& Label = NewChild<TextMesh>(TestScene.Root());
    Bounds Show(const std::string& text, const std::function<void(TextSettings&)>& change) {
        Label.SetText(text);
        Label.Change(change);
        return Label.WorldBounds();
    }
};

TEST_F(TextTest, PicksASizeThatFitsTheWidthAndHeightOfTheBox) {
    auto box = [](Vec2 size, bool wrap) {
        return [=](TextSettings& s) { s.Box = size, s.WordWrap = wrap, s.MinSize = 2, s.MaxSize = 30; };
    };
    Show("Hallo", box({20, 4}, false));
    EXPECT_EQ(Label.FittedSize(), 30);
    Bounds narrow = Show("Schatztruhe auswählen", box({5, 4}, false));
    EXPECT_LT(narrow.Size().X, 5);
    EXPECT_GT(narrow.Size().X, 4.5f);
    EXPECT_NEAR(narrow.Center().X, 0, 0.05f);
    Show("Hallo", box({20, 1}, false));
    EXPECT_NEAR(Label.FittedSize(), 15, 0.01f);

    std::string text = "Cast your line far out and wait until something bites, then reel";
    Bounds one = Show(text, box({12, 4}, false));
    Bounds wrapped = Show(text, box({12, 4}, true));
    EXPECT_GT(wrapped.Size().Y, one.Size().Y * 2);
    EXPECT_LE(wrapped.Size().X, 12);
    EXPECT_LE(wrapped.Size().Y, 4);
}

TEST_F(TextTest, BreaksAWordThatIsTooLongForALine) {
    auto wraps = [](bool autoSize) {
        return [=](TextSettings& s) {
            s.AutoSize = autoSize, s.Size = s.MaxSize = 15, s.Box = {10, 4}, s.WordWrap = true;
        };
    };
    for (bool autoSize : {false, true}) {
        EXPECT_LE(Show("Ann: " + std::string(100, 'w') + " :-)", wraps(autoSize)).Size().X, 10);
        EXPECT_GT(Label.Height(), 4 * Label.FittedSize() * TextMesh::UNITS_PER_POINT);
    }
    Show("Binnenschifffahrtsschein", wraps(true)); // a smaller size is enough, so the word isn't broken
    EXPECT_LT(Label.FittedSize(), 15);
    EXPECT_LT(Label.Height(), 2 * Label.FittedSize() * TextMesh::UNITS_PER_POINT);
}

TEST_F(TextTest, BreaksALongWordAtItsSoftHyphen) {
    auto wraps = [](float width) {
        return [=](TextSettings& s) { s.AutoSize = false, s.Size = 15, s.Box = {width, 10}, s.WordWrap = true; };
    };
    float whole = Show("Korallenhandschuhe", wraps(100)).Size().X, start = Show("Korallen-", wraps(100)).Size().X,
          end = Show("handschuhe", wraps(100)).Size().X;
    EXPECT_NEAR(Show("Korallen\u00ADhandschuhe", wraps(100)).Size().X, whole, 0.001f);
    EXPECT_NEAR(Show("Korallen\u00ADhandschuhe", wraps(whole * 0.9f)).Size().X, std::max(start, end), 0.001f);
}

TEST_F(TextTest, TheFontHasTheLettersOfManyLanguages) {
    for (std::string_view names = "Ayşe Çağlar Łukasz Hoa Nguyễn Иван Їжак Ελένη"; !names.empty();) {
        char32_t letter = NextCharacter(names);
        EXPECT_TRUE(Label.HasGlyph(letter)) << "U+" << std::hex << uint32_t(letter);
    }
}

TEST_F(TextTest, ALineBreakNeverSeparatesAnExclamationMarkFromItsWord) {
    auto wraps = [](float width) {
        return [=](TextSettings& s) { s.AutoSize = false, s.Size = 15, s.Box = {width, 10}, s.WordWrap = true; };
    };
    for (auto [start, end] : {std::pair{"Belle pêche", " !"}, {"Open chests:", " 3"}}) {
        float words = Show(start, wraps(100)).Size().X;
        // Breaks the first text into "Belle" and "pêche !".
        EXPECT_LT(Show(std::string(start) + end, wraps(words * 1.03f)).Size().X, words * 0.9f);
    }
}

TEST_F(TextTest, NoCentredTextEndsWithASingleShortWord) {
    auto wraps = [](float width) {
        return [=](TextSettings& s) { s.AutoSize = false, s.Size = 15, s.Box = {width, 10}, s.WordWrap = true; };
    };
    std::string text = "We couldn't change your name. Try again later.";
    float whole = Show(text, wraps(100)).Size().X;
    EXPECT_LT(Show(text, wraps(whole * 0.95f)).Size().X, whole * 0.65f); // otherwise, "later." would be alone
    EXPECT_LT(Label.Height(), 2.5f * Label.FittedSize() * TextMesh::UNITS_PER_POINT);
}

TEST_F(TextTest, AlignsWrapsAndCutsOffText) {
    auto settings = [](int horizontal, int vertical) {
        return [=](TextSettings& s) {
            s.AutoSize = false, s.Size = 15, s.Box = {10, 6}, s.Horizontal = horizontal, s.Vertical = vertical;
        };
    };
    Bounds corner = Show("Hi", settings(-1, 1));
    EXPECT_NEAR(corner.Min.X, -5, 0.1f);
    EXPECT_NEAR(corner.Max.Y, 3, 0.35f);
    corner = Show("Hi", settings(1, -1));
    EXPECT_NEAR(corner.Max.X, 5, 0.1f);
    EXPECT_NEAR(Show("Hi", settings(0, 0)).Center().Y, 0, 0.06f);

    float plain = Show("a", settings(-1, 0)).Max.X;
    EXPECT_GT(Show("a  ", settings(-1, 0)).Max.X, plain + 0.3f); // lets a text cursor stand after the spaces
    EXPECT_LT(Show("one very long line that does not fit", [](TextSettings& s) { s.Ellipsis = true; }).Max.X, 5.01f);
    Label.Change([](TextSettings& s) { s.WordWrap = true, s.Vertical = 0; });
    EXPECT_LE(Show(std::string(400, 'w') + " a b", [](auto&) {}).Size().Y, 6);
    EXPECT_TRUE(Label.HasGlyph('\n') && Label.HasGlyph(U'ß') && Label.HasGlyph(U'œ') && !Label.HasGlyph(U'水'));
    EXPECT_EQ(Show("", [](auto&) {}).Size().X, 0);
}

}
}
