#pragma once
#include "features/progression/RewardSeasonUserData.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// The player's rank and the progress towards the next one. When the player wins points, the bar moves on rank by rank.
// For another season than the last one it begins anew, without moving.
class SeasonProgressBarController final : public Component {
public:
    // Without data, or without a present season, it shows that there is none.
    void updateSeasonProgress(const RewardSeasonUserData* data);
    // For a season that is over: how far the player came, and how many rewards can still be claimed.
    void showEnded(const RewardSeasonUserData::Entry& entry);
    // Tells analytics how many points were earned since the last call.
    void onSeasonPointsUpdated(const RewardSeasonUserData* data);
    static void describe(Fields<SeasonProgressBarController>& f);

private:
    using Entry = RewardSeasonUserData::Entry;
    struct Place {  // a place on the track
        std::string seasonId;
        int stage = 0;  // the first locked rank; if none is locked, the number of ranks
        int points = 0;
        friend bool operator==(const Place&, const Place&) = default;
    };
    struct ProgressFillData {
        int stage = 0, stages = 0;
        float starting = 0, ending = 0, max = 1;
        bool isComplete = false;  // there is nothing left to reach
    };
    static Place placeOf(const RewardSeasonUserData& data);
    static int requiredFor(const Entry& entry, int stage);
    void begin();
    void updateProgressAmount();
    void showStage(const ProgressFillData& step);

    std::deque<ProgressFillData> progressFillDataQueue;  // the oldest first; the bar is moving through the front one
    std::optional<Place> shown, told;
    std::optional<int> currentStageValue;
    Tween levelUp;

    Ref<ProgressBarController> progressBar;
    Ref<Label> currentStageLabel;
};

}
