/*
 * Fills the widgets of the club news: the recap with its club ranking and the members' gains, the
 * result of a season with its prizes, and the outcome of a stage. Each widget is filled by one
 * call, which sets the labels at once and leaves what has to be fetched, the ranking or a trophy
 * picture, to a promise. Until that resolves, the widget hides or clears the place concerned, so a
 * widget that is filled again does not show an old trophy.
 */
#include "features/clubs/hub/ClubNewsWidgets.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/social/ProfilePicController.h"
#include "features/store/StoreUIUtil.h"
#include "ui/lists/ListViewController.h"
#include "ui/theme/UISounds.h"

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
    // showClubs reads these three when the ranking arrives, so they are set before it is asked
    // for.
    ownClub = club.id, seasonId = season.guildSeasonId, rowAction = action;
    seasonNameLabel->setText(season.localizedSeasonTitle());
    // Hidden while the ranking loads; showClubs decides whether the note is due.
    emptyRankingActivity->setActive(false);
    auto& clubs = getService<GuildServiceApi>();
    using Entries = std::vector<GuildSeasonCohort::LeaderboardEntry>;
    Promise<Entries> board;
    // A club with a cohort is ranked within it, by the finals once their start has passed and by
    // the playoffs before that. Any other club is ranked on the season's global leaderboard.
    if (season.cohortData) {
        const bool areFinals = config.finalsStart <= TimeUtil::now();
        seasonDivisionLabel->setText(divisionName(season.cohortData->division));
        scrollViewTitleLabel->setText(
            translate("guilds", areFinals ? "recap-scroll-title-finals" : "recap-scroll-title-playoffs"));
        board = clubs.getGuildSeasonCohortLeaderboard(
            season.cohortData->guildSeasonCohortId, areFinals ? GuildSeasonStage::FINALS : GuildSeasonStage::PLAYOFFS);
    } else {
        // Without a cohort, a club counts as TIN as soon as a stage has been processed, whatever
        // division it had; before that its own division is shown.
        seasonDivisionLabel->setText(
            divisionName(season.stagesProcessedThrough ? GuildSeasonDivision::TIN : season.division));
        scrollViewTitleLabel->setText(translate("guilds", "recap-scroll-title-globals"));
        board = clubs.getGuildLeaderboard(LeaderboardScope::SEASON, seasonId, club.id).then(this, [](auto& result) {
            Entries entries;
            // The top of the board and the places around the club can overlap. With ranks 1 to 3
            // in the first part and 3 to 5 in the second, the club at rank 3 is taken once, from
            // the first part.
            for (auto* part : {&result.topEntries, &result.userLocalEntries})
                for (auto& entry : *part)
                    if (!std::ranges::count(entries, entry.guildId, &GuildSeasonCohort::LeaderboardEntry::guildId))
                        entries.push_back({entry.guildId, entry.rowData.clubPoints, entry.rank});
            return entries;
        });
    }
    // A failed request ends in the same function with no entries, so the player sees the note for
    // an empty ranking.
    board.then(this, [this](const Entries& entries) { showClubs(entries); }).catchError(this, [this] {
        showClubs({});
    });

    // Starts from the members in the snapshot, so someone who has left since can still appear with
    // a gain. Those who have joined get a base of 0, and all their points of the season in this
    // club count as gained.
    auto members = snapshot.members;
    for (auto& member : club.members)  // who has joined since then had no points
        if (!std::ranges::count(members, member.userId, &GuildSnapshot::SnapshotMember::id))
            members.push_back({member.userId, 0});
    std::vector<std::pair<std::int64_t, std::string>> gains;
    // A member with 120 points in the snapshot and 150 now gains 30. Who has gained nothing is
    // left out, so an empty list means that there was no activity.
    for (auto& member : members)
        if (const std::int64_t gain = season.getClubPointsForUser(member.id) - member.points; gain > 0)
            gains.emplace_back(gain, member.id);
    // Largest gain first; members with equal gains keep the order of the list above.
    std::ranges::stable_sort(gains, std::greater<>(), [](auto& each) { return each.first; });
    noRecentActivity->setActive(gains.empty());
    // The number of rows is fixed by the layout. With 5 rows and 3 gains the last two rows are
    // hidden; with 8 gains the three smallest are not shown.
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
    // Puts the joined parts of the global board in one order. The rank is dereferenced, so each
    // row needs one, and the loop above sets it.
    std::ranges::stable_sort(rows, {}, [](auto& row) { return *row->rank; });
    // Follows the sorted order, so it has to come after the sort. It counts from one: index 0 is
    // the first row and therefore odd.
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->isOddRow = i % 2 == 0;
    emptyRankingActivity->setActive(rows.empty());
    showLeftOutPlaces(rows);
    clubRanksList->setData(std::move(rows));
    clubRanksList->jumpTo([](auto& row) { return row.isUserGuild; });
}

namespace {
const ComponentClass<GuildSeasonCompleteWidget> seasonCompleteClass("GuildSeasonCompleteWidget");
const ComponentClass<GuildSeasonStageCompleteWidget> stageCompleteClass("GuildSeasonStageCompleteWidget");
}

void GuildSeasonCompleteWidget::describe(Fields<GuildSeasonCompleteWidget>& f) {
    using C = GuildSeasonCompleteWidget;
    f("finalResultsSeasonName", &C::finalResultsSeasonName), f("trophyName", &C::trophyName);
    f("rewardPosition", &C::rewardPosition), f("bonusPerksLevelLabel", &C::bonusPerksLevelLabel);
    f("currencyReward", &C::currencyReward), f("cashBonusLabel", &C::cashBonusLabel);
    f("clubPic", &C::clubPic), f("rewardImage", &C::rewardImage), f("passiveReward", &C::passiveReward);
    f("titlesRow", &C::titlesRow);
    f("rewardTitles", &C::rewardTitles), f("prizes", &C::prizes);
}

// Names what the player gets with the button, such as "Your prize: Gold bag, 500".
void GuildSeasonCompleteWidget::showPrizes(const Grants& grants, const GuildSeasonConfig& config) {
    std::string all;
    const auto add = [&](const std::string& prize) { addToList(all, prize); };
    // Sorted from the highest bag type down, so the text names the highest one first.
    std::map<BagType, int, std::greater<>> bags;
    std::int64_t coins = 0, gems = 0;
    // Equal prizes are added up: two grants with the same bag and with 300 and 200 coins give one
    // bag entry with a count of 2 and one sum of 500. A bag counts only if its grant also brings
    // club packs.
    for (auto& grant : grants) {
        const auto& bag = grant->guildSeasonRewardDefn.clubBagType;
        if (bag && !grant->rewardItem.clubPackIds.empty()) ++bags[*bag];
        coins += grant->rewardItem.virtualCoins, gems += grant->rewardItem.premium;
    }
    for (auto& [bag, count] : bags)
        add((count > 1 ? std::to_string(count) + "\u00a0×\u00a0" : "") + BagTypeUtil::getBagTypeDisplayName(bag));
    if (coins) add(StoreUIUtil::getPriceText({float(coins), CurrencyType::Virtual}));
    if (gems) add(StoreUIUtil::getPriceText({float(gems), CurrencyType::Premium}));
    // Without a prize the line falls back on whoGetsPrizes, and it is hidden if that has nothing
    // to say either.
    const std::string text =
        all.empty() ? whoGetsPrizes(config) : translate("battle", "event-results-reward", {{"bag", all}});
    prizes->node().setActive(!text.empty());
    prizes->setText(text, Marks::Read);
}

// The server gives it only to members of a club with enough points.
static bool hasBonusUntil(Instant end) {
    // The end time is the only link between a bonus and its season, so it must equal exactly what
    // showBonus works out.
    return std::ranges::count(player().rewards->passiveBonuses, end, &PassiveBonus::expiresAt) > 0;
}

void GuildSeasonCompleteWidget::setData(const Grants& grants, const GuildSeasonConfig& config,
                                        const GuildUserData::SeasonRecord& record, const std::string& logo) {
    // Needs at least one grant. The last one names the season, as it does for the caller's choice
    // of config and record.
    finalResultsSeasonName->setText(grants.back()->guildSeasonRewardDefn.localizedSeasonTitle());
    showPrizes(grants, config);
    showResult(config, record, logo);
    showBonus(config, record.seasonDivision);
    // Slots and titles are paired by index, so the layout must not have more slots than
    // allGuildSeasonTitles has entries. Titles that were not won are set up too, with false.
    for (std::size_t i = 0; i < rewardTitles.size(); ++i)
        rewardTitles[i]->Setup(allGuildSeasonTitles[i], std::ranges::count(record.titles, allGuildSeasonTitles[i]) > 0);
    titlesRow->setActive(!record.titles.empty());
}

void GuildSeasonCompleteWidget::showResult(const GuildSeasonConfig& config, const GuildUserData::SeasonRecord& record,
                                           const std::string& logo) {
    const bool isPlaced = record.playoffsDivision > GuildSeasonDivision::TIN;
    const auto* bracket = config.bracketConfigs.brackets.get(record.playoffsDivision);
    // With a maxTrophyRank of 3, rank 3 gives true and rank 4 gives false. A division without a
    // bracket gives false at any rank.
    const ClubAward award{record.playoffsDivision, bracket && record.rank <= bracket->maxTrophyRank};
    rewardImage->node().setActive(isPlaced), rewardPosition->node().setActive(isPlaced);
    // Clears the picture of an earlier result, since the new one is only asked for at the end and
    // may come late or not at all.
    showAward(*rewardImage, nullptr);
    clubPic->node().setActive(!isPlaced);
    clubPic->setImageUrl(logo).ifPossible();
    trophyName->setText(isPlaced ? award.name() : translate("guilds", "season-missed-playoffs-complete"));
    rewardPosition->setText(isPlaced ? translate("battle", "event-results-placed", {{"rank", placeText(record.rank)}})
                                     : "");
    if (isPlaced) award.picture().then(this, [this](auto& sprite) { showAward(*rewardImage, sprite); }).ifPossible();
}

void GuildSeasonCompleteWidget::showBonus(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const auto* passive = config.passiveRewardConfigs.get(division);
    // The config only says what a division could earn; the player must really hold the bonus. For
    // a duration of seven days, that is one which expires exactly seven days after the end of the
    // season.
    const bool hasBonus = passive && passive->passiveBonusDuration &&
                          hasBonusUntil(config.seasonEnd + passive->passiveBonusDuration->duration());
    passiveReward->setActive(hasBonus);
    if (!hasBonus) return;
    bonusPerksLevelLabel->setText(bonusName(getService<GuildServiceApi>().getBonusDivision(division)));
    currencyReward->setText("+" + inPercent(std::to_string(passive->passivePCBonusPct)) + " <sprite name=\"gems\">",
                            Marks::Read);
    const auto lasts = TimeUtilFormatter::timeRemainingFormatApproximation(passive->passiveBonusDuration->duration());
    cashBonusLabel->setText(translate("guilds", "rewards-passive-bonus-label", {{"duration", lasts}}));
}

void GuildSeasonStageCompleteWidget::describe(Fields<GuildSeasonStageCompleteWidget>& f) {
    using C = GuildSeasonStageCompleteWidget;
    f("seasonName", &C::seasonName), f("seasonSubName", &C::seasonSubName), f("qualified", &C::qualified);
    f("divisionFront", &C::divisionFront), f("stageTitle", &C::stageTitle), f("descriptionText", &C::descriptionText);
    f("trophy", &C::trophy), f("clubPic", &C::clubPic);
}

void GuildSeasonStageCompleteWidget::SetData(const std::string& seasonId, GuildSeasonStage current,
                                             GuildSeasonStage previous, std::optional<GuildSeasonDivision> division,
                                             bool hasMissed, const GuildSeasonConfig& config, const std::string& logo) {
    seasonName->setText(translate("guilds", "season." + guildSeasonBase(seasonId) + "-title"));
    seasonSubName->setText(translate("guilds", "season-stage-results", {{"seasonStage", stageName(previous)}}));
    stageTitle->setText(stageName(current));
    // Stays hidden until the picture has arrived, and for good when the stage was missed, because
    // that branch returns early.
    trophy->node().setActive(false);
    clubPic->node().setActive(hasMissed || !division);
    clubPic->setImageUrl(logo).ifPossible();
    // No division counts as a miss even when hasMissed is false; everything below dereferences it.
    if (hasMissed || !division) {
        qualified->setText(translate("guilds", "season-stage-qualified-missed"));
        divisionFront->setText(translate("common", "missed"));
        descriptionText->setText(translate("guilds", "season-stage-missed-description"));
        return;
    }
    const auto* bracket = config.bracketConfigs.brackets.get(*division);
    qualified->setText(translate("guilds", "season-stage-qualified"));
    divisionFront->setText(divisionName(*division));
    // The text depends on the stage that has just ended, not on the one that begins. A division
    // without a bracket puts 0 in the place of the amount.
    descriptionText->setText(translate("guilds", "season-stage-" + inLowerCase(enumText(previous)) + "-description",
                                       {{"amt", std::to_string(bracket ? bracket->finalsCohortSize : 0)}}));
    UISounds::playSfx("Golf_PG_Royale_WinnerFX");
    getService<GuildServiceApi>()  // what the club plays for now
        .getGuildTrophySprite(*division)
        .then(this,
              [this](const SpritePointer& sprite) {
                  trophy->node().setActive(true);
                  showAward(*trophy, sprite);
              })
        .ifPossible();
}

}
