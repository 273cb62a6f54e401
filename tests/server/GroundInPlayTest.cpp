#include "../features/battles/BattleByTouches.h"
#include "../features/h2h/EndedHole.h"
#include "KeptGround.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/screens/MiniGamesScreenController.h"

using namespace Game;

namespace {

// What players are in the middle of while the host makes its holes anew, with their flags and tees.
struct Mode {
    const char* name;
    enum class Holes { ChangeMeanwhile, ChangeBefore } holes;  // a match is over before a change in it is released
    std::function<bool(Phone&)> enter;
    std::function<const MatchPlayer*(Phone&)> onServer;  // none once it is over
};

struct ChangedHoles : KeptGround {
    void changeAllHoles() {
        make("heron", 1, 5), make("heron", 2, 6), make("heron", 7, 3);
        make("whisper", 1, 2), make("whisper", 3, 4), make("whisper", 4, 3);
    }
};

struct GroundInPlay : ChangedHoles, testing::WithParamInterface<Mode> {
    const GolfGameModeBaseDriver* mode() { return GolfGameModeBaseDriver::running(); }
    int strokes() {
        const MatchPlayer* player = GetParam().onServer(*phone);
        int all = player ? player->strokes() : 0;
        for (auto& hole : player ? player->holes : std::vector<MatchScorecard::HoleScore>()) all += hole.strokes;
        return all;
    }
    bool waitForTurn() {
        return phone->runUntil(
                   [&] {
                       if (mode() && phone->canTap("continueButton")) phone->tap("continueButton", 0.5);
                       return finger.canPlay() || !GetParam().onServer(*phone);
                   },
                   90) &&
               GetParam().onServer(*phone);
    }
    Finger finger{phone->world, [this] { phone->frame(); }};
};

bool enterMatch(Phone& phone) {
    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    return phone.runUntil([&] { return matchPlayedBy(phone.server, phone.user()->id); }, 10);
}
const MatchPlayer* inMatch(Phone& phone) {
    const H2HMatch* match = matchPlayedBy(phone.server, phone.user()->id);
    const H2HSide* side = match ? match->sideOf(phone.user()->id) : nullptr;
    return side && !side->isHoled && !match->holeEndsAt ? side : nullptr;
}
bool enterChallenge(Phone& phone) { return RoundByTouches(phone).enterChallenge("whisper_sprint"); }
const MatchPlayer* inChallenge(Phone& phone) {
    for (auto& id : phone.onServer().names<TournamentRound>())
        if (auto& round = phone.onServer().get<TournamentRound>(id); !round.end) return &round;
    return nullptr;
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
        phone->rest(92);
    }
    ASSERT_TRUE(GetParam().enter(*phone)) << phone->whatIsThere();
    ASSERT_TRUE(waitForTurn()) << phone->whatIsThere();
    ASSERT_EQ(released(), before);
    if (GetParam().holes == ChangeMeanwhile) {
        changeAllHoles();
        phone->rest(190);
    }
    int onOldGround = 0;
    while (waitForTurn()) {
        EXPECT_EQ(loaded(), before);
        const int had = strokes();
        onOldGround += released() > before;
        finger.play();
        phone->runUntil([&] { return !GetParam().onServer(*phone) || strokes() > had; }, 20);
        if (GetParam().onServer(*phone)) EXPECT_EQ(strokes(), had + 1) << "a ball was returned";
    }
    EXPECT_GT(onOldGround, 1);
}

INSTANTIATE_TEST_SUITE_P(Modes, GroundInPlay,
                         testing::Values(Mode{"Match", Mode::Holes::ChangeBefore, enterMatch, inMatch},
                                         Mode{"Challenge", Mode::Holes::ChangeMeanwhile, enterChallenge, inChallenge}),
                         [](const auto& mode) { return mode.param.name; });

TEST_F(ChangedHoles, ABattleCountsAllBallsOnItsOwn) {
    const int before = released();
    BattleByTouches battle(*phone);
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone->whatIsThere();
    changeAllHoles();
    const auto session = battle.session();
    for (int stage = 0; stage < 3; ++stage) {
        ASSERT_TRUE(battle.waitForTurn()) << phone->whatIsThere();
        EXPECT_EQ(loaded(), before);
        battle.hit();
        battle.score(5'000);  // so that the player goes on
        battle.playStage();
        const int shots = battle.mode()->getStrokes();
        EXPECT_GE(shots, 3);
        using State = BattleGameModeController::ModeState;
        ASSERT_TRUE(phone->runUntil([&] { return battle.mode()->modeState() == State::STAGE_RESULTS; }, 120));
        ASSERT_TRUE(session->getCurrentStageLBEntry());
        EXPECT_EQ(session->getCurrentStageLBEntry()->shotCount, shots) << "in stage " << stage;
    }
    EXPECT_GT(released(), before);
}

TEST_F(ChangedHoles, ALuckyShotLandsInTheRingsOfItsDay) {
    const int before = released();
    changeAllHoles();
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    phone->play("MiniGamesCard");
    for (auto* game : phone->world.findAll<MiniGameListItem>())
        if (game->miniGame == MiniGames::LUCKY_SHOT) game->onPlayBtn();
    phone->tap("playButton", 3);
    Finger finger{phone->world, [this] { phone->frame(); }};
    ASSERT_TRUE(phone->runUntil([&] { return finger.canAim(); }, 30)) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    finger.shoot();
    ASSERT_TRUE(phone->runUntil([&] { return finger.canSwing(); }));
    finger.swing();
    const auto hits = [&] { return phone->onServer().get<User>().luckyShotUserData->targetIndexesAchieved.size(); };
    EXPECT_TRUE(phone->runUntil([&] { return hits() == 1; }, 30)) << phone->whatIsThere();
}
