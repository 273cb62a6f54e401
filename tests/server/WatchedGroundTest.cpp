/*
 * Checks that a watcher sees the ground on which a game began, even when newer holes are released
 * while it runs. Each test notes the release at the start, lets the two play and watch, releases
 * changed holes in between, and compares the watcher's loaded release and flag with the player's.
 */
#include "../features/replay/WatchedStar.h"
#include "../features/replay/WatchedStrokes.h"
#include "KeptGround.h"
#include "core/text/Translation.h"

// Ada plays and Bob watches, while the host moves the flags. Both are on the ground on which it began.
using namespace Game;

// The scope makes the phone's world the current one, so the manager asked is that phone's and not
// the other's.
static int loadedBy(Phone& phone) {
    World::Scope inHand(phone.world);
    return AssetManager::instance()->getManifestId();
}

// Bob goes home after a while, gets the new release there, and comes once more.
TEST_F(KeptGround, ARoundIsWatchedOnTheHolesOnWhichItIsPlayed) {
    const int before = released();
    Phone bob({.with = &*phone});
    World::Scope inHand(phone->world);
    WatchedStrokes both(*phone, bob, *round);
    const auto info = round->running();
    both.begin();
    // One stroke, seen by both. The flag is compared too, as the right release alone does not
    // prove the right hole.
    const auto playWatched = [&] {
        ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
        both.play();
        ASSERT_TRUE(watchingMode(bob)) << bob.whatIsThere();
        EXPECT_EQ(loadedBy(bob), before);
        EXPECT_EQ(watchingMode(bob)->getCurrentHoleIndex(), round->mode()->getCurrentHoleIndex());
        EXPECT_EQ(watchingMode(bob)->getGolfer()->ball->holePosition, cupInPlay());
    };
    playWatched();
    make("heron", 1, 5), make("whisper", 3, 4);
    // Long enough for the changed holes to be released, which the next line makes sure of.
    phone->rest(190);
    ASSERT_GT(released(), before);
    playWatched();

    bob.tap("leaveButton"), bob.tapText("common", "yes");
    // Bob now has the new release, so coming back makes him load the older one again.
    EXPECT_TRUE(bob.runUntil([&] { return loadedBy(bob) == released(); }, 20));
    watch(bob, *phone, info);
    // Eight strokes at most, in case the first hole is never finished.
    for (int strokes = 0; strokes < 8 && round->mode()->getCurrentHoleIndex() == 0 && !HasFailure(); ++strokes)
        playWatched();
    EXPECT_EQ(round->mode()->getCurrentHoleIndex(), 1) << "the next hole has its old ground, too";
}

TEST_F(ChangedHoles, ABattleIsWatchedOnTheHolesOnWhichItIsPlayed) {
    const int before = released();
    round.reset();
    WatchedStar star(*phone);
    star.begin();
    // A failed assertion inside begin() leaves only that function, so the test has to stop by
    // itself.
    if (HasFatalFailure()) return;
    star.watch(), star.look();
    changeAllHoles();
    for (int stage = 0; stage < 3; ++stage) {
        SCOPED_TRACE(stage);
        ASSERT_TRUE(star.battle.waitForTurn(90)) << phone->whatIsThere();
        star.onServer().balls.push_back({.points = 1500, .feet = 0, .isHoled = true, .restsAt = server->now()});
        star.battle.hit();
        phone->rest(8);
        ASSERT_TRUE(star.watching()) << star.bob().whatIsThere();
        EXPECT_EQ(star.watching()->getCurrentStage(), stage);
        EXPECT_EQ(loadedBy(star.bob()), before);
        EXPECT_EQ(star.watching()->getGolfer()->ball->holePosition,
                  star.battle.mode()->getGolfer()->ball->holePosition);
        star.battle.playStage();
    }
    EXPECT_GT(released(), before);
    EXPECT_GT(star.seen.flights.size(), 6u);
}
