/*
 * Starts practice holes on a simulated phone and counts the advertising boards beside them, while
 * the server forbids them by a pushed list of channels or by a time in the player's account. A
 * visit goes into the hole and back to the menu, so a change on the server can be checked with the
 * next one. Other tests check that boards destroyed during a hole are still reported, and that no
 * ball of the recorded shots meets a board.
 */
#include "../../Phone.h"
#include "../../physics/course/AllHoles.h"
#include "analytics/server/Journey.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/text/PlainText.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/ads/boards/BannerAds.h"
#include "menu/HolesToPlay.h"
#include "menu/ModeSelectScreenController.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/services/DivoService.h"
#include "server/GameServer.h"
#include "server/RecordedGolf.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

struct Golfer : Phone {
    // Pushes the list from the server to a running game, then rests a second so that it has
    // arrived before the next hole is loaded.
    void disable(const std::string& channels) {
        DivoConfigUpdatedMessage message;
        message.divoConfigs["bannerAdsChannelsDisabledV2"].stringVal = channels;
        server.player(user()->id).push<DivoTopic>(message);
        rest(1);
    }
    void practise() {
        World::Scope inHand(world);
        HoleToPlay::next(world, *getService<GameDataServiceApi>().getCachedGlobalGameData())->choose();
        FlowManager::instance()->loadGameMode(testSinglePlayerGameMode);
        EXPECT_TRUE(shows(testSinglePlayerGameMode)) << whatIsThere();
        rest(1);
    }
    void stop() {
        World::Scope inHand(world);
        FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
        EXPECT_TRUE(shows(mainMenuScreen));
        rest(1);
    }
    // How many boards stand beside a practice hole, and whether a replay would know of them.
    std::string boards() {
        practise();
        World::Scope inHand(world);
        const auto all = world.findAll<BannerAd>();
        const std::string found = std::to_string(all.size()) + (BannerAdsChannel::hasAds() ? " seen" : "");
        if (!all.empty()) EXPECT_NE(all[0]->picture(), "") << "the server has chosen none";
        stop();
        EXPECT_FALSE(BannerAdsChannel::hasAds());
        return found;
    }
};

}

TEST(Boards, StandWhereNobodyForbidsThem) {
    Golfer ada;
    EXPECT_EQ(ada.boards(), "2 seen");
    ada.disable("[\"single_player\"]");
    EXPECT_EQ(ada.boards(), "0");
    // Practice counts as single_player, so a ban on battle changes nothing here.
    ada.disable("[\"battle\"]");
    EXPECT_EQ(ada.boards(), "2 seen");
    ada.disable("[\"disable_system\"]");
    EXPECT_EQ(ada.boards(), "0");
    // A value that cannot be read as a list forbids nothing, and it also lifts the ban set before.
    ada.disable("no list");
    EXPECT_EQ(ada.boards(), "2 seen");
    ada.asServer([](ServerCall& call) {
        // The stored user and the sideband get the same end, measured by the server's clock rather
        // than the phone's.
        auto& until = call.player.change<User>().bannerAdsDisabled;
        until = call.sideband().bannerAdsDisabled = call.server.now() + std::chrono::hours(1);
    });
    EXPECT_EQ(ada.boards(), "0");
}

TEST(Boards, AreCountedAlsoOnHolesThatAreGone) {
    Golfer ada;
    ada.practise();
    ada.rest(5);
    World::Scope inHand(ada.world);
    // They go before the hole is left, so the event must rest on what was counted earlier, not on
    // the boards that stand at the end.
    for (BannerAd* board : ada.world.findAll<BannerAd>()) board->node().parent()->destroy();
    ada.rest(1);
    ada.stop();
    bool isTold = false;
    for (const Json& event : journeyOf(ada.server, ada.user()->id)) isTold |= event["name"] == Json("boards-seen");
    EXPECT_TRUE(isTold);
}

TEST(Boards, NoRecordedShotFliesThroughOne) {
    World world;
    World::Scope scope(world);
    for (auto& hole : allHoles) {
        Node& boards = Blueprint::load(world, "Courses/" + std::string(hole.course) + "/Hole" +
                                                  formatted("%02d", hole.number) + "Boards")
                           ->instantiate();
        ASSERT_EQ(boards.children().size(), 2u) << hole.path();
        const RecordedGolf golf("build/content", hole.course, hole.number);
        int shots = 0;
        auto check = [&](const ReplayShotData& shot) {
            ++shots;
            const auto& flight = *shot.shotReplayData;
            for (float time = 0; time < flight.settleTime; time += 1 / 60.0f)
                for (Node* board : boards.children()) {
                    // Turns the ball's place into the board's own frame, where the box below is
                    // straight. Dividing by x alone expects a scale equal in all directions.
                    const Vec3 at = glm::inverse(board->rotation()) *
                                    (flight.getPositionAtTime(time) - board->position()) / board->localScale().x;
                    // The box is 11.2 wide, 10 high and 1.8 thick, in units of the unscaled board.
                    const bool isInside = std::abs(at.x) < 5.6f && at.y < 9 && at.y > -1 && std::abs(at.z) < 0.9f;
                    // The return leaves the lambda at the first hit, so a shot fails once and not
                    // for each sixtieth of a second inside.
                    if (isInside) return ADD_FAILURE() << hole.path() << ": a ball meets " << board->name();
                }
        };
        for (auto& round : golf.rounds())
            for (auto& shot : golf.shotsOf(round)) check(shot);
        for (auto& shot : golf.shots()) check(golf.recordOf(shot));
        // Without this a recording that yields no shots would pass.
        EXPECT_GT(shots, 50);
    }
}
