// The texts of the game, from all sheets whose names begin with "texts_".
#pragma once

#include "common/localization.h"
#include "data/authoring/data_check.h"

namespace tidewake {

// Reports keys that occur twice, missing texts, placeholders that differ from the English text, and languages in which
// more than 5% of the texts are the same as in English.
std::vector<StringConfig> ReadTexts(const std::map<std::string, std::string>& sheets,
                                    const std::vector<NeededText>& needed, std::vector<std::string>& faults);

}
