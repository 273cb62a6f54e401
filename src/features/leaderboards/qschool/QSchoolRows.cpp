/*
 * Draws the player's header and the rows of steps on the school screen. A row gets its step model
 * in show(), which puts state, progress, texts and reward into the widgets and keeps the model for
 * the buttons. The buttons change nothing themselves: claim and skip go to the controller that the
 * model points to, and info opens the step's link. The row's picture and the controller's claim
 * both rely on shownReward(), so what flies to the wallet matches what the row showed.
 */
#include "features/leaderboards/qschool/QSchoolRows.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/qschool/QSchoolScreenController.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "features/store/RewardUtil.h"
#include "features/store/StoreUIUtil.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<QSchoolHeader> qSchoolHeaderClass("QSchoolHeader");

static constexpr int longestName = 14;

void QSchoolHeader::describe(Fields<QSchoolHeader>& f) {
    f("profilePic", &QSchoolHeader::profilePic), f("profileName", &QSchoolHeader::profileName);
    f("trophyText", &QSchoolHeader::trophyText), f("qSchoolStartedText", &QSchoolHeader::qSchoolStartedText);
    f("divisionIcon", &QSchoolHeader::divisionIcon), f("divisionText", &QSchoolHeader::divisionText);
}

void QSchoolHeader::setData(const UserSummary& summary, const SocialUserInfo& info) {
    profileName->setText(NameUtil::trimToLength(info.name, longestName));
    profilePic->setUserAndImage(info).ifPossible();
    trophyText->setText(toText(summary.totalTrophies(), NumberFormat::Thousands));
    showDivision(*divisionIcon, summary.division);
    divisionText->setText(divisionNameOf(summary.division));
    const auto joined = summary.dateJoined;
    // The join date is optional. The label is written in both cases, so a date from an earlier
    // call does not stay.
    qSchoolStartedText->setText(joined ? translate("qschool", "screen.start", {{"val", shortDate(*joined)}}) : "");
}

static const ComponentClass<QSchoolMissionItem> qSchoolMissionItemClass("QSchoolMissionItem");

void QSchoolMissionItem::describe(Fields<QSchoolMissionItem>& f) {
    using I = QSchoolMissionItem;
    f("nodeLineLeft", &I::nodeLineLeft), f("nodeLineRight", &I::nodeLineRight);
    f("detailsBtn", &I::detailsBtn), f("claims", &I::claims);
    f("titleText", &I::titleText), f("bodyText", &I::bodyText), f("statusText", &I::statusText);
    f("progressBar", &I::progressBar), f("rewardImage", &I::rewardImage), f("rewardQty", &I::rewardQty);
    f("rewardName", &I::rewardName);
    f.event("onLocked", &I::onLocked), f.event("onUnlocked", &I::onUnlocked), f.event("onCollected", &I::onCollected);
    f.event("onReadyToCollect", &I::onReadyToCollect), f.event("onSkipped", &I::onSkipped);
    f.method("onClaimBtn", &I::onClaimBtn), f.method("onInfoBtn", &I::onInfoBtn), f.method("onSkipBtn", &I::onSkipBtn);
}

// Returns a shared pointer to the part, so it outlives the local list. With coins before a bag the
// loop finds the bag; with coins before gems and no bag, the coins are taken.
std::shared_ptr<const IReward> QSchoolMissionItemDataModel::shownReward() const {
    const ShownRewards parts = rewardItem ? RewardUtil::GetReward(*rewardItem) : ShownRewards();
    for (auto& part : parts)
        if (dynamic_cast<const RewardUtil::AnyBag*>(part.get())) return part;
    return parts.empty() ? nullptr : parts.front();
}

void QSchoolMissionItem::show(QSchoolMissionItemDataModel& step) {
    using enum QSchoolMissionItemDataModel::QSchoolMissionState;
    // Throws std::bad_weak_ptr unless a shared_ptr owns the step, which rowOf() sees to with
    // make_shared. Holding the step here keeps it alive for the button handlers.
    itemData = step.shared_from_this();
    // Has to keep the order of QSchoolMissionState, since the state picks the entry: Collected is
    // the enum's value 3, and onCollected stands at index 3.
    Event<>* const events[] = {&onLocked, &onUnlocked, &onReadyToCollect, &onCollected, &onSkipped};
    (*entryFor(step.state, events))();
    setState(*claims, step.isFirstToCollect ? "first" : "");
    progressBar->setFillAmountInstant(float(step.progress), float(step.maxProgress));
    statusText->setText(step.state == Collected ? translate("qschool", "screen.item.complete")
                        : step.state == Skipped ? translate("qschool", "screen.item.skip-status")
                                                : "");
    nodeLineLeft->setActive(step.hasItemBefore);
    nodeLineRight->setActive(step.hasItemAfter);
    titleText->setText(getLocalizedName(step.qSchoolItem));
    bodyText->setText(getLocalizedDescription(step.qSchoolItem));
    detailsBtn->setActive(!step.qSchoolItem.metadata.detailsLink.empty());
    showReward(step);
}

void QSchoolMissionItem::showReward(const QSchoolMissionItemDataModel& step) {
    const auto reward = step.shownReward();
    rewardImage->node().setActive(reward != nullptr);
    const std::int64_t amount = reward ? showRewardPicture(*rewardImage, *reward) : 0;
    rewardName->setText(reward ? StoreUIUtil::getRewardName(reward.get()) : "");
    // An amount of 5 reads "x5", while 1, or the 0 used when there is no reward, leaves the label
    // empty.
    rewardQty->setText(amount > 1 ? "x" + toText(amount, NumberFormat::Thousands) : "");
}

void QSchoolMissionItem::onClaimBtn() {
    // itemData is null until show() has run. The centre of the reward picture is where a flying
    // currency starts.
    if (itemData && itemData->controller)
        itemData->controller->claim(*itemData, Element::of(rewardImage->node())->worldRect().center());
}

void QSchoolMissionItem::onInfoBtn() {
    if (itemData && !itemData->qSchoolItem.metadata.detailsLink.empty())
        FlowManager::instance()->loadHyperlink(itemData->qSchoolItem.metadata.detailsLink).catchError(tellFailure);
}

void QSchoolMissionItem::onSkipBtn() {
    if (itemData && itemData->controller) itemData->controller->askToSkip(*itemData);
}

}
