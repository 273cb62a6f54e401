/*
 * Turns events about used pins into notices and shows each in a window that closes itself.
 * PinNotices hears the events and puts one load data object per notice into waiting; the window's
 * controller then reads that object, writes either the prop pin's outcome or the mastery pin's
 * boosts, and dismisses itself after a while. On closing it resolves the object's hidePromise,
 * which lets the next notice come.
 */
#include "features/equipment/mastery/PinNotices.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

// A notice that closes by itself: what a prop pin has brought, or what the mastery pins have added that were used.
class PinPropConclusionModalController : public UIScreen {
public:
    static constexpr Seconds shownFor = 3s;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        UIScreen::beginLoad(loadPromise, data, restoreState);
        // The data is stored as its base type and cast down here. If it is of another kind,
        // loadData stays null and no text is written, but the notice still closes by its timer.
        loadData = std::dynamic_pointer_cast<PinPropConclusionLoadData>(data.shared<NotificationLoadData>());
        if (!loadData) return;
        if (loadData->masteryPinConsumed)
            showMasteryPin();
        else if (loadData->propPin)
            showPropPin();
    }

    void didShow() override {
        UIScreen::didShow();
        // The time starts when the notice is on screen, so loading takes nothing from it, and it
        // runs on real time rather than the game's clock.
        callLater(this, shownFor, [this] { dismiss(); }).onRealTime();
    }

    // The next notice waits for this.
    void closed() override {
        // The promise may be absent or already settled, and neither is an error here.
        if (loadData && loadData->hidePromise) loadData->hidePromise->resolveIfPending();
    }

    static void describe(Fields<PinPropConclusionModalController>& f) {
        f.inherit<UIScreen>();
        f("titleText", &PinPropConclusionModalController::titleText);
        f("descriptionText", &PinPropConclusionModalController::descriptionText);
        f.event("onStateSuccess", &PinPropConclusionModalController::onStateSuccess);
        f.event("onStateFail", &PinPropConclusionModalController::onStateFail);
    }

private:
    void showPropPin() {
        const PropPinProgressionItem& pin = *loadData->propPin;
        const PropPinResult& result = loadData->completeData;
        // The result must hold both a tier and a boost to count as a success; the boost is read
        // below only in that case.
        const bool isMet = result.rewardTier && result.rewardBoost;
        const auto rewards = pin.getRewards();
        isMet ? onStateSuccess() : onStateFail();
        const std::string kind = isMet ? "success" : "failed";
        titleText->setText(translate("pins", "prop.complete." + kind + "-title", {{"pinName", pin.getName()}}));
        if (!isMet && !rewards.empty())
            return descriptionText->setText(rewards.front().getRewardTitle());  // what it takes
        // A failed pin without rewards still needs a text, so it names an amount of 0 in the pin's
        // own types.
        const RewardBoost boost = isMet ? *result.rewardBoost : RewardBoost{0, pin.increaseType, pin.rewardType};
        const std::string reward =
            PinServiceApi::getPropPinRewardString(boost.amount, boost.increaseType, boost.rewardType);
        descriptionText->setText(
            translate("pins", "prop.complete." + kind + "-body", {{"pinName", pin.getName()}, {"reward", reward}}),
            Marks::Read);
    }

    void showMasteryPin() {
        const auto& used = *loadData->masteryPinConsumed;
        const auto& service = getService<CourseMasteryServiceApi>();
        std::string rewards;
        // Adds one line per boost and skips a boost of 0. The break goes in front of every line
        // but the first, so a single boost leaves no empty line.
        auto add = [&](int boost, const std::string& name, const std::string& sprite) {
            if (boost == 0) return;
            if (!rewards.empty()) rewards += "\n";
            rewards += translate("pins", "mastery.use-boost",
                                 {{"boost", std::to_string(boost)}, {"name", name}, {"sprite", sprite}});
        };
        if (used.boostedClubPoints)
            add(service.getMasteryPinGuildPointsBoost(used.tier), translate("base", "clubseasonpoints"),
                "<sprite name=\"ccPointsLarge\" tint=1>");
        if (used.boostedVC)
            add(service.getMasteryPinVCBoost(used.tier), translate("common", "virtual"),
                StoreUIUtil::getSpriteTagByCurrencyType(CurrencyType::Virtual, false));
        onStateSuccess();
        // With no boost to report, the title only says that the pin was used, and the description
        // is hidden below.
        titleText->setText(translate("pins", rewards.empty() ? "mastery.used-title" : "mastery.consume-title",
                                     {{"tier", CourseMasteryServiceApi::getLocalizedMasteryPinLevel(used.tier)}}));
        descriptionText->node().setActive(!rewards.empty());
        // The currency pictures are written as sprite tags within the text, so the label has to
        // read marks or the tags would show as plain letters.
        descriptionText->setText(translate("pins", "mastery.consume-body", {{"rewards", rewards}}), Marks::Read);
    }

    std::shared_ptr<PinPropConclusionLoadData> loadData;
    Event<> onStateSuccess, onStateFail;
    Ref<Label> titleText, descriptionText;
};
const ComponentClass<PinPropConclusionModalController> pinPropConclusionClass("PinPropConclusionModalController");

}

static const ComponentClass<PinNotices> pinNoticesClass("Game.PinNotices");

void PinNotices::created() {
    SceneBehaviourSingleton::created();
    hear<PropPinConclusionEvent>(this, [this](const PropPinConclusionEvent& event) {
        // Each completed pin gets a notice of its own, in the order of the event.
        for (const PropPinResult& result : event.completedProps) {
            const auto pin = getService<InventoryServiceApi>().getPinProgressionItem(result.pinId);
            auto prop = std::dynamic_pointer_cast<PropPinProgressionItem>(pin);
            // A pin that is missing from the inventory, or is no prop pin, gives null in the cast
            // and is passed over without a notice.
            if (!prop) continue;
            auto& notice = *waiting.emplace_back(std::make_shared<PinPropConclusionLoadData>());
            notice.propPin = std::move(prop), notice.completeData = result;
        }
    });
    hear<MasteryPinConsumedDisplayEvent>(this, [this](const MasteryPinConsumedDisplayEvent& event) {
        // propPin stays null here; beginLoad looks at masteryPinConsumed first and so picks the
        // mastery text.
        waiting.emplace_back(std::make_shared<PinPropConclusionLoadData>())->masteryPinConsumed =
            event.notificationEntry;
    });
}

}
