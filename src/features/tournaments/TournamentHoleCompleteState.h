#pragma once
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "play/states/GolfGameState.h"

namespace Game {

// What replays use of the state's view: they press "continue" in the player's place.
class HoleCompleteViewApi {
public:
    virtual ~HoleCompleteViewApi() = default;
    virtual void setForcedData(ForcedStandings standings, std::string userId) = 0;
    virtual void onContinue() = 0;
};

// The state after each hole of a round. The cameras circle the hole, and the state's view
// (States/TournamentHoleCompleteStateUI) shows the card and the standings. The state is done when the player goes on
// from the last page; without a view, at once.
class TournamentHoleCompleteState final : public GolfGameState {
public:
    struct HoleCompleteStateData {
        int stageIndex = 0;
        std::string localUserId, matchId;
        DivisionType division{};
        std::shared_ptr<const MatchScorecard> matchScorecard;
        std::optional<CourseMasteryTier> masteryPinTier;  // of the mastery pin that the player uses
    };

    // --- set by the mode before the state is entered
    std::shared_ptr<const TournamentInfo> tournamentInfo;
    int currentHoleIndex = 0;     // the hole that is complete
    bool showPinResults = false;  // what the player's prop pins have brought
    HoleCompleteStateData completeStateData;
    void setupHoleCompleteStateData(const TournamentMatchSession& matchSession, bool allowPinResult);

    void raiseStateComplete() { raiseDoneEvent(); }  // called by the view
    void forceContinue(ForcedStandings standings, std::string userId);

    void onEnterState() override;

protected:
    void load() override;
};

}
