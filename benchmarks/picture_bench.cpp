// The cost of drawing the game without a graphics card, in a window of 540x960. For each scene: the processor time per
// frame, on all threads together, and how many times the pixels of the whole screen are filled.

#include "benchmarks/bench.h"
#include "economy/shop/shop_menu_controller.h"
#include "engine/random.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "tests/game/angler.h"

#include <epoxy/gl.h>
#include <sys/resource.h>

namespace tidewake {
namespace {

double ProcessorSeconds() {
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    auto seconds = [](timeval time) { return double(time.tv_sec) + double(time.tv_usec) * 1e-6; };
    return seconds(used.ru_utime) + seconds(used.ru_stime);
}

// Measures overdraw: the total area of a frame's triangles, as a multiple of the screen's area.
class FilledScreens {
public:
    static double In(const std::function<void()>& frame) {
        filled = 0;
        nearest.fill(0);
        auto upload = std::exchange(glBufferData, [](GLenum target, GLsizeiptr size, const void* data, GLenum use) {
            auto* start = static_cast<const std::byte*>(data);
            (target == GL_ARRAY_BUFFER ? vertices : indices).assign(start, start + size);
            bufferData(target, size, data, use);
        });
        auto place = std::exchange(glUniform4f, [](GLint at, GLfloat x, GLfloat y, GLfloat width, GLfloat height) {
            middle = {x, y};
            half = {width, height};
            uniform4f(at, x, y, width, height);
        });
        auto draw = std::exchange(glDrawElements, [](GLenum kind, GLsizei count, GLenum type, const void* first) {
            for (GLsizei i = 0; i < count; i += 3) Count(size_t(first) / 4 + size_t(i));
            drawElements(kind, count, type, first);
        });
        bufferData = upload, uniform4f = place, drawElements = draw;
        frame();
        glBufferData = upload, glUniform4f = place, glDrawElements = draw;
        return filled;
    }

private:
    static void Count(size_t triangle) { // adds the sample points that the triangle covers
        GLboolean hides = false;         // true if the triangle hides what is later drawn behind it
        glGetBooleanv(GL_DEPTH_WRITEMASK, &hides);
        std::array<Vec2, 3> at;
        uint16_t level = 0;
        for (size_t i = 0; i < 3; ++i) {
            uint32_t index;
            std::memcpy(&index, &indices[(triangle + i) * 4], 4);
            std::memcpy(&at[i], &vertices[index * STRIDE], sizeof(Vec2));
            std::memcpy(&level, &vertices[(index + 1) * STRIDE - sizeof level], sizeof level);
            at[i] = {(at[i].X - middle.X + half.X) / (2 * half.X) * ACROSS,
                     (at[i].Y - middle.Y + half.Y) / (2 * half.Y) * UP};
        }
        auto [left, right] = std::minmax({at[0].X, at[1].X, at[2].X});
        auto [low, high] = std::minmax({at[0].Y, at[1].Y, at[2].Y});
        auto isLeftOf = [](Vec2 a, Vec2 b, Vec2 p) { return (b.X - a.X) * (p.Y - a.Y) > (b.Y - a.Y) * (p.X - a.X); };
        for (int y = std::max(0, int(low)); y < std::min(UP, int(high) + 1); ++y)
            for (int x = std::max(0, int(left)); x < std::min(ACROSS, int(right) + 1); ++x) {
                Vec2 p{float(x) + 0.5f, float(y) + 0.5f};
                bool side = isLeftOf(at[0], at[1], p);
                uint16_t& there = nearest[size_t(y * ACROSS + x)];
                if (side != isLeftOf(at[1], at[2], p) || side != isLeftOf(at[2], at[0], p) || level <= there) continue;
                filled += 1. / (ACROSS * UP);
                if (hides) there = level;
            }
    }

    static constexpr int ACROSS = 108, UP = 192;
    static constexpr size_t STRIDE = 24; // bytes per vertex: the first are its X and Y, the last two its depth
    static inline std::array<uint16_t, ACROSS * UP> nearest;
    static inline double filled = 0;
    static inline std::vector<std::byte> vertices, indices;
    static inline Vec2 middle, half;
    static inline decltype(glBufferData) bufferData = nullptr;
    static inline decltype(glUniform4f) uniform4f = nullptr;
    static inline decltype(glDrawElements) drawElements = nullptr;
};

struct Cost {
    double Milliseconds = INFINITY, Screens = 0;
};

// Plays through all scenes once, and measures each of them.
class Pictures {
public:
    static const Cost& Of(const std::string& scene) {
        static Pictures all;
        return all._costs.at(scene);
    }

private:
    Pictures() {
        Random::Global() = Random(1); // so that the sea is always the same
        _player.SignInAsGuest();
        _angler.Begin();
        _player.Game()->World().EnvironmentManager().SetMeteoStatus(MeteoStatus::Day);
        _angler.TakeRewards();
        _player.Wait(5);
        Measure("sea");

        _angler.Tap(*_angler.Menus().HudView().BaitWidget);
        _player.Wait(1);
        Measure("popup");
        _angler.Dismiss();

        _angler.Menus().Shop().Show(ShopTab::Bait);
        _player.Wait(1);
        Measure("shop", [](int frame) { // a finger scrolls the list up and down
            float way = std::abs(float(frame % 60) / 30 - 1);
            DeviceInput::MoveTouch(1, {float(Screen::Width) / 8, float(Screen::Height) * (0.7f - 0.3f * way)});
        });
        DeviceInput::EndTouch(1);
        _player.Wait(0.5);
        _angler.Menus().Canvas().Pop();
        _player.Wait(0.5);

        glEnable(GL_RASTERIZER_DISCARD); // draw nothing until a fish bites, to save time
        _angler.WaitForBite();
        glDisable(GL_RASTERIZER_DISCARD);
        _angler.Land();
        _player.Wait(5);
        Measure("catch");
    }

    void Measure(const char* scene, const std::function<void(int)>& touch = [](int) {}) {
        constexpr int ROUNDS = 6, FRAMES = 10;
        Cost& cost = _costs[scene];
        for (int round = 0, frame = 0; round < ROUNDS; ++round) {
            glFinish();
            double start = ProcessorSeconds();
            for (int i = 0; i < FRAMES; ++i) {
                touch(++frame);
                _player.Frame();
            }
            glFinish();
            cost.Milliseconds = std::min(cost.Milliseconds, (ProcessorSeconds() - start) * 1e3 / FRAMES);
        }
        cost.Screens = FilledScreens::In([&] { _player.Frame(); });
        if (const char* folder = std::getenv("TIDEWAKE_PICTURES"))
            _player.SavePicture(std::string(folder) + "/" + scene + ".png");
    }

    LogCapture _log;
    InProcessServer _server;
    ScriptedPlayer _player{true};
    Angler _angler{_player};
    std::map<std::string, Cost> _costs;
};

const Bench SEA("picture/sea-ms", "ms", [] { return Pictures::Of("sea").Milliseconds; });
const Bench SEA_SCREENS("picture/sea-screens", "screens", [] { return Pictures::Of("sea").Screens; });
const Bench POPUP("picture/popup-ms", "ms", [] { return Pictures::Of("popup").Milliseconds; });
const Bench POPUP_SCREENS("picture/popup-screens", "screens", [] { return Pictures::Of("popup").Screens; });
const Bench SHOP("picture/shop-ms", "ms", [] { return Pictures::Of("shop").Milliseconds; });
const Bench SHOP_SCREENS("picture/shop-screens", "screens", [] { return Pictures::Of("shop").Screens; });
const Bench CATCH("picture/catch-ms", "ms", [] { return Pictures::Of("catch").Milliseconds; });
const Bench CATCH_SCREENS("picture/catch-screens", "screens", [] { return Pictures::Of("catch").Screens; });

}
}
