#include "engine/resources.h"

#include "engine/log.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <unordered_set>

namespace tidewake {

namespace {

struct PathHash {
    using is_transparent = void;
    size_t operator()(std::string_view path) const { return std::hash<std::string_view>()(path); }
};

struct Registry {
    std::unordered_map<std::string, Picture, PathHash, std::equal_to<>> Pictures;
    std::unordered_set<std::string> Missing; // already warned about
    std::vector<std::pair<std::string, Resources::Template>> Templates;
    std::vector<std::shared_ptr<const PicturePage>> Pages;

    Registry() { ReadIndex(); }

    void ReadIndex() {
        const char* folder = std::getenv("TIDEWAKE_ASSETS");
        std::string pictures = std::string(folder ? folder : "build/assets") + "/pictures/";
        std::ifstream file(pictures + "index.txt");
        if (!file) return LogWarning("There are no pictures in " + pictures);
        std::unordered_map<std::string, std::shared_ptr<const PicturePage>> pages;
        std::string line;
        for (int number = 1; std::getline(file, line); ++number) {
            std::istringstream fields(line);
            std::string kind, name;
            std::getline(fields, kind, '\t');
            std::getline(fields, name, '\t');
            if (kind == "page") {
                auto page = std::make_shared<PicturePage>();
                page->Name = name;
                std::getline(fields, page->File, '\t');
                page->File = pictures + page->File;
                if (fields >> page->Width >> page->Height) {
                    pages[name] = page;
                    Pages.push_back(page);
                    continue;
                }
            } else if (kind == "picture") {
                Picture picture{.Path = name};
                std::string page;
                std::getline(fields, page, '\t');
                float top;
                if (fields >> picture.Pixels.X >> top >> picture.Pixels.Width >> picture.Pixels.Height >>
                        picture.PixelsPerUnit >> picture.Pivot.X >> picture.Pivot.Y >> picture.Borders.Left >>
                        picture.Borders.Bottom >> picture.Borders.Right >> picture.Borders.Top &&
                    pages.count(page)) {
                    picture.Page = pages[page];
                    picture.Pixels.Y = float(picture.Page->Height) - top - picture.Pixels.Height;
                    Pictures[name] = std::move(picture);
                    continue;
                }
            }
            LogWarning("Line " + std::to_string(number) + " of the pictures' index cannot be read");
        }
    }
};

Registry& All() {
    static Registry registry;
    return registry;
}

std::string_view PicturePath(std::string_view path) {
    return path.ends_with("Prefab") ? path.substr(0, path.size() - 6) : path;
}

const Resources::Template* FindTemplate(std::string_view path) {
    const Resources::Template* best = nullptr;
    size_t length = 0;
    for (auto& [pattern, build] : All().Templates) {
        bool open = pattern.ends_with('*');
        std::string_view start(pattern.data(), pattern.size() - open);
        if ((open ? path.starts_with(start) : path == start) && start.size() >= length) {
            best = &build;
            length = start.size();
        }
    }
    return best;
}

}

const std::shared_ptr<Texture>& PicturePage::Texture() const {
    if (Loaded) return Loaded;
    std::vector<uint8_t> pixels(size_t(Width) * size_t(Height) * 4);
    std::ifstream file(File, std::ios::binary);
    if (!file.read(reinterpret_cast<char*>(pixels.data()), std::streamsize(pixels.size())))
        LogWarning("The pictures in " + File + " are damaged or missing");
    return Loaded = tidewake::Texture::Create(Name, Width, Height, pixels);
}

const Picture* Resources::FindPicture(std::string_view path) {
    auto& pictures = All().Pictures;
    auto found = pictures.find(PicturePath(path));
    return found == pictures.end() ? nullptr : &found->second;
}

const Picture* Resources::GetPicture(std::string_view path) {
    if (const Picture* picture = FindPicture(path)) return picture;
    if (All().Missing.emplace(path).second) LogWarning("There is no picture " + std::string(path));
    return FindPicture("Icons/redX");
}

void Resources::AddPicture(Picture picture) {
    std::string path = picture.Path;
    All().Pictures[path] = std::move(picture);
}

void Resources::AddTemplate(std::string pattern, Template build) {
    All().Templates.emplace_back(std::move(pattern), std::move(build));
}

bool Resources::HasTemplate(std::string_view path) { return FindTemplate(path); }

SceneObject* Resources::Instantiate(std::string_view path, SceneObject& parent) {
    const Template* build = FindTemplate(path);
    return build ? (*build)(parent, path) : nullptr;
}

void Resources::UnloadUnused() {
    for (auto& page : All().Pages)
        if (page->Loaded && page->Loaded->IsIdle()) page->Loaded.reset();
}

}
