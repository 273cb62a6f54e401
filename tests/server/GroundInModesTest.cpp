/*
 * Plays a match and a challenge by touches while the host releases changed holes, and checks that
 * a round already begun stays on the release it was entered with. One test body serves both modes
 * and knows them only through the functions in their row of the table. It enters, then waits for
 * its turn and hits until onServer gives null, which means that the player's own holes are over.
 * The hits it has counted must then equal the score read at the end, and a round entered
 * afterwards must load a newer release.
 */
#include "../features/h2h/EndedHole.h"
#include "KeptGround.h"

using namespace Game;

namespace {

// What players are in the middle of while the host makes its holes anew, with their flags and tees.
struct Mode {
    const char* name;
    enum class Holes { ChangeMeanwhile, ChangeBefore } holes;  // a match is over before a change in it is released
    std::function<bool(Phone&)> enter;
    std::function<const MatchPlayer*(Phone&)> onServer;  // none once the player's own holes are over
    std::function<int(Phone&)> score;                    // that the player reads in the end
};

struct GroundInPlay : ChangedHoles, testing::WithParamInterface<Mode> {
    const GolfGameModeBaseDriver* mode() { return GolfGameModeBaseDriver::running(); }
    // Adds the count of the record itself to that of the holes listed in it, and this sum has to
    // grow by exactly one with each hit. Without a record it is 0, so the comparison after a hit
    // is only made while onServer still finds the player.
    int strokes() {
        const MatchPlayer* player = GetParam().onServer(*phone);
        int all = player ? player->strokes() : 0;
        for (auto& hole : player ? player->holes : std::vector<MatchScorecard::HoleScore>()) all += hole.strokes;
        return all;
    }
    // The wait also ends when onServer gives null, so that is asked once more: true means a turn,
    // false means that the holes are over or that the time has run out. The test tells these two
    // apart after its loop.
    bool waitForTurn() {
        return phone->runUntil(
                   [&] {
                       if (mode() && phone->canTap("continueButton")) phone->tap("continueButton", 0.5);
                       return finger().canPlay() || !GetParam().onServer(*phone);
                   },
                   90) &&
               GetParam().onServer(*phone);
    }
    // A putt is a single gesture. Any other stroke takes two, and the swing is only possible some
    // time after the aim, so it is waited for, but no longer than the mode is there.
    void hit() {
        if (finger().canPutt()) return void(finger().putt());
        if (finger().canAim()) finger().shoot();
        for (int i = 0; i < 600 && mode() && !finger().canSwing(); ++i) finger().wait(1);
        if (finger().canSwing()) finger().swing();
    }
    // The other one has won the hole before this player's ball was in the cup.
    bool isBeaten() {
        // Where no match is found, this is false and adds nothing to the hits.
        H2HMatch* match = matchPlayedBy(phone->server, phone->user()->id);
        return match && !match->sideOf(phone->user()->id)->isHoled;
    }
    Finger& finger() { return *round->finger; }
};

bool enterMatch(Phone& phone) {
    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    return phone.runUntil([&] { return matchPlayedBy(phone.server, phone.user()->id); }, 10);
}
const MatchPlayer* inMatch(Phone& phone) {
    H2HMatch* match = matchPlayedBy(phone.server, phone.user()->id);
    const H2HSide* side = match ? match->sideOf(phone.user()->id) : nullptr;
    // Null comes as soon as this side has holed out or the end of the hole is set, though the
    // match itself may still go on.
    return side && !side->isHoled && !match->holeEndsAt ? side : nullptr;
}
// matchPlayedBy no longer finds a match that is over, so all stored ones are searched for a side
// of this player. The scores are in the order of the sides: the comparison gives index 0 for the
// first and 1 for the second.
int scoreOfMatch(Phone& phone) {
    int score = 0;
    for (auto& id : phone.server.shared().names<H2HMatch>()) {
        auto& match = phone.server.shared().change<H2HMatch>(id);
        if (const H2HSide* side = match.sideOf(phone.user()->id)) score = match.scores.at(side == &match.sides[1]);
    }
    phone.runUntil([&] { return phone.canTap("nextButton"); }, 60);
    phone.tap("closeButton", 5);  // has read the results
    return score;
}

constexpr auto challenge = "whisper_sprint";
bool enterChallenge(Phone& phone) { return RoundByTouches(phone).enterChallenge(challenge); }
const MatchPlayer* inChallenge(Phone& phone) {
    for (auto& id : phone.onServer().names<TournamentRound>())
        if (auto& round = phone.onServer().get<TournamentRound>(id); !round.end) return &round;
    return nullptr;
}
int scoreOfChallenge(Phone& phone) {
    RoundByTouches(phone).waitForTurn(200);  // reads the last card, once the featured player is done as well
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge);
    phone.runUntil([&] { return entry && entry->latestScorecard; }, 10);
    int all = 0;
    if (entry && entry->latestScorecard)
        for (auto& hole : entry->latestScorecard->holeScores) all += hole.strokes;
    return all;
}

}

TEST_P(GroundInPlay, IsThatOnWhichItBegan) {
    using enum Mode::Holes;
    int before = released();
    if (GetParam().holes == ChangeBefore) {  // the server looks once a minute, and releases what it has seen twice
        make("heron", 2, 6);
        ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
        before = released();
        changeAllHoles();
        // The wait above ended with a look of the server, so the next ones follow after about 60
        // and 120 seconds. The first sees the change and the second releases it, which leaves
        // about 28 seconds to enter and get a turn before the release falls into the round.
        phone->rest(92);
    }
    ASSERT_TRUE(GetParam().enter(*phone)) << phone->whatIsThere();
    ASSERT_TRUE(waitForTurn()) << phone->whatIsThere();
    ASSERT_EQ(released(), before);
    if (GetParam().holes == ChangeMeanwhile) {
        changeAllHoles();
        // Two looks take at most about 120 seconds, so the release is out before the first ball.
        phone->rest(190);
    }
    int hits = 0, onOldGround = 0;
    while (waitForTurn()) {
        EXPECT_EQ(loaded(), before);
        const int had = strokes();
        // Without a hit after the newer release, the check of loaded() would prove nothing.
        onOldGround += released() > before;
        hit(), ++hits;
        phone->runUntil([&] { return !GetParam().onServer(*phone) || strokes() > had; }, 20);
        if (GetParam().onServer(*phone)) ASSERT_EQ(strokes(), had + 1) << "a ball was returned";
    }
    ASSERT_FALSE(GetParam().onServer(*phone)) << "a ball in the cup was not taken: " << phone->whatIsThere();
    EXPECT_GT(onOldGround, 0);
    // A beaten player is given one stroke more than was hit: after 3 hits with the ball outside
    // the cup, the score is 4. This has to be read now, while the match can still be found.
    const int score = hits + isBeaten();
    const auto isOver = [this] { return !matchPlayedBy(phone->server, phone->user()->id); };
    EXPECT_TRUE(finger().until(isOver, 240, [this] {  // a match may go on with other holes
        finger().wait(1);
        finger().play();
    }));
    EXPECT_EQ(GetParam().score(*phone), score);

    start();
    ASSERT_TRUE(GetParam().enter(*phone)) << phone->whatIsThere();
    ASSERT_TRUE(waitForTurn()) << phone->whatIsThere();
    EXPECT_GT(loaded(), before);
}

INSTANTIATE_TEST_SUITE_P(Modes, GroundInPlay,
                         testing::Values(Mode{"Match", Mode::Holes::ChangeBefore, enterMatch, inMatch, scoreOfMatch},
                                         Mode{"Challenge", Mode::Holes::ChangeMeanwhile, enterChallenge, inChallenge,
                                              scoreOfChallenge}),
                         [](const auto& mode) { return mode.param.name; });
