/*
 * Keeps each player's place on the reward track of the day and the time from which the next film
 * pays again. Both live in the player's record, which is replaced by a changed copy and also sent
 * along with the call. A track has to be there before anything can be paid, and mayBePaid has to
 * agree before takeNext is called.
 */
#include "features/ads/server/FilmRewards.h"

#include "server/GameDataPage.h"

namespace Game {

static const std::string paidPlacement = "progressiveRewards";  // the only one that has rewards

// Changes a copy, because the old record may still be on its way to the player.
static WatchAndEarnUserData& changeState(ServerCall& call) {
    auto& state = call.player.change<User>().watchAndEarnUserData;
    state = state ? std::make_shared<WatchAndEarnUserData>(*state) : std::make_shared<WatchAndEarnUserData>();
    // Shares the new record instead of copying it, so what callers change through the returned
    // reference afterwards is sent too.
    call.sideband().watchAndEarnUserData = state;
    return *state;
}

// At the weekend it is a different one.
void FilmRewards::renewTrack(ServerCall& call) {
    const auto& state = call.player.get<User>().watchAndEarnUserData;
    // This is a copy, not a view into the record: choosing between an optional and nullopt makes a
    // temporary, which the reference keeps alive. It still holds the old track after the record
    // was replaced.
    const auto& old = state && state->progressiveRewards ? state->progressiveRewards->currentRewardTrack : std::nullopt;
    const auto& tracks = gameDataOf(server).progressiveRewardTracks;
    if (tracks.empty() || (old && old->endTime() > server.now() && tracks.contains(old->id))) return;
    const auto today = std::chrono::floor<std::chrono::days>(server.now());
    // Counts Monday as 1 and Sunday as 7, so one comparison finds both Saturday and Sunday. The
    // day is that of UTC.
    const bool isWeekend = std::chrono::weekday(today).iso_encoding() >= std::chrono::Saturday.iso_encoding();
    auto& rewards = changeState(call).progressiveRewards;
    if (!rewards) rewards.emplace();
    rewards->previousRewardTrack = old;
    WatchAndEarnUserData::ProgressiveRewardTrackState track;
    track.id = (isWeekend ? tracks.end() - 1 : tracks.begin())->first;
    track.startTime = Instant(today);
    track.duration.days = 1;
    rewards->currentRewardTrack = track;
}

const std::string* FilmRewards::next(ServerPlayer& player) const {
    const auto& state = player.get<User>().watchAndEarnUserData;
    if (!state || !state->progressiveRewards || !state->progressiveRewards->currentRewardTrack) return nullptr;
    const auto& present = *state->progressiveRewards->currentRewardTrack;
    const auto* track = gameDataOf(server).progressiveRewardTracks.get(present.id);
    // A negative index becomes a huge number here and fails the range check below, as does one
    // past the last reward.
    const auto index = std::size_t(present.nextToClaimIndex);
    return track && index < track->rewardIds.size() ? &track->rewardIds[index] : nullptr;
}

bool FilmRewards::mayBePaid(ServerPlayer& player, const std::string& placement) const {
    if (placement != paidPlacement || !next(player)) return false;
    // The record can be read without another check, because next has found a track in it. A
    // placement without an entry has nothing to wait for.
    const Instant* when = player.get<User>().watchAndEarnUserData->nextAvailableTimes.get(placement);
    return !when || *when <= server.now();
}

std::vector<std::string> FilmRewards::cappedFor(ServerPlayer& player) const {
    std::vector<std::string> capped;
    for (auto& each : gameDataOf(server).wtoePlacements)
        if (!mayBePaid(player, each.placement)) capped.push_back(each.placement);
    return capped;
}

Reward FilmRewards::takeNext(ServerCall& call) {
    // Must be read before the index moves on. It relies on next not being null, which mayBePaid
    // makes sure of.
    const Reward reward(gameDataOf(server).rewards.at(*next(call.player)));
    auto& state = changeState(call);
    ++state.progressiveRewards->currentRewardTrack->nextToClaimIndex;
    for (auto& each : gameDataOf(server).wtoePlacements)
        if (each.placement == paidPlacement)
            state.nextAvailableTimes[paidPlacement] = server.now() + seconds(double(each.cooldownTimeInSeconds));
    return reward;
}

}
