/*
 * Builds the list of a club's seasons and keeps each row up to date while its data arrives. A call
 * to show() rebuilds the rows, starts two requests for most of them, decides which row is open and
 * counts the trophies for the header. The rows are shared objects: the page writes the answers
 * into them, and the list items only read them and pass clicks back to the page above them.
 * Because the answers come later and in no fixed order, filling a row must work with whatever has
 * arrived so far and must bear being repeated.
 */
#include "features/clubs/hub/ClubSeasonsPage.h"

#include <ranges>

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "net/PeriodicPing.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {
const ComponentClass<ClubSeasonsListItem> clubSeasonsItemClass("ClubSeasonsListItem");
const ComponentClass<ClubSeasonsList> clubSeasonsListClass("ClubSeasonsList");
const ComponentClass<GuildSeasonHeaderTrophyWidget> headerTrophyClass("GuildSeasonHeaderTrophyWidget");
}

ClubSeasonsListItemData::ClubSeasonsListItemData(GuildInfo::GuildSeasonInstance season, bool isOngoing)
    : ListViewItemData("ExpandableItem_Season"), seasonScorecard(std::move(season)), isOngoing(isOngoing) {
    // A cohort above TIN decides division, rank and trophy. Without one, the season's own division
    // counts only until a stage has been processed; after that divisionShowing keeps its default
    // value. A season that still runs gets no trophy, whatever its cohort says.
    const auto& cohort = seasonScorecard.cohortData;
    if (cohort && cohort->division > GuildSeasonDivision::TIN) {
        divisionShowing = cohort->division;
        rank = cohort->lastRank();
        hasTrophy = !isOngoing && cohort->hasTrophy();
    } else if (!seasonScorecard.stagesProcessedThrough) {
        divisionShowing = seasonScorecard.division;
    }
    setSize(closedHeight);
}
std::optional<Instant> ClubSeasonsListItemData::endDate() const {
    // A finished season prefers the end stored with it. The present one takes its end from the
    // configuration, so there is none until that has been fetched.
    if (!isOngoing && seasonScorecard.seasonEnd) return seasonScorecard.seasonEnd;
    return seasonConfig ? std::optional(seasonConfig->seasonEnd) : std::nullopt;
}
SeasonChallengeUsers ClubSeasonsListItemData::titleUsers() const {
    // While the end is unknown, a default Instant is passed on in its place.
    return titleUsersOf(seasonScorecard, endDate().value_or(Instant()));
}

void ClubSeasonsListItem::describe(Fields<ClubSeasonsListItem>& f) {
    using C = ClubSeasonsListItem;
    f("cupLabel", &C::cupLabel), f("yearLabel", &C::yearLabel), f("divisionLabel", &C::divisionLabel);
    f("scoreboxLabel", &C::scoreboxLabel), f("scoreboxRank", &C::scoreboxRank), f("awardImage", &C::awardImage);
    f("expanded", &C::expanded), f("arrow", &C::arrow), f("challengeButton", &C::challengeButton);
    f.method("toggleExpand", &C::toggleExpand), f.method("onSeasonBtn", &C::onSeasonBtn);
    f.method("onChallengeBtn", &C::onChallengeBtn);
}
void ClubSeasonsListItem::created() {
    ListViewItem::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // The item can be pinged before it has data. Only the present season has a countdown, so
        // the other rows are left alone.
        if (data() && data()->isOngoing) updateTimer();
    });
}

void ClubSeasonsListItem::toggleExpand() {
    // The sound must be chosen before toggle(), which changes isOpen: a row that is open now is
    // about to close.
    UISounds::playSfx(data()->isOpen ? "sfx_UI_CrsCup_rowClose" : "sfx_UI_CrsCup_rowOpen");
    node().findAbove<ClubSeasonsPage>()->toggle(*data());
}
void ClubSeasonsListItem::onSeasonBtn() { node().findAbove<ClubSeasonsPage>()->openSeason(*data()); }
void ClubSeasonsListItem::onChallengeBtn() { node().findAbove<ClubSeasonsPage>()->openChallenges(*data()); }

void ClubSeasonsListItem::UpdateImmediateData() {
    const ClubSeasonsListItemData& season = *data();
    // Runs again after each answer from fetchAward(), so every label has a value for data that is
    // not there yet, such as "--" for an unknown end.
    const auto end = season.endDate();
    cupLabel->setText(season.seasonScorecard.localizedSeasonTitle());
    yearLabel->setText(season.isOngoing ? translate("guilds", "season-current") : end ? shortDate(*end) : "--");
    // Stages have been processed, yet the club has no cohort: it had no part in them. This text
    // takes precedence over the division.
    const bool hasMissed = !season.seasonScorecard.cohortData && season.seasonScorecard.stagesProcessedThrough;
    const std::string division = divisionName(season.divisionShowing);
    // Until the play-offs the points decide, and each club begins at the bottom.
    const bool isOpen = season.isOngoing && !season.seasonScorecard.stagesProcessedThrough;
    divisionLabel->setText(hasMissed ? translate("guilds", "season-results-missed")
                           : isOpen  ? translate("guilds", "season-division-so-far", {{"division", division}})
                                     : division);
    showAward(*awardImage, season.award);
    expanded->setActive(season.isOpen);
    // A scale of -1 in height turns the arrow upside down while the row is open.
    arrow->setLocalScale({1, season.isOpen ? -1.f : 1.f, 1});
    if (season.isOpen) challengeButton->SetData(season.titleUsers(), season.isOngoing);
    updateTimer();
}

// Shows how long the present stage still lasts. After the season it shows the club's place.
void ClubSeasonsListItem::updateTimer() {
    const ClubSeasonsListItemData& season = *data();
    const auto* config = season.seasonConfig.get();
    // Without the configuration the end of the stage can't be computed. The next ping or refresh
    // after it has come fills both labels.
    if (season.isOngoing && !config) return scoreboxLabel->setText(""), scoreboxRank->setText("--");
    const Instant now = TimeUtil::now();
    // A finished season gets an empty StageEnd and so falls through to the ranking, as does the
    // present one when no stage end with a key is left.
    if (const StageEnd next = season.isOngoing ? nextStageEnd(*config, now) : StageEnd(); next.key) {
        scoreboxLabel->setText(translate("guilds", next.key));
        return scoreboxRank->setText(TimeUtilFormatter::timeRemainingFormatShort(next.time - now));
    }
    scoreboxLabel->setText(translate("guilds", "season-season-ranking"));
    scoreboxRank->setText(season.rank ? placeText(*season.rank) : "–");
}

void GuildSeasonHeaderTrophyWidget::setupWithTrophies(const Counts& trophies) {
    while (node().children().size() < trophies.size()) trophy.instantiate(&node());
    // The children are reused between calls: missing ones have been added above, surplus ones are
    // hidden here. With two divisions and three children, the first two are filled in the order of
    // the map and the third is switched off.
    auto each = trophies.begin();
    for (Node* shown : node().children()) {
        shown->setActive(each != trophies.end());
        if (each == trophies.end()) continue;
        const auto& [division, count] = *each++;
        shown->findBelow<Label>(Inactive::Include)->setText(std::to_string(count));
        auto* picture = shown->findBelow<Picture>(Inactive::Include);
        // Hidden until its sprite arrives, so that a reused child doesn't show the picture of
        // another division beside the new count. The searches include inactive nodes because an
        // earlier call may have left the picture hidden.
        picture->node().setActive(false);
        getService<GuildServiceApi>()
            .getGuildTrophySprite(division)
            .then(picture,
                  [picture](const SpritePointer& sprite) {
                      picture->setSprite(sprite);
                      picture->node().setActive(true);
                  })
            .ifPossible();
    }
}

static const ComponentClass<ClubSeasonsPage> clubSeasonsPageClass("ClubSeasonsPage");

void ClubSeasonsPage::describe(Fields<ClubSeasonsPage>& f) {
    f("seasonsList", &ClubSeasonsPage::seasonsList), f("noSeasonsText", &ClubSeasonsPage::noSeasonsText);
    f("headerTrophyWidget", &ClubSeasonsPage::headerTrophyWidget);
}

void ClubSeasonsPage::show(const GuildInfo& club) {
    rows.clear();
    if (club.activeSeason) add(*club.activeSeason, true);
    // Walked backwards, so the completed season with the last key follows directly after the
    // present one.
    for (auto& [id, season] : club.completedSeasons | std::views::reverse) add(season, false);

    noSeasonsText->setActive(rows.empty());
    const auto isOpen = [this](auto& row) { return row->seasonScorecard.guildSeasonId == openSeasonId; };
    // An unset id differs from "" and matches no row, so the first row opens. An id that is no
    // longer in the list has the same result. With "", which toggle() stores when the player
    // closes a row, all stay closed.
    const bool opensFirst = !rows.empty() && openSeasonId != "" && std::ranges::none_of(rows, isOpen);
    open(opensFirst ? rows.front()->seasonScorecard.guildSeasonId : openSeasonId);
    GuildSeasonHeaderTrophyWidget::Counts trophies;
    for (auto& row : rows)
        if (row->hasTrophy) ++trophies[row->divisionShowing];
    headerTrophyWidget->setupWithTrophies(trophies);
}

void ClubSeasonsPage::add(const GuildInfo::GuildSeasonInstance& season, bool isOngoing) {
    rows.push_back(std::make_shared<Row>(season, isOngoing));
    // The row is in the list before its requests start, and their answers refer to that same
    // shared object.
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
    node().findAbove<ClubsHubScreenController>()->gotoSeasonChallenge(row.seasonScorecard);
}

void ClubSeasonsPage::open(std::optional<std::string> seasonId) {
    openSeasonId = std::move(seasonId);
    for (auto& row : rows) {
        // At most one id is kept, so opening a row closes the one that was open before. The height
        // must change together with isOpen, and the list then gets the rows anew.
        row->isOpen = row->seasonScorecard.guildSeasonId == openSeasonId;
        row->setSize(row->isOpen ? Row::expandedHeight : Row::closedHeight);
    }
    seasonsList->setData(rows);
}

// Fetches the season's rules, which tell when it ends, and its award's picture. Each of them fills the row again.
void ClubSeasonsPage::fetchAward(const std::shared_ptr<Row>& row) {
    auto refresh = [this, row] {
        // The callbacks share ownership of the row, so an answer may arrive after show() has
        // replaced it. The data is stored in any case, but drawn only if the list has an item for
        // that row.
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
    // TIN has no award to fetch. The configuration above is requested first because rows of that
    // division need it, too.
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
