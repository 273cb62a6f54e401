/*
 * Builds the list of the club's seasons and loads and fills the pages of a single one: the summary
 * with its graphs, the playoff and final standings, and the challenge titles. gotoClubSeasons
 * loads a season's rules and average points, stores them with the season as shared state, and then
 * opens a page that reads them. Pages that find this state missing load it or fall back to the
 * list. Answers that come too late are recognised by comparing the current page, or the number in
 * standingsRequest, with its value at the time of the request.
 */
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/LockedWhile.h"
#include "ui/views/UIManager.h"

// The seasons of the club, and the pages of one of them.
namespace Game {

// --- all seasons

void ClubsHubScreenController::gotoSeasonsState() {
    if (!userClubInfo) return;
    enter(ScreenState::SeasonsTab, translate("guilds", "title"));
    showSeasonRows();
}

// Rebuilds the list from the club, which must be there. Rows are shared pointers, so a picture
// still on its way for an earlier list fills its old row and does no harm to the new ones.
void ClubsHubScreenController::showSeasonRows() {
    const GuildInfo& club = *userClubInfo;
    clubSeasonDataList.clear();
    // Sorted with the greatest division first, which is the order the header receives them in.
    std::map<GuildSeasonDivision, GuildSeasonHeaderTrophyWidget::HeaderTrophy, std::greater<>> trophies;
    auto add = [&](const Season& season, bool isOngoing) {
        auto row = std::make_shared<ClubSeasonsListItemData>(season, isOngoing);
        // Opens the chosen row, or closes it if it was open. Since each row is compared with the
        // one openSeasonId, opening one closes the others. The sizes change with it, so the list
        // has to be given its data again.
        row->toggle = [this](ClubSeasonsListItemData& chosen) {
            openSeasonId = chosen.isOpen ? "" : chosen.seasonScorecard.guildSeasonId;
            for (auto& each : clubSeasonDataList) {
                each->isOpen = each->seasonScorecard.guildSeasonId == openSeasonId;
                each->setSize(each->isOpen ? ClubSeasonsListItemData::expandedHeight
                                           : ClubSeasonsListItemData::closedHeight);
            }
            seasonsList->setData(clubSeasonDataList);
        };
        row->openSeason = [this](ClubSeasonsListItemData& chosen) {
            const std::string& id = chosen.seasonScorecard.guildSeasonId;
            AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "season-info"}, {"SEASON_ID", id}});
            gotoClubSeasons(id, ScreenState::SeasonDivisionTabClubs);
        };
        row->openChallenges = [this](ClubSeasonsListItemData& chosen) {
            AnalyticsUtils::post(
                "enter-menu",
                {{"MENU", "GUILD"}, {"WHAT", "challenges"}, {"SEASON_ID", chosen.seasonScorecard.guildSeasonId}});
            gotoSeasonChallenge(chosen);
        };
        // Counts trophies by division: three seasons with a trophy in one division make one entry
        // with count 3.
        if (row->hasTrophy) ++trophies[row->divisionShowing].count;
        clubSeasonDataList.push_back(row);
        fetchAward(row);
    };
    if (club.activeSeason) add(*club.activeSeason, true);
    // Gathered as pointers only to walk them backwards: seasons held as A, B, C are listed as C,
    // B, A below the ongoing one. The pointers lead into the club info, so they must not be kept
    // beyond this call.
    std::vector<const Season*> completed;
    for (auto& [id, season] : club.completedSeasons) completed.push_back(&season);
    for (auto season = completed.rbegin(); season != completed.rend(); ++season) add(**season, false);

    noSeasonsText->node().setActive(clubSeasonDataList.empty());
    seasonsList->setData(clubSeasonDataList);
    // Before the player has touched a row, openSeasonId is unset, which passes this test and
    // matches no row, so the first one opens. The value that toggle stores when a row is closed
    // fails the test, so a list that the player closed stays closed. An id that is no longer in
    // the list also opens the first row.
    if (!clubSeasonDataList.empty() && openSeasonId != "") {
        const auto open = std::ranges::find(clubSeasonDataList, openSeasonId.value_or(""),
                                            [](auto& row) { return row->seasonScorecard.guildSeasonId; });
        auto& row = open == clubSeasonDataList.end() ? clubSeasonDataList.front() : *open;
        row->toggle(*row);
    }
    headerTrophyWidget->setupWithTrophies(trophies);
    // Each answer adds its picture to this common copy and hands over the whole map, so earlier
    // pictures are kept. It is shared because the local map is gone by the time they arrive.
    const auto shown = std::make_shared<decltype(trophies)>(trophies);  // their pictures come one by one
    for (auto& [division, trophy] : trophies)
        getService<GuildServiceApi>()
            .getGuildTrophySprite(division)
            .then(this,
                  [this, shown, division](const SpritePointer& sprite) {
                      (*shown)[division].sprite = sprite;
                      headerTrophyWidget->setupWithTrophies(*shown);
                  })
            .ifPossible();
}

// Fetches the season's rules, which tell when it ends, and its award's picture. Each of them fills the row again.
void ClubsHubScreenController::fetchAward(const std::shared_ptr<ClubSeasonsListItemData>& row) {
    auto& clubs = getService<GuildServiceApi>();
    auto refresh = [this, row] {
        // rowOf can give null, when no widget stands for this data. The answer is then just kept
        // in the row's data.
        if (auto* shown = seasonsList->rowOf(*row)) shown->UpdateImmediateData();
    };
    clubs.getGuildSeasonConfigWithGuildSeasonId(row->seasonScorecard.guildSeasonId)
        .then(this,
              [row, refresh](const std::shared_ptr<const GuildSeasonConfig>& config) {
                  row->seasonConfig = config;
                  refresh();
              })
        .ifPossible();
    // Tin gets no award picture. The check stands after the request for the rules, which are
    // needed in that division too.
    if (row->divisionShowing == GuildSeasonDivision::TIN) return;
    (row->hasTrophy ? clubs.getGuildTrophySprite(row->divisionShowing)
                    : clubs.getGuildBannerSprite(row->divisionShowing))
        .then(this,
              [row, refresh](const SpritePointer& sprite) {
                  row->award = sprite;
                  refresh();
              })
        .ifPossible();
}

// --- one season

// Opens a page of one season. This needs the season's rules; without them, a page that is already open stays.
void ClubsHubScreenController::gotoClubSeasons(const std::string& seasonId, ScreenState page) {
    auto& clubs = getService<GuildServiceApi>();
    // Started before the rules are awaited, so the two load side by side. A failure becomes an
    // empty list: the averages are an extra, and only missing rules keep the page from opening.
    const auto averages = clubs.getSeasonScoreSnapshots(seasonId).catchError(
        this, [](const Failure&) { return std::vector<SeasonScoreSnapshot>(); });
    using Config = std::shared_ptr<const GuildSeasonConfig>;
    lockedWhile("CLUB_SEASONS_LOAD", clubs.getGuildSeasonConfigWithGuildSeasonId(seasonId))
        .then(this,
              [this, averages](const Config& config) {
                  // Waits for the averages as well and passes both on as one value, so that the
                  // next step stores them together. The lock covers only the request for the
                  // rules, not this wait.
                  return averages.then(this, [config](const std::vector<SeasonScoreSnapshot>& snapshots) {
                      return std::pair(config, snapshots);
                  });
              })
        .then(this,
              [this, seasonId, page,
               from = currentScreen](const std::pair<Config, std::vector<SeasonScoreSnapshot>>& known) {
                  // from was taken when the request was made. If the page has changed since,
                  // opening the season now would pull the player away from it.
                  if (!userClubInfo || currentScreen != from) return;  // the player has gone elsewhere
                  const auto* season = userClubInfo->getGuildSeasonInstance(seasonId);
                  if (!season) return gotoSeasonsState();
                  seasonInstanceShowing = *season;
                  std::tie(seasonConfigShowing, seasonInstanceShowingAvgPoints) = known;
                  // May open the results of a stage instead; the page asked for is then skipped.
                  if (gotoSeasonStageResultsIfNecessary()) return;
                  page == ScreenState::SeasonDivisionTabClubs ? gotoSeasonSummaryTab() : gotoStandings(page);
              })
        .catchError(this, [this, from = currentScreen](const Failure& failure) {
            // Silent unless the player is still on the list: a season page that is already open
            // keeps what it shows.
            if (currentScreen != from || from != ScreenState::SeasonsTab) return;
            tellFailure(failure);
            gotoSeasonsState();
        });
}

void ClubsHubScreenController::gotoSeasonSummaryTab() {
    if (!seasonInstanceShowing || !seasonConfigShowing) return gotoSeasonsState();
    enter(ScreenState::SeasonDivisionTabClubs, seasonTitle(), [this] { gotoSeasonsState(); });
    updateSeasonCountdown();
    std::vector<std::string> options;
    // The order must match SeasonDivisionGraphOption, because the enum value is used as the index
    // here and the chosen index is cast back in onSeasonPointsDropdown: index 1 is "h2h". The
    // choice lives in a member, so it carries over to the next season opened.
    for (const char* option : {"ovr", "h2h", "tournament", "battle", "mission"})
        options.push_back(translate("guilds", std::string("season-division-graph-") + option + "clubpoints"));
    seasonPointsDropdown->setOptions(options, int(selectedSeasonDivisionGraphOption));
    seasonDivisionGraph->Setup(*seasonInstanceShowing, *seasonConfigShowing);
    showPointsGraph();
}
// Separate from the summary, so that a new choice in the dropdown redraws only this graph. Needs
// the season and the club, which are dereferenced unchecked.
void ClubsHubScreenController::showPointsGraph() {
    seasonPointsGraph->setData({seasonConfigShowing, *seasonInstanceShowing, selectedSeasonDivisionGraphOption,
                                userClubInfo->logo, seasonInstanceShowingAvgPoints});
}
void ClubsHubScreenController::onSeasonPointsDropdown(int value) {
    selectedSeasonDivisionGraphOption = GuildSeasonPointsGraphWidget::SeasonDivisionGraphOption(value);
    showPointsGraph();
}

// Counts down to what ends next, as far as it matters to the page.
void ClubsHubScreenController::updateSeasonCountdown() {
    // Nothing to do without rules or while the countdown cannot be seen. Pages call this after
    // enter, since the choice below depends on currentScreen.
    if (!seasonConfigShowing || screenHidden || !countdown->isActive()) return;
    const auto& config = *seasonConfigShowing;
    const Instant now = TimeUtil::now();
    const bool isBeforePlayoffs = now < config.playoffStart, isBeforeFinals = now < config.finalsStart;
    // Stays null when there is nothing left to wait for; the label then says complete and the time
    // is empty.
    const char* key = nullptr;
    Instant end{};
    auto until = [&](const char* name, Instant instant) { key = name, end = instant; };
    // The page's own start comes first, then whatever the season ends next. Say playoffs start on
    // day 20, finals on day 25 and the season ends on day 28. On day 10 the finals page counts 15
    // days to the finals, while the summary counts 10 to the end of qualifying. On day 22 the
    // playoffs page and the summary count 3 days to the end of the playoffs.
    if (currentScreen == ScreenState::SeasonFinalsTab && isBeforeFinals)
        until("season-finals-start", config.finalsStart);
    else if (currentScreen == ScreenState::SeasonPlayoffsTab && isBeforePlayoffs)
        until("season-playoffs-start", config.playoffStart);
    else if (isBeforePlayoffs)
        until("season-qualifying-ends", config.playoffStart);
    else if (isBeforeFinals)
        until("season-playoffs-end", config.finalsStart);
    else if (now < config.seasonEnd && currentScreen != ScreenState::SeasonPlayoffsTab)
        until("season-finals-end", config.seasonEnd);
    countdownType->setText(key ? translate("guilds", key) : translate("common", "complete-imperative"));
    countdownTime->setText(key ? TimeUtilFormatter::timeRemainingFormat(end - now) : "");
}

// --- playoffs and finals

void ClubsHubScreenController::gotoStandings(ScreenState state) {
    if (!seasonInstanceShowing) return gotoSeasonsState();
    if (!seasonConfigShowing)
        return gotoClubSeasons(seasonInstanceShowing->guildSeasonId, state);  // which comes back here
    // Back goes through returnToScreen, not straight to the list as on the summary: it leads to
    // the initial page if one is set, otherwise to the list.
    enter(state, seasonTitle(), [this] { returnToScreen(); });
    // This and the list read currentScreen to tell playoffs from finals, so they must follow
    // enter.
    updateSeasonCountdown();
    updateAdvancedClubsList();
}

void ClubsHubScreenController::updateAdvancedClubsList() {
    // Gives this request a number, so that answers to earlier ones are dropped. It is raised even
    // if there turns out to be nothing to fetch, or an old answer could still fill the emptied
    // list.
    const int number = ++standingsRequest;
    const bool arePlayoffs = currentScreen == ScreenState::SeasonPlayoffsTab;
    noAdvancedDataText->node().setActive(false);
    const auto& cohort = seasonInstanceShowing->cohortData;
    if (!cohort) {
        advancedClubList->setData({});
        return showNoStandings(false);
    }
    const auto* bracket =
        seasonConfigShowing ? seasonConfigShowing->bracketConfigs.brackets.get(cohort->division) : nullptr;
    // How many clubs go on to the finals. 0 means that no line is drawn, which is the case on the
    // finals page and without a bracket for the division.
    const int cut = arePlayoffs && bracket ? bracket->finalsCohortSize : 0;
    getService<GuildServiceApi>()
        .getGuildSeasonCohortLeaderboard(cohort->guildSeasonCohortId,
                                         arePlayoffs ? GuildSeasonStage::PLAYOFFS : GuildSeasonStage::FINALS)
        .then(this,
              [this, number, cut, table = cohort->guildSeasonCohortId + (arePlayoffs ? ".playoffs" : ".finals")](
                  std::vector<GuildSeasonCohort::LeaderboardEntry> entries) {
                  // Besides a newer request, the player may have left the club meanwhile, and the
                  // rows below need both the club and the season.
                  if (number != standingsRequest || !userClubInfo || !seasonInstanceShowing) return;
                  // Clubs with the same rank keep the order in which they came.
                  std::ranges::stable_sort(entries, {}, &GuildSeasonCohort::LeaderboardEntry::rank);
                  ClubOverviewList::Data rows;
                  for (auto& entry : entries) {
                      auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
                      row.rank = entry.rank, row.guildId = entry.guildId, row.guildPoints = entry.points;
                      // The size already counts the new row: the first row gives false, the second
                      // true.
                      row.isOddRow = rows.size() % 2 == 0;
                      row.isUserGuild = entry.guildId == userClubInfo->id;
                      row.clubPointSortType = ClubPointSortTypes::currentSeason;
                      row.seasonId = seasonInstanceShowing->guildSeasonId;
                      row.onClickAction = [this](auto& club, auto sortType, auto& seasonId) {
                          onOpenClub(club, sortType, seasonId);
                      };
                  }
                  std::vector<PlacesBefore::Place> places;
                  for (auto& row : rows) places.push_back({row->guildId, row->rank.value_or(0), row->rankMovement});
                  // Has to run before the dividing line is inserted, as that row stands for no
                  // club. The table name ends in the stage, so places in the playoffs are not
                  // compared with places in the finals.
                  placesBefore.mark("clubs", table, places);
                  // Draws the line only with clubs on either side of it. With a cut of 4 and 10
                  // clubs it goes in at index 4, between the fourth and the fifth; with just 4
                  // clubs there is none.
                  if (cut > 0 && cut < int(rows.size())) {
                      auto line = std::make_shared<ClubOverviewItemData>("ClubDividerRow");
                      line->isDividerRow = true;
                      line->dividerTitle = translate("guilds", "season-finals-cutoff-label");
                      rows.insert(rows.begin() + cut, line);
                  }
                  // Noted before the rows are moved into the list, since rows must not be relied
                  // on afterwards.
                  const bool isEmpty = rows.empty();
                  advancedClubList->setData(std::move(rows));
                  advancedClubList->jumpTo([](auto& row) { return row.isUserGuild; });
                  if (isEmpty) showNoStandings(false);
              })
        .catchError(this, [this, number](const Failure&) {
            // A failed older request must not empty the list that a newer one has filled.
            if (number != standingsRequest) return;
            advancedClubList->setData({});
            showNoStandings(true);
        });
}

// Explains an empty list. It shows a waiting text, then asks whether the club missed the stage.
// After a failed request, or without rules, it settles at once for the general text.
void ClubsHubScreenController::showNoStandings(bool hasFailed) {
    const bool areFinals = currentScreen == ScreenState::SeasonFinalsTab;
    const std::string prefix = areFinals ? "season-finals-" : "season-playoffs-";
    auto tell = [this](const std::string& key) { noAdvancedDataText->setText(translate("guilds", key)); };
    noAdvancedDataText->node().setActive(true);
    noAdvancedDataText->setText(translate("common", "retrieving"));
    if (hasFailed || !seasonConfigShowing) return tell("season-no-recent-activity");
    const auto stage = seasonConfigShowing->getCurrentSeasonState();
    getService<GuildServiceApi>()
        .hasMissedStage(*seasonInstanceShowing, stage)
        .then(this,
              [=, number = standingsRequest, this](bool hasMissed) {
                  if (number != standingsRequest) return;
                  const auto own = areFinals ? GuildSeasonStage::FINALS : GuildSeasonStage::PLAYOFFS;
                  // Having missed the stage outweighs the rest. Otherwise the finals page says
                  // season-finals-not-started during the regular season, the general text during
                  // the finals, and season-finals-ended after the season.
                  tell(hasMissed                               ? prefix + "not-qualified"
                       : stage == own                          ? "season-no-recent-activity"
                       : stage == GuildSeasonStage::END_SEASON ? prefix + "ended"
                                                               : prefix + "not-started");
              })
        .catchError(this, [tell](const Failure&) { tell("season-no-recent-activity"); });
}

// --- titles and boards

void ClubsHubScreenController::gotoSeasonChallenge(const ClubSeasonsListItemData& row) {
    enter(ScreenState::SeasonChallenges, translate("guilds", "club-challenges"), [this] { gotoSeasonsState(); });
    // The row's rules may still be null here, as fetchAward fills them in later. The callback
    // therefore keeps only the season's id, and openChallenge asks for the rules itself.
    challengeRowsWidget->setup(
        row.titleUsers(), row.seasonConfig.get(), *userClubInfo,
        [this, id = row.seasonScorecard.guildSeasonId](GuildSeasonTitle type, const std::string& holder) {
            openChallenge(id, type, holder);
        });
}

// Needs the season's rules, which may not have been there when the list was made.
void ClubsHubScreenController::openChallenge(const std::string& seasonId, GuildSeasonTitle type,
                                             const std::string& holder) {
    using Config = std::shared_ptr<const GuildSeasonConfig>;
    lockedWhile("CLUB_CHALLENGE_LOAD", getService<GuildServiceApi>().getGuildSeasonConfigWithGuildSeasonId(seasonId))
        .then(this,
              [this, seasonId, type, holder](const Config& config) {
                  // Thrown inside the chain, so it ends in the same tellFailure as a failed
                  // request. The window's promise is returned for the same reason: a failure to
                  // load it is reported there too.
                  if (!userClubInfo) throw NonFatalException("The player has left the club");
                  return loadWindow(clubChallengeLeaderboard, {type, userClubInfo, config, seasonId, holder});
              })
        .catchError(tellFailure);
}

// Needs the club and the season, which are dereferenced unchecked. A club chosen on the board is
// passed on to the house by onOpenClub.
void ClubsHubScreenController::openDivisionBoard() {
    openWindow(
        clubDivisionRankLeaderboard,
        {userClubInfo->id, seasonInstanceShowing->guildSeasonId, seasonInstanceShowing->division, seasonConfigShowing,
         [this](auto& club, auto sortType, auto& seasonId) { onOpenClub(club, sortType, seasonId); }});
}
void ClubsHubScreenController::onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType,
                                          const std::string& seasonId) {
    house->onOpenClub(club, sortType, seasonId);
}

}
