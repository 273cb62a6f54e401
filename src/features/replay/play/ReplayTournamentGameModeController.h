/*
 * Fills in the hooks that SpectatingMode leaves open, for a round that belongs to a tournament.
 * The base asks for the stream through subscribe, waits until presentPlace has a value and hands
 * that action to choosePlace; later it asks watches which shots count and tells shotBegins which
 * one it shows. The card, the panels, the windows and the way out are state of this class, beside
 * the shots that the base plays.
 */
#pragma once
#include "features/replay/WatchModes.h"
#include "features/replay/play/SpectatingMode.h"
#include "features/replay/play/WatchedWindows.h"
#include "features/tournaments/TournamentModeEvents.h"

namespace Game {

class RoundPanels;
class TournamentHoleCompleteState;

// Shows the round of a tournament's featured player while it is being played: each hole with its film, the player's aim
// and ball, and then the player's card.
class ReplayTournamentGameModeController final : public SpectatingMode {
public:
    ReplayTournamentGameModeController();
    GameModeKind kind() const override { return GameModeKind::ReplayTournament; }
    std::string getFriendlyName() const override { return "tournament-replay"; }

    int getCurrentHoleIndex() const { return currentHoleIndex; }
    bool isReadingCard() const { return isCardShown; }
    bool isPractice() const override { return isPractising; }

    void update() override;
    void reset() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ReplayTournamentGameModeController>& f);

protected:
    void createGameStates() override;
    Promise<std::string> subscribe() override;
    // An index into the round's gameActions. When the mode loads, the base goes on with the action
    // after this one.
    std::optional<std::size_t> presentPlace() const override;
    void choosePlace(const ReplayGameAction& begin) override;
    void performOwn(const ReplayUserAction& action) override;
    bool waitsForBall(const ReplayGameAction& action) const override;
    bool watches(const ReplayShotData& shot) const override;
    void shotBegins(const ReplayShotData& shot) override;
    void leave() override;

private:
    // Only the first id counts. The tournament and its config must be there and the list must not
    // be empty, as nothing is checked here.
    const std::string& featuredUser() const { return *tournamentInfo->config->featuredUserIds.begin(); }
    const TournamentConfigItem::DivisionConfig& division(DivisionType type) const;
    void chooseHole(const TournamentLoadHole& hole);
    void loadHoleOf(const TournamentLoadHole& hole);
    void beginAnew(int attempt);
    void showCard(const TournamentHoleCompleteEvent& hole);
    void showWayOut(bool isOnCard);
    void showFilmOfRound();
    void writePanels();

    TournamentInfoPointer tournamentInfo;
    int currentHoleIndex = 0, stageIndex = 0, firstAttempt = 0;  // attempts before that one are over
    DivisionType divisionType{};
    bool isCardShown = false, isPractising = false;
    WatchedWindows windows;

    Ref<TournamentHoleCompleteState> holeCompleteState;
    Ref<RoundPanels> panels;
    Ref<Node> wayOut;
};

}
