#pragma once
#include "features/news/EventBanners.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/hub/TournamentHubChallenges.h"
#include "features/tournaments/hub/TournamentHubRow.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// The screen with all tournaments that the player may see, in the order of HubList.h. The challenges have a tab of
// their own. The list is worked out once a second and shown again when it has changed, so it always fits the clock.
class TournamentHubScreenController final : public MenuScreen {
public:
    void open(const TournamentHubLoadData& place);
    void goToTournament(TournamentInfoPointer tournament);
    // Opens the tournament of a series that can be seen now, or the one with just this id. False when there is none.
    bool openTournamentOf(const std::string& series);
    // The player has hidden a tournament.
    void manuallyUpdateUI() { updateUI(); }
    void showTab(int tab);  // tournaments, or challenges
    void leave();           // first out of a category of challenges
    void onLeaders();
    void onHistoryPress();  // the player's past tournaments, on their profile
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
    TournamentInfoPointer tournamentOf(const std::string& series) const;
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
