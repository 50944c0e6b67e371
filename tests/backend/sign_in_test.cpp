#include "tests/backend/backend_fixture.h"

#include "backend/cloud/cloud_auth_helper.h"
#include "backend/cloud/local_cloud_auth.h"
#include "backend/social/apple_authentication.h"
#include "backend/social/google_play_games_platform.h"
#include "backend/social/social_service.h"
#include "engine/device/secure_storage.h"

namespace tidewake {
namespace {

const char* const GUEST = R"({"Session":{"Uid":"a1","Token":"s1"},"Account":{"IsAnonymous":true}})";
const char* const LINKED =
    R"({"Session":{"Uid":"a1","Token":"s2"},"Account":{"ProviderIds":["password","playgames","fax"],"DisplayName":"Ann"}})";

struct SignInTest : BackendTest {
    SignInTest() { Auth->SignOut(); }

    CloudAuthHelper::SignedIn In = {
        Context, [this](const std::string& token, const std::string& name) { Context.Note("in:" + token + name); }};
    CloudAuthHelper::Failed Out = {Context, [this](AuthError error) { Context.Note(std::to_string(int(error))); }};
    LocalCloudAuth* Auth = &NewChild<LocalCloudAuth>(Context).Setup(OwnAddress());
};

TEST_F(SignInTest, AGuestWhoLinkedAnEmailIsSignedInAfterARestart) {
    EXPECT_TRUE(CloudAuthHelper::IsCurrentUserAnonymous() && !CloudAuthHelper::IsSignedIn());
    AnswerWith("/auth/guest", 200, GUEST);
    AnswerWith("/auth/link", 200, LINKED);
    AnswerWith("/auth/token", 200, R"({"Token":"t"})");
    CloudAuthHelper::SignInAnonymously(In, Out);
    EXPECT_EQ(TakeNotes(), "in:t ");
    EXPECT_TRUE(CloudAuthHelper::IsCurrentUserAnonymous());
    CloudAuthHelper::LinkWithEmail({}, "ann@example.com", "pass", Context.Noting<>("linked"), Out);
    EXPECT_EQ(TakeNotes(), "linked ");
    EXPECT_NE(LastBody().find("ann@example.com"), std::string::npos);
    EXPECT_EQ(LastAuthorization(), "Basic YTE6czE=");

    Auth->Destroy();
    TestScene.Release();
    EXPECT_FALSE(CloudAuthHelper::IsSignedIn());
    NewChild<LocalCloudAuth>(Context).Setup(OwnAddress());
    EXPECT_FALSE(CloudAuthHelper::IsCurrentUserAnonymous());
    EXPECT_TRUE(CloudAuthHelper::IsCurrentAccountLinkedToEmail());
    LogCapture log;
    EXPECT_EQ(CloudAuthHelper::GetProviderIds(), std::vector<std::string>{AuthProvider::PLAY_GAMES});
    EXPECT_TRUE(log.Has("ProviderId unknown: fax"));
    CloudAuthHelper::RetrieveAuthToken(In, Out);
    EXPECT_EQ(TakeNotes(), "in:tAnn ");
    EXPECT_EQ(LastAuthorization(), "Basic YTE6czE=")
        << "The client must keep using the guest's session, the only one that a server with restored data knows";
    CloudAuthHelper::LinkWithEmail({}, "ann@example.com", "pass", Context.Noting<>("linked"), Out);
    CloudAuthHelper::SignOut(); // before the link request is answered
    TakeNotes();
    EXPECT_FALSE(CloudAuthHelper::IsSignedIn());
}

TEST_F(SignInTest, TheClientNoticesThatAGuestAccountHasBecomeARegisteredOne) {
    AnswerWith("/auth/guest", 200, GUEST);
    AnswerWith("/auth/token", 200, R"({"Token":"t","Account":{"ProviderIds":["password"]}})");
    CloudAuthHelper::SignInAnonymously(In, Out);
    EXPECT_EQ(TakeNotes(), "in:t ");
    EXPECT_FALSE(CloudAuthHelper::IsCurrentUserAnonymous());
}

// The game returns to an earlier account only if the server had lost it, not if the player has chosen another one.
TEST_F(SignInTest, AnInvalidSessionDoesNotSignThePlayerBackInToAnEarlierAccount) {
    AnswerWith("/auth/signin", 200, R"({"Session":{"Uid":"a1","Token":"s1"},"Account":{"ProviderIds":["password"]}})");
    AnswerWith("/auth/token", 500, "");
    CloudAuthHelper::SignInWithEmail("ann@example.com", "pass", In, Out);
    EXPECT_EQ(TakeNotes(), "1 ");
    AnswerWith("/auth/guest", 200, R"({"Session":{"Uid":"b1","Token":"s2"},"Account":{"IsAnonymous":true}})");
    AnswerWith("/auth/token", 200, R"({"Token":"t"})");
    CloudAuthHelper::SignInAnonymously(In, Out);
    EXPECT_EQ(TakeNotes(), "in:t ");
    EXPECT_TRUE(CloudAuthHelper::IsCurrentUserAnonymous());
    AnswerWith("/auth/token", 400, R"({"Error":"InvalidUserToken"})");
    TakeRequests();
    CloudAuthHelper::RetrieveAuthToken(In, Out);
    EXPECT_EQ(TakeNotes(), "17 ");
    EXPECT_EQ(TakeRequests(), "POST /auth/token\n");
}

// In another network, a different server may have the same address, so the device must not forget the account.
TEST_F(SignInTest, KeepsTheStoredAccountIfTheServerDoesNotKnowIt) {
    using Answers = std::vector<std::pair<int, std::string>>;
    const Answers::value_type unknown(400, R"({"Error":"InvalidUserToken"})"), known(200, R"({"Token":"t"})");
    for (auto& answers :
         {Answers{{200, "{}"}}, Answers{{400, R"({"Error":"NoSignedInUser"})"}}, Answers{unknown, known, {500, ""}}}) {
        AnswerWith("/auth/guest", 200, GUEST);
        AnswerWith("/auth/token", known.first, known.second);
        CloudAuthHelper::SignInAnonymously(In, Out);
        EXPECT_EQ(TakeNotes(), "in:t ");
        for (auto& [status, body] : answers) {
            AnswerWith("/auth/token", status, body);
            CloudAuthHelper::RetrieveAuthToken(In, Out);
            TakeNotes();
        }
        for (const char* path : {"/auth/guest", "/auth/create"})
            AnswerWith(path, 200, R"({"Session":{"Uid":"b1","Token":"s2"}})");
        CloudAuthHelper::SignInAnonymously(In, Out);
        TakeNotes();
        CloudAuthHelper::CreateUserWithEmail("ann@example.com", "pass", In, Out);
        TakeNotes();
        EXPECT_NE(SecureStorage::Get("CloudAccount-" + OwnAddress()).find(R"("s1")"), std::string::npos)
            << "The account was lost after these replies: " << testing::PrintToString(answers);
        CloudAuthHelper::SignOut();
    }
}

TEST_F(SignInTest, EachFailureReportsItsErrorCode) {
    auto expect = [&](AuthError error) { EXPECT_EQ(TakeNotes(), std::to_string(int(error)) + " "); };
    AnswerWith(400, R"({"Error":"WrongPassword"})");
    CloudAuthHelper::SignInWithEmail("a", "secret word", In, Out);
    expect(AuthError::WrongPassword);
    AnswerWith(500, "");
    CloudAuthHelper::ResetPassword("a", {}, Out);
    expect(AuthError::Failure);
    CloudAuthHelper::SignInWithPlayGames("", In, Out);
    expect(AuthError::InvalidCredential);
    CloudAuthHelper::LinkWithPlayGames({}, "code", {}, Out);
    expect(AuthError::NoSignedInUser);
    CloudAuthHelper::SignInWithGameCenter(In, Out);
    expect(AuthError::Failure);
    AnswerWith(200, GUEST); // a reply without an identity token
    CloudAuthHelper::SignInAnonymously(In, Out);
    expect(AuthError::InvalidUserToken);
    NewChild<LocalCloudAuth>(Context)
        .Setup("127.255.255.254")
        .SignIn(CloudCredential::OfPlatform(AuthProvider::PLAY_GAMES, "x"), [&](const CloudFailure* failure) {
            Context.Note(std::to_string(int(CloudAuthHelper::GetErrorCode(failure))));
        });
    expect(AuthError::NetworkRequestFailed);

    StringDatabase strings;
    strings.Add({.Key = "txt_registrationErrorWrongPassword", .English = "No"});
    LocalizationManager texts(&strings);
    EXPECT_EQ(CloudAuthHelper::GetErrorMessage(texts, AuthError::WrongPassword), "txt_registrationErrorWrongPassword");
    EXPECT_EQ(CloudAuthHelper::GetErrorMessage(texts, AuthError::NetworkRequestFailed),
              "txt_errorCloudAuthConnectionDesc");
    EXPECT_EQ(CloudAuthHelper::GetErrorMessage(texts, AuthError::UserNotFound), "txt_registrationErrorGeneric");
}

// A fake platform. Each log-in creates one new code.
struct FakePlayGames : IPlayGamesClient {
    bool In = false;
    int Logins = 0;
    std::string Code;
    void Authenticate(std::function<void(bool)> done) override {
        In = true;
        Code = "login" + std::to_string(++Logins);
        done(true);
    }
    bool IsAuthenticated() const override { return In; }
    std::string UserId() const override { return "g1"; }
    std::string ServerAuthCode() const override { return Code; }
    void GetAnotherServerAuthCode(std::function<void(const std::string&)> done) override { done("another"); }
    void SignOut() override { In = false; }
};

TEST(PlayGamesTest, EachLoginToTheGameServerGetsANewAccessCode) {
    auto* client = new FakePlayGames;
    GooglePlayGamesPlatform platform{std::unique_ptr<IPlayGamesClient>(client)};
    std::string codes;
    auto get = [&] { platform.GetAccessToken([&](const std::string& code) { codes += code + " "; }, [] { FAIL(); }); };
    get();
    get();
    client->Code = "";
    platform.Logout([] {});
    // Imitate a device that signs the player in by itself. This creates no code, so the platform must log in again to
    // get one.
    client->In = true;
    get();
    EXPECT_EQ(codes, "login1 another login2 ");
}

TEST_F(BackendTest, TheGameLogsThePlayerInToGooglePlayGamesAtStartup) {
    auto& service = NewChild<SocialService>(Context);
    service.Events().SocialPlatformLoggedInEvent.Join(
        Context, [this](SocialPlatform, const std::string& id) { Context.Note(id); });
    std::string id = TakeNotes();
    EXPECT_EQ(id.size(), 17u);
    EXPECT_TRUE(service.IsLoggedIn(SocialPlatform::PlayGames));
    service.Login(SocialPlatform::PlayGames,
                  {Context, [this](const std::string& user,
                                   const std::string& code) { Context.Note(user + (code.size() == 40 ? "" : "?")); }},
                  {});
    EXPECT_TRUE(Until([&] { return Context.Notes == id + id; })) << Context.Notes;
    Context.Notes = "";
    service.Login(SocialPlatform::GameCenter, Context.Noting<const std::string&, const std::string&>("in"),
                  Context.Noting<>("out"));
    EXPECT_EQ(Context.Notes, "");
    EXPECT_EQ(SocialPlatformExtension::GetTitleId(SocialPlatform::PlayGames), "txt_socialPlayGames");
    // If the menus offer to sign in through a game platform, this platform must exist. Otherwise, the button would do
    // nothing.
    for (const AuthProvider& provider : AUTH_PROVIDERS)
        EXPECT_TRUE(!provider.IsOffered() || !provider.Platform || service.GetPlatform(*provider.Platform))
            << "The button for " << provider.Id << " does nothing";
}

TEST(AppleTest, NoncesUseAnAlphabetOf64Characters) {
    std::string text = AppleAuthentication::GenerateRandomString(5000);
    EXPECT_EQ(text.size(), 5000u);
    EXPECT_EQ(std::set(text.begin(), text.end()).size(), 64u);
    EXPECT_EQ(text.find('W'), text.npos);
    LogCapture log;
    EXPECT_EQ(AppleAuthentication::GenerateRandomString(0), "");
    EXPECT_TRUE(log.Has("Expected nonce to have positive length"));
}
}
}
