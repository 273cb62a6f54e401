/*
 * Lists messages in full in a window, one row for each, and scrolls to the one the player came
 * from. beginLoad() builds the rows from the shared LoadData, didShow() uses its index, and
 * closed() resolves its promise so that the opener can go on. A row's button hands its link to the
 * device and leaves the window open.
 */
#include "features/news/alerts/QorMessageDetailsController.h"

#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "features/news/WebPages.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<QorMessageDetailsController> messageDetailsClass("QorMessageDetailsController");
const ComponentClass<QorMessageRow> messageRowClass("QorMessageRow");

// Two alerts that differ only in their link, to show a row with its button hidden and one with it
// visible.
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

void QorMessageDetailsController::describe(Fields<QorMessageDetailsController>& f) {
    f.inherit<UIScreen>();
    f("scrollRect", &QorMessageDetailsController::scrollRect);
    f("messageRowBlueprint", &QorMessageDetailsController::messageRowBlueprint);
}

void QorMessageDetailsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    // Kept for didShow() and closed(), which need the index and the promise later. Opened without
    // data, the window has no rows and both skip their work.
    loadData = data.shared<LoadData>();
    if (loadData)
        for (auto& message : loadData->messages) {
            Node& row = messageRowBlueprint.instantiate(&scrollRect->content->node());
            row.get<QorMessageRow>()->setup(message);
            // Filled in the order of the messages, so that currentIndex can pick a row.
            messageRows.push_back(&row);
        }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void QorMessageDetailsController::didShow() {
    UIScreen::didShow();
    // Clamped before the cast, since a negative number would turn into a huge one. The first row
    // is already at the top, and an index without a row is ignored.
    const auto index = loadData ? std::size_t(std::max(loadData->currentIndex, 0)) : 0;
    if (index > 0 && index < messageRows.size())
        (void)scrollRect->bringIntoView(Element::on(*messageRows[index]), 0.5s);
}

void QorMessageDetailsController::closed() {
    if (loadData) loadData->dismissPromise.resolveIfPending();
}

void QorMessageRow::describe(Fields<QorMessageRow>& f) {
    f("header", &QorMessageRow::header), f("body", &QorMessageRow::body);
    f("button", &QorMessageRow::button), f("buttonText", &QorMessageRow::buttonText);
    f.method("handleButtonClick", &QorMessageRow::handleButtonClick);
}

void QorMessageRow::setup(std::shared_ptr<MessageItem> shown) {
    // handleButtonClick() reads the link from here, so a row must be set up before its button can
    // be used.
    message = std::move(shown);
    header->setText(message->localizedHeader());
    body->setText(message->localizedBody());
    button->setActive(!message->link.empty());
    // Set even when the button is hidden. A message without its own text for the button gets the
    // common one.
    buttonText->setText(message->modalButtonText.empty() ? translate("common", "button-continue")
                                                         : message->localizedModalButtonText());
}

void QorMessageRow::handleButtonClick() { Device::current().openLink(pageAddress(message->link)); }

}
