/*
 * Plays mini golf by touches on a local server and checks the cup, the pay, the board and what is
 * left after leaving. A MiniGolfVisit runs one client, its day moves the clock and with it the
 * lane, and a turn goes through enter, putt and goesOn. A table of strokes, chosen by lane, tee
 * and pin, gets the ball into the cup. The last test breaks views and the loading of the lane, and
 * compares the number of scene nodes from visit to visit.
 */
#include "../../app/GameStart.h"
#include "../../play/Finger.h"
#include "account/UserServiceApi.h"
#include "app/FlowManager.h"
#include "core/services/ServiceLocator.h"
#include "modes/minigames/LuckyShotRingsController.h"
#include "modes/minigames/MiniGolfGameModeController.h"
#include "physics/course/CourseParts.h"

using namespace Game;

namespace {

// Mini golf of the whole game on the local server, played by touches. The server changes the lane each day.
struct MiniGolfVisit {
    StartServer& server;
    // Initialised from the member server, which therefore has to be declared first. The "player"
    // folder lies on the server's disk, so later visits on the same server go on with the same
    // stored data.
    GameStart start{server, server.disk.part<engine::DataFolder>().at("player")};
    Finger finger{start.world, [this] { start.world.frame(); }};

    explicit MiniGolfVisit(StartServer& server, int day = 0) : server(server) {
        // The clock has to be moved before begin, so that the client starts on the wanted day. The
        // cast to a reference throws if the world does not run on a ManualClock.
        dynamic_cast<ManualClock&>(*start.world.settings().clock).advance(day * 86400.0);
        start.begin();
    }
    bool enter() {
        if (!start.reachesTheMenu()) return false;
        // Loads the mode directly instead of pressing its way through the menu, and is done once
        // the play screen stands there with no popup over it.
        FlowManager::instance()->loadGameMode(BlueprintPaths::MiniGolfGameMode);
        return start.runUntil([this] { return isBetweenShots(); });
    }
    bool isBetweenShots() const {
        auto* screen = start.shown(LayerType::Screen);
        return screen && screen->path == BlueprintPaths::MiniGamePlayScreen && start.isPlaying() &&
               !UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }
    // Degrees to the right of straight ahead.
    bool putt(float power, float angle) {
        // Power is a share of the hardest putt, from the callers' speed / hardest. An angle of 0
        // goes straight ahead and a negative one to the left.
        if (!start.press(LayerType::Screen, "playButton")) return false;
        if (!start.runUntil([this] { return finger.canPuttMiniGolf(); })) return false;
        start.run(0.5f);
        finger.puttMiniGolf(rotation(angle, up) * forward, power);
        return true;
    }
    // Through message and reward to the next turn.
    bool goesOn() {
        return start.runUntil([this] {
            if (start.shown(LayerType::Popups) && start.isFree()) start.press(LayerType::Popups, "next");
            return isBetweenShots();
        });
    }
    MiniGolfGameModeController& mode() {
        // Needs the mode to be running: the current mode is dereferenced, and the cast throws if
        // it is another one.
        return dynamic_cast<MiniGolfGameModeController&>(*GameModeManager::getCurrentGameMode());
    }
    Ball& ball() { return *mode().getGolfer()->ball; }
    User& user() { return *getService<UserServiceApi>().getUser(); }
    MiniGamesUserData::MiniGolfState& state() { return *user().miniGamesUserData->miniGolf; }
};

struct MiniGolfMode : testing::Test {
    StartServer server;
};

// Into the cup, for each lane, tee and pin: degrees to the right, and feet a second.
constexpr float intoTheCup[3][2][3][2] = {
    {{{1.5f, 10.5f}, {-2, 10.25f}, {4.5f, 10.75f}}, {{-2.5f, 10.5f}, {-6.5f, 10.25f}, {1, 10.75f}}},
    {{{-2.5f, 12}, {-4.5f, 11.75f}, {-0.5f, 12}}, {{-5, 12}, {-7, 11.75f}, {-3, 12}}},
    {{{3, 11.5f}, {-15.5f, 11}, {4.5f, 10.25f}}, {{-3, 11.5f}, {-5, 10.25f}, {15.5f, 11}}}};
// Turns the speeds of the table into the power that putt takes: 10.5 feet a second is 10.5 /
// 13.54, about 0.78.
constexpr float hardest = 13.54f;

}

// Each day brings another lane. Its best ring pays what the play screen promises, and is gone from the board.
TEST_F(MiniGolfMode, EachLaneIsHoledByTouches) {
    // Three entries at the end prove that no lane came twice in three days.
    std::set<int> lanes;
    for (int day = 0; day < 3; ++day) {
        MiniGolfVisit visit(server, day);
        ASSERT_TRUE(visit.enter());
        const int lane = visit.mode().getMiniGolfHoleIndex();
        SCOPED_TRACE("lane " + std::to_string(lane + 1));
        lanes.insert(lane);
        // Lane, tee and pin pick the pair of angle and speed. Lane 1, tee 0, pin 2 gives -0.5 and
        // 12: half a degree to the left at 12 feet a second.
        const auto& [angle, speed] = intoTheCup[lane][visit.state().assignedTee][visit.state().assignedPin];
        const auto coins = visit.user().globalProgress->virtualCoins;
        const int left = visit.state().freeShotsRemaining;
        bool hasOwnCamera = false;
        const auto& checkpoints = visit.start.world.find<MiniGameHoleManager>()->holes[std::size_t(lane)].checkpoints;
        ASSERT_TRUE(visit.putt(speed / hardest, angle));
        // The camera is looked at while the ball rolls, since it may have moved on by the time the
        // ball lies still. Once it was within 0.3 of the first checkpoint's camera, the flag stays
        // set.
        ASSERT_TRUE(visit.start.runUntil([&] {
            const Vec3 eye = GolfCameraManager::instance()->CurrentCameraTransform()->position();
            hasOwnCamera |=
                !checkpoints.empty() && glm::distance(eye, checkpoints[0]->stationaryCamera->position()) < 0.3f;
            return !visit.ball().isBallInMotion();
        }));
        EXPECT_TRUE(visit.ball().shotResultsData->isBallInCup);
        EXPECT_EQ(hasOwnCamera, lane == 1);
        ASSERT_TRUE(visit.goesOn());
        EXPECT_EQ(visit.state().freeShotsRemaining, left - 1);
        // Exactly ring 0 is expected on the later days too, although the same stored player won it
        // the day before. So a new day has to start with an empty board.
        EXPECT_EQ(visit.state().targetIndexesAchieved, std::set<int>{0});
        EXPECT_EQ(visit.user().globalProgress->virtualCoins, coins + 300);
        visit.start.run(4);
        EXPECT_FALSE(visit.start.world.find<LuckyShotRingsController>()->isOnBoard(0));
    }
    EXPECT_EQ(lanes.size(), 3u);
}

// Takes the steps of putt one by one, because the turn has to come after the game is ready for a
// putt and before the stroke. The ball must come to rest within 10 seconds and more than 2 behind
// the tee, and the following turn must put it back there without a ring won.
TEST_F(MiniGolfMode, APuttOutOfTheLaneEndsAndTheNextOneBeginsAtTheTee) {
    MiniGolfVisit visit(server);
    ASSERT_TRUE(visit.enter());
    const Vec3 tee = visit.ball().position();
    ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
    ASSERT_TRUE(visit.start.runUntil([&] { return visit.finger.canPuttMiniGolf(); }));
    visit.start.run(0.5f);
    visit.finger.turnAroundInMiniGolf();
    visit.start.run(0.5f);
    visit.finger.puttMiniGolf(-forward, 1);
    ASSERT_TRUE(visit.start.runUntil([&] { return !visit.ball().isBallInMotion(); }, 10));
    EXPECT_LT(visit.ball().position().z, tee.z - 2);
    ASSERT_TRUE(visit.goesOn());
    EXPECT_TRUE(visit.state().targetIndexesAchieved.empty());
    ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
    visit.start.run(0.5f);
    EXPECT_LT(glm::distance(visit.ball().position(), tee), 0.01f);
}

// Whatever does not load on the way, there is a screen to go on from, and of the mode nothing stays. GOLF_VISITS=50
// comes more often.
TEST_F(MiniGolfMode, ComesAndGoesWithoutATrace) {
    MiniGolfVisit visit(server);
    ASSERT_TRUE(visit.start.reachesTheMenu());
    visit.start.run(2);
    // Visits that putt use up free shots, so there have to be enough for a long run.
    server.server->player(visit.user().id).change<User>().miniGamesUserData->miniGolf->freeShotsRemaining = 1000;
    const char* failing = nullptr;
    Object listener;
    for (LayerType type : {LayerType::Gameplay, LayerType::Screen, LayerType::Popups})
        UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(&listener, [&](UIView* view) {
            if (failing && view->path == failing)
                view->addLoadDependency(Promise<>::rejected(std::runtime_error("broken")));
        });
    // Answers at once with no node, so the mode meets a missing lane rather than one that never
    // finishes loading.
    struct WithoutLane : CourseAssets {  // the hole does not load
        void loadAsync(const std::string&, std::function<void(Node*)> complete) override { complete(nullptr); }
    };
    // A reference to the place the course loads from, so assigning to it swaps the assets for the
    // mode. The copy in whole keeps the real ones to put back.
    auto& assets = CourseParts::current().assets;
    const auto whole = assets;
    const char* wish = std::getenv("GOLF_VISITS");
    for (int i = 0, nodes = 0; i < (wish ? std::atoi(wish) : 10); ++i) {
        SCOPED_TRACE("visit " + std::to_string(i));
        // Visits 0 and 3 of five are played; 1, 2 and 4 fail while loading. The broken modal of 3
        // matters only once a reward is due, so that visit has to putt and still get to the next
        // turn.
        const int trouble = i % 5;
        if (trouble == 1) failing = BlueprintPaths::MiniGolfGameMode;
        if (trouble == 2) failing = BlueprintPaths::MiniGamePlayScreen;
        if (trouble == 3) failing = BlueprintPaths::OpenMysteryRewardsModal;
        if (trouble == 4) assets = std::make_shared<WithoutLane>();
        if (trouble == 0 || trouble == 3) {
            ASSERT_TRUE(visit.enter());
            const auto& [angle, speed] =
                intoTheCup[visit.mode().getMiniGolfHoleIndex()][visit.state().assignedTee][visit.state().assignedPin];
            ASSERT_TRUE(visit.putt(speed / hardest, angle));
            if (trouble == 3) ASSERT_TRUE(visit.goesOn());
            // Leaves at different moments: visit 0 right after the stroke, visit 5 five seconds
            // later.
            visit.start.run(float(i % 7));
            FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::MainMenuScreen);
        } else {
            FlowManager::instance()->loadGameMode(BlueprintPaths::MiniGolfGameMode);
        }
        visit.start.run(1);
        ASSERT_TRUE(visit.start.reachesTheMenu());
        // Healed only after the menu is reached, so the trouble lasts for the whole way in and
        // back, and before the next visit, which may need everything to load.
        failing = nullptr;
        assets = whole;
        visit.start.run(3);
        EXPECT_FALSE(GameModeManager::getCurrentGameMode());
        EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
        EXPECT_FALSE(visit.start.world.find<LuckyShotRingsController>());
        EXPECT_FALSE(visit.start.world.find<MiniGameHoleManager>());
        EXPECT_FALSE(visit.user().inventory->clubs.contains("mini_golf_putter"));
        EXPECT_EQ(visit.user().inventory->bags.size(), 1u);
        int now = 0;
        auto count = [&](auto& self, const Node& node) -> void {
            ++now;
            for (const Node* child : node.children()) self(self, *child);
        };
        for (const Node* root : visit.start.world.roots()) count(count, *root);
        // All five kinds of visit have happened once by now. With the usual ten visits, 5 to 9 are
        // compared with this number.
        if (i == 4) nodes = now;
        if (i > 4) EXPECT_EQ(now, nodes);
    }
}
