// What reaches the pixels: order, masks and off-screen cameras.

#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/window.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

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

    RenderTest() : Eye(NewChild<Camera>(Stage.Root())) {
        Eye.HalfHeight = 10;
        Eye.SetTarget(40, 40);
    }

    // A square around x, y with a material that takes part in masking.
    MeshRenderer& Square(SceneObject& parent, Vec2 at, float size, float z, Color color, const char* shader = "Quillfen/Sprite",
                         int mask = 0, int around = 0) {
        auto& square = NewChild<MeshRenderer>(parent);
        square.Object().SetPosition({at, z});
        square.Shape.AddQuad({-size / 2, -size / 2}, {size / 2, size / 2}, {0, 0}, {1, 1}, color);
        auto material = std::make_shared<Material>(shader);
        material->SetNumber("_Stencil", float(mask));
        material->SetNumber("_ParentStencil", float(around));
        square.SetSharedMaterial(material);
        return square;
    }

    // The colours at some places in the world, a letter each.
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

    Scene Stage;
    Camera& Eye;
};

TEST_F(RenderTest, FarComesFirstThenTheOrderOfTheTree) {
    auto& first = Square(Stage.Root(), {0, 0}, 4, 1, RED);
    Square(Stage.Root(), {0, 0}, 4, 1, GREEN);
    EXPECT_EQ(Look({{0, 0}}), "g");
    Square(first.Object(), {1, 1}, 2, -0.1f, BLUE); // a deeper child lies over its parent's later sibling
    EXPECT_EQ(Look({{1, 1}, {-1, -1}}), "bg");
    first.Object().SetLayerBelow(5);
    Eye.LayerMask = 1 << 5;
    EXPECT_EQ(Look({{1, 1}, {-1, -1}, {9, 9}}), "br.");
}

TEST_F(RenderTest, MasksClipTheirOwnContentOnly) {
    auto& root = Stage.Root();
    Square(root, {-5, 0}, 6, 5, BLUE, "Quillfen/SpriteMask", 2);          // a list …
    Square(root, {5, 0}, 6, 5, BLUE, "Quillfen/SpriteMask", 4);           // … its neighbour
    Square(root, {5, 2}, 4, 4, GREEN, "Quillfen/SpriteMaskedMask", 5, 4); // and a list inside that
    Square(root, {5, 3}, 2, 3, RED, "Quillfen/SpriteMasked", 5);
    Square(root, {5, -4}, 4, 3, RED, "Quillfen/SpriteMasked", 5); // wholly outside the nested list
    auto& content = Square(root, {0, 0}, 12, 2, RED, "Quillfen/SpriteMasked", 2);
    EXPECT_EQ(Look({{-5, 0}, {0, 0}, {5, -2}, {5, 1}, {5, 2.5f}, {5, 3.5f}}), "r.bgr.");
    content.SharedMaterial()->SetNumber("_Stencil", 4); // also where the nested list lies on it
    EXPECT_EQ(Look({{-5, 0}, {3, 0}, {5, 1}}), "brr");
}

TEST_F(RenderTest, ALineIsAsWideOnEveryScreen) {
    auto& line = NewChild<LineRenderer>(Stage.Root());
    line.SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    line.Points = {{-8, 0}, {8, 0}};
    line.Tint = RED;
    line.PixelWidth = 6; // 3 units here
    EXPECT_EQ(Look({{0, 0}, {0, 1.2f}, {0, 2}, {0, -2}}), "rr..");
    Eye.HalfHeight = 5;
    EXPECT_EQ(Look({{0, 0}, {0, 0.6f}, {0, 1}}), "rr.");
    EXPECT_TRUE(Eye.ScreenToWorld({20, 20}) == Vec3(0, 0, 0));
}

}
}
