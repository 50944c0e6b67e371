// Links into the game, such as invitations. Each link contains keys and values, which are offered to the registered
// handlers until one accepts them.
#pragma once

#include "engine/component.h"

#include <map>

namespace tidewake {

using LinkData = std::map<std::string, std::string>;

// Offers data from a link or a push message to its handlers, and keeps it until one of them accepts it.
class DataHandlers {
public:
    using Handler = std::function<bool(const LinkData&)>; // returns true if it accepts the data

    // Adds a handler until its owner is destroyed. If data is already waiting, offers it to the handler at once.
    void Register(const Tracked& owner, Handler handler);
    void Offer(LinkData data); // replaces data that no handler has accepted yet

private:
    void Process();

    std::vector<std::pair<Weak<const Tracked>, Handler>> _handlers;
    std::optional<LinkData> _data;
};

class DeepLinkManager : public Component {
public:
    // Handles a link that the player has followed: a whole address, or only its path, as in "/joinroom/R1/sender/Ann".
    void ReceiveLink(std::string_view url);
    DataHandlers Handlers;
    static std::optional<LinkData> ParseLink(std::string_view url); // ignores any text in front of the address

protected:
    void OnStart() override;

private:
    Task WatchCR(); // polls the file in which ./play stores a link that the player has opened
};

// Creates links for sharing. Calls are ignored while another link is being created.
class DeepLinkGenerator : public Component {
public:
    void Generate(const std::string& urlMethod, const std::string& urlParam,
                  std::function<void(const std::string&)> onSuccess, std::function<void()> onFailure);

private:
    bool _isGenerating = false;
};

}
