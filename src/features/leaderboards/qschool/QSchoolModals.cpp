/*
 * Holds the school's two popups: one says how many matches a locked feature still needs, the other
 * presents what a finished step has opened. Both read the school service for progress and fill
 * themselves before the base class loads. If there is nothing they can show, they still finish
 * loading and close themselves once shown.
 */
#include "core/text/NumberExtensions.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

namespace {

const ViewExample lockedExample(qSchoolLockedPopup,
                                [] { return ViewData(QSchoolLockedLoadData{QSchoolUnlock::Tournaments}); });
const ViewExample unlockExample(qSchoolUnlockModal, [] {
    auto grant = std::make_shared<QSchoolRewardGrant>();
    // The id has to be among the user's school items; otherwise the modal closes as soon as it is
    // shown.
    grant->qSchoolRewardDefn.itemId = "warm_up";
    return ViewData(QSchoolUnlockLoadData{{}, grant});
});

// The pair holds the matches played first and those needed second, as getProgress returns them.
void showMatches(ProgressBarController& bar, Pair<int, int> games) {
    bar.setFillAmountInstant(float(games.first), float(games.second));
}

// Opens in place of a feature that is still locked: how many matches are left.
class QSchoolLockedPopupModal : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        loadData = data.shared<QSchoolLockedLoadData>();
        if (loadData) {
            const QSchoolUnlock feature = loadData->featureRequired;
            featureText->setText(
                translate("qschool", "locked.title", {{"val", getQSchoolUnlockLocalizedName(feature)}}));
            showMatches(*progressBar, getService<QSchoolServiceApi>().getProgress(feature));
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void didShow() override {
        UIScreen::didShow();
        // Closing waits until here, so that the load promise can settle in the usual way first.
        if (!loadData) dismiss();
    }
    void onMoreInfoButton() {
        openWindow(qSchoolScreen);
        dismiss();
    }
    static void describe(Fields<QSchoolLockedPopupModal>& f) {
        f.inherit<UIScreen>();
        f("featureText", &QSchoolLockedPopupModal::featureText);
        f("progressBar", &QSchoolLockedPopupModal::progressBar);
        f.method("onMoreInfoButton", &QSchoolLockedPopupModal::onMoreInfoButton);
    }

private:
    std::shared_ptr<QSchoolLockedLoadData> loadData;
    Ref<Label> featureText;
    Ref<ProgressBarController> progressBar;
};
const ComponentClass<QSchoolLockedPopupModal> lockedClass("QSchoolLockedPopupModal");

// What a finished step has opened, and what comes next.
class QSchoolUnlockModal : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* opened = data.as<QSchoolUnlockLoadData>()) grant = opened->rewardGrantTrigger;
        // Remembered for didShow, which closes the modal if the grant is missing or its step is
        // not among the school's items.
        isKnown = grant && showStep(*grant);
        // Blocks taps from the start; didShow lifts this after a short wait.
        canvasGroup->interactable = false;
        AwaitedScreen::beginLoad(loadPromise, data, restoreState);
    }
    void didShow() override {
        AwaitedScreen::didShow();
        // Runs the override below, so a grant whose step is not listed is marked as shown too and
        // does not come back.
        if (!isKnown) return dismiss();
        // It may come over a flag that the player is about to tap. That tap must not close it unread.
        constexpr Seconds handTakes{0.6};
        // Runs on real time, so a game clock that is slowed or stopped does not hold the buttons
        // back.
        callLater(this, handTakes, [this] { canvasGroup->interactable = true; }).onRealTime();
    }
    // The player has read it. If it closes because the game goes elsewhere, it comes again.
    void dismiss() override {
        getService<QSchoolServiceApi>().setQSchoolRewardGrantShown(grant);
        AwaitedScreen::dismiss();
    }
    void onClaimBtn() {
        // The promise moves to the school screen, so whoever awaits this modal now waits for that
        // screen instead. It has to leave before dismiss, which would otherwise still find it
        // here. The grant is set at this point, because buttons react only after a known step was
        // shown.
        openAwaited(qSchoolScreen, {{std::exchange(hidePromise, std::nullopt)}, grant->qSchoolRewardDefn.itemId});
        dismiss();
    }
    static void describe(Fields<QSchoolUnlockModal>& f) {
        using M = QSchoolUnlockModal;
        f.inherit<AwaitedScreen>();
        f("unlockedFeature", &M::unlockedFeature), f("progressBar", &M::progressBar), f("lowerBody", &M::lowerBody);
        f("nextFeatureDesc", &M::nextFeatureDesc), f("nextFeatureText", &M::nextFeatureText);
        f.event("onIsNotLastFeature", &M::onIsNotLastFeature), f.event("onIsLastFeature", &M::onIsLastFeature);
        f.method("onClaimBtn", &M::onClaimBtn);
    }

private:
    // Fills the modal for the granted step and returns false, with nothing changed, if the user's
    // items do not contain it.
    bool showStep(const QSchoolRewardGrant& grant) {
        auto& school = getService<QSchoolServiceApi>();
        const auto steps = school.getUserQSchoolItems();
        const auto step = std::ranges::find(steps, grant.qSchoolRewardDefn.itemId, &QSchoolItem::id);
        if (step == steps.end()) return false;
        unlockedFeature->setText(getLocalizedDescription(*step));
        lowerBody->setText(translate("qschool", "unlocked.modal.body." + step->id, getUnlockReplacements(*step)));
        showMatches(*progressBar, school.getProgress());
        const auto next = step + 1;
        // The order of the items decides what comes next: after the second of three it is the
        // third. A following step that unlocks nothing counts as none, which also guarantees
        // showNext a first unlock to read.
        if (next == steps.end() || next->unlocks.empty())
            onIsLastFeature();
        else
            showNext(*next);
        return true;
    }
    // The step must have at least one unlock; its first one measures the distance. With 12 of 20
    // matches played, the text says 8.
    void showNext(const QSchoolItem& step) {
        onIsNotLastFeature();
        const auto [played, needed] = getService<QSchoolServiceApi>().getProgress(step.unlocks.front());
        nextFeatureDesc->setText(translate("qschool", "unlocked.modal.play-to-next",
                                           {{"val", toText(needed - played, NumberFormat::Thousands)}}));
        nextFeatureText->setText(getLocalizedDescription(step));
    }

    // Shared with whoever opened the modal, and handed back to the school service on dismissal to
    // mark it as shown.
    std::shared_ptr<QSchoolRewardGrant> grant;
    bool isKnown = false;
    Event<> onIsNotLastFeature, onIsLastFeature;
    Ref<Label> unlockedFeature, lowerBody, nextFeatureDesc, nextFeatureText;
    Ref<ProgressBarController> progressBar;
};
const ComponentClass<QSchoolUnlockModal> unlockClass("QSchoolUnlockModal");

}

}
