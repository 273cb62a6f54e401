/*
 * Shows the seasons in which a player earned something, one row per season. beginLoad passes the
 * player's summary through awardsOf, which filters and sorts the records, and gives the result to
 * the list, whose rows fill themselves in show. A row sets its texts at once and fetches the club
 * and the award picture afterwards. Its `request` number changes on show and on Cleanup, so late
 * answers for a former season are dropped.
 */
#include "features/clubs/season/ClubAwardsScreenController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/season/ClubAward.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/leaderboards/DivisionPicture.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

constexpr Window<ClubAwardsScreenData> awardsScreen{"Blueprints/Screens/CountryClubs/ClubAwardsScreen"};

const ComponentClass<ClubSeasonAwardListItem> clubSeasonAwardClass("ClubSeasonAwardListItem");
const ComponentClass<ListOf<ClubSeasonAwardListItem>> clubSeasonAwardListClass("ClubSeasonAwardList");
const ComponentClass<ClubAwardsScreenController> clubAwardsScreenClass("ClubAwardsScreenController");

// The sample seasons lie on both sides of maxTrophyRank 3: rank 2 with a title and rank 4 without.
// Both have the same seasonEnd, so the stable sort in awardsOf keeps them in this order.
const ViewExample awardsExample(awardsScreen, [] {
    GuildSeasonRecord won{.id = "dawn_***_12", .guildId = "resident-club-1"};
    won.stagesProcessedThrough = GuildSeasonStage::FINALS, won.playoffsDivision = GuildSeasonDivision::GOLD;
    won.completedSeasonWithGuild = true, won.rank = 2, won.maxTrophyRank = 3;
    won.titles = {GuildSeasonTitle::FIRST_H2H}, won.seasonEnd = *readInstant("2026-06-08T00:00:00Z");
    GuildSeasonRecord placed = won;
    placed.id = "heather_***_13", placed.rank = 4, placed.titles.clear();
    ClubAwardsScreenData data;
    data.socialUserInfo.name = "Robin";
    data.userSummary.division = 3;
    data.userSummary.userGuildSummary = UserGuildSummary{{won, placed}};
    return ViewData(data);
});

}

// A record needs its stages processed through the finals, so a running season stays out. After
// that either a placing or a title is enough: a player who did not complete the season with the
// club still sees it if they won a title. A player without a guild summary gets an empty list.
std::vector<GuildSeasonRecord> awardsOf(const UserSummary& player) {
    std::vector<GuildSeasonRecord> awards;
    if (player.userGuildSummary)
        for (auto& record : player.userGuildSummary->seasonRecords) {
            const bool isPlaced = record.completedSeasonWithGuild && record.playoffsDivision > GuildSeasonDivision::TIN;
            if (record.stagesProcessedThrough >= GuildSeasonStage::FINALS && (isPlaced || !record.titles.empty()))
                awards.push_back(record);
        }
    std::ranges::stable_sort(awards, std::greater<>(), &GuildSeasonRecord::seasonEnd);
    return awards;
}

// --- a season

void ClubSeasonAwardListItem::describe(Fields<ClubSeasonAwardListItem>& f) {
    using C = ClubSeasonAwardListItem;
    f("seasonLabel", &C::seasonLabel), f("date", &C::date), f("awardName", &C::awardName);
    f("clubNameText", &C::clubNameText), f("awardImage", &C::awardImage), f("clubAvatar", &C::clubAvatar);
    f("challengeItems", &C::challengeItems);
}

void ClubSeasonAwardListItem::show(const GuildSeasonRecord& record) {
    const int number = ++request;
    seasonLabel->setText(translate("guilds", "season." + guildSeasonBase(record.id) + "-title"));
    date->setText(shortDate(record.seasonEnd));
    const bool isPlaced = record.playoffsDivision > GuildSeasonDivision::TIN;
    // The second value picks the kind of award: a trophy inside the trophy ranks, a banner outside
    // them.
    const ClubAward award{record.playoffsDivision, record.isInTrophyRanks()};
    awardName->setText(isPlaced ? award.name() : translate("guilds", "season-results-missed"));
    // Items and titles are paired by index, so there must not be more items than entries in
    // allGuildSeasonTitles, and their order must match.
    for (std::size_t i = 0; i < challengeItems.size(); ++i) {
        const bool isTheirs = record.titles.contains(allGuildSeasonTitles[i]);
        challengeItems[i]->node().setActive(isTheirs);
        if (isTheirs) challengeItems[i]->Setup(allGuildSeasonTitles[i], true);
    }
    // Name and avatar are emptied before the request, so the row does not show the previous
    // season's club while it waits, or for good if the request fails.
    clubNameText->setText("");
    clubAvatar->reset();
    getService<GuildServiceApi>()
        .getGuildSummary(record.guildId)
        .then(this,
              [this, number](const GuildSummary& club) {
                  if (number != request) return;
                  clubNameText->setText(club.name);
                  clubAvatar->setImageUrl(club.logo).ifPossible();
              })
        .ifPossible();
    // The old award is hidden first; for a season without a placing no picture is requested and
    // the place stays blank.
    showAward(*awardImage, nullptr);
    if (isPlaced)
        award.picture()
            .then(this,
                  [this, number](const SpritePointer& sprite) {
                      if (number == request) showAward(*awardImage, sprite);
                  })
            .ifPossible();
}
void ClubSeasonAwardListItem::Cleanup() {
    // Makes the answers still under way outdated, so they cannot write into a row that has been
    // given up.
    ++request;
    ListRow::Cleanup();
}

// --- the screen

void ClubAwardsScreenController::describe(Fields<ClubAwardsScreenController>& f) {
    using C = ClubAwardsScreenController;
    f.inherit<UIScreen>();
    f("playerInfo", &C::playerInfo), f("awardsList", &C::awardsList), f("noAwards", &C::noAwards);
}

void ClubAwardsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    if (const auto* given = data.as<ClubAwardsScreenData>()) {
        playerInfo->SetData(given->socialUserInfo, given->userSummary, given->clubInfo ? given->clubInfo->name : "",
                            divisionNameOf(given->userSummary.division), given->userSummary.division);
        const auto awards = awardsOf(given->userSummary);
        awardsList->showAll(awards);
        // The notice is switched both ways, so it also goes away when the screen is loaded again
        // with awards.
        noAwards->setActive(awards.empty());
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

Promise<> showClubAwards(ClubAwardsScreenData data) {
    // The view is dropped from the result; callers learn only that loading has succeeded or
    // failed.
    return loadWindow(awardsScreen, std::move(data)).then([](const Ref<UIView>&) {});
}

}
