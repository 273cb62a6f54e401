/*
 * Plays one challenge by touch against the recorded strokes of a featured player. The fixture
 * waits for the unlocked challenges, takes one, and keeps the id of its first featured player, by
 * which `ghost` finds them among the remote players. Tests enter through `round`, wait for the
 * turn, and then hit, or let `playHole` take strokes until the hole is over. Coins are read from
 * the server, so they show what was really charged.
 */
#include "RoundByTouches.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/challenge/StrokeFilm.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/GameState.h"
#include "presentation/audio/SoundManager.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

struct ChallengeByTouches : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    // Members are built in this order and destroyed in reverse, so the server outlives the phone
    // and the phone outlives the round.
    Phone phone{server};
    RoundByTouches round{phone};

    std::shared_ptr<Challenge> challenge;
    std::string featured;

    ChallengeByTouches() {
        const auto unlocked = getService<ChallengeServiceApi>().getUnlockedChallenges();
        phone.runUntil([&] { return unlocked.isResolved(); }, 10);
        challenge = unlocked.value()->at("whisper_sprint");
        featured = challenge->challengeTournament.featuredUserResults.begin()->first;
    }
    bool enter() { return round.enterChallenge(challenge->id); }
    std::int64_t coins() { return phone.onServer().get<User>().globalProgress->virtualCoins; }
    const RemoteShotManager::RemotePlayerContainer* ghost() {
        return RemoteShotManager::instance()->getRemotePlayer(featured);
    }
    bool seesThemShoot(double atMost) {
        return phone.runUntil([&] { return ghost() && ghost()->golfer->ball->isBallInMotion(); }, atMost);
    }
    bool isWatching() {
        const auto* state = round.mode() ? GameStateManager::instance()->getCurrentState() : nullptr;
        return dynamic_cast<const TournamentWaitForGameCompleteState*>(state);
    }
    bool isReading() { return round.mode() && phone.canTap("continueButton"); }
    // Until the player has finished the hole, and either watches or reads the card.
    bool playHole() {
        // `isOver` is asked again after the wait, so no stroke is played on a finished hole. If
        // neither a turn nor the end comes within 90, the loop stops and the answer is false.
        const auto isOver = [&] { return isWatching() || isReading(); };
        while (phone.runUntil([&] { return round.isTurn() || isOver(); }, 90) && !isOver()) round.hit();
        return isOver();
    }
};

}

// The featured player's ball flies beside the player's, shot for shot. A player who has finished first watches the
// rest, or skips it.
TEST_F(ChallengeByTouches, TheFeaturedPlayerPlaysTheSameHole) {
    const auto before = coins();
    ASSERT_TRUE(enter()) << phone.whatIsThere();
    EXPECT_EQ(coins(), before - 500);
    ASSERT_TRUE(round.waitForTurn());
    ASSERT_TRUE(seesThemShoot(10));
    EXPECT_TRUE(round.isTurn());
    // Equal cups, and first positions less than 30 apart, show that both balls are on the same
    // hole.
    const Vec3 cup = round.mode()->getGolfer()->ball->holePosition;
    EXPECT_EQ(ghost()->golfer->ball->holePosition, cup);
    EXPECT_LT(glm::distance(ghost()->shotData.shotReplayData->getFirstSnapshot()->position,
                            round.mode()->getGolfer()->ball->position()),
              30);

    int watched = 0, skipped = 0;
    for (int hole = 0; hole < 3; ++hole) {
        ASSERT_TRUE(round.waitForTurn()) << phone.whatIsThere();
        ASSERT_EQ(round.mode()->getCurrentHoleIndex(), hole);
        ASSERT_TRUE(playHole()) << phone.whatIsThere();
        if (isWatching()) {
            if (skipped == watched) {  // the first time the player has seen enough
                phone.tap("mainButton");
                ++skipped;
            }
            ++watched;
            EXPECT_TRUE(phone.runUntil([&] { return isReading(); }, 120)) << phone.whatIsThere();
        }
        EXPECT_TRUE(round.mode()->hasVipCompleteHole());
    }
    EXPECT_GT(watched, 1);
    // After three holes no turn comes, and the challenge counts as completed once; the coins below
    // show that the fee of 500 was taken a single time.
    EXPECT_FALSE(round.waitForTurn());
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge->id);
    EXPECT_EQ(entry->timesCompleted, 1);
    EXPECT_EQ(entry->latestScorecard->holeScores.size(), 3u);
    EXPECT_EQ(coins(), before - 500);
}

// As in tournaments, others who play the same hole are seen; and the star still finds room.
TEST_F(ChallengeByTouches, OthersOnTheSameHoleAreSeen) {
    ASSERT_TRUE(enter() && round.waitForTurn()) << phone.whatIsThere();
    Phone other({.with = &phone});
    std::string id;
    {
        // Makes the other phone's world the current one until the block ends; `id` lives outside,
        // because the first phone needs it afterwards.
        World::Scope inHand(other.world);
        RoundByTouches others(other);
        ASSERT_TRUE(others.enterChallenge(challenge->id) && others.waitForTurn()) << other.whatIsThere();
        id = other.user()->id;
        others.hit();
    }
    // The first phone's world has to be current before the manager is fetched, as it is that phone
    // that should see the stroke.
    World::Scope inHand(phone.world);
    const auto* ghosts = RemoteShotManager::instance();
    EXPECT_TRUE(phone.runUntil([&] { return ghosts->getRemotePlayer(id); }, 15));
    EXPECT_TRUE(phone.runUntil([&] { return ghost(); }, 15));
    EXPECT_TRUE(round.isTurn());
}

// On the page of the challenge, before anything is paid.
TEST_F(ChallengeByTouches, TheStarsBestHoleIsSeenBefore) {
    const auto before = coins();
    FlowManager::instance()->loadHyperlink("tournaments/challenge/whisper_sprint").ifPossible();
    phone.rest(3);
    const auto isMusicHeard = [] { return SoundManager::instance()->getMusicSource()->volume() > 0; };
    // Kept to tell music that goes on from music that starts again: the count must be the same at
    // the end.
    const int begun = SoundManager::instance()->getMusicSource()->plays();
    const auto films = phone.world.findAll<StrokeFilm>();
    ASSERT_EQ(films.size(), 1u) << phone.whatIsThere();
    int strokes = 0;
    films[0]->onStroke.subscribe(films[0], [&](int) { ++strokes; });
    // With a delay of one second, the second tap at 0.2 comes before the first one's answer. One
    // stroke counted below means that the two taps began one film.
    phone.link->weather().delay = 1s;
    phone.tap("filmButton", 0.2);
    phone.tap("filmButton", 3);  // the strokes are still on their way
    phone.link->weather() = {};
    ASSERT_TRUE(films[0]->isShowing()) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("Hole 3: stroke 1 of 2")) << phone.whatIsThere();
    EXPECT_EQ(strokes, 1) << "it began again";
    EXPECT_FALSE(isMusicHeard());
    phone.tap("closeButton", 2);
    EXPECT_TRUE(isMusicHeard());
    EXPECT_EQ(SoundManager::instance()->getMusicSource()->plays(), begun) << "it begins anew";
    EXPECT_TRUE(phone.canTap("filmButton")) << phone.whatIsThere();
    EXPECT_EQ(coins(), before);
}

// A restart the server refuses leaves the round as it was: after the alert, the next stroke is
// counted and another turn comes.
TEST_F(ChallengeByTouches, WhoMayNotBeginAnewPlaysOn) {
    ASSERT_TRUE(enter()) << phone.whatIsThere();
    ASSERT_TRUE(round.waitForTurn());
    round.hit();
    ASSERT_TRUE(round.waitForTurn());
    phone.asServer([&](ServerCall& call) {  // unknown to the player
        User& user = call.player.change<User>();
        // Retries, coins and tickets are all taken away, so no way to pay for a restart is left,
        // while the phone still offers `freeButton`.
        user.challenge->entries[challenge->id].retriesRemaining = 0;
        user.globalProgress->virtualCoins = 0;
        user.globalProgress->sponsorshipTicketsChallenge = 0;
    });
    phone.press(Key::Back);
    phone.tap("restartButton");
    phone.tap("freeButton");
    EXPECT_TRUE(phone.shows("tournaments", "alert-expired")) << phone.whatIsThere();
    ASSERT_TRUE(round.waitForTurn()) << phone.whatIsThere();
    const auto before = round.tally;
    round.hit();
    EXPECT_TRUE(phone.runUntil([&] { return round.tally != before; }, 10));
    EXPECT_TRUE(round.waitForTurn()) << phone.whatIsThere();
}
