/*
 * Checks the rounds that residents play in tournaments against the tables, on a server whose clock
 * the tests move by hand. The fixture finds a resident on the course and opens a stream of that
 * round, which hands over packets up to whatever instant it is asked for. One test goes through a
 * week and compares a card at each stop; the other follows rounds second by second and measures
 * the pauses. The server has to be stepped to an instant before the stream is read up to it.
 */
#include <gtest/gtest.h>

#include "features/tournaments/TournamentModeEvents.h"
#include "features/tournaments/server/WatchedRounds.h"

using namespace Game;

namespace {

// The order of the members matters: plans needs the server, and tables needs both, so they are
// built in this order.
struct ResidentsWatched : testing::Test {
    GameServer server;
    TournamentPlans plans{server};
    TournamentTables tables{server, plans};

    struct Golf {  // of a resident who is on the course
        TournamentGroup group;
        int stage;
        ResidentRound round;
    };
    // In the first division that has one.
    std::optional<Golf> find(const TournamentPointer& tournament, int stage, Instant now) {
        for (auto& division : tournament->config->divisions) {
            const TournamentGroup group{tournament, division.divisionType};
            if (const auto* round = tables.onCourse(group, stage, now)) return Golf{group, stage, *round};
        }
        return std::nullopt;
    }
    // The player who watches sees the present hole played as the table has it, with balls that fly.
    void expectCardOfTable(const Golf& golf, Instant now) {
        const auto& [group, stage, round] = golf;
        ResidentRoundStream stream(server, tables, group, stage, round);
        SpectatorStreamPackets packets = stream.until(now);
        // Counts the holes finished by now, one that ends exactly now included, which makes it the
        // index of the hole in play. With ends at 10:00, 10:10 and 10:20, 10:10 gives 2. The round
        // must still be going on, or doneAt[hole] on the next line would lie past the end.
        const std::size_t hole = std::size_t(std::ranges::upper_bound(round.doneAt, now) - round.doneAt.begin());
        server.step(round.doneAt[hole]);
        // Added to the packets already read, because some balls of this hole may have been struck
        // before now.
        std::ranges::move(stream.until(server.now()), std::back_inserter(packets));
        int flights = 0;
        // Points into packets, which therefore has to live on; if several holes end, the last one
        // counts.
        const TournamentHoleCompleteEvent* complete = nullptr;
        for (auto& packet : packets) {
            if (const auto* flight = dynamic_cast<const SpectatorShotSimPacket*>(packet.get()))
                flights += flight->holeIndex == int(hole);
            if (const auto* told = dynamic_cast<const SpectatorGameActionPacket*>(packet.get()))
                for (auto& action : told->gameActions)
                    if (auto* end = dynamic_cast<const TournamentHoleCompleteEvent*>(action.get())) complete = end;
        }
        ASSERT_TRUE(complete);
        const auto& card = complete->matchScorecard->playerScorecards.at(round.golfer->id).holeScores;
        const auto rows = tables.table(group, stage);
        const auto row = std::ranges::find(rows, round.golfer->id, &TournamentTables::Row::userId);
        ASSERT_NE(row, rows.end());
        // Compared as JSON, so that a difference in any field that is written shows, and can be
        // read in the failure.
        EXPECT_EQ(writeJson(card), writeJson(row->scorecard.holeScores));
        // The last score on the card is that of the hole just finished, and each of its strokes
        // must have come as one flight.
        EXPECT_EQ(flights, card.back().strokes) << "hole " << hole;
    }
};

}

// At every half hour of a week, a player who is alone finds somebody to watch.
TEST_F(ResidentsWatched, AreOnTheCourseAtAnyTime) {
    const Instant monday = plans.find("heron-nine-300")->start();
    int running = 0, watched = 0, cards = 0;
    // Makes 336 stops: 48 half hours a day for seven days.
    for (Instant now = monday; now < monday + 24h * 7; now += 30min) {
        server.step(now);
        std::optional<Golf> first;  // one card each time will do
        for (auto& tournament : plans.shown(now)) {
            const auto stage = tournament->stageOn(now);
            if (!stage) continue;
            const auto golf = find(tournament, *stage, now);
            ++running;
            watched += golf.has_value();
            if (!first) first = golf;
        }
        if (!first) continue;
        SCOPED_TRACE(first->group.tournament->id + " " + toText(now));
        expectCardOfTable(*first, now);
        ++cards;
    }
    std::printf("%d of %d running tournaments had somebody to watch; %d cards compared\n", watched, running, cards);
    // At least nine in ten, in whole numbers: 90 of 100 gives 900 >= 900 and passes, 89 gives 890
    // and fails.
    EXPECT_GE(watched * 10, running * 9);
    EXPECT_GT(cards, 200);
}

TEST_F(ResidentsWatched, NeverStandStillForLong) {
    const Instant noon = plans.find("heron-nine-300")->start() + 12h;
    server.step(noon);
    int watched = 0;
    float longest = 0;  // seconds in which neither finger nor ball moved
    for (auto& tournament : plans.shown(noon)) {
        const auto stage = tournament->stageOn(noon);
        const auto golf = stage ? find(tournament, *stage, noon) : std::nullopt;
        if (!golf) continue;
        ResidentRoundStream stream(server, tables, golf->group, golf->stage, golf->round);
        // Reads and drops all that happened before noon, so that it does not count as movement in
        // the first second.
        stream.until(noon);
        Instant moves = noon;
        for (Instant now = noon; now < golf->round.doneAt.back(); now += 1s) {
            server.step(now);
            for (auto& packet : stream.until(now)) {
                // A flight may have set moves ahead of the clock, and a lesser packet must not
                // pull it back. If a flight of 6 seconds starts at second 100, moves is 106; a
                // packet at 102 leaves it so, and at 109 the pause is 3. While the ball flies the
                // difference is negative and does not raise longest.
                moves = std::max(moves, now);
                if (const auto* flight = dynamic_cast<const SpectatorShotSimPacket*>(packet.get()))
                    moves = now + seconds(flight->shotReplayData->results.totalTime);
            }
            longest = std::max(longest, float(toSeconds(now - moves)));
        }
        ++watched;
    }
    // Without a round longest would stay 0 and the next check would prove nothing.
    EXPECT_GT(watched, 0);
    EXPECT_LT(longest, 10) << "in " << watched << " rounds";
}
