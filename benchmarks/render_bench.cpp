#include "benchmarks/bench.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene.h"
#include "tests/empty_graphics.h"

namespace tidewake {
namespace {

// Moves every sprite in every frame.
class Shoal : public Component {
public:
    void OnUpdate() override {
        float time = float(Scene().Time().Game);
        for (size_t i = 0; i < Fish.size(); ++i)
            Fish[i]->SetPosition(
                {float(i % 100) * 0.2f - 10 + std::sin(time), float(i / 100) * 0.2f - 10, float(i % 7)});
    }
    std::vector<SceneObject*> Fish;
};

// The time for a frame of 10,000 moving sprites in 200 materials, each with its own texture.
const Bench FRAME("engine/frame-ms", "ms", [] {
    constexpr int SPRITES = 10000, MATERIALS = 200;
    EmptyWindow();
    Scene scene;
    NewChild<Camera>(scene.Root()).HalfHeight = 24;
    auto& shoal = NewChild<Shoal>(scene.Root());
    std::vector<Picture> pictures(MATERIALS);
    std::vector<MaterialRef> materials;
    for (int i = 0; i < MATERIALS; ++i) {
        auto page = std::make_shared<PicturePage>();
        page->Loaded = Texture::Adopt("Page " + std::to_string(i), 64, 64, uint32_t(1000 + i));
        page->Width = page->Height = 64;
        pictures[size_t(i)] = {.Page = page, .Pixels = {0, 0, 64, 64}, .Pivot = {32, 32}};
        materials.push_back(std::make_shared<Material>("Sprites/Default"));
    }
    for (int i = 0; i < SPRITES; ++i) {
        auto& sprite = NewChild<SpriteRenderer>(shoal).Setup(&pictures[size_t(i * MATERIALS / SPRITES)]);
        sprite.SetSharedMaterial(materials[size_t(i * MATERIALS / SPRITES)]);
        shoal.Fish.push_back(&sprite.Object());
    }
    return SecondsOf([&] { scene.RunFrame(1 / 60.0); }) * 1e3;
});

}
}
