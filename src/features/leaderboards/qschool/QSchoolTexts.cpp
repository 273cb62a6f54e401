#include "features/leaderboards/qschool/QSchoolTexts.h"

#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "ui/localization/LocManager.h"

namespace Game {

static bool hasText(std::string_view file, std::string_view key) {
    return LocManager::instance() && LocManager::instance()->hasTranslation(file, key);
}

// Where the school has no word of its own for something, the feature's name serves.
static std::pair<const char*, const char*> nameElsewhere(QSchoolUnlock feature) {
    switch (feature) {
        case QSchoolUnlock::LuckyShot: return {"base", "luckyshots"};
        case QSchoolUnlock::ClubBag: return {"inventory", "tab.clubs"};
        case QSchoolUnlock::Tournaments: return {"tournaments", "hub.title"};
        case QSchoolUnlock::Seasons: return {"missions", "widget.none"};
        case QSchoolUnlock::Battles: return {"battle", "home.title"};
        case QSchoolUnlock::CountryClubs: return {"guilds", "title"};
        case QSchoolUnlock::PinBag: return {"pins", "label"};
        case QSchoolUnlock::CourseMastery: return {"pins", "course-mastery"};
        case QSchoolUnlock::FreeRewards: return {"freeRewards", "title"};
        case QSchoolUnlock::Friends: return {"menu", "mode.button.friends"};
        case QSchoolUnlock::Leaderboard: return {"leagues", "leaderboards.title"};
        case QSchoolUnlock::StoreSpecialOffers: return {"store", "section.special-offers"};
        case QSchoolUnlock::StorePinsSection: return {"pins", "label"};
        case QSchoolUnlock::CrestalCup: return {"profile", "crestal-cup-overall-title"};
        case QSchoolUnlock::MiniGolf: return {"base", "luckyputts"};
        default: return {};
    }
}

std::string getQSchoolUnlockLocalizedName(QSchoolUnlock feature) {
    const std::string key = "unlocked.item." + inLowerCase(enumText(feature));
    const auto elsewhere = nameElsewhere(feature);
    return hasText("qschool", key) || !elsewhere.first ? translate("qschool", key)
                                                       : translate(elsewhere.first, elsewhere.second);
}

Replacements getUnlockReplacements(const QSchoolItem& item) {
    Replacements names;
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
    const Replacements unlocks = getUnlockReplacements(item);
    return !key.empty() && hasText("qschool", key) ? translate("qschool", key, unlocks)
                                                   : getReplacementsCombined(unlocks);
}
std::string getLocalizedName(const QSchoolItem& item) { return textOrUnlocks(item, "unlocked.tier.title." + item.id); }
std::string getLocalizedDescription(const QSchoolItem& item) { return textOrUnlocks(item, item.metadata.locId); }

std::vector<std::shared_ptr<QSchoolRewardGrant>> schoolGrantsOf(const User& user) {
    std::vector<std::shared_ptr<QSchoolRewardGrant>> found;
    for (auto& grant : user.rewards->rewardsToClaim)
        if (auto ofSchool = std::dynamic_pointer_cast<QSchoolRewardGrant>(grant);
            ofSchool && ofSchool->reason == GrantReason::qSchoolTierComplete)
            found.push_back(std::move(ofSchool));
    return found;
}

}
