#pragma once
#include "features/news/EventBanners.h"
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/hub/TournamentHubChallenges.h"
#include "features/tournaments/hub/TournamentHubRow.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// All tournaments that the player may see, those first that end soonest, and under a tab of their own the challenges.
// The list is worked out once a second and shown anew when it has changed, so it is right whatever the clock has
// passed.
class TournamentHubScreenController final : public MenuScreen {
public:
    void open(const TournamentHubLoadData& place);
    void goToTournament(TournamentInfoPointer tournament);
    // The one of a series that can be seen now, or just this one. False when there is none.
    bool openTournamentOf(const std::string& series);
    void askToHide(TournamentInfoPointer tournament);
    void manuallyUpdateUI() { updateUI(); }  // the player has hidden one
    void showTab(int tab);                   // tournaments, or challenges
    void leave();                            // out of a category of challenges first
    void onLeaders();
    void onHistoryPress();  // what he has played, on his profile
    void onVipHistory();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    ViewData saveState() override;
    Promise<> onBackButton() override;
    static void describe(Fields<TournamentHubScreenController>& f);

private:
    void updateUI();
    void forgetTablesOfNewStages(const std::vector<HubEntry>& entries);
    void showPlace();
    void openInfoScreen(const TournamentInfoPointer& tournament);
    void openAnnounced(const EventMessageItem& message);

    std::vector<TournamentInfoPointer> scheduledTournaments;
    std::vector<HubEntry> shown;
    std::optional<Promise<>> tournamentInfoPromise;  // until the first schedule has come
    Ref<TournamentHubList> tournaments;
    Ref<Node> noTournaments, tournamentsPage, challengesPage;
    Ref<TournamentHubChallenges> challenges;
    Ref<EventBanners> banners;
    Ref<ToggleGroup> tabs;
    Ref<Label> heading;
};

}
