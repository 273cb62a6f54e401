/*
 * Plays reward films on a simulated phone, by taps on the screen as a player would make them. A
 * film asks for consent the first time, runs its length, is reported to the server as seen, and is
 * paid for after it is closed. The tests break this chain in different places, by an early close,
 * a lost link, a killed game, a failing film or a report for somebody else. Coins and progress are
 * read from the server's user, not from the screen, and several tests end by watching another
 * film, since a failure must not block the next one.
 */
#include "../../PhoneHands.h"
#include "../../ToldEvents.h"
#include "../../debug/Tester.h"
#include "analytics/Collector.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/net/Network.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/ads/film/FilmPlayer.h"
#include "features/store/OpenMysteryRewards.h"
#include "models/User.h"
#include "net/services/BuildSettings.h"
#include "net/services/SignIn.h"
#include "presentation/audio/SoundManager.h"
#include "server/GameServer.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/InputLockManager.h"

using namespace Game;

namespace {

// Keeps the link instead of opening it, so that a test can fetch the page itself.
struct BrowsingDevice final : Device {
    std::string opened;
    void open(const std::string& link) override { opened = link; }
    std::string language() const override { return "ja"; }
};

// A phone whose player looks at the films in the free rewards.
struct Watcher : Phone {
    // The coins are read before the first tap, as the sum that later gains are measured against.
    // The drag brings the film rewards into reach.
    explicit Watcher(std::shared_ptr<Device> device = {}) : Phone({.device = std::move(device)}) {
        coinsBefore = coins();
        tap("FreeRewardsButton", 3);
        drag("claimReward", {0, -600});
    }
    FilmPlayer* film() { return world.find<FilmPlayer>(); }
    // answer names the button for the consent question. It is left out once that has been
    // answered, as the question comes only the first time.
    void beginFilm(const char* answer = nullptr) {
        tapTwice(*this, "watchButton");
        if (answer) tap(answer, 1);
        EXPECT_TRUE(runUntil([this] { return film() != nullptr; }, 5)) << whatIsThere();
        rest(0.5);
    }
    std::int64_t coins() { return onServer().get<User>().globalProgress->virtualCoins; }
    // Index of the reward that comes next, which is also the number already claimed: 0 at first, 1
    // after one film.
    int reached() {
        return onServer().get<User>().watchAndEarnUserData->progressiveRewards->currentRewardTrack->nextToClaimIndex;
    }
    bool isSilent() {
        World::Scope inHand(world);
        return SoundManager::instance()->getSfxVolumeBasedOnState() == 0;
    }
    bool isBusy() {
        World::Scope inHand(world);
        return InputLockManager::instance()->inputLockView->isLockVisible;
    }
    // The player is told, has won nothing, and can watch the next one.
    void expectNothingButAWord() {
        EXPECT_FALSE(film());
        EXPECT_TRUE(shows(genericModal)) << whatIsThere();
        EXPECT_FALSE(isSilent());
        EXPECT_EQ(coins(), coinsBefore);
        // Holds only while no film has been rewarded yet, as it expects the index to stand at 0.
        EXPECT_EQ(reached(), 0);
        tap("closeButton", 2);
        expectTheNextOneWorks();
    }
    // After whatever has happened the next film must run to its reward.
    void expectTheNextOneWorks() {
        const int before = reached();
        // The button may need a while to come back after a failure.
        ASSERT_TRUE(runUntil([this] { return canTap("watchButton"); }, 10)) << whatIsThere();
        rest(2);
        beginFilm();
        // One second past the end, so that the server can confirm the film before it is closed.
        rest(FilmPlayer::length + 1);
        tap("closeButton", 2);
        EXPECT_EQ(reached(), before + 1);
        EXPECT_FALSE(isSilent());
    }
    std::int64_t coinsBefore;
};

}

TEST(Films, SeenToItsEndOneBringsTheNextReward) {
    Watcher ada;
    ada.tap("watchButton", 1);
    EXPECT_TRUE(ada.shows("film", "consent-title")) << "they are asked once";
    ada.tap("refuse", 1);
    ASSERT_TRUE(ada.film()) << ada.whatIsThere();
    EXPECT_TRUE(ada.isSilent());
    EXPECT_FALSE(ada.canTap("backButton")) << "nothing below it is touched";
    {  // another one meanwhile is refused, and disturbs nothing
        World::Scope inHand(ada.world);
        // Refused within the call itself: isRejected() is asked without a frame in between.
        const auto second = getService<AdvertisingServiceApi>().showRewardAd("progressiveRewards");
        second.catchError([](const Failure&) { return AdResult(); });
        EXPECT_TRUE(second.isRejected());
    }
    ada.rest(FilmPlayer::length + 1);
    EXPECT_TRUE(ada.shows("film", "reward-there"));
    EXPECT_FALSE(ada.isBusy()) << "no sign of waiting turns above it";
    ada.tap("closeButton", 2);
    EXPECT_FALSE(ada.isSilent());
    EXPECT_EQ(ada.coins(), ada.coinsBefore + 250);
    EXPECT_EQ(ada.reached(), 1);
    EXPECT_FALSE(ada.shows(openMysteryRewardsModal)) << "coins alone fly to the wallet";
    ada.expectTheNextOneWorks();
}

TEST(Films, ATesterIsPaidForAPretendedOne) {
    Phone ada;
    beginAsTester(ada);
    ada.tap("testersButton");
    press(ada, "Films", "Pretend them, or play them again");
    ada.tap("backButton");
    const auto coins = ada.onServer().get<User>().globalProgress->virtualCoins;
    ada.tap("FreeRewardsButton", 3);
    ada.drag("claimReward", {0, -600});
    ada.tap("watchButton", 1);
    // Whether the question comes is left open here; only the payment matters.
    if (ada.canTap("refuse")) ada.tap("refuse", 1);
    ada.rest(5);
    EXPECT_EQ(ada.onServer().get<User>().globalProgress->virtualCoins, coins + 250) << ada.whatIsThere();
}

TEST(Films, WhoeverClosesOneEarlyIsToldAndGetsNothing) {
    auto device = std::make_shared<BrowsingDevice>();
    Watcher ada(device);
    ada.beginFilm("allow");
    ada.tap("about");
    EXPECT_TRUE(device->opened.find("/films/") != std::string::npos) << device->opened;
    {
        World::Scope inHand(ada.world);
        // Fetches the page behind the link and looks for the course and the line that the film
        // shows, so the two cannot speak of different shots.
        const auto page = ada.world.part<Network>().send({.url = device->opened});
        ada.runUntil([&] { return !page.isPending(); });
        for (const std::string& text : {ada.textOf("course"), ada.textOf("line")})
            EXPECT_NE(page.value().body.find(text), std::string::npos) << text << " is not in " << page.value().body;
    }
    // Back asks before it leaves, as closeButton does further down. Going on takes the question
    // away and keeps the film.
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows("film", "leave-title"));
    ada.rest(20);  // it waits for an answer
    ada.tap("goOnButton");
    EXPECT_FALSE(ada.canTap("leaveButton"));
    ada.world.pause(true), ada.world.pause(false);  // put aside in the middle
    ada.rest(1);
    ASSERT_TRUE(ada.film());
    ada.tap("closeButton"), ada.tap("leaveButton", 2);
    ada.expectNothingButAWord();
}

TEST(Films, ALostConnectionAndAKilledGameTakeNoRewardAway) {
    Watcher ada;
    ada.beginFilm("allow");
    // Less than two seconds are left when the link goes, so the film ends while the server cannot
    // be told. The reward shows only after the link is back.
    ada.rest(FilmPlayer::length - 2);
    ada.link->weather().isDown = true;
    ada.rest(4);
    EXPECT_FALSE(ada.shows("film", "reward-there"));
    ada.link->weather().isDown = false;
    ada.rest(5);
    EXPECT_TRUE(ada.shows("film", "reward-there"));
    ada.killAndStart();  // before the claim
    EXPECT_TRUE(ada.runUntil([&] { return ada.coins() == ada.coinsBefore + 250; }, 20)) << "home fetches it";
    EXPECT_EQ(ada.reached(), 1);
    // The game has started anew, so the way to the rewards must be gone again.
    ada.tap("FreeRewardsButton", 3);
    ada.drag("claimReward", {0, -600});
    ada.expectTheNextOneWorks();
}

TEST(Films, WhoeverClosesOneAtItsEndWithoutALinkIsToldWhereTheRewardIs) {
    Watcher ada;
    ada.beginFilm("allow");
    ada.rest(FilmPlayer::length - 2);
    ada.link->weather().isDown = true;
    ada.rest(3);
    ada.tap("closeButton", 1);
    EXPECT_FALSE(ada.film());
    EXPECT_TRUE(ada.shows("freeRewards", "ad-section.reward-follows")) << ada.whatIsThere();
    ada.link->weather().isDown = false;
    ada.rest(5 * 60);
    ada.tap("closeButton", 1);
    ada.press(Key::Back);
    // Leaves home and comes back, because the outstanding reward is fetched on arrival there.
    ada.tap("playButton", 2);
    ada.press(Key::Back);  // coming home fetches it
    EXPECT_TRUE(ada.runUntil([&] { return ada.coins() == ada.coinsBefore + 250; }, 20)) << ada.whatIsThere();
}

// Closing the film asks for its reward over a connection that has stopped. The player must be able to answer the
// message that follows.
TEST(Films, WhoseServerFailsMeanwhileLeadToAGameThatStartsAnew) {
    // With true the server forgets its sessions while the link stays good. With false the link
    // goes down and the open sockets are cut.
    for (const bool isServersFault : {true, false}) {
        SCOPED_TRACE(isServersFault);
        Watcher ada;
        ada.beginFilm("allow");
        ada.rest(3);
        if (isServersFault)
            ada.server.forgetSessions();
        else
            ada.link->weather().isDown = true, ada.link->cutSockets();
        ada.rest(60);
        ada.link->weather().isDown = false;
        ada.rest(5);
        ada.tap("closeButton", 3);
        ASSERT_FALSE(ada.film());
        // The message about the failed connection offers this button. It leads through a new start
        // to the menu, and the reward must survive that.
        ASSERT_TRUE(ada.canTap("flagButton")) << ada.whatIsThere();
        ada.tap("flagButton");
        ada.reachMenu();
        EXPECT_TRUE(ada.runUntil([&] { return ada.coins() == ada.coinsBefore + 250; }, 20))
            << "home fetches the reward";
    }
}

// The device still remembers a film that somebody saw whose account is gone since. The server knows nothing of it.
TEST(Films, WhoeverIsGoneLeavesNobodyWithoutAReward) {
    Watcher ada;
    // A seen film that was never settled, for a player the server does not know. This entry must
    // not hold up the film that is watched next.
    ada.world.part<Preferences>().set(
        "FilmsSeen", R"([{"run": "1", "player": "gone", "placement": "progressiveRewards", "film": "heron 1"}])");
    // Saved before the kill, so that the new start finds it.
    ada.world.part<Preferences>().save();
    ada.killAndStart();
    ada.tap("FreeRewardsButton", 3);
    ada.drag("claimReward", {0, -600});
    ada.beginFilm("allow");
    ada.rest(FilmPlayer::length + 5);
    EXPECT_TRUE(ada.shows("film", "reward-there")) << ada.whatIsThere();
}

TEST(Films, NobodyTellsThemForSomebodyElse) {
    Watcher ada;
    Phone bob({.with = &ada});
    World::Scope inHand(bob.world);
    for (const std::string film : {"heron 1", "no such film"})
        for (auto& [player, whose] : {std::pair(ada.user()->id, "Ada's"), std::pair(bob.user()->id, "their own")}) {
            // run differs in all four, so none can be taken for a repetition of another.
            HttpRequest told{
                .method = HttpMethod::POST,
                .url = bob.world.part<BuildSettings>().fallbackGameServerUrl + "/films/seen",
                .body = writeJson(Json::object(
                    {{"run", film + whose}, {"player", player}, {"placement", "progressiveRewards"}, {"film", film}}))};
            told.headers.add("Film-Key", CollectorKeys().films);
            bob.world.part<SignIn>().addTo(told.headers);
            const auto answer = bob.world.part<Network>().send(told);
            bob.runUntil([&] { return !answer.isPending(); });
            EXPECT_EQ(answer.value().body != "{}", film == "heron 1" && player == bob.user()->id) << film << whose;
        }
    EXPECT_EQ(toldOf(ada, "film-seen"), "");
}

TEST(Films, OneThatCannotGoOnBringsNothingAndSpoilsNothing) {
    Watcher ada;
    ada.beginFilm("allow");
    {
        World::Scope inHand(ada.world);
        // Raised by hand on a film that is running, in place of a real failure.
        ada.film()->onFailed("its hole cannot be shown");
    }
    ada.rest(2);
    ada.expectNothingButAWord();
}

TEST(Films, AHoleThatCannotBeShownFailsAtOnce) {
    Phone phone;
    World::Scope inHand(phone.world);
    LogCapture log;
    auto& player = *Blueprint::load(phone.world, "Modals/Film")->instantiate().get<FilmPlayer>();
    std::string why;
    // Subscribed before play(), which reports the failure before it returns: why is checked with
    // no frame in between.
    player.onFailed.subscribe(&player, [&](const std::string& reason) { why = reason; });
    player.play({.course = "nowhere", .hole = 1});
    EXPECT_NE(why, "");
    player.leave();
    phone.rest(0.2);
    EXPECT_TRUE(phone.canTap("playButton"));
}

// The game tells what the player has played only with their consent, and each law has words of its own.
TEST(Films, SayOnlyWhatThePlayerAllows) {
    Phone phone;
    // A row holds the laws that apply, the player's answer, words that must be in the request, and
    // whether the played holes may go along. Where both laws apply, the gdpr words are expected.
    // Where neither does, no holes are told although allow is true.
    const struct {
        bool isGdpr, isCcpa, allow;
        const char* said;
        bool tellsHoles;
    } cases[] = {{true, false, true, "{\"gdpr_consent\":true}", true},
                 {true, true, false, "{\"gdpr_consent\":false}", false},
                 {false, true, true, "\"do_not_sell\":\"false\"", true},
                 {false, true, false, "\"do_not_sell\":\"true\",\"data_processing\":[\"LDU\"]", false},
                 {false, false, true, "{\"policy\":{}", false}};
    for (auto& each : cases) {
        phone.asServer(
            [&each](ServerCall& call) {
                auto consent = std::make_shared<TargetedAdsConsentState>();
                consent->allow = each.allow, consent->requiresGDPRPolicy = each.isGdpr;
                consent->requiresCCPAPolicy = each.isCcpa;
                // One consent object serves both the stored user and the sideband, so the two
                // agree.
                call.player.change<User>().targetedAdsConsentState = call.sideband().targetedAdsConsentState = consent;
            },
            3);
        const std::string last = toldOf(phone, "film-request");
        EXPECT_NE(last.find(each.said), last.npos) << each.said << last.substr(0, 300);
        // played is null when the holes are withheld, so the absence of that null means that they
        // were told.
        EXPECT_EQ(last.find("\"played\":null") == last.npos, each.tellsHoles) << each.said << last.substr(0, 300);
    }
}
