/*
 * Fills the rows of the news list and answers taps on them. The shared base sets title,
 * description, age and icon; the two kinds of row pass it their own texts. A news row keeps its
 * message, because the tap chooses the window by the message's type. A letter row keeps just the
 * id, which is all it needs to clear the letter.
 */
#include "features/news/inbox/NewsRows.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/news/UserMessageServiceApi.h"
#include "features/news/inbox/NewsModalController.h"
#include "features/news/inbox/NewsRewardModalController.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<NewsRow> newsRowClass("NewsRow");
static const ComponentClass<UserMessageRow> userMessageRowClass("UserMessageRow");

// The test is on the type and not on the content, so a new kind of gift must be added here to get
// a collect button and a window.
bool isRewardLike(const MessageItem& item) {
    return dynamic_cast<const RewardMessageItem*>(&item) || dynamic_cast<const AdminRewardMessageItem*>(&item) ||
           dynamic_cast<const SentReferralRewardMessageItem*>(&item) ||
           dynamic_cast<const AcceptedReferralRewardMessageItem*>(&item) ||
           dynamic_cast<const VipRewardMessageItem*>(&item);
}

void MessageRow::describe(Fields<MessageRow>& f) {
    f("titleField", &MessageRow::titleField), f("timestampField", &MessageRow::timestampField);
    f("descriptionField", &MessageRow::descriptionField), f("iconImage", &MessageRow::iconImage);
}

void MessageRow::setImageUrl(const std::string& iconURL) {
    // An empty address leaves the icon as the blueprint made it.
    if (!iconURL.empty()) iconImage->setImageUrl(iconURL).ifPossible();
}
void MessageRow::setDescription(const std::string& localizedText) { descriptionField->setText(localizedText); }

void MessageRow::show(const std::string& title, const std::string& description, Instant when) {
    titleField->setText(title);
    setDescription(description);
    // The age is worked out once, when the row is filled, and does not advance while the row stays
    // on screen.
    timestampField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::gameTimeNow() - when));
}

// --- news and gifts

void NewsRow::describe(Fields<NewsRow>& f) {
    f.inherit<MessageRow>();
    f("collectButton", &NewsRow::collectButton), f("collectLabel", &NewsRow::collectLabel);
    f.method("handleRowPress", &NewsRow::handleRowPress);
}

void NewsRow::setData(std::shared_ptr<MessageItem> item) {
    messageItem = std::move(item);
    show(messageItem->localizedHeader(), messageItem->localizedDescription(), messageItem->startDate);
    setImageUrl(messageItem->iconURL);
    collectButton->setActive(isRewardLike(*messageItem));
    collectLabel->setText(messageItem->modalButtonText.empty() ? translate("common", "collect")
                                                               : messageItem->localizedModalButtonText());
}

// News are tested first; an item that is neither news nor a gift does nothing on a tap.
void NewsRow::handleRowPress() {
    if (std::dynamic_pointer_cast<NewsMessageItem>(messageItem))
        openWindow(newsModal, messageItem);
    else if (isRewardLike(*messageItem))
        openWindow(newsRewardModal, {messageItem});
}

// --- letters

void UserMessageRow::describe(Fields<UserMessageRow>& f) {
    f.inherit<MessageRow>();
    f.method("handleRowPress", &UserMessageRow::handleRowPress);
}

void UserMessageRow::setData(const UserMessageItem& item) {
    id = item.id;
    // Plain text is shown as written; otherwise the text is a key into the "userMessage"
    // translations.
    auto text = [&item](const std::string& written) {
        return item.isPlainText ? written : translate("userMessage", written);
    };
    show(text(item.header), text(item.description), item.timestamp);
    setImageUrl(item.iconURL);
}

void UserMessageRow::handleRowPress() {
    // Never set back within the row, so each row sends one request at most.
    if (std::exchange(rowPressed, true)) return;
    getService<UserMessageServiceApi>().clearUserMessage(id).ifPossible();
}

}
