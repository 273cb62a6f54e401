/*
 * Builds a modal from its data and turns the way it ends into one answer. beginLoad fills the
 * texts and buttons; a pressed button, a dismissal or an unload from elsewhere leaves its result
 * in resultData, where the first one stays, and closed resolves the promise from it. A second
 * component fades the veil in and out with the show and hide events of its own screen.
 */
#include "ui/modals/GenericModalController.h"

#include "core/events/Hear.h"
#include "ui/views/UILayer.h"
#include "ui/views/ViewExample.h"

namespace Game {

const ComponentClass<GenericModalController> genericModalControllerClass("GenericModalController");
const ComponentClass<GrowModalWithScrim> growModalWithScrimClass("GrowModalWithScrim");

const ViewExample genericModalExample(genericModal, [] {
    auto question = std::make_shared<GenericModalData>(
        "Leave the match?", "Ken wins hole 4 and takes your 500 coins. You can play them again in an hour.", true);
    question->addButton("stay", "Keep playing");
    question->addButton("leave", "Leave", ActionType::REJECT);
    return ViewData(question);
});

constexpr Seconds scrimTime{0.2};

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
    f("flagButton", &GenericModalController::flagButton);
    f("plainButton", &GenericModalController::plainButton);
    f("priceButton", &GenericModalController::priceButton);
    f("facebookButton", &GenericModalController::facebookButton);
    f("appleButton", &GenericModalController::appleButton);
    f.method("scrimPressed", &GenericModalController::scrimPressed);
}

void GenericModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData&) {
    modalData = data.shared<GenericModalData>();
    // Without data the texts and buttons stay as they are, and the load counts as done.
    // scrimPressed and closed allow for this case too.
    if (!modalData) return loadPromise.resolve(this);
    titleText->node().setActive(modalData->title.has_value());
    if (modalData->title) titleText->setText(*modalData->title, modalData->marks);
    titleText->setColor(modalData->isWarning ? warningTitleColor : standardTitleColor);
    messageText->setText(modalData->message.value_or(""), modalData->marks);
    if (modalData->buttonData)
        buildButtons(*modalData->buttonData);
    else
        horizontalButtonGroup->setActive(false);
    verticalButtonGroup->setActive(modalData->buttonData && modalData->verticalButtons);
    closeButton->setActive(modalData->showCloseButton);
    // This only decides whether the veil takes taps; scrimPressed decides whether a tap closes the
    // modal. With buttons but neither a cross nor forceEnableScrim, a tap is taken and does
    // nothing.
    scrimButton->setInteractable(modalData->buttonData || modalData->forceEnableScrim);
    loadPromise.resolve(this);
}

// Puts the buttons below each other. The flag comes first and marks the expected next step, or the safe choice when
// something could be lost: it is the first button that does not refuse. There is no flag in a question to sign in,
// where it would mark "Later", nor in a question how to pay, because prices never stand on the flag.
void GenericModalController::buildButtons(const std::deque<GenericButtonData>& buttons) {
    horizontalButtonGroup->setActive(!modalData->verticalButtons);
    Node& group = modalData->verticalButtons ? *verticalButtonGroup : *horizontalButtonGroup;
    // One button with fees or a sign-in type is enough to leave the whole question without a flag.
    const bool hasNoFlag = std::ranges::any_of(
        buttons, [](auto& button) { return button.buttonType != ButtonType::NONE || !button.fees.empty(); });
    // In the example above, "Keep playing" accepts and gets the flag, while "Leave" refuses and
    // stays plain. If no button accepts, this is the end, which the loop below never matches.
    auto flag =
        hasNoFlag ? buttons.end() : std::ranges::find(buttons, ActionType::ACCEPT, &GenericButtonData::actionType);
    for (auto button = buttons.begin(); button != buttons.end(); ++button) {
        const BlueprintRef* look = button == flag ? &flagButton : &plainButton;
        // The later choice wins: fees replace the plain look, and a sign-in type replaces even the
        // price look.
        if (!button->fees.empty()) look = &priceButton;
        if (button->buttonType == ButtonType::APPLE) look = &appleButton;
        if (button->buttonType == ButtonType::FACEBOOK) look = &facebookButton;
        Node& made = look->instantiate(&group);
        // The flag goes to the front whatever its place in the data: a refusing button followed by
        // an accepting one is shown the other way round.
        if (button == flag) made.setSiblingIndex(0);
        if (auto* label = made.findBelow<Label>(Inactive::Include)) label->setText(button->text, modalData->marks);
        // Each handler keeps its own copy of the button, so changes to the data after this point
        // do not alter what a press does.
        made.getOrAdd<Button>().onClick.subscribe(this, [this, pressed = *button] { press(pressed); });
    }
}

void GenericModalController::press(const GenericButtonData& button) {
    if (resultData) return;  // it is closing already
    // Set before the action runs, so that an action which itself dismisses the modal still leaves
    // this button as the result.
    resultData = button;
    // The action may destroy this modal, so self is tested before the layer is used.
    Ref<GenericModalController> self = this;
    try {
        if (button.action) button.action();
    } catch (...) {  // it closes all the same
        world().report(Failure::current(), "the button \"" + button.text + "\" of a modal");
    }
    if (!self) return;
    if (layer) layer->unloadAndHideView(this);
}

void GenericModalController::dismiss() {
    // A button's result must not be overwritten here. When nothing was pressed, the reject type
    // makes closed resolve the promise with no id.
    if (!resultData) resultData.emplace("closeButton", "Close", ActionType::REJECT);
    UIScreen::dismiss();
}

void GenericModalController::scrimPressed() {
    if (!modalData || modalData->showCloseButton || modalData->forceEnableScrim) dismiss();
}

void GenericModalController::beginUnload(const ViewPromise& unloadPromise) {
    // A press and a dismissal have both left a result by now, so this one stands for an unload
    // that was started elsewhere.
    if (!resultData) resultData.emplace("externalDismissal", "Close", ActionType::REJECT);
    UIScreen::beginUnload(unloadPromise);
}

void GenericModalController::closed() {
    // The promise is optional and may have been settled already, in which case it is left alone.
    if (!modalData || !modalData->alertPromise || !modalData->alertPromise->isPending()) return;
    std::optional<std::string> id;
    // Only an accepting button gives its id, which is an empty string if it was made without one.
    // In the example above, "Keep playing" answers "stay" and "Leave" answers with no value.
    if (resultData && resultData->actionType == ActionType::ACCEPT) id = resultData->id;
    modalData->alertPromise->resolve(id);
}

// --- the veil

void GrowModalWithScrim::created() {
    screen = node().get<UIScreen>();
    // Starts clear, so that the show event has something to fade from. A preview keeps the veil as
    // it was set up.
    if (Blueprints& files = world().part<Blueprints>(); !files.isPreview) scrim->setAlpha(0);
    hear<ScreenBeginShowEvent>(this, [this](const ScreenBeginShowEvent& event) { fade(event.screen, 1); });
    hear<ScreenBeginHideEvent>(this, [this](const ScreenBeginHideEvent& event) { fade(event.screen, 0); });
}

void GrowModalWithScrim::fade(const Ref<UIScreen>& shown, float alpha) {
    // The events name the screen they are about, and those of other screens must not move this
    // veil. The first test keeps an empty reference from matching a veil that has found no screen.
    if (shown && shown == screen) scrim->fadeTo(alpha, scrimTime);
}

}
