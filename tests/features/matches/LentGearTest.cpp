/*
 * Plays the same shots twice, once as an ordinary player and once as one who owns the strongest
 * gear, and demands recordings that are equal to the last character. The rich player's gear is put
 * in place when the server identifies the client and topped up during play, so that neither the
 * start nor a later update may leak into the flight. Lucky shot, mini golf and the first lesson's
 * swing and putt are compared this way.
 */
#include "features/minigames/play/MiniGameVisit.h"
#include "features/store/server/Rewards.h"
#include "features/tutorial/Newcomer.h"
#include "server/GameDataPage.h"

// Modes that lend clubs, ball and pins: nobody plays them better for what they own.
using namespace Game;

namespace {

// Everything, at its best and in the player's bag.
void giveTheBest(GameServer& server, User& user) {
    // Needs a user who already has an inventory. Entries are replaced whole, so calling it again
    // restores the same state.
    const GlobalGameData& data = gameDataOf(server);
    Inventory& inventory = *user.inventory;
    InventoryBag& bag = inventory.selectedBag();
    bag.selectedClubIds = {"driver_thunderhead",      "wood_old_stag",  "long_iron_peregrine", "short_iron_merlin",
                           "rough_iron_thistle_king", "wedge_moonrise", "sand_wedge_sirocco",  "putter_quiet_mind"};
    // The last entry of a club's levels is taken as its highest, so each list must hold at least
    // one.
    for (auto& [id, levels] : data.clubProgressionConfig)
        inventory.clubs[id] = std::make_shared<InventoryClub>(InventoryClub{id, levels.back()->level, 99});
    for (auto& [id, ball] : data.ballProgressionConfig)
        inventory.balls[id] = std::make_shared<InventoryBall>(InventoryBall{id, 99});
    for (auto& [id, pin] : data.pinProgressionConfig)
        inventory.pins[id] = std::make_shared<InventoryPin>(InventoryPin{id, 99});
    bag.selectedBallId = "full_moon";
    bag.selectedPinIds = {"compass_3", "tailwind_3", "windbreak_3"};
}

// Players who come in own the best, and get it once more while they play.
struct RichPlayers {
    explicit RichPlayers(StartServer& server) : server(server) {
        // The former function is copied before it is replaced, since the new one calls it first to
        // learn who the client is.
        auto known = server.server->identify;
        server.server->identify = [&server, known](const HttpHeaders& client) {
            const auto id = known(client);
            if (id) {
                User& user = server.server->player(*id).change<User>();
                // A client may be known before having an inventory; such a player is left alone
                // until identified again.
                if (user.inventory) giveTheBest(*server.server, user);
            }
            return id;
        };
    }
    void giveAgain() {
        server.server->attempt("a gift", [this] {
            for (ServerPlayer* player : server.server->connectedPlayers()) {
                ServerCall& call = server.server->callOf(*player);
                const Inventory& inventory = *player->change<User>().inventory;
                RewardedItem cards;
                cards.clubCardPacks = {{"wedge_moonrise", 1}, {"wood_old_stag", 1}};
                giveReward(call, cards);
                // Besides the cards, the answer names the selected clubs, ball and pins once more,
                // so the client hears of the rich bag in the middle of a game that has lent it
                // another.
                call.sideband().selectedClubIds = inventory.selectedBag().selectedClubIds;
                call.sideband().updatedSelectedBallIds.emplace()[0] = inventory.selectedBag().selectedBallId;
                call.sideband().updatedSelectedPinIds.emplace()[0] = inventory.selectedBag().selectedPinIds;
            }
        });
    }
    StartServer& server;
};

// The shot as it was hit, and the ball at every moment of its way that was recorded.
std::string flightOf(const Ball& ball) {
    // The setup comes first, and each recorded moment adds a line break before itself. Counting
    // the breaks therefore tells how many moments there were.
    std::string flight = writeJson(*ball.shotSetupData);
    for (auto& moment : ball.shotRecorder->replay->getSnapshots()) flight += "\n" + writeJson(*moment);
    return flight;
}

}

TEST(LentGear, SmallGamesFlyAsForABeginner) {
    for (const MiniGames game : {MiniGames::LUCKY_SHOT, MiniGames::MINI_GOLF}) {
        SCOPED_TRACE(enumText(game));
        std::string flights[2];
        for (const bool isRich : {false, true}) {
            MiniGameServer place;
            std::optional<RichPlayers> rich;
            // Has to come before the visit, because the gear is handed out when the client is
            // identified.
            if (isRich) rich.emplace(place.server);
            MiniGameVisit visit(place.server, game);
            ASSERT_TRUE(visit.enter());
            if (isRich) rich->giveAgain();
            visit.run(1);
            // Shows that the two players really differ in what they own; otherwise equal flights
            // would prove nothing.
            EXPECT_EQ(visit.user().inventory->selectedBag().selectedBallId, isRich ? "full_moon" : "basic");
            ASSERT_TRUE(visit.win());
            // Waits for the ball to start before waiting for it to stop, or a ball not yet hit
            // would pass for one that has finished.
            ASSERT_TRUE(visit.runUntil([&] { return visit.ball().isBallInMotion(); }));
            ASSERT_TRUE(visit.runUntil([&] { return !visit.ball().isBallInMotion(); }));
            flights[isRich] = flightOf(visit.ball());
        }
        // Two recordings with hardly anything in them would also be equal, so more than ten
        // moments are required.
        EXPECT_GT(std::ranges::count(flights[0], '\n'), 10);
        EXPECT_EQ(flights[0], flights[1]);
    }
}

TEST(LentGear, TheFirstLessonFliesAsForABeginner) {
    std::string swings[2], putts[2];
    for (const bool isRich : {false, true}) {
        StartServer server(StartServer::Players::AreNew);
        std::optional<RichPlayers> rich;
        if (isRich) rich.emplace(server);
        Newcomer player(server, server.disk.part<DataFolder>().at("player"));
        player.begin();
        ASSERT_TRUE(player.reaches(Newcomer::Moment::Swing));
        if (isRich) rich->giveAgain();
        // The swing and the putt follow each other in one lesson. Each goes into its own pair,
        // with the beginner at index 0 and the rich player at 1.
        for (std::string* flights : {swings, putts}) {
            ASSERT_TRUE(player.playsUntil([] { return Newcomer::ball() && Newcomer::ball()->isBallInMotion(); }));
            ASSERT_TRUE(player.playsUntil([] { return Newcomer::ball()->shotRecorder->replay->settleTime > 0; }));
            flights[isRich] = flightOf(*Newcomer::ball());
            // The ball must be still before the next turn of the loop, which would otherwise take
            // the end of the swing for the start of the putt.
            ASSERT_TRUE(player.playsUntil([] { return !Newcomer::ball()->isBallInMotion(); }));
        }
    }
    for (std::string* flights : {swings, putts}) {
        EXPECT_GT(std::ranges::count(flights[0], '\n'), 10);
        EXPECT_EQ(flights[0], flights[1]);
    }
}
