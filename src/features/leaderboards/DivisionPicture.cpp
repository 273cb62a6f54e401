#include "features/leaderboards/DivisionPicture.h"

#include "assets/WebImage.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueServiceApi.h"

namespace Game {

void showDivision(WebImage& picture, int divisionId) {
    picture.setResourceImageDefaultOnFail("Images/divisions/division_" + std::to_string(divisionId)).ifPossible();
}

std::string divisionNameOf(int divisionId) {
    for (const LeagueDivisionDefn& division : getService<LeagueServiceApi>().getLeagueDivisions())
        if (division.id == divisionId) return division.getDivisionName();
    return "";
}

}
