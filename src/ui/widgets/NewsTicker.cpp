#include "ui/widgets/NewsTicker.h"

#include "engine/world/World.h"

namespace Game {

const ComponentClass<NewsTicker> newsTickerClass("NewsTicker");
const ComponentClass<NewsTickerItem> newsTickerItemClass("NewsTickerItem");
const std::string unseenMargin = "<alpha=#00>.....<alpha=#FF>";

void NewsTicker::describe(Fields<NewsTicker>& f) {
    f("tickerItemBlueprint", &NewsTicker::tickerItemBlueprint);
    f("speed", &NewsTicker::speed);
    f("gapText", &NewsTicker::gapText);
    f("messages", &NewsTicker::messages);
    f.event("onShow", &NewsTicker::onShow);
    f.event("onHide", &NewsTicker::onHide);
    f.method("Show", &NewsTicker::Show);
    f.method("Hide", &NewsTicker::Hide);
    f.method("OnHidden", &NewsTicker::OnHidden);
    f.method("AddSingleMessage", &NewsTicker::AddSingleMessage);
    f.method("InsertNextMessage", &NewsTicker::InsertNextMessage);
    f.method("RemoveMessage", &NewsTicker::RemoveMessage);
    f.method("ClearAllMessages", &NewsTicker::ClearAllMessages);
}

void NewsTicker::Show() {
    isRunning = true;
    onShow();
}
void NewsTicker::AddMultipleMessages(const std::vector<std::string>& requestedMessages, bool appendToExistingList) {
    if (!appendToExistingList) ClearAllMessages();
    messages.insert(messages.end(), requestedMessages.begin(), requestedMessages.end());
}
void NewsTicker::InsertNextMessage(const std::string& requestedMessage) {
    nextMessageIndex = std::min(nextMessageIndex, messages.size());
    messages.insert(messages.begin() + std::ptrdiff_t(nextMessageIndex), requestedMessage);
}
void NewsTicker::RemoveMessage(int messageIndex) {
    if (messageIndex >= 0 && messageIndex < int(messages.size())) messages.erase(messages.begin() + messageIndex);
}
void NewsTicker::ClearAllMessages() {
    messages.clear();
    nextMessageIndex = 0;
}

void NewsTicker::update() {
    if (!isRunning || !mayStartNext || messages.empty() || !tickerItemBlueprint) return;
    mayStartNext = false;
    if (nextMessageIndex >= messages.size()) nextMessageIndex = 0;  // some messages were removed
    auto* item = tickerItemBlueprint.instantiate(&node()).get<NewsTickerItem>();
    const float width = Element::on(node()).width();
    if (item)
        item->ConfigureTickerItem(width, width / speed,
                                  gapText + unseenMargin + messages[nextMessageIndex] + unseenMargin);
    nextMessageIndex = (nextMessageIndex + 1) % messages.size();
}

void NewsTickerItem::created() {
    if (!typeset) typeset = node().get<Label>();
    newsTicker = node().parent() ? node().parent()->get<NewsTicker>() : nullptr;
}

// It starts outside the strip, with its left edge at the strip's right edge.
void NewsTickerItem::ConfigureTickerItem(float requestedTickerWidth, float requestedPxPerSecond,
                                         const std::string& requestedMessage) {
    tickerWidth = requestedTickerWidth, pxPerSecond = requestedPxPerSecond;
    if (typeset) typeset->setText(requestedMessage, Marks::Read);
    Element& element = Element::on(node());
    element.setPivot({0, 0.5f});
    element.setAnchors({1, 0.5f}, {1, 0.5f});
    element.setAnchoredPosition(Vec2(0));
    if (typeset) element.setSizeDelta({typeset->preferredWidth() + 1, element.height()});
    node().setActive(true);
}

void NewsTickerItem::update() {
    Element& element = Element::on(node());
    const float x = element.anchoredPosition().x - pxPerSecond * world().time.delta, width = element.width();
    element.setAnchoredPosition({x, 0});
    if (!isFullyDisplayed && x <= -width) {
        isFullyDisplayed = true;
        if (newsTicker) newsTicker->OnSafeToStartNextItem();
    }
    if (x <= -(tickerWidth + width)) node().destroy();
}

}
