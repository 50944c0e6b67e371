#include "accounts_services/prompts/unsaved_warning.h"

#include "engine/device/files.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"

namespace tidewake {

UnsavedWarning& UnsavedWarning::Setup(GameMenuContext& context) {
    _context = &context;
    Start(WarnCR());
    return *this;
}

Task UnsavedWarning::WarnCR() {
    constexpr float PAUSE = 120; // seconds between two attempts to save
    for (;; co_await RealSeconds(PAUSE)) {
        co_await Until{[this] { return _context->IsReady(); }};
        if (Preferences::Commit()) continue;
        _context->ShowUnasked([this] {
            AlertPopup::Show(_context->Canvas(), "txt_unsavedTitle", "txt_unsavedDesc", "txt_unsavedButtonOk");
        });
    }
}

}
