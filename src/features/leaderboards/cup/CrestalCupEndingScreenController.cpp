/*
 * Fills the two windows that tell how a cup has ended: a short notice with the player's place, and
 * a results page with a part each for the whole cup, its tournaments and its battles. Both look
 * the cup up among the player's completed entries while loading, the notice by cup id and the page
 * by the reward of its first grant. The page keeps that cup and the one before it, and each part
 * is drawn from these two and the grants. The prizes are claimed when a window begins to show,
 * through a function that is used up by the first call.
 */
#include "features/leaderboards/cup/CrestalCupEndingScreenController.h"

#include "core/tasks/InTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupTimesUpModalController> timesUpClass("CrestalCupTimesUpModalController");
const ComponentClass<CrestalCupEndingScreenController> endingScreenClass("CrestalCupEndingScreenController");

const ViewExample timesUpExample(crestalCupTimesUpModal, [] {
    // Has to come first, because beginLoad() looks for the cup among the player's completed
    // entries.
    takeExampleCups();
    return ViewData(CrestalCupTimesUpLoadData{{}, "cup.crestal.4"});
});
const ViewExample endingExample(crestalCupEndingModal, [] {
    takeExampleCups();
    const auto tournaments = std::make_shared<CrestalCupTournamentRewardGrant>();
    // The fourth example cup lists this reward, which is how beginLoad() finds the cup that
    // belongs to the grant.
    tournaments->crestalCupRewardDefn.id = exampleRewardId;
    tournaments->tournamentTrophyStats = {
        .totalTournaments = 14, .firstPlaceFinishes = 2, .avgFinishPosition = 9.5, .avgScore = 43.2};
    // With no collect function given, the example claims nothing. It has no grant for battles
    // either, so that part shows default figures.
    return ViewData(CrestalCupEndingLoadData{{}, {tournaments}});
});

std::string ofCup(const char* key) { return translate("crestalCup", key); }

}

static void collectInto(PrizeRow& prizes, std::function<Promise<OpenMysteryRewardsLoadData>()>& collect) {
    // The exchange empties the member before the call, so a window that begins to show a second
    // time does not claim again. An empty function counts as false and leaves the prizes
    // untouched.
    if (const auto once = std::exchange(collect, nullptr)) prizes.collect("CLAIM_CUP_PRIZE", once());
}

void CrestalCupTimesUpModalController::describe(Fields<CrestalCupTimesUpModalController>& f) {
    using M = CrestalCupTimesUpModalController;
    f.inherit<UIScreen>();
    f("crestalCupLogo", &M::crestalCupLogo), f("placeLabel", &M::placeLabel), f("cupLabel", &M::cupLabel);
    f("prizes", &M::prizes);
    // The class itself never calls showResults(); it is reached by the name given here, so the
    // name has to stay as the blueprint knows it.
    f.method("showResults", &M::showResults);
}

void CrestalCupTimesUpModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    const auto* given = data.as<CrestalCupTimesUpLoadData>();
    // The notice has nothing to say without a cup, so it fails to load. The results page is more
    // lenient and loads with empty entries.
    if (!given) return loadPromise.reject(std::invalid_argument("There is no cup that has ended"));
    collect = given->collect;
    // The id alone decides. If no completed entry matches, the notice still loads, with its labels
    // and logo as they were.
    for (const CrestalCupEntry& entry : player().crestalCupUserData->completedEntries) {
        if (entry.crestalCupId != given->crestalCupId) continue;
        placeLabel->setText(CrestalCupUtils::placementOrdinalFormatter(entry.crestalCupRank), Marks::Read);
        cupLabel->setText(entry.overallLocalizedCupName());
        // The logo counts towards loading, bounded by inTime(). An entry without an address adds
        // nothing to wait for.
        if (!entry.logoImageUrl.empty()) addLoadDependency(inTime(crestalCupLogo->setImageUrl(entry.logoImageUrl)));
    }
    ChoiceModal::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupTimesUpModalController::beginShow() {
    ChoiceModal::beginShow();
    // Claimed here and not in beginLoad(), so that a notice which fails to load leaves the prizes
    // where they are.
    collectInto(*prizes, collect);
}

void CrestalCupEndingScreenController::describe(Fields<CrestalCupEndingScreenController>& f) {
    using S = CrestalCupEndingScreenController;
    f.inherit<AwaitedScreen>();
    f("badgeImage", &S::badgeImage), f("logoImage", &S::logoImage), f("finalResultsLabel", &S::finalResultsLabel);
    f("pointsValue", &S::pointsValue), f("placementValue", &S::placementValue);
    f("placementChange", &S::placementChange), f("placementChangeValue", &S::placementChangeValue);
    f("statsContent", &S::statsContent);
    f("standingContent", &S::standingContent), f("gamesPlayed", &S::gamesPlayed), f("gamesWon", &S::gamesWon);
    f("averageFinish", &S::averageFinish), f("averagePoints", &S::averagePoints);
    f("royaleStandingItem", &S::royaleStandingItem), f("tournamentStandingItem", &S::tournamentStandingItem);
    f("prizes", &S::prizes);
    // Takes the number of the part as its argument: 0 for the whole cup, 1 for tournaments, 2 for
    // battles.
    f.method("showPart", &S::showPart);
}

void CrestalCupEndingScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    // Data of another type leaves loadData as it is, with no grants unless some were set before;
    // the lookup below is then skipped.
    if (const auto* given = data.as<CrestalCupEndingLoadData>()) loadData = *given;
    if (!loadData.grants.empty()) {
        const auto all = CrestalCupUtils::filterCrestalCupEntries(player().crestalCupUserData->completedEntries);
        // The first grant is enough to find the cup, since the caller passes only grants whose
        // rewards one cup lists.
        const auto its = std::ranges::find_if(all, [&](const CrestalCupEntry& entry) {
            return std::ranges::count(entry.rewardDefnIds, loadData.grants.front()->crestalCupRewardDefn.id) > 0;
        });
        if (its != all.end()) cup = *its;
        // True only if the cup was found and another follows it. With three entries and a match at
        // index 1 the distance is 2, so index 2 becomes the cup before. A match at index 2 gives
        // 1, and no match gives 0; then cupBefore stays empty. This relies on the filtered list
        // putting the earlier cup behind the later one.
        if (all.end() - its > 1) cupBefore = its[1];
    }
    if (!cup.logoImageUrl.empty()) addLoadDependency(inTime(logoImage->setImageUrl(cup.logoImageUrl)));
    // Draws the first part while still loading, so it has to come after cup and cupBefore are set.
    showPart(0);
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupEndingScreenController::beginShow() {
    AwaitedScreen::beginShow();
    UISounds::playSfx("sfx_UI_CrsCup_FinalResults");
    collectInto(*prizes, loadData.collect);
}

// Shared by tournaments and battles, which differ in the wording of the first two cells. Those are
// counts, grouped by thousands; the averages get two decimals.
void CrestalCupEndingScreenController::showStats(const char* played, int games, const char* won, std::int64_t wins,
                                                 double finish, double points) {
    gamesPlayed->setLabel(ofCup(played)), gamesPlayed->setValue(toText(games, NumberFormat::Thousands));
    gamesWon->setLabel(ofCup(won)), gamesWon->setValue(toText(wins, NumberFormat::Thousands));
    averageFinish->setLabel(ofCup("stats-average-finish"));
    averageFinish->setValue(CrestalCupUtils::twoDecimals(finish));
    averagePoints->setLabel(ofCup("stats-average-points"));
    averagePoints->setValue(CrestalCupUtils::twoDecimals(points));
}

// Picks the first grant of the wanted type, or null when the cup has won nothing of that kind. The
// pointer belongs to loadData and is good only as long as its grants are.
template <class Grant>
const Grant* CrestalCupEndingScreenController::grantOf() const {
    for (auto& grant : loadData.grants)
        if (const auto* found = dynamic_cast<const Grant*>(grant.get())) return found;
    return nullptr;
}

// Draws the head that all three parts share. The same part is read from both cups, so a tournament
// rank is compared with a tournament rank and never with an overall one.
void CrestalCupEndingScreenController::showHead(const char* title, CrestalCupType part) {
    const auto standing = CrestalCupUtils::standingIn(cup, part);
    const int rankBefore = CrestalCupUtils::standingIn(cupBefore, part).rank;
    finalResultsLabel->setText(ofCup(title));
    pointsValue->setText(CrestalCupUtils::crestalCupPointsFormatter(standing.score), Marks::Read);
    placementValue->setText(CrestalCupUtils::placementOrdinalFormatter(standing.rank), Marks::Read);
    const int climb = CrestalCupUtils::climb(rankBefore, standing.rank);
    // Without a change of place the whole marker is hidden. Its value is set regardless, so
    // nothing from the part shown before remains in it.
    placementChange->setActive(climb != 0);
    placementChangeValue->setItemDefn(climb);
    badgeImage->setResourceImageDefaultOnFail(standing.badge);
}

// Any number other than 0 and 1 shows the battles. The parts reuse the same head and cells, so
// each one has to set them all again.
void CrestalCupEndingScreenController::showPart(int tab) {
    standingContent->setActive(tab == 0);
    statsContent->setActive(tab != 0);
    if (tab == 0) return showWhole();
    tab == 1 ? showTournaments() : showBattles();
}

void CrestalCupEndingScreenController::showWhole() {
    tournamentStandingItem->setItemDefn(ofCup("standings-tournament-title"), cup.tournamentScore, cup.tournamentRank,
                                        {});
    royaleStandingItem->setItemDefn(ofCup("standings-royale-title"), cup.battleScore, cup.battleRank, {});
    showHead("ending-title-overall", CrestalCupType::OVERALL);
}

void CrestalCupEndingScreenController::showTournaments() {
    const auto* grant = grantOf<CrestalCupTournamentRewardGrant>();
    // A cup without a tournament grant shows default figures here, while the head still takes its
    // score and rank from the cup entry.
    const auto stats = grant ? grant->tournamentTrophyStats : TournamentTrophyStats();
    showStats("stats-tournaments-played", stats.totalTournaments, "stats-tournaments-won", stats.firstPlaceFinishes,
              stats.avgFinishPosition, stats.avgScore);
    showHead("ending-title-tournament", CrestalCupType::TOURNAMENT);
}

void CrestalCupEndingScreenController::showBattles() {
    const auto* grant = grantOf<CrestalCupBattleRewardGrant>();
    // As with the tournaments: no battle grant means default figures, not a hidden part.
    const auto stats = grant ? grant->battleTrophyStats : BattleTrophyStats();
    showStats("stats-royales-played", stats.totalBattles, "stats-royales-won", stats.firstPlaceFinishes,
              stats.avgFinishPosition, stats.avgScore);
    showHead("ending-title-royale", CrestalCupType::BATTLE);
}

}
