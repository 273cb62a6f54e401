/*
 * Plays account scenarios with the client's services against a game server in the same process,
 * then checks what the client holds and what the server has recorded. A test builds a Device,
 * calls comeIn() for a logged-in player, makes service calls and waits for their promises with
 * answer(), refusal() or status(). The services are looked up without naming a device, so where
 * several devices exist the calls belong inside speaks() of the one meant. After start() a device
 * has to come in again before its player is used.
 */
#include "KilledProcess.h"
#include "account/AuthServiceApi.h"
#include "account/UserCommands.h"
#include "account/UserServiceApi.h"
#include "account/networks/GuestService.h"
#include "account/server/AccountPage.h"
#include "account/service/AuthService.h"
#include "account/service/DeletionService.h"
#include "engine/files/Folder.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/picture/Image.h"
#include "features/progression/service/MissionCommands.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/FeatureRecords.h"
#include "models/GameDataServiceApi.h"
#include "models/UserEvents.h"
#include "net/LocalGame.h"
#include "net/Misheard.h"

#include <sys/mman.h>

// The client's services and the real server. Two games are two devices.
using namespace Game;

namespace {

AuthServiceApi& auth() { return getService<AuthServiceApi>(); }
UserServiceApi& users() { return getService<UserServiceApi>(); }

// One game together with the waits that tests need. The inherited constructor takes .with to share
// another device's server, .server for a given server, or .device for a given data folder.
struct Device : LocalGame {
    using LocalGame::LocalGame;
    // As the login manager does it.
    bool comeIn() {
        return speaks([this] {
            // A stored login goes first so that a returning player keeps their account. There is
            // no wait here: a promise that is still pending counts as not logged in, just like a
            // rejected one, and leads to the anonymous login.
            auto last = auth().tryAutoLogin();
            last.catchError([] { return AutoLoginResponse(); });
            if (!last.isResolved() || last.value().code != AutoLoginResponse::Code::LOGGED_IN)
                auth().login(SNID::ANONYMOUS_DEVICE);
            return logIn();
        });
    }
    bool logIn() {
        return speaks([this] {
            auto login = users().loginUser({});
            login.catchError([] { return UserLoginData(); });
            // The wait ends on rejection as well as on success, so the result is asked for again
            // below, and finalizeLogin() runs only after a login that resolved.
            runUntil([&] { return !login.isPending(); });
            if (login.isResolved()) users().finalizeLogin();
            return login.isResolved();
        });
    }
    // A failed promise gives a default T, which looks the same as an empty answer. Use refusal()
    // where a test must tell the two apart.
    template <class T>
    T answer(Promise<T> promise) {
        speaks([&] { runUntil([&] { return !promise.isPending(); }); });
        return promise.isResolved() ? promise.value() : T();
    }
    // Gives the failure's message, or an empty string when the promise was not rejected, so
    // comparing with "" means that the call was accepted.
    template <class T>
    std::string refusal(Promise<T> promise) {
        // The handler's value goes unused: promise itself stays rejected, and its failure is read
        // below.
        promise.catchError([] { return T(); });
        speaks([&] { runUntil([&] { return !promise.isPending(); }); });
        return promise.isRejected() ? promise.failure().message() : "";
    }
    std::string guestToken() { return world.part<CredentialStore>().get(GuestService::GUEST_CREDENTIAL_KEY); }
    // Takes the place of reading the SMS. The code is kept with the player who asked for it, so
    // during a recovery it is found under the asking guest and not under the account being
    // recovered.
    std::string sentCode() { return server.player(*users().getUserId()).get<PhoneCode>().code; }
    // "none" stands for a rejected step and for a null status alike; otherwise it is the name of
    // the status code.
    std::string status(const Promise<AccountVerificationPointer>& step) {
        auto status = answer(step);
        return status ? std::string(enumText(status->statusCode)) : "none";
    }
};

TEST(Account, ANewPlayerHasAllThatTheMenusNeedAndStaysTheSame) {
    LogCapture log;
    Device device;
    ASSERT_TRUE(device.comeIn()) << device.report();
    const auto user = users().getUser();
    const std::string id = user->id, name = user->username;
    EXPECT_TRUE(user->isNewUser);
    EXPECT_FALSE(name.empty());
    EXPECT_TRUE(user->profilePicURL.starts_with("http://") && user->profilePicURL.ends_with(".png"));
    EXPECT_GT(users().getCurrency(CurrencyType::Virtual), 0);
    EXPECT_EQ(user->inventory->clubs.size(), 8u);
    EXPECT_EQ(user->inventory->selectedBag().selectedBallId, "basic");
    EXPECT_TRUE(user->store && user->h2hUserData && user->rewards && user->clientSettings && user->mysteryBoxUserData);
    EXPECT_TRUE(user->ftueStages.empty()) << "tutorial and first match are still to be played";
    EXPECT_FALSE(auth().isAccountSecured());

    auto& folder = device.world.part<DataFolder>();
    // The file's write time shows whether the second login stored anything: it has to be the same
    // before and after.
    auto timeWritten = [&] { return std::filesystem::last_write_time(folder.at("credentials/store.json")); };
    const auto written = timeWritten();
    device.start();  // anew, on the same device
    ASSERT_TRUE(device.comeIn());
    EXPECT_EQ(users().getUserId(), id);
    EXPECT_EQ(users().getUser()->username, name);
    EXPECT_EQ(timeWritten(), written) << "nothing new to keep";
    EXPECT_FALSE(users().getUser()->isNewUser);
    // With its credentials reset the device could sign up as somebody new. The server still having
    // a single player shows that it did not.
    getService<GuestServiceApi>().resetGuestCredentials();
    device.start();
    ASSERT_TRUE(device.comeIn());
    EXPECT_EQ(device.server.playerIds().size(), 1u) << "the device knows its first token";
    // The token by itself is enough to sign in as this player, so it must stay out of the log.
    EXPECT_FALSE(log.contains(device.guestToken()));
}

TEST(Account, TheServerGoesByTheTokenAlone) {
    Device ada, eve({.with = &ada});
    ASSERT_TRUE(ada.comeIn() && eve.comeIn());
    const std::string adasId = ada.speaks([] { return *users().getUserId(); });
    EXPECT_NE(eve.speaks([] { return *users().getUserId(); }), adasId);
    auto playerOf = [&](HttpHeaders headers) { return ada.server.identify(headers).value_or("nobody"); };
    // The made-up user id "x" does no harm, because the token in the authorization header decides.
    // The same token sent as the user id, or under another network, identifies nobody.
    EXPECT_EQ(
        playerOf({{"network-id", "ANONYMOUS_DEVICE"}, {"network-user-id", "x"}, {"authorization", ada.guestToken()}}),
        adasId);
    EXPECT_EQ(playerOf({{"network-id", "ANONYMOUS_DEVICE"}, {"network-user-id", ada.guestToken()}}), "nobody");
    EXPECT_EQ(playerOf({{"network-id", "FACEBOOK"}, {"authorization", ada.guestToken()}}), "nobody");
    // Login records have names derived from the token, as guestLoginName() gives them. The token
    // must not be readable in such a name.
    for (const std::string& name : ada.server.shared().names<NetworkLogin>())
        EXPECT_EQ(name.find(ada.guestToken()), name.npos);
}

// Anybody who knows a player's identity at a network may ask whether they play.
TEST(Account, NobodyLearnsWhatAStrangerOwns) {
    Device ada;
    ASSERT_TRUE(ada.comeIn());
    const std::string id = *users().getUserId();
    EXPECT_FALSE(ada.server.attempt("a test's gift", [&] {
        // Amounts this unusual will not turn up in a reply by chance, so finding their digits
        // there would mean that the wallet was sent.
        auto& owned = *ada.server.player(id).change<User>().globalProgress;
        owned.virtualCoins = 987654321, owned.premium = 123456789;
    }));
    const std::string login = guestLoginName(ada.guestToken());
    // The identity is what follows the first space of the login name: "A b" would give "b".
    // Without a space, npos + 1 wraps to 0 and the whole name is taken.
    const GameStatesRequest::Params asked{{{SNID::ANONYMOUS_DEVICE, login.substr(login.find(' ') + 1)}}};
    std::string told;
    // Goes straight to the server with no authorization header, as a request from somebody who is
    // not logged in. The reply has to arrive before request() returns, since told is read right
    // after.
    ada.server.request(
        {.method = GameStatesRequest::method, .url = std::string(GameStatesRequest::path), .body = writeJson(asked)},
        [&](Peer::Reply reply) { told = reply.response.body; });
    // The id must be there, or the two checks below would also pass on an empty or failed reply.
    EXPECT_NE(told.find(id), told.npos) << told;
    EXPECT_EQ(told.find("987654321"), told.npos) << told;
    EXPECT_EQ(told.find("123456789"), told.npos) << told;
}

TEST(Account, ALoginWithoutANameOrAPlayerFailsAndSignsOut) {
    LogCapture log;
    GameServer server;
    Misheard way(server);
    Device device({.server = &server});
    // Puts way between the device and the server, so that the loop below can alter what is passed
    // on by setting said and heard.
    device.world.part<Network>().use(std::make_shared<LocalLink>(device.world, way));
    ASSERT_TRUE(device.comeIn());
    // A reference into the server's record, written to again in the loop. That works across
    // device.start() because the server here is an object of its own and is not started anew.
    std::string& name = server.player(*users().getUserId()).change<User>().username;
    for (const std::string reason : {"Social user info not found", "The login brought no player"}) {
        if (reason.starts_with("Social")) {
            name.clear();
        } else {
            // The name is restored first, so that the second failure can only come from the
            // altered reply. With its key renamed the reply is still well-formed but has no user
            // in it.
            name = "Ada";
            way.said = "\"user\":{", way.heard = "\"nobody\":{";
        }
        device.start();
        EXPECT_FALSE(device.comeIn());
        EXPECT_EQ(users().getUserLoginDataPromise()->failure().message(), reason);
        EXPECT_FALSE(auth().getActiveNetworkId());
        EXPECT_FALSE(users().isHandlingLoginFailure());
        // The failed login must also have cleared what was stored, or the next start would try the
        // same login again.
        EXPECT_EQ(device.answer(auth().tryAutoLogin()).code, AutoLoginResponse::Code::LOGGED_OUT);
    }
}

TEST(UserService, ALoginWithoutConsentAndASeasonWithoutPerksAreSoundOnes) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    // The record now has no consent at all, yet the client must end up with a state that is not
    // null, as checked after the new login.
    device.server.player(*users().getUserId()).change<User>().targetedAdsConsentState = nullptr;
    device.start();
    ASSERT_TRUE(device.comeIn());
    const auto user = users().getUser();
    EXPECT_TRUE(user->targetedAdsConsentState);
    user->rewardSeason = std::make_shared<RewardSeasonUserData>();
    // The pass counts as bought, so that perks could apply at all. The multipliers 0 and -1 pushed
    // below must then count as no perk: as a plain factor, -1 would turn 3h into -3h.
    user->rewardSeason->activeEntry = RewardSeasonUserData::Entry{.boughtSeasonPass = true};
    RewardSeasonDataUpdatedMessage push;
    push.updatedRewardSeasonData.pinPerkMult = 0, push.updatedRewardSeasonData.openBagPerkMult = -1;
    device.server.player(user->id).push<RewardSeasonTopic>(push);
    device.run(0.5);
    EXPECT_EQ(users().getDurationToOpenBag(3h), 3h);
    // Fetched first because the cached game data is dereferenced in the next check.
    device.answer(getService<GameDataServiceApi>().getGlobalGameData(false));
    EXPECT_EQ(users().getPinsRequired(),
              getService<GameDataServiceApi>().getCachedGlobalGameData()->pinsEarnedRequired());
}

TEST(UserService, TellsWhatChangesInTheWallet) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    std::vector<std::int64_t> coins;
    std::vector<int> pins;
    auto& hub = *Game::EventHub::instance();
    hub.subscribe<GlobalProgressUpdatedEvent>(&device.listener, [&](const GlobalProgressUpdatedEvent& event) {
        coins.push_back(event.globalProgress->virtualCoins);
    });
    hub.subscribe<PinsEarnedUpdatedEvent>(
        &device.listener, [&](const PinsEarnedUpdatedEvent& event) { pins.push_back(event.pinsEarned); });
    device.run(0.1);
    // Held from before the push. The last check reads 7 through this same pointer, so an update
    // has to change the wallet in place and not put a new one in its stead.
    auto wallet = users().getUser()->globalProgress;
    UserStateUpdatedMessage push;
    push.sideband = std::make_shared<SidebandData>();
    push.sideband->globalProgress = std::make_shared<GlobalProgress>(GlobalProgress{.virtualCoins = 7});
    push.sideband->pinsEarned = 3;
    device.server.player(*users().getUserId()).push<UserTopic>(push);
    device.run(0.5);
    // The first entry of each list is the new player's state, 1000 coins and no pins; the second
    // is what was pushed. Comparing whole lists also catches an event that is sent twice.
    EXPECT_EQ(coins, (std::vector<std::int64_t>{1000, 7}));
    EXPECT_EQ(pins, (std::vector<int>{0, 3}));
    EXPECT_EQ(wallet->virtualCoins, 7) << "whoever holds the wallet sees it";
}

TEST(UserService, AsksForSummariesInBatches) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    const std::string me = *users().getUserId();
    std::vector<Promise<UserSummary>> asked;
    // All nine are asked for before any time passes, so that they can be gathered. Two commands
    // then show that they neither go out one by one nor all fit into one.
    for (int i = 0; i < 9; ++i) asked.push_back(users().getUserSummary(i == 0 ? me : "nobody-" + std::to_string(i)));
    for (auto& each : asked) each.catchError([] { return UserSummary(); });
    device.run(1);
    EXPECT_EQ(device.server.timesApplied("UserSummaryCommand"), 2);
    EXPECT_EQ(asked[0].value().userId, me);
    EXPECT_TRUE(asked[1].isRejected());
    // A player who was not found is asked for again.
    users().getUserSummary("nobody-1").catchError([] { return UserSummary(); });
    users().getUserSummary(me);
    device.run(1);
    // One command more than before: the rejection of "nobody-1" was not kept as an answer. The
    // count does not tell whether the player's own id went along with it, as both could share a
    // command.
    EXPECT_EQ(device.server.timesApplied("UserSummaryCommand"), 3);
}

TEST(Account, NamesAreTakenOrRefusedWithAReason) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    auto& social = getService<SocialUserServiceApi>();
    // An empty refusal means that the name is accepted. Some good names contain a bad word by
    // accident: "Yoshitaka" has one inside, "Rolf Uckermann" has one once the space is dropped.
    // "S-h i_T" must be refused all the same, so neither a plain search nor one over the joined
    // letters will do. For length, "Zoë" passes with three letters, though it has more bytes, and
    // "ab" fails with two.
    const struct {
        const char *name, *refusal;
    } cases[] = {{"Zoë", ""},
                 {"Lars Eriksen", ""},
                 {"Yoshitaka", ""},
                 {"Rolf Uckermann", ""},
                 {"  Ann Lee ", ""},
                 {"ab", "INVALID_MIN_SIZE_NOT_REACHED"},
                 {"Bernhardine von Hohenstein", "INVALID_MAX_SIZE_EXCEEDED"},
                 {"S-h i_T", "INVALID_PROFANE"},
                 {"LittleShit99", "INVALID_PROFANE"},
                 {"Motherfucker", "INVALID_PROFANE"},
                 {"<b>Ann", "INVALID_CHARACTERS"}};
    for (auto& [name, refusal] : cases) EXPECT_EQ(device.refusal(social.updateUserName(name)), refusal) << name;
    // The cases run in order on one player, and "  Ann Lee " is the last one accepted. This shows
    // both that the spaces around it were cut off and that the refused names after it changed
    // nothing.
    EXPECT_EQ(users().getUser()->username, "Ann Lee");
    EXPECT_EQ(device.answer(social.getSocialUserInfo(*users().getUserId())).name, "Ann Lee");
    EXPECT_EQ(auth().getAuthState().loginHistory.at(0).socialUserInfo->name, "Ann Lee") << "for the login screen";
    EXPECT_TRUE(
        device.answer(social.updateUserProfileImage("", "user.logo.2")).imageUrl.ends_with("STOCK_USER_rabbit.png"));
    // The first is no image data at all. The second is a proper PNG that is refused for its
    // measurements, 2048 by 4; a 256 by 256 one is accepted in a later test.
    for (auto& picture : {std::string("no picture"), encodePng(Image(2048, 4))})
        EXPECT_EQ(device.refusal(social.updateUserProfileImage(picture, "")), "INVALID_IMAGE");
}

TEST(Account, ComputerGolfersNeedNoServerAndNobodyIsWithoutAName) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    auto& golfers = *UserInfoManager::instance();
    EXPECT_EQ(device.answer(golfers.getSocialUserInfoData("bot:ftue:1:1")).name, "Robin");
    EXPECT_EQ(device.answer(golfers.getSocialUserInfoData("bot:intro:12")).name, "Robin");
    // Has to be checked before the loop below, whose lookups do reach the server and are counted
    // from zero.
    EXPECT_EQ(device.server.timesApplied("GetSocialUserInfoCommand"), 0);
    for (int asked : {1, 2}) {  // a player who was not found is asked for again
        // With "x" where the others have a number, this is no golfer the client knows, so the
        // server is asked. Its not finding one still gives a name to show.
        EXPECT_EQ(device.answer(golfers.getSocialUserInfoData("bot:intro:x")).name, UserInfoManager::UNKNOWN_NAME);
        EXPECT_EQ(device.server.timesApplied("GetSocialUserInfoCommand"), asked);
    }
    EXPECT_EQ(device.refusal(golfers.getSocialUserInfoData("")), "invalid user id");
}

TEST(Account, IsSecuredByPhoneAndFoundAgainOnAnotherDevice) {
    LogCapture log;
    Device lost, found({.with = &lost});
    ASSERT_TRUE(lost.comeIn() && found.comeIn());
    const std::string prefix = "+44", number = "20 7946 0000";
    std::string owner;
    lost.speaks([&] {
        owner = *users().getUserId();
        EXPECT_EQ(lost.status(auth().startVerification(prefix, "12")), "INVALID_PHONE_NUMBER");
        EXPECT_EQ(lost.status(auth().startVerification(prefix, number)), "IN_PROGRESS");
        auto& status = *auth().getUserAccountVerificationStatus();
        EXPECT_EQ(status.countryCode + status.phoneNumber, prefix + number);
        const std::string first = lost.sentCode();
        EXPECT_EQ(lost.status(auth().completeVerification("x")), "INCORRECT_CODE");
        EXPECT_EQ(lost.status(auth().startVerification(prefix, "30 1234567")),
                  "VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER");
        EXPECT_EQ(lost.status(auth().startVerification(prefix, number)), "IN_PROGRESS");
        // A newly sent code replaces the one before it. The check is skipped if both happen to be
        // equal, since the old code would then be the right one.
        if (first != lost.sentCode()) EXPECT_EQ(lost.status(auth().completeVerification(first)), "INCORRECT_CODE");
        EXPECT_EQ(lost.status(auth().startVerification(prefix, number)), "IN_PROGRESS");
        // The fourth sending to this number is refused; the one asked for a different number did
        // not count. The refusal leaves the third code valid, as the next step verifies with it.
        EXPECT_EQ(lost.status(auth().startVerification(prefix, number)), "MAX_SMS_SEND_ATTEMPTS");
        EXPECT_EQ(lost.status(auth().completeVerification(lost.sentCode())), "VERIFIED");
        EXPECT_TRUE(auth().isAccountSecured());
    });
    lost.run(601);
    std::string guest;
    found.speaks([&] {
        guest = *users().getUserId();
        EXPECT_EQ(found.status(auth().startVerification(prefix, number)), "PHONE_NUMBER_ALREADY_IN_USE");
        EXPECT_EQ(found.status(auth().startRecovery(prefix, "99 999999")), "PHONE_NUMBER_NOT_FOUND");
        EXPECT_EQ(found.status(auth().startRecovery(prefix, number)), "ACCOUNT_RECOVERY_IN_PROGRESS");
        EXPECT_EQ(found.status(auth().completeRecovery(found.sentCode())), "VERIFIED");
        // The recovered account is only taken up by the login after a new start; until then the
        // guest is still the current player.
        found.start();
        EXPECT_TRUE(found.comeIn());
        EXPECT_EQ(users().getUserId(), owner);
        EXPECT_TRUE(auth().isAccountSecured());
        EXPECT_EQ(found.status(auth().unverifyAccount()), "NOT_VERIFIED");
        // Dropping the credentials takes the device back to its own first token, and so to the
        // guest noted above instead of the recovered owner.
        getService<GuestServiceApi>().resetGuestCredentials();
        found.start();
        EXPECT_TRUE(found.comeIn());
        EXPECT_EQ(users().getUserId(), guest) << "the device's own account is still there";
    });
    EXPECT_FALSE(log.contains(lost.guestToken()) || log.contains(found.guestToken()));
}

// A code that was sent counts after a new start, on which the number is still known.
TEST(Account, AVerificationSurvivesANewStartUntilItsCodeExpires) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    EXPECT_EQ(device.status(auth().startVerification("+49", "30 1234567")), "IN_PROGRESS");
    for (bool isExpired : {false, true}) {
        // 601 seconds outlast a code. The second pass therefore finds nothing left to complete and
        // the number blank, while the first pass still has both.
        if (isExpired) device.run(601);
        device.start();
        // Taken after start() but before the login, and read after it: the login must fill this
        // very object, or the reference would show old values.
        const AccountVerificationStatus& status = *auth().getUserAccountVerificationStatus();  // modals hold it
        ASSERT_TRUE(device.comeIn());
        EXPECT_EQ(status.requiresCompleteAccountVerification(), !isExpired);
        EXPECT_EQ(status.phoneNumber, isExpired ? "" : "30 1234567");
    }
    for (const char* tries : {"INCORRECT_CODE", "INCORRECT_CODE", "MAX_CODE_ATTEMPTS"}) {
        // Only the first turn should need this, as the earlier code has expired. Starting on each
        // turn would bring a new code with tries of its own, and the limit of three would not be
        // reached.
        if (auth().getUserAccountVerificationStatus()->requiresStartAccountVerification())
            EXPECT_EQ(device.status(auth().startVerification("+49", "30 1234567")), "IN_PROGRESS");
        EXPECT_EQ(device.status(auth().completeVerification("wrong")), tries);
    }
}

TEST(Account, DeletionCanBeTakenBackUntilItsDay) {
    Device device;
    ASSERT_TRUE(device.comeIn());
    auto& deletion = getService<DeletionServiceApi>();
    auto state = [&] { return device.answer(deletion.getUserDeletionStatus()).state; };
    EXPECT_EQ(state(), DeletionState::NONE);
    // The added then() gives answer() a value to return. A failed request is not noticed here but
    // by the state() check that follows.
    device.answer(deletion.requestUserDeletion().then([] { return 0; }));
    EXPECT_EQ(state(), DeletionState::PENDING);
    device.answer(deletion.cancelUserDeletionRequest().then([] { return 0; }));
    EXPECT_EQ(state(), DeletionState::NONE);
    const std::string id = *users().getUserId();
    // The day is moved to one second ahead in the server's record, and running for two seconds
    // passes it without going through the whole waiting period.
    device.server.player(id).change<Account>().deletionTime = device.server.now() + 1s;
    device.run(2);
    device.start();
    ASSERT_TRUE(device.comeIn());
    // The same device comes in again, but as a new player, because the old account no longer
    // exists.
    EXPECT_NE(users().getUserId(), id);
    EXPECT_FALSE(device.server.findPlayer(id));
}

TEST(Account, EndsOnItsDayWithoutItsOwner) {
    Device ada, bob({.with = &ada});
    ASSERT_TRUE(ada.comeIn() && bob.comeIn());
    const std::string id = ada.speaks([] { return *users().getUserId(); });
    std::string picture;
    ada.speaks([&] {
        ada.answer(
            getService<SocialUserServiceApi>().updateUserProfileImage(encodePng(Image(256, 256)), {}).then([](auto&&) {
                return 0;
            }));
        // The address is read while the account exists, as the record that holds it will be gone
        // when the picture is looked for again.
        picture = ada.server.player(id).get<User>().profilePicURL;
        ada.answer(getService<DeletionServiceApi>().requestUserDeletion().then([] { return 0; }));
    });
    auto isThere = [&] {
        const HttpRequest request{.url = picture};
        // Stays 0 if no reply comes, which then counts as the picture not being there.
        int status = 0;
        bob.server.request(request, [&](Peer::Reply reply) { status = reply.response.status; });
        return status == 200;
    };
    ASSERT_TRUE(isThere()) << picture;
    // Only the server's clock moves on. Neither game runs or logs in meanwhile, so the account and
    // its picture have to be removed by the server's own steps.
    bob.server.step(bob.server.now() + std::chrono::days(32));
    bob.server.step(bob.server.now() + 1s);
    EXPECT_FALSE(bob.server.findPlayer(id));
    EXPECT_FALSE(isThere());
    // The same leap in time must not touch a player who did not ask for deletion.
    EXPECT_TRUE(bob.server.findPlayer(bob.speaks([] { return *users().getUserId(); })));
}

// Somebody who asks for codes of a stranger's number can neither go on guessing nor shut out its owner.
TEST(Account, AStrangerDoesNotKeepTheOwnerFromTheirNumber) {
    LogCapture log;
    Device owner, stranger({.with = &owner}), found({.with = &owner});
    ASSERT_TRUE(owner.comeIn() && stranger.comeIn() && found.comeIn());
    const std::string prefix = "+44", number = "20 7946 0000";
    owner.speaks([&] {
        owner.status(auth().startVerification(prefix, number));
        EXPECT_EQ(owner.status(auth().completeVerification(owner.sentCode())), "VERIFIED");
    });
    stranger.speaks([&] {
        int guesses = 0;
        // Tries for 20 hours, about 1200 rounds a minute apart. In each round a recovery is
        // started as often as the server allows, and each code is guessed at until the answer is
        // something other than INCORRECT_CODE. The third wrong guess ends a code and the fourth
        // code is refused, so guesses stops at 3 * 3 = 9.
        for (const Instant day = stranger.server.now() + 20h; stranger.server.now() < day; stranger.run(60))
            while (stranger.status(auth().startRecovery(prefix, number)) == "ACCOUNT_RECOVERY_IN_PROGRESS") do
                    ++guesses;
                while (stranger.status(auth().completeRecovery("no code")) == "INCORRECT_CODE");
        EXPECT_EQ(guesses, 9) << "three for each of three codes";
    });
    // The limits reached by the stranger must not count against the number itself: another device
    // can still recover the account right afterwards.
    found.speaks([&] {
        EXPECT_EQ(found.status(auth().startRecovery(prefix, number)), "ACCOUNT_RECOVERY_IN_PROGRESS");
        EXPECT_EQ(found.status(auth().completeRecovery(found.sentCode())), "VERIFIED");
    });
}

// A double click starts two games: neither has found a token of the other one when it begins.
TEST(Account, TwoFirstStartsAtOnceAreTheSameGuest) {
    // Only lends its data folder, which the worlds below share like games started twice on one
    // machine.
    World shelf;
    const auto folder = shelf.part<DataFolder>().at("");
    World first({.dataFolder = folder}), second({.dataFolder = folder});
    std::set<std::string> tokens;
    // Opens both stores while the folder is still empty. If the second were opened after the first
    // login, it could simply read the token and the race would not be tested.
    first.part<CredentialStore>(), second.part<CredentialStore>();
    // The first game logs in twice, since it must not change its token after the second one has
    // been there.
    for (World* game : {&first, &second, &first}) {
        World::Scope scope(*game);
        tokens.insert(GuestService().login().authToken);
    }
    // Opened after the others, so it shows which token was really stored and not just what the
    // running games remember.
    World later({.dataFolder = folder});
    World::Scope scope(later);
    tokens.insert(GuestService().login().authToken);
    EXPECT_EQ(tokens.size(), 1);
}

TEST(Account, OnlyTestsSignInAsAnybody) {
    Device device;
    const NetworkIdentity somebody{SNID::FACEBOOK, "7"};
    // Two switches are needed, one in the client and one at the server. It is refused with both
    // off, refused again with only the client's on, and answered once both are on.
    EXPECT_NE(device.refusal(auth().generateTestJwt(somebody)), "");
    device.world.part<TestLogins>().areAllowed = true;
    EXPECT_NE(device.refusal(auth().generateTestJwt(somebody)), "") << "the server refuses too";
    device.server.faults.givesTestLogins = true;
    EXPECT_EQ(device.answer(auth().generateTestJwt(somebody)).networkUserId, "7");
}

TEST(Account, DamagedRecordsCountAsNone) {
    LogCapture log;
    Device device;
    ASSERT_TRUE(device.comeIn());
    const std::string id = *users().getUserId();
    auto& store = device.world.part<CredentialStore>();
    // Breaks off in the middle of an entry, as a half-written file would. The guest credentials
    // are left alone, and through them the same player is found although the login history cannot
    // be read.
    store.set(AuthService::authStateKey, "{\"loginHistory\":[{\"network\":");
    store.set("AppleSignInCredentials", "nonsense");
    device.world.part<Preferences>().set("AccountVerificationStatus_" + id, "nonsense");
    device.start();
    ASSERT_TRUE(device.comeIn());
    EXPECT_EQ(users().getUserId(), id);
}

// Every player whom the server has seen comes back: an account is worth nothing once its token is lost.
TEST(Account, AKilledGameComesBackAsTheSamePlayer) {
    constexpr std::size_t longest = 100;
    constexpr const char* found = "the token of an account that was found again";
    // The killed game writes into this memory and the test reads it afterwards. It has to be a
    // shared mapping, because a write to ordinary memory would be lost with the other process.
    void* shared = ::mmap(nullptr, longest, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    auto* seen = static_cast<char*>(shared);  // the token with which the killed game came in, if it got so far
    World storage;
    const std::filesystem::path folder = storage.part<DataFolder>().at("device");
    int change = 1, returned = 0;
    // Kills the game at its first change, then at its second, and so on, until a run gets through
    // to the end. That last run is checked like the others.
    for (int status = killed; status == killed; ++change) {
        // Each run is a first start on an empty device, with no token left over from the run
        // before.
        std::filesystem::remove_all(folder);
        seen[0] = 0;
        status = runUntilChange(change, [&] {
            Device device({.device = folder});
            device.server.identify = [seen, identify = device.server.identify](const HttpHeaders& headers) {
                // Noted before the server handles the request, so it is there even if the kill
                // comes during that. Copying at most longest - 1 bytes keeps the last byte zero,
                // as the mapping began, and the text ends within it.
                std::strncpy(seen, headers.find("authorization")->c_str(), longest - 1);
                return identify(headers);
            };
            // A failure in here is reported by the exit status: 1 is neither 0 nor killed, so the
            // assertion after the run stops the test.
            if (!device.comeIn() || device.status(auth().startVerification("+49", "30 1234567")) == "none") return 1;
            // Replaces the token of a player already seen, so that later kills also fall into the
            // middle of this write.
            getService<GuestServiceApi>().setGuestCredentials(found);
            return 0;
        });
        ASSERT_TRUE(status == 0 || status == killed) << change;
        // The server never saw a token, so there is no player yet who could be lost.
        if (!seen[0]) continue;
        ++returned;
        Device device({.device = folder});
        ASSERT_TRUE(device.comeIn()) << change;
        // A kill during the replacement may leave the old token or the new one, but not a damaged
        // one or a third.
        EXPECT_TRUE(device.guestToken() == seen || device.guestToken() == found) << change;
    }
    // Guards against a loop that ends too early to prove anything. change is one more than the
    // number of runs, so at least five runs are needed, and at least three of them must have
    // reached the server.
    EXPECT_GT(change, 5);
    EXPECT_GT(returned, 2);
    ::munmap(shared, longest);
}

}
