#include "backend/user.h"

#include "common/game_version.h"
#include "common/localization.h"

#include <charconv>

namespace tidewake {

namespace {
#if defined(__ANDROID__)
constexpr const char* PLATFORM = "Android";
#elif defined(__APPLE__)
constexpr const char* PLATFORM = "iOS";
#else
constexpr const char* PLATFORM = "Linux";
#endif
}

User::User(std::string uid) {
    Uid = std::move(uid);
    FirstLoginTime = LastLoginTime = TimeUtil::Format(DateTime::UtcNow());
}

void User::UpdateWithUser(const User& other) {
    PlayerName = other.PlayerName;
    PlayerAvatar = other.PlayerAvatar;
    FirstLoginTime = other.FirstLoginTime;
    LastLoginTime = other.LastLoginTime;
    XP = other.XP;
    Tags = other.Tags;
    AfterReading();
}

DateTime User::FirstLogin() const { return TimeUtil::Parse(FirstLoginTime, TimeUtil::InvalidDate); }
DateTime User::LastLogin() const { return TimeUtil::Parse(LastLoginTime, TimeUtil::InvalidDate); }
DateTime User::LastTimeSeenOnline() const { return PlayerRecord ? PlayerRecord->UpdateDateTime : LastLogin(); }

bool User::HasTag(std::string_view tag) const { return _tagsSet.count(ToLower(tag)); }

bool User::IsOnline(DateTime now) const {
    return PlayerRecord && !PlayerRecord->RoomID.empty() && now.SecondsSince(PlayerRecord->UpdateDateTime) < 5 * 60;
}

void User::BeforeWriting() {
    Platform = PLATFORM;
    Version = GameVersion::GetGameVersion();
}

void User::AfterReading() {
    if (!Tags.empty()) { // if the list is empty, the old tags stay
        _tagsSet.clear();
        for (size_t from = 0, comma; from <= Tags.size(); from = comma + 1) {
            comma = std::min(Tags.find(',', from), Tags.size());
            _tagsSet.insert(Tags.substr(from, comma - from));
        }
    }
    BeforeWriting();
}

uint16_t UserExtension::GetAvatarParam(std::string_view avatar, int paramIndex) {
    for (; paramIndex > 0; --paramIndex) {
        size_t comma = avatar.find(',');
        if (comma == avatar.npos) return 0;
        avatar.remove_prefix(comma + 1);
    }
    avatar = avatar.substr(0, avatar.find(','));
    uint16_t id = 0;
    auto [end, error] = std::from_chars(avatar.data(), avatar.data() + avatar.size(), id);
    return error == std::errc() && end == avatar.data() + avatar.size() ? id : 0;
}

std::string UserExtension::BuildAvatarId(uint16_t fisherHashedId, uint16_t hatHashedId, uint16_t frameHashedId) {
    return std::to_string(fisherHashedId) + "," + std::to_string(hatHashedId) + "," + std::to_string(frameHashedId);
}

}
