/*
 * Fills two leaderboard windows. The challenge window resolves the challenge it is given to its
 * tournament, asks the challenge service for the table, and turns the answer into rows in a fixed
 * order: featured players, ranked entries, then the player's own best round if it is still absent.
 * Each row is built from the challenge, division and player id, so these are stored before the
 * request goes out. The second window only supplies rows to the shared leaders window it derives
 * from.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/LeadersModalController.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/info/TournamentWays.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A player's result, counting only the holes of this stage.
static TournamentLeaderboard::Entry resultOf(const std::string& userId, const MatchScorecard::PlayerScorecard& card,
                                             const TournamentConfigItem::DivisionStageConfig& stage) {
    // A card may hold more or fewer scores than the stage has holes, so strokes and par are both
    // summed over the smaller number. With 18 scores and a stage of 9 holes, 9 count for both.
    const int holes = std::min(stage.numHoles(), int(card.holeScores.size()));
    // The score is relative to par: 33 strokes on holes with a par of 36 give -3. No rank is set
    // here, so rowOf falls back to noRank.
    return {.userId = userId,
            .parScore = card.getStrokesOfHoles(holes) - stage.getParOfHoles(holes),
            .tiebreaker = card.getTiebreaker(),
            .scorecard = card};
}

// The table of a challenge: first the featured players, then everybody who has played it. The player's own best round
// is always there. The window opens with TournamentInfoVipLoadData.
class TournamentChallengeLeadersModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<TournamentInfoVipLoadData>();
        // The lines after the check read given without testing it again, so this lookup must yield
        // nothing for a null challenge.
        const auto event = TournamentUtils::getTournamentOf(given ? given->challenge : nullptr);
        if (!event) throw NonFatalException("There is no challenge whose table could be shown");
        challenge = given->challenge;
        // The table covers the first division only, so the config must have at least one.
        division = {event->config, event->config->divisions.front().divisionType};
        // Without a signed-in user the id is empty. It has to be set before rows are built,
        // because rowOf compares each entry with it.
        player = getService<UserServiceApi>().getUserId().value_or("");
        scrollToUserInList->onScrollToUserInListStarted.subscribe(this,
                                                                  [] { UISounds::playSfx("Golf_UI_StandingsScroll"); });
        addLoadDependency(getService<ChallengeServiceApi>()
                              .getChallengeLeaderboard(challenge->id)
                              .then(this, [this](const std::vector<ChallengeLeaderboardEntry>& entries) {
                                  updateLeaderboardRows(entries);
                              }));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<TournamentChallengeLeadersModalController>& f) {
        using Window = TournamentChallengeLeadersModalController;
        f.inherit<UIScreen>();
        f("scrollRect", &Window::scrollRect), f("list", &Window::list);
        f("scrollToUserInList", &Window::scrollToUserInList), f("nobodyElse", &Window::nobodyElse);
    }

private:
    using Row = std::shared_ptr<TournamentStandingsItemData>;

    // The entries come in the order of their places, so their own ranks are ignored.
    void updateLeaderboardRows(const std::vector<ChallengeLeaderboardEntry>& entries) {
        // The order of the steps matters: addStars inserts at the front, ranks follow the order of
        // the entries, and addPlayer must see the rows before it to know whether the player is
        // among them.
        TournamentStandingsList::Data rows;
        addStars(rows);
        int rank = 0;
        for (const auto& entry : entries)
            rows.push_back(rowOf({.userId = entry.userId,
                                  .rank = ++rank,
                                  .parScore = entry.score,
                                  .tiebreaker = entry.tiebreaker,
                                  .scorecard = entry.scorecard}));
        addPlayer(rows);
        // The first match wins, so a player who is also featured is scrolled to in the featured
        // part. The search needs the finished rows, after addPlayer.
        const auto own = std::ranges::find_if(rows, [](auto& row) { return row->isUserRow; });
        if (own != rows.end()) scrollToUserInList->init(*scrollRect, *own);
        // Shown while the rows are just stars and the player, and also when there are no rows. One
        // entry by another player hides it.
        nobodyElse->setActive(
            std::ranges::all_of(rows, [](auto& row) { return row->isUserRow || row->showVipHighlight; }));
        // The rows are moved away here, so whatever reads them has to come before.
        list->setData(std::move(rows));
    }

    // Takes the entry by value, because it is changed and then moved into the row.
    Row rowOf(TournamentLeaderboard::Entry entry) const {
        auto row = std::make_shared<TournamentStandingsItemData>(TournamentStandingsItemData::playerRow);
        entry.roundFinal = true;
        row->isUserRow = entry.userId == player;
        row->rank = entry.rank.value_or(TournamentStandingsItemData::noRank);
        row->hideEntryStatus = true;
        row->divisionConfig = division;
        row->tournamentConfigItem = division.config;
        row->tournamentId = challenge->id;
        // An index from 0, so a stage of 18 holes gives 17, its last hole.
        row->currentHoleIndex = stage().numHoles() - 1;
        // Comes last, since the move empties the entry whose user id and rank are read above.
        row->entry = std::make_shared<TournamentLeaderboard::Entry>(std::move(entry));
        return row;
    }

    const TournamentConfigItem::DivisionStageConfig& stage() const { return division->stages.front(); }

    // Each star goes in at the front, so the last one in featuredUserResults stands first. They
    // carry no rank and do not shift the ranks of the entries, which start at 1.
    void addStars(TournamentStandingsList::Data& rows) const {
        for (const auto& [userId, results] : challenge->challengeTournament.featuredUserResults) {
            const Row row = rowOf(resultOf(userId, results.scorecard.scorecard, stage()));
            row->hideRank = row->showVipHighlight = row->forceShowScore = true;
            rows.insert(rows.begin(), row);
        }
    }

    // If they are not in there yet.
    void addPlayer(TournamentStandingsList::Data& rows) const {
        // This is the player's own entry, not the downloaded table, so a best round missing from
        // that table still gets a row.
        const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge->id);
        if (!entry || !entry->bestScorecard || std::ranges::any_of(rows, [](auto& row) { return row->isUserRow; }))
            return;
        rows.push_back(rowOf(resultOf(player, *entry->bestScorecard, stage())));
        // The row stands at the end whatever its score, so its position says nothing about a place
        // and the rank is hidden.
        rows.back()->hideRank = rows.back()->forceShowScore = true;
    }

    ChallengePointer challenge;
    DivisionOf<TournamentConfigItem> division;
    std::string player;
    Ref<ScrollView> scrollRect;
    Ref<TournamentStandingsList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<Node> nobodyElse;  // has finished it
};
static const ComponentClass<TournamentChallengeLeadersModalController> challengeLeadersClass(
    "TournamentChallengeLeadersModalController");

class TournamentLeadersModalController final : public LeadersModalController {
    Promise<Rows> ask(LeaderboardSpan span) override {
        return getService<TournamentServiceApi>().getLeaderboard(span).then(
            [](const TournamentLeaderboardResult& board) { return rowsOf(board); });
    }

public:
    static void describe(Fields<TournamentLeadersModalController>& f) { f.inherit<LeadersModalController>(); }
};
static const ComponentClass<TournamentLeadersModalController> tournamentLeadersClass(
    "TournamentLeadersModalController");

}
