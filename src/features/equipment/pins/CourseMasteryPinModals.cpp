#include "features/equipment/pins/CourseMasteryPinModals.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryRing.h"
#include "features/store/OpenStore.h"
#include "models/Pins.h"
#include "models/StoreSection.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<CourseMasteryPinInfoModalController> pinInfoClass("CourseMasteryPinInfoModalController");
const ComponentClass<CourseMasteryEntryModalController> entryClass("CourseMasteryEntryModalController");

const ViewExample pinInfoExample(courseMasteryPinInfoModal, [] {
    return ViewData(CourseMasteryPinInfoLoadData{
        .masteryPinTier = CourseMasteryTier::SILVER, .percentageCompleted = 37, .masteryPinCount = 12});
});
const ViewExample entryExample(courseMasteryEnterModal, [] {
    return ViewData(CourseMasteryEntryLoadData{.masteryPinLoadData = {.masteryPinCost = 1}, .title = "Heron Lake"});
});

}

// --- about the pin

void CourseMasteryPinInfoModalController::describe(Fields<CourseMasteryPinInfoModalController>& f) {
    using C = CourseMasteryPinInfoModalController;
    f.inherit<UIScreen>();
    f("masteryPinImage", &C::masteryPinImage), f("masteryPinProgressBar", &C::masteryPinProgressBar);
    f("masteryPinDivisionText", &C::masteryPinDivisionText), f("bodyText", &C::bodyText);
    f("chargesRow", &C::chargesRow), f("countText", &C::countText);
    f("clubPointsRow", &C::clubPointsRow), f("clubPoints", &C::clubPoints);
    f("coinsRow", &C::coinsRow), f("coins", &C::coins);
    f.method("onAddChargeBtn", &C::onAddChargeBtn);
}

void CourseMasteryPinInfoModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                    const ViewData& restoreState) {
    const auto* pin = data.as<LoadData>();
    if (!pin) return loadPromise.reject(std::invalid_argument("There is no mastery pin to show"));
    masteryPinCount = pin->masteryPinCount;
    masteryPinDivisionText->setText(CourseMasteryServiceApi::getLocalizedMasteryPinLevel(pin->masteryPinTier));
    showMasteryRing(*masteryPinImage, *masteryPinProgressBar, pin->masteryPinTier, pin->percentageCompleted);
    bodyText->setText(translate("pins", "mastery.info-body"));
    updatePinCount();
    if (pin->hideChargesRow) chargesRow->setActive(false);
    updateAttributeRows();
    if (masteryPinCount)
        hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent& event) {
            if (!event.courseMasteryUserData) return;
            masteryPinCount = event.courseMasteryUserData->masteryPinCount;
            updatePinCount();
        });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CourseMasteryPinInfoModalController::updatePinCount() {
    if (!masteryPinCount) return chargesRow->setActive(false);
    countText->setText(
        translate("pins", "mastery.info-count", {{"val", toText(*masteryPinCount, NumberFormat::Thousands)}}));
}

void CourseMasteryPinInfoModalController::updateAttributeRows() {
    const auto& mastery = getService<CourseMasteryServiceApi>();
    auto show = [](Node& row, Label& value, int boost, RewardBoost::RewardTypes type) {
        row.setActive(boost != 0);
        value.setText(inPercent("+" + std::to_string(boost)) + " " + spriteTagOf(type), Marks::Read);
    };
    show(*clubPointsRow, *clubPoints, mastery.getMasteryPinGuildPointsBoost(), RewardBoost::RewardTypes::GuildPoints);
    show(*coinsRow, *coins, mastery.getMasteryPinVCBoost(), RewardBoost::RewardTypes::Virtual);
}

// A store that is open already is not opened again.
void CourseMasteryPinInfoModalController::onAddChargeBtn() {
    const UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    for (const Node* view : popups->node().children())
        if (const auto* open = view->get<UIView>(); open && open->path == storeScreen) return;
    FlowManager::instance()->openStore(StoreSection::PINS, CurrencyPrice{1, CurrencyType::MasteryPins});
}

// --- before a match

void CourseMasteryEntryModalController::describe(Fields<CourseMasteryEntryModalController>& f) {
    f.inherit<UIScreen>();
    f("pinEntryController", &CourseMasteryEntryModalController::pinEntryController);
    f("titleLabel", &CourseMasteryEntryModalController::titleLabel);
    f.method("onPlay", &CourseMasteryEntryModalController::onPlay);
}

void CourseMasteryEntryModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    const auto* question = data.as<LoadData>();
    if (!question) return loadPromise.reject(std::invalid_argument("There is nothing to enter"));
    onEnterPromise = question->onEnterPromise;
    titleLabel->setText(question->title);
    pinEntryController->initialize([this](bool result) { onEnter(result); }, question->masteryPinLoadData);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CourseMasteryEntryModalController::afterLoad() {
    UIScreen::afterLoad();
    if (isAnswered) UIScreen::dismiss();  // it could not close while it was loading
}

void CourseMasteryEntryModalController::onEnter(bool result) {
    usingMasteryPin = result;
    isAnswered = true;
    if (loadState == LoadState::DONE_LOADING)
        dismiss();
    else
        closed();
}

void CourseMasteryEntryModalController::closed() { onEnterPromise.resolveIfPending(usingMasteryPin); }
void CourseMasteryEntryModalController::dismiss() {
    closed();
    UIScreen::dismiss();
}

}
