/*
 * Shows a short message that leaves by itself. beginLoad fills the labels and may put off the rest
 * of the loading; didShow starts a timer that allows for the length of the texts, and its end or
 * an earlier dismiss unloads the view. showForStepper holds the running timer and also tells
 * dismiss whether there is anything to do.
 */
#include "ui/modals/NotificationController.h"

#include "engine/text/PlainText.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<NotificationController> notificationControllerClass("NotificationController");

// Added to the time that the opener asks for.
constexpr Seconds wordIsReadIn = 0.3s;
constexpr char32_t lettersWithoutSpaces = U'\u3040';  // Japanese and Chinese begin here; three make a word

// Counts a word where a letter begins the text or follows a space, and a third of a word for each
// letter from U+3040 on. "Ken wins" makes 2 words and 0.6 seconds; three kana make one word and
// 0.3 seconds. A missing text takes no time.
Seconds readingTime(const std::optional<std::string>& text) {
    float words = 0;
    bool isInWord = false;
    for (char32_t letter : decodeUtf8(text.value_or(""))) {
        const bool isSpace = letter == U' ' || letter == U'\n', hasNoSpaces = letter >= lettersWithoutSpaces;
        if (hasNoSpaces)
            words += 1 / 3.0f;
        else if (!isSpace && !isInWord)
            words += 1;
        // A letter without spaces also ends a word, so a Latin letter right after it begins a new
        // one.
        isInWord = !isSpace && !hasNoSpaces;
    }
    return wordIsReadIn * words;
}

void fillOrHide(const Ref<Label>& label, const std::optional<std::string>& text) {
    if (!label) return;
    label->node().setActive(text && !text->empty());
    if (text) label->setText(*text);
}
}

void NotificationController::describe(Fields<NotificationController>& f) {
    f.inherit<UIScreen>();
    f.optional("titleText", &NotificationController::titleText);
    f.optional("messageText", &NotificationController::messageText);
}

void NotificationController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    modalData = data.shared<LoadData>();
    if (modalData) {
        fillOrHide(titleText, modalData->title);
        fillOrHide(messageText, modalData->message);
        if (modalData->delaySeconds > 0) {
            // The base class's beginLoad runs only after the delay, so the state is set here for
            // the time until then.
            loadState = LoadState::LOADING;
            startRoutine(beginLoadLater(loadPromise, data, restoreState));
            return;
        }
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Takes its arguments by value, because it goes on after beginLoad has returned and references
// could dangle by then.
Routine NotificationController::beginLoadLater(ViewPromise loadPromise, ViewData data, ViewData restoreState) {
    co_await waitReal(Seconds(modalData->delaySeconds));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NotificationController::didShow() {
    UIScreen::didShow();
    if (modalData) showForStepper = startRoutine(dismissAfterTimeout());
}

Routine NotificationController::dismissAfterTimeout() {
    // For 2 seconds asked, no title and the message "Ken wins", this is 2 + 0 + 0.6 = 2.6 seconds.
    const Seconds time =
        Seconds(modalData->showForSeconds) + readingTime(modalData->title) + readingTime(modalData->message);
    co_await wait(time);
    dismiss();
}

void NotificationController::dismiss() {
    // Before didShow has started the timer, or after cleanup has cleared it, a dismissal does
    // nothing.
    if (!showForStepper) return;
    if (layer) layer->unloadAndHideView(this, false);
    cleanup();
}

void NotificationController::cleanup() {
    // The handle is cleared as it is read, so the second cleanup, from afterUnload after a
    // dismissal, finds nothing to stop.
    if (showForStepper) stopRoutine(std::exchange(showForStepper, 0));
}

void NotificationController::afterUnload() {
    cleanup();
    UIScreen::afterUnload();
}

void NotificationController::closed() {
    if (modalData && modalData->hidePromise) modalData->hidePromise->resolveIfPending();
}

Promise<> showNotice(const std::string& message, std::optional<std::string> title) {
    constexpr float comesAfter = 0, showsFor = 2;  // seconds
    return UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>(std::move(title), message, comesAfter, showsFor));
}

}
