/*
 * Finds a division's picture by a path built from its id, and its name by searching the league
 * service's list.
 */
#include "features/leaderboards/DivisionPicture.h"

#include "assets/WebImage.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueServiceApi.h"

namespace Game {

void showDivision(WebImage& picture, int divisionId) {
    picture.setResourceImageDefaultOnFail("Images/divisions/division_" + std::to_string(divisionId));
}

std::string divisionNameOf(int divisionId) {
    const auto* leagues = serviceIfAny<LeagueServiceApi>();
    if (!leagues) return "";  // a round without leagues, such as the golfer's tests
    for (const LeagueDivisionDefn& division : leagues->getLeagueDivisions())
        if (division.id == divisionId) return division.getDivisionName();
    // Also reached before the game data has come, as the list is empty until then.
    return "";
}

}
