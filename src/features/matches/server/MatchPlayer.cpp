#include "features/matches/server/MatchPlayer.h"

namespace Game {

AwaitedShot::Verdict AwaitedShot::judge(const UserShotTakenAction& shot) const {
    if (!isMeant(shot) || !inputEnd) return Verdict::Unexpected;
    return shot.createdTime && *shot.createdTime <= *inputEnd + computing ? Verdict::InTime : Verdict::TooLate;
}

void AwaitedShot::moveAlong(Duration lost) {
    if (inputStart) *inputStart += lost;
    if (inputEnd) *inputEnd += lost;
}
// `landedAt` stays. The player's earlier shots, which may still be on their way, name their time by the same clock as
// that one.
void MatchPlayer::moveAlong(Duration lost, Instant now) {
    awaited.moveAlong(lost);
    askedAt += lost, stillAt += lost, thereSince += lost;
    if (awaySince) *awaySince += lost;
    serverGoesOnAt = now;
}

// A player who comes and goes holds up the others just as one who stays away. So `heldUp` adds up the time in which no
// shot could come from the player, and at least some seconds for each return. It does not shorten the first absence.
void MatchPlayer::leave(Instant now, bool isWaitedFor) {
    const Instant silentSince = std::max(thereSince, stillAt);
    const bool isSilentAgain = isWaitedFor && heldUp > Duration() && !isReady();
    awaySince = now;
    if (isSilentAgain && now > silentSince && !isAwayWithServer()) heldUp += now - silentSince;
}
bool MatchPlayer::isAwayWithServer() const {
    constexpr Duration noticedWithin = 5s;
    return awaySince && *awaySince >= serverGoesOnAt && *awaySince < serverGoesOnAt + noticedWithin;
}
void MatchPlayer::comeBack(Instant now, bool isWaitedFor) {
    constexpr Duration atLeast = 5s;
    const bool wasThere = thereSince != Instant();  // else the player has only just come
    if (isWaitedFor && wasThere && !isAwayWithServer()) heldUp += std::max<Duration>(now - *awaySince, atLeast);
    awaySince.reset(), thereSince = now;
}
Instant MatchPlayer::isGoneAt() const {
    const Duration before = isAwayWithServer() ? Duration() : heldUp;
    return *awaySince + std::max<Duration>(longestAbsence - before, {});
}

void MatchPlayer::beginHole(int holeIndex, int attempt) {
    awaited = {.holeIndex = holeIndex, .attempt = attempt};
    heldUp = {};
    isHoled = isOutOfPlay = isPractice = false;
    feet.reset(), lastShot.reset(), shots.clear();
    tiebreaker = 0, gir = {};
}

}
