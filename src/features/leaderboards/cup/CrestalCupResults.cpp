/*
 * Shows what a player has gained in a cup, both after a single event and when the cup is over.
 * After an event showCupResult checks that the grant counts for the running cup and opens the
 * standings, which fill their rows after loading and count the points up once they are shown. At
 * the end of a cup the two closing windows find it among the completed entries while they load,
 * and collect the prizes when they begin to show. Figures and places are formatted by
 * CrestalCupUtils, so they look alike in each of these windows.
 */
#include "features/leaderboards/cup/CrestalCupResults.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "ui/theme/UISounds.h"
#include "ui/views/LockedWhile.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupStandingItemController> standingItemClass("CrestalCupStandingItemController");
const ComponentClass<CrestalCupTimesUpModalController> timesUpClass("CrestalCupTimesUpModalController");
const ComponentClass<CrestalCupEndingScreenController> endingScreenClass("CrestalCupEndingScreenController");
const ComponentClass<CrestalCupStandingsController> standingsClass("CrestalCupStandingsController");

const ViewExample timesUpExample(crestalCupTimesUpModal, [] {
    // The window looks the cup up in the player's own data, not in its load data, so example cups
    // have to be there before it opens.
    takeExampleCups();
    return ViewData(CrestalCupTimesUpLoadData{{}, "cup.crestal.4"});
});
const ViewExample endingExample(crestalCupEndingModal, [] {
    takeExampleCups();
    const auto tournaments = std::make_shared<CrestalCupTournamentRewardGrant>();
    // The ending screen finds its cup by this reward id.
    tournaments->crestalCupRewardDefn.id = exampleRewardId;
    // Only tournaments have a grant here, so the battle tab of the example shows default
    // statistics.
    tournaments->tournamentTrophyStats = {
        .totalTournaments = 14, .firstPlaceFinishes = 2, .avgFinishPosition = 9.5, .avgScore = 43.2};
    return ViewData(CrestalCupEndingLoadData{{}, {tournaments}});
});
const ViewExample standingsExample(crestalCupStandingsModal, [] {
    const auto grant = std::make_shared<TournamentRewardGrant>();
    grant->crestalCupStats = CrestalCupStats{.score = 70, .prevRankMode = 11, .prevRankCrestalCup = 12};
    return ViewData(CrestalCupStandingsLoadData{{}, CrestalCupType::TOURNAMENT, exampleCups(), grant});
});

// The delay runs from the start of loading, not from the moment the screen is visible.
constexpr Seconds scoreSoundDelay = 2s, rollUp = 1s;

std::string ofCup(const char* key) { return translate("crestalCup", key); }

// Tells two cases apart: a null pointer means the kind of grant has no cup statistics at all, a
// pointer to an empty optional means this one brought none. A null grant gives null too, as
// dynamic_cast passes it through. The result points into the grant and lives no longer than it.
const std::optional<CrestalCupStats>* statsOf(const RewardGrant* grant) {
    if (auto* tournament = dynamic_cast<const TournamentRewardGrant*>(grant)) return &tournament->crestalCupStats;
    if (auto* stage = dynamic_cast<const TournamentStageRewardGrant*>(grant)) return &stage->crestalCupStats;
    if (auto* battle = dynamic_cast<const BattleRewardGrant*>(grant)) return &battle->crestalCupStats;
    return nullptr;
}

}

// A grant from an earlier cup does not count for the running one.
bool hasCupResult(const std::shared_ptr<const RewardGrant>& grant) {
    const auto* stats = statsOf(grant.get());
    const auto& cup = player().crestalCupUserData->activeEntry;
    // Each check guards the next: stats is only set for a grant that exists, and both optionals
    // are tested before they are read. For a player who joined at 12:00, a grant of 11:59 does not
    // count and one of 12:00 does. A grant without a time never counts.
    return stats && *stats && cup && grant->grantTime && *grant->grantTime >= cup->dateJoined;
}

Promise<> showCupResult(const std::shared_ptr<const RewardGrant>& grant, const LeaderboardTrackingInfo& addedInLeague) {
    // Already resolved, so a caller can wait for it in the same way whether or not there is
    // something to show.
    if (!hasCupResult(grant)) return Promise<>::resolved();
    const auto cups = player().crestalCupUserData;
    // hasCupResult has let through only tournaments, their stages and battles, so whatever is not
    // a battle belongs to the tournament part.
    const auto part =
        dynamic_cast<const BattleRewardGrant*>(grant.get()) ? CrestalCupType::BATTLE : CrestalCupType::TOURNAMENT;
    return openAwaited(crestalCupStandingsModal, {{}, part, cups, grant, addedInLeague});
}

void CrestalCupStandingItemController::describe(Fields<CrestalCupStandingItemController>& f) {
    using I = CrestalCupStandingItemController;
    f("titleLabel", &I::titleLabel), f("pointsLabel", &I::pointsLabel), f("placementLabel", &I::placementLabel);
    // Not every layout has this label, which is why showPlace tests it before use.
    f.optional("placementChangeLabel", &I::placementChangeLabel);
}

void CrestalCupStandingItemController::setItemDefn(const std::string& title, std::optional<int> points,
                                                   std::optional<int> placement, std::optional<int> placementChange) {
    // Only the points are turned into text here. A row whose caption is not a number of points
    // calls showPlace itself, as the league row does with the name of a division.
    showPlace(title, CrestalCupUtils::crestalCupPointsFormatter(points), placement, placementChange);
}

void CrestalCupStandingItemController::showPlace(const std::string& title, const std::string& caption,
                                                 std::optional<int> placement, std::optional<int> placementChange) {
    titleLabel->setText(title);
    pointsLabel->setText(caption, Marks::Read);
    placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(placement), Marks::Read);
    if (placementChangeLabel) placementChangeLabel->setItemDefn(placementChange);
}

// --- the end of a cup

// Locked until the server has answered: nobody can close the window before they have seen what they have won.
static void collectInto(PrizeRow& prizes, std::function<Promise<OpenMysteryRewardsLoadData>()>& collect) {
    // The function is taken out before it is called, so showing the window again cannot collect a
    // second time. An empty one means there is nothing to collect, and then no lock is taken.
    if (const auto once = std::exchange(collect, nullptr))
        lockedWhile("CLAIM_CUP_PRIZE", once())
            .then(&prizes, [&prizes](const OpenMysteryRewardsLoadData& won) { prizes.show(won); })
            .ifPossible();
}

void CrestalCupTimesUpModalController::describe(Fields<CrestalCupTimesUpModalController>& f) {
    using M = CrestalCupTimesUpModalController;
    f.inherit<UIScreen>();
    f("crestalCupLogo", &M::crestalCupLogo), f("placeLabel", &M::placeLabel), f("cupLabel", &M::cupLabel);
    f("prizes", &M::prizes);
    f.method("showResults", &M::showResults);
}

void CrestalCupTimesUpModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    const auto* given = data.as<CrestalCupTimesUpLoadData>();
    // Unlike the other two screens here, this one has nothing to show without its load data and
    // refuses to open.
    if (!given) return loadPromise.reject(std::invalid_argument("There is no cup that has ended"));
    collect = given->collect;
    // If no completed cup has the id, the labels keep the text of the layout and the window still
    // loads.
    for (const CrestalCupEntry& entry : player().crestalCupUserData->completedEntries) {
        if (entry.crestalCupId != given->crestalCupId) continue;
        placeLabel->setText(CrestalCupUtils::placementOrdinalFormatter(entry.crestalCupRank), Marks::Read);
        cupLabel->setText(entry.overallLocalizedCupName());
        if (!entry.logoImageUrl.empty())
            addLoadDependency(crestalCupLogo->setImageUrl(entry.logoImageUrl).ifPossible());
    }
    ChoiceModal::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupTimesUpModalController::beginShow() {
    ChoiceModal::beginShow();
    // Collected when the window begins to show and not while it loads, so a window that fails to
    // load claims nothing.
    collectInto(*prizes, collect);
}

void CrestalCupEndingScreenController::describe(Fields<CrestalCupEndingScreenController>& f) {
    using S = CrestalCupEndingScreenController;
    f.inherit<AwaitedScreen>();
    f("badgeImage", &S::badgeImage), f("logoImage", &S::logoImage), f("finalResultsLabel", &S::finalResultsLabel);
    f("pointsValue", &S::pointsValue), f("placementValue", &S::placementValue);
    f("placementChangeValue", &S::placementChangeValue), f("statsContent", &S::statsContent);
    f("standingContent", &S::standingContent), f("gamesPlayed", &S::gamesPlayed), f("gamesWon", &S::gamesWon);
    f("averageFinish", &S::averageFinish), f("averagePoints", &S::averagePoints);
    f("royaleStandingItem", &S::royaleStandingItem), f("tournamentStandingItem", &S::tournamentStandingItem);
    f("prizes", &S::prizes);
    f.method("showPart", &S::showPart);
}

void CrestalCupEndingScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    if (const auto* given = data.as<CrestalCupEndingLoadData>()) loadData = *given;
    // Without a grant there is no way to tell which cup has ended; cup and cupBefore then keep
    // their defaults.
    if (!loadData.grants.empty()) {
        const auto all = CrestalCupUtils::filterCrestalCupEntries(player().crestalCupUserData->completedEntries);
        // The grant does not name its cup, so the search goes by the reward: the cup is the one
        // whose rewards include that of the first grant.
        const auto its = std::ranges::find_if(all, [&](const CrestalCupEntry& entry) {
            return std::ranges::count(entry.rewardDefnIds, loadData.grants.front()->crestalCupRewardDefn.id) > 0;
        });
        if (its != all.end()) cup = *its;
        // The entry that follows is used as the cup before, for comparing places. With cups 4, 3,
        // 2 in the list and a grant of cup 3, cup is 3 and cupBefore is 2; for cup 2 there is no
        // next entry and cupBefore keeps its default. Both are copies, as the list ends with this
        // block.
        if (its != all.end() && its + 1 != all.end()) cupBefore = *(its + 1);
    }
    if (!cup.logoImageUrl.empty()) addLoadDependency(logoImage->setImageUrl(cup.logoImageUrl).ifPossible());
    // Fills the overall tab, and must come after the search because it reads cup and cupBefore.
    showPart(0);
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupEndingScreenController::beginShow() {
    AwaitedScreen::beginShow();
    UISounds::playSfx("sfx_UI_CrsCup_FinalResults");
    collectInto(*prizes, loadData.collect);
}

void CrestalCupEndingScreenController::showStats(const char* played, int games, const char* won, std::int64_t wins,
                                                 double finish, double points) {
    // Whole numbers are written with thousands marks and the two averages with two decimals. The
    // caller picks the words for games and wins; the labels of the averages are the same for
    // tournaments and battles.
    gamesPlayed->setLabel(ofCup(played)), gamesPlayed->setValue(toText(games, NumberFormat::Thousands));
    gamesWon->setLabel(ofCup(won)), gamesWon->setValue(toText(wins, NumberFormat::Thousands));
    averageFinish->setLabel(ofCup("stats-average-finish"));
    averageFinish->setValue(CrestalCupUtils::twoDecimals(finish));
    averagePoints->setLabel(ofCup("stats-average-points"));
    averagePoints->setValue(CrestalCupUtils::twoDecimals(points));
}

template <class Grant>
const Grant* CrestalCupEndingScreenController::grantOf() const {
    // The first grant of the wanted kind counts. The pointer belongs to loadData.grants and is
    // null if there is none, which showPart has to expect.
    for (auto& grant : loadData.grants)
        if (const auto* found = dynamic_cast<const Grant*>(grant.get())) return found;
    return nullptr;
}

void CrestalCupEndingScreenController::showPart(int tab) {
    using namespace CrestalCupUtils;
    using enum CrestalCupType;
    // Tab 1 is the tournaments, tab 2 the battles, and any other number falls back to the whole
    // cup.
    const CrestalCupType part = tab == 1 ? TOURNAMENT : tab == 2 ? BATTLE : OVERALL;
    statsContent->setActive(part == TOURNAMENT || part == BATTLE);
    standingContent->setActive(part == OVERALL);
    // The heading is shared by all tabs, so each branch has to call this, or the figures of the
    // tab before would stay. The old rank goes first into climb: a rank of 30 before and 12 now is
    // climb(30, 12).
    const auto head = [&](const char* results, int points, int rank, int rankBefore, const std::string& badge) {
        finalResultsLabel->setText(ofCup(results));
        pointsValue->setText(crestalCupPointsFormatter(points), Marks::Read);
        placementValue->setText(placementOrdinalFormatter(rank), Marks::Read);
        placementChangeValue->setItemDefn(climb(rankBefore, rank));
        badgeImage->setResourceImageDefaultOnFail(badge).ifPossible();
    };
    if (part == TOURNAMENT) {
        const auto* grant = grantOf<CrestalCupTournamentRewardGrant>();
        // Both parts write into the same four fields. Default statistics replace those of the
        // other tab when this part has no grant.
        const auto stats = grant ? grant->tournamentTrophyStats : TournamentTrophyStats();
        showStats("stats-tournaments-played", stats.totalTournaments, "stats-tournaments-won", stats.firstPlaceFinishes,
                  stats.avgFinishPosition, stats.avgScore);
        head("ending-title-tournament", cup.tournamentScore, cup.tournamentRank, cupBefore.tournamentRank,
             determineTournamentBadgeSprite(cup.tournamentRank));
    } else if (part == BATTLE) {
        const auto* grant = grantOf<CrestalCupBattleRewardGrant>();
        const auto stats = grant ? grant->battleTrophyStats : BattleTrophyStats();
        showStats("stats-royales-played", stats.totalBattles, "stats-royales-won", stats.firstPlaceFinishes,
                  stats.avgFinishPosition, stats.avgScore);
        head("ending-title-royale", cup.battleScore, cup.battleRank, cupBefore.battleRank,
             determineRoyaleBadgeSprite(cup.battleRank));
    } else {
        // The overall tab has no statistics of its own; it lists the two parts instead, without a
        // change of place.
        tournamentStandingItem->setItemDefn(ofCup("standings-tournament-title"), cup.tournamentScore,
                                            cup.tournamentRank, {});
        royaleStandingItem->setItemDefn(ofCup("standings-royale-title"), cup.battleScore, cup.battleRank, {});
        head("ending-title-overall", cup.crestalCupScore, cup.crestalCupRank, cupBefore.crestalCupRank,
             determineCrestalCupBadgeSprite(cup.crestalCupRank, cup.bracket));
    }
}

// --- after a tournament or a battle

void CrestalCupStandingsController::describe(Fields<CrestalCupStandingsController>& f) {
    using S = CrestalCupStandingsController;
    f.inherit<AwaitedScreen>();
    f("logoImage", &S::logoImage), f("pointsValueLabel", &S::pointsValueLabel);
    f("resultsSubtitle", &S::resultsSubtitle), f("standingItem", &S::standingItem);
    f("crestalCupStandingItem", &S::crestalCupStandingItem), f("leagueItem", &S::leagueItem);
}

void CrestalCupStandingsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    if (const auto* given = data.as<CrestalCupStandingsLoadData>()) loadData = *given;
    const auto& cups = loadData.crestalCupUserData;
    if (cups && cups->activeEntry && !cups->activeEntry->logoImageUrl.empty())
        addLoadDependency(logoImage->setImageUrl(cups->activeEntry->logoImageUrl).ifPossible());
    // The screen waits for the league as well. The row is switched on only if there was a climb,
    // and filled before that; otherwise it stays as the layout has it.
    addLoadDependency(LeaderboardMatchEndProcessor::climbInLeague(loadData.addedInLeague)
                          .then(this, [this](const std::optional<LeagueClimb>& climb) {
                              if (!climb) return;
                              leagueItem->showPlace(translate("leagues", "tab.league"),
                                                    divisionNameOf(climb->league.divisionId), climb->now,
                                                    climb->before - climb->now);
                              leagueItem->node().setActive(true);
                          }));
    callLater(this, scoreSoundDelay, [] { UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn"); });
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupStandingsController::afterLoad() {
    AwaitedScreen::afterLoad();
    // Has to run before didShow, because it sets pointsEarned, from which the count takes its end.
    updateUI();
}

void CrestalCupStandingsController::didShow() {
    AwaitedScreen::didShow();
    animatePointsEarned();
}

void CrestalCupStandingsController::updateUI() {
    const CrestalCupType part = loadData.crestalCupStandingType;
    const auto& cups = loadData.crestalCupUserData;
    // Null if the user data or a running cup is missing. The rows are still filled then, with
    // empty figures.
    const CrestalCupEntry* cup = cups && cups->activeEntry ? &*cups->activeEntry : nullptr;
    // A player who is new in the table comes from its end.
    const auto change = [&](std::optional<int> before, int rank) {
        // In a cohort of 50, a player without an earlier rank who is now 12th gets climb(50, 12).
        // Without a cup there is nothing to compare and the change is 0.
        return cup ? CrestalCupUtils::climb(before.value_or(cup->cohortSize), rank) : 0;
    };
    const RewardGrant* grant = loadData.rewardGranted.get();
    const auto* given = statsOf(grant);
    CrestalCupStats stats;
    // If the grant brought no statistics, the defaults stay and the code below needs no further
    // checks.
    if (given && *given) stats = **given;
    // After a single stage the tournament is not over, so the row of the whole cup shows its place
    // with a change of 0. The row of the part further down does show its change.
    const bool isWholeEvent = given && !dynamic_cast<const TournamentStageRewardGrant*>(grant);
    // Takes a pointer to a member, so one check for the missing cup serves every figure read
    // below.
    const auto figure = [&](int CrestalCupEntry::*member) { return cup ? std::optional(cup->*member) : std::nullopt; };
    const int rank = cup ? cup->crestalCupRank : 0;
    crestalCupStandingItem->setItemDefn(ofCup("standings-crestalCup-title"), figure(&CrestalCupEntry::crestalCupScore),
                                        figure(&CrestalCupEntry::crestalCupRank),
                                        isWholeEvent ? change(stats.prevRankCrestalCup, rank) : 0);
    // Any other part shows only the row of the whole cup; pointsEarned is not set, and the labels
    // below stay untouched.
    if (part != CrestalCupType::BATTLE && part != CrestalCupType::TOURNAMENT) return;
    const bool isBattle = part == CrestalCupType::BATTLE;
    const auto rankOfPart = figure(isBattle ? &CrestalCupEntry::battleRank : &CrestalCupEntry::tournamentRank);
    pointsEarned = stats.score;
    // Starts at 0, since the earned points are counted up only when the screen is visible.
    pointsValueLabel->setText(CrestalCupUtils::crestalCupPointsFormatter(0), Marks::Read);
    resultsSubtitle->setText(ofCup(isBattle ? "standings-title-royale-update" : "standings-title-tournament-update"));
    standingItem->setItemDefn(ofCup(isBattle ? "standings-royale-title" : "standings-tournament-title"),
                              figure(isBattle ? &CrestalCupEntry::battleScore : &CrestalCupEntry::tournamentScore),
                              rankOfPart, change(stats.prevRankMode, rankOfPart.value_or(0)));
}

void CrestalCupStandingsController::animatePointsEarned() {
    // Stops a count from an earlier showing, which would write into the same label.
    count.kill();
    // With no points gained the label keeps the 0 from updateUI, and neither sound is played.
    if (pointsEarned <= 0) return;
    UISounds::playSfx("UI_CoinRollUp");
    // The fraction is cut off on the way, so 34.8 appears as 34; the last step reaches the full
    // number, and the closing sound follows it.
    count = tween(this, 0.0f, float(pointsEarned), rollUp, [this](float points) {
                pointsValueLabel->setText(CrestalCupUtils::crestalCupPointsFormatter(int(points)), Marks::Read);
            }).onComplete([] { UISounds::playSfx("sfx_UI_CrsCup_RollupLock"); });
}

}
