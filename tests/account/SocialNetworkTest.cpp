/*
 * Runs the game's login, friend, reward and analytics services against a local server, with
 * scripted SDKs in place of the network's and the device's. A test sets what the SDK will answer,
 * calls a service, lets the game run until the promise settles, and compares the error text and
 * the SDK's record of calls. Signing in to a network and logging in the user are two steps: the
 * auth service does the first, and playerId() the second. Calling game.start() again plays a later
 * start on the same server.
 */
#include "account/AuthServiceApi.h"
#include "account/FacebookServiceApi.h"
#include "account/UserServiceApi.h"
#include "account/networks/AppleSignInService.h"
#include "account/networks/DeviceFacebookService.h"
#include "account/server/AccountPage.h"
#include "account/service/AuthService.h"
#include "analytics/repertoire/FacebookAnalyticsProvider.h"
#include "engine/log/Log.h"
#include "features/progression/FtueServiceApi.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/server/Friends.h"
#include "features/social/service/SocialRewards.h"
#include "net/LocalGame.h"

// A script plays the sign-ins of social networks: there is no library for them on this platform.
using namespace Game;

namespace {

struct ScriptedNetwork final : SocialNetworkSdk {
    // The session the network keeps on the device. It outlives game.start(), because the test owns
    // the SDK.
    std::optional<AccessToken> signedIn;
    // What the coming sign-ins will answer; it stays until a test replaces it.
    SignInAnswer nextAnswer;
    // The token that a successful sign-in puts into signedIn.
    AccessToken next{.userId = "fb-7", .text = "the-networks-token"};
    // queryError fails a single query. story collects the calls in order with a space after each,
    // so tests compare it whole, trailing space included.
    std::string queryError, story;
    Json invited;

    bool isInitialized() const override { return true; }
    void initialize(std::function<void()>) override {}
    void activateApp() override {}
    std::optional<AccessToken> signedInUser() const override { return signedIn; }
    void signIn(const std::vector<std::string>& permissions, std::function<void(const SignInAnswer&)> answer) override {
        story += "asked for " + permissions.at(0) + "+" + permissions.at(1) + " ";
        // The session is set before the answer is given, so the callback already finds the user
        // signed in.
        if (!nextAnswer.isCancelled && nextAnswer.error.empty()) signedIn = next;
        answer(nextAnswer);
    }
    void signOut() override { signedIn.reset(); }
    void query(const std::string& path, const Json::Object&, QueryAnswer answer) override {
        // Drops the parameters, so that "/me/friends?x=1" is told as "/me/friends".
        story += path.substr(0, path.find('?')) + " ";
        // The error is taken out as it is used, so the query after it succeeds.
        if (!queryError.empty()) return answer(std::exchange(queryError, ""), Json());
        if (path.find("friends") != path.npos) {
            const Json picture = Json::object({{"data", Json::object({{"url", "http://p/8"}})}});
            const Json ken = Json::object({{"id", "fb-8"}, {"name", "Ken"}, {"picture", picture}});
            return answer("", Json::object({{"data", Json::list({ken})}}));
        }
        // One answer serves two queries: the profile takes the name from it and the picture takes
        // the url.
        answer("", Json::object({{"name", "Ada L."}, {"data", Json::object({{"url", "http://p/7"}})}}));
    }
    void openAppRequest(const AppRequest&, std::function<void(const Json&)> answer) override { answer(invited); }
    void logAppEvent(const std::string& name, std::optional<float>, const Json::Object&) override {
        story += name + " ";
    }
    void logPurchase(float amount, const std::string& currency, const Json::Object&) override {
        story += std::to_string(int(amount)) + currency + " ";
    }
    void setAdvertiserTracking(bool isEnabled) override { story += isEnabled ? "tracked " : "untracked "; }
};

struct SocialNetworkTest : testing::Test {
    SocialNetworkTest() {
        // The SDK must be there before the start, which already reports to it, and the server must
        // know whose token this is before it can accept a sign-in.
        game.world.part<SocialNetwork>().sdk = network;
        game.server.shared().change<NetworkTokens>().userIds["the-networks-token"] = "fb-7";
        game.start();
    }
    // Runs the game until the promise settles and gives the failure's message, or an empty text if
    // it was not rejected.
    template <class T>
    std::string outcome(const Promise<T>& promise) {
        promise.ifPossible();
        game.runUntil([&] { return !promise.isPending(); });
        return promise.isRejected() ? promise.failure().message() : "";
    }
    // Does more than read the id: it logs the user in with the server first, which is why some
    // tests call it and drop the result.
    std::string playerId() {
        auto login = getService<UserServiceApi>().loginUser({});
        EXPECT_EQ(outcome(login), "");
        return getService<UserServiceApi>().getUserId().value_or("none");
    }
    // Declared before the game, so it listens from the game's beginning until after its end.
    LogCapture log;
    LocalGame game;
    std::shared_ptr<ScriptedNetwork> network = std::make_shared<ScriptedNetwork>();
    // Looked up at each call, because a new start makes the services anew and a kept reference
    // would point to the old ones.
    AuthServiceApi& auth() { return getService<AuthServiceApi>(); }
    FacebookServiceApi& facebook() { return getService<FacebookServiceApi>(); }
};

TEST_F(SocialNetworkTest, SignsInAskingOnlyWhenItMust) {
    EXPECT_TRUE(facebook().isOffered());
    network->nextAnswer.isCancelled = true;
    EXPECT_EQ(outcome(auth().login(SNID::FACEBOOK)), "User cancelled");
    // Assigning the whole answer also clears isCancelled. The expected message says "unknown": the
    // network's own words are not passed on.
    network->nextAnswer = {.error = "no connection"};
    EXPECT_EQ(outcome(auth().login(SNID::FACEBOOK)),
              "Facebook login error: 'FacebookService:finishLogin - failed (unknown)'");
    network->nextAnswer = {};
    // Forgets the start and the two failed attempts, so the next comparison covers one sign-in
    // alone.
    network->story.clear();
    EXPECT_EQ(outcome(auth().login(SNID::FACEBOOK)), "");
    EXPECT_EQ(network->story, "asked for public_profile+user_friends ");
    const std::string id = playerId();
    EXPECT_TRUE(auth().isAccountSecured());

    // A new start with the network's session still there, then one on which the server keeps the network out of it.
    game.start();
    network->story.clear();
    EXPECT_EQ(outcome(auth().tryAutoLogin().then([](const AutoLoginResponse&) {})), "");
    // No "asked for" here: the session was enough, and only the name and the picture were fetched.
    EXPECT_EQ(network->story, "/fb-7 /fb-7/picture ");
    EXPECT_EQ(playerId(), id);
    // With no SDK at all, the login can rest only on what the game and the server have kept.
    game.world.part<SocialNetwork>().sdk = nullptr;
    game.start();
    EXPECT_EQ(outcome(auth().tryAutoLogin().then([](const AutoLoginResponse&) {})), "");
    EXPECT_EQ(playerId(), id);
    EXPECT_TRUE(facebook().isLoggedIn("fb-7"));
    EXPECT_FALSE(facebook().isLoggedIn("somebody else"));
    EXPECT_FALSE(log.contains("the-networks-token"));
}

TEST_F(SocialNetworkTest, HearsWhatPlayersDoAndBuy) {
    game.signInAs("Ada");
    // Removes what the start and the sign-in have told the network.
    network->story.clear();
    FacebookAnalyticsProvider provider;
    GeneralAnalyticsEvent deed(nullptr, "upgrade-club");
    SpendAnalyticsEvent purchase(nullptr, 5, {});
    provider.postEvent(deed), provider.postEvent(purchase);
    // The purchase was given an amount of 5 and no currency, and it is told in USD.
    EXPECT_EQ(network->story, "upgrade-club 5USD ");
}

TEST_F(SocialNetworkTest, AGuestKeepsAllWhenTheyLinkTheirAccount) {
    game.signInAs("Ada");
    const std::string id = playerId();
    // Signs in to the network without touching the guest's account. connectToNetwork() below
    // relies on that session, and refuses a user id other than the session's "fb-7".
    auto info = auth().getNetworkUserInfo(SNID::FACEBOOK);
    ASSERT_EQ(outcome(info.then([](const NetworkUserInfo&) {})), "");
    EXPECT_EQ(info.value().fullName, "Ada L.");
    EXPECT_TRUE(info.value().networkIdentityAvailable);
    EXPECT_EQ(outcome(auth().connectToNetwork({SNID::FACEBOOK, "somebody else"})),
              "Not logged into Facebook or mismatch in requested Facebook user ID");
    EXPECT_EQ(outcome(auth().connectToNetwork({SNID::FACEBOOK, "fb-7"})), "");
    // Linking leaves one login in the history, not a guest's and a network's side by side.
    ASSERT_EQ(auth().getAuthState().loginHistory.size(), 1u);
    // From here the game no longer comes in as Ada, so getting the same id again shows that the
    // network now leads to the guest's account.
    game.signedInAs.reset();
    game.start();
    EXPECT_EQ(outcome(auth().tryAutoLogin().then([](const AutoLoginResponse&) {})), "");
    EXPECT_EQ(playerId(), id);
    info = auth().getNetworkUserInfo(SNID::FACEBOOK);
    ASSERT_EQ(outcome(info.then([](const NetworkUserInfo&) {})), "");
    EXPECT_FALSE(info.value().networkIdentityAvailable) << "it has its account now";
}

// The server gives the bag only to players who have come in by the network: they get it at their next start.
TEST_F(SocialNetworkTest, TheStartGoesOnWithoutTheBagForTheFirstSignIn) {
    game.signInAs("Ada");
    // Called for the login alone.
    playerId();
    EXPECT_EQ(outcome(processSocialRewards()), "") << "a guest is promised none";
    ASSERT_EQ(outcome(auth().getNetworkUserInfo(SNID::FACEBOOK).then([](const NetworkUserInfo&) {})), "");
    ASSERT_EQ(outcome(auth().connectToNetwork({SNID::FACEBOOK, "fb-7"})), "");
    ASSERT_EQ(auth().getActiveNetworkId(), SNID::FACEBOOK);
    // Once linked, the game does ask for the reward and is refused. The stage stays unset, so it
    // can still be given later.
    EXPECT_NE(outcome(processSocialRewards()), "");
    EXPECT_FALSE(game.player().get<User>().ftueStages.contains(FtueServiceApi::FB_INCENTIVE_GRANT));
}

TEST_F(SocialNetworkTest, FriendsAreAskedForAgainAfterAFailure) {
    EXPECT_EQ(outcome(facebook().getUserFriends().then([](auto&) {})), "Not connected to Facebook");
    // Sets the session directly, so no sign-in appears in the story.
    network->signedIn = network->next;
    network->queryError = "busy";
    EXPECT_NE(outcome(facebook().getUserFriends().then([](auto&) {})), "");
    // The first round asks the network again after the failure, and the second is served from what
    // that brought. So the story has two queries for three calls.
    for (int i = 0; i < 2; ++i) {
        auto friends = facebook().getUserFriends();
        ASSERT_EQ(outcome(friends.then([](auto&) {})), "");
        EXPECT_EQ(friends.value().at(0).fullName, "Ken");
    }
    EXPECT_EQ(network->story, "fb_mobile_activate_app /me/friends /me/friends ");
    EXPECT_FALSE(log.contains("Ken"));
    // The network may name the invited as a list or as one text with commas: "a,b" counts as 2.
    // None at all is taken for a cancelled dialog, and then there is no value to read.
    for (auto& [to, count] : {std::pair{Json::list({"a", "b", "c"}), 3u}, {Json("a,b"), 2u}, {Json(), 0u}}) {
        network->invited = Json::object({{"to", to}});
        auto invited = facebook().inviteFriends();
        EXPECT_EQ(outcome(invited.then([](auto&) {})), count ? "" : "User Cancelled");
        if (count) EXPECT_EQ(invited.value().size(), count);
    }
    network->story.clear();
    using enum SocialNetworkSdk::TrackingConsent;
    for (auto answer : {NotDetermined, Restricted, Denied, Authorized}) network->consentAnswered(answer);
    // Four answers lead to just two calls, first off and then on.
    EXPECT_EQ(network->story, "untracked tracked ");
}

// At each start the game asks those whom the player knows on the network, but not whom they have removed.
TEST_F(SocialNetworkTest, AsksARemovedFriendNoMore) {
    const std::string ken = "ken";
    // Ken's login is "fb-8", the id that the scripted friends query returns, so the server can
    // match that friend to his account.
    game.server.attempt("Ken comes", [&] {
        ServerPlayer& player = game.server.addPlayer(ken);
        player.change<User>().id = ken;
        addLogin(game.server, player, loginName(SNID::FACEBOOK, "fb-8"));
    });
    ASSERT_EQ(outcome(auth().login(SNID::FACEBOOK)), "");
    const std::string id = playerId();
    const auto timesAsked = [&] { return game.server.timesApplied("AddNetworkFriendsCommand"); };
    EXPECT_TRUE(game.runUntil([&] { return timesAsked() == 1; }, 5));
    // Ken accepts on the server's side, and the player's game learns of it a little later, hence
    // the wait.
    game.server.attempt("Ken accepts", [&] { acceptFriend(game.server.callOf(game.server.player(ken)), id); });
    auto& friends = getService<FriendServiceApi>();
    EXPECT_TRUE(game.runUntil([&] { return friends.isFriend(ken); }, 5));
    EXPECT_EQ(outcome(friends.removeFriend(ken, false)), "");
    game.start();
    EXPECT_EQ(outcome(auth().tryAutoLogin().then([](const AutoLoginResponse&) {})), "");
    EXPECT_EQ(playerId(), id);
    // Gives the new start time to ask, as the first one did within five seconds. The server counts
    // over both starts, so 1 means that the second sent nothing.
    game.run(3);
    EXPECT_EQ(timesAsked(), 1);
}

// credentialState() answers with state and shows the player nothing, while signIn() stands for a
// question to the player and is counted.
struct ScriptedPlatform final : PlatformSignInSdk {
    CredentialState state = CredentialState::Authorized;
    int questions = 0;
    Promise<CredentialState> credentialState(const std::string&) override {
        return Promise<CredentialState>::resolved(state);
    }
    Promise<AuthCredentials> signIn() override {
        ++questions;
        return Promise<AuthCredentials>::resolved(AuthCredentials{SNID::APPLE, "device-7", "the-devices-token"});
    }
    void update() override {}
};

TEST(PlatformSignIn, ComesBackWithoutAQuestionUntilItIsRevoked) {
    LogCapture log;
    LocalGame game;
    auto auth = []() -> AuthServiceApi& { return getService<AuthServiceApi>(); };
    // Gives the login half a second and tells whether it was rejected by then.
    auto fails = [&](const Promise<>& login) {
        login.ifPossible();
        game.run(0.5);
        return login.isRejected();
    };
    // There is no SDK yet, so the sign-in has to fail.
    EXPECT_TRUE(fails(auth().login(SNID::APPLE, {})));
    auto platform = std::make_shared<ScriptedPlatform>();
    game.world.part<PlatformSignIn>().sdk = platform;
    EXPECT_FALSE(fails(auth().login(SNID::APPLE, {})));
    EXPECT_EQ(auth().getActiveNetworkId(), SNID::APPLE);
    game.start();
    // With a known user id the login goes by the credential's state and does not call signIn(), so
    // the count stays at 1.
    EXPECT_FALSE(fails(auth().login(SNID::APPLE, "device-7")));
    EXPECT_EQ(platform->questions, 1);
    // A revoked credential must fail the login, though the id is the same as before.
    platform->state = PlatformSignInSdk::CredentialState::Revoked;
    game.start();
    EXPECT_TRUE(fails(auth().login(SNID::APPLE, "device-7")));
    EXPECT_FALSE(log.contains("the-devices-token"));
}

}
