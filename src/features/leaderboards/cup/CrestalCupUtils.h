#pragma once
#include "features/leaderboards/CrestalCupUserData.h"

namespace Game {

struct CrestalCupPlayerStats {  // of all cups that somebody has played to their end
    std::optional<int> totalCups, bestFinish;
    std::optional<float> avgFinish;
    std::optional<CrestalCupBracket> bracket;  // of the newest cup, also of one that runs
};

struct CrestalCupStanding {      // of a player in the whole cup, or in a part of it
    std::string cupName, badge;  // the badge is the path of a picture that comes with the game
    int rank = 0, score = 0;
};

// What all views of the cup show alike.
namespace CrestalCupUtils {

using Entries = std::vector<CrestalCupEntry>;

// With marks: "12<sup>th</sup>"; "--" without a place.
std::string placementOrdinalFormatter(std::optional<int> placement);
std::string crestalCupPointsFormatter(std::optional<int> points);

std::string twoDecimals(double number);  // "1,234.50"
std::string calendarDate(Instant when);  // "3/7/2021" as the language has it, of UTC

// Paths of pictures that come with the game.
std::string determineCrestalCupBadgeSprite(std::optional<int> cupRank, std::optional<CrestalCupBracket> cupBracket);
std::string determineRoyaleBadgeSprite(std::optional<int> cupRank);
std::string determineTournamentBadgeSprite(std::optional<int> cupRank);

CrestalCupStanding standingIn(const CrestalCupEntry& cup, CrestalCupType part);

// The cups in which the player has had a place, and one that runs; the newest first.
Entries filterCrestalCupEntries(const Entries& entries);
Entries combineActiveAndCompletedEntries(const std::optional<CrestalCupEntry>& activeEntry,
                                         const Entries& completedEntries);
Entries allEntriesOf(const std::shared_ptr<const CrestalCupUserData>& cups);  // none for a player without cups

CrestalCupPlayerStats getPlayerStats(const Entries& entries);

// How many places the player has gone up; 0 when one of the two is missing.
inline int climb(int rankBefore, int rankNow) { return rankBefore && rankNow ? rankBefore - rankNow : 0; }

}

}
