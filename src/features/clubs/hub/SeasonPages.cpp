/*
 * Fills the countdown and the standings on the play-off and finals pages of a club's season.
 * SeasonCountdown redraws when show hands it a season and again on each ping. SeasonStandingsPage
 * asks for the leaderboard of the club's cohort, showClubs turns the answer into rows, and an
 * empty answer leads on to tellWhyEmpty, which asks whether the club missed the stage. Answers
 * arrive after the call has returned, so show counts `request` up and the leaderboard callbacks
 * compare their own number with it before they touch the page.
 */
#include "features/clubs/hub/SeasonPages.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "net/PeriodicPing.h"

namespace Game {

namespace {
const ComponentClass<SeasonCountdown> seasonCountdownClass("SeasonCountdown");
const ComponentClass<SeasonStandingsPage> seasonStandingsClass("SeasonStandingsPage");
}

// --- the countdown over each of them

void SeasonCountdown::describe(Fields<SeasonCountdown>& f) {
    f("countdownType", &SeasonCountdown::countdownType), f("countdownTime", &SeasonCountdown::countdownTime);
}
void SeasonCountdown::created() {
    // Pings can come before show has supplied a config; update then leaves the labels alone.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { update(); });
}

void SeasonCountdown::show(std::shared_ptr<const GuildSeasonConfig> shown, GuildSeasonStage stage) {
    config = std::move(shown), page = stage;
    update();
}

void SeasonCountdown::update() {
    using enum GuildSeasonStage;
    if (!config) return;
    const Instant now = TimeUtil::now();
    StageEnd next = nextStageEnd(*config, now);
    // The page's own stage overrides what nextStageEnd found: until finalsStart the finals page
    // counts down to that moment, whatever else ends sooner.
    if (page == FINALS && now < config->finalsStart) next = {"season-finals-start", config->finalsStart};
    if (page == PLAYOFFS && now < config->playoffStart) next = {"season-playoffs-start", config->playoffStart};
    // An empty StageEnd has no key, which below selects the completed text and a blank time. From
    // finalsStart on, the play-offs page stays that way.
    if (page == PLAYOFFS && now >= config->finalsStart) next = {};
    countdownType->setText(next.key ? translate("guilds", next.key) : translate("common", "complete-imperative"));
    countdownTime->setText(next.key ? TimeUtilFormatter::timeRemainingFormat(next.time - now) : "");
}

// --- play-offs and finals

void SeasonStandingsPage::describe(Fields<SeasonStandingsPage>& f) {
    f("advancedClubList", &SeasonStandingsPage::advancedClubList);
    f("noAdvancedDataText", &SeasonStandingsPage::noAdvancedDataText);
}

void SeasonStandingsPage::show(const ClubSeasonShown& season, const std::string& clubId, GuildSeasonStage of) {
    shown = season, ownClub = clubId, stage = of;
    // If show runs twice, the first answer carries 1 while `request` is already 2, so it is
    // dropped.
    const int number = ++request;
    noAdvancedDataText->node().setActive(false);
    // Without a cohort there is nothing to fetch, but the empty list still passes through
    // showClubs, which clears old rows and gives the reason.
    if (!shown.season.cohortData) return showClubs({});
    getService<GuildServiceApi>()
        .getGuildSeasonCohortLeaderboard(shown.season.cohortData->guildSeasonCohortId, stage)
        .then(this,
              [this, number](const std::vector<GuildSeasonCohort::LeaderboardEntry>& entries) {
                  if (number == request) showClubs(entries);
              })
        .catchError(this, [this, number] {
            if (number != request) return;
            advancedClubList->setData({});
            tell(translate("guilds", "season-no-recent-activity"));
        });
}

void SeasonStandingsPage::showClubs(std::vector<GuildSeasonCohort::LeaderboardEntry> entries) {
    if (entries.empty()) tellWhyEmpty();
    std::ranges::stable_sort(entries, {}, &GuildSeasonCohort::LeaderboardEntry::rank);
    ClubOverviewList::Data rows;
    std::vector<PlacesBefore::Place> places;
    for (auto& entry : entries) {
        auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
        row.rank = entry.rank, row.guildId = entry.guildId, row.guildPoints = entry.points;
        // The new row is already counted here: the first sees size 1 and is not odd, the second
        // sees size 2 and is.
        row.isOddRow = rows.size() % 2 == 0;
        row.isUserGuild = entry.guildId == ownClub;
        row.clubPointSortType = ClubPointSortTypes::currentSeason;
        row.seasonId = shown.season.guildSeasonId;
        row.onClickAction = [this](auto& club, auto sortType, auto& seasonId) {
            node().findAbove<ClubsHubScreenController>()->onOpenClub(club, sortType, seasonId);
        };
        places.push_back({row.guildId, entry.rank, row.rankMovement});
    }
    if (const auto& cohort = shown.season.cohortData) {
        const bool arePlayoffs = stage == GuildSeasonStage::PLAYOFFS;
        // The suffix keeps the places of one cohort's play-offs apart from those of its finals.
        placesBefore.mark("clubs", cohort->guildSeasonCohortId + (arePlayoffs ? ".playoffs" : ".finals"), places);
        const auto* bracket = shown.config->bracketConfigs.brackets.get(cohort->division);
        const int cut = arePlayoffs && bracket ? bracket->finalsCohortSize : 0;
        // The divider goes in by position: with a cut of 4 and ten rows it lands between the
        // fourth and fifth. When the cut is not smaller than the number of rows, nobody is below
        // it and no line is drawn. It is added after the loop, so it does not shift the striping.
        if (cut > 0 && cut < int(rows.size())) {
            auto line = std::make_shared<ClubOverviewItemData>("ClubDividerRow");
            line->isDividerRow = true;
            line->dividerTitle = translate("guilds", "season-finals-cutoff-label");
            rows.insert(rows.begin() + cut, line);
        }
    }
    advancedClubList->setData(std::move(rows));
    advancedClubList->jumpTo([](auto& row) { return row.isUserGuild; });
}

void SeasonStandingsPage::tell(const std::string& text) {
    noAdvancedDataText->node().setActive(true);
    noAdvancedDataText->setText(text);
}

void SeasonStandingsPage::tellWhyEmpty() {
    tell(translate("common", "retrieving"));
    const auto now = shown.config->getCurrentSeasonState();
    getService<GuildServiceApi>()
        .hasMissedStage(shown.season, now)
        .then(this,
              [this, now, number = request](bool hasMissed) {
                  const std::string prefix = stage == GuildSeasonStage::FINALS ? "season-finals-" : "season-playoffs-";
                  if (number != request) return;
                  // The order of the tests matters, as a missed stage outranks the rest. A finals
                  // page opened during the play-offs gives "season-finals-not-qualified" if the
                  // club missed out, otherwise "season-finals-not-started".
                  tell(translate("guilds", hasMissed                             ? prefix + "not-qualified"
                                           : now == stage                        ? "season-no-recent-activity"
                                           : now == GuildSeasonStage::END_SEASON ? prefix + "ended"
                                                                                 : prefix + "not-started"));
              })
        .catchError(this, [this] { tell(translate("guilds", "season-no-recent-activity")); });
}

}
