#pragma once
#include "engine/interface/Button.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/search/TourSign.h"
#include "features/h2h/search/VersusPlayer.h"
#include "features/h2h/search/VersusScreen.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Looks for an opponent, shows who it is and what both play for, and leads into the match.
class LoadingVsMatchController final : public UIScreen {
public:
    void onBack();  // while nobody has been found
    Promise<> onBackButton() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    static void describe(Fields<LoadingVsMatchController>& f);

private:
    void follow(const std::string& matchId);
    void handleFailure(const Failure& failure);
    void handleSession(const H2HMatchSession& session);
    void showOpponent(const H2HMatchSession& session);
    void showPrize(int stake);
    void hurry();  // skips the rest of what is shown of the opponent
    void checkMatchStartReady();
    void transitionOut();

    VersusData search;
    H2HServiceApi* h2hService = nullptr;
    Ref<VersusPlayer> userColumn, opponentColumn;
    Ref<Label> tourLabel, matchStatusField, courseLabel, prizeField;
    Ref<TourSign> tourSign;
    Ref<Node> prizePart;
    Ref<Button> backButton;
    CountingSound ticking;  // during the search
    bool isPaired = false, matchStarted = false, animationsComplete = false, hasLeft = false;
};

}
