#pragma once
#include "assets/WebImage.h"
#include "engine/async/Promise.h"
#include "engine/interface/Button.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "ui/views/Window.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// Asks before a match or an event whether the player spends mastery pins on it, for more coins and club points. It is
// part of the window that confirms the entry, as Components/MasteryPinEntry.
//
//     masteryPins->initialize([this](bool usesPins) { enter(usesPins); }, {.masteryPinCost = service.getH2HPinCost()});
//     ... and when the player presses "Play":
//     masteryPins->askForMasteryPin();
//
// Players who have nothing to gain are not asked: the answer no comes from within `initialize`. Players with too few
// pins are offered more, and then confirm again.
class MasteryPinEntryController : public Component {
public:
    struct LoadData {
        int masteryPinCost = 0;
        bool showClubPoints = true, showVc = true;  // what can be raised there; VC are coins
    };
    // Whether the question is worth a window now: the player can spend so many pins, or has too few since they have used
    // theirs up. Then they are offered more, once a day.
    static bool isWorthAsking(int masteryPins);

    using Answer = std::function<void(bool usesPins)>;
    void initialize(Answer resolvedCallback, LoadData loadData);
    void askForMasteryPin();
    void clearMasteryPinNavigation();  // back from the offer of more pins

    // --- what the player does
    void toggleMasteryPinsUse(bool usePins);  // from now on, everywhere
    void tryAcceptUsage();                    // enters with pins, this time only
    void onRechargePin();
    void pinBackButton();
    void denyRecharge();
    void onLockedBtn();

    void started() override;
    static void describe(Fields<MasteryPinEntryController>& f);

private:
    void updateRewardVisuals();
    void updateUserMasteryPins();
    void setUsingMasteryPin(bool usePins);
    void showPreference();
    void showRechargeState();
    void setRecharging(bool isNow);
    bool hasEnoughPins() const;
    void answer(bool usesPins);

    std::optional<LoadData> shown;  // none before `initialize`
    Answer resolved;
    bool usingMasteryPin = false;
    bool recharging = false;               // offers more pins, and waits for them
    int clubPointsBoost = 0, vcBoost = 0;  // per cent

    Event<> onStateDefault, onStatePinRecharge, onLocked, onUnlocked, onStateUsePins, onStateDontUsePins;
    Event<> onHasCoinReward, onNoCoinReward, onHasClubPointsReward, onNoClubPointsReward;
    Ref<Toggle> useMasteryPinToggle;
    Ref<Label> currentMasteryPinsText, masteryPinCostText, useMasteryPinBonusCoinsText,
        useMasteryPinBonusClubPointsText, rechargeButtonLabel;
    Ref<WebImage> masteryPinImage;
    Ref<RadialProgressBar> masteryPinProgressBar;
};

// Asks whether to use mastery pins in a match. If there is nothing to gain, it does not ask: the answer is no,
// and the window closes while it opens.
struct CourseMasteryEntryLoadData {
    MasteryPinEntryController::LoadData masteryPinLoadData;
    std::string title;
    Promise<bool> onEnterPromise;
};
inline constexpr Window<CourseMasteryEntryLoadData> courseMasteryEnterModal{
    "Blueprints/Modals/CourseMastery/CourseMasteryEnterModal"};

}
