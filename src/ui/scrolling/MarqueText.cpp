#include "ui/scrolling/MarqueText.h"

namespace Game {

namespace {
const ComponentClass<MarqueText> marqueTextClass("MarqueText");
}

void MarqueText::describe(Fields<MarqueText>& f) {
    f.optional("messageScrollRect", &MarqueText::messageScrollRect);
    f.optional("marqueHeaderField", &MarqueText::marqueHeaderField);
    f("marqueTextField", &MarqueText::marqueTextField);
    f.optional("scrollSpeed", &MarqueText::scrollSpeed);
    f.optional("startDelaySeconds", &MarqueText::startDelaySeconds);
    f.optional("refreshDelaySeconds", &MarqueText::refreshDelaySeconds);
    f.method("pause", &MarqueText::pause);
    f.method("play", &MarqueText::play);
}

void MarqueText::created() {
    if (!messageScrollRect) messageScrollRect = node().get<ScrollView>();
    if (messageScrollRect) prepare(*messageScrollRect);
}

void MarqueText::started() {
    if (hasStarted) return;  // messages came first, and are already waiting
    cleanup();
    if (!messages.empty()) start();
}

void MarqueText::start() {
    cleanup();
    hasStarted = true;
    startAfter(startDelaySeconds);
}

void MarqueText::setMessages(std::optional<std::vector<MarqueTextData>> newMessages) {
    messages = newMessages.value_or(std::vector<MarqueTextData>());
    if (!newMessages) return cleanup();
    if (!hasStarted) start();
}

void MarqueText::play(bool restart) {
    goOn();
    if (!restart) return;
    currentMessage = 0;
    resetContent();
}

const MarqueTextData* MarqueText::getCurrentMessageData() const {
    return std::size_t(currentMessage) < messages.size() ? &messages[std::size_t(currentMessage)] : nullptr;
}

void MarqueText::update() {
    if (messageScrollRect) moveStep(*messageScrollRect);
}

void MarqueText::resetContent() {
    if (!messageScrollRect) return;
    putAtStart(*messageScrollRect);
    if (messages.empty()) return;
    if (std::size_t(currentMessage) >= messages.size()) currentMessage = 0;
    MarqueTextData message = messages[std::size_t(currentMessage)];  // a copy, as a listener may bring other messages
    if (marqueHeaderField) marqueHeaderField->setText(message.header);
    marqueTextField->setText(message.body);
    moving = true;
    onMessageInView(message);
}

void MarqueText::endOfScroll() {
    moving = false;
    if (std::size_t(++currentMessage) >= messages.size()) currentMessage = 0;
    cleanup();
    resetAfter(refreshDelaySeconds);
}

}
