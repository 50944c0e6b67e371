// The pictures that the game loads by path. A path is a name in this registry, never a file on disk.
#pragma once

#include "engine/render/picture.h"

namespace tidewake {

class Resources {
public:
    // "Prefab" at the end of a path is ignored: Icons/iconShopPrefab finds Icons/iconShop.
    static const Picture* FindPicture(std::string_view path); // null if there is none
    static const Picture* GetPicture(std::string_view path);  // if there is none: a red cross, and one warning

    // A texture that holds only this picture, so that it can repeat, as on lines and the sea floor. Null if there is no
    // such picture.
    static std::shared_ptr<Texture> FindTexture(std::string_view path);

    // Frees textures that have not been drawn for some seconds. They are loaded again when needed.
    static void UnloadUnused();
};

}
