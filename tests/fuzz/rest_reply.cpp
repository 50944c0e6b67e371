// Whatever the backend sends, the client must not crash when it reads the reply and uses the records in it.

#include "backend/cloud/local_cloud_auth.h"
#include "backend/mailbox_api.h"
#include "backend/ranking_api.h"
#include "backend/social_api.h"
#include "backend/token_api.h"
#include "backend/user_api.h"
#include "backend/vrask_api.h"
#include "tests/fuzz/silence.h"

using namespace tidewake;

namespace {

template<class Record> Record Read(std::string_view text) {
    Record record;
    FromJson(text, record);
    Record again;
    if (!FromJson(ToJson(record), again)) __builtin_trap();
    return record;
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    SetLogHandler(silence);
    std::string_view text(reinterpret_cast<const char*>(data), size);
    UserAPI::LoginResponse login = Read<UserAPI::LoginResponse>(text);
    for (int i = 0; i < 4; ++i) UserExtension::GetAvatarParam(login.User.PlayerAvatar, i);
    login.User.LastTimeSeenOnline();
    FriendList friends = Read<FriendList>(text);
    std::stable_sort(friends.Friends.begin(), friends.Friends.end(), &Friend::SortByLastSeenOnline);
    for (PlayerRecord& record : Read<SearchPlayersResponse>(text).Players) {
        login.User.UpdateServerInfo(record);
        login.User.IsOnline(DateTime::Max());
    }
    Read<SecureTokenServerResponse>(text).Parse();
    Read<GlobalStatsResponse>(text);
    Read<PlayerInbox>(text);
    Read<RankEntries>(text);
    Read<GameStageScoreResponse>(text);
    Read<GameStageResponse>(text);
    Read<LocalCloudAuth::SignedIn>(text);
    return 0;
}
