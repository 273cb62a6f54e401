/*
 * Decides whether an entry is played with mastery pins and reports it through a callback.
 * `initialize` stores the terms and the callback, works out both boosts and draws the state;
 * `askForMasteryPin` then answers yes or no, or switches to the offer of more pins without
 * answering. While that offer is open, an event heard in `started` brings back the normal state
 * once the pins suffice, but the player still has to confirm. `usingMasteryPin` holds the choice
 * for the current question, set from the saved preference and the school lock.
 */
#include "features/equipment/MasteryPinEntryController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/files/Preferences.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/StoreWindows.h"
#include "models/StoreSection.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<MasteryPinEntryController> masteryPinEntryClass("MasteryPinEntryController");

void MasteryPinEntryController::describe(Fields<MasteryPinEntryController>& f) {
    using C = MasteryPinEntryController;
    f("useMasteryPinToggle", &C::useMasteryPinToggle), f("masteryPinImage", &C::masteryPinImage);
    f("masteryPinProgressBar", &C::masteryPinProgressBar), f("rechargeButtonLabel", &C::rechargeButtonLabel);
    f("currentMasteryPinsText", &C::currentMasteryPinsText), f("masteryPinCostText", &C::masteryPinCostText);
    f("useMasteryPinBonusCoinsText", &C::useMasteryPinBonusCoinsText);
    f("useMasteryPinBonusClubPointsText", &C::useMasteryPinBonusClubPointsText);
    f.event("onStateDefault", &C::onStateDefault), f.event("onStatePinRecharge", &C::onStatePinRecharge);
    f.event("onLocked", &C::onLocked), f.event("onUnlocked", &C::onUnlocked);
    f.event("onStateUsePins", &C::onStateUsePins), f.event("onStateDontUsePins", &C::onStateDontUsePins);
    f.event("onHasCoinReward", &C::onHasCoinReward), f.event("onNoCoinReward", &C::onNoCoinReward);
    f.event("onHasClubPointsReward", &C::onHasClubPointsReward);
    f.event("onNoClubPointsReward", &C::onNoClubPointsReward);
    f.method("toggleMasteryPinsUse", &C::toggleMasteryPinsUse);
    f.method("tryAcceptUsage", &C::tryAcceptUsage);
    f.method("onRechargePin", &C::onRechargePin);
    f.method("pinBackButton", &C::pinBackButton);
    f.method("denyRecharge", &C::denyRecharge);
    f.method("onLockedBtn", &C::onLockedBtn);
}

static bool prefersPins() { return player().clientSettings->useMasteryPinsPreference; }
// At least one pin is required even if the cost is 0, so a player with an empty stock does not
// count as able to pay.
static bool hasPins(int masteryPins) { return player().courseMastery->masteryPinCount >= std::max(masteryPins, 1); }

// The preference for the day on which the player was last asked. Only players who have had pins have it.
static std::string askedOn() { return "MASTERY_PINS_ASKED_ON." + player().id; }

// Counts whole days since the clock's epoch, so two moments give the same number when they fall on
// the same day of that clock, not when less than 24 hours lie between them.
static int today() { return int(std::chrono::floor<std::chrono::days>(TimeUtil::now()).time_since_epoch().count()); }

// Players who can pay are asked each time. The others need a record from another day: with day 100
// recorded the result is false on day 100 and true on day 101, and without a record it is false.
bool MasteryPinEntryController::isWorthAsking(int masteryPins) {
    if (isUnlockedBySchool(QSchoolUnlock::CourseMastery) && hasPins(masteryPins)) return true;
    const auto& preferences = World::current().part<Preferences>();
    return preferences.has(askedOn()) && preferences.number(askedOn()) != today();
}

static void noteAsked() {
    auto& preferences = World::current().part<Preferences>();
    preferences.set(askedOn(), today());
    preferences.save();
}

void MasteryPinEntryController::started() {
    hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent& event) {
        // Events can arrive before `initialize` has run, and `hasEnoughPins` reads `shown` without
        // a check of its own.
        if (!shown || !event.courseMasteryUserData) return;
        updateUserMasteryPins();
        if (hasEnoughPins()) setRecharging(false);  // and the player confirms again
    });
    hear<UseMasteryPinPreferenceUpdatedEvent>(this, [this](const UseMasteryPinPreferenceUpdatedEvent&) {
        if (shown) showPreference();
    });
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) {
        if (shown) showPreference();
    });
}

void MasteryPinEntryController::initialize(Answer resolvedCallback, LoadData loadData) {
    const auto& service = getService<CourseMasteryServiceApi>();
    const bool isInClub = getService<GuildServiceApi>().isUserInGuild();
    clubPointsBoost = loadData.showClubPoints && isInClub ? service.getMasteryPinGuildPointsBoost() : 0;
    vcBoost = loadData.showVc ? service.getMasteryPinVCBoost() : 0;
    // Both have to be set before the lines below: `answer` calls `resolved`, and
    // `updateRewardVisuals` reads the cost from `shown`.
    shown = loadData, resolved = std::move(resolvedCallback);
    clubPointsBoost != 0 ? onHasClubPointsReward() : onNoClubPointsReward();
    vcBoost != 0 ? onHasCoinReward() : onNoCoinReward();
    // With both boosts 0 the callback runs right here, before `initialize` returns, and the day is
    // not recorded. The drawing below still follows after it.
    clubPointsBoost == 0 && vcBoost == 0 ? answer(false) : noteAsked();
    updateRewardVisuals();
    showPreference();
}

void MasteryPinEntryController::answer(bool usesPins) {
    // Leaves the offer first, so the callback finds the normal state. The callback is kept, not
    // cleared, so a later answer calls it again.
    setRecharging(false);
    if (resolved) resolved(usesPins);
}

bool MasteryPinEntryController::hasEnoughPins() const { return hasPins(shown->masteryPinCost); }

// --- what it shows

void MasteryPinEntryController::updateRewardVisuals() {
    const CourseMasteryUserData& mastery = *player().courseMastery;
    masteryPinCostText->setText(std::to_string(shown->masteryPinCost));
    useMasteryPinBonusCoinsText->setText(inPercent("+" + std::to_string(vcBoost)));
    useMasteryPinBonusClubPointsText->setText(inPercent("+" + std::to_string(clubPointsBoost)));
    updateUserMasteryPins();
    showMasteryRing(*masteryPinImage, *masteryPinProgressBar, mastery.masteryPinTier, mastery.percentageCompleted);
}

void MasteryPinEntryController::updateUserMasteryPins() {
    currentMasteryPinsText->setText(std::to_string(player().courseMastery->masteryPinCount));
}

// Changes only this component and its view. Saving the choice is left to `toggleMasteryPinsUse`,
// which lets `tryAcceptUsage` say yes without touching the preference.
void MasteryPinEntryController::setUsingMasteryPin(bool usePins) {
    usingMasteryPin = usePins;
    useMasteryPinToggle->setOnSilently(usePins);
    usePins ? onStateUsePins() : onStateDontUsePins();
}

// Until the golf school has unlocked course mastery, no mastery pins are used.
void MasteryPinEntryController::showPreference() {
    const bool isOpen = isUnlockedBySchool(QSchoolUnlock::CourseMastery);
    isOpen ? onUnlocked() : onLocked();
    setUsingMasteryPin(isOpen && prefersPins());
}
void MasteryPinEntryController::onLockedBtn() { (void)passesSchool(QSchoolUnlock::CourseMastery); }

void MasteryPinEntryController::setRecharging(bool isNow) {
    // `exchange` returns the old value, so the state events fire only on a real change and a
    // repeated call does nothing.
    if (std::exchange(recharging, isNow) == isNow) return;
    isNow ? onStatePinRecharge() : onStateDefault();
}

// --- the question

void MasteryPinEntryController::askForMasteryPin() {
    if (!shown) return;
    updateRewardVisuals();
    UISounds::playSfx("popupEnter");
    // With a cost of 2: the toggle off gives no, the toggle on with 1 pin opens the offer and
    // leaves the callback waiting, and with 2 pins the answer is yes. No pins are deducted here.
    if (!usingMasteryPin) return answer(false);
    if (!hasEnoughPins()) return showRechargeState();
    answer(true);
}

void MasteryPinEntryController::toggleMasteryPinsUse(bool usePins) {
    setUsingMasteryPin(usePins);
    getService<CourseMasteryServiceApi>().setUseMasteryPinPreference(usePins);
}

void MasteryPinEntryController::tryAcceptUsage() {
    setUsingMasteryPin(true);
    askForMasteryPin();
}

void MasteryPinEntryController::denyRecharge() {
    toggleMasteryPinsUse(false);
    answer(false);
}

void MasteryPinEntryController::pinBackButton() {
    clearMasteryPinNavigation();
    UISounds::playSfx("popupEnter");
}

// Goes back without an answer: the callback still waits, and a one-time yes falls back to the
// saved preference.
void MasteryPinEntryController::clearMasteryPinNavigation() {
    setRecharging(false);
    showPreference();
}

// --- more pins

struct PinPack {
    StoreItem item;
    std::int64_t pins = 0;
};
// Takes the first fitting pack in the store's own order, without comparing prices. If 3 pins are
// needed and the packs come as 1, 5 and 10, it returns the one with 5. The id is compared as a
// prefix, so several packs can share it.
static std::optional<PinPack> firstPackWith(int masteryPins) {
    for (auto& item : getService<StoreServiceApi>().getStoreItems()) {
        if (!item->storeItemId.starts_with(CourseMasteryServiceApi::masteryPinStoreItemId) ||
            isForOtherTier(*item, player().courseMastery->masteryPinTier))
            continue;
        const auto reward = getService<RewardServiceApi>().rewardItemFromRewardId(item->rewardId);
        if (reward && reward->masteryPins >= masteryPins) return PinPack{item, reward->masteryPins};
    }
    return std::nullopt;
}

void MasteryPinEntryController::showRechargeState() {
    // Comes before the search, so the offer opens even when no pack fits; the button then keeps
    // the label it had.
    setRecharging(true);
    const auto pack = firstPackWith(shown->masteryPinCost);
    if (!pack || pack->item->costs.empty()) return;
    const CurrencyPrice& cost = pack->item->costs.front();
    rechargeButtonLabel->setText(
        translate("pins", "mastery.recharge-button",
                  {{"pins", toText(pack->pins, NumberFormat::Thousands)},
                   {"curVal", toText(std::int64_t(cost.price), NumberFormat::Thousands)},
                   {"curSprite", StoreUIUtil::getSpriteTagByCurrencyType(cost.currency, false)}}),
        Marks::Read);
}

// What the player buys there arrives as an event. A store that is open already is not opened again.
void MasteryPinEntryController::onRechargePin() {
    UISounds::playSfx("sfx_UI_CrsCup_DaysRemainingFlip");
    const UIView* popup = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    if (popup && popup->path == storeScreen) return;
    AnalyticsUtils::post("enter-menu", {{"MENU", "PINS"}, {"WHAT", "RECHARGE"}});
    // The amount passed is the full cost of the entry, not the number of pins still lacking.
    FlowManager::instance()->openStore(StoreSection::PINS,
                                       CurrencyPrice{float(shown->masteryPinCost), CurrencyType::MasteryPins});
}

}
