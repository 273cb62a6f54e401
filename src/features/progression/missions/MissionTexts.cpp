/*
 * Composes keys for the language file from a mission's configuration and fills the variables in
 * its sentences. `getLocalizedDescription` builds the key and gets the values from
 * `replacementsOf`, which uses `readable` to turn a raw parameter into words. Group titles and
 * colours both depend on the group's `locId`.
 */
#include "features/progression/missions/MissionTexts.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "ui/theme/GameColors.h"

namespace Game {

namespace {

// The task's parameter as players read it. `replacement` is its name in the sentences. None for an unknown ball.
std::optional<std::string> readable(const std::string& replacement, const std::string& parameter) {
    if (replacement == "ball_id") {
        const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(parameter);
        return ball ? std::optional(ball->getName()) : std::nullopt;
    }
    if (replacement == "bag_type") return translate("bagType", parameter);
    if (replacement == "ringName") return translate("luckyShot", "ringName-" + parameter);
    return parameter;
}

// The amount is always there, the division only if the task has one. The parameter also needs the
// cached game data, which tells under which names an action uses it; until that is loaded, the
// sentence gets only the first two.
Replacements replacementsOf(const AchievementConfig::Item& task) {
    Replacements replacements{{"amount", toText(task.amountRequired, NumberFormat::Thousands)}};
    if (task.division) replacements.emplace_back("division", translate("leagues", enumText(*task.division)));
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (task.actionStrParam.empty() || !gameData) return replacements;
    // There is no early exit: if several names list this action, the parameter is added under
    // each. A name for which `readable` finds nothing is left out.
    for (auto& [replacement, actions] : gameData->achievementActionLocReplacementData)
        if (actions.contains(task.action))
            if (const auto text = readable(replacement, task.actionStrParam))
                replacements.emplace_back(replacement, *text);
    return replacements;
}

}

std::string getLocalizedName(const AchievementConfig& group) {
    return translate("achievements", "group-title-" + group.locId);
}

std::string getLocalizedDescription(const AchievementConfig::Item& task) {
    std::string key = "item-desc-" + task.action;
    // A cumulative task with the action "Eagles" has the key "item-desc-Eagles"; for other types
    // the type's text follows after a further "-".
    if (task.actionType != AchievementActionType::Cumulative) key += "-" + std::string(enumText(task.actionType));
    return translate("achievements", key, replacementsOf(task));
}

Color getColor(const AchievementConfig& group) {
    // The same ids are part of the title's key in `getLocalizedName`, so a renamed group needs a
    // change here and in the language file.
    if (group.locId == "daily-missions") return GameColors::dailyMission;
    if (group.locId == "weekly-missions") return GameColors::weeklyMission;
    if (group.locId == "season-missions") return GameColors::seasonMission;
    return {0, 0, 0, 0};
}

}
