#include "app/notices/deep_link_manager.h"

#include "common/dynamic_link_util.h"
#include "engine/device/files.h"
#include "engine/net/url.h"

namespace tidewake {

void DataHandlers::Register(const Tracked& owner, Handler handler) {
    _handlers.emplace_back(owner, std::move(handler));
    Process();
}

void DataHandlers::Offer(LinkData data) {
    _data = std::move(data);
    Process();
}

void DataHandlers::Process() {
    if (!_data) return;
    std::erase_if(_handlers, [](auto& entry) { return !entry.first.Live(); });
    LinkData data = *_data;
    auto handlers = _handlers; // a copy, because a handler may register another one
    for (auto& [owner, handler] : handlers)
        if (owner.Live() && handler(data)) return _data.reset();
}

std::optional<LinkData> DeepLinkManager::ParseLink(std::string_view url) {
    if (size_t scheme = url.find("://"); scheme != url.npos) // a whole address: skip everything up to its path
        url.remove_prefix(std::min(url.find('/', scheme + 3), url.size()));
    url.remove_prefix(std::min(url.find_first_not_of('/'), url.size()));
    std::vector<std::string> parts(1);
    for (char c : url) c == '/' ? void(parts.emplace_back()) : parts.back().push_back(c);
    if (parts.size() < 2) return {};
    LinkData data;
    for (size_t i = 0; i + 1 < parts.size(); i += 2) data[parts[i]] = PercentDecode(parts[i + 1]);
    return data;
}

void DeepLinkManager::ReceiveLink(std::string_view url) {
    if (auto data = ParseLink(url)) Handlers.Offer(std::move(*data));
}

void DeepLinkManager::OnStart() { Start(WatchCR()); }

Task DeepLinkManager::WatchCR() {
    const std::string file = Files::DataFolder() + "/link";
    while (true) {
        if (auto link = Files::Read(file)) {
            Files::Delete(file); // otherwise, every start would follow the link again
            ReceiveLink(*link);
        }
        co_await RealSeconds(1);
    }
}

void DeepLinkGenerator::Generate(const std::string& urlMethod, const std::string& urlParam,
                                 std::function<void(const std::string&)> onSuccess, std::function<void()> onFailure) {
    if (std::exchange(_isGenerating, true)) return;
    DynamicLinkUtil::CreateShortDynamicLink(*this, urlMethod, urlParam, [=, this](std::string link) {
        _isGenerating = false;
        if (!link.empty() && onSuccess) onSuccess(link);
        if (link.empty() && onFailure) onFailure();
    });
}

}
