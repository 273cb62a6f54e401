/*
 * Makes the names and descriptions that players read for steps and features. Both step texts go
 * through textOrUnlocks(), which prefers a translation for the step and otherwise joins the names
 * of the features it opens.
 */
#include "features/leaderboards/qschool/QSchoolTexts.h"

#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "ui/localization/LocManager.h"

namespace Game {

std::string getQSchoolUnlockLocalizedName(QSchoolUnlock feature) {
    return translate("qschool", "unlocked.item." + inLowerCase(enumText(feature)));
}

Replacements getUnlockReplacements(const QSchoolItem& item) {
    Replacements names;
    // size() is read before the entry is added, so two features get the keys value0 and value1.
    for (QSchoolUnlock feature : item.unlocks)
        names.emplace_back("value" + std::to_string(names.size()), getQSchoolUnlockLocalizedName(feature));
    return names;
}

std::string getReplacementsCombined(const Replacements& replacements) {
    std::string all;
    for (auto& [key, name] : replacements) addToList(all, name);
    return all;
}

static std::string textOrUnlocks(const QSchoolItem& item, const std::string& key) {
    const auto* texts = LocManager::instance();
    // Also false for an empty key or without a LocManager, and then the feature names are used.
    const bool hasOwn = !key.empty() && texts && texts->hasTranslation("qschool", key);
    const Replacements unlocks = getUnlockReplacements(item);
    return hasOwn ? translate("qschool", key, unlocks) : getReplacementsCombined(unlocks);
}
std::string getLocalizedName(const QSchoolItem& item) { return textOrUnlocks(item, "unlocked.tier.title." + item.id); }
std::string getLocalizedDescription(const QSchoolItem& item) { return textOrUnlocks(item, item.metadata.locId); }

}
