/*
 * Plays the lucky shot by touches against a local server and compares coins, shot count and ring
 * board with the reward rows and ring radii the game's own service gives. The fixture rewrites two
 * files of the hole and restarts the server before a visit is made. One test turns the landing of
 * each shot into the aim of the next; the other drops a visit whose shot is unanswered and opens a
 * second one on the same server.
 */
#include "../../../Switches.h"
#include "MiniGameVisit.h"
#include "core/services/ServiceLocator.h"

using namespace Game;

namespace {

// Without a matching row the answer is -1, not 0, so a gap in the table does not pass for a ring
// that pays nothing.
std::int64_t promised(int ring, MiniGameShotType type) {
    for (auto& row : getService<LuckyShotServiceApi>().getRewards())
        if (row.ringIndex == ring && row.shotType == type) return row.rewardDefn.coins;
    return -1;
}

// The host has written the hole's pins the other way round, so its flag stands elsewhere.
struct LuckyShotPlay : testing::Test, MiniGameServer {
    // The base class has already started the server, so the changes need another restart. Course
    // and blueprint must agree: reversing three pins swaps the first and the third, which is what
    // the exchanges below do.
    LuckyShotPlay() {
        change("courses/heron/hole-07.json", [](std::string& text) {
            Json places = readJson(text);
            std::ranges::reverse(*places["pins"].as<Json::List>());
            text = writeJson(places);
        });
        change("blueprints/Blueprints/Courses/heron/Hole07.blueprint", [](std::string& text) {
            const auto exchange = [&text](std::string_view first, std::string_view third) {  // the words behind these
                const auto wordBehind = [&text](std::string_view mark) {
                    const std::size_t begin = text.find(mark) + mark.size();
                    return text.substr(begin, text.find_first_of(" \n", begin) - begin);
                };
                // Both words are copied before either is replaced, or the second replacement would
                // write back the first one's result.
                const std::string its = wordBehind(first), others = wordBehind(third);
                text.replace(text.find(third) + third.size(), others.size(), its);
                text.replace(text.find(first) + first.size(), its.size(), others);
            };
            exchange("Node Pin1  layer=Cup position=", "Node Pin3  layer=Cup position=");
            exchange("MeshCollider CupLid1  layer=\"Playable Area\" mesh=",
                     "MeshCollider CupLid3  layer=\"Playable Area\" mesh=");
        });
        server.restart();
    }
    void change(const std::string& file, void (*how)(std::string& text)) {
        std::string text = *server.made.read(file);
        how(text);
        server.made.write(file, text);
    }
};

}

// What the play screen promises for a ring is what the wallet gets, and only rings on the board pay. When all are won
// the board is full again. A player who learns from each shot gets them all, from the inside out. LUCKY_SHOTS=50 plays
// longer.
TEST_F(LuckyShotPlay, EachRingPaysWhatTheScreenPromises) {
    MiniGameVisit visit(server, MiniGames::LUCKY_SHOT);
    ASSERT_TRUE(visit.enter());
    // Only the server's copy is raised; the visit hears of it with its first shot. Twenty free
    // shots outlast the usual eight, while 50 shots reach the paid rows too.
    visit.shotsOnServer().freeShotsRemaining = 20;
    visit.shotsOnServer().paidShotsRemaining = 100;
    const auto& config = getService<LuckyShotServiceApi>().getCurrentLuckyShotEventData()->config;
    const Ball& ball = visit.ball();
    const Vec3 pin = ball.holePosition;
    ASSERT_LT(pin.x, 0) << "the flag stands to the left";
    const int none = int(config.ringRadii.size());
    std::string story;
    std::vector<int> hits(std::size_t(none + 1));
    const char* wish = switches::luckyShots.text();
    Vec3 aim = pin;
    for (int shot = 0; shot < (wish ? std::atoi(wish) : 8); ++shot) {
        const auto wonBefore = visit.luckyState().targetIndexesAchieved;
        const auto type = visit.luckyState().freeShotsRemaining > 0 ? MiniGameShotType::free : MiniGameShotType::paid;
        const auto coins = visit.user().globalProgress->virtualCoins;
        const int left = visit.luckyState().shotsRemaining();
        ASSERT_TRUE(visit.launch(aim)) << story;
        ASSERT_TRUE(visit.goesOn()) << story << GameStateManager::instance()->getCurrentState()->text();

        const Vec3 off = ball.shotResultsData->stopPosition - pin;
        const float far = glm::length(Vec2(off.x, off.z));
        // The innermost ring not yet won that reaches as far as the ball pays. With ring 0 gone, a
        // ball at the pin counts for ring 1.
        int ring = 0;
        while (ring < none && (wonBefore.contains(ring) || config.ringRadii[std::size_t(ring)] < far)) ++ring;
        story += std::to_string(int(far)) + " ft: " + (ring < none ? "ring " + std::to_string(ring) : "none") + ", ";
        ++hits[std::size_t(ring)];
        EXPECT_EQ(visit.user().globalProgress->virtualCoins - coins, ring < none ? promised(ring, type) : 0) << story;
        // At the first shot, left still holds the count the player knew before the server's was
        // raised.
        if (shot > 0) {
            EXPECT_EQ(visit.luckyState().shotsRemaining(), left - 1);
        }
        auto won = wonBefore;
        if (ring < none) won.insert(ring);
        if (int(won.size()) == none) won.clear();
        EXPECT_EQ(visit.luckyState().targetIndexesAchieved, won) << story;
        visit.run(6);  // a celebration may still be under way
        for (int i = 0; i < none; ++i) EXPECT_EQ(visit.rings().isOnBoard(i), !won.contains(i)) << i << ": " << story;

        int next = 0;  // the smallest ring that is left, in the middle of its band
        while (won.contains(next)) ++next;
        // Shot 7 sends shot 8 past the outermost ring, which the usual eight shots, 0 to 7, do not
        // get to. The long run needs it, since it demands a miss as well.
        const bool isWide = shot % 9 == 7;
        const float wanted = isWide ? config.ringRadii.back() + 15
                             : next == 0
                                 ? 0
                                 : (config.ringRadii[std::size_t(next)] + config.ringRadii[std::size_t(next - 1)]) / 2;
        // Corrects four fifths of the error. With wanted at 0, a ball 5 feet off in x and 10 in z
        // moves the aim by -4 and -8.
        aim += (Vec3(0, 0, -wanted) - Vec3(off.x, 0, off.z)) * 0.8f;
    }
    if (wish) {
        std::printf("%s\n", story.c_str());
        for (int count : hits) EXPECT_GT(count, 0);
    }
}

// The shot is on its way when the process dies. The next run brings its answer.
TEST_F(LuckyShotPlay, KilledBeforeTheAnswerThePlayerLosesNothing) {
    std::int64_t coins = 0;
    int left = 0;
    {
        MiniGameVisit visit(server, MiniGames::LUCKY_SHOT);
        ASSERT_TRUE(visit.enter());
        coins = visit.user().globalProgress->virtualCoins;
        left = visit.luckyState().shotsRemaining();
        // Held before the launch, so that no answer comes while this visit lives; the end of the
        // block destroys the game with the shot still open.
        server.server->faults.heldCommands.insert("TakeLuckyShotCommand");
        ASSERT_TRUE(visit.launch());
        visit.run(3);
    }
    server.server->faults.heldCommands.clear();
    MiniGameVisit again(server, MiniGames::LUCKY_SHOT);
    ASSERT_TRUE(again.enter());
    // One shot fewer and one taken: it was neither lost nor counted twice.
    EXPECT_EQ(again.luckyState().shotsRemaining(), left - 1);
    EXPECT_EQ(again.luckyState().shotsTaken, 1);
    EXPECT_GT(again.user().globalProgress->virtualCoins, coins);
}
