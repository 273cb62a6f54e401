#pragma once
#include "engine/interface/Look.h"
#include "features/social/PlayerAtAGlance.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/challenge/TournamentVipSort.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// What the player has done in challenges: in all of them, and category by category.
class TournamentVipHistoryModalController final : public UIScreen {
public:
    struct CategoryProgress {  // of the challenges that are still open
        int challengesCompleted = 0, missionsCompleted = 0, totalChallenges = 0, totalMissions = 0;
        void accumulate(const CategoryProgress& other);
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TournamentVipHistoryModalController>& f);

private:
    using Ids = std::vector<std::string>;
    Ids shownIds() const;  // of the chosen category, or of all one after the other
    CategoryProgress progressOf(const Ids& challenges) const;
    void showPlayer();
    void updateChallengesList();

    std::shared_ptr<const ChallengeServiceApi::Challenges> unlockedChallenges;
    std::vector<std::pair<std::string, Ids>> categoriesWithChallenges;
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
    std::string clubName;  // empty without a club

    Ref<UserProfilePlayerInfoWidget> userProfileWidget;
    Ref<Label> missionsCompleteLabel, challengesCompleteLabel, missionsPercent, challengesPercent, noChallengesText;
    Ref<BarLook> missionsProgress, challengesProgress;              // of the chosen category
    Ref<BarLook> headerMissionsProgress, headerChallengesProgress;  // of all
    Ref<Label> headerMissionsPercent, headerChallengesPercent;
    Ref<Node> categoryShares;
    Ref<TextDropdown> categories;
    Ref<TournamentVipSort> tournamentVipSort;
    Ref<QorGeneralScrollAdapter> scrollAdapter;
    BlueprintRef challengeItemBlueprint;
};

}
