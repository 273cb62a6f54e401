/*
 * Checks the lessons a new player is led through: when progress is saved, when a lesson's view
 * must not stay, and when the game points at a bag. The smaller tests run the lesson manager in a
 * view fixture with a user service that just counts saves. The larger ones play on a whole phone
 * with a server, change the player's record there and start the game again to see what it shows.
 */
#include "../../Phone.h"
#include "../../account/OnePlayer.h"
#include "../../ui/views/ViewFixture.h"
#include "../h2h/EndedHole.h"
#include "core/services/ServiceLocator.h"
#include "features/h2h/MatchScreens.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/server/Rewards.h"
#include "ui/widgets/UITabGroup.h"

using namespace Game;

namespace {

// Counts the saves and answers them at once, so a test needs no server. The settings it is given
// are not kept, as the manager works on the user's own object.
struct SavingPlayer final : OnePlayer {
    int saved = 0;
    Promise<bool> updateClientSettings(std::shared_ptr<GlobalSettings>) override {
        ++saved;
        return Promise<bool>::resolved(true);
    }
};

// Builds the manager around a player who already has the given steps. Those steps are put into the
// settings before setUserData hands the user over. Finished steps are noted in told, in the order
// in which they are announced.
struct LessonsFixture : ViewFixture {
    std::shared_ptr<SavingPlayer> player = std::make_shared<SavingPlayer>();
    GolfFTUEManager* lessons = nullptr;
    std::vector<std::string> told;

    explicit LessonsFixture(Map<std::string, bool> had = {}) {
        managers.add<ServiceLocator>().registerService<UserServiceApi>(player);
        player->user->clientSettings = std::make_shared<GlobalSettings>();
        player->user->clientSettings->tutorialStepData = std::move(had);
        lessons = &managers.add<GolfFTUEManager>();
        lessons->setUserData(player->user);
        lessons->onTutorialStepComplete.subscribe(&managers, [this](const FTUEStep& step) { told.push_back(step.id); });
    }
    // Needed because the tests create the fixture as a plain variable, and gtest leaves this
    // method abstract.
    void TestBody() override {}
    void complete(const char* step) {
        GolfFTUEManager::complete(step);
        run(0.1);
    }
};

}

TEST(Lessons, AreSavedWhenTheirRowIsOver) {
    LessonsFixture game;
    game.complete(GolfFTUEManager::TAP_LOCKED_MYSTERY_BOX);
    // The first step of a row is noted but not yet saved; the save comes with the second one,
    // which ends the row.
    EXPECT_EQ(game.player->saved, 0);
    game.complete(GolfFTUEManager::UNLOCK_MYSTERY_BOX);
    // Neither a step that is already done nor an unknown name is announced or saved, so the counts
    // below stay at one save and two steps.
    game.complete(GolfFTUEManager::UNLOCK_MYSTERY_BOX);
    game.complete("nobody knows this");
    EXPECT_EQ(game.player->saved, 1);
    EXPECT_EQ(game.told, (std::vector<std::string>{"tapLockedMysteryBox", "unlockMysteryBox"}));
    EXPECT_EQ(game.player->user->clientSettings->tutorialStepData.size(), 2u);
    EXPECT_FALSE(game.lessons->areAllStepsComplete());
    GolfFTUEManager::bagWasOpened();
    game.run(0.1);
    EXPECT_TRUE(GolfFTUEManager::knowsAll());
    EXPECT_EQ(game.player->saved, 2);
}

TEST(Lessons, ReadingAsksForTheKeyAndMarkingForTheValue) {
    // The step is present with the value false. Asking looks for the key and finds it done;
    // marking looks at the value, so the step is still announced and saved once.
    LessonsFixture game({{"openMysteryBox", false}});
    EXPECT_TRUE(game.lessons->isTutorialStepComplete("openMysteryBox"));
    game.complete("openMysteryBox");
    EXPECT_EQ(game.told, std::vector<std::string>{"openMysteryBox"});
    EXPECT_EQ(game.player->saved, 1);
}

// The bag was opened while the view that asks for it was loading.
TEST(Lessons, OneThatIsOverBeforeItsViewHasLoadedLeavesNothing) {
    LessonsFixture game;
    // The number of frames is how far the loading has come when the step ends, from not begun to
    // well on its way.
    for (int frames : {0, 1, 2, 5}) {
        SCOPED_TRACE(frames);
        Node& target = Node::create("target", &game.screens.node());
        Element::on(target);
        game.lessons->openFtueStep(GolfFTUEManager::UNLOCK_MYSTERY_BOX, FTUETarget{Element::of(target)});
        for (int i = 0; i < frames; ++i) game.world.frame();
        // Raises the event directly instead of calling complete, with the view perhaps still
        // loading. Afterwards neither a view nor a lock on the input may be left, or the player
        // could not go on.
        game.lessons->onTutorialStepComplete(*game.lessons->getTutorialStepById(GolfFTUEManager::UNLOCK_MYSTERY_BOX));
        game.run(1);
        EXPECT_FALSE(game.ui.getUILayer(LayerType::FTUE)->getCurrentView());
        EXPECT_FALSE(game.input.isLocked());
        target.destroy();
        game.run(0.1);
    }
}

// What the player had learned was not saved: the next bag, which can't be opened yet, does not keep them from playing.
TEST(Lessons, PointAtNoBagWhileAnotherOneOpens) {
    // Two bags are won and the first is being unlocked, so the second has to wait.
    Phone phone({.player = Phone::Player::HasLearned});
    phone.asServer([](ServerCall& call) {
        for (int i = 0; i < 2; ++i) EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
    });
    {
        World::Scope inHand(phone.world);
        const auto user = phone.user();
        ASSERT_EQ(user->mysteryBoxUserData->entries.size(), 2u);
        getService<MysteryBoxServiceApi>().unlockMysteryBox(user, user->mysteryBoxUserData->entries[0]).ifPossible();
        phone.rest();
    }
    // The server's record loses the learned steps and all gems, and the phone is then started anew
    // with it. The play button must be free although the lessons look undone.
    User& player = phone.onServer().change<User>();
    player.clientSettings = std::make_shared<GlobalSettings>();
    player.globalProgress->premium = 0;
    phone.startAnew();
    phone.rest(2);
    EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
}

// A lost match brings no bag.
TEST(Lessons, WaitForTheFirstBagWhicheverMatchBringsIt) {
    Phone ada({.player = Phone::Player::IsNew});
    ada.asServer([](ServerCall& call) {
        call.player.change<User>().ftueStages.insert(FtueServiceApi::TUTORIAL_STAGE_COMPLETE);
    });
    ada.killAndStart();  // the first match comes by itself
    // Both sides have to be ready: the phone shows the button, and the server has the match that
    // endHole is about to end.
    const auto isPlaying = [&] { return ada.canTap("shootButton") && matchPlayedBy(ada.server, ada.user()->id); };
    // One stroke more than needed loses the match, one less wins it. A failed assertion in here
    // leaves the lambda, not the test.
    const auto playAndGoHome = [&](int strokesMore) {
        ASSERT_TRUE(ada.runUntil(isPlaying, 60)) << ada.whatIsThere();
        endHole(ada.server, ada.user()->id, strokesMore);
        ASSERT_TRUE(ada.shows(matchResultsScreen)) << ada.whatIsThere();
        ada.killAndStart();
        ada.rest(3);
        if (ada.canTap("closeButton")) ada.tap("closeButton", 3);  // what else there is to tell
    };
    playAndGoHome(1);
    EXPECT_TRUE(ada.canTap("playButton")) << "there is nothing to learn yet: " << ada.whatIsThere();
    ada.play("headToHeadButton");
    // No waiting here, since playAndGoHome itself waits up to 60 seconds for the match.
    ada.tap("playFlag", 0);
    playAndGoHome(-1);
    EXPECT_TRUE(ada.canTap("tapBag")) << ada.whatIsThere();
}

TEST(Instructions, ComeWithTheirFirstPageAndFollowTheTabs) {
    LessonsFixture game;
    // The layout is written as text, where the indentation says what lies in what. The order of
    // the two screens is the order of the tabs, so tab 1 belongs to the second.
    game.write("Help", R"(
InstructionsController  at=fill
  Tabs tabGroup  at=top tabs=common.yes,common.no
    + UITabGroup
  UILayer pages  at=fill
    SampleScreen first  at=fill
    SampleScreen second  at=fill
)");
    const auto help = game.screens.addView("Help");
    game.run(1);
    ASSERT_TRUE(help.isResolved());
    UILayer& pages = *help.value()->node().findBelow<UILayer>();
    EXPECT_EQ(pages.getCurrentView()->name(), "first");
    // The tab's event is raised by hand, with its index counted from 0.
    help.value()->node().findBelow<UITabGroup>()->onTabSelected(1, nullptr);
    game.run(1);
    EXPECT_EQ(pages.getCurrentView()->name(), "second");
}
