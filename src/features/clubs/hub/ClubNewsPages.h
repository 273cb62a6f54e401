#pragma once
#include "engine/interface/Label.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "models/RewardGrants.h"

namespace Game {

class GuildRecapWidget;
class GuildSeasonCompleteWidget;
class GuildSeasonStageCompleteWidget;

// What the player has missed in the club: the end of a season with its rewards, what the other members have earned, and
// the end of a stage. Each page fills the screen, and a button leads on.
class ClubNewsPages final : public Component {
public:
    Promise<> processGlobalRewardsToClaim();  // resolves when it is known whether there is something
    bool isCheckingRewards() const { return check && check->isPending(); }
    void setClubsSeen();
    // Shows the result of a stage, once for each stage of a season on all devices of the player together. True when the
    // page shows, or is about to.
    bool gotoSeasonStageResultsIfNecessary(const GuildInfo& club, const ClubSeasonShown& shown);
    void onContinueBtn();
    static void describe(Fields<ClubNewsPages>& f);

private:
    ClubsHubScreenController& hub() const;
    void enter(ClubsHubScreenController::ScreenState page, const std::string& title, const std::string& buttonKey);
    Promise<> checkForValidRewards();
    void showARewardGrant();
    Promise<> showClaimedItems();
    void gotoRecapScreen(const GuildSnapshot& snapshot);

    struct SeasonReward {
        std::shared_ptr<GuildSeasonRewardGrant> grant;
        std::shared_ptr<const GuildSeasonConfig> config;
    };
    std::vector<SeasonReward> rewardGrants;
    std::set<std::int64_t> alreadyClaimedRewardGrantIDs;
    std::optional<Promise<>> check;  // the last one
    Ref<Label> continueText;
    Ref<GuildRecapWidget> recapWidget;
    Ref<GuildSeasonCompleteWidget> seasonCompleteWidget;
    Ref<GuildSeasonStageCompleteWidget> seasonStageCompleteWidget;
};

}
