#include "features/h2h/MatchStart.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/services/ServiceLocator.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/matches/MatchAnalytics.h"

namespace Game {

void tellMatchStart(const H2HConfigItem& tour) {
    const auto match = getService<H2HServiceApi>().getCurrentMatchSession();
    if (!match) return;
    const H2HUserData& standing = *player().h2hUserData;
    MatchAnalytics::postWithDivision("start-h2h",
                                     {{"MODE", "h2h"},
                                      {"TOUR_LEVEL", tour.getName()},
                                      {"BOT_OPPONENT", match->isOpponentABot},
                                      {"FRIEND", match->isFriendMatch()},
                                      {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                      {"PLAYER_DIVISION_NAME", AnalyticsUtils::getPlayerCurrentDivisionName()},
                                      {"PLAYER_WINS", standing.getTotalWins()},
                                      {"PLAYER_LOSSES", standing.getTotalLosses()},
                                      {"TROPHIES", standing.getTotalTrophies()},
                                      {"WALLET_PC", AnalyticsUtils::getPlayerPremium()},
                                      {"WALLET_VC", AnalyticsUtils::getPlayerVirtual()}},
                                     match->isOpponentABot ? "" : match->opponentUserId);
}

}
