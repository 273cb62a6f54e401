/*
 * Turns a club's seasons into expandable rows and draws the trophy counts of a header. The item
 * data derives the division, rank and trophy once, when it is constructed, from the scorecard of
 * the season. A row then paints itself from that data in UpdateImmediateData, which ends in
 * updateTimer. A periodic ping calls updateTimer again for a season that is still running, so the
 * countdown moves without repainting the whole row.
 */
#include "features/clubs/season/ClubSeasonsList.h"

#include "core/events/Hear.h"
#include "core/text/ShortDate.h"
#include "core/time/TimeUtil.h"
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
    const auto& cohort = seasonScorecard.cohortData;
    // A cohort in TIN, the lowest case here, is passed over: such a season gets no rank or trophy
    // from it. It takes the scorecard's division as long as no stage has been processed.
    if (cohort && cohort->division > GuildSeasonDivision::TIN) {
        const int *finals = cohort->stageRanks.get(GuildSeasonStage::FINALS),
                  *playoffs = cohort->stageRanks.get(GuildSeasonStage::PLAYOFFS);
        divisionShowing = cohort->division;
        // The finals place counts before the playoffs place, and -1 means neither exists. In an
        // ended season with finals place 3, playoffs place 1 and maxTrophyRank 3, the rank is 3
        // and there is a trophy; with finals place 4 there is none.
        rank = finals ? *finals : playoffs ? *playoffs : -1;
        hasTrophy = !isOngoing && finals && *finals <= cohort->maxTrophyRank;
    } else if (!seasonScorecard.stagesProcessedThrough) {
        divisionShowing = seasonScorecard.division;
    }
    setSize(closedHeight);
}
// An ended season prefers the end stored in its own scorecard. A running one, or one without that
// date, uses the config, and the result is empty if there is no config either.
std::optional<Instant> ClubSeasonsListItemData::endDate() const {
    if (!isOngoing && seasonScorecard.seasonEnd) return seasonScorecard.seasonEnd;
    return seasonConfig ? std::optional(seasonConfig->seasonEnd) : std::nullopt;
}
SeasonChallengeUsers ClubSeasonsListItemData::titleUsers() const {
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
        // The row may have no data when the ping comes, and updateTimer dereferences it unchecked.
        // Ended seasons show a fixed place and need no refresh.
        if (data() && data()->isOngoing) updateTimer();
    });
}

void ClubSeasonsListItem::toggleExpand() {
    if (!data()) return;
    // The sound is picked before toggle, while isOpen still tells the old state: an open row plays
    // the closing sound.
    UISounds::playSfx(data()->isOpen ? "sfx_UI_CrsCup_rowClose" : "sfx_UI_CrsCup_rowOpen");
    data()->toggle(*data());
}

// Needs data to be set, as it is dereferenced at once.
void ClubSeasonsListItem::UpdateImmediateData() {
    const ClubSeasonsListItemData& season = *data();
    const auto end = season.endDate();
    cupLabel->setText(season.seasonScorecard.localizedSeasonTitle());
    yearLabel->setText(season.isOngoing ? translate("guilds", "season-current") : end ? shortDate(*end) : "--");
    // Stages have been processed but the club was never put into a cohort, so there is no result
    // to show. This goes before the other two division texts.
    const bool hasMissed = !season.seasonScorecard.cohortData && season.seasonScorecard.stagesProcessedThrough;
    const std::string division = divisionName(season.divisionShowing);
    // Until the play-offs the points decide, and each club begins at the bottom.
    const bool isOpen = season.isOngoing && !season.seasonScorecard.stagesProcessedThrough;
    divisionLabel->setText(hasMissed ? translate("guilds", "season-results-missed")
                           : isOpen  ? translate("guilds", "season-division-so-far", {{"division", division}})
                                     : division);
    showAward(*awardImage, season.award);
    expanded->setActive(season.isOpen);
    arrow->setLocalScale({1, season.isOpen ? -1.f : 1.f, 1});
    // A closed row skips this, which saves working out the title holders for a button inside the
    // folded part.
    if (season.isOpen) challengeButton->SetData(season.titleUsers(), season.isOngoing);
    updateTimer();
}

// Shows how long the present stage still lasts. After the season it shows the club's place.
void ClubSeasonsListItem::updateTimer() {
    const ClubSeasonsListItemData& season = *data();
    const auto* config = season.seasonConfig.get();
    const Instant now = TimeUtil::now();
    // Must come before the next check, which reads the config of a running season. An ended season
    // may lack a config, because isOngoing is tested first there.
    if (season.isOngoing && !config) return scoreboxLabel->setText(""), scoreboxRank->setText("--");
    if (season.isOngoing && now < config->seasonEnd) {
        const bool isRegular = now < config->playoffStart, arePlayoffs = now < config->finalsStart;
        // Each stage ends where the next begins, and the boundary belongs to the later one. With
        // starts at day 10 and 12 and the end at day 14, day 11 counts down one day to the finals,
        // and day 12 two days to the end.
        const Instant end = isRegular ? config->playoffStart : arePlayoffs ? config->finalsStart : config->seasonEnd;
        scoreboxLabel->setText(translate("guilds", isRegular     ? "season-qualifying-ends"
                                                   : arePlayoffs ? "season-playoffs-end"
                                                                 : "season-finals-end"));
        return scoreboxRank->setText(TimeUtilFormatter::timeRemainingFormatShort(end - now));
    }
    scoreboxLabel->setText(translate("guilds", "season-season-ranking"));
    scoreboxRank->setText(season.rank < 0 ? "–" : placeText(season.rank));
}

// The map is sorted with std::greater, so the highest division comes first. Nodes are added when
// there are too few and hidden when there are too many: three nodes and two trophies leave the
// third one inactive.
void GuildSeasonHeaderTrophyWidget::setupWithTrophies(
    const std::map<GuildSeasonDivision, HeaderTrophy, std::greater<>>& trophies) {
    while (node().children().size() < trophies.size()) trophy.instantiate(&node());
    auto each = trophies.begin();
    for (Node* shown : node().children()) {
        shown->setActive(each != trophies.end());
        if (each == trophies.end()) continue;
        // Inactive nodes are included because an earlier call may have hidden this picture for
        // want of a sprite.
        auto* picture = shown->findBelow<Picture>(Inactive::Include);
        picture->setSprite(each->second.sprite);
        picture->node().setActive(each->second.sprite != nullptr);
        shown->findBelow<Label>(Inactive::Include)->setText(std::to_string(each->second.count));
        ++each;
    }
}

}
