/*
 * Runs the window that shows one message with its text, picture and button, and reports how the
 * player left it. beginLoad takes the message and refuses to open without one, which lets the
 * later steps use it without a test. afterLoad fills the fields and notes the time, a press on the
 * button follows the link, and beginUnload sends the time on display and the player's choice to
 * analytics.
 */
#include "features/news/inbox/NewsModalController.h"

#include "core/AnalyticsServiceApi.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/alerts/InTime.h"
#include "features/news/motd/PassOffer.h"
#include "net/services/BuildSettings.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<NewsModalController> newsModalClass("NewsModalController");

const ViewExample newsExample(newsModal, [] {
    auto item = std::make_shared<NewsMessageItem>();
    item->id = "example", item->header = "How the wind counts", item->link = "bag";
    item->imageURL = World::current().part<BuildSettings>().contentUrl + "/images/news/wind.png";
    item->body =
        "High shots stay longer in the wind than low ones. Topspin keeps the ball down, backspin lifts it.\n\n"
        "A ball for windy days holds its line better, whatever the club.";
    // Turned into a pointer to the base type, since beginLoad asks the data for a MessageItem and
    // not for a NewsMessageItem.
    return ViewData(std::shared_ptr<MessageItem>(item));
});

}

void NewsModalController::describe(Fields<NewsModalController>& f) {
    using M = NewsModalController;
    f.inherit<UIScreen>();
    f("titleField", &M::titleField), f("bodyField", &M::bodyField), f("buttonTextField", &M::buttonTextField);
    f("buttonSceneNode", &M::buttonSceneNode), f("picture", &M::picture), f("messageImage", &M::messageImage);
    f.method("onButtonPress", &M::onButtonPress);
}

void NewsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                    const ViewData& restoreState) {
    messageItem = data.shared<MessageItem>();
    if (!messageItem) return loadPromise.reject(NonFatalException("There is nothing to read"));
    // Added as a load dependency before the base class begins to load, and wrapped in inTime.
    addLoadDependency(inTime(getService<MessagingServiceApi>().updateMessagingState({messageItem->id})));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NewsModalController::afterLoad() {
    UIScreen::afterLoad();
    // Real time, to match the clock that sendInterstitialAnalyticsData subtracts it from.
    shownSince = world().time.real;
    titleField->setText(messageItem->localizedHeader());
    bodyField->setText(messageItem->localizedBody());
    if (!messageItem->modalButtonText.empty()) buttonTextField->setText(messageItem->localizedModalButtonText());
    buttonSceneNode->setActive(!isSoldOut(messageItem->link, "no_button"));
    // Hidden until the image has arrived with a sprite, so a message without an address, or with
    // one that brings no sprite, shows no empty frame.
    picture->setActive(false);
    if (!messageItem->imageURL.empty())
        messageImage->setImageUrl(messageItem->imageURL)
            .then(this, [this] { picture->setActive(messageImage->image->sprite() != nullptr); })
            .ifPossible();
}

// Links may be written in small or capital letters: InAppLinks reads them alike.
void NewsModalController::onButtonPress() {
    // Set before the link is looked at, so a press counts as "Select" even when there is no link
    // and the button merely closes the window.
    mainButtonPressed = true;
    if (messageItem->link.empty()) return dismiss();
    FlowManager::instance()
        ->loadHyperlink(messageItem->link)
        .then(this, [this] { dismiss(); })
        .catchError(tellFailure);  // then the window stays
}

void NewsModalController::beginUnload(const ViewPromise& unloadPromise) {
    // Sent on unloading and not on the press, so it covers each way of closing the window and the
    // full time on display.
    sendInterstitialAnalyticsData();
    UIScreen::beginUnload(unloadPromise);
}

void NewsModalController::sendInterstitialAnalyticsData() const {
    // Empty texts are sent as "unknown": a message without a picture reports its image that way.
    const auto known = [](const std::string& text) { return text.empty() ? std::string("unknown") : text; };
    AnalyticsUtils::post("message-of-the-day", {{"MESSAGE_TIME", "News Modal"},
                                                {"MESSAGE_HEADER", "unknown"},
                                                {"MESSAGE_ID", known(messageItem->id)},
                                                {"MESSAGE_BODY", known(messageItem->localizedBody())},
                                                {"ACTION", mainButtonPressed ? "Select" : "Dismiss"},
                                                {"image", known(messageItem->imageURL)},
                                                {"slot", -1},
                                                {"DISPLAY_TIME", toText(seconds(world().time.real - shownSince))}});
}

}
