/*
 * Sorts the packets of a stream into one round, which is kept twice over: by hole, attempt and
 * stroke to find a shot, and in order of arrival to play them. A start packet throws away all that
 * was there; until the first one, everything else is dropped. Shot records are shared and filled
 * in place, so a shot already handed out goes on growing as its packets come.
 */
#include "features/replay/play/WatchedRound.h"

#include "features/replay/GameModeEvents.h"

namespace Game {

void FollowingClock::heard(float newest, double now) {
    constexpr float unsteady = 0.5f;  // seconds
    const float due = newest - behind;
    // If 30 is heard at 100, due is 27.5 and began is 72.5, so 30 is read at 102.5. If 31 is heard
    // at 101.2, the clock reads 28.7 against 28.5 and is left alone; at 102 it would read 29.5, a
    // full second off, and began would move to 73.5.
    if (!began || std::abs(read(now) - due) > unsteady) began = now - due;
}

bool WatchedRound::Shot::canBeShown() const {
    return record->shotSetupData && record->inventory && !record->inventory->bags.empty() &&
           holds<ShotStartedEvent>(record->userActions);
}

// --- what comes in

void WatchedRound::take(const std::shared_ptr<SpectatorStreamPacket>& packet, double now) {
    // The reset also clears early and actionAt, so nothing of the former round reaches the new
    // one. The new data pointer is how SpectatingMode notices the change.
    if (const auto* begin = dynamic_cast<const InitializeSpectatorGamePacket*>(packet.get())) {
        *this = {};
        match = begin->matchId;
        round = std::make_shared<ReplayGameData>();
        static_cast<RoundStart&>(*round) = *begin;
        round->userId = begin->userId, round->serviceVersion = begin->serviceVersion;
        round->createdTime = begin->createdTime;
    } else if (!round) {
        return;
    } else if (const auto* told = dynamic_cast<const SpectatorGameActionPacket*>(packet.get())) {
        for (auto& action : told->gameActions)
            if (action) round->gameActions.push_back(action);
        actionAt = now;
    } else if (const auto* begun = dynamic_cast<const InitializeSpectatorShotPacket*>(packet.get())) {
        this->begin(*begun, now);
    } else if (const auto its = std::dynamic_pointer_cast<SpectatorShotPacket>(packet)) {
        // Packets about a shot may arrive before the one that begins it; they wait in early.
        if (const auto shot = find(*its))
            apply(*its, *shot);
        else
            early.push_back(its);
    }
}

static auto orderOf(const ShotOfRound& shot) { return std::tuple(shot.holeIndex, shot.holeAttempt, shot.shotIndex); }

// A shot goes to its own place, whatever is missing before it. Packets that still wait for an earlier shot are dropped.
void WatchedRound::begin(const InitializeSpectatorShotPacket& packet, double now) {
    constexpr int most = 100;  // holes, attempts and strokes: nobody plays as many
    const ShotOfRound place = packet.place();
    // The numbers come from the stream and decide the size of the list below, so they are limited
    // before use.
    for (const int number : {place.holeIndex, place.holeAttempt, place.shotIndex})
        if (number < 0 || number >= most) return;
    const auto shot = std::make_shared<ReplayShotData>(packet);
    auto& attempt = round->replayShotsDataPerHole[place.holeIndex][place.holeAttempt];
    // Gaps are filled with null. If stroke 2 comes first, the size is 3 and places 0 and 1 are
    // empty; find returns null for them, and their packets go to early.
    if (attempt.size() <= std::size_t(place.shotIndex)) attempt.resize(std::size_t(place.shotIndex) + 1);
    attempt[std::size_t(place.shotIndex)] = shot;
    round->replayShotsData.push_back(shot);
    inOrder.push_back({shot, now});
    // When hole 3, attempt 0, stroke 1 begins, waiting packets for it are applied in the order
    // they came, those for stroke 2 wait on, and those for stroke 0 are dropped.
    for (auto& waiting : std::exchange(early, {})) {
        if (*waiting == place)
            apply(*waiting, *shot);
        else if (orderOf(*waiting) > orderOf(place))
            early.push_back(waiting);
    }
}

std::shared_ptr<ReplayShotData> WatchedRound::find(const ShotOfRound& shot) const {
    const auto* hole = round->replayShotsDataPerHole.get(shot.holeIndex);
    const auto* attempt = hole ? hole->get(shot.holeAttempt) : nullptr;
    const bool isThere = attempt && shot.shotIndex >= 0 && std::size_t(shot.shotIndex) < attempt->size();
    return isThere ? (*attempt)[std::size_t(shot.shotIndex)] : nullptr;
}

void WatchedRound::apply(const SpectatorShotPacket& packet, ReplayShotData& shot) {
    if (const auto* before = dynamic_cast<const SpectatorPreShotSetupPacket*>(&packet)) {
        shot.shotSetupData = before->shotSetupData;
    } else if (const auto* flight = dynamic_cast<const SpectatorShotSimPacket*>(&packet)) {
        shot.shotReplayData = flight->shotReplayData;
        // Setup and inventory are replaced only if the packet brings them, so what was known
        // before is not lost.
        if (flight->shotSetupData) shot.shotSetupData = flight->shotSetupData;  // what the ball was hit with
        if (flight->inventory) shot.inventory = flight->inventory;
        shot.maxTrophyCount = flight->maxTrophyCount, shot.maxDivisionReached = flight->maxDivisionReached;
    } else if (const auto* done = dynamic_cast<const SpectatorUserActionPacket*>(&packet)) {
        for (auto& action : done->userActions)
            if (action) shot.userActions.push_back(action);
    }
}

}
