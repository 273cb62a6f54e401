/*
 * Turns an action the player sends into a named crash-report breadcrumb with a flat set of text
 * values. leaveMatchBreadcrumb gathers the values common to all actions, then tests the action's
 * dynamic type: a shot adds its details through addShot, which finds the club by its type in the
 * selected bag, and a state update adds the chosen club type. Missing setup or replay data becomes
 * a placeholder text or an absent key, so a partly filled shot still gets noted.
 */
#include "features/matches/service/MatchBreadcrumb.h"

#include "account/UserServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"
#include "features/battles/BattleMatchEvents.h"
#include "models/User.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GameModeManager.h"

namespace Game {

static std::string orNull(const std::string& text) { return text.empty() ? "<null>" : text; }
static std::string textOf(const Vec3& at) {
    return "(" + numberText(at.x) + ", " + numberText(at.y) + ", " + numberText(at.z) + ")";
}

// Goes through the selected bag and returns the id of the first club whose config has this type.
// Ids not found among the clubs, and clubs without a config, are passed over.
static std::string selectedClub(const Inventory& inventory, ClubType type) {
    for (auto& id : inventory.selectedBag().selectedClubIds)
        if (auto* club = inventory.clubs.get(id); club && (*club)->config && (*club)->config->clubType == type)
            return id;
    return "unknown";
}

static void addShot(CrashManager::Parameters& values, const UserShotTakenAction& shot, const Inventory& inventory) {
    const auto* setup = shot.shotSetupData.get();
    // Flags are written only when true: a missing IsPutting means either another kind of shot or
    // no setup data.
    if (setup && setup->IsPutting()) values["IsPutting"] = "true";
    if (setup && setup->IsTeeShot) values["IsTeeShot"] = "true";
    if (shot.ballInHole) values["BallInHole"] = "true";
    values["Terrain"] = setup && setup->lieParameters ? setup->lieParameters->terrainname : "unknown";
    const auto* results = shot.shotReplayData ? &shot.shotReplayData->results : nullptr;
    values["StartPos"] = results ? textOf(results->startPosition) : "unknown";
    values["EndPos"] = results ? textOf(results->stopPosition) : "unknown";
    values["ClubId"] = setup ? selectedClub(inventory, setup->clubParameters.clubType) : "unknown";
    if (auto* battleShot = dynamic_cast<const BattleUserShotTakenAction*>(&shot))
        values["Stage"] = std::to_string(battleShot->stageIndex);
}

void leaveMatchBreadcrumb(const UserMatchAction& action) try {
    const Inventory& inventory = *player().inventory;
    const std::string name = subtypeName(action);
    CrashManager::Parameters values{{"EventName", name},
                                    {"GameMode", GameModeManager::getCurrentGameModeName()},
                                    {"CourseInfo", GolfGameSettings::getCurrentCourseHoleInfoString()},
                                    {"UID", orNull(action.userId)},
                                    {"MatchId", orNull(action.matchId)},
                                    {"BallId", inventory.selectedBag().selectedBallId}};
    if (auto* shot = dynamic_cast<const UserShotTakenAction*>(&action)) addShot(values, *shot, inventory);
    // ClubId holds the text of a club type here, while for a shot it is the id of a club in the
    // bag.
    if (auto* change = dynamic_cast<const UserStateUpdatedAction*>(&action);
        change && change->updatedState.selectedClubType)
        values["ClubId"] = enumText(*change->updatedState.selectedClubType);
    CrashManager::leaveBreadcrumb(name, CrashManager::CrashLogType::Request, values);
} catch (const std::exception&) {
    // the action counts, even if it cannot be noted
}

}
