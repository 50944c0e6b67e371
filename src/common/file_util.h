// Catch photos as files, and files from the net.
#pragma once

#include "engine/component.h"
#include "engine/render/image_file.h"

namespace tidewake {

struct FileUtil {
    static std::string GetDefaultTexturePath(const std::string& filename); // of the photo with this name
    static void SaveTexture(const Image& texture, const std::string& filename);
    static bool HasTexture(const std::string& filename);
    static std::optional<Image> LoadTexture(const std::string& filename);
};

// Downloads whole files. Exactly one of the two is called for each, in a later frame; neither once the loader is gone.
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
