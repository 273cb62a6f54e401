/*
 * Plays the lucky shot by touches against a local server and compares wallet, user state and board
 * with what the rings should pay. The fixture joins the test framework with a server that has the
 * hole's content, and the tests drive a LuckyShotVisit on it: enter, launch, then goesOn. One test
 * follows the payouts, one ends the client between shot and answer, and one enters and leaves
 * repeatedly while counting scene nodes.
 */
#include "LuckyShotVisit.h"

using namespace Game;

namespace {

// A variable that is set but holds no number becomes 0 through atoi, and the loop that asks for it
// then does not run.
int wished(const char* variable, int usual) {
    const char* wish = std::getenv(variable);
    return wish ? std::atoi(wish) : usual;
}

struct LuckyShotPlay : testing::Test, LuckyShotServer {};
}

// What the play screen promises for a ring is what the wallet gets, and only rings on the board pay. When all are won
// the board is full again. Who learns from his last shot gets them all, from the inside out. LUCKY_SHOTS=50 plays
// longer.
TEST_F(LuckyShotPlay, EachRingPaysWhatTheScreenPromises) {
    LuckyShotVisit visit(server);
    ASSERT_TRUE(visit.enter());
    // Set on the server after the client has got its copy. The count read before shot 0 need not
    // include this yet, so the check of what is left begins with shot 1.
    visit.onServer().change<User>().luckyShotUserData->freeShotsRemaining = 20;
    visit.onServer().change<User>().luckyShotUserData->paidShotsRemaining = 100;
    const auto& config = getService<LuckyShotServiceApi>().getCurrentLuckyShotEventData()->config;
    const Ball& ball = *visit.mode()->getGolfer()->ball;
    const Vec3 pin = ball.holePosition;
    // One past the last ring index stands for a miss, which is why hits has one slot more than
    // there are rings.
    const int none = int(config.ringRadii.size());
    std::string story;
    std::vector<int> hits(std::size_t(none + 1));
    Vec3 aim = pin;
    for (int shot = 0; shot < wished("LUCKY_SHOTS", 8); ++shot) {
        const auto wonBefore = visit.state().targetIndexesAchieved;
        const auto type = visit.state().freeShotsRemaining > 0 ? MiniGameShotType::free : MiniGameShotType::paid;
        const auto coins = visit.user().globalProgress->virtualCoins;
        const int left = visit.state().shotsRemaining();
        ASSERT_TRUE(visit.launch(aim)) << story;
        ASSERT_TRUE(visit.goesOn()) << story << GameStateManager::instance()->getCurrentState()->text();

        const Vec3 off = ball.shotResultsData->stopPosition - pin;
        const float far = glm::length(Vec2(off.x, off.z));
        // Finds the smallest ring that is still open and reaches the ball, which relies on
        // ascending radii. With radii 5, 10 and 20, ring 1 already won and the ball at 8, ring 0
        // is too small, ring 1 is skipped and ring 2 pays.
        int ring = 0;
        while (ring < none && (wonBefore.contains(ring) || config.ringRadii[std::size_t(ring)] < far)) ++ring;
        story += std::to_string(int(far)) + " ft: " + (ring < none ? "ring " + std::to_string(ring) : "none") + ", ";
        ++hits[std::size_t(ring)];
        EXPECT_EQ(visit.user().globalProgress->virtualCoins - coins, ring < none ? visit.promised(ring, type) : 0)
            << story;
        if (shot > 0) {
            EXPECT_EQ(visit.state().shotsRemaining(), left - 1);
        }
        auto won = wonBefore;
        if (ring < none) won.insert(ring);
        if (int(won.size()) == none) won.clear();
        EXPECT_EQ(visit.state().targetIndexesAchieved, won) << story;
        visit.start.run(6);  // a celebration may still be under way
        for (int i = 0; i < none; ++i) EXPECT_EQ(visit.rings().isOnBoard(i), !won.contains(i)) << i << ": " << story;

        int next = 0;  // the smallest ring that is left, in the middle of its band
        while (won.contains(next)) ++next;
        // The aim worked out here is for the next shot, so shot 7 sends shot 8 wide, 15 beyond the
        // largest ring. The usual run of eight ends before that.
        const bool isWide = shot % 9 == 7;
        const float wanted = isWide ? config.ringRadii.back() + 15
                             : next == 0
                                 ? 0
                                 : (config.ringRadii[std::size_t(next)] + config.ringRadii[std::size_t(next - 1)]) / 2;
        // Corrects the aim by 0.8 of the last error. If 10 was wanted and the ball stopped at x 2,
        // z -5, the aim moves by -1.6 in x and -4 in z.
        aim += (Vec3(0, 0, -wanted) - Vec3(off.x, 0, off.z)) * 0.8f;
    }
    // Only a run with the variable set must have hit each ring and missed once; a short one need
    // not get that far.
    if (std::getenv("LUCKY_SHOTS")) {
        std::printf("%s\n", story.c_str());
        for (int count : hits) EXPECT_GT(count, 0);
    }
}

// The shot is on its way when the process dies. The next run brings its answer.
TEST_F(LuckyShotPlay, KilledBeforeTheAnswerThePlayerLosesNothing) {
    std::int64_t coins = 0;
    int left = 0;
    {
        LuckyShotVisit visit(server);
        ASSERT_TRUE(visit.enter());
        coins = visit.user().globalProgress->virtualCoins;
        left = visit.state().shotsRemaining();
        server.server->faults.heldCommands.insert("TakeLuckyShotCommand");
        ASSERT_TRUE(visit.launch());
        visit.start.run(3);
    }
    // The held answer belonged to the first run. One shot fewer and shotsTaken at 1 then show that
    // the shot counted once, not again in the second run.
    server.server->faults.heldCommands.clear();
    LuckyShotVisit again(server);
    ASSERT_TRUE(again.enter());
    EXPECT_EQ(again.state().shotsRemaining(), left - 1);
    EXPECT_EQ(again.state().shotsTaken, 1);
    EXPECT_GT(again.user().globalProgress->virtualCoins, coins);
}

// Whatever does not load on the way, there is a screen to go on from, and of the mode nothing stays. LUCKY_VISITS=50
// comes more often.
TEST_F(LuckyShotPlay, ComesAndGoesWithoutATrace) {
    LuckyShotVisit visit(server);
    ASSERT_TRUE(visit.start.reachesTheMenu());
    visit.onServer().change<User>().luckyShotUserData->freeShotsRemaining = 1000;
    const char* failing = nullptr;
    Object listener;
    for (LayerType type : {LayerType::Gameplay, LayerType::Screen, LayerType::Popups})
        UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(&listener, [&](UIView* view) {
            if (failing && view->path == failing)
                view->addLoadDependency(Promise<>::rejected(std::runtime_error("broken")));
        });
    const char* const troubles[] = {nullptr, BlueprintPaths::LuckyShotGameMode, nullptr,
                                    BlueprintPaths::MiniGamePlayScreen};
    int nodes = 0;
    for (int i = 0; i < wished("LUCKY_VISITS", 8); ++i) {
        SCOPED_TRACE("visit " + std::to_string(i));
        failing = troubles[i % std::size(troubles)];
        if (!failing) {
            ASSERT_TRUE(visit.enter());
            if (i % 3 == 0) {
                ASSERT_TRUE(visit.launch());
            }
            visit.start.run(float(i % 5));
            FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::MainMenuScreen);
        } else {
            FlowManager::instance()->loadGameMode(BlueprintPaths::LuckyShotGameMode);
        }
        visit.start.run(1);
        ASSERT_TRUE(visit.start.reachesTheMenu());
        visit.start.run(3);
        EXPECT_FALSE(GameModeManager::getCurrentGameMode());
        EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
        EXPECT_FALSE(visit.start.world.find<LuckyShotRingsController>());
        EXPECT_FALSE(visit.user().inventory->clubs.contains("lucky_wood"));
        EXPECT_EQ(visit.user().inventory->bags.size(), 1u);
        // By now each entry of troubles has had its turn, so whatever is created once and kept is
        // already in this number. Later visits must match it exactly.
        if (i == 3) nodes = visit.countNodes();
        if (i > 3) {
            EXPECT_EQ(visit.countNodes(), nodes);
        }
    }
}
