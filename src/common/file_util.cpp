#include "common/file_util.h"

#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/net/http_client.h"
#include "engine/scene.h"

namespace tidewake {

// Replaces slashes, so that a name cannot lead to a file in another folder. Names come from game data, which an
// untrusted server may have sent.
std::string FileUtil::GetDefaultTexturePath(const std::string& filename) {
    std::string name = filename;
    std::ranges::replace_if(name, [](char c) { return c == '/' || !c; }, '_');
    return Files::DataFolder() + "/" + name + ".jpg";
}

void FileUtil::SaveTexture(const Image& texture, const std::string& filename) {
    std::string reason;
    if (!Files::Write(GetDefaultTexturePath(filename), EncodeJpeg(texture.Width, texture.Height, texture.Pixels, 85),
                      &reason))
        LogWarning("SaveTexture() Exception throw while WriteAllBytes  " + reason);
}

bool FileUtil::HasTexture(const std::string& filename) { return Files::Exists(GetDefaultTexturePath(filename)); }

std::optional<Image> FileUtil::LoadTexture(const std::string& filename) {
    if (!HasTexture(filename)) return {};
    std::string reason;
    auto bytes = Files::Read(GetDefaultTexturePath(filename), &reason);
    if (!bytes) LogWarning("LoadTexture() Exception throw while ReadAllBytes  " + reason);
    return bytes ? DecodeImage(*bytes) : std::nullopt;
}

void RemoteFileLoader::GetRemoteFile(const std::string& url, std::function<void(std::string bytes)> onFileLoaded,
                                     ErrorCallback onError) {
    Start(GetRemoteFileCR(url, std::move(onFileLoaded), std::move(onError)));
}

void RemoteFileLoader::GetRemoteTexture(const std::string& url, std::function<void(Image texture)> onTextureLoaded,
                                        ErrorCallback onError) {
    GetRemoteFile(
        url,
        [onTextureLoaded, onError](std::string bytes) {
            if (auto image = DecodeImage(bytes))
                onTextureLoaded(std::move(*image));
            else
                onError(200, "Unexpected error : request was successful but data is null");
        },
        onError);
}

// Fails if the whole transfer takes longer than LIMIT, even if data is still arriving.
Task RemoteFileLoader::GetRemoteFileCR(std::string url, std::function<void(std::string bytes)> onFileLoaded,
                                       ErrorCallback onError) {
    constexpr double LIMIT = 3; // seconds of real time
    HttpRequest request("GET", url);
    request.Send();
    co_await NextFrame();
    co_await Until{[&] { return request.IsDone() || request.IsLate(LIMIT); }};
    if (!request.IsDone()) {
        onError(0, "Request timeout");
        co_return;
    }
    const HttpResponse& response = request.Response();
    if (response.NetworkError)
        onError(response.Status, response.ErrorText);
    else if (response.Status != 200)
        onError(response.Status, "Unexpected response code: " + std::to_string(response.Status));
    else if (response.Body)
        onFileLoaded(*response.Body);
    else
        onError(response.Status, "Unexpected error : request was successful but data is null");
}

}
