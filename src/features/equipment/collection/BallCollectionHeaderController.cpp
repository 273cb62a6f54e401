/*
 * Fills the header of a collection with its owner's name, picture, division, trophies and share of
 * the released balls. It also holds two helpers for the collection's screens: one counts the
 * collected balls, the other posts an analytics event with common facts. The header and the tab
 * for all balls both use that count, so they agree. updateHeader can be called again with fresher
 * data, and parts that are missing are passed over.
 */
#include "features/equipment/collection/BallCollectionHeaderController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"

namespace Game {

static const ComponentClass<BallCollectionHeaderController> ballCollectionHeaderClass("BallCollectionHeaderController");

void BallCollectionHeaderController::describe(Fields<BallCollectionHeaderController>& f) {
    f.optional("profilePic", &BallCollectionHeaderController::profilePic);
    f.optional("profileName", &BallCollectionHeaderController::profileName);
    f.optional("divisionIcon", &BallCollectionHeaderController::divisionIcon);
    f.optional("trophyText", &BallCollectionHeaderController::trophyText);
    f.optional("ballStatsText", &BallCollectionHeaderController::ballStatsText);
}

void BallCollectionHeaderController::updateHeader(const UserSummary& userSummary,
                                                  const SocialUserInfo& socialUserInfo) {
    if (profileName) profileName->setText(NameUtil::trimToLength(socialUserInfo.name, longestName));
    if (profilePic) profilePic->setUserAndImage(socialUserInfo).ifPossible();
    if (divisionIcon) showDivision(*divisionIcon, userSummary.division);
    if (trophyText) trophyText->setText(toText(userSummary.totalTrophies(), NumberFormat::Thousands));
    if (ballStatsText)
        ballStatsText->setText(
            std::to_string(collectedBalls(userSummary)) + "/" +
            std::to_string(getService<InventoryServiceApi>().getReleasedBallProgressionItemList().size()));
}

int collectedBalls(const UserSummary& userSummary) {
    // Acquired balls that aren't in the released list are left out, which keeps the count from
    // exceeding the total beside it. With three acquired and one of them unreleased, the result is
    // 2.
    const auto released = getService<InventoryServiceApi>().getReleasedBallProgressionItemList();
    // Goes by the ids alone: 1234 pieces of one ball count as one.
    return int(std::ranges::count_if(userSummary.ballCollection.ballsAcquired,
                                     [&](auto& ball) { return released.contains(ball.first); }));
}

void tellOfCollection(const std::string& event, const std::string& screen, const std::string& action, bool isOwn,
                      Json::Object more) {
    // These facts describe the player at this device, even when the collection belongs to another
    // one. IS_USERS_COLLECTION tells the two cases apart.
    const User& user = player();
    // The caller's object was taken by value, so the additions stay in here. A key of the same
    // name from the caller is overwritten.
    more["MESSAGE_TIME"] = screen, more["ACTION"] = action, more["IS_USERS_COLLECTION"] = isOwn;
    more["TROPHIES"] = user.h2hUserData->getTotalTrophies();
    // For a player without a division the key is left out instead of being sent empty.
    if (const auto division = divisionIdOf(user.leagueUserData)) more["DIVISION_ID"] = *division;
    AnalyticsUtils::post(event, more);
}

}
