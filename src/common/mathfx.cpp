#include "common/mathfx.h"

#include "engine/log.h"
#include "engine/motion/ease.h"

#include <charconv>

namespace tidewake {

float Mathfx::Berp(float start, float end, float value) {
    return start + (end - start) * Eased(Ease::Berp, std::clamp(value, 0.f, 1.f));
}

float Mathfx::LogValue01(float from, float to, float value01) {
    float share = value01 > 0 ? 1 + std::log10(value01) / 2 : 0;
    return tidewake::Lerp(from, to, std::clamp(share, 0.f, 1.f));
}

Color ColorUtil::Parse(std::string_view c) {
    uint32_t number = 0;
    bool good = c.size() == 7 || c.size() == 9;
    if (good) {
        auto [end, error] = std::from_chars(c.data() + 1, c.data() + c.size(), number, 16);
        good = error == std::errc() && end == c.data() + c.size();
    }
    if (!good) {
        LogError("Expected color string of format \"#aabbcc\"");
        return BLACK;
    }
    if (c.size() == 7) number = number << 8 | 255;
    auto part = [number](int shift) { return float(number >> shift & 255) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

std::string ColorUtil::ParseToHexa(Color c) {
    std::string text = "#";
    for (float part : {c.R, c.G, c.B}) {
        auto byte = unsigned(std::lround(std::clamp(part, 0.f, 1.f) * 255));
        (text += "0123456789ABCDEF"[byte >> 4]) += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

}
