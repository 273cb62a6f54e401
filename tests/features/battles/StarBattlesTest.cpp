/*
 * Follows star battles without any screens, through client calls and events told to the server. A
 * StarPlayer finds the battle in the schedule, waits until it opens, then joins it with a ticket
 * or asks to watch somebody in it. The first test compares how one battle looks to a player and to
 * an onlooker, from its announcement to its end. The second gathers the packets of a watched
 * resident and holds them against the server's table of the same match.
 */
#include "BattleClient.h"

#include "features/battles/BattleModeEvents.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/server/SpectatorPage.h"
#include "features/store/server/Rewards.h"

using namespace Game;

namespace {

// One an hour, at half past; it can be entered ten minutes before.
struct StarPlayer : BattleClient {
    using BattleClient::BattleClient;

    // Looks through the schedule at each call, since what it says of a battle changes when
    // somebody joins; ask again after a run to see the present state. Null while no battle
    // features anybody.
    BattleInfoPointer star() {
        for (auto& battle : schedule())
            if (!battle->config->featuredUserIds.empty()) return battle;
        return nullptr;
    }
    bool waitUntilItIsOpen() {
        return runUntil([&] { return star() && star()->config->isOpenJoinable(); }, 1800);
    }
    std::string me() { return user().id; }
    void winTicket() {
        asServer([](ServerCall& call) {
            RewardedItem ticket;
            ticket.sponsorshipTicketsBattle = 1;
            giveReward(call, ticket);
        });
    }
    int tickets() { return player().get<User>().globalProgress->sponsorshipTicketsBattle; }
    // Needs a star battle in the schedule, as star() is dereferenced. An empty answer means that
    // the player is in, any other text that they were refused.
    std::string enterStar() { return join(star()->id, DivisionType::Amateur, CurrencyType::SponsorshipTicketsBattle); }

    std::unique_ptr<WatchedResident> resident;
    // The event refers to isPlaying and resident, and whoever hears it writes the answer there
    // before this returns. If nobody does, the result is false. The resident is filled when the
    // one asked for is played by the server, as the first test shows.
    bool canWatch(const std::string& battle, const std::string& userId) {
        bool isPlaying = false;
        asServer([&](ServerCall& call) {
            call.server.tell(call, WatchAsked{GameModeType::Battle, battle, userId, isPlaying, resident});
        });
        return isPlaying;
    }
};

using Ids = std::vector<std::string>;

}

TEST(StarBattles, EachPlayerSeesThemInTheirOwnWay) {
    StarPlayer ada("Ada", {.frameTime = 0.25f}), bob("Bob", {.frameTime = 0.25f, .with = &ada});
    ASSERT_TRUE(ada.runUntil([&] { return ada.star() != nullptr; }, 1200));
    EXPECT_TRUE(ada.star()->config->isPending());  // players see whom it features before they can enter
    ASSERT_TRUE(ada.waitUntilItIsOpen());
    const auto before = ada.star();
    const std::string id = before->id;
    ASSERT_EQ(before->config->featuredUserIds.size(), 1u);
    const std::string resident = before->config->featuredUserIds.front();
    EXPECT_TRUE(findResident(ada.server, resident));
    // The same battle comes to each player with their own id as the onlooker, so Ada's list and
    // Bob's differ.
    EXPECT_EQ(before->config->spectatorUserIds, Ids{ada.me()});
    EXPECT_EQ(bob.star()->config->spectatorUserIds, Ids{bob.me()});

    EXPECT_NE(ada.enterStar(), "");  // without a ticket
    ada.winTicket();
    ASSERT_EQ(ada.enterStar(), "");
    EXPECT_EQ(ada.tickets(), 0);
    // Gives the changed schedule time to reach both players.
    ada.run(2);
    // The order counts in these comparisons: Ada, who plays, has the resident before herself,
    // while Bob, who looks on, has Ada first.
    EXPECT_EQ(ada.star()->config->featuredUserIds, (Ids{resident, ada.me()}));
    EXPECT_EQ(ada.star()->config->spectatorUserIds, Ids{});
    EXPECT_EQ(bob.star()->config->featuredUserIds, (Ids{ada.me(), resident}));
    EXPECT_EQ(bob.star()->config->spectatorUserIds, Ids{bob.me()});
    EXPECT_LE(bob.star()->config->startTime, ada.server.now() + 60s);  // Bob need not wait any longer than Ada does

    ASSERT_EQ(ada.enterMatch(id), "");
    EXPECT_TRUE(bob.canWatch(id, ada.me()));
    // Ada plays for herself, so there is no WatchedResident for her; the next question brings one.
    EXPECT_FALSE(bob.resident);
    EXPECT_TRUE(bob.canWatch(id, resident));
    EXPECT_TRUE(bob.resident);
    EXPECT_FALSE(bob.canWatch(id, bob.me()));
    const auto battle = ada.battle();
    // Each stroke is holed, whichever is asked for, to carry Ada through to the end of the match.
    ada.battleShots.strokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
    ASSERT_TRUE(ada.playBattleUntil([&] { return battle->getBattleMatchCompletedEvent() != nullptr; }));
    EXPECT_TRUE(battle->getAnyCurrentStageLBEntry(resident)) << "they were not good enough for the last stage";
    EXPECT_FALSE(bob.canWatch(id, ada.me()));
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

// Nobody has entered. The battle takes place all the same for those who look on, and shows what the table says.
TEST(StarBattles, AResidentIsWatchedAsTheTableHasThem) {
    StarPlayer ada("Ada", {.frameTime = 0.25f});
    ASSERT_TRUE(ada.waitUntilItIsOpen());
    const auto star = ada.star();
    const std::string resident = star->config->featuredUserIds.front();
    // More than a check: the call fills ada.resident, from which the packets are drawn below.
    ASSERT_TRUE(ada.canWatch(star->id, resident));
    SpectatorStreamPackets packets;
    // Collects the actions of one type from all packets so far, in the order they came. The
    // argument is a null pointer that only names the type and is never read.
    const auto told = [&]<class Action>(Action*) {
        std::vector<std::shared_ptr<Action>> all;
        for (auto& packet : packets)
            if (auto* actions = dynamic_cast<SpectatorGameActionPacket*>(packet.get()))
                for (auto& action : actions->gameActions)
                    if (auto its = std::dynamic_pointer_cast<Action>(action)) all.push_back(its);
        return all;
    };
    ASSERT_TRUE(ada.runUntil(
        [&] {
            // Each call has to bring just what is new up to the given time, for packets that came
            // twice would spoil the counts of 3 below.
            for (auto& packet : ada.resident->until(ada.server.now())) packets.push_back(packet);
            return !told((GameModeEndedEvent*)nullptr).empty();
        },
        1200));
    const auto begin = std::dynamic_pointer_cast<InitializeSpectatorGamePacket>(packets.front());
    ASSERT_TRUE(begin && begin->userId == resident);
    EXPECT_LT(*begin->createdTime - star->config->startTime, 1s);

    const auto& match = ada.server.shared().get<BattleMatch>(begin->matchId);
    // The first packet names the match and the division, and the division has the stages whose
    // winds are compared.
    const BattleDivision division(star->config, begin->division);
    const auto results = told((RoundStatsUpdateEvent*)nullptr);
    // An assertion and not a mere expectation, because the loop below reads results at 0, 1 and 2.
    ASSERT_EQ(results.size(), 3u) << "they were not good enough for the last stage";
    EXPECT_EQ(told((BattleStageIntroSetDataEvent*)nullptr).size(), 3u);
    for (int stage = 0; stage < 3; ++stage) {
        const auto* row = match.complete.at(std::size_t(stage)).find(resident);
        ASSERT_TRUE(row);
        int flights = 0, shown = 0;
        std::vector<int> scores;
        for (auto& packet : packets) {
            if (auto* flight = dynamic_cast<SpectatorShotSimPacket*>(packet.get());
                flight && flight->holeIndex == stage) {
                const auto& winds = division->stages.at(std::size_t(stage)).wind;
                // The winds begin again when there are more shots than winds: with 3 of them, the
                // shot with index 4 has the one at 4 % 3 = 1.
                EXPECT_EQ(flight->shotSetupData->wind->speed,
                          winds.at(std::size_t(flight->shotIndex) % winds.size()).speed);
                ++flights;
            }
            auto* done = dynamic_cast<SpectatorUserActionPacket*>(packet.get());
            if (!done || done->holeIndex != stage) continue;
            for (auto& action : done->userActions)
                if (auto* worth = dynamic_cast<ApproachShotSetDataEvent*>(action.get())) scores.push_back(worth->score);
        }
        // Updates are assigned to stages by their time, between the result before and the stage's
        // own. For stage 1 that is after results[0] and before results[1]; stage 0 has no lower
        // bound.
        const auto isOfStage = [&](const auto& update) {  // none comes for somebody who scores nothing
            return (stage == 0 || update.time > results[std::size_t(stage) - 1]->time) &&
                   update.time < results[std::size_t(stage)]->time;
        };
        // The last update of the stage stays. Without one, shown remains 0, which agrees with a
        // row of 0 points.
        for (auto& update : told((BattlePointsUpdateEvent*)nullptr))
            if (isOfStage(*update)) shown = update->targetStagePoints;
        std::ranges::sort(scores, std::greater());
        // The best two shots count: 20, 50 and 30 give 50 + 30 = 80. The resize also fills up with
        // zeros, so that a single shot of 40 gives 40 + 0 and a stage without any gives 0.
        scores.resize(2);
        EXPECT_EQ(flights, row->shotCount);
        EXPECT_EQ(scores[0] + scores[1], row->points);
        EXPECT_EQ(shown, row->points);
        EXPECT_EQ(results[std::size_t(stage)]->score, row->points);
    }
}
