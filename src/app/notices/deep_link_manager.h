// Links into the game: a path of keys and values, offered to whoever wants it until somebody takes it.
#pragma once

#include "engine/component.h"

#include <map>

namespace tidewake {

using LinkData = std::map<std::string, std::string>;

// Data from outside, kept until one of the handlers takes it.
class DataHandlers {
public:
    using Handler = std::function<bool(const LinkData&)>; // true: taken

    void Register(const Tracked& owner, Handler handler); // until the owner goes; offers at once what is kept
    void Offer(LinkData data);                            // in place of what nobody has taken

private:
    void Process();

    std::vector<std::pair<Weak<const Tracked>, Handler>> _handlers;
    std::optional<LinkData> _data;
};

class DeepLinkManager : public Component {
public:
    // "/joinroom/R1/sender/Ann": the path and query of a link that the player has followed
    void ReceiveLink(std::string_view url);
    DataHandlers Handlers;
    static std::optional<LinkData> ParseLink(std::string_view url); // also with words before it

protected:
    void OnStart() override;

private:
    Task WatchCR(); // a desktop hands links over in a file, to a game that runs or to the next one
};

// Makes links to share, one at a time.
class DeepLinkGenerator : public Component {
public:
    void Generate(const std::string& urlMethod, const std::string& urlParam,
                  std::function<void(const std::string&)> onSuccess, std::function<void()> onFailure);

private:
    bool _isGenerating = false;
};

}
