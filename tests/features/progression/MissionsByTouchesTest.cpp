/*
 * Plays missions and seasons by taps and keys on a phone, and compares what the screens show with
 * what the client and the server hold. A test mostly tells the server of deeds or gifts, waits for
 * the notice or label that should follow, and collects the rewards by touch. Direct calls to
 * services and managers from outside the game's own frames take the phone's world in hand first.
 * The notice tests then look at when a finished task is told: after a restart, outside a hole, or
 * after a shot.
 */
#include "../../server/OwnEvents.h"
#include "../h2h/EndedHole.h"
#include "../h2h/TouchingPlayer.h"
#include "../minigames/play/MiniGameVisit.h"
#include "../social/Befriend.h"
#include "MissionVisit.h"
#include "Phone.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/BallWindows.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/MissionsRewardImage.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/progression/missions/MissionNotices.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/progression/server/TaskAchieved.h"
#include "features/social/friends/FriendNotices.h"
#include "features/social/server/ResidentFriends.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

// Missions and season in a player's hands. The deeds that the tasks want are not played: the server is told of them.
struct Member : Phone {
    explicit Member(Player player, GameServer* server = nullptr) : Phone(Options{.server = server, .player = player}) {
        // The manager is asked for its instance while this phone's world is in hand, and the steps
        // are marked before the phone runs on.
        World::Scope inHand(world);
        GolfFTUEManager::instance()->debugMarkAllStepsComplete();
        rest();
    }
    void does(const std::string& action, int times = 1) {
        asServer([&](ServerCall& call) {
            // The namespace is needed: the plain name would find this method instead of the
            // function that tells the server.
            for (int i = 0; i < times; ++i) Game::does(call, action);
        });
    }
    // Takes the field to fill, as in wins(&RewardAmounts::premium, 200). The other amounts keep
    // their defaults, so one call gives one kind of thing.
    void wins(std::int64_t RewardAmounts::*what, int amount) {
        RewardedItem things;
        things.*what = amount;
        asServer([&](ServerCall& call) { giveReward(call, things); });
    }
    // Through whatever lies over it.
    void comesHome() {
        // Goes back until the bag's tab can be touched, at most eight times, so that a screen that
        // will not close cannot hold the test forever.
        for (int i = 0; i < 8 && !canTap("bag"); ++i) press(Key::Back);
        tap("bag"), tap("home", 3);
        // Entering home can bring up something new, which is closed in the same way.
        for (int i = 0; i < 8 && !canTap("bag"); ++i) press(Key::Back);
    }
    const UserAchievement& today() {
        const UserAchievement* latest = nullptr;
        for (auto& [id, group] : user()->achievements->activeAchievements)
            if (id.starts_with("daily-missions")) latest = &group;
        return *latest;
    }
    // This is the server's entry, while today() reads the client's copy. Checks on the season
    // therefore speak of what was granted, not of what a screen shows.
    const RewardSeasonUserData::Entry& season() { return *onServer().get<User>().rewardSeason->activeEntry; }
    void foundsClub() {
        World::Scope inHand(world);
        getService<GuildServiceApi>().createGuild({.name = "Quiet Nine", .minimumJoinDivisionId = 1});
        rest();
    }
    // Answers as soon as a mission notice is the current view of its layer, even one that was
    // there before. A false answer takes the whole ten seconds.
    bool isTold() {
        return runUntil(
            [] {
                const UIView* notice = UIManager::instance()->getUILayer(LayerType::Notification)->getCurrentView();
                return notice && notice->path == missionsNotificationModal;
            },
            10);
    }
    // All that waits on this page with the flag's button: at once, or one after the other.
    void collects() {
        if (canTap("collectAll")) {
            tap("collectAll", 4);
            while (canTap("next")) tap("next", 2);
        }
        // Rewards may be shown one by one behind "next", which has to be passed before the next
        // claim can be touched. Twenty claims are the limit.
        for (int i = 0; i < 20 && canTap("claimNext"); ++i) {
            tap("claimNext", 2);
            while (canTap("next")) tap("next", 2);
        }
    }
    bool mayPlaySeasonRound() {
        World::Scope inHand(world);
        std::shared_ptr<const TournamentScheduleUpdatedEvent::Schedule> schedule;
        // Owns the subscription for this call, as the listener writes into a local variable.
        Object once;
        EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
            &once, [&](const TournamentScheduleUpdatedEvent& event) { schedule = event.scheduledTournaments; });
        // The schedule must arrive within these two frames, because it is read right after them
        // without a check.
        frame(), frame();
        for (auto& tournament : *schedule)
            if (tournament->id.starts_with("pass-")) return tournament->userEligible;
        ADD_FAILURE() << "there is none";
        return false;
    }
};

}

// On a slow line the rewards come one after the other, and a bag lies between them and the wallet.
TEST(MissionsByTouches, WhatIsCollectedAtOnceIsToldAtOnce) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.asServer([](ServerCall& call) {
        Reward ranks;
        ranks.seasonRanks = 12;
        giveReward(call, ranks);
    });
    ada.tap("missionsCard", 3);
    ada.tap("seasonTab", 2);
    const std::int64_t before = ada.user()->globalProgress->virtualCoins;
    // The line becomes slow once the page is open, so that the delay falls on the collecting.
    ada.link->weather().delay = 200ms;
    ada.tap("collectAll", 8);
    const std::int64_t gain = ada.user()->globalProgress->virtualCoins - before;
    EXPECT_GE(gain, 750);
    // Looks for the whole gain as one text. If 750 coins came as 500 and 250, "+500" and "+250"
    // would not do; it has to be "+750".
    const auto isTold = [&] {
        if (ada.canTap("next")) ada.tap("next", 0);
        return ada.findsText("+" + std::to_string(gain));
    };
    EXPECT_TRUE(ada.runUntil(isTold, 60)) << gain;
}

// A price that nobody can read is like the one beside it, until the host has mended it.
TEST(MissionsByTouches, ASkipCostsWhatItsQuestionSaysOrNothing) {
    const std::string usual = *Folder("content/events").read("missions.json");
    const auto with = [&](const std::string& price) {
        const std::string row = R"(["Small", 0.1, )";
        // Finds the row with its price of 15 and puts the new price in place of the two digits. If
        // the content no longer has this row, replace throws and the test ends there.
        return std::string(usual).replace(usual.find(row + "15"), row.size() + 2, row + price);
    };
    // The price starts as a word in quotes, which is no number.
    OwnEvents host("missions.json", with("\"ninety\""));
    Member ada(Phone::Player::KnowsTheGame, &*host);
    ada.wins(&RewardAmounts::premium, 200);
    const auto gems = [&] { return ada.onServer().get<User>().globalProgress->premium; };
    const auto had = gems();
    ada.tap("missionsCard", 3);
    ada.tap("skipButton", 2);
    // The price is mended while the question is still open, so the question and the host no longer
    // agree.
    host.content.write("events/missions.json", with("90"));
    // Gives the host a good minute to take up the changed content.
    ada.rest(62);
    ada.tap("priceButton", 3);
    // The old question did not name this price, so its button takes nothing.
    EXPECT_EQ(gems(), had);
    // A question asked anew has the mended price, and now the button takes it.
    ada.tap("skipButton", 2), ada.tap("priceButton", 3);
    EXPECT_LE(gems(), had - 90) << "which it now says";
}

TEST(MissionsByTouches, ThreeDaysFromTheMatchThatOpensThem) {
    Member ada(Phone::Player::HasLearned);
    // Nine wins are one too few; the tenth opens the missions.
    ada.does("H2HWins", 9);
    ada.comesHome();
    EXPECT_FALSE(ada.canTap("missionsCard"));
    ada.does("H2HWins");
    ada.comesHome();
    // Stops after a day that failed, since the days behind it build on its rewards.
    for (int day = 0; day < 3 && !HasFailure(); ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        // The first day goes on in the running game, the other two begin with a new start 24 hours
        // later.
        if (day) ada.killAndStart(24h), ada.comesHome();
        EXPECT_TRUE(ada.shows("missions", "widget.new")) << ada.whatIsThere();
        ada.tap("missionsCard");
        EXPECT_TRUE(ada.shows(missionsScreen)) << ada.whatIsThere();
        ada.press(Key::Back);
        EXPECT_FALSE(ada.shows("missions", "widget.new"));
        for (std::size_t task = 0; task < 3; ++task) {
            SCOPED_TRACE("task " + std::to_string(task));
            // A copy, because the deeds below bring a new state of the group.
            const auto wanted = *ada.today().items[task].config;
            ada.does(wanted.action, wanted.maxProgress());
            EXPECT_TRUE(ada.isTold()) << wanted.action;
            EXPECT_TRUE(ada.shows("missions", "widget.claim")) << ada.whatIsThere();
            ada.tap("missionsCard");
            if (day + task == 0) {  // its points are worth two ranks, and the bar goes through both
                std::vector<std::string> ranks;
                ada.tap("claimNext", 0);
                ada.runUntil(
                    [&] {
                        // Notes the label whenever it changes. The condition stays false on
                        // purpose, so that the full five seconds are watched: the rank at the
                        // start and the two that follow make three texts.
                        const std::string now = ada.textOf("currentStageLabel");
                        if (ranks.empty() || ranks.back() != now) ranks.push_back(now);
                        return false;
                    },
                    5);
                EXPECT_EQ(ranks.size(), 3u) << testing::PrintToString(ranks);
                EXPECT_EQ(ada.season().rewardsToClaim(), 2);
            }
            ada.collects();
            EXPECT_EQ(ada.user()->achievements->tasksToClaim(), 0) << ada.whatIsThere();
            // The points of the task may have opened ranks, so the season's page is emptied as
            // well before the claim label at home can go.
            ada.tap("seasonTab");
            ada.collects();
            EXPECT_EQ(ada.season().rewardsToClaim(), 0) << ada.whatIsThere();
            ada.press(Key::Back);
            EXPECT_FALSE(ada.shows("missions", "widget.claim"));
        }
    }
    // The index counts from 0, so this is the eighth rank.
    EXPECT_EQ(ada.season().getCurrentStageIndex(), 7) << "180 points";
}

// A task of a match is told at home. Until then it keeps nobody's invitation away.
TEST(MissionsByTouches, AFriendReachesAPlayerWhoHasATaskToBeToldAtHome) {
    Member ada(Phone::Player::KnowsTheGame);
    std::string task;
    // Looks for a task that a match can move. If there are several, the last one found is taken.
    for (auto& [id, group] : ada.user()->achievements->activeAchievements)
        for (auto& item : group.items)
            for (const char* ofMatches : {"H2HMatchesPlayed", "H2HWins", "Birdies"})
                if (item.config->action == ofMatches) task = ofMatches;
    ASSERT_FALSE(task.empty());
    const Resident& resident = allResidents(ada.server)[5];
    befriend(ada, resident.id);
    ada.rest(10);
    TouchingPlayer player(ada, [&] { ada.frame(); });
    ada.play("headToHeadButton");
    ada.tap("playFlag", 0);
    // The match has to be under way before the task moves, or its notice could be shown at home.
    ASSERT_TRUE(ada.runUntil([&] { return player.finger.canAim(); }, 60)) << ada.whatIsThere();
    ada.does(task);
    // The invitation comes right behind the deed, while the notice still has to wait. Its window
    // must open within ten seconds all the same.
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentChallenges{resident.id}); });
    EXPECT_TRUE(ada.runUntil([&] { return ada.canTap("okButton"); }, 10)) << ada.whatIsThere();
    EXPECT_TRUE(ada.shows(friendsChallengeModal)) << ada.whatIsThere();
}

TEST(MissionsByTouches, ThePassIsBoughtAndOpensWhatItPromises) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.wins(&RewardAmounts::premium, 1000);
    EXPECT_FALSE(ada.mayPlaySeasonRound());
    const auto hoursOfABag = [&] {  // a bronze one, which is opened for gems afterwards
        ada.asServer([](ServerCall& call) { EXPECT_TRUE(winBag(call, {BagType::bronze, 1})); });
        ada.tap("bagButton"), ada.tap("flagButton", 2);
        const auto& bags = ada.onServer().get<User>().mysteryBoxUserData->entries;
        // The bag just won has to be the only one, as its time is read from the first place.
        // Opening it for gems below leaves the place free for the second call.
        EXPECT_EQ(bags.size(), 1u);
        const Duration wait = bags.at(0)->openTime - ada.server.now();
        ada.tap("bagButton"), ada.tap("priceButton", 2);
        for (int i = 0; i < 20 && ada.canTap("next"); ++i) ada.tap("next", 2);
        // Rounds to tenths of an hour, so the seconds spent on taps do not count: 10790 seconds
        // give 29.97, then 30, then 3 hours.
        return std::round(toSeconds(wait) / 360) / 10;
    };
    EXPECT_EQ(hoursOfABag(), 3);
    const auto pins = [&] {
        World::Scope inHand(ada.world);
        return getService<UserServiceApi>().getPinsRequired();
    };
    const int pinsBefore = pins();
    // Read after the first bag, since opening that one has cost gems, too. The difference below is
    // then the price of the pass alone.
    const auto gems = ada.user()->globalProgress->premium;
    ada.tap("missionsCard");
    ada.tap("crestalPassButton");
    EXPECT_TRUE(ada.shows(missionsPurchasePassModal)) << ada.whatIsThere();
    ada.tap("passPrice", 5);
    EXPECT_TRUE(ada.season().boughtSeasonPass) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->premium, gems - 300);
    EXPECT_TRUE(ada.shows(missionsScreen)) << ada.whatIsThere();
    EXPECT_FALSE(ada.canTap("crestalPassButton"));
    EXPECT_LT(pins(), pinsBefore);
    EXPECT_TRUE(ada.mayPlaySeasonRound());
    // Back home, where the bags are; with the pass the same kind of bag takes two hours instead of
    // three.
    ada.press(Key::Back);
    EXPECT_EQ(hoursOfABag(), 2);
}

TEST(MissionsByTouches, TheSecondRewardIsForWhoHasThePass) {
    // The same day is played without the pass and with it, each time by a new player.
    for (const bool wantsPass : {false, true}) {
        SCOPED_TRACE(wantsPass);
        Member ada(Phone::Player::KnowsTheGame);
        ada.wins(&RewardAmounts::premium, 1000);
        const auto balls = [&] {
            const auto* own = ada.onServer().get<User>().inventory->balls.get("dewdrop");
            // A player who has none of these balls has no entry for them, which counts as 0.
            return own ? (*own)->quantity : 0;
        };
        const auto before = balls();
        ada.tap("missionsCard", 2);
        ada.tap("passRewardImage");
        EXPECT_TRUE(ada.shows("rewardSeason", "message.get-crestal-pass")) << ada.whatIsThere();
        EXPECT_TRUE(ada.textOf("priceButton").ends_with(" 300")) << "its price: " << ada.textOf("priceButton");
        if (wantsPass) {
            ada.tap("priceButton", 2);
            ASSERT_TRUE(ada.shows(missionsPurchasePassModal)) << ada.whatIsThere();
            ada.tap("passPrice", 5);
            EXPECT_TRUE(ada.season().boughtSeasonPass) << ada.whatIsThere();
        } else {
            // Whoever turns the offer down still gets to see the ball behind it.
            ada.tapText("common", "cancel");
            EXPECT_TRUE(ada.shows(ballInfoModal)) << "at least they see what it is: " << ada.whatIsThere();
            ada.press(Key::Back);
        }
        for (int task = 0; task < 3; ++task) {
            // Copied before the deeds, which replace the group it belongs to.
            const auto wanted = *ada.today().items[std::size_t(task)].config;
            ada.does(wanted.action, wanted.maxProgress());
            ada.rest(4);
            ada.collects();
        }
        // Counted from before the first tap, so balls the player had already do not matter. The
        // group is completed in both cases, but the second reward comes with the pass alone.
        EXPECT_EQ(balls() - before, wantsPass ? 2 : 0) << ada.whatIsThere();
        EXPECT_TRUE(ada.onServer().get<User>().achievements->completedAchievements.contains(ada.today().id));
    }
}

TEST(MissionsByTouches, ATapTellsWhatIsInABag) {
    Member ada(Phone::Player::KnowsTheGame);
    const auto tellsOfBag = [&] { return ada.textOf("toolTipTextLabel").starts_with("In the bag: "); };
    ada.tap("missionsCard", 2);
    ada.drag("rewardImage", {0, -1500});
    // Bags are found by the kind of their reward and pressed directly, so the test need not know
    // which task holds one.
    for (auto* image : ada.world.findAll<MissionsRewardImage>())
        if (dynamic_cast<const RewardUtil::BagReward*>(image->getRewardData().get())) image->onItemPressed();
    EXPECT_TRUE(tellsOfBag()) << "one of a task: " << ada.whatIsThere();
    ada.press(Key::Back);

    ada.tap("missionsCard", 2);
    ada.tap("seasonTab", 2);
    // The text from the first bag has to be gone, or the last check would be met without a new
    // tap.
    EXPECT_FALSE(tellsOfBag());
    ada.tapText("bagType", "bronze");
    ada.tapText("common", "cancel");  // it is for who has the pass
    EXPECT_TRUE(tellsOfBag()) << ada.whatIsThere();
}

// For its price a task counts as done, for the player's club, too.
TEST(MissionsByTouches, ATaskIsSkippedForItsPrice) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.wins(&RewardAmounts::premium, 200);
    ada.foundsClub();
    int heardByClub = 0;
    // Counts what the server tells of finished tasks, which shows that a skipped task is announced
    // like one that was played.
    ada.server.hear<TaskAchieved>([&](ServerCall&, const TaskAchieved&) { ++heardByClub; });
    const auto gems = ada.user()->globalProgress->premium;
    ada.tap("missionsCard", 4);
    // Read before the skip, while the task still has its price; value() throws if there is none.
    const float price = ada.today().items[0].config->skipPrice.value().price;
    ada.tap("skipButton");
    EXPECT_TRUE(ada.shows("missions", "skip-title")) << ada.whatIsThere();
    ada.tap("priceButton", 3);
    EXPECT_TRUE(ada.canTap("claimNext")) << ada.whatIsThere();
    // Whole amounts of this size are exact as float, so they can be compared without a margin.
    EXPECT_EQ(float(ada.user()->globalProgress->premium), float(gems) - price);
    EXPECT_EQ(heardByClub, 1);
    ada.tap("claimNext", 1);
    EXPECT_TRUE(ada.textOf("messageText").ends_with("for your club")) << ada.textOf("messageText");
}

// A club gets points for what its members do, not for what newcomers have done before.
TEST(MissionsByTouches, NobodyHearsOfPointsThatTheirClubHasNotGot) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.wins(&RewardAmounts::premium, 200);
    const auto task = ada.today().items[0].config;
    // The order matters: the task is finished first and the club founded afterwards, so the club
    // has no share in it.
    ada.does(task->action, task->maxProgress());
    ASSERT_TRUE(ada.today().items[0].hasRewardsToClaim());
    ada.foundsClub();
    ada.tap("missionsCard", 4);
    ada.tap("claimNext", 1);
    EXPECT_FALSE(ada.textOf("messageText").ends_with("for your club")) << ada.textOf("messageText");
    // The player's own reward is claimed all the same.
    EXPECT_FALSE(ada.today().items[0].hasRewardsToClaim());
}

// What a task brings the player's club is asked of the server: the missions do not wait for it.
TEST(MissionsByTouches, AreThereWhileTheLinkIsDown) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.wins(&RewardAmounts::premium, 100);
    ada.foundsClub();
    // Without a club there would be nothing to ask the server for, and the test would prove
    // nothing.
    ASSERT_FALSE(ada.user()->guildUserData->activeGuild.empty());
    ada.startAnew();  // and knows nothing of the club yet
    ada.link->weather().isDown = true;
    // Open connections are cut as well, so that the missions cannot be served over one from
    // before.
    ada.link->cutSockets();
    ada.tap("missionsCard", 4);
    EXPECT_TRUE(ada.shows("achievements", "group-title-daily-missions")) << ada.whatIsThere();
    ada.press(Key::Back);
    EXPECT_TRUE(ada.canTap("missionsCard")) << ada.whatIsThere();
}

// What the player has left in the last season is fetched first. When nothing is left there, the present one comes back.
TEST(MissionsByTouches, TheLastSeasonSaysWhatStillWaits) {
    Member ada(Phone::Player::KnowsTheGame);
    // These 35 points open the three ranks whose rewards wait below.
    ada.wins(&RewardAmounts::rewardSeasonPoints, 35);
    // Kept as a copy, since the active season is another one after the 28 days.
    const std::string last = ada.season().seasonId;
    ada.killAndStart(28 * 24h);
    ada.comesHome();
    ASSERT_NE(ada.season().seasonId, last);
    ada.tap("missionsCard", 2);
    EXPECT_TRUE(ada.shows("rewardSeason", "previous.claim-body")) << ada.whatIsThere();
    ada.tap("flagButton", 2);
    EXPECT_TRUE(ada.shows("missions", "label.ended"));
    EXPECT_EQ(ada.textOf("progressAmountLabel"), "3 rewards wait");
    EXPECT_FALSE(ada.canTap("crestalPassButton"));
    // Taking the last reward also turns the page: the label of the ended season goes and the
    // present one's pass is on offer again.
    ada.collects();
    EXPECT_EQ(ada.onServer().get<User>().rewardSeason->getEntry(last)->rewardsToClaim(), 0) << ada.whatIsThere();
    EXPECT_FALSE(ada.shows("missions", "label.ended"));
    EXPECT_TRUE(ada.canTap("crestalPassButton"));
}

// The game ends in the moment in which the task is done.
TEST(MissionNotices, WhatNobodyHeardIsToldAtTheNextStart) {
    Member ada(Phone::Player::KnowsTheGame);
    const auto task = *ada.today().items[0].config;
    // The 0 at the end leaves the game no time to show the notice before it is killed.
    ada.asServer(
        [&](ServerCall& call) {
            for (int i = 0; i < task.maxProgress(); ++i) Game::does(call, task.action);
        },
        0);
    ada.killAndStart();
    EXPECT_TRUE(ada.isTold()) << task.action << " " << ada.whatIsThere();
    // Gives the notice time to be shown to its end, so that the next start has nothing left to
    // tell.
    ada.rest(8);
    ada.killAndStart();
    EXPECT_FALSE(ada.isTold()) << "once";
}

// On the course a notice would lie over the flag and the clocks.
TEST(MissionNotices, LeaveTheCourseInView) {
    Member ada(Phone::Player::KnowsTheGame);
    ada.rest(10);
    ada.play("headToHeadButton");
    ada.tap("playFlag", 0);
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("shootButton"); }, 60)) << ada.whatIsThere();
    // These deeds come from elsewhere in the game, so none of them disturbs the match that is
    // being played.
    for (const char* action : {"CasesOpened", "DailyFinds", "TournamentRounds", "MiniGolfRings", "GreensHit"})
        ada.does(action);
    // This waits the full ten seconds with the notices held back. After the hole has ended the
    // same question must be answered with yes.
    EXPECT_FALSE(ada.isTold()) << "they aim";
    endHole(ada.server, ada.user()->id, 1);
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("quietButton"); }, 20)) << ada.whatIsThere();
    EXPECT_TRUE(ada.isTold()) << ada.whatIsThere();
}

// All tasks move while the needle swings.
TEST(MissionNotices, ComeOneByOneOnceTheShotIsOver) {
    MiniGameServer server;
    MiniGameVisit visit{server.server, MiniGames::LUCKY_SHOT};
    ASSERT_TRUE(visit.enter());
    Object listener;
    std::vector<std::string> told;
    UILayer& notices = *UIManager::instance()->getUILayer(LayerType::Notification);
    // Notes the description at the moment a mission notice is shown. Other notices in this layer
    // are passed over.
    notices.onViewShow.subscribe(&listener, [&](UIView* view) {
        if (view->path != missionsNotificationModal) return;
        for (auto* label : view->node().findAllBelow<Label>())
            if (label->node().name() == "description") told.push_back(label->text());
    });
    // The round may have begun on entering; the play button is pressed if it has not.
    if (!visit.finger.canAim()) ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
    ASSERT_TRUE(visit.runUntil([&] { return visit.finger.canAim(); }));
    visit.finger.shoot();
    ASSERT_TRUE(visit.runUntil([&] { return visit.finger.canSwing(); }));
    GameServer& game = *server.server.server;
    ServerPlayer& player = game.player(visit.user().id);
    // Lists the progress of the tasks in the order of their groups, so two lists can be compared
    // place by place as long as the groups stay the same.
    const auto progress = [&] {
        std::vector<int> all;
        for (auto& [id, group] : player.get<User>().achievements->activeAchievements)
            for (auto& task : group.items) all.push_back(task.progressAmount);
        return all;
    };
    const auto before = progress();
    // Tells all five deeds in one attempt on the server, while the client stands before its swing.
    const Failure failure = game.attempt("a test", [&] {
        ServerCall call = game.callOf(player);
        for (const char* action : {"CasesOpened", "DailyFinds", "TournamentRounds", "MiniGolfRings", "GreensHit"})
            does(call, action);
    });
    EXPECT_FALSE(failure) << failure.message();
    visit.run(3);
    // The text behind the check is built when it fails, so front() is not asked of an empty list.
    EXPECT_TRUE(told.empty()) << "they are about to swing: " << told.front();
    visit.finger.swing();
    // Goes on when the result pops up or the next shot is near; up to then the list must stay
    // empty.
    ASSERT_TRUE(visit.runUntil([&] { return visit.start.shown(LayerType::Popups) || visit.isBetweenShots(); }));
    EXPECT_TRUE(told.empty()) << "the ball flies, or its result is being told: " << told.front();
    ASSERT_TRUE(visit.goesOn());
    FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
    // Leaves a minute for the notices, which come one after the other.
    visit.run(60);
    const auto after = progress();
    std::size_t moved = 0;
    // Adds 1 for each task whose progress has changed.
    for (std::size_t i = 0; i < after.size(); ++i) moved += after[i] != before[i];
    // One deed can move more than one task, so five is the least. Whatever the number, there has
    // to be one notice for each task that moved.
    EXPECT_GE(moved, 5u);
    EXPECT_EQ(told.size(), moved);
}
