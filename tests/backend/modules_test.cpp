#include "tests/backend/backend_fixture.h"

#include "backend/mailbox_api.h"
#include "backend/ranking_manager.h"
#include "backend/social_api.h"
#include "backend/storage_manager.h"
#include "backend/vrask_manager.h"
#include "common/localization.h"

namespace tidewake {
namespace {

TEST_F(BackendTest, AddingAFriendReportsAFullListAndAnUnknownPlayerSeparately) {
    SocialAPI social(*Context.Manager);
    auto failed = Context.Noting<const BackendRequest&>("error");
    auto gotFriend = [this](const Friend& one) { Context.Note(one.Uid + one.PlayerName()); };
    auto add = [&](int status, const char* body) {
        AnswerWith(status, body);
        social.AddFriend(Login, "f1", {Context, gotFriend},
                         {Context, [this](const std::string& uid) { Context.Note("none:" + uid); }},
                         Context.Noting<>("full"), failed);
        return TakeNotes();
    };
    const char* ben = R"({"Uid":"f1","PublicUser":{"Uid":"f1","PlayerName":"Ben"}})";
    EXPECT_EQ(add(201, ben), "f1Ben ");
    EXPECT_EQ(add(200, ben), "error ");
    EXPECT_EQ(add(201, "oops"), "error ");
    EXPECT_EQ(add(403, ""), "full ");
    EXPECT_EQ(add(404, ""), "none:f1 ");

    auto list = [&](int status, const std::string& body) {
        AnswerWith(status, body);
        social.GetFriends(
            Login,
            {Context, [this](const std::vector<Friend>& friends) { Context.Note(std::to_string(friends.size())); }},
            failed);
        return TakeNotes();
    };
    EXPECT_EQ(list(200, std::string(R"({"Friends":[)") + ben + "," + ben + "]}"), "2 ");
    EXPECT_EQ(list(404, "not for reading"), "0 ");

    social.RemoveFriend(Login, Friend("f1"), {Context, gotFriend}, failed);
    EXPECT_EQ(TakeNotes(), "f1 ");
    AnswerWith(200);
    TakeRequests();
    social.RegisterAlias(Login, "g123", Context.Noting<>("alias"), failed);
    EXPECT_EQ(TakeNotes(), "alias ");
    EXPECT_EQ(LastBody(), "g123");
    EXPECT_EQ(LastAuthorization(), "Basic bWU6c2VjcmV0");
}

TEST_F(BackendTest, AMissingLeaderboardOrInboxReadsAsEmpty) {
    auto failed = Context.Noting<const BackendRequest&>("error");
    auto board = [this](const RankEntries& entries) {
        Context.Note(std::to_string(entries.Entries.size()) + "/" + std::to_string(entries.NbTotalEntries));
    };
    RankingAPI ranking(*Context.Manager);
    AnswerWith(404);
    ranking.GetLeaderboard(Login, "week 1", {Context, board}, failed);
    EXPECT_EQ(TakeNotes(), "0/0 ");
    MailboxAPI(*Context.Manager)
        .Get(Login,
             {Context, [this](const PlayerInbox& inbox) { Context.Note(std::to_string(inbox.Messages.size())); }},
             failed);
    EXPECT_EQ(TakeNotes(), "0 ");
    AnswerWith(200, R"({"Entries":[{"Uid":"a","Score":5,"Position":1}],"NbTotalEntries":90})");
    ranking.SearchLeaderboard(Login, "week 1", {"a", "b", "c"}, {Context, board}, failed);
    EXPECT_EQ(TakeNotes(), "1/90 ");
    EXPECT_EQ(TakeRequests(), "GET /ranking/leaderboards/week%201/me\nGET /mailbox/inbox/me\nGET "
                              "/ranking/leaderboards/week%201/search/a,b,c\n");

    // A failed request for a leaderboard is logged, but shows no alert.
    LogCapture log;
    AnswerWith(401);
    NewChild<RankingManager>(Context).Setup(ranking, std::make_shared<Session>(Login)).GetLeaderboard("x", {}, failed);
    EXPECT_EQ(TakeNotes(), "error ");
    EXPECT_TRUE(log.Has("ranking API error")) << log.Text();
}

TEST_F(BackendTest, AFailedRequestForStagesRaisesAnErrorEventButAFailedFeedbackRequestDoesNot) {
    Context.Current = std::make_shared<User>("me");
    auto& vrask =
        NewChild<VraskManager>(Context).Setup(Context, VraskAPI(*Context.Manager), std::make_shared<Session>(Login));
    AnswerWith(500);
    vrask.SendFeedback("good", "\"fun\"", {}, {}, Context.Noting<int64_t>("failed"));
    EXPECT_EQ(TakeNotes(), "failed ");
    EXPECT_EQ(LastBody(), R"({"Sentiment":"good","Comments":"\"fun\"","TextureData":""})");
    vrask.GetActiveGameStages({}, Context.Noting<>("failed"));
    EXPECT_EQ(TakeNotes(), "error:vrask500 failed ");
    EXPECT_EQ(LastAuthorization(), "");
}

TEST_F(BackendTest, TextsReadFromTheServerAreCachedForFifteenMinutes) {
    auto& storage = NewChild<StorageManager>(Context).Setup(Context, StorageAPI(*Context.Manager));
    auto read = [&] {
        storage.View("u", "k", {Context, [this](const std::string& text) { Context.Note("[" + text + "]"); }});
        return TakeNotes();
    };
    AnswerWith(404);
    EXPECT_EQ(read(), "[] ");
    AnswerWith(200, "text");
    EXPECT_EQ(read(), "[text] "); // sends a request again, because a 404 isn't cached
    AnswerWith(500);
    EXPECT_EQ(read(), "[text] ");
    EXPECT_EQ(TakeRequests(), "GET /storage/view/u/k\nGET /storage/view/u/k\n");
    PublicStorage cache;
    cache.Put("u", "k", "v", 10);
    EXPECT_EQ(cache.Get("u", "k", 910), "v");
    EXPECT_FALSE(cache.Get("u", "k", 910.1));
}

TEST(UserTest, FriendsWhoAreInARoomAreListedFirstThenTheMostRecentlySeen) {
    std::vector<Friend> friends;
    for (auto [uid, room, second] : {std::tuple{"away", "", 9}, {"ann", "r", 1}, {"gone", "", 5}, {"ben", "r", 3}}) {
        PlayerRecord record;
        record.RoomID = room;
        record.UpdateDateTime = DateTime::FromDate(2021, 3, 4, 5, 6, second);
        friends.emplace_back(uid).PublicUser->UpdateServerInfo(record);
    }
    std::ranges::stable_sort(friends, Friend::SortByLastSeenOnline);
    std::string order;
    for (const Friend& one : friends) order += one.Uid + " ";
    EXPECT_EQ(order, "ann ben away gone ");
}

TEST(UserTest, ReadsTheUserDataThatTheServerSends) {
    const struct {
        const char* Avatar;
        std::array<uint16_t, 3> Ids;
    } avatars[] = {{"12,34", {12, 34, 0}}, {"a,5,7", {0, 5, 7}}, {"70000,1,2", {0, 1, 2}}, {"", {}}, {"-1, 2,3x", {}}};
    for (auto& [avatar, ids] : avatars)
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(UserExtension::GetAvatarParam(avatar, i), ids[size_t(i)])
                << "Part " << i << " of the avatar \"" << avatar << "\"";
    EXPECT_EQ(UserExtension::BuildAvatarId(1, 2, 3), "1,2,3");

    User user, other;
    FromJson(R"({"Tags":"tester,Odd, late","Platform":"Elsewhere","LastLoginTime":"2021-03-04T05:00:00Z"})", user);
    EXPECT_TRUE(user.HasTag("Tester") && !user.HasTag("odd") && !user.HasTag("late"));
    EXPECT_NE(user.Platform, "Elsewhere");
    user.UpdateWithUser(other);
    EXPECT_TRUE(user.HasTag("tester"));

    DateTime seen = DateTime::FromDate(2021, 3, 4, 5, 6, 7);
    EXPECT_FALSE(user.IsOnline(seen));
    PlayerRecord record;
    FromJson(R"({"UID":"u","RoomID":"r","UpdateTime":"2021-03-04T05:06:07.123456Z"})", record);
    EXPECT_EQ(record.UpdateDateTime, seen);
    user.UpdateServerInfo(record);
    EXPECT_TRUE(user.IsOnline(seen.AddSeconds(299)));
    EXPECT_FALSE(user.IsOnline(seen.AddSeconds(300)));
    EXPECT_EQ(user.LastTimeSeenOnline(), seen);

    LogCapture log;
    FromJson(R"({"UID":"u","RoomID":"r","UpdateTime":"2021-03-04T05:06:07Z"})", record); // no fractions of a second
    EXPECT_TRUE(log.Has("Failed to parse UpdateTime from PlayerRecord. Date = , uid = u"));
    user.UpdateServerInfo(record);
    EXPECT_FALSE(user.IsOnline(DateTime::UtcNow()));
}
}
}
