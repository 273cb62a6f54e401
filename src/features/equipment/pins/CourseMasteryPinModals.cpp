/*
 * Two windows about mastery pins: one shows a pin with its boosts and the number of charges, the
 * other puts a question and hands the answer back through a promise. Each reads its own LoadData
 * in beginLoad, rejects the load if the data is of another type, and fills its widgets before
 * passing on to UIScreen. After that the first window follows the count by event, while the second
 * waits for its MasteryPinEntryController to call onEnter. The examples at the end supply sample
 * data for both.
 */
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/equipment/MasteryWindows.h"
#include "features/store/StoreWindows.h"
#include "models/Pins.h"
#include "models/StoreSection.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

namespace {

// The window about a mastery pin, and how many the player has. It always says what the player's own pin adds, even when
// it shows another player's.
class CourseMasteryPinInfoModalController : public UIScreen {
public:
    using LoadData = CourseMasteryPinInfoLoadData;

    // A store that is open already is not opened again.
    void onAddChargeBtn() {
        const UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
        for (const Node* view : popups->node().children())
            if (const auto* open = view->get<UIView>(); open && open->path == storeScreen) return;
        FlowManager::instance()->openStore(StoreSection::PINS, CurrencyPrice{1, CurrencyType::MasteryPins});
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* pin = data.as<LoadData>();
        // A load that cannot go on is rejected here, before any widget is touched and without
        // reaching UIScreen::beginLoad.
        if (!pin) return loadPromise.reject(std::invalid_argument("There is no mastery pin to show"));
        masteryPinCount = pin->masteryPinCount;
        masteryPinDivisionText->setText(CourseMasteryServiceApi::getLocalizedMasteryPinLevel(pin->masteryPinTier));
        showMasteryRing(*masteryPinImage, *masteryPinProgressBar, pin->masteryPinTier, pin->percentageCompleted);
        bodyText->setText(translate("pins", "mastery.info-body"));
        updatePinCount();
        // updatePinCount can hide this row but has no branch that shows it, so a row hidden here
        // stays hidden when a later event changes the count.
        if (pin->hideChargesRow) chargesRow->setActive(false);
        updateAttributeRows();
        // With no count to start from, the row is already hidden and nothing here would bring it
        // back, so there is no reason to listen.
        if (masteryPinCount)
            hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent& event) {
                // An event without user data leaves the last known count on show.
                if (!event.courseMasteryUserData) return;
                masteryPinCount = event.courseMasteryUserData->masteryPinCount;
                updatePinCount();
            });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<CourseMasteryPinInfoModalController>& f) {
        using C = CourseMasteryPinInfoModalController;
        f.inherit<UIScreen>();
        f("masteryPinImage", &C::masteryPinImage), f("masteryPinProgressBar", &C::masteryPinProgressBar);
        f("masteryPinDivisionText", &C::masteryPinDivisionText), f("bodyText", &C::bodyText);
        f("chargesRow", &C::chargesRow), f("countText", &C::countText);
        f("clubPointsRow", &C::clubPointsRow), f("clubPoints", &C::clubPoints);
        f("coinsRow", &C::coinsRow), f("coins", &C::coins);
        f.method("onAddChargeBtn", &C::onAddChargeBtn);
    }

private:
    // Works from masteryPinCount alone, so the field has to be set before each call, both while
    // loading and on an event.
    void updatePinCount() {
        if (!masteryPinCount) return chargesRow->setActive(false);
        countText->setText(
            translate("pins", "mastery.info-count", {{"val", toText(*masteryPinCount, NumberFormat::Thousands)}}));
    }

    void updateAttributeRows() {
        const auto& mastery = getService<CourseMasteryServiceApi>();
        // A boost of 0 hides its row. With a boost of 5, "+5" goes through inPercent and the
        // sprite of the reward follows it.
        auto show = [](Node& row, Label& value, int boost, RewardBoost::RewardTypes type) {
            row.setActive(boost != 0);
            value.setText(inPercent("+" + std::to_string(boost)) + " " + spriteTagOf(type), Marks::Read);
        };
        show(*clubPointsRow, *clubPoints, mastery.getMasteryPinGuildPointsBoost(),
             RewardBoost::RewardTypes::GuildPoints);
        show(*coinsRow, *coins, mastery.getMasteryPinVCBoost(), RewardBoost::RewardTypes::Virtual);
    }

    std::optional<int> masteryPinCount;
    Ref<Label> masteryPinDivisionText, bodyText, countText, clubPoints, coins;
    Ref<WebImage> masteryPinImage;
    Ref<RadialProgressBar> masteryPinProgressBar;
    Ref<Node> chargesRow, clubPointsRow, coinsRow;
};
const ComponentClass<CourseMasteryPinInfoModalController> pinInfoClass("CourseMasteryPinInfoModalController");

// Asks before a match whether mastery pins are to be used.
class CourseMasteryEntryModalController : public UIScreen {
public:
    using LoadData = CourseMasteryEntryLoadData;

    void onPlay() { pinEntryController->askForMasteryPin(); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* question = data.as<LoadData>();
        if (!question) return loadPromise.reject(std::invalid_argument("There is nothing to enter"));
        // Stored before the entry controller is started, because an answer can come while the
        // window is still loading and closed() settles this very promise.
        onEnterPromise = question->onEnterPromise;
        titleLabel->setText(question->title);
        pinEntryController->initialize([this](bool result) { onEnter(result); }, question->masteryPinLoadData);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        // Goes straight to UIScreen::dismiss, since onEnter has settled the promise through
        // closed() by now and only the window itself is left to close.
        if (isAnswered) UIScreen::dismiss();  // it could not close while it was loading
    }
    // The promise is settled before the window goes, so whoever waits on it gets an answer however
    // the window is dismissed.
    void dismiss() override {
        closed();
        UIScreen::dismiss();
    }

    // Closing without an answer counts as false, the starting value of usingMasteryPin. This can
    // run more than once for one window, so only a pending promise is resolved.
    void closed() override { onEnterPromise.resolveIfPending(usingMasteryPin); }

    static void describe(Fields<CourseMasteryEntryModalController>& f) {
        f.inherit<UIScreen>();
        f("pinEntryController", &CourseMasteryEntryModalController::pinEntryController);
        f("titleLabel", &CourseMasteryEntryModalController::titleLabel);
        f.method("onPlay", &CourseMasteryEntryModalController::onPlay);
    }

private:
    // The result is stored first because closed() reads it. If true arrives during loading, the
    // promise resolves with true at once, and the window stays until afterLoad sees isAnswered.
    void onEnter(bool result) {
        usingMasteryPin = result;
        isAnswered = true;
        if (loadState == LoadState::DONE_LOADING)
            dismiss();
        else
            closed();
    }

    Promise<bool> onEnterPromise;
    // isAnswered is kept apart from the result because false is both a real answer and the value
    // before any answer.
    bool usingMasteryPin = false, isAnswered = false;
    Ref<MasteryPinEntryController> pinEntryController;
    Ref<Label> titleLabel;
};
const ComponentClass<CourseMasteryEntryModalController> entryClass("CourseMasteryEntryModalController");

const ViewExample pinInfoExample(courseMasteryPinInfoModal, [] {
    return ViewData(CourseMasteryPinInfoLoadData{
        .masteryPinTier = CourseMasteryTier::SILVER, .percentageCompleted = 37, .masteryPinCount = 12});
});
const ViewExample entryExample(courseMasteryEnterModal, [] {
    return ViewData(CourseMasteryEntryLoadData{.masteryPinLoadData = {.masteryPinCost = 1}, .title = "Heron Lake"});
});

}

}
