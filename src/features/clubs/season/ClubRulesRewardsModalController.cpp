/*
 * Fills the rewards window of a season with texts worked out from the season's config. The window
 * controller only stores which page to open and turns to it once loading is over. The tab
 * controller fetches the season id, then the config for that id, and passes the result to show,
 * where null stands for a failed fetch. For each division, show asks three helpers for the
 * passive, playoff and finals texts and puts them as replacements into one translated body per
 * page.
 */
#include "features/clubs/season/ClubRulesRewardsModalController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<ClubRulesRewardsModalController> rulesRewardsClass("ClubRulesRewardsModalController");
const ComponentClass<ClubRewardsTabController> rewardsTabClass("ClubRewardsTabController");
const ViewExample rulesExample(clubRulesRewardsModal);

using Places = Map<int, GuildSeasonConfig::GuildSeasonRewardItem>;
// Looks up the division, then the reward type, and returns null if either is missing or the list
// of places is empty. Callers may therefore dereference the first or the largest element after a
// single null check.
const Places* placesOf(const GuildSeasonConfig& config, GuildSeasonDivision division, GuildSeasonRewardType type) {
    const auto* types = config.activeRewardConfigs.get(division);
    const auto* places = types ? types->get(type) : nullptr;
    return places && places->begin() != places->end() ? places : nullptr;
}

// The clubs that do not reach the finals get coins, each place fewer than the one before.
std::string playoffsText(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const Places* places = placesOf(config, division, GuildSeasonRewardType::PLAYOFFS);
    if (!places) return translate("common", "none");
    const auto coins = [](auto& place) { return place.second.virtualCnt; };
    // Compares by coins and not by place, so the range is right whatever order the places have.
    // Coins of 500, 300 and 100 give least 100 and most 500; a single place gives the same number
    // twice.
    const auto [least, most] = std::ranges::minmax_element(*places, {}, coins);
    if (coins(*most) < 1) return translate("common", "none");
    return translate("guilds", "rewards-playoffs",
                     {{"least", wholePoints(coins(*least))}, {"most", wholePoints(coins(*most))}});
}

std::string winnersText(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const Places* places = placesOf(config, division, GuildSeasonRewardType::FINALS);
    if (!places) return translate("common", "none");
    // Only the first entry of the places is described. It exists, because placesOf returns null
    // for an empty list.
    const auto& first = places->begin()->second;
    if (first.virtualCnt < 1 && first.premium < 1) return translate("common", "none");
    return translate("guilds", "rewards-finals",
                     {{"cAmt", wholePoints(first.virtualCnt)},
                      {"bagTier", std::to_string(first.clubTier)},
                      {"bagType", BagTypeUtil::getBagTypeDisplayName(first.clubBagType)},
                      {"cashVal", wholePoints(first.premium)}});
}

std::string passiveText(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const auto* item = config.passiveRewardConfigs.get(division);
    // All three parts are needed: an entry for the division, a bonus above zero and a duration.
    // The duration is dereferenced further down, so this check has to come first.
    if (!item || item->passivePCBonusPct <= 0 || !item->passiveBonusDuration) return translate("common", "none");
    const std::string bonus = translate(
        "guilds", "rewards-passive",
        {{"amt", "+" + inPercent(std::to_string(item->passivePCBonusPct))},
         {"dur", TimeUtilFormatter::timeRemainingFormatApproximation(item->passiveBonusDuration->duration())}});
    const auto* bracket = config.bracketConfigs.brackets.get(division);
    // A threshold is named only if it lies above the playoff score. With a playoffScore of 200, a
    // passiveRewardScore of 500 gives the text with "from 500 points", while 200 or less gives the
    // plain bonus.
    if (!bracket || bracket->passiveRewardScore <= bracket->playoffScore) return bonus;  // the whole division gets it
    return translate("guilds", "rewards-passive-from",
                     {{"bonus", bonus}, {"points", wholePoints(bracket->passiveRewardScore)}});
}

}

void ClubRulesRewardsModalController::describe(Fields<ClubRulesRewardsModalController>& f) {
    f.inherit<UIScreen>();
    f("pages", &ClubRulesRewardsModalController::pages);
}
void ClubRulesRewardsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    // Without data initialScreen keeps its default of 0, and afterLoad then leaves the pages as
    // they are.
    if (const auto* given = data.as<LoadData>()) initialScreen = given->initialScreen;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}
void ClubRulesRewardsModalController::afterLoad() {
    UIScreen::afterLoad();
    // Only the value 1 turns the page; other values have no effect. This waits for afterLoad,
    // after the base class has done its own part.
    if (initialScreen == 1) pages->showPage(1).ifPossible();
}

void ClubRewardsTabController::describe(Fields<ClubRewardsTabController>& f) {
    using C = ClubRewardsTabController;
    f.inherit<UIView>();
    f("page1Body", &C::page1Body), f("page2Body", &C::page2Body), f("page3Body", &C::page3Body);
}
void ClubRewardsTabController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    using Config = std::shared_ptr<const GuildSeasonConfig>;
    auto& clubs = getService<GuildServiceApi>();
    // The catchError stands before the last step on purpose: a failure of either request becomes a
    // null config, so show still runs and can say that the rewards are missing. The lambda's clubs
    // refers to the service itself and not to a local copy, so it may be used after this method
    // has returned.
    addLoadDependency(clubs.getGuildSeasonId()
                          .then(this, [&clubs](auto& id) { return clubs.getGuildSeasonConfigWithGuildSeasonId(id); })
                          .catchError(this, [] { return Config(); })
                          .then(this, [this](const Config& config) { show(config.get()); }));
    UIView::beginLoad(loadPromise, data, restoreState);
}

void ClubRewardsTabController::show(const GuildSeasonConfig* config) {
    if (!config) {
        for (auto& body : {page1Body, page2Body, page3Body}) body->setText(translate("guilds", "rewards-missing"));
        return;
    }
    Replacements passive, playoffs, finals;
    // Relies on the divisions being numbered from 0 up to DIAMOND without gaps; a division added
    // after DIAMOND would get no text. The lower-case enum name is the placeholder, so DIAMOND
    // fills "diamond" in each body.
    for (int i = 0; i <= int(GuildSeasonDivision::DIAMOND); ++i) {
        const auto division = GuildSeasonDivision(i);
        const std::string name = inLowerCase(enumText(division));
        passive.emplace_back(name, passiveText(*config, division));
        playoffs.emplace_back(name, playoffsText(*config, division));
        finals.emplace_back(name, winnersText(*config, division));
    }
    page1Body->setText(translate("guilds", "rewards-page-1-body", passive));
    // The note on active members brings its own line break, so nothing is added when there is no
    // threshold. It goes under the playoff and finals pages, not under the passive bonus.
    const std::string who = whoGetsPrizes(*config), whoGetsThem = who.empty() ? "" : "\n" + who;
    page2Body->setText(translate("guilds", "rewards-page-2-body", playoffs) + whoGetsThem);
    page3Body->setText(translate("guilds", "rewards-page-3-body", finals) + whoGetsThem);
}

}
