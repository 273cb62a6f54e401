#pragma once
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/TournamentWindows.h"
#include "play/states/GolfGameState.h"

namespace Game {

// Its view, for replays, which press on in the player's place.
class HoleCompleteViewApi {
public:
    virtual ~HoleCompleteViewApi() = default;
    virtual void setForcedData(ForcedStandings standings, std::string userId) = 0;
    virtual void onContinue() = 0;
};

// After each hole of a round: the cameras circle the hole, and its view (States/TournamentHoleCompleteStateUI) shows the
// card and the standings. Done when the player goes on from the last page; without a view, at once.
class TournamentHoleCompleteState final : public GolfGameState {
public:
    struct HoleCompleteStateData {
        int stageIndex = 0;
        std::string localUserId, matchId;
        DivisionType division{};
        std::shared_ptr<const MatchScorecard> matchScorecard;
        std::optional<CourseMasteryTier> masteryPinTier;  // of the mastery pin that he plays with
    };

    // --- set by the mode before an entry
    std::shared_ptr<const TournamentInfo> tournamentInfo;
    int currentHoleIndex = 0;     // that is complete
    bool showPinResults = false;  // what his prop pins have brought
    HoleCompleteStateData completeStateData;
    void setupHoleCompleteStateData(const TournamentMatchSession& matchSession, bool allowPinResult);

    void raiseStateComplete() { raiseDoneEvent(); }  // by the view
    void forceContinue(ForcedStandings standings, std::string userId);

    void onEnterState() override;

protected:
    void load() override;
};

}
