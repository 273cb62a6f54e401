/*
 * Runs alerts across a strip and lists them in full in a window. Each MessagingUpdatedEvent goes
 * through the strip's own choose() to showAlerts(), which keeps the chosen alerts and gives their
 * texts to the marquee. A tap hands that same list to the window, with the index in view, and
 * pauses the marquee until the window resolves dismissPromise. The home strip also notes the
 * opened alerts in the player's settings, which unseen() reads when it filters the next list.
 */
#include "features/news/alerts/Alerts.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/news/WebPages.h"
#include "features/news/motd/ShownMessages.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<QorAlertsController> alertsClass("QorAlertsController");
const ComponentClass<QorMessageController> messagesClass("QorMessageController");
const ComponentClass<QorMessageDetailsController> messageDetailsClass("QorMessageDetailsController");
const ComponentClass<QorMessageRow> messageRowClass("QorMessageRow");

// One alert without a link and one with a link, so that the example shows a row both without and
// with its button.
const ViewExample detailsExample(qorMessageDetails, [] {
    QorMessageDetailsController::LoadData window;
    for (const char* link : {"", "/pages/help"}) {
        auto alert = std::make_shared<AlertMessageItem>();
        alert->header = "The server rests tonight", alert->link = link;
        alert->body = "From 2 to 3 o'clock nobody can play. What you have won stays yours.";
        window.messages.push_back(alert);
    }
    return ViewData(std::move(window));
});

}

void AlertTicker::describe(Fields<AlertTicker>& f) {
    f.inherit<UIView>();
    f("marquee", &AlertTicker::marquee);
    f.method("handleMessageTapped", &AlertTicker::handleMessageTapped);
}

void AlertTicker::follow() {
    // Shared with the handler below, which resolves it on the first event. While there are no
    // messages no event comes, and then the time limit ends the wait.
    const Promise<> listed("alerts");
    addLoadDependency(inTime(listed, longestWait));
    hear<MessagingUpdatedEvent>(this, [this, listed](const MessagingUpdatedEvent& event) {
        lastMessages = event;
        showAlerts(choose(event));
        // Events keep coming after the first, when the promise is already resolved. It comes after
        // showAlerts(), so the strip is filled before loading goes on.
        listed.resolveIfPending();
    });
}

// Texts are built in the order of `alerts`, so the marquee's index is also an index into that
// list. handleMessageTapped() relies on this. An empty list hides the strip, and a later one that
// is not empty brings it back.
void AlertTicker::showAlerts(Alerts shown) {
    alerts = std::move(shown);
    std::vector<MarqueTextData> texts;
    for (auto& alert : alerts) texts.emplace_back(alert->localizedHeader(), alert->localizedDescription());
    node().setActive(!alerts.empty());
    marquee->setMessages(std::move(texts));
}

void AlertTicker::handleMessageTapped() {
    marquee->pause();
    // The window gets its own list of the same alerts, so an update that replaces `alerts`
    // meanwhile does not change what the player reads or shift the index.
    QorMessageDetailsController::LoadData window{.messages = {alerts.begin(), alerts.end()},
                                                 .currentIndex = marquee->getCurrentMessageIndex()};
    // Has to be attached before the next line moves `window` away.
    window.dismissPromise.then(this, [this] { marquee->play(); }).ifPossible();
    openWindow(qorMessageDetails, std::move(window));
    // Comes last because the home strip hides itself here and marks what is in `alerts` as seen.
    wereOpened();
}

// --- home

void QorAlertsController::describe(Fields<QorAlertsController>& f) {
    f.inherit<AlertTicker>();
    f.optional("channel", &QorAlertsController::setChannel);
}

void QorAlertsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                    const ViewData& restoreState) {
    follow();
    AlertTicker::beginLoad(loadPromise, data, restoreState);
}

// Filters the last list again instead of waiting for a new event. Before the first event that list
// is empty, and the strip hides.
void QorAlertsController::setCurrentChannel(const std::string& channel) {
    setChannel = channel;
    filterMessages();
}
void QorAlertsController::filterMessages() { showAlerts(choose(lastMessages)); }

AlertTicker::Alerts QorAlertsController::unseen(const MessagingUpdatedEvent& event, const std::string& channel) {
    Alerts found = event.all<AlertMessageItem>();
    // An alert must name the channel itself: one for "home" and "store" passes for "home", while
    // one without channels never passes. Of the seen entries only the id counts here, not the time
    // kept with it.
    std::erase_if(found, [&](auto& alert) {
        const bool isSeen = player().clientSettings->alertsSeen.contains(alert->id);
        return isSeen || !std::ranges::count(alert->channels, channel);
    });
    return found;
}

// Alerts without an end cannot be remembered, and come back with the next list.
void QorAlertsController::markAlertsSeen() {
    const User& user = player();
    auto& seen = user.clientSettings->alertsSeen;
    const Instant now = TimeUtil::now();
    // Drops entries whose time is over, so that the settings do not grow with each alert. An entry
    // that ends exactly now is still kept.
    seen.eraseIf([now](auto& entry) { return entry.second < now; });
    for (auto& alert : alerts)
        if (alert->purgeTime) seen[alert->id] = *alert->purgeTime;
    // `seen` refers into these settings, so they already hold the changes when they are sent. The
    // strip hides without waiting for the answer.
    getService<UserServiceApi>().updateClientSettings(user.clientSettings);
    AnalyticsUtils::post("enter-menu", {{"WHAT", "alert-banner"}});
    hideAlert();
}

// --- places for a chat

void QorMessageController::describe(Fields<QorMessageController>& f) {
    f.inherit<AlertTicker>();
    f("header", &QorMessageController::header);
}

void QorMessageController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    // Stays hidden where chat is enabled, since only showAlerts() can turn it on again and nothing
    // calls it without follow().
    node().setActive(false);
    const auto* context = data.as<ViewContext>();
    if (!getService<ChatServiceApi>().isChatChannelEnabled(context ? *context : ViewContext::ALL)) {
        // Subscribed before follow(), which may deliver the present messages at once, so that the
        // header does not miss the first text.
        marquee->onMessageInView.subscribe(this, [this](const MarqueTextData& text) { header->setText(text.header); });
        follow();
    }
    AlertTicker::beginLoad(loadPromise, data, restoreState);
}

// --- all of them in a window

void QorMessageDetailsController::describe(Fields<QorMessageDetailsController>& f) {
    f.inherit<UIScreen>();
    f("scrollRect", &QorMessageDetailsController::scrollRect);
    f("messageRowBlueprint", &QorMessageDetailsController::messageRowBlueprint);
}

void QorMessageDetailsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    loadData = data.shared<LoadData>();
    if (loadData)
        for (auto& message : loadData->messages) {
            // One row for each message, in the same order, so currentIndex also fits messageRows.
            Node& row = messageRowBlueprint.instantiate(&scrollRect->content->node());
            row.get<QorMessageRow>()->setup(message);
            messageRows.push_back(&row);
        }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void QorMessageDetailsController::didShow() {
    UIScreen::didShow();
    // A negative index counts as 0; cast directly, -1 would become a huge number. Row 0 needs no
    // scrolling, and an index past the end is ignored: with 3 rows, 2 scrolls and 3 does not.
    const auto index = loadData ? std::size_t(std::max(loadData->currentIndex, 0)) : 0;
    if (index > 0 && index < messageRows.size())
        (void)scrollRect->bringIntoView(Element::on(*messageRows[index]), 0.5s);
}

// Tells whoever opened the window that it is gone; for a strip this starts the marquee again.
void QorMessageDetailsController::closed() {
    if (loadData) loadData->dismissPromise.resolveIfPending();
}

void QorMessageRow::describe(Fields<QorMessageRow>& f) {
    f("header", &QorMessageRow::header), f("body", &QorMessageRow::body);
    f("button", &QorMessageRow::button), f("buttonText", &QorMessageRow::buttonText);
    f.method("handleButtonClick", &QorMessageRow::handleButtonClick);
}

void QorMessageRow::setup(std::shared_ptr<MessageItem> shown) {
    message = std::move(shown);
    header->setText(message->localizedHeader());
    body->setText(message->localizedBody());
    button->setActive(!message->link.empty());
    buttonText->setText(message->modalButtonText.empty() ? translate("common", "button-continue")
                                                         : message->localizedModalButtonText());
}

void QorMessageRow::handleButtonClick() {
    // Resolved first, because the test below needs the full address: "/pages/help" has no "://"
    // until the server's address stands before it.
    const std::string link = pageAddress(message->link);
    const bool isPage = link.find("://") != link.npos;  // the player comes back from it, and may read on
    FlowManager::instance()
        ->loadHyperlink(link)
        .then(this,
              [this, isPage] {
                  // Reached only when the link has loaded. After a failure the window stays open
                  // beneath the message about it. A row outside such a window finds none and
                  // dismisses nothing.
                  auto* window = node().findAbove<QorMessageDetailsController>();
                  if (window && !isPage) window->dismiss();
              })
        .catchError(tellFailure);
}

}
