// What is drawn: order, masks, light and off-screen cameras.

#include "engine/log.h"
#include "engine/render/graphics.h"
#include "engine/render/image_file.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture_index.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/window.h"
#include "engine/resources.h"
#include "engine/scene.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <zstd.h>

namespace tidewake {
namespace {

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

// A scene seen by an off-screen camera: 20 x 20 world units on 40 x 40 pixels.
struct RenderTest : testing::Test {
    static void SetUpTestSuite() { Shown() = Window::Open("test", 64, 64); }
    static void TearDownTestSuite() { Shown().reset(); }
    static std::unique_ptr<Window>& Shown() {
        static std::unique_ptr<Window> window;
        return window;
    }

    RenderTest() : Eye(NewChild<Camera>(TestScene.Root())) {
        Eye.HalfHeight = 10;
        Eye.SetTarget(40, 40);
    }

    // Adds a square. `mask` is the stencil id of its material, `around` the id of the mask that contains it.
    MeshRenderer& Square(SceneObject& parent, Vec2 at, float size, float z, Color color,
                         const char* shader = "Quillfen/Sprite", int mask = 0, int around = 0) {
        auto& square = NewChild<MeshRenderer>(parent);
        square.Object().SetPosition({at, z});
        square.Shape.AddQuad({-size / 2, -size / 2}, {size / 2, size / 2}, {0, 0}, {1, 1}, color);
        auto material = std::make_shared<Material>(shader);
        material->SetNumber("_Stencil", float(mask));
        material->SetNumber("_ParentStencil", float(around));
        square.SetSharedMaterial(material);
        return square;
    }

    // Returns the colours at these places in the world, one letter each.
    std::string Look(std::initializer_list<Vec2> places) {
        Eye.RenderNow();
        auto pixels = Eye.ReadPixels();
        std::string letters;
        for (Vec2 place : places) {
            Vec2 pixel = Eye.WorldToScreen(place);
            const uint8_t* p = &pixels[size_t((39 - int(pixel.Y)) * 40 + int(pixel.X)) * 4];
            letters += p[0] > 200 ? 'r' : p[1] > 200 ? 'g' : p[2] > 200 ? 'b' : '.';
        }
        return letters;
    }

    Scene TestScene;
    Camera& Eye;
};

TEST_F(RenderTest, Assumes96DpiIfTheDpiOfTheScreenIsNotReported) { EXPECT_EQ(Screen::Dpi, 96); }

TEST_F(RenderTest, NearerObjectsAreDrawnOverFartherOnes) {
    auto& first = Square(TestScene.Root(), {0, 0}, 4, 1, RED);
    Square(TestScene.Root(), {0, 0}, 4, 1, GREEN);
    EXPECT_EQ(Look({{0, 0}}), "g");
    Square(first.Object(), {1, 1}, 2, -0.1f, BLUE); // a nearer child covers its parent's sibling
    EXPECT_EQ(Look({{1, 1}, {-1, -1}}), "bg");
    first.Object().SetLayerBelow(5);
    Eye.LayerMask = 1 << 5;
    EXPECT_EQ(Look({{1, 1}, {-1, -1}, {9, 9}}), "br.");
}

TEST_F(RenderTest, MasksClipOnlyTheirOwnContent) {
    auto& root = TestScene.Root();
    Square(root, {-5, 0}, 6, 5, BLUE, "Quillfen/SpriteMask", 2);          // mask of a list
    Square(root, {5, 0}, 6, 5, BLUE, "Quillfen/SpriteMask", 4);           // mask of a second list
    Square(root, {5, 2}, 4, 4, GREEN, "Quillfen/SpriteMaskedMask", 5, 4); // mask of a list inside the second one
    Square(root, {5, 3}, 2, 3, RED, "Quillfen/SpriteMasked", 5);
    Square(root, {5, -4}, 4, 3, RED, "Quillfen/SpriteMasked", 5); // completely outside the nested list
    auto& content = Square(root, {0, 0}, 12, 2, RED, "Quillfen/SpriteMasked", 2);
    EXPECT_EQ(Look({{-5, 0}, {0, 0}, {5, -2}, {5, 1}, {5, 2.5f}, {5, 3.5f}}), "r.bgr.");
    content.SharedMaterial()->SetNumber("_Stencil", 4); // now part of the second list; also covers the nested list
    EXPECT_EQ(Look({{-5, 0}, {3, 0}, {5, 1}}), "brr");
}

TEST_F(RenderTest, SolidShapesHideOnlyWhatIsBehindThem) {
    auto& root = TestScene.Root();
    Square(root, {0, 0}, 16, 9, RED);
    Square(root, {-4, 0}, 6, 8, BLUE.WithAlpha(0.9f)); // in front of red, but partly hidden by green
    Square(root, {-4, -4}, 8, 7, GREEN);
    Square(root, {-4, -6}, 2, 6, BLUE.WithAlpha(0.9f));
    EXPECT_EQ(Look({{4, 4}, {-4, 2}, {-4, -2}, {-4, -6}}), "rbgb");
    // A shape in front of a mask hides the mask, but not the mask's content that is in front of the shape.
    Square(root, {4, 4}, 4, 5, BLUE, "Quillfen/SpriteMask", 2);
    Square(root, {4, 4}, 6, 4, GREEN);
    Square(root, {4, 4}, 8, 3, RED, "Quillfen/SpriteMasked", 2);
    EXPECT_EQ(Look({{4, 4}, {4, 6.5f}}), "rg");
}

TEST_F(RenderTest, ALineKeepsItsWidthInPixelsWhenTheCameraZooms) {
    auto& line = NewChild<LineRenderer>(TestScene.Root());
    line.SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    line.Points = {{-8, 0}, {8, 0}};
    line.Tint = RED;
    line.PixelWidth = 6; // 3 world units at first
    EXPECT_EQ(Look({{0, 0}, {0, 1.2f}, {0, 2}, {0, -2}}), "rr..");
    Eye.HalfHeight = 5;
    EXPECT_EQ(Look({{0, 0}, {0, 0.6f}, {0, 1}}), "rr.");
    EXPECT_TRUE(Eye.ScreenToWorld({20, 20}) == Vec3(0, 0, 0));
}

TEST_F(RenderTest, ARotatedCameraDrawsWhatItPointsAt) {
    Square(TestScene.Root(), {3, 4}, 2, 0, RED);
    Eye.Object().SetPosition({1, 2, -100});
    Eye.Object().SetRotation(30);
    EXPECT_EQ(Look({{3, 4}, {3, 5.5f}, {4.5f, 4}}), "r..");
    Vec2 there = Eye.ScreenToWorld(Eye.WorldToScreen({3, 4})).XY();
    EXPECT_NEAR((there - Vec2{3, 4}).Length(), 0, 1e-4);
}

TEST_F(RenderTest, ColouredLightTintsLitObjectsButNoOthers) {
    Eye.Lit = Square(TestScene.Root(), {-5, 0}, 4, 0, WHITE).Object();
    Square(*Eye.Lit, {0, 5}, 4, 0, WHITE);
    Square(TestScene.Root(), {5, 0}, 4, 0, RED);
    Eye.Light = BLUE;
    EXPECT_EQ(Look({{-5, 0}, {-5, 5}, {5, 0}}), "bbr");
}

TEST_F(RenderTest, WasDrawnIsTrueForTransparentObjectsInViewAndFalseForObjectsOutOfView) {
    auto& near = Square(TestScene.Root(), {0, 0}, 4, 0, RED);
    auto& far = Square(TestScene.Root(), {50, 0}, 4, 0, RED);
    SetAlphaBelow(TestScene.Root(), 0);
    TestScene.RunFrame(0);
    EXPECT_EQ(Look({{0, 0}}), ".");
    EXPECT_TRUE(near.WasDrawn());
    EXPECT_FALSE(far.WasDrawn());
}

TEST_F(RenderTest, CamerasDrawOnlyInTheirViewportsAtAnyScreenSize) {
    Square(TestScene.Root(), {0, 0}, 100, 0, RED);
    auto& left = NewChild<Camera>(TestScene.Root());
    left.Viewport = {0, 0, 0.5f, 1};
    auto& right = NewChild<Camera>(TestScene.Root());
    right.Viewport = {0.5f, 0.5f, 0.5f, 0.5f};
    right.LayerMask = 0;
    right.Background = GREEN;
    for (Vec2 size : {Vec2{30, 80}, Vec2{200, 50}}) {
        Shown()->Resize(int(size.X), int(size.Y));
        TestScene.RunFrame(0);
        ASSERT_EQ(Screen::Width, size.X);
        EXPECT_FLOAT_EQ(left.Aspect(), size.X / 2 / size.Y);
        auto pixels = Graphics::CaptureScreen();
        auto at = [&](float x, float y) { // x and y: fractions of the screen's size, from its upper left corner
            const uint8_t* p = &pixels[(size_t(y * size.Y) * size_t(size.X) + size_t(x * size.X)) * 4];
            return p[0] ? 'r' : p[1] ? 'g' : '.';
        };
        EXPECT_EQ((std::string{at(0, 0), at(0.4f, 0.99f), at(0.99f, 0), at(0.99f, 0.99f)}), "rrg.");
    }
}

std::string Packed(const std::string& pixels) {
    std::string packed(ZSTD_compressBound(pixels.size()), '\0');
    packed.resize(ZSTD_compress(packed.data(), packed.size(), pixels.data(), pixels.size(), 1));
    return packed;
}

TEST_F(RenderTest, DamagedPicturesBecomePlainBoxesAndAreLoggedOnce) {
    std::string folder = std::filesystem::temp_directory_path() / ("pictures" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    std::string page = Packed(std::string(64 * 64 * 4, '\0'));
    std::ofstream(folder + "/half.rgba.zst") << page.substr(0, page.size() / 2);
    std::string line = "\t64\t64\t16\t32\t32\t0\t0\t0\t0\t255\t255\t255\tany\n";
    std::ofstream(folder + "/index.txt") << "page\tHalf\thalf.rgba.zst\t64\t64\n"
                                         << "picture\tTest/box\tHalf\t0\t0" << line
                                         << "picture\tTest/outside\tHalf\t60\t0" << line
                                         << "page\tHuge\thuge.rgba.zst\t1e9\t64\n"
                                         << "pict";
    LogCapture log;
    PictureIndex index = ReadPictureIndex(folder);
    EXPECT_TRUE(log.Has("3 unreadable lines, the first is line 3")) << log.Text();
    ASSERT_EQ(index.Pictures.size(), 1u); // Test/outside is missing: it reaches beyond its texture page

    int before = log.Count(LogLevel::Warning);
    auto& sprite = NewChild<SpriteRenderer>(TestScene.Root()).Setup(&index.Pictures[0], RED);
    EXPECT_EQ(Look({{0, 0}, {1.9f, 1.9f}, {2.1f, 0}}), "rr.");
    Look({});
    sprite.SetSprite(Resources::GetPicture("Test/nothing"));
    Resources::GetPicture("Test/nothing");
    EXPECT_EQ(log.Count(LogLevel::Warning) - before, 2) << log.Text(); // the damaged page, and the missing picture
    std::filesystem::remove_all(folder);
}

// The texture is green, so all other colours come from the shapes.
TEST_F(RenderTest, TransparentPartsOfASpriteAreNotDrawn) {
    std::string folder = std::filesystem::temp_directory_path() / ("shapes" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    std::string green;
    for (int i = 0; i < 64 * 64; ++i) green += std::string("\0\xFF\0\xFF", 4);
    std::ofstream(folder + "/page.rgba.zst") << Packed(green);
    std::string place = "\tPage\t0\t0\t64\t64\t4\t32\t32\t0\t0\t0\t0\t"; // 16 x 16 units around the middle
    std::string line = place + "255\t255\t255\t", inPurpleLight = place + "255\t0\t255\t";
    std::ofstream(folder + "/index.txt")
        << "page\tPage\tpage.rgba.zst\t64\t64\n"
        << "picture\tany" << line << "any\n"
        << "picture\tramp" << inPurpleLight // from yellow to cyan, which look red and blue in this light
        << "ramp\t0\t255\t255\t0\t255\t32\t255\t255\t0\t255\t33\t0\t255\t255\t255\t64\t0\t255\t255\t255\n"
        << "picture\tleft" << line << "outline\t3\t16\t64\t16\t64\t64\t64\t255\t0\t0\t48\t64\t0\t0\n"
        << "picture\tshort" << line << "outline\t900\t16\t64\n";
    PictureIndex index = ReadPictureIndex(folder);
    ASSERT_EQ(index.Pictures.size(), 4u);
    auto& sprite = NewChild<SpriteRenderer>(TestScene.Root()).Setup(nullptr);
    const char* const looks[] = {"ggggg", "rrbbb", ".gg.r", "ggggg"};
    for (size_t i = 0; i < 4; ++i) {
        sprite.SetSprite(&index.Pictures[i]);
        EXPECT_EQ(Look({{-6, 6}, {-2, 2}, {-2, -2}, {7, -1}, {-6, -6}}), looks[i]) << index.Pictures[i].Path;
    }

    // After some seconds in which only other textures were drawn, the texture page can be unloaded.
    sprite.SetAlpha(0);
    auto other = Texture::Create("other", 1, 1, std::vector<uint8_t>(4, 255));
    Square(TestScene.Root(), {0, 0}, 4, 0, RED).SharedMaterial()->SetMainTexture(other);
    for (int i = 0; i < 310; ++i) TestScene.RunFrame(0);
    EXPECT_EQ(Look({{0, 0}, {-6, 6}}), "r.");
    const PicturePage& page = *index.Pictures[0].Page;
    page.UnloadIdle();
    EXPECT_FALSE(page.Loaded);
    std::filesystem::remove_all(folder);
}

TEST(ImageFileTest, DecodesPhotosAndRejectsDamagedFiles) {
    std::vector<uint8_t> red;
    for (int i = 0; i < 64 * 32; ++i) red.insert(red.end(), {250, 10, 10, 255});
    std::string file = EncodeJpeg(64, 32, red, 85);
    auto photo = DecodeImage(file);
    ASSERT_TRUE(photo);
    EXPECT_EQ(photo->Width, 64);
    EXPECT_EQ(photo->Height, 32);
    EXPECT_NEAR(photo->Pixels[0], 250, 4);
    EXPECT_EQ(photo->Pixels[3], 255);
    EXPECT_FALSE(DecodeImage(std::string_view(file).substr(0, file.size() - 20))); // the end is missing
    EXPECT_FALSE(DecodeImage("\x89PNG, or so it says"));
    EXPECT_FALSE(DecodeImage(""));
}

}
}
