#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "models/User.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The pause menu of a round. What the player has chosen begins when it has closed.
class PauseModalController final : public UIScreen {
public:
    using Option = PauseLoadData::Option;

    void onResume() { choose(Option::RESUME); }
    void onSaveAndExit() { choose(isTournamentGone ? Option::EXIT_NO_SAVE : Option::SAVE_EXIT); }
    void onViewStandings() { choose(Option::VIEW_STANDINGS); }
    void onViewScorecard() { choose(Option::VIEW_SCORECARD); }
    void onRestartRound() { choose(Option::RESTART_ROUND); }
    void onForfeitRound() { choose(Option::FORFEIT_ROUND); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didHide() override;
    static void describe(Fields<PauseModalController>& f);

private:
    struct Setting {  // a preference that can be changed here
        Ref<Toggle> toggle;
        static void describe(auto& f) { f("toggle", &Setting::toggle); }
    };
    void choose(Option option);
    void handleTournamentScheduleUpdatedEvent(const TournamentScheduleUpdatedEvent& event);
    void onlyAllowExitNoSave();
    void lockAllButTheWayOut();
    struct Report {  // as analytics call a setting, and the beginning of what was done to it
        const char *setting, *action;
    };
    static void connect(Toggle& toggle, bool GlobalSettings::*value, std::optional<Report> report = {});
    void openStandings() const;

    PauseLoadData loadData;
    Option optionSelected = Option::RESUME;
    bool isTournamentGone = false;  // or the player's entry is: then they can only leave
    TournamentServiceApi* tournamentService = nullptr;

    Ref<Label> saveExitLabel;
    Ref<Button> viewStandingsButton, viewScorecardButton, restartButton, forfeitButton;
    std::vector<Setting> settings;  // shot arcs, pins that go after a hole, scores against par
};

}
