/*
 * Shows a club's recap: the clubs it competes with and the members who gained points since a
 * snapshot. setData is the entry point. It stores the club, season and tap action first, because
 * showClubs reads them when the ranking arrives later. The ranking comes from the cohort's board
 * if the club has a cohort, otherwise from the season's leaderboard, and both are brought into the
 * same entry type. The members' gains need no request and are shown at once.
 */
#include "features/clubs/season/GuildRecapWidget.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

namespace {
const ComponentClass<ClubRecapPlayerActivityListItem> recapActivityClass("ClubRecapPlayerActivityListItem");
const ComponentClass<GuildRecapWidget> recapWidgetClass("GuildRecapWidget");
}

void ClubRecapPlayerActivityListItem::describe(Fields<ClubRecapPlayerActivityListItem>& f) {
    using C = ClubRecapPlayerActivityListItem;
    f("nameField", &C::nameField), f("pointsField", &C::pointsField), f("profilePic", &C::profilePic);
}
void ClubRecapPlayerActivityListItem::Setup(const std::string& userId, std::int64_t points) {
    pointsField->setText("+" + wholePoints(points));
    showPlayer(*profilePic, nameField, userId);
}

void GuildRecapWidget::describe(Fields<GuildRecapWidget>& f) {
    using C = GuildRecapWidget;
    f("seasonNameLabel", &C::seasonNameLabel), f("seasonDivisionLabel", &C::seasonDivisionLabel);
    f("scrollViewTitleLabel", &C::scrollViewTitleLabel), f("emptyRankingActivity", &C::emptyRankingActivity);
    f("noRecentActivity", &C::noRecentActivity), f("clubRanksList", &C::clubRanksList);
    f("clubRecapPlayerActivityItems", &C::clubRecapPlayerActivityItems);
}

void GuildRecapWidget::setData(const GuildSnapshot& snapshot, const GuildInfo& club,
                               const GuildInfo::GuildSeasonInstance& season, const GuildSeasonConfig& config,
                               const ClubOverviewItemData::ClickAction& action) {
    ownClub = club.id, seasonId = season.guildSeasonId, rowAction = action;
    seasonNameLabel->setText(season.localizedSeasonTitle());
    // Hidden while the request is under way; showClubs decides once the answer is there.
    emptyRankingActivity->setActive(false);
    auto& clubs = getService<GuildServiceApi>();
    using Entries = std::vector<GuildSeasonCohort::LeaderboardEntry>;
    Promise<Entries> board;
    if (season.cohortData) {
        // The finals board is used from the very moment of finalsStart, the playoffs board before
        // it.
        const bool areFinals = config.finalsStart <= TimeUtil::now();
        seasonDivisionLabel->setText(divisionName(season.cohortData->division));
        scrollViewTitleLabel->setText(
            translate("guilds", areFinals ? "recap-scroll-title-finals" : "recap-scroll-title-playoffs"));
        board = clubs.getGuildSeasonCohortLeaderboard(
            season.cohortData->guildSeasonCohortId, areFinals ? GuildSeasonStage::FINALS : GuildSeasonStage::PLAYOFFS);
    } else {
        // Without a cohort, a club counts as TIN once any stage has been processed; before that
        // the scorecard's division holds.
        seasonDivisionLabel->setText(
            divisionName(season.stagesProcessedThrough ? GuildSeasonDivision::TIN : season.division));
        scrollViewTitleLabel->setText(translate("guilds", "recap-scroll-title-globals"));
        board = clubs.getGuildLeaderboard(LeaderboardScope::SEASON, seasonId, club.id)
                    .then(this, [](const GuildLeaderboardResult& result) {
                        Entries entries;
                        // The top clubs and those around the own club can overlap, so a club is
                        // added only if its id is not yet in the list. Top places 1 to 3 and local
                        // places 3 to 5 give five entries, with place 3 taken from the top part.
                        for (auto* part : {&result.topEntries, &result.userLocalEntries})
                            for (auto& entry : *part)
                                if (!std::ranges::count(entries, entry.guildId,
                                                        &GuildSeasonCohort::LeaderboardEntry::guildId))
                                    entries.push_back({entry.guildId, entry.rowData.clubPoints, entry.rank});
                        return entries;
                    });
    }
    // A failed request is shown like an empty ranking.
    board.then(this, [this](const Entries& entries) { showClubs(entries); }).catchError(this, [this](const Failure&) {
        showClubs({});
    });

    std::vector<std::pair<std::int64_t, std::string>> gains;
    // The gain is the member's points in the season now minus those in the snapshot: 120 now and
    // 90 then give 30, shown as "+30". Members with no gain or a loss are left out, as are those
    // who are not in the snapshot.
    for (auto& member : snapshot.members)
        if (const std::int64_t gain = season.getClubPointsForUser(member.id) - member.points; gain > 0)
            gains.emplace_back(gain, member.id);
    // Largest gain first; members with equal gains keep the order of the snapshot.
    std::ranges::stable_sort(gains, std::greater<>(), [](auto& each) { return each.first; });
    noRecentActivity->setActive(gains.empty());
    // The number of row widgets is fixed, so it limits how many members appear. With five rows and
    // three gains the last two rows are hidden; with eight gains the three smallest are not shown.
    for (std::size_t i = 0; i < clubRecapPlayerActivityItems.size(); ++i) {
        auto& row = *clubRecapPlayerActivityItems[i];
        row.node().setActive(i < gains.size());
        if (i < gains.size()) row.Setup(gains[i].second, gains[i].first);
    }
}

void GuildRecapWidget::showClubs(const std::vector<GuildSeasonCohort::LeaderboardEntry>& entries) {
    ClubOverviewList::Data rows;
    for (auto& entry : entries) {
        auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
        row.rank = entry.rank, row.guildId = entry.guildId, row.guildPoints = entry.points;
        row.isUserGuild = entry.guildId == ownClub;
        row.showLastDivisionColumn = false;
        row.clubPointSortType = ClubPointSortTypes::currentSeason, row.seasonId = seasonId;
        row.onClickAction = rowAction;
    }
    // The rank is dereferenced here, which works because the loop above has set it for every row.
    // Clubs with the same rank keep the order in which they came.
    std::ranges::stable_sort(rows, {}, [](auto& row) { return *row->rank; });
    // Done after sorting, since the stripes follow the final position. Counting starts at 0, so
    // the first row is an odd one.
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->isOddRow = i % 2 == 0;
    // Has to read rows before they are moved into the list below.
    emptyRankingActivity->setActive(rows.empty());
    showLeftOutPlaces(rows);
    clubRanksList->setData(std::move(rows));
    // Comes after setData so that the search for the own club runs over the new rows.
    clubRanksList->jumpTo([](auto& row) { return row.isUserGuild; });
}

}
