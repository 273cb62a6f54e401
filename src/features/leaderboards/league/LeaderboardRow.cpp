/*
 * Fills the rows of a standings list from their data: players of a league or of the trophy board,
 * and the lines that mark a zone. Rows are reused, so a player's row counts its requests, and an
 * answer that comes after the row has moved on is ignored. The player's own row takes name and
 * picture from the local user, while other rows show a placeholder until their player is known.
 */
#include "features/leaderboards/league/LeaderboardRow.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/social/UserInfoManager.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {
const ComponentClass<LeaderboardList> leaderboardListClass("LeaderboardList");
const ComponentClass<LeaderboardRow> leaderboardRowClass("LeaderboardRow");
const ComponentClass<LeaderGroupDividerRow> dividerRowClass("LeaderGroupDividerRow");
// Longer names are cut by showPlayer, for the player's own row as well.
constexpr int longestNameInRow = 14;
constexpr Seconds countingTime = 0.5s;
}

// The flag stays in the data, so a row that is bound later picks it up in UpdateImmediateData. A
// row that is already bound changes at once, and only in its alpha: its node stays active.
void LeaderboardItemData::setAllowDisplay(bool isAllowed) {
    allowDisplay = isAllowed;
    if (item())
        if (auto* group = item()->node().get<CanvasGroup>()) group->setAlpha(isAllowed ? 1 : 0);
}

// --- a player's row

void LeaderboardRow::describe(Fields<LeaderboardRow>& f) {
    using R = LeaderboardRow;
    f("canvasGroup", &R::canvasGroup), f("ground", &R::ground);
    f("rankField", &R::rankField), f("userNameField", &R::userNameField), f("prizeField", &R::prizeField);
    f("coinSign", &R::coinSign), f("trophySign", &R::trophySign);
    f("profilePic", &R::profilePic), f("prizeImage", &R::prizeImage);
}

void LeaderboardRow::setRank(int rank) { rankField->setText(toOrdinal(rank, NumberFormat::Thousands)); }

void LeaderboardRow::countRank(int from, int to) {
    UIUtil::tweenBetweenValuesOrdinal(from, to, countingTime, *rankField, "{0}");
}

void LeaderboardRow::Cleanup() {
    // Makes an answer still under way outdated: if it was asked as request 3, the count is now 4
    // and the comparison on arrival fails.
    ++request;
    profilePic->reset();
    prizeImage->setToDefaultImage();
    LeaderboardItem::Cleanup();
}

void LeaderboardRow::UpdateImmediateData() {
    const LeaderboardItemData& row = *data();
    canvasGroup->setAlpha(row.getAllowDisplay() ? 1 : 0);
    ground->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    setRank(row.rank);
    // Chooses the coin or the trophy layout. A row without a league entry must have a
    // leaderboardEntry, which is read below without a check.
    const bool isOfLeague = row.leagueLeaderboardEntry.has_value();
    coinSign->setActive(isOfLeague);
    trophySign->setActive(!isOfLeague);
    prizeField->setText(toText(isOfLeague ? row.leagueLeaderboardEntry->coins : row.leaderboardEntry->rowData.trophies,
                               NumberFormat::Thousands));
    prizeImage->node().setActive(row.bagTypeReward.has_value());
    if (row.bagTypeReward) prizeImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(*row.bagTypeReward));
    if (row.isUserRow) return showPlayer({player().id, player().username, player().profilePicURL});
    // The placeholder has to be set before the question, since the answer can come at once and
    // would otherwise be overwritten.
    userNameField->setText(translate("common", "retrieving"));
    profilePic->reset();
    if (auto* players = UserInfoManager::instance())  // a player who is known already is there at once
        players->getSocialUserInfoData(row.userId())
            .then(this,
                  [this, mine = ++request](const SocialUserInfo& player) {
                      if (mine == request) showPlayer(player);
                  })
            .ifPossible();  // when it fails, the text from above stays
}

void LeaderboardRow::showPlayer(const SocialUserInfo& player) {
    userNameField->setText(NameUtil::trimToLength(player.name, longestNameInRow));
    profilePic->setUserAndImage(player).ifPossible();
}

// --- where a zone begins

void LeaderGroupDividerRow::describe(Fields<LeaderGroupDividerRow>& f) {
    f("titleField", &LeaderGroupDividerRow::titleField);
    f.event("onPromotion", &LeaderGroupDividerRow::onPromotion);
    f.event("onRelegation", &LeaderGroupDividerRow::onRelegation);
}

void LeaderGroupDividerRow::UpdateImmediateData() {
    // Data without a zone also compares as false here and would be shown as relegation.
    const bool isPromotion = data()->zoneType == ZoneType::PROMOTION;
    titleField->setText(translate("leagues", isPromotion ? "label.promotion" : "label.relegation"));
    (isPromotion ? onPromotion : onRelegation)();
}

}
