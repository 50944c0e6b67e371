// The keyboard that a phone shows on its screen. A computer has none.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class ScreenKeyboard {
public:
    enum class Kind : uint8_t { Default, EmailAddress };
    enum class Status : uint8_t { Visible, Done, Canceled };

    static inline ScreenKeyboard* Device = nullptr; // null if text comes from a real keyboard

    virtual ~ScreenKeyboard() = default;
    virtual void Open(const std::string& text, Kind kind, bool secure) = 0; // one line of text, without autocorrection
    virtual void Close() = 0;
    virtual bool IsVisible() const = 0;
    virtual Status GetStatus() const = 0;
    virtual const std::string& Text() const = 0;
    virtual void SetText(const std::string& text) = 0;
};

}
