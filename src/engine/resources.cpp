#include "engine/resources.h"

#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/render/picture_index.h"

#include <unordered_set>

namespace tidewake {

namespace {

struct PathHash {
    using is_transparent = void;
    size_t operator()(std::string_view path) const { return std::hash<std::string_view>()(path); }
};

template<class T> using ByPath = std::unordered_map<std::string, T, PathHash, std::equal_to<>>;

struct PictureRegistry {
    ByPath<Picture> Pictures;
    ByPath<std::shared_ptr<Texture>> Textures; // textures that hold only a single picture
    std::vector<std::shared_ptr<const PicturePage>> Pages;
    std::unordered_set<std::string> Missing; // paths that have already been warned about

    PictureRegistry() {
        PictureIndex index = ReadPictureIndex(Files::AssetsFolder() + "/pictures");
        Pages = std::move(index.Pages);
        for (Picture& picture : index.Pictures) {
            std::string path = picture.Path;
            Pictures[path] = std::move(picture);
        }
    }
};

PictureRegistry& Pictures() {
    static PictureRegistry registry;
    return registry;
}

std::string_view PicturePath(std::string_view path) {
    return path.ends_with("Prefab") ? path.substr(0, path.size() - 6) : path;
}

}

const Picture* Resources::FindPicture(std::string_view path) {
    auto& pictures = Pictures().Pictures;
    auto found = pictures.find(PicturePath(path));
    return found == pictures.end() ? nullptr : &found->second;
}

const Picture* Resources::GetPicture(std::string_view path) {
    if (const Picture* picture = FindPicture(path)) return picture;
    if (Pictures().Missing.emplace(path).second) LogWarning("There is no picture " + std::string(path));
    return FindPicture("Icons/redX");
}

std::shared_ptr<Texture> Resources::FindTexture(std::string_view path) {
    const Picture* picture = FindPicture(path);
    if (!picture) return nullptr;
    auto& texture = Pictures().Textures[picture->Path];
    // A texture that was created before there was a window is empty, and must be created again.
    if (!texture || !texture->Handle()) texture = picture->CutOut();
    return texture;
}

void Resources::UnloadUnused() {
    for (auto& page : Pictures().Pages) page->UnloadIdle();
    std::erase_if(Pictures().Textures,
                  [](auto& entry) { return entry.second.use_count() == 1 && entry.second->IsIdle(); });
}

}
