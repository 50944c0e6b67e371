// Lets the player send feedback on the game, together with a screenshot.
#pragma once

#include "engine/render/image_file.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelTextField;

class FeedbackMenuController : public Component {
public:
    FeedbackMenuController& Setup(GameMenuContext& context);
    void ShowFeedbackMenu();

private:
    Task ShowFeedbackMenuCR();

    GameMenuContext* _context = nullptr;
    TaskHandle _show;
};

class FeedbackMenuView : public OrvelView {
public:
    static FeedbackMenuView& Create(GameMenuContext& context, const Image& screenshot);

private:
    void Submit(const char* sentiment);

    GameMenuContext* _context = nullptr;
    OrvelTextField* _input = nullptr;
    std::string _picture; // the screenshot, encoded as JPEG
};

}
