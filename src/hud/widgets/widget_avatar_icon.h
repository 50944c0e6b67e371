// A player's face: the head of the fisher, with its hat, in a frame.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class GearDatabase;
struct User;

class WidgetAvatarIcon : public OrvelWidget {
public:
    static WidgetAvatarIcon& Create(const GearDatabase& gearDB, const User& user);
    // Unknown ids result in the default fisher, no hat, and the default frame.
    static WidgetAvatarIcon& Create(const GearDatabase& gearDB, uint16_t fisherHashedId, uint16_t hatHashedId,
                                    uint16_t avatarFrameHashedId);
    void UpdateAvatar(uint16_t fisherHashedId, uint16_t hatHashedId, uint16_t frameHashedId);

private:
    const GearDatabase* _gearDB = nullptr;
};

}
