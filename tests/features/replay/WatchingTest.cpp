#include <cstdlib>

#include "../tournaments/round/RoundByTouches.h"
#include "GolfToWatch.h"
#include "features/replay/play/ReplayTournamentGameModeController.h"
#include "features/tournaments/TournamentWindows.h"

using namespace Game;

namespace {

ReplayTournamentGameModeController* watchingMode(Phone& phone) {
    World::Scope inHand(phone.world);
    return dynamic_cast<ReplayTournamentGameModeController*>(GameModeManager::getCurrentGameMode());
}

void openTournament(Phone& phone, const TournamentInfoPointer& info) {
    World::Scope inHand(phone.world);
    FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::TournamentInfoScreen, TournamentInfoLoadData{info}).orTold();
    ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
}

int envNumber(const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; }

}

// WATCHED_HOLES=9 lets him see a whole round.
TEST(Watching, OnePlayerSeesTheRoundOfTheOther) {
    const int holes = envNumber("WATCHED_HOLES", 1);
    Phone ada, bob({.with = &ada});
    World::Scope inHand(ada.world);
    RoundByTouches round(ada);
    const auto info = round.running();
    ASSERT_TRUE(info);
    ASSERT_TRUE(round.enter());
    ASSERT_TRUE(round.waitForTurn()) << ada.whatIsThere();

    openTournament(bob, info);
    ASSERT_TRUE(bob.runUntil([&] { return bob.canTap("spectateButton"); }, 40)) << bob.whatIsThere();
    EXPECT_TRUE(bob.textOf("spectateButton").find(ada.user()->username) != std::string::npos) << bob.textOf("spectateButton");
    bob.tap("spectateButton");
    ASSERT_TRUE(bob.runUntil([&] { return watchingMode(bob) && watchingMode(bob)->getGolfer(); }, 30));

    // What he sees is never older than that, except while a hole comes.
    struct Seen {
        double playedAt = 0;  // by her
        Vec3 rest;
    };
    std::map<ShotOfRound, double, decltype([](auto& a, auto& b) {
                 return std::tuple(a.holeIndex, a.holeAttempt, a.shotIndex) < std::tuple(b.holeIndex, b.holeAttempt, b.shotIndex);
             })>
        played, seen;
    auto look = [&](Phone& phone, auto& times, GolfGameModeBaseDriver* mode, int hole) {
        if (!mode || !mode->getGolfer() || !mode->getGolfer()->ball->isBallInMotion()) return;
        const auto* onHole = dynamic_cast<HoleGameMode*>(mode);
        times.try_emplace(ShotOfRound{hole, 0, onHole->getShotNumber()}, phone.world.time.real);
    };
    round.inEachFrame = [&] {
        if (auto* mode = round.mode()) look(ada, played, mode, mode->getCurrentHoleIndex());
        if (auto* mode = watchingMode(bob)) look(bob, seen, mode, mode->getCurrentHoleIndex());
    };
    auto runBoth = [&](auto isTrue, double atMost) {
        return ada.runUntil([&] { return round.inEachFrame(), isTrue(); }, atMost);
    };
    for (int strokes = 0; round.mode() && round.mode()->getCurrentHoleIndex() < holes && strokes < 100; ++strokes) {
        if (!round.waitForTurn()) break;
        round.hit();
        runBoth([&] { return round.isTurn() || !round.mode() || ada.canTap("continueButton"); }, 60);
    }
    ASSERT_TRUE(runBoth([&] { return !watchingMode(bob) || watchingMode(bob)->isReadingCard() || watchingMode(bob)->getCurrentHoleIndex() >= holes; }, 30));
    int shown = 0;
    double oldest = 0;  // seconds
    for (auto& [shot, at] : played)
        if (shot.holeIndex < holes && seen.contains(shot)) {
            ++shown;
            oldest = std::max(oldest, seen[shot] - at);
        }
    EXPECT_LT(oldest, 10);
    const auto expected = std::ranges::count_if(played, [&](auto& each) { return each.first.holeIndex < holes; });
    EXPECT_GE(shown, expected - 1 - int(expected) / 20) << "of " << expected;
    std::printf("%d of %d shots seen, each at most %.1f s later\n", shown, int(expected), oldest);
    bob.press(Key::Back);
    EXPECT_TRUE(watchingMode(bob)) << "a round is left by its button";
    bob.tap("leaveButton");
    bob.tapText("common", "yes");
    EXPECT_TRUE(bob.shows(BlueprintPaths::MainMenuScreen)) << bob.whatIsThere();
}

// Who is alone on his server finds one of those who are always there. WATCHED_TIMES=100 comes in a hundred times.
TEST(Watching, AResidentIsSeenFromAnyMoment) {
    GolfToWatch golf;
    Phone phone(golf.server);
    RoundByTouches round(phone);
    const int times = envNumber("WATCHED_TIMES", 2);
    for (int i = 0; i < times; ++i) {
        const auto info = round.running();
        ASSERT_TRUE(info);
        openTournament(phone, info);
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("spectateButton"); }, 40)) << phone.whatIsThere();
        phone.tap("spectateButton");
        ASSERT_TRUE(phone.runUntil([&] { return watchingMode(phone) && watchingMode(phone)->getGolfer(); }, 30)) << i;
        const auto* mode = watchingMode(phone);
        using enum RecordedShotMode::ReplayModeState;
        EXPECT_TRUE(phone.runUntil([&] { return mode->modeState() == PLAYING_SHOT || mode->isReadingCard(); }, 90))
            << i << " " << phone.whatIsThere();
        if (i == 0) {
            const Vec3 from = mode->getGolfer()->ball->position();
            phone.rest(2);
            EXPECT_TRUE(mode->isReadingCard() || glm::distance(from, mode->getGolfer()->ball->position()) > 0.1f);
        }
        phone.tap("leaveButton");
        phone.tapText("common", "yes");
        ASSERT_TRUE(phone.shows(BlueprintPaths::MainMenuScreen)) << phone.whatIsThere();
        phone.rest(i * 37 % 60);
    }
}
