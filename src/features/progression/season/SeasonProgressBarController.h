#pragma once
#include "features/progression/RewardSeasonUserData.h"
#include "ui/widgets/ProgressBarController.h"

namespace Game {

// The player's rank and his way to the next one. What he wins moves it there rank by rank; another season than the one
// that it showed last begins at once.
class SeasonProgressBarController final : public Component {
public:
    // None, or one without a season that runs, shows that there is none.
    void updateSeasonProgress(const RewardSeasonUserData* data);
    // How far he came in one that is over, and how much of it still waits for him.
    void showEnded(const RewardSeasonUserData::Entry& entry);
    // Tells analytics what has been earned since the last call.
    void onSeasonPointsUpdated(const RewardSeasonUserData* data);
    static void describe(Fields<SeasonProgressBarController>& f);

private:
    using Entry = RewardSeasonUserData::Entry;
    struct Place {  // on the track
        std::string seasonId;
        int stage = 0;  // of the first rank that is locked; how many there are when none is
        int points = 0;
        friend bool operator==(const Place&, const Place&) = default;
    };
    struct ProgressFillData {
        int stage = 0, stages = 0;
        float starting = 0, ending = 0, max = 1;
        bool isComplete = false;  // nothing is left to reach
    };
    static Place placeOf(const RewardSeasonUserData& data);
    static int requiredFor(const Entry& entry, int stage);
    void begin();
    void updateProgressAmount();
    void showStage(const ProgressFillData& step);

    std::deque<ProgressFillData> progressFillDataQueue;  // the oldest first; the front one is on its way
    std::optional<Place> shown, told;
    std::optional<int> currentStageValue;
    Tween levelUp;

    Ref<ProgressBarController> progressBar;
    Ref<Label> currentStageLabel;
};

}
