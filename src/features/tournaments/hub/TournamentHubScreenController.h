#pragma once
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/hub/TournamentHubRow.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// All tournaments that the player may see, those first that end soonest. The list is worked out once a second and shown
// anew when it has changed, so it is right whatever the clock has passed.
class TournamentHubScreenController final : public MenuScreen {
public:
    void goToTournament(TournamentInfoPointer tournament);
    void askToHide(TournamentInfoPointer tournament);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<TournamentHubScreenController>& f);

private:
    void updateUI();
    void hide(const std::string& tournamentId);
    void openInfoScreen(const TournamentInfoPointer& tournament);

    std::vector<TournamentInfoPointer> scheduledTournaments;
    std::vector<HubEntry> shown;
    std::optional<Promise<>> tournamentInfoPromise;  // until the first schedule has come
    Ref<TournamentHubList> tournaments;
    Ref<Node> noTournaments;
};

}
