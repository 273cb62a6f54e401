/*
 * Shows what a tournament, a tournament stage or a battle has changed in the running cup.
 * showCupResult asks hasCupResult whether there is something to tell and then opens the modal with
 * the player's cups, the grant and the league gain. The controller copies that data in beginLoad,
 * fills the lines in updateUI after the load and rolls the points up once it is shown. updateUI
 * sets pointsEarned and animatePointsEarned reads it, so that order has to stay.
 */
#include "features/leaderboards/cup/CrestalCupStandings.h"

#include "core/tasks/InTime.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupStandingItemController> standingItemClass("CrestalCupStandingItemController");
const ComponentClass<CrestalCupStandingsController> standingsClass("CrestalCupStandingsController");

// Feeds the modal directly with made-up data and so bypasses hasCupResult, which is why the grant
// needs no grantTime here.
const ViewExample standingsExample(crestalCupStandingsModal, [] {
    const auto grant = std::make_shared<TournamentRewardGrant>();
    grant->crestalCupStats = CrestalCupStats{.score = 70, .prevRankMode = 11, .prevRankCrestalCup = 12};
    return ViewData(CrestalCupStandingsLoadData{{}, CrestalCupType::TOURNAMENT, exampleCups(), grant});
});

constexpr Seconds scoreSoundDelay = 2s, rollUp = 1s;

// What the grant has brought in a cup, if anything.
std::optional<CrestalCupStats> statsOf(const RewardGrant* grant) {
    if (auto* tournament = dynamic_cast<const TournamentRewardGrant*>(grant)) return tournament->crestalCupStats;
    if (auto* stage = dynamic_cast<const TournamentStageRewardGrant*>(grant)) return stage->crestalCupStats;
    if (auto* battle = dynamic_cast<const BattleRewardGrant*>(grant)) return battle->crestalCupStats;
    return std::nullopt;
}

}

// A grant from an earlier cup does not count for the running one.
bool hasCupResult(const std::shared_ptr<const RewardGrant>& grant) {
    const auto& cup = player().crestalCupUserData->activeEntry;
    // The order of the tests matters: statsOf is empty for a null grant, so grant->grantTime is
    // not reached then. A grant without a time counts as the earliest instant and so falls before
    // the day of joining.
    return cup && statsOf(grant.get()) && grant->grantTime.value_or(Instant::min()) >= cup->dateJoined;
}

Promise<> showCupResult(const std::shared_ptr<const RewardGrant>& grant, const LeaderboardTrackingInfo& addedInLeague) {
    // Resolves at once when there is nothing to show, so a caller can chain the next step either
    // way.
    if (!hasCupResult(grant)) return Promise<>::resolved();
    const auto cups = player().crestalCupUserData;
    // Everything that is not a battle grant counts as a tournament, including the grant of a
    // single stage.
    const auto part =
        dynamic_cast<const BattleRewardGrant*>(grant.get()) ? CrestalCupType::BATTLE : CrestalCupType::TOURNAMENT;
    return openAwaited(crestalCupStandingsModal, {{}, part, cups, grant, addedInLeague});
}

void CrestalCupStandingItemController::describe(Fields<CrestalCupStandingItemController>& f) {
    using I = CrestalCupStandingItemController;
    f("titleLabel", &I::titleLabel), f("pointsLabel", &I::pointsLabel), f("placementLabel", &I::placementLabel);
    // Optional, because a line may be laid out without a change label; showPlace checks for it.
    f.optional("placementChangeLabel", &I::placementChangeLabel);
}

void CrestalCupStandingItemController::setItemDefn(const std::string& title, std::optional<int> points,
                                                   std::optional<int> placement, std::optional<int> placementChange) {
    showPlace(title, CrestalCupUtils::crestalCupPointsFormatter(points), placement, placementChange);
}

// Shared by the cup lines, whose caption is a number of points, and the league line, whose caption
// is the name of a division.
void CrestalCupStandingItemController::showPlace(const std::string& title, const std::string& caption,
                                                 std::optional<int> placement, std::optional<int> placementChange) {
    titleLabel->setText(title);
    pointsLabel->setText(caption, Marks::Read);
    placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(placement), Marks::Read);
    if (!placementChangeLabel) return;
    // No change and a change of 0 look the same: the label is hidden in both cases.
    placementChangeLabel->node().setActive(placementChange.value_or(0) != 0);
    placementChangeLabel->setItemDefn(placementChange);
}

void CrestalCupStandingsController::describe(Fields<CrestalCupStandingsController>& f) {
    using S = CrestalCupStandingsController;
    f.inherit<AwaitedScreen>();
    f("logoImage", &S::logoImage), f("pointsValueLabel", &S::pointsValueLabel);
    f("resultsSubtitle", &S::resultsSubtitle), f("standingItem", &S::standingItem);
    f("crestalCupStandingItem", &S::crestalCupStandingItem), f("leagueItem", &S::leagueItem);
}

void CrestalCupStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    // Rejects before anything is stored or scheduled. updateUI dereferences crestalCupUserData and
    // activeEntry without asking again and relies on this test.
    const auto* given = data.as<CrestalCupStandingsLoadData>();
    if (!given || !given->crestalCupUserData || !given->crestalCupUserData->activeEntry)
        return loadPromise.reject(std::invalid_argument("There is no cup in which something has changed"));
    // Copied, since afterLoad and didShow still need the data after this call has returned.
    loadData = *given;
    if (const std::string& logo = loadData.crestalCupUserData->activeEntry->logoImageUrl; !logo.empty())
        addLoadDependency(inTime(logoImage->setImageUrl(logo)));
    // Runs as a load dependency, so the league line is filled as part of loading. Without a climb
    // the callback leaves the line untouched.
    addLoadDependency(LeaderboardMatchEndProcessor::climbInLeague(loadData.addedInLeague)
                          .then(this, [this](const std::optional<LeagueClimb>& climb) {
                              if (!climb) return;
                              // The change is the old place minus the new one, so going up is
                              // positive: from 8 to 5 gives 3.
                              leagueItem->showPlace(translate("leagues", "tab.league"),
                                                    divisionNameOf(climb->league.divisionId), climb->now,
                                                    climb->before - climb->now);
                              leagueItem->node().setActive(true);
                          }));
    // The two seconds count from the start of loading, not from the moment the screen is shown.
    callLater(this, scoreSoundDelay, [] { UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn"); });
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupStandingsController::afterLoad() {
    AwaitedScreen::afterLoad();
    updateUI();
}

void CrestalCupStandingsController::didShow() {
    AwaitedScreen::didShow();
    animatePointsEarned();
}

void CrestalCupStandingsController::updateUI() {
    // Safe to dereference because beginLoad has rejected data without a cup.
    const CrestalCupEntry& cup = *loadData.crestalCupUserData->activeEntry;
    // A grant without stats yields default ones here, so the lines still show the current
    // standing.
    const CrestalCupStats stats = statsOf(loadData.rewardGranted.get()).value_or(CrestalCupStats());
    // A player who is new in the table comes from its end.
    const auto climb = [&](std::optional<int> before, int rank) {
        // With no earlier rank in a cohort of 100, the climb is counted from place 100.
        return CrestalCupUtils::climb(before.value_or(cup.cohortSize), rank);
    };
    // The grant of a single stage gets 0 as its overall change, which showPlace hides. The line of
    // the tournament part below still shows its own change.
    const bool isWholeEvent = !dynamic_cast<const TournamentStageRewardGrant*>(loadData.rewardGranted.get());
    crestalCupStandingItem->setItemDefn(translate("crestalCup", "standings-crestalCup-title"), cup.crestalCupScore,
                                        cup.crestalCupRank,
                                        isWholeEvent ? climb(stats.prevRankCrestalCup, cup.crestalCupRank) : 0);
    const bool isBattle = loadData.crestalCupStandingType == CrestalCupType::BATTLE;
    // Picks score and rank of the same part that the title names, so both depend on
    // crestalCupStandingType.
    const auto standing = CrestalCupUtils::standingIn(cup, loadData.crestalCupStandingType);
    standingItem->setItemDefn(
        translate("crestalCup", isBattle ? "standings-royale-title" : "standings-tournament-title"), standing.score,
        standing.rank, climb(stats.prevRankMode, standing.rank));
    resultsSubtitle->setText(
        translate("crestalCup", isBattle ? "standings-title-royale-update" : "standings-title-tournament-update"));
    pointsEarned = stats.score;
    // Starts at 0 because the roll-up begins there, and this stays on screen if no points were
    // earned.
    pointsValueLabel->setText(CrestalCupUtils::crestalCupPointsFormatter(0), Marks::Read);
}

void CrestalCupStandingsController::animatePointsEarned() {
    // Stops a roll-up that is still running, as two of them would write to the same label in turn.
    count.kill();
    if (pointsEarned <= 0) return;
    UISounds::playSfx("UI_CoinRollUp");
    // Counts in floats and cuts off the fraction for display. With 70 points the label passes 35
    // about when the value is between 35 and 36, and it lands on 70 after one second.
    count = tween(this, 0.0f, float(pointsEarned), rollUp, [this](float points) {
                pointsValueLabel->setText(CrestalCupUtils::crestalCupPointsFormatter(int(points)), Marks::Read);
            }).onComplete([] { UISounds::playSfx("sfx_UI_CrsCup_RollupLock"); });
}

}
