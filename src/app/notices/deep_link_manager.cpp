#include "app/notices/deep_link_manager.h"

#include "common/dynamic_link_util.h"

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
    auto handlers = _handlers; // one of them may register another
    for (auto& [owner, handler] : handlers)
        if (owner.Live() && handler(data)) return _data.reset();
}

std::optional<LinkData> DeepLinkManager::ParseLink(std::string_view url) {
    url.remove_prefix(std::min(url.find_first_not_of('/'), url.size()));
    std::vector<std::string> parts(1);
    for (char c : url) c == '/' ? void(parts.emplace_back()) : parts.back().push_back(c);
    if (parts.size() < 2) return {};
    LinkData data;
    for (size_t i = 0; i + 1 < parts.size(); i += 2) data[parts[i]] = parts[i + 1];
    return data;
}

void DeepLinkManager::ReceiveLink(std::string_view url) {
    if (auto data = ParseLink(url)) Handlers.Offer(std::move(*data));
}

void DeepLinkManager::OnStart() {
    const char* link = std::getenv("TIDEWAKE_LINK");
    if (!link) return;
    ReceiveLink(link);
    unsetenv("TIDEWAKE_LINK"); // once: a dead room must not call the player back at every restart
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
