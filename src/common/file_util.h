// Stores photos of catches, and downloads files.
#pragma once

#include "engine/component.h"
#include "engine/render/image_file.h"

namespace tidewake {

struct FileUtil {
    static std::string GetDefaultTexturePath(const std::string& filename); // path of the photo with this name
    static void SaveTexture(const Image& texture, const std::string& filename);
    static bool HasTexture(const std::string& filename);
    static std::optional<Image> LoadTexture(const std::string& filename);
};

// Downloads files. Each request calls exactly one of its two callbacks, once and in a later frame. No callback comes
// after the loader is destroyed.
class RemoteFileLoader : public Component {
public:
    using ErrorCallback = std::function<void(long status, std::string reason)>;

    void GetRemoteFile(const std::string& url, std::function<void(std::string bytes)> onFileLoaded,
                       ErrorCallback onError);
    void GetRemoteTexture(const std::string& url, std::function<void(Image texture)> onTextureLoaded,
                          ErrorCallback onError);

private:
    Task GetRemoteFileCR(std::string url, std::function<void(std::string bytes)> onFileLoaded, ErrorCallback onError);
};

}
