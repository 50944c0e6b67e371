#include "engine/text/font.h"

#include "engine/device/files.h"
#include "engine/log.h"

#include <fstream>
#include <map>

namespace tidewake {

struct FontFile {
    std::map<int, Font> Weights;
    int Width = 1, Height = 1;
    std::string Folder = Files::AssetsFolder() + "/fonts/";

    FontFile() {
        std::ifstream file(Folder + "metrics.txt");
        std::string kind;
        int weight;
        while (file >> kind) {
            if (kind == "page") {
                file >> Width >> Height;
            } else if (kind == "weight") {
                file >> weight;
                Font& font = Weights[weight];
                file >> font.Ascender >> font.Descender >> font.CapHeight;
                font._glyphs.resize(1);
            } else {
                uint32_t code;
                FontGlyph glyph;
                float x, y, width, height;
                file >> weight >> code >> glyph.Advance >> glyph.Corner.X >> glyph.Corner.Y >> x >> y >> width >>
                    height;
                glyph.Size = Vec2{width, height} / 64;
                glyph.UvMin = {x / float(Width), 1 - (y + height) / float(Height)};
                glyph.UvMax = {(x + width) / float(Width), 1 - y / float(Height)};
                Font& font = Weights[weight];
                if (code > 0xFFFF) continue;
                if (font._index.size() <= code) font._index.resize(code + 1);
                font._index[code] = uint16_t(font._glyphs.size());
                font._glyphs.push_back(glyph);
            }
        }
        if (Weights.empty()) {
            LogError("There is no font in " + Folder);
            Weights[500];
        }
    }
};

static const FontFile& File() {
    static const FontFile file;
    return file;
}

const Font& Font::OfWeight(int weight) {
    auto& weights = File().Weights;
    auto found = weights.lower_bound(weight);
    return found == weights.end() ? weights.rbegin()->second : found->second;
}

const std::shared_ptr<Texture>& Font::Page() {
    static const auto page = [] {
        std::vector<uint8_t> texels(size_t(File().Width) * size_t(File().Height));
        std::ifstream file(File().Folder + "page.gray", std::ios::binary);
        file.read(reinterpret_cast<char*>(texels.data()), std::streamsize(texels.size()));
        return Texture::CreateGray("Font", File().Width, File().Height, texels);
    }();
    return page;
}

const FontGlyph* Font::Find(char32_t character) const {
    if (character >= _index.size() || !_index[character]) return nullptr;
    return &_glyphs[_index[character]];
}

char32_t NextCharacter(std::string_view& text) {
    auto first = uint8_t(text[0]);
    size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    char32_t character = length == 1 ? first : first & (0x7F >> length);
    bool good = length > 0 && length <= text.size();
    for (size_t i = 1; good && i < length; ++i) {
        good = (uint8_t(text[i]) & 0xC0) == 0x80;
        character = character << 6 | (uint8_t(text[i]) & 0x3F);
    }
    text.remove_prefix(good ? length : 1);
    return good ? character : 0xFFFD;
}

void AppendCharacter(std::string& text, char32_t c) {
    if (c < 0x80)
        text += char(c);
    else if (c < 0x800)
        (text += char(0xC0 | c >> 6)) += char(0x80 | (c & 0x3F));
    else if (c < 0x10000)
        ((text += char(0xE0 | c >> 12)) += char(0x80 | (c >> 6 & 0x3F))) += char(0x80 | (c & 0x3F));
    else
        (((text += char(0xF0 | c >> 18)) += char(0x80 | (c >> 12 & 0x3F))) += char(0x80 | (c >> 6 & 0x3F))) +=
            char(0x80 | (c & 0x3F));
}

}
