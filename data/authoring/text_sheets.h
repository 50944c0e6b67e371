// The texts of the game, from all sheets whose names begin with "texts_".
#pragma once

#include "common/localization.h"
#include "data/authoring/data_check.h"

namespace tidewake {

// Faults: a key that stands twice, a missing text, placeholders that differ between languages, a language that mostly
// repeats the English.
std::vector<StringConfig> ReadTexts(const std::map<std::string, std::string>& sheets,
                                    const std::vector<NeededText>& needed, std::vector<std::string>& faults);

}
