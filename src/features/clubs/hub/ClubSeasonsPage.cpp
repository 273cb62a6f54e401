#include "features/clubs/hub/ClubSeasonsPage.h"

#include <ranges>

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubAward.h"

namespace Game {

static const ComponentClass<ClubSeasonsPage> clubSeasonsPageClass("ClubSeasonsPage");

void ClubSeasonsPage::describe(Fields<ClubSeasonsPage>& f) {
    f("seasonsList", &ClubSeasonsPage::seasonsList), f("noSeasonsText", &ClubSeasonsPage::noSeasonsText);
    f("headerTrophyWidget", &ClubSeasonsPage::headerTrophyWidget);
}

void ClubSeasonsPage::show(const GuildInfo& club) {
    rows.clear();
    if (club.activeSeason) add(*club.activeSeason, true);
    for (auto& [id, season] : club.completedSeasons | std::views::reverse) add(season, false);

    noSeasonsText->setActive(rows.empty());
    const auto isOpen = [this](auto& row) { return row->seasonScorecard.guildSeasonId == openSeasonId; };
    const bool opensFirst = !rows.empty() && openSeasonId != "" && std::ranges::none_of(rows, isOpen);
    open(opensFirst ? rows.front()->seasonScorecard.guildSeasonId : openSeasonId);
    GuildSeasonHeaderTrophyWidget::Counts trophies;
    for (auto& row : rows)
        if (row->hasTrophy) ++trophies[row->divisionShowing];
    headerTrophyWidget->setupWithTrophies(trophies);
}

void ClubSeasonsPage::add(const GuildInfo::GuildSeasonInstance& season, bool isOngoing) {
    rows.push_back(std::make_shared<Row>(season, isOngoing));
    fetchAward(rows.back());
}

static void report(const char* what, const std::string& seasonId) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", what}, {"SEASON_ID", seasonId}});
}
void ClubSeasonsPage::openSeason(const Row& row) {
    report("season-info", row.seasonScorecard.guildSeasonId);
    node().findAbove<ClubsHubScreenController>()->gotoClubSeasons(row.seasonScorecard.guildSeasonId);
}
void ClubSeasonsPage::openChallenges(const Row& row) {
    report("challenges", row.seasonScorecard.guildSeasonId);
    node().findAbove<ClubsHubScreenController>()->gotoSeasonChallenge(row);
}

void ClubSeasonsPage::open(std::optional<std::string> seasonId) {
    openSeasonId = std::move(seasonId);
    for (auto& row : rows) {
        row->isOpen = row->seasonScorecard.guildSeasonId == openSeasonId;
        row->setSize(row->isOpen ? Row::expandedHeight : Row::closedHeight);
    }
    seasonsList->setData(rows);
}

// Fetches the season's rules, which tell when it ends, and its award's picture. Each of them fills the row again.
void ClubSeasonsPage::fetchAward(const std::shared_ptr<Row>& row) {
    auto refresh = [this, row] {
        if (auto* shown = seasonsList->rowOf(*row)) shown->UpdateImmediateData();
    };
    getService<GuildServiceApi>()
        .getGuildSeasonConfigWithGuildSeasonId(row->seasonScorecard.guildSeasonId)
        .then(this,
              [row, refresh](const std::shared_ptr<const GuildSeasonConfig>& config) {
                  row->seasonConfig = config;
                  refresh();
              })
        .ifPossible();
    if (row->divisionShowing == GuildSeasonDivision::TIN) return;
    ClubAward{row->divisionShowing, row->hasTrophy}
        .picture()
        .then(this,
              [row, refresh](const SpritePointer& sprite) {
                  row->award = sprite;
                  refresh();
              })
        .ifPossible();
}

}
