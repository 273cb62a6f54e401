/*
 * Shows the club ranking of one stage, taken from the answers kept per stage or else asked from
 * the battle service. show() notes the wanted stage before it asks, so an answer that arrives
 * after a switch to another stage can be kept without being drawn. Kept answers, new ones and
 * failures all end in fill(), which also takes away the sign for fetching.
 */
#include "features/battles/results/BattleClubTable.h"

#include <set>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "models/User.h"
#include "ui/lists/ListViewController.h"

namespace Game {

static const ComponentClass<BattleClubTable> battleClubTableClass("BattleClubTable");

void BattleClubTable::describe(Fields<BattleClubTable>& f) {
    f("clubs", &BattleClubTable::clubs), f("noClubDataText", &BattleClubTable::noClubDataText);
    f("fetchingClubs", &BattleClubTable::fetchingClubs);
}

const BattleGuildLeaderboardResult* BattleClubTable::known(int stageIndex) const {
    const auto found = stageGuildLeaderboards.find(stageIndex);
    return found == stageGuildLeaderboards.end() ? nullptr : &found->second;
}

void BattleClubTable::show(const std::string& battleId, int stageIndex) {
    shownStage = stageIndex;
    if (const auto* found = known(stageIndex)) return fill(*found);
    // Clears the rows of the stage shown before, which would otherwise stand under the sign for
    // fetching.
    clubs->setData(ClubOverviewList::Data());
    noClubDataText->setActive(false);
    fetchingClubs->setActive(true);
    getService<BattleServiceApi>()
        .getGuildLeaderboard(battleId, stageIndex)
        .then(this,
              [this, stageIndex](const BattleGuildLeaderboardResult& found) {
                  // An empty answer is not kept, so the next show() of this stage asks again.
                  if (!found.topEntries.empty()) stageGuildLeaderboards[stageIndex] = found;  // the round is over
                  if (stageIndex == shownStage) fill(found);
              })
        .catchError(this, [this, stageIndex](const Failure&) {
            // An empty result makes fill() show the text for missing data. Nothing is stored, so a
            // later show() tries once more.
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
            // A club can be in both lists. The top entries are read first, so a club that is third
            // there and also among the local entries gets one row, in its top position.
            if (!listed.insert(entry.guildId).second) continue;
            const auto& row = rows.emplace_back(std::make_shared<ClubOverviewItemData>());
            row->guildId = entry.guildId, row->rank = entry.rank;
            // A player without a club has an empty id here, and the first check keeps that from
            // matching any entry.
            row->isUserGuild = !own.empty() && entry.guildId == own;
            row->guildPoints = entry.totalScore, row->participatingMembers = entry.participatingMemberCount;
            row->showClubPointsIcon = false, row->showRankOrdinal = true;
        }
    noClubDataText->setActive(rows.empty());
    // This needs the complete rows and has to come before the next statement, which moves them
    // into the list.
    showLeftOutPlaces(rows);
    clubs->setData(std::move(rows));
    // Only after setData does the list hold the row to jump to.
    clubs->jumpTo([](const ClubOverviewItemData& club) { return club.isUserGuild; });
}
}
