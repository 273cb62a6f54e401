/*
 * Fills two views, a tournament's rules and its rewards, from the same kind of load data. The
 * rules view only sets a text. The rewards view settles in beginLoad which tournament and division
 * to show, then goes through handleDivisionSelected and updateUI, the path that a choice in the
 * dropdown also takes. shownConfig, selectedDivision and ranks hold the state along this path, and
 * each step relies on the one before it having set them. Club points come later and are added to
 * rows already on screen.
 */
#include "features/tournaments/rewards/RulesRewardsController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/service/RoundRules.h"

namespace Game {

static const ComponentClass<TournamentRulesController> tournamentRulesClass("TournamentRulesController");
static const ComponentClass<TournamentRewardsController> tournamentRewardsClass("TournamentRewardsController");

void TournamentRulesController::describe(Fields<TournamentRulesController>& f) {
    f.inherit<UIView>();
    f("tournamentOverview", &TournamentRulesController::tournamentOverview);
}

void TournamentRulesController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    // With data of another type the label keeps its text, and loading goes on.
    if (const auto* given = data.as<RulesRewardsLoadData>())
        tournamentOverview->setText(given->tournamentConfig->localizedRules());
    UIView::beginLoad(loadPromise, data, restoreState);
}

// Analytics hear only of tabs that the player chooses. This one is open at first, which does not count.
void TournamentRulesController::beginShow() {
    UIView::beginShow();
    // exchange returns the old value: the first show gets false and posts nothing, the second gets
    // true and posts.
    if (std::exchange(hasBeenShown, true))
        AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENT"}, {"WHAT", "RULES"}});
}

void TournamentRewardsController::describe(Fields<TournamentRewardsController>& f) {
    using View = TournamentRewardsController;
    f.inherit<UIView>();
    f("divisions", &View::divisions), f("qualifyingLabel", &View::qualifyingLabel), f("rewards", &View::rewards);
    f("noRewards", &View::noRewards);
}

void TournamentRewardsController::created() {
    UIView::created();
    divisions->onValueChanged.subscribe(this, [this](int index) { handleDivisionSelected(index); });
}

void TournamentRewardsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    const auto* given = data.as<RulesRewardsLoadData>();
    // Everything below reads the config and the division, so loading stops here without them.
    if (!given || !given->selectedDivision)
        throw NonFatalException("There is no tournament whose rewards could be shown");
    const auto& service = getService<TournamentServiceApi>();
    shownConfig = given->tournamentConfig;
    DivisionType type = given->selectedDivision->divisionType;
    const std::string table = shownConfig->metadata ? shownConfig->metadata->rewardTableTournamentId : "";
    const auto other = table.empty() ? nullptr : service.getTournamentFromUnfilteredSchedule(table);
    // If the metadata names a table that the schedule has, that tournament replaces this one: its
    // config and cohorts are used and the label appears. If the name is empty or not in the
    // schedule, other is null and the tournament's own rewards are shown.
    const auto shown = other ? other : service.getTournamentFromUnfilteredSchedule(given->tournamentId);
    // The player's entry belongs to this tournament, so its division must not decide what is shown
    // of another one.
    const auto entry = other ? std::nullopt : service.getActiveUserTournamentEntry(given->tournamentId);
    if (other) shownConfig = other->config;
    if (shown) cohorts = shown->divisionCohorts;
    if (entry) type = entry->division;
    qualifyingLabel->node().setActive(other != nullptr);

    std::vector<std::string> names;
    int chosen = 0;
    for (const auto& division : shownConfig->divisions) {
        // The size before the push is the index of this division: if the second of three matches,
        // one name is in the list and chosen becomes 1. Without a match the first stays chosen.
        if (division.divisionType == type) chosen = int(names.size());
        names.push_back(division.getName());
    }
    divisions->node().setActive(!entry && names.size() > 1);
    divisions->setOptions(names, chosen);
    // Called directly, so that the rewards are filled without relying on setOptions to raise an
    // event.
    handleDivisionSelected(chosen);
    UIView::beginLoad(loadPromise, data, restoreState);
}

void TournamentRewardsController::beginShow() {
    UIView::beginShow();
    AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENT"}, {"WHAT", "REWARDS"}});
}

void TournamentRewardsController::handleDivisionSelected(int index) {
    // Also catches a config without divisions, for which beginLoad passes 0. updateUI must not run
    // then, as it reads the selected division.
    if (index < 0 || index >= std::ssize(shownConfig->divisions)) return;
    selectedDivision = {shownConfig, shownConfig->divisions[std::size_t(index)].divisionType};
    updateUI();
}

void TournamentRewardsController::updateUI() {
    // A division without a preview gives an empty reward list. If no ranks come out of it,
    // noRewards is shown.
    const auto& preview = selectedDivision->scaledRewardPreview;
    ranks = rewardsByRank(preview ? preview->rewards : std::vector<BagRewardPreview::RewardDefn>(),
                          selectedDivision->maxParticipants);
    noRewards->setActive(ranks.empty());
    rewards->showAll(ranks, true);
    if (shownConfig->guildPointsEnabled && getService<GuildServiceApi>().isUserInGuild()) askForClubPoints();
}

// Asks how many points each place brings the player's club. The answer needs the club's season, which is usually known.
void TournamentRewardsController::askForClubPoints() {
    auto& clubs = getService<GuildServiceApi>();
    const DivisionType type = selectedDivision->divisionType;
    const auto measures = clubs.computeTournamentGuildPointsMultipliers(&*selectedDivision);
    const CohortInfo* cohort = cohorts.get(type);
    // A division in which the player has no cohort counts as tier 0.
    const auto boosts = clubBoostsOf(*selectedDivision, cohort ? cohort->tier : 0);
    std::vector<Promise<int>> points;
    // One promise for each rank, in the order of ranks, so that answer i belongs to row i.
    for (const RankReward& place : ranks)
        points.push_back(clubs.getUserGuildSeasonPoints(type, place.rank, GameType::TOURNAMENT, measures, boosts));
    allOf(points)
        .then(this,
              [this, type](const std::vector<int>& all) {
                  // The player may choose another division while the points are on their way.
                  // Answers asked for the first one then find another type and are dropped. The
                  // size check keeps all[i] within range.
                  if (type != selectedDivision->divisionType || all.size() != ranks.size()) return;
                  for (std::size_t i = 0; i < ranks.size(); ++i) ranks[i].clubPoints = all[i];
                  rewards->showAll(ranks);
              })
        .ifPossible();
}

}
