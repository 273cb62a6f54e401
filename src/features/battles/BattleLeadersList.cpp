/*
 * Fills one row of a ranking board from its data: the ground, the place, the coins or points, and
 * the player. `UpdateImmediateData` sets each of these whatever the row holds, so a row that is
 * used again keeps nothing of the player before.
 */
#include "features/battles/BattleLeadersList.h"

#include "core/text/NumberExtensions.h"
#include "engine/math/Palette.h"

namespace Game {

static const ComponentClass<BattleLeadersListItem> battleLeadersListItemClass("BattleLeadersListItem");
static const ComponentClass<BattleLeadersList> battleLeadersListClass("BattleLeadersList");

static constexpr int longestLeadersName = 14;
static constexpr std::int64_t tooLongToWrite = 1'000'000'000;  // coins

void BattleLeadersListItem::describe(Fields<BattleLeadersListItem>& f) {
    using Row = BattleLeadersListItem;
    f("ground", &Row::ground), f("rankField", &Row::rankField), f("userNameField", &Row::userNameField);
    f("coinField", &Row::coinField), f("coinSign", &Row::coinSign), f("profilePic", &Row::profilePic);
}

void BattleLeadersListItem::UpdateImmediateData() {
    const auto& row = *data();
    ground->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    // For the place 100 with `isLastRank` set, this reads "100th+" in English.
    rankField->setText(toOrdinal(row.rank, NumberFormat::Thousands) + (row.isLastRank ? "+" : ""));
    // Asks whether coins are set, not how many: 0 coins still show the sign, points alone don't.
    coinSign->setActive(row.coinsEarned.has_value());
    const std::int64_t coins = row.coinsEarned.value_or(0);
    // 999,999,999 coins are still written in full, one more is rounded. With neither coins nor
    // points the field is emptied.
    coinField->setText(row.coinsEarned    ? coins < tooLongToWrite ? toText(coins, NumberFormat::Thousands)
                                                                   : toBigRounded(coins, NumberFormat::Thousands)
                          : row.pointsEarned ? toText(*row.pointsEarned, NumberFormat::Thousands)
                                          : "");
    showPlayer(row.userId, longestLeadersName);
}
}
