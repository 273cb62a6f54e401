/*
 * Fills the two tables of a battle stage, one for the players and one for the clubs. The players'
 * table turns a leaderboard into list items, puts a line between those who go through and the
 * rest, and leaves it to the row class to paint an item. The clubs' table asks the server for a
 * stage it does not know yet and keeps the answer by stage. Both remember which stage they show:
 * the first so as to scroll just when the stage changes, the second so as to leave out answers
 * that come too late.
 */
#include "features/battles/results/BattleTables.h"

#include <set>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Pictures.h"
#include "engine/math/Palette.h"
#include "models/User.h"
#include "ui/lists/ListViewController.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BattleStandingsItem> battleStandingsItemClass("BattleStandingsItem");
static const ComponentClass<BattleStandingsList> battleStandingsListClass("BattleStandingsList");
static const ComponentClass<BattleStageTable> battleStageTableClass("BattleStageTable");

static constexpr const char *playersRow = "BattleStandingsItem", *lineRow = "BattleStandingsLine";

// --- a row

void BattleStandingsItem::describe(Fields<BattleStandingsItem>& f) {
    using Row = BattleStandingsItem;
    // Optional, as the line between the players is built from the same row class without these
    // parts.
    f.optional("userRow", &Row::userRow), f.optional("rankField", &Row::rankField);
    f.optional("userNameField", &Row::userNameField), f.optional("resultField", &Row::resultField);
    f.optional("scoreField", &Row::scoreField), f.optional("resultSign", &Row::resultSign);
    f.optional("profilePic", &Row::profilePic);
}

void BattleStandingsItem::UpdateImmediateData() {
    // Stands for the whole set of parts: an item without a ground is the line, and the code below
    // would reach for labels that it does not have.
    if (!userRow) return;
    const auto& shown = *data();
    const BattleStageLeaderboard::Row& row = shown.row;
    userRow->setColor(shown.isUserRow ? Palette::dew : Palette::cream);
    // A missing rank counts as 0. A dash also stands for a player who has a rank but has not
    // played a shot yet.
    const int rank = row.rank.value_or(0);
    rankField->setText(rank < 1 || row.shotCount < 1 ? "-" : toOrdinal(rank, NumberFormat::Thousands));
    scoreField->setText(toText(row.points, NumberFormat::Thousands));
    // The last stage sends nobody further, so word and sign stay hidden there even when it is
    // complete.
    const bool isCertain = shown.stageComplete && !shown.lastStage;
    resultField->setText(isCertain ? translate("battle", shown.advanced ? "result-through" : "result-out") : "");
    // Switched off as well as on, so that an item filled a second time does not keep the sign of
    // its earlier data.
    for (Node* part : {&resultField->node(), &resultSign->node()}) part->setActive(isCertain);
    if (isCertain) {
        resultSign->setSprite(world().part<Pictures>().find(shown.advanced ? "icons/done" : "icons/close"));
        resultSign->setColor(shown.advanced ? Palette::mown : Palette::hazard);
    }
    showPlayer(row.userId);
}

// --- the table

void BattleStageTable::describe(Fields<BattleStageTable>& f) {
    using Table = BattleStageTable;
    f("list", &Table::list), f("scrollRect", &Table::scrollRect), f("scrollGroup", &Table::scrollGroup);
    f("scrollToUserInList", &Table::scrollToUserInList), f("noPlayerDataText", &Table::noPlayerDataText);
}

void BattleStageTable::created() {
    scrollToUserInList->onScrollToUserInListStarted.subscribe(this,
                                                              [] { UISounds::playSfx("Golf_UI_StandingsScroll"); });
}

// Forgetting the stage makes the next show() find the player's row again, even if it is the same
// stage as before.
void BattleStageTable::clear() {
    positioned.reset();
    noPlayerDataText->setActive(true);
    list->setData({});
}

void BattleStageTable::show(const BattleStageLeaderboard& table, const Stage& stage) {
    constexpr Seconds fadeTime{0.3};
    const std::string player = getService<UserServiceApi>().getUserId().value_or("");
    BattleStandingsList::Data rows;
    std::shared_ptr<BattleStandingsItemData> own;
    // For the last stage the line counts as drawn from the start, which keeps it out of that
    // table.
    bool hasLine = stage.isLast;
    for (const auto& entry : table.rows) {
        const bool advances = table.isAdvancing(entry.userId);
        // The exchange comes last, so it runs just when the other two conditions hold, and it lets
        // the line in once. With A and B through and C and D out, C puts the line below B, and D
        // finds hasLine already true.
        if (!advances && !rows.empty() && !std::exchange(hasLine, true))
            rows.push_back(std::make_shared<BattleStandingsItemData>(lineRow));
        const auto& row = rows.emplace_back(std::make_shared<BattleStandingsItemData>(playersRow));
        row->row = entry;
        row->isUserRow = entry.userId == player;
        row->advanced = advances, row->lastStage = stage.isLast, row->stageComplete = stage.isComplete;
        if (row->isUserRow) own = row;
    }
    noPlayerDataText->setActive(rows.empty());
    // An empty value differs from every index, so the first table is positioned too. New figures
    // for the same stage skip this block and leave the scroll position alone.
    if (std::exchange(positioned, stage.index) != stage.index) {
        if (own) {
            // The table is invisible while it moves to the player's row, and fades in once isThere
            // is resolved.
            scrollGroup->setAlpha(0);
            const Promise<> isThere("the table at the player's row");
            isThere.then(this, [this, fadeTime] { scrollGroup->fadeTo(1, fadeTime); });
            scrollToUserInList->init(*scrollRect, own, isThere);
        } else {
            list->resetScroll();
        }
    }
    list->setData(std::move(rows));
}

static const ComponentClass<BattleClubTable> battleClubTableClass("BattleClubTable");

void BattleClubTable::describe(Fields<BattleClubTable>& f) {
    f("clubs", &BattleClubTable::clubs), f("noClubDataText", &BattleClubTable::noClubDataText);
    f("fetchingClubs", &BattleClubTable::fetchingClubs);
}

// The pointer stays good while other stages are added, since a std::map does not move its entries.
const BattleGuildLeaderboardResult* BattleClubTable::known(int stageIndex) const {
    const auto found = stageGuildLeaderboards.find(stageIndex);
    return found == stageGuildLeaderboards.end() ? nullptr : &found->second;
}

void BattleClubTable::show(const std::string& battleId, int stageIndex) {
    // Set before anything is asked, because the answers compare their own stage with it.
    shownStage = stageIndex;
    if (const auto* found = known(stageIndex)) return fill(*found);
    clubs->setData(ClubOverviewList::Data());
    noClubDataText->setActive(false);
    fetchingClubs->setActive(true);
    getService<BattleServiceApi>()
        .getGuildLeaderboard(battleId, stageIndex)
        .then(this,
              [this, stageIndex](const BattleGuildLeaderboardResult& found) {
                  // An empty answer is not kept, so the stage is asked for again the next time it
                  // is shown.
                  if (!found.topEntries.empty()) stageGuildLeaderboards[stageIndex] = found;  // the round is over
                  // If the player goes from stage 0 to stage 1 before the answer for 0 is there,
                  // that answer is stored but not drawn over stage 1.
                  if (stageIndex == shownStage) fill(found);
              })
        .catchError(this, [this, stageIndex] {
            // An empty result takes away the waiting sign and shows the text for no clubs.
            if (stageIndex == shownStage) fill({});
        });
}

void BattleClubTable::fill(const BattleGuildLeaderboardResult& found) {
    fetchingClubs->setActive(false);
    const std::string own = player().guildUserData->activeGuild;
    std::set<std::string> listed;
    ClubOverviewList::Data rows;
    for (const auto* entries : {&found.topEntries, &found.userLocalEntries})
        for (const BattleGuildLeaderboardEntry& entry : *entries) {
            // The player's club can be in both lists. The top entries come first, so its second
            // appearance is dropped here.
            if (!listed.insert(entry.guildId).second) continue;
            const auto& row = rows.emplace_back(std::make_shared<ClubOverviewItemData>());
            row->guildId = entry.guildId, row->rank = entry.rank;
            row->isUserGuild = !own.empty() && entry.guildId == own;
            row->guildPoints = entry.totalScore, row->participatingMembers = entry.participatingMemberCount;
            row->showClubPointsIcon = false, row->showRankOrdinal = true;
        }
    noClubDataText->setActive(rows.empty());
    showLeftOutPlaces(rows);
    clubs->setData(std::move(rows));
    // Comes after setData, since the search is for a row of the new data.
    clubs->jumpTo([](const ClubOverviewItemData& club) { return club.isUserGuild; });
}

}
