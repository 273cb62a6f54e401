/*
 * Runs the school screen: loads the player's data, builds a row for each step, and lets the player
 * claim rewards or skip steps. beginLoad() starts two requests whose answers afterLoad() hands to
 * the header, and subscribes updateMissionsList() to progress and language changes. That method
 * builds new rows from the service's steps through rowOf() instead of patching old ones. A claim
 * runs from claim() through opening and collect(), then tells the service, whose update event
 * rebuilds the list. A skip asks the player first and then goes to the service.
 */
#include "features/leaderboards/qschool/QSchoolScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

const ComponentClass<QSchoolScreenController> qSchoolScreenClass("QSchoolScreenController");

// For developers who open this screen alone: a player after five matches who has not looked in yet.
const ViewExample qSchoolExample(qSchoolScreen, [] {
    User& user = player();
    user.qSchool = std::make_shared<QSchoolUserData>(
        QSchoolUserData{.group = "standard", .itemProgress = 1, .activeItemId = "ready_to_pin", .enabled = true});
    user.qSchool->completedItemIds = {"warm_up", "lucky_day", "big_stage"};
    // rowOf() looks at grants before completed ids, so these two steps come out as ReadyToCollect,
    // and warm_up, completed without a grant, as Collected. schoolGrantsOf() passes over grants
    // with another reason.
    for (const char* step : {"lucky_day", "big_stage"}) {
        auto grant = std::make_shared<QSchoolRewardGrant>();
        grant->reason = GrantReason::qSchoolTierComplete;
        grant->qSchoolRewardDefn.itemId = step;
        user.rewards->rewardsToClaim.push_back(std::move(grant));
    }
    return ViewData();
});

constexpr const char *skipAllTiersLock = "skipAllTiersLock", *skipTierLock = "qSchoolSkipTierLock",
                     *claimLock = "qSchoolClaimLock";

// Null for a null reward, for anything but a currency, and for other currency types; collect()
// then returns the rewards instead of letting them fly.
const RewardUtil::CurrencyReward* walletReward(const IReward* reward) {
    const auto* currency = dynamic_cast<const RewardUtil::CurrencyReward*>(reward);
    const bool isInWallet = currency && (currency->currencyType == CurrencyType::Virtual ||
                                         currency->currencyType == CurrencyType::Premium);
    return isInWallet ? currency : nullptr;
}

// Later checks win: a pin pack can replace the bag type of a club pack, and special pins replace
// the item type of a pin pack.
OpenMysteryRewardsLoadData windowOf(const RewardItem& reward) {
    OpenMysteryRewardsLoadData window{.mysteryBagType = BagType::special};
    if (!reward.clubPackIds.empty()) window.mysteryBagType = getBagTypeFromRewardId(reward.clubPackIds.front());
    if (!reward.pinPackIds.empty()) {
        const std::string& pack = reward.pinPackIds.front();
        // Reads what follows the last dot: "pins.12" ends in a number and keeps the bag type set
        // so far, while "pins.gold" has its type looked up. Without a dot, npos + 1 wraps to 0 and
        // the whole id is read.
        if (!readNumber<int>(std::string_view(pack).substr(pack.rfind('.') + 1)))
            window.mysteryBagType = getBagTypeFromRewardId(pack);
        window.storeItemType = "pinPack";
    }
    if (!reward.specialPins.empty()) window.storeItemType = "specialPinPack";
    if (reward.metadata && reward.metadata->bagImage) window.bagImageUrl = reward.metadata->bagImage->image;
    window.locationOpened = "qSchool-screen", window.rewardSource = "qSchool";
    return window;
}

}

void QSchoolScreenController::describe(Fields<QSchoolScreenController>& f) {
    f.inherit<AwaitedScreen>();
    using S = QSchoolScreenController;
    f("missionsList", &S::missionsList), f("missionItemBlueprint", &S::missionItemBlueprint);
    f("flyingIcon", &S::flyingIcon), f("qSchoolHeader", &S::qSchoolHeader), f("progressBar", &S::progressBar);
    f("skipAll", &S::skipAll), f("coins", &S::coins), f("gems", &S::gems);
    f.method("onSkipQSchoolBtn", &S::onSkipQSchoolBtn), f.method("onInfoBtn", &S::onInfoBtn);
}

// --- life

void QSchoolScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    if (const auto* asked = data.as<QSchoolScreenLoadData>()) stepToCollect = asked->stepToCollect;
    const std::string& id = player().id;
    addLoadDependency(getService<UserServiceApi>().getUserSummary(id).then(
        this, [this](const UserSummary& own) { userSummary = own; }));
    addLoadDependency(getService<SocialUserServiceApi>().getSocialUserInfo(id).then(
        this, [this](const SocialUserInfo& own) { socialUserInfo = own; }));
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateMissionsList(); });
    // Rows translate their texts while show() runs, so a change of language needs the list made
    // again too.
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] { updateMissionsList(); });
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
    AnalyticsUtils::post("enter-menu", {{"MENU", "Q_SCHOOL"}, {"WHAT", "SCREEN"}});
}

void QSchoolScreenController::afterLoad() {
    AwaitedScreen::afterLoad();
    qSchoolHeader->setData(userSummary, socialUserInfo);
}

void QSchoolScreenController::didShow() {
    AwaitedScreen::didShow();
    // Emptied as it is read, so that showing the screen again does not repeat the claim. If the
    // step found has no grants waiting, claim() returns at once.
    const std::string wanted = std::exchange(stepToCollect, "");
    for (auto& row : missionsList->data.all())
        if (const auto step = std::dynamic_pointer_cast<Step>(row); step && step->qSchoolItem.id == wanted)
            return claim(*step, Element::of(progressBar->node())->worldRect().center());
}

// --- its steps

void QSchoolScreenController::updateMissionsList() {
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    int done = 0, total = 0;
    bool isAnyLeft = false, hasFlag = false;
    const auto items = getService<QSchoolServiceApi>().getUserQSchoolItems();
    for (const QSchoolItem& item : items) {
        const auto row = rowOf(item, *player().qSchool);
        row->hasItemBefore = !rows.empty();
        // rows does not hold this row yet. Of three items, the first gives 0 + 1 < 3 and has one
        // after it; the third gives 2 + 1 < 3, which is false.
        row->hasItemAfter = rows.size() + 1 < items.size();
        // exchange() returns the old value: false for the first ready row, which gets the flag,
        // and true for later ones.
        if (row->state == Step::QSchoolMissionState::ReadyToCollect)
            row->isFirstToCollect = !std::exchange(hasFlag, true);
        isAnyLeft |= !player().qSchool->isDone(item.id);
        // With a finished step of 3 matches and an active one at 2 of 5, the bar stands at 5 of 8.
        done += row->progress, total += row->maxProgress;
        rows.push_back(row);
    }
    missionsList->data.ResetItems(rows);
    autoScroll(rows);
    progressBar->setFillAmountInstant(float(done), float(total));
    skipAll->setActive(isAnyLeft);
}

std::shared_ptr<QSchoolMissionItemDataModel> QSchoolScreenController::rowOf(const QSchoolItem& item,
                                                                            const QSchoolUserData& progress) {
    using enum Step::QSchoolMissionState;
    auto row = std::make_shared<Step>(missionItemBlueprint->name());
    row->qSchoolItem = item;
    row->controller = *this;
    row->rewardItem = getService<RewardServiceApi>().rewardItemFromRewardId(item.rewardId);
    for (auto& grant : schoolGrantsOf(player()))
        if (grant->qSchoolRewardDefn.itemId == item.id) row->rewardGrants.push_back(grant->grantId);
    // Full progress holds for ready, skipped and collected steps. The last branch below lowers it,
    // to itemProgress for the active step and to 0 for a locked one.
    row->progress = row->maxProgress = item.h2hRequired;
    // Has to come first: a step whose grant still waits can also be in completedItemIds, and would
    // otherwise show as Collected with no way to claim.
    if (!row->rewardGrants.empty())
        row->state = ReadyToCollect;
    else if (std::ranges::count(progress.skippedItemIds, item.id))
        row->state = Skipped;
    else if (std::ranges::count(progress.completedItemIds, item.id))
        row->state = Collected;
    else {
        const bool isActive = item.id == progress.activeItemId;
        row->state = isActive ? Unlocked : Locked;
        row->progress = isActive ? progress.itemProgress : 0;
    }
    return row;
}

// Scrolls to a reward that waits for the player, else to the step that the player is at.
void QSchoolScreenController::autoScroll(const std::vector<std::shared_ptr<SimpleBaseModel>>& rows) {
    using enum Step::QSchoolMissionState;
    // The state is the outer loop, so a ready row further down wins over an unlocked one above it.
    // The cast relies on updateMissionsList() putting only Step rows in the list. If neither state
    // occurs, no scroll is made.
    for (const auto wanted : {ReadyToCollect, Unlocked})
        for (std::size_t i = 0; i < rows.size(); ++i)
            if (static_cast<const Step&>(*rows[i]).state == wanted) {
                (void)missionsList->ScrollTo(int(i));
                return;
            }
}

// --- what waits there

// The list is made anew after each claim, even a failed one: what still waits can be tried again.
void QSchoolScreenController::claim(const Step& step, Vec2 from) {
    if (opening.isUnderWay() || step.rewardGrants.empty()) return;
    UISounds::playSfx("click");
    // The callback holds copies of the grants and the reward, not the step, because the list may
    // be rebuilt before it runs.
    opening
        .open(claimLock, step.rewardItem ? windowOf(*step.rewardItem) : OpenMysteryRewardsLoadData(),
              [this, grants = step.rewardGrants, shown = step.shownReward(), from] {
                  return collect(grants, shown, from);
              })
        .catchError(this,
                    [](const Failure& failure) {
                        tellFailure(failure);
                        // Returning a value turns the failure into an ordinary result, so the
                        // then() below runs after success and failure alike.
                        return false;
                    })
        .then(this, [](bool) { getService<QSchoolServiceApi>().onQSchoolRewardGrantClaimed(); });
}

// Coins and gems fly into the wallet, which tells of them without a window.
Promise<BagOpening::Rewards> QSchoolScreenController::collect(const std::vector<std::int64_t>& grants,
                                                              const std::shared_ptr<const IReward>& shown, Vec2 from) {
    // The answer may come after the screen is gone, so the callback is detached and checks its
    // Ref. After fly() the result is empty, which leaves the opening nothing to show; in the other
    // cases all claimed rewards are returned.
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(grants, GrantReason::qSchoolTierComplete)
        .then(detached([page = Ref(*this), shown, from](const std::vector<ClaimedRewardGrant>& claimed) {
            BagOpening::Rewards things;
            for (auto& grant : claimed) things.push_back(grant.rewardedItem);
            const auto* currency = walletReward(shown.get());
            if (!page || !currency || things.empty()) return things;
            page->fly(currency->currencyType, from);
            return BagOpening::Rewards();
        }));
}

void QSchoolScreenController::fly(CurrencyType currency, Vec2 from) {
    const Picture& wallet = currency == CurrencyType::Premium ? *gems : *coins;
    GolfUIUtil::playAnimationAndDismiss({}, wallet.sprite(), flyingIcon, Vec3(from, 0),
                                        Vec3(Element::of(wallet.node())->worldRect().center(), 0), 8, 1, &node());
}

// --- skipping

void QSchoolScreenController::skip(const std::string& question, const std::optional<std::string>& itemId,
                                   const char* lockKey) {
    auto modal = std::make_shared<GenericModalData>(translate("qschool", "screen.skip-title"), question, false);
    modal->addButton("no", translate("common", "no"), ActionType::ACCEPT);
    // Only this button carries an action. It captures the id and the key but not the screen, so
    // the request does not depend on the screen still being there.
    modal->addButton("yes", translate("common", "yes"), ActionType::REJECT, [itemId, lockKey] {
        lockedWhile(lockKey, getService<QSchoolServiceApi>().skipQSchoolItem(itemId)).catchError(tellFailure);
    });
    UIManager::instance()->openGenericPopup(std::move(modal));
}

void QSchoolScreenController::askToSkip(const Step& step) {
    skip(translate("qschool", "screen.skip-tier", {{"val", getLocalizedName(step.qSchoolItem)}}), step.qSchoolItem.id,
         skipTierLock);
}
// nullopt in place of an id goes with the question about skipping everything, and the service
// hands it on to the command as it is.
void QSchoolScreenController::onSkipQSchoolBtn() {
    skip(translate("qschool", "screen.skip-all"), std::nullopt, skipAllTiersLock);
}

void QSchoolScreenController::onInfoBtn() {
    auto modal = std::make_shared<GenericModalData>(translate("qschool", "screen.help.title"),
                                                    translate("qschool", "screen.help.body"), true);
    modal->forceEnableScrim = true;
    UIManager::instance()->openGenericPopup(std::move(modal));
}

}
