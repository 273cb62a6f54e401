#include "features/battles/BattleLeadersList.h"

#include "core/text/NameUtil.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/social/UserInfoManager.h"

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
    rankField->setText(toOrdinal(row.rank, NumberFormat::Thousands) + (row.isLastRank ? "+" : ""));
    coinSign->setActive(row.coinsEarned.has_value());
    const std::int64_t coins = row.coinsEarned.value_or(0);
    coinField->setText(row.coinsEarned    ? coins < tooLongToWrite ? toText(coins, NumberFormat::Thousands)
                                                                   : toBigRounded(coins, NumberFormat::Thousands)
                          : row.pointsEarned ? toText(*row.pointsEarned, NumberFormat::Thousands)
                                          : "");
    userNameField->setText(translate("common", "retrieving"));
    profilePic->reset();
}

// The row may show somebody else by the time that the answer comes.
void BattleLeadersListItem::UpdateDirtyData() {
    const auto shown = sharedData();
    if (shown->userId.empty() || !UserInfoManager::instance()) return OnUpdateComplete();
    UserInfoManager::instance()
        ->getSocialUserInfoData(shown->userId)
        .then(this,
              [this, shown](const SocialUserInfo& player) {
                  if (sharedData() != shown) return;
                  userNameField->setText(NameUtil::trimToLength(player.name, longestLeadersName));
                  profilePic->setUserAndImage(player).ifPossible();
              })
        .ifPossible()
        .finally(this, [this] { OnUpdateComplete(); });
}

void BattleLeadersListItem::Cleanup() {
    profilePic->reset();
    ListViewItem::Cleanup();
}

}
