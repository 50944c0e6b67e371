#include "gamedata/key_value_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"

#include <charconv>

namespace tidewake {

const std::string* KeyValueDatabase::Find(KeyValue key) const {
    auto found = std::find_if(_keyValueConfig.rbegin(), _keyValueConfig.rend(),
                              [&](auto& row) { return row.Key == EnumUtil::Name(key); });
    if (found != _keyValueConfig.rend()) return &found->Value;
    LogWarning("KeyValueDatabase: Missing key: " + std::string(EnumUtil::Name(key)));
    return nullptr;
}

template<class T> T KeyValueDatabase::Convert(KeyValue key, T def) const {
    const std::string* value = Find(key);
    if (!value) return def;
    if constexpr (std::is_same_v<T, bool>) {
        if (ToLower(*value) == "true") return true;
        if (ToLower(*value) == "false") return false;
    } else {
        T number;
        auto [end, error] = std::from_chars(value->data(), value->data() + value->size(), number);
        if (error == std::errc() && end == value->data() + value->size()) return number;
    }
    LogInformation("'" + *value + "' has the wrong form");
    LogWarning("KeyValueDatabase: Invalid conversion for key: " + std::string(EnumUtil::Name(key)));
    return def;
}

bool KeyValueDatabase::Get(KeyValue key, bool def) const { return Convert(key, def); }
int KeyValueDatabase::Get(KeyValue key, int def) const { return Convert(key, def); }
float KeyValueDatabase::Get(KeyValue key, float def) const { return Convert(key, def); }

std::string KeyValueDatabase::Get(KeyValue key, const char* def) const {
    const std::string* value = Find(key);
    return value ? *value : def;
}

int KeyValueDatabase::GetChestOpenCost(float hoursLeft) const {
    return int(std::ceil(Get(KeyValue::ChestUnlockCostPerHour, 10.f) * std::max(0.f, hoursLeft)));
}

int KeyValueDatabase::GetContestWinners() const { return Get(KeyValue::ContestWinners, 3); }

}
