#pragma once
#include "features/social/ProfilePicController.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/standings/Scorecard.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One player's card in a tournament: the holes of a stage, or the score of each stage. As the page after a hole, it
// also shows the result of the hole. In windows it also says whose card it is.
class ScorecardViewController : public UIScreen {
public:
    Promise<> onBackButton() override { return Promise<>::resolved(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ScorecardViewController>& f);

private:
    void updateScorecardUserInfo();
    void showFlight();
    void showDivision();
    void showStage(bool parRelative);
    void showAllStages(bool parRelative);
    void showTitle();
    void showResult(const MatchScorecard::HoleScore& score, const TournamentConfigItem::HoleInfo& hole);

    Ref<ProfilePicController> userProfilePic;
    Ref<Label> userNameField, flightField, divisionField, scorecardTitle, scorecardDate;
    Ref<WebImage> divisionImage;
    Ref<Label> result, strokes;  // of the hole
    Ref<Scorecard> frontScorecard, backScorecard;
    Ref<Node> closeButton;
    ScorecardLoadData loadData;
    bool isAfterHole = false;  // marks the hole, and shows only the nine holes that it is one of
    SocialUserInfo scorecardSocialUserInfo;
    int leagueDivision = 0;  // the player's; 0 is none
};

}
