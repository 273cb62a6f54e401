#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// How far a player has come with the rewards for watching films.
struct WatchAndEarnUserData {
    // Rewards that are claimed one after the other. They begin anew when the time is over.
    struct ProgressiveRewardTrackState {
        Instant startTime{};
        int nextToClaimIndex = 0;
        std::string id;  // in GlobalGameData::progressiveRewardTracks
        Period duration{};
        Instant endTime() const { return startTime + duration.duration(); }
        static void describe(auto& f) {
            using T = ProgressiveRewardTrackState;
            f("startTime", &T::startTime), f("nextToClaimIndex", &T::nextToClaimIndex);
            f("id", &T::id), f("duration", &T::duration);
        }
    };
    struct ProgressiveRewardData {
        std::optional<ProgressiveRewardTrackState> previousRewardTrack, currentRewardTrack;
        static void describe(auto& f) {
            f("previousRewardTrack", &ProgressiveRewardData::previousRewardTrack);
            f("currentRewardTrack", &ProgressiveRewardData::currentRewardTrack);
        }
    };
    Map<std::string, Instant> nextAvailableTimes;  // by placement
    std::optional<ProgressiveRewardData> progressiveRewards;

    const ProgressiveRewardTrackState* currentTrack() const {  // or none
        const auto& rewards = progressiveRewards;
        return rewards && rewards->currentRewardTrack ? &*rewards->currentRewardTrack : nullptr;
    }
    static void describe(auto& f) {
        f("nextAvailableTimes", &WatchAndEarnUserData::nextAvailableTimes);
        f("progressiveRewards", &WatchAndEarnUserData::progressiveRewards);
    }
};

}
