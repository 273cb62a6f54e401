/*
 * Gives the rest of the game one place to reach the interface: it finds the layers by name and
 * passes views on to them. Questions and messages are windows too, whose data carries the promise
 * that the caller waits for. Notifications load at once but are shown one after another: a loaded
 * one waits in a queue, and the hide of the one before brings it up. The same component opens the
 * text keyboard, at most one at a time, and fades the whole screen.
 */
#include "ui/views/UIManager.h"

#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "engine/device/Device.h"
#include "engine/text/PlainText.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"

namespace Game {

namespace {
const ComponentClass<UIManager> uiManagerClass("UIManager");

// A missing title or message is sent as a marker text, so it can be told apart from an empty one.
void reportModal(const GenericModalData& modal, const char* type) {
    AnalyticsUtils::post("opened-generic-modal", {{"MODAL_TYPE", type},
                                                  {"TITLE", modal.title.value_or("** no title **")},
                                                  {"BODY", modal.message.value_or("** no message **")}});
}

ViewPromise noSuchLayer() { return ViewPromise::rejected(std::runtime_error("The interface has no such layer")); }
}

// For players who have no browser here, or no program for mail. The store's own links lead nowhere else.
static void tellAddress(const std::string& link) {
    constexpr std::string_view mail = "mailto:";
    if (link.starts_with(Device::storeScheme)) return;
    const bool isMail = inLowerCase(link).starts_with(mail);
    // The prefix has 7 characters, so with a question mark at position 20 the 13 characters
    // between them remain. Without one, `find` returns the largest number, and `substr` takes
    // everything up to the end.
    const std::string address = isMail ? link.substr(mail.size(), link.find('?') - mail.size()) : link;
    UIManager::instance()->openGenericPopup(
        translate("common", "we-sorry"), translate("common", isMail ? "write-to" : "page-at", {{"address", address}}));
}

void UIManager::created() {
    SceneBehaviourSingleton::created();
    Device::current().linkFailed.subscribe(this, [this](const std::string& link) {
        world().post([link] { tellAddress(link); });  // the button that opens it may close its own window, too
    });
    // The name of a layer's node must match a value of `LayerType`; layers with other names are
    // passed over. Inactive ones are included, and of two with the same name the later one is
    // used.
    for (UILayer* layer : node().findAllBelow<UILayer>(Inactive::Include))
        if (const auto type = enumValue<LayerType>(layer->name())) layers[*type] = layer;
    if (cameraFadeImage) cameraFadeImage->setAlpha(0);
    if (UILayer* notifications = getUILayer(LayerType::Notification))
        notifications->onViewDidHide.subscribe(this, [this](UIView* hidden) {
            // Other views on this layer may hide as well, so the place is freed only for the
            // notification that holds it. The queue is tried in either case, because such a view
            // may have been what blocked it.
            if (hidden == notification.get()) notification = {};
            showNextNotification();
        });
}

UILayer* UIManager::getUILayer(LayerType layer) const {
    auto found = layers.find(layer);
    return found == layers.end() ? nullptr : found->second.get();
}

// --- views

ViewPromise UIManager::loadViewIntoLayer(const std::string& path, LayerType layer, const ViewData& viewData) {
    // Counts requests, not successes: the number also rises when the layer is missing or the load
    // fails later.
    ++totalNumberOfTimesLayersHaveLoaded[path];
    UILayer* target = getUILayer(layer);
    return target ? target->addView(path, viewData) : noSuchLayer();
}

ViewPromise detail::loadWindow(const char* path, LayerType layer, const ViewData& data) {
    auto* interface = UIManager::instance();
    if (!interface) return ViewPromise::rejected(NonFatalException("There is no interface"));
    // The two overloads differ in more than the data: only the one without data clears the way
    // back for the main menu.
    return data ? interface->loadViewIntoLayer(path, layer, data) : interface->loadViewIntoLayer(path, layer);
}

// Windows come with the game. One that does not open is its fault, unless the server did not answer.
void detail::tellNotOpened(const Failure& failure) {
    if (!failure.as<NonFatalException>() && !failure.as<RequestFailure>()) reportFailure(failure);
    tellFailure(failure);
}

// Going to the main menu clears the way back, because every way begins there.
ViewPromise UIManager::loadViewIntoLayer(const std::string& path, LayerType layer) {
    UILayer* target = getUILayer(layer);
    if (target && path == mainMenuScreen) {
        UIView* current = target->getCurrentView();
        // If the menu is loading or loaded already, the history stays as it is. A menu that is on
        // its way out does not count, so the history is cleared.
        bool isThere =
            current && current->path == mainMenuScreen &&
            (current->loadState == UIView::LoadState::LOADING || current->loadState == UIView::LoadState::DONE_LOADING);
        if (!isThere) target->resetLayerHistory();
    }
    // The third argument selects the overload that takes data, so this does not call itself.
    return loadViewIntoLayer(path, layer, {});
}

// For a view that exists already. It does not add to the counts that `getLayerLoadQuantity`
// returns.
ViewPromise UIManager::loadViewIntoLayer(UIView* view, LayerType layer, const ViewData& viewData) {
    UILayer* target = getUILayer(layer);
    return target ? target->addView(view, viewData) : noSuchLayer();
}

Promise<> UIManager::unloadViewForLayer(LayerType layer) {
    UILayer* target = getUILayer(layer);
    // A missing layer has nothing to unload, so this succeeds, whereas loading into one is
    // rejected.
    return target ? target->unloadAndHideCurrentView() : Promise<>::resolved();
}
Promise<> UIManager::unloadViewForLayer(LayerType layer, UIView* view) {
    UILayer* target = getUILayer(layer);
    return target ? target->unloadAndHideView(view) : Promise<>::resolved();
}

int UIManager::getLayerLoadQuantity(const std::string& path) const {
    auto found = totalNumberOfTimesLayersHaveLoaded.find(path);
    return found == totalNumberOfTimesLayersHaveLoaded.end() ? 0 : found->second;
}

Object* UIManager::placeOfPlayer() {
    // The order matters: a view on the gameplay layer is preferred to one on the screen layer.
    for (LayerType type : {LayerType::Gameplay, LayerType::Screen})
        if (UIView* view = viewOn(type)) return view;
    return instance();  // on the way from one place to the next
}

// --- questions and messages

UIManager::Answer UIManager::openModal(const std::shared_ptr<GenericModalData>& modalData, const char* type) {
    Answer answer;
    modalData->alertPromise = answer;
    // The answer is resolved even when the window cannot be opened. Otherwise the caller would
    // wait for a button that nobody can press.
    loadWindow(genericModal, modalData).catchError(this, [answer](const Failure&) { answer.resolveIfPending(); });
    reportModal(*modalData, type);
    return answer;
}

UIManager::Answer UIManager::openGenericPopup(std::shared_ptr<GenericModalData> modalData) {
    return openModal(modalData, "action");
}

UIManager::Answer UIManager::openGenericPopup(const std::string& title, const std::string& message,
                                              bool showCloseButton, SoundClipTypes enterSound, bool addButton,
                                              bool verticalButtons) {
    auto modal = std::make_shared<GenericModalData>(title, message, showCloseButton, enterSound, verticalButtons);
    if (addButton) modal->addButton("OK", inCapitals(translate("common", "ok")));
    return openModal(modal, "common");
}

UIManager::Answer UIManager::openGenericPopup(const std::string& title, const std::string& message,
                                              bool showCloseButton, const std::string& button1Text,
                                              Action button1Action, const std::string& button2Text,
                                              Action button2Action) {
    auto modal = std::make_shared<GenericModalData>(title, message, showCloseButton);
    // An empty text leaves the button out. The names are fixed, so a lone second button is still
    // called "2".
    if (!button1Text.empty()) modal->addButton("1", button1Text, std::move(button1Action));
    if (!button2Text.empty()) modal->addButton("2", button2Text, std::move(button2Action));
    reportModal(*modal, "alert");
    return openGenericPopup(modal);
}

// --- text input

void UIManager::openGenericKeyboard(const std::string& message, GenericKeyboardController::OnComplete onCompleteAction,
                                    GenericKeyboardController::OnChanged onMessageChanged, int characterLimit) {
    // While a keyboard is open, another request is answered at once as not confirmed, with an
    // empty text, and the open one is left alone.
    if (node().get<GenericKeyboardController>()) {
        if (onCompleteAction) onCompleteAction(false, "");
        return;
    }
    Ref<GenericKeyboardController> keyboard = node().add<GenericKeyboardController>();
    auto complete = [keyboard, onCompleteAction = std::move(onCompleteAction)](bool isConfirmed,
                                                                               const std::string& text) {
        // The caller is told first, while the keyboard still exists, so opening another one from
        // inside this call is refused. The reference is checked afterwards because that call may
        // have destroyed the keyboard.
        if (onCompleteAction) onCompleteAction(isConfirmed, text);
        if (keyboard) keyboard->destroy();
    };
    keyboard->EditText(message, complete, std::move(onMessageChanged), characterLimit);
}

void UIManager::forceCancelAnyOpenGenericKeyboard() {
    if (auto* keyboard = node().get<GenericKeyboardController>()) keyboard->ForceCancel();
}

// --- notifications

Promise<> UIManager::showNotification(std::shared_ptr<NotificationLoadData> loadData) {
    return showNotification(notificationModal, std::move(loadData));
}

Promise<> UIManager::showNotification(const Window<>& notice, std::shared_ptr<NotificationLoadData> loadData) {
    Promise<> hidden;
    // The promise travels with the data, so it has to be set before the load begins. It is for the
    // end of the notification, not for its load, and this function itself settles it only when the
    // load fails.
    loadData->hidePromise = hidden;
    loadViewIntoLayer(notice, LayerType::Notification, loadData)
        .then(this,
              [this](const Ref<UIView>& view) {
                  // Queued when loaded, so notifications appear in the order in which their loads
                  // finish, which may differ from the order of the calls.
                  waitingNotifications.push_back(view);
                  showNextNotification();
              })
        .catchError(this, [hidden](const Failure& failure) { hidden.rejectIfPending(failure); });
    return hidden;
}

bool UIManager::isMessageDisplayed(const std::string& path) const { return notification && notification->path == path; }

bool UIManager::isAnyMessageDisplayed() const {
    const UILayer* layer = getUILayer(LayerType::Notification);
    // The views on the layer are checked as well, because one may be showing there without having
    // come through the queue.
    return notification || (layer && std::ranges::any_of(layer->node().children(), [](const Node* node) {
                                const auto* view = node->get<UIView>();
                                return view && view->isShowing;
                            }));
}

void UIManager::showNextNotification() {
    // Views that were destroyed or closed while they waited are dropped first, so they cannot hold
    // up the ones behind them.
    std::erase_if(waitingNotifications, [](auto& view) { return !view || isLeaving(*view); });
    if (waitingNotifications.empty() || isAnyMessageDisplayed()) return;
    // Set before the show is asked for. The show begins a frame later, and until then this keeps a
    // second notification from starting.
    notification = waitingNotifications.front();
    waitingNotifications.pop_front();
    getUILayer(LayerType::Notification)->showView(notification.get());
}

// --- fading the whole screen

Tween UIManager::fade(float alpha, float duration, Ease ease) {
    // The running fade is stopped first, so that two of them do not set the opacity in turn.
    fadeTween.kill();
    if (!cameraFadeImage) return {};
    auto apply = [image = cameraFadeImage](float value) {
        if (image) image->setAlpha(value);
    };
    // Starts from the present opacity, so a fade that is interrupted at 0.4 and turned back runs
    // from 0.4 to 0 without a jump, over the full duration.
    return fadeTween = tween(this, getFadeOpacity(), alpha, Seconds(duration), apply).ease(ease).onRealTime();
}

Tween UIManager::fadeToBlack(bool instant, float duration) {
    if (!instant) return fade(1, duration, Ease::outCubic);
    // The instant way must stop a running fade too, or that fade would go on changing the opacity
    // after the image has been set to full black.
    fadeTween.kill();
    if (cameraFadeImage) cameraFadeImage->setColor(Color{0, 0, 0, 1});
    return {};
}
Tween UIManager::fadeFromBlack(float duration) { return fade(0, duration, Ease::inCubic); }

}
