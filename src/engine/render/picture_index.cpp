#include "engine/render/picture_index.h"

#include "engine/log.h"
#include "engine/render/image_file.h"

#include <charconv>
#include <fstream>

namespace tidewake {

namespace {

// Reads the fields of a line one by one. If a field is missing or unreadable, the whole line is bad.
class Line {
public:
    explicit Line(std::string_view rest) : _rest(rest) {}

    std::string_view Text() {
        size_t end = _rest.find('\t');
        std::string_view field = _rest.substr(0, end);
        _rest.remove_prefix(end == _rest.npos ? _rest.size() : end + 1);
        _good &= !field.empty();
        return field;
    }
    float Number() {
        std::string_view field = Text();
        float number = 0;
        auto read = std::from_chars(field.data(), field.data() + field.size(), number);
        _good &= read.ec == std::errc() && std::abs(number) < 1e6f;
        return number;
    }
    bool IsGood() const { return _good; }
    bool IsOver() const { return _rest.empty(); }

private:
    std::string_view _rest;
    bool _good = true;
};

bool AddPage(PictureIndex& index, Line& line, const std::string& folder) {
    auto page = std::make_shared<PicturePage>();
    page->Name = line.Text();
    page->File = folder + "/" + std::string(line.Text());
    page->Width = int(line.Number());
    page->Height = int(line.Number());
    if (!line.IsGood() || std::min(page->Width, page->Height) < 1 || std::max(page->Width, page->Height) > LARGEST_SIDE)
        return false;
    index.Pages.push_back(std::move(page));
    return true;
}

// Adds a row of two points to the mesh, and connects it with the row before.
// The points are in pixels from the picture's lower left corner.
void AddRow(const Picture& picture, Mesh& mesh, Vec2 a, Vec2 b, Color color = WHITE) {
    Vec2 page{float(picture.Page->Width), float(picture.Page->Height)};
    for (Vec2 at : {a, b}) {
        Vec2 uv{(picture.Pixels.X + at.X) / page.X, (picture.Pixels.Y + at.Y) / page.Y};
        mesh.Vertices.push_back({(at - picture.Pivot) / picture.PixelsPerUnit, uv, color});
    }
    size_t next = mesh.Vertices.size();
    if (next < 4) return;
    for (size_t corner : {4, 3, 2, 3, 2, 1}) mesh.Indices.push_back(uint16_t(next - corner));
}

void ReadShape(Picture& picture, Line& line) {
    std::string_view kind = line.Text();
    std::vector<float> numbers;
    while (!line.IsOver() && line.IsGood()) numbers.push_back(line.Number());
    float width = picture.Pixels.Width, height = picture.Pixels.Height;
    auto color = [&](size_t first) { // in the file, colours are multiplied by alpha
        const float* c = &numbers[first];
        float alpha = std::max(c[3], 1.f);
        return Color{c[0] / alpha, c[1] / alpha, c[2] / alpha, c[3] / 255};
    };
    picture.IsRamp = kind == "ramp";
    if (kind == "plain" && numbers.size() == 4) picture.Middle = color(0);
    if (kind == "ramp")
        for (size_t i = 0; i + 5 <= numbers.size(); i += 5)
            AddRow(picture, picture.Shape, {0, height - numbers[i]}, {width, height - numbers[i]}, color(i + 1));
    if (kind != "outline" || numbers.empty()) return;
    size_t points = size_t(std::max(numbers[0], 0.f)), core = 1 + 2 * points;
    if (points < 2 || numbers.size() != core + 3 + 2 * (points - 1)) return;
    Color solid{numbers[core] / 255, numbers[core + 1] / 255, numbers[core + 2] / 255, 1};
    for (size_t i = 0; i < points; ++i) {
        float x = width * float(i) / float(points - 1), next = width * float(i + 1) / float(points - 1);
        AddRow(picture, picture.Shape, {x, height - numbers[1 + 2 * i]}, {x, height - numbers[2 + 2 * i]});
        if (i + 1 == points) break;
        float top = height - numbers[core + 3 + 2 * i], bottom = height - numbers[core + 4 + 2 * i];
        if (top > bottom)
            picture.Core.AddQuad((Vec2{x, bottom} - picture.Pivot) / picture.PixelsPerUnit,
                                 (Vec2{next, top} - picture.Pivot) / picture.PixelsPerUnit, {}, {}, solid);
    }
}

bool AddPicture(PictureIndex& index, Line& line) {
    Picture picture;
    picture.Path = line.Text();
    std::string_view name = line.Text();
    auto& pages = index.Pages;
    auto page = std::find_if(pages.rbegin(), pages.rend(), [&](auto& other) { return other->Name == name; });
    if (page == pages.rend()) return false;
    picture.Page = *page;
    auto& pixels = picture.Pixels;
    pixels.X = line.Number();
    float top = line.Number();
    pixels.Width = line.Number();
    pixels.Height = line.Number();
    pixels.Y = float(picture.Page->Height) - top - pixels.Height;
    picture.PixelsPerUnit = line.Number();
    picture.Pivot.X = line.Number();
    picture.Pivot.Y = line.Number();
    picture.Borders.Left = line.Number();
    picture.Borders.Bottom = line.Number();
    picture.Borders.Right = line.Number();
    picture.Borders.Top = line.Number();
    for (float* channel : {&picture.Tint.R, &picture.Tint.G, &picture.Tint.B}) *channel = line.Number() / 255;
    bool lies = pixels.X >= 0 && pixels.Y >= 0 && top >= 0 && pixels.Width > 0 && pixels.Height > 0 &&
                pixels.X + pixels.Width <= float(picture.Page->Width);
    if (lies && picture.PixelsPerUnit > 0) ReadShape(picture, line);
    if (!line.IsGood() || !lies || picture.PixelsPerUnit <= 0) return false;
    index.Pictures.push_back(std::move(picture));
    return true;
}

}

PictureIndex ReadPictureIndex(const std::string& folder) {
    PictureIndex index;
    std::ifstream file(folder + "/index.txt");
    if (!file) {
        LogWarning("There are no pictures in " + folder);
        return index;
    }
    std::string text;
    int number = 0, damaged = 0, first = 0;
    while (std::getline(file, text)) {
        ++number;
        Line line(text);
        std::string_view kind = line.Text();
        bool good = kind == "page" ? AddPage(index, line, folder) : kind == "picture" && AddPicture(index, line);
        if (!good && !damaged++) first = number;
    }
    if (damaged)
        LogWarning("The index of the pictures in " + folder + " is damaged: " + std::to_string(damaged) +
                   " unreadable lines, the first is line " + std::to_string(first));
    return index;
}

}
