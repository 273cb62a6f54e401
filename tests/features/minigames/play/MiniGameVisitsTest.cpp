/*
 * Sends a player into both mini games again and again, with another trouble from visit to visit,
 * and checks that the menu comes back and nothing is left in the world, the inventory or the
 * server's session. comeAndGo plays one visit and sets what fails in it; the loop around it fills
 * up the shots before and looks for remains after. The game runs on between visits unless a new
 * start is part of the trouble, so leftovers would add up in the node count. The last test leaves
 * by the exit button in mid-shot.
 */
#include "../../../LeftBehind.h"
#include "../../../Phone.h"
#include "../../../Switches.h"
#include "MiniGameVisit.h"
#include "engine/describe/Enumeration.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/store/OpenMysteryRewards.h"
#include "physics/course/CourseParts.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

enum class Trouble { None, PlayScreen, Reward, Impatience, Mode, NoShots, PreText, Question, Hole };
// Has to match the number of names above, as visit i takes trouble i % troubles: visit 9 is None
// again.
constexpr int troubles = 9;

// The screen at this path does not load.
struct BrokenScreen : Object {
    std::string path;

    // Called before each visit, yet subscribes once per interface, or the callbacks would pile up.
    // The path is compared when a view begins to load, so it can be changed at any time without
    // subscribing again.
    void follow(UIManager& interface) {  // after a new start there is another one
        if (watched == &interface) return;
        watched = &interface;
        for (LayerType type : {LayerType::Gameplay, LayerType::Screen, LayerType::Popups})
            interface.getUILayer(type)->onViewBeginLoad.subscribe(this, [this](UIView* view) {
                if (view->path == path) view->addLoadDependency(Promise<>::rejected(std::runtime_error("broken")));
            });
    }
    Ref<UIManager> watched;
};

// Still builds paths as the real assets do, but answers each load at once with no node.
struct NoHole : CourseAssets {
    explicit NoHole(std::shared_ptr<CourseAssets> whole) : whole(std::move(whole)) {}
    std::string constructAssetPath(bool bypass, const std::string& path, const std::string& ext) const override {
        return whole->constructAssetPath(bypass, path, ext);
    }
    void loadAsync(const std::string&, std::function<void(Node*)> complete) override { complete(nullptr); }
    const std::shared_ptr<CourseAssets> whole;
};

// The server sits in a base class and so is already running when the member visit is built from
// it.
struct MiniGameVisits : testing::TestWithParam<MiniGames>, MiniGameServer {
    MiniGameVisit visit{server, GetParam()};
    BrokenScreen broken;
    const bool isLuckyShot = GetParam() == MiniGames::LUCKY_SHOT;

    void leave() { FlowManager::instance()->loadFrontEndScreen(mainMenuScreen); }

    // A failed ASSERT ends just this function, so the caller has to ask for a fatal failure
    // afterwards. The number shifts the moment of leaving from one round to the next.
    void comeAndGo(int number, Trouble trouble) {
        const char* mode = isLuckyShot ? luckyShotGameMode : miniGolfGameMode;
        switch (trouble) {
            case Trouble::None:
                ASSERT_TRUE(visit.enter());
                ASSERT_TRUE(visit.win());
                // None comes at visits 0, 9, 18 and 27, which wait 0, 2, 4 and 6 seconds.
                visit.run(float(number % 7));  // in flight, while it is celebrated, or before the bag
                return leave();
            case Trouble::PlayScreen:  // there would be no way on
                broken.path = miniGamePlayScreen.path;
                // Not enter(), which would wait for the very screen that is kept from loading. No
                // leave() either: the game has to find the way back by itself.
                ASSERT_TRUE(visit.openList() && visit.choose());
                return visit.run(1);
            case Trouble::Reward:  // is in the wallet all the same
                broken.path = openMysteryRewardsModal.path;
                ASSERT_TRUE(visit.enter());
                ASSERT_TRUE(visit.win());
                ASSERT_TRUE(visit.goesOn());
                return leave();
            case Trouble::Impatience:  // of a player who turns back on the way
                ASSERT_TRUE(visit.openList() && visit.choose());
                // Visits 3, 12 and 21 turn back after 0.3, 1.2 and 0.5 seconds, so at different
                // points of the way in.
                visit.run(float(number % 16) * 0.1f);
                return leave();
            case Trouble::Mode:
                broken.path = mode;
                ASSERT_TRUE(visit.openList() && visit.choose());
                return visit.run(1);
            case Trouble::NoShots:  // the player leaves while being told
                // Just the player's copy is emptied; the server still has its shots.
                visit.shots().freeShotsRemaining = 0;
                ASSERT_TRUE(visit.openList() && visit.choose());
                ASSERT_TRUE(
                    visit.runUntil([&] { return visit.start.shown(LayerType::Popups) || visit.isBetweenShots(); }));
                return leave();
            case Trouble::PreText:
                broken.path = preLuckyShotPlayTextModal.path;
                visit.shots().freeShotsRemaining = 0;
                ASSERT_TRUE(visit.enter());
                ASSERT_TRUE(visit.start.press(LayerType::Screen, "backButton"));
                return;
            case Trouble::Question:  // whether to leave: play goes on
                broken.path = genericModal.path;
                ASSERT_TRUE(visit.enter());
                ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
                visit.run(4);
                ASSERT_TRUE(visit.start.press(LayerType::Gameplay, "exitButton"));
                visit.run(1);
                ASSERT_TRUE(visit.start.isPlaying());
                broken.path.clear();
                ASSERT_TRUE(visit.start.press(LayerType::Gameplay, "exitButton"));
                // The press is part of the condition, so it is tried again from frame to frame
                // while the question opens, for at most five seconds.
                ASSERT_TRUE(visit.runUntil([&] { return visit.start.press(LayerType::Popups, "plainButton"); }, 5));
                return visit.run(1);
            case Trouble::Hole: {
                auto& assets = CourseParts::current().assets;
                const auto whole = assets;
                assets = std::make_shared<NoHole>(whole);
                ASSERT_TRUE(visit.openList() && visit.choose());
                visit.run(1);
                ASSERT_TRUE(visit.runUntil([&] { return visit.start.messageButton() || visit.start.isInMenu(); }));
                // Put back before the click below starts the game anew, so that later visits find
                // a hole again.
                CourseParts::current().assets = whole;
                // What was downloaded is taken for damaged, and fetched anew with a new start.
                ASSERT_EQ(visit.start.messageButton() != nullptr, isLuckyShot);
                if (isLuckyShot) visit.start.messageButton()->click();
                return visit.run(1);
            }
        }
    }
};

}

// Whatever does not load on the way, there is a screen to go on from, and nothing of the game stays.
// MINI_GAME_VISITS=50 comes more often.
TEST_P(MiniGameVisits, EndWithoutATrace) {
    ASSERT_TRUE(visit.start.reachesTheMenu());
    visit.run(2);
    const char* wish = switches::miniGameVisits.text();
    for (int i = 0, sinceStart = 0, nodes = 0; i < (wish ? std::atoi(wish) : troubles); ++i) {
        const Trouble trouble = Trouble(i % troubles);
        SCOPED_TRACE("visit " + std::to_string(i) + ", " + std::string(enumText(trouble)));
        broken.follow(*UIManager::instance());
        // Both copies are filled, so that player and server agree and the shots last for the
        // visit.
        visit.shots().freeShotsRemaining = visit.shotsOnServer().freeShotsRemaining = 1000;
        const bool startsAnew = trouble == Trouble::Hole && isLuckyShot;
        comeAndGo(i, trouble);
        if (HasFatalFailure()) return;
        ASSERT_TRUE(visit.start.reachesTheMenu());
        // The path stays broken until the menu is reached, so the way back has to work without
        // that screen.
        broken.path.clear();
        visit.run(12);  // by then whatever was still to come would have come

        EXPECT_TRUE(visit.start.reachesTheMenu()) << "what their play did for a mission is told, and goes again";
        EXPECT_FALSE(GameModeManager::getCurrentGameMode());
        EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
        EXPECT_FALSE(visit.start.shown(LayerType::Popups));
        EXPECT_FALSE(visit.start.world.find<LuckyShotRingsController>());
        EXPECT_FALSE(visit.start.world.find<MiniGameHoleManager>());
        EXPECT_FALSE(visit.user().inventory->clubs.contains(isLuckyShot ? "lucky_wood" : "mini_golf_putter"));
        EXPECT_EQ(visit.user().inventory->bags.size(), 1u);
        const User& known = server.server->player(visit.user().id).get<User>();
        // Player and server must name the same clubs and balls, or a removal has reached just one
        // of them.
        EXPECT_EQ(visit.user().inventory->getExistingClubAndBallIds(), known.inventory->getExistingClubAndBallIds());
        EXPECT_FALSE(visit.shotsOnServer().isInActiveSession);
        // The count after the fourth visit is the measure for those that follow. In lucky shot the
        // visit without a hole starts the game anew, so sinceStart falls to 0 and a new measure is
        // taken four visits later. Mini golf keeps its first one.
        sinceStart = startsAnew ? 0 : sinceStart + 1;
        if (sinceStart == 4)
            nodes = countNodes(visit.start.world.roots());  // by now all is there that is kept for later
        if (sinceStart > 4) EXPECT_EQ(countNodes(visit.start.world.roots()), nodes);
    }
}

INSTANTIATE_TEST_SUITE_P(Of, MiniGameVisits, testing::Values(MiniGames::LUCKY_SHOT, MiniGames::MINI_GOLF),
                         [](const auto& info) { return std::string(enumText(info.param)); });

// Where the other screens of the game have theirs.
TEST(MiniGameWaysOut, AreSeenWhileTheBallRolls) {
    for (const char* game : {"playFlag", "playButton"}) {
        SCOPED_TRACE(game);
        Phone phone;
        phone.play("MiniGamesCard");
        phone.tap(game);
        Finger finger(phone.world, [&] { phone.frame(); });
        const auto isRolling = [] {
            const auto* mode = GolfGameModeBaseDriver::running();
            return mode && mode->getGolfer() && mode->getGolfer()->ball->isBallInMotion();
        };
        // One step of either game per call: putt if that is possible, else press play, else let
        // the finger play its shot, else just let time pass.
        const auto play = [&] {
            if (finger.canPuttMiniGolf())
                finger.puttMiniGolf(forward, 0.8f);
            else if (phone.canTap("playButton"))
                phone.tap("playButton", 0), finger.wait(1);
            else if (!finger.play())
                finger.wait(1);
        };
        ASSERT_TRUE(finger.until(isRolling, 90, play)) << phone.whatIsThere();
        // The ball has only just begun to roll, so the exit and its question have to work in
        // mid-shot.
        phone.tap("exitButton");
        phone.tapText("common", "quit");
        EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
    }
}
