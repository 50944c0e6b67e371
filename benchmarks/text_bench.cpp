#include "benchmarks/bench.h"
#include "engine/scene.h"
#include "engine/text/text_mesh.h"

namespace tidewake {
namespace {

// The time to wrap 200 characters and fit them into a box.
const Bench REBUILD("engine/text-rebuild-us", "us", [] {
    Scene scene;
    auto& text = NewChild<TextMesh>(scene.Root());
    std::string words;
    while (words.size() < 200) words += "Reel in slowly, ";
    text.SetText(words.substr(0, 200));
    float width = 10;
    return SecondsOf([&] {
               text.Change([&](TextSettings& s) { s.WordWrap = true, s.Box = {width = 21 - width, 5}; });
               text.RebuildNow();
           }) *
           1e6;
});

}
}
