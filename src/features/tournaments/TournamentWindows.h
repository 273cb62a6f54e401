#pragma once
#include "engine/async/Promise.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "models/DivisionOf.h"
#include "ui/views/Window.h"

// What the screens and windows of tournaments open with.
namespace Game {

// Which part of it opens. The screen comes back to where the player left it.
struct TournamentHubLoadData {
    enum class ScreenLocation { Tournaments, Categories, ChallengeCarousel, ChallengeGrid };  // last two: in a category
    ScreenLocation startingScreenLocation = ScreenLocation::Tournaments;
    std::string startingScreenCategory{};  // its key; small and capital letters are the same
};
inline constexpr Window<OrNone<TournamentHubLoadData>> tournamentHubScreen{
    "Blueprints/Screens/Tournaments/TournamentHubScreen", LayerType::Screen};

struct TournamentInfoLoadData {
    TournamentInfoPointer tournamentInfo;  // the scheduled one
    bool saved = false;                    // the player has just left a round that can be continued
    bool hasReadEnd = false;               // the player has just been told that the tournament is over
};
inline constexpr Window<TournamentInfoLoadData> tournamentInfoScreen{
    "Blueprints/Screens/Tournaments/TournamentInfoScreen", LayerType::Screen};

// One player's card, as a page after each hole and in the windows below.
struct ScorecardLoadData {
    int currentHoleIndex = 0;  // holes up to here count as played
    std::string userId;
    MatchScorecard::PlayerScorecard scorecard;
    DivisionOf<TournamentConfigItem> divisionConfig;
    int stageIndex = 0;  // -1 for a line with the score of each stage
    std::shared_ptr<const TournamentConfigItem> tournamentConfig;
    std::string tournamentId;
    bool enableCloseButton = false;
};

// Standings that the opener of a window works out, where the server has no table: for challenges and replays.
struct ForcedStandings {
    TournamentLeaderboard leaderboard;
    TournamentEntry entry;
};

// The list of a tournament's rows, within other views.
struct TournamentStandingsLoadData {
    std::string tournamentId;
    std::shared_ptr<const TournamentConfigItem> tournamentConfig;
    bool isLastHole = false, enableCloseButton = false, isHoleComplete = false;
    std::optional<int> defaultStageViewing;  // shown first
    std::optional<ForcedStandings> forced;
    std::string userId;  // whose row is marked; empty for this player
    int currentHoleIndex = 0;
};

struct PauseLoadData {
    enum class Option { RESUME, EXIT_NO_SAVE, SAVE_EXIT, VIEW_STANDINGS, VIEW_SCORECARD, RESTART_ROUND, FORFEIT_ROUND };
    Promise<> restartPromise;  // resolved when another round begins in place of this one
    bool hasBegun = true;      // false while nothing is known of the round: then the player can only leave
    ScorecardLoadData scorecardViewLoadData;
    TournamentInfoPointer tournamentInfo;
    std::optional<ForcedStandings> forced;
    int currentHoleIndex = 0;
};
inline constexpr Window<PauseLoadData> pauseModal{"Blueprints/Modals/Tournaments/PauseModal"};

// The second window is for a row of all stages.
struct StandingsScorecardLoadData {
    bool tournamentComplete = false;       // the final table
    bool tournamentStageComplete = false;  // that of a stage which has just ended
    // What the place has won, once the table shows.
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect{};
    std::optional<Promise<>> hidePromise;  // resolved when it has closed
    // VIEW_SCORECARD opens the scorecard, anything else the table.
    PauseLoadData::Option defaultView = PauseLoadData::Option::RESUME;
    std::string tournamentId, tournamentImageUrl;  // no address: the tournament's own picture
    std::optional<ScorecardLoadData> scorecardViewLoadData;
    bool forceHideHeaderAndButtons = false;  // only the table
    std::shared_ptr<const TournamentConfigItem> tournamentConfig;
    std::optional<int> defaultStageViewing;
    int currentHoleIndex = 0;
    std::optional<ForcedStandings> forced;
};
inline constexpr Window<StandingsScorecardLoadData> standingsScorecardModal{
    "Blueprints/Modals/Tournaments/StandingsScorecardModal"};
inline constexpr Window<StandingsScorecardLoadData> tournamentRoundStandingsScorecardModal{
    "Blueprints/Modals/Tournaments/TournamentRoundStandingsScorecardModal"};

struct RestartLoadData {
    Promise<std::optional<CurrencyPrice>> resultPromise;  // the price, none if it is free; rejected by "Cancelled"
    TournamentInfoPointer tournamentInfo;
    DivisionOf<TournamentConfigItem> division;
    std::optional<CurrencyPrice> restartCost, sponsorshipCost;  // the second one in tickets
    bool showCurrencyBalance = false;
    std::string whereOpened;
    bool isFreeForUser = false, hasActiveMatch = false;
    int replaysRemaining = 0;
    bool isChallenge = false;
};
inline constexpr Window<RestartLoadData> restartModal{"Blueprints/Modals/Tournaments/RestartModal"};
inline constexpr Window<RestartLoadData> restartModalChallenge{"Blueprints/Modals/Tournaments/RestartModalChallenge"};

// A tournament or one of its stages has ended.
struct TournamentTimesUpLoadData {
    std::optional<Promise<>> hidePromise;
    std::string imageUrl, tournamentId;
    bool isTournamentStage = false;
    std::optional<int> tournamentStageIndex;
};
inline constexpr Window<TournamentTimesUpLoadData> tournamentTimesUpModal{
    "Blueprints/Modals/Tournaments/TournamentTimesUpModal"};

inline constexpr Window<> tournamentLeadersModal{"Blueprints/Modals/Tournaments/TournamentLeadersModal"};
inline constexpr Window<> vipTournamentHistory{"Blueprints/Modals/VIPTournamentHistory"};
inline constexpr Window<TournamentInfo> tournamentGameMode{"Blueprints/Screens/Gameplay/TournamentGameMode",
                                                           LayerType::Gameplay};

}
