// The pictures that the game loads by path. A path is a name in this registry, never a file on disk.
#pragma once

#include "engine/render/picture.h"

namespace tidewake {

class Resources {
public:
    // A final "Prefab" of a path plays no part for pictures: Icons/iconShopPrefab shows Icons/iconShop.
    static const Picture* FindPicture(std::string_view path); // none when there is none
    static const Picture* GetPicture(std::string_view path);  // a red cross and one warning instead

    // A texture that holds one picture alone, so that it can repeat: lines, the sea's floor. None when there is none.
    static std::shared_ptr<Texture> FindTexture(std::string_view path);

    // Lets go of textures that nobody has drawn for some seconds; they are read again when needed.
    static void UnloadUnused();
};

}
