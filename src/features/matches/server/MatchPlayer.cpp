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
// Moves all instants but `landedAt`. The player's earlier shots, which may still be on their way, name their time by
// the same clock as that one.
void MatchPlayer::moveAlong(Duration lost) {
    awaited.moveAlong(lost);
    askedAt += lost, stillAt += lost, thereSince += lost;
    if (awaySince) *awaySince += lost;
}

// A player who comes and goes holds up the others just as one who stays away. So `heldUp` adds up the time in which no
// shot could come from the player, and at least some seconds for each return. It does not shorten the first absence.
void MatchPlayer::leave(Instant now, bool isWaitedFor) {
    const Instant silentSince = std::max(thereSince, stillAt);
    const bool isSilentAgain = isWaitedFor && heldUp > Duration() && !isReady();
    if (isSilentAgain && now > silentSince) heldUp += now - silentSince;
    awaySince = now;
}
void MatchPlayer::comeBack(Instant now, bool isWaitedFor) {
    constexpr Duration atLeast = 5s;
    const bool wasThere = thereSince != Instant();  // else the player has only just come
    if (isWaitedFor && wasThere) heldUp += std::max<Duration>(now - *awaySince, atLeast);
    awaySince.reset(), thereSince = now;
}
Instant MatchPlayer::isGoneAt() const { return *awaySince + std::max<Duration>(longestAbsence - heldUp, {}); }

void MatchPlayer::beginHole(int holeIndex, int attempt) {
    awaited = {.holeIndex = holeIndex, .attempt = attempt};
    heldUp = {};
    isHoled = isOutOfPlay = isPractice = false;
    feet.reset(), lastShot.reset(), shots.clear();
    tiebreaker = 0, gir = {};
}

}
