// Hands texts and photos to whomever the player likes.
#pragma once

#include <string>

namespace tidewake {

struct SharingUtil {
    static void ShareText(const std::string& text);
    static void ShareImage(const std::string& imagePath, const std::string& caption);
    static void Share(const std::string& text, const std::string& imagePath);
};

}
