/*
 * Fills a modal with title, message and buttons from its data, and gives one answer to whoever
 * waits on alertPromise. A pressed button, dismiss or an unload from outside puts a result in
 * resultData, and the first one stays. Once the modal is hidden or destroyed, `answer` resolves
 * the promise with the id of an accepting button, or with nothing. GrowModalWithScrim fades the
 * veil with its own screen and keeps the veil's size while the modal grows.
 */
#include "ui/framework/GenericModalController.h"

#include "engine/interface/LayoutGroup.h"
#include "ui/framework/Template.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/utils/UISounds.h"
#include "ui/framework/widgets/GameButtonController.h"

namespace Qorvane {

namespace {
const ComponentClass<GenericModalController> genericModalControllerClass("GenericModalController");
const ComponentClass<GrowModalWithScrim> growModalWithScrimClass("GrowModalWithScrim");

constexpr const char* buttonPath = "Blueprints/Components/GolfButton";
constexpr Edges stackedButtonPad{113, 0, 113, 80};
constexpr Seconds scrimTime{0.2};
}

void GenericModalController::describe(Fields<GenericModalController>& f) {
    f.inherit<UIScreen>();
    f("standardTitleColor", &GenericModalController::standardTitleColor);
    f("warningTitleColor", &GenericModalController::warningTitleColor);
    f("titleText", &GenericModalController::titleText);
    f("messageText", &GenericModalController::messageText);
    f("horizontalButtonGroup", &GenericModalController::horizontalButtonGroup);
    f("verticalButtonGroup", &GenericModalController::verticalButtonGroup);
    f("closeButton", &GenericModalController::closeButton);
    f("scrimButton", &GenericModalController::scrimButton);
    // The two button blueprints may be left out: buildButtons then takes the common one at
    // buttonPath.
    f.optional("facebookButton", &GenericModalController::facebookButton);
    f.optional("appleButton", &GenericModalController::appleButton);
    f.method("scrimPressed", &GenericModalController::scrimPressed);
}

void GenericModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData&) {
    modalData = data.shared<GenericModalData>();
    // Without data the modal stays as the blueprint has it, and nobody is answered.
    if (!modalData) return loadPromise.resolve(this);
    titleText->node().setActive(modalData->title.has_value());
    if (modalData->title) titleText->setText(*modalData->title);
    titleText->setColor(modalData->isWarning ? warningTitleColor : standardTitleColor);
    messageText->setText(modalData->message.value_or(""));
    if (modalData->buttonData)
        buildButtons(*modalData->buttonData);
    else
        horizontalButtonGroup->setActive(false);
    // A horizontal row leaves this group hidden; buildButtons and the branch above see to the
    // other one.
    verticalButtonGroup->setActive(modalData->buttonData && modalData->verticalButtons);
    closeButton->setActive(modalData->showCloseButton);
    // Being pressable is not enough to close: with buttons, no close button and no forced scrim,
    // scrimPressed gets the press and does nothing.
    scrimButton->setInteractable(modalData->buttonData || modalData->forceEnableScrim);
    loadPromise.resolve(this);
}

void GenericModalController::buildButtons(const std::vector<GenericButtonData>& buttons) {
    Node& group = modalData->verticalButtons ? *verticalButtonGroup : *horizontalButtonGroup;
    if (modalData->verticalButtons) {
        horizontalButtonGroup->setActive(false);
        // Gap and pad are set for stacked buttons only; a horizontal row keeps those of the
        // blueprint.
        if (auto* layout = group.get<LayoutSettings>()) {
            layout->setGap(modalData->forcedVerticalSpacing);
            layout->setPad(stackedButtonPad);
        }
    }
    for (const GenericButtonData& button : buttons) {
        BlueprintRef own = button.buttonType == ButtonType::FACEBOOK ? facebookButton
                           : button.buttonType == ButtonType::APPLE  ? appleButton
                                                                     : BlueprintRef();
        Node* made = own ? &own.instantiate(&group) : makeFromTemplate(world(), buttonPath, &group);
        // makeFromTemplate has reported the failure already; the other buttons are still built.
        if (!made) continue;
        made->setActive(true);
        if (auto* label = made->findBelow<Label>(Inactive::Include)) label->setText(button.text);
        if (auto* look = made->get<Game::GameButtonController>()) {
            // The colour has to be set before SetColorAndOutline, which is called to show it.
            if (button.actionType == ActionType::REJECT) look->buttonColor = Game::ButtonColor::NEGATIVE;
            look->displayOutline = false;
            look->SetColorAndOutline();
        }
        // The handler keeps its own copy of the button, so it doesn't depend on the list it came
        // from.
        if (auto* pressed = made->get<Button>()) pressed->onClick.subscribe(this, [this, button] { press(button); });
    }
}

void GenericModalController::press(const GenericButtonData& button) {
    if (resultData) return;  // it closes already
    // Set before the action runs: if that dismisses the modal, the result is still this button and
    // not "closeButton".
    resultData = button;
    Ref<GenericModalController> self = this;
    if (button.action) button.action();
    // The action may have destroyed the modal, and then no member may be touched.
    if (!self) return;
    UISounds::playSfx("click");
    if (layer) layer->unloadAndHideView(this);
}

void GenericModalController::dismiss() {
    // A REJECT, so the promise gets no id. After a press the button's result stays.
    if (!resultData) resultData.emplace("closeButton", "Close", ActionType::REJECT);
    UIScreen::dismiss();
}

void GenericModalController::scrimPressed() {
    // A modal without data can be left this way too. With data it takes a close button or the
    // forced scrim.
    if (!modalData || modalData->showCloseButton || modalData->forceEnableScrim) dismiss();
}

void GenericModalController::beginUnload(const ViewPromise& unloadPromise) {
    // Reached without a result when the view is unloaded by something other than a button or
    // dismiss.
    if (!resultData) resultData.emplace("externalDismissal", "Close", ActionType::REJECT);
    UIScreen::beginUnload(unloadPromise);
}

void GenericModalController::didHide() {
    UIScreen::didHide();
    answer();
}

// Who waits for an answer gets one also when the modal goes without being hidden.
void GenericModalController::destroyed() {
    // Does nothing if didHide has answered already, as the promise is no longer pending.
    answer();
    UIScreen::destroyed();
}

void GenericModalController::answer() {
    if (!modalData || !modalData->alertPromise || !modalData->alertPromise->isPending()) return;
    std::optional<std::string> id;
    // Only ACCEPT gives an id; a rejecting button, the close button and an unload from outside all
    // resolve with nothing.
    if (resultData && resultData->actionType == ActionType::ACCEPT) id = resultData->id;
    modalData->alertPromise->resolve(id);
}

// --- the veil

void GrowModalWithScrim::describe(Fields<GrowModalWithScrim>& f) { f("scrim", &GrowModalWithScrim::scrim); }

void GrowModalWithScrim::created() {
    screen = node().get<UIScreen>();
    // Starts clear, to be faded in when the screen shows; a preview keeps the veil as it was
    // drawn.
    if (Blueprints& files = world().part<Blueprints>(); !files.isPreview) scrim->setAlpha(0);
    EventHub* hub = EventHub::instance();
    if (!hub) return;
    hub->subscribe<ScreenBeginShowEvent>(this, [this](const ScreenBeginShowEvent& event) { fade(event.screen, 1); });
    hub->subscribe<ScreenBeginHideEvent>(this, [this](const ScreenBeginHideEvent& event) { fade(event.screen, 0); });
}

void GrowModalWithScrim::fade(const Ref<UIScreen>& shown, float alpha) {
    // The events come for other screens too. The first check keeps an empty event from matching
    // when this node has no screen.
    if (shown && shown == screen) scrim->fadeTo(alpha, scrimTime);
}

void GrowModalWithScrim::lateUpdate() {
    float scale = node().localScale().x;
    // At a scale of 0.5 the veil gets 2, which together make 1. A scale of 0, as at the start of
    // growing, gives 1 instead of a division by zero.
    Vec3 wanted(scale > 0 ? 1 / scale : 1);
    if (scrim->node().localScale() != wanted) scrim->node().setLocalScale(wanted);
}

}
