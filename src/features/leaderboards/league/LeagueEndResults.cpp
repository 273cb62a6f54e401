/*
 * Tells a returning player how a league has ended and hands out the prizes. processRewards gathers
 * the waiting league grants in one shared EndedLeague, and show opens the window with a function
 * that claims them. The window loads the final table and calls that function from beginShow, so
 * the claim does not start while it is still loading. After the window has closed, the promise
 * kept in EndedLeague tells processRewards whether the claim still has to be made.
 */
#include "features/leaderboards/league/LeagueEndResults.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/store/LateBag.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "ui/theme/UISounds.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<LeagueEndResultsModalController> leagueEndClass("LeagueEndResultsModalController");

// Goes from division 3 to 4 and leaves collect empty, so opening the example claims nothing.
const ViewExample leagueEndExample(leagueEndResultsModal, [] {
    return ViewData(LeagueEndResultsLoadData{{}, {.divisionId = 3}, 4});
});

// How many divisions lie between the two; above 0 when the second one is the higher one.
int climbFrom(int oldDivision, int newDivision) {
    auto& leagues = getService<LeagueServiceApi>();
    // Compares positions in the list of divisions and not the ids themselves, so ids need not be
    // consecutive: positions 2 and 3 give a climb of 1.
    const auto placeOf = [&](int id) { return leagues.getDivisionIndex(leagues.getDivisionById(id)); };
    return placeOf(newDivision) - placeOf(oldDivision);
}
std::string verdict(int climb) {
    return translate("leagues", climb > 0   ? "results.promoted"
                                : climb < 0 ? "results.relegated"
                                            : "results.unchanged-rank");
}
void soundOf(int climb) {
    // An unchanged division has a climb of 0 and stays silent.
    if (climb) UISounds::playSfx(climb > 0 ? "Golf_UI_Promoted" : "Golf_UI_Demoted");
}

// The rank counts from 1 and must lie within the table, as it also picks the entry. A rank that
// wins no bag is sent as "None".
void tellResult(const LeagueUserData::Entry& league, const LeagueLeaderboard& table, int rank) {
    const auto bags = getService<LeagueServiceApi>().getMysteryBagsForRanks(table.divisionId);
    const BagType* bag = bags.get(rank);
    AnalyticsUtils::post("league-results", {{"COIN_TOTAL", table.entries[std::size_t(rank) - 1].coins},
                                            {"PLAYER_RANK", rank},
                                            {"LEAGUE_DIVISION", league.divisionId},
                                            {"AWARD", bag ? std::string(enumText(*bag)) : "None"}});
}

}

void LeagueEndResultsModalController::describe(Fields<LeagueEndResultsModalController>& f) {
    using M = LeagueEndResultsModalController;
    f.inherit<AwaitedScreen>();
    f("leagueResultsTitleLabel", &M::leagueResultsTitleLabel), f("divisionNameLabel", &M::divisionNameLabel);
    f("placeLabel", &M::placeLabel), f("divisionImage", &M::divisionImage), f("prizes", &M::prizes);
    f("tableButton", &M::tableButton);
    f.method("showTable", &M::showTable);
}

void LeagueEndResultsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    const auto* league = data.as<LeagueEndResultsLoadData>();
    // Stops before any field is filled, since a window without a result has nothing to tell.
    if (!league) return loadPromise.reject(std::invalid_argument("There is no result to show"));
    endedLeague = league->previousLeagueEntry;
    const LeagueDivisionDefn& division = getService<LeagueServiceApi>().getDivisionById(league->newDivisionId);
    climb = climbFrom(endedLeague.divisionId, division.id);
    leagueResultsTitleLabel->setText(verdict(climb));
    divisionNameLabel->setText(division.getDivisionName());
    showDivision(*divisionImage, division.id);
    // Only stored here; calling it already would claim the prizes for a window that may not open.
    collect = league->collect;
    // Without the table the window opens all the same.
    addLoadDependency(getService<LeagueServiceApi>()
                          .getLeagueLeaderboard(endedLeague.leagueId)
                          .then(this, [this](const LeagueLeaderboard& table) { showPlace(table); })
                          .catchError(reportFailure));
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

// Runs when the table has arrived. Label and button are switched on only after the player has been
// found, so showTable has a table to pass on.
void LeagueEndResultsModalController::showPlace(const LeagueLeaderboard& table) {
    const auto index = table.indexOf(player().id);
    if (!index) throw std::runtime_error("The player is not in their league's table");
    finalTable = table;
    placeLabel->setText(translate("leagues", "results.place",
                                  {{"rank", toOrdinal(*index + 1, NumberFormat::Thousands)},
                                   {"division", divisionNameOf(endedLeague.divisionId)}}));
    placeLabel->node().setActive(true);
    tableButton->setActive(true);
    tellResult(endedLeague, table, *index + 1);
}

// The -1 stands where the window after a match passes the rank before it; here there is no earlier
// place to start from.
void LeagueEndResultsModalController::showTable() { openWindow(standingsModal, {{}, endedLeague, -1, finalTable}); }

void LeagueEndResultsModalController::beginShow() {
    soundOf(climb);
    AwaitedScreen::beginShow();
    // Emptying the member before the call keeps a second showing from claiming again.
    if (const auto once = std::exchange(collect, nullptr)) prizes->collect("CLAIM_LEAGUE_PRIZE", once());
}

namespace {

constexpr Seconds beforeTheResult = 2s;

// Shared by the window's function and the steps after it, so it outlives processRewards, which
// returns long before the window closes.
struct EndedLeague {
    std::optional<LeagueUserData::Entry> entry;  // none when the document does not know the league any more
    int newDivisionId = 1;
    std::shared_ptr<LeagueRewardGrant> grant;
    std::vector<std::int64_t> ids;                              // also from older leagues that nobody has collected
    std::optional<Promise<OpenMysteryRewardsLoadData>> prizes;  // from when they are collected
};
using EndedLeaguePointer = std::shared_ptr<EndedLeague>;

// The current league is the fallback, for a reward whose league has not yet moved to the finished
// ones.
std::optional<LeagueUserData::Entry> entryOf(const LeagueUserData& leagues, const std::string& leagueId) {
    for (auto& entry : leagues.previousLeagues)
        if (entry.leagueId == leagueId) return entry;
    if (leagues.currentLeague && leagues.currentLeague->leagueId == leagueId) return leagues.currentLeague;
    return std::nullopt;
}

// The result stays between 1 and the highest division: with five divisions, promotion from 3 gives
// 4 and from 5 gives 5.
int divisionAfter(int division, LeagueProgression progression) {
    if (progression == LeagueProgression::RELEGATE) return std::max(1, division - 1);
    if (progression == LeagueProgression::PROMOTE)
        return std::min(division + 1, getService<LeagueServiceApi>().getMaxDivisions());
    return division;
}

Promise<> pause(Seconds time) {
    const Promise<> over("a pause");
    callLater(UIManager::instance(), time, [over] { over.resolve(); }).onRealTime();
    return over;
}

// Sends the claim for all gathered ids, but fills the bag for the last grant alone. Each call
// makes a new claim and replaces the stored promise, so callers must check that one first.
Promise<OpenMysteryRewardsLoadData> collect(const EndedLeaguePointer& ended) {
    const auto& rewardIds = ended->grant->leagueRewardDefn.rewardIds;
    // Put together before the claim goes out, so the clubs and balls listed are those owned until
    // then. A grant without reward ids gets a bronze bag.
    OpenMysteryRewardsLoadData bag{
        .mysteryBagType = rewardIds.empty() ? BagType::bronze : getBagTypeFromRewardId(rewardIds[0]),
        .previousUserClubAndBallIds = player().inventory->getExistingClubAndBallIds(),
        .locationOpened = "leaderboard",
        .rewardSource = "league"};
    ended->prizes =
        getService<RewardServiceApi>()
            .claimGlobalRewardGrants(ended->ids, GrantReason::leagueComplete)
            .then(detached([bag, shown = ended->grant->grantId](const std::vector<ClaimedRewardGrant>& claimed) {
                // A copy, because the captured bag is constant inside the handler.
                OpenMysteryRewardsLoadData won = bag;
                const auto own = std::ranges::find(claimed, shown, &ClaimedRewardGrant::grantId);
                if (own != claimed.end()) won.rewardedItems = {own->rewardedItem};
                return won;
            }));
    return *ended->prizes;
}

// The prizes wait until the window is there: a game that ends before that tells it all at its next start.
Promise<> show(const EndedLeaguePointer& ended) {
    // Resolving at once leaves prizes unset, and processRewards then collects them without this
    // window.
    if (!ended->entry) return Promise<>::resolved();
    return pause(beforeTheResult).then(detached([ended] {
        // The function holds the shared pointer, which keeps the grant and its ids alive as long
        // as the window may ask for them.
        return openAwaited(leagueEndResultsModal,
                           {{}, *ended->entry, ended->newDivisionId, [ended] { return collect(ended); }});
    }));
}

}

Promise<> LeaderboardRewardsProcessor::processRewards() {
    const User& user = player();
    const auto ended = std::make_shared<EndedLeague>();
    for (auto& grant : user.rewards->rewardsToClaim)
        if (auto ofLeague = std::dynamic_pointer_cast<LeagueRewardGrant>(grant)) {
            ended->ids.push_back(ofLeague->grantId);
            // Each league grant replaces the one before, so the last in the list is shown, while
            // the ids of the earlier ones stay in the claim.
            ended->grant = std::move(ofLeague);
        }
    if (!ended->grant) return Promise<>::resolved();
    const LeagueRewardDefn& result = ended->grant->leagueRewardDefn;
    ended->entry = entryOf(*user.leagueUserData, result.leagueId);
    if (ended->entry) ended->newDivisionId = divisionAfter(ended->entry->divisionId, result.progression);
    return show(ended).then(detached([ended] {
        // A claim that is still under way counts as made, since it is not rejected. If none was
        // started, or it was rejected, the line below claims and shows the bag on its own; should
        // that fail too, the caller gets the rejection.
        if (ended->prizes && !ended->prizes->isRejected()) return Promise<>::resolved();
        return showOnceWon(collect(ended));
    }));
}

}
