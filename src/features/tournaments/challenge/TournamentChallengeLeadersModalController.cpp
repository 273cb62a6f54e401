#include "features/tournaments/challenge/TournamentChallengeLeadersModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/challenge/OpenChallenge.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<TournamentChallengeLeadersModalController> challengeLeadersClass(
    "TournamentChallengeLeadersModalController");

void TournamentChallengeLeadersModalController::describe(Fields<TournamentChallengeLeadersModalController>& f) {
    using Window = TournamentChallengeLeadersModalController;
    f.inherit<UIScreen>();
    f("scrollRect", &Window::scrollRect), f("list", &Window::list);
    f("scrollToUserInList", &Window::scrollToUserInList);
}

void TournamentChallengeLeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                          const ViewData& restoreState) {
    const auto* given = data.as<TournamentInfoVipLoadData>();
    const auto event = TournamentUtils::getTournamentOf(given ? given->challenge : nullptr);
    if (!event) throw NonFatalException("There is no challenge whose table could be shown");
    challenge = given->challenge;
    division = {event->config, event->config->divisions.front().divisionType};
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

// The entries come in the order of their places, so their own ranks are ignored.
void TournamentChallengeLeadersModalController::updateLeaderboardRows(
    const std::vector<ChallengeLeaderboardEntry>& entries) {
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
    const auto own = std::ranges::find_if(rows, [](auto& row) { return row->isUserRow; });
    if (own != rows.end()) scrollToUserInList->init(*scrollRect, *own);
    list->setData(std::move(rows));
}

TournamentChallengeLeadersModalController::Row TournamentChallengeLeadersModalController::rowOf(
    TournamentLeaderboard::Entry entry) const {
    auto row = std::make_shared<TournamentStandingsItemData>(TournamentStandingsItemData::playerRow);
    entry.roundFinal = true;
    row->isUserRow = entry.userId == player;
    row->rank = entry.rank.value_or(TournamentStandingsItemData::noRank);
    row->hideEntryStatus = true;
    row->divisionConfig = division;
    row->tournamentConfigItem = division.config;
    row->tournamentId = challenge->id;
    row->currentHoleIndex = stage().numHoles() - 1;
    row->entry = std::make_shared<TournamentLeaderboard::Entry>(std::move(entry));
    return row;
}

// A player's result, counting only the holes of this stage.
static TournamentLeaderboard::Entry resultOf(const std::string& userId, const MatchScorecard::PlayerScorecard& card,
                                             const TournamentConfigItem::DivisionStageConfig& stage) {
    const int holes = std::min(stage.numHoles(), int(card.holeScores.size()));
    return {.userId = userId,
            .parScore = card.getStrokesOfHoles(holes) - stage.getParOfHoles(holes),
            .tiebreaker = card.getTiebreaker(),
            .scorecard = card};
}

void TournamentChallengeLeadersModalController::addStars(TournamentStandingsList::Data& rows) const {
    for (const auto& [userId, results] : challenge->challengeTournament.featuredUserResults) {
        const Row row = rowOf(resultOf(userId, results.scorecard.scorecard, stage()));
        row->hideRank = row->showVipHighlight = row->forceShowScore = true;
        rows.insert(rows.begin(), row);
    }
}

void TournamentChallengeLeadersModalController::addPlayer(TournamentStandingsList::Data& rows) const {
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge->id);
    if (!entry || !entry->bestScorecard || std::ranges::any_of(rows, [](auto& row) { return row->isUserRow; })) return;
    rows.push_back(rowOf(resultOf(player, *entry->bestScorecard, stage())));
    rows.back()->hideRank = rows.back()->forceShowScore = true;
}

}
