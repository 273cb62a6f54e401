/*
 * Draws the rows of a chat: who said what, how long ago, and with which role and picture. `Setup`
 * fills a row from its data, measures the text to find the row's height, asks for the sender's
 * picture and starts the fade. Rows can change their data while a picture or a fade is still on
 * its way, so late answers are compared with the present sender and old fades are stopped. A
 * periodic ping keeps the age up to date.
 */
#include "features/clubs/chat/ClubChatList.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildRoles.h"
#include "features/social/ReportUser.h"
#include "features/social/SocialUserServiceApi.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<ClubChatListItem> clubChatListItemClass("ClubChatListItem");
const ComponentClass<ClubChatList> clubChatListClass("ClubChatList");
constexpr Seconds fadeDelay = 0.6s, fadeTime = 0.3s;  // the list first makes room for what others say
constexpr float alphaOnItsWay = 0.5f;
}

std::string chatAge(const std::optional<Instant>& timestamp) {
    if (!timestamp) return "";
    const Duration age = TimeUtil::now() - *timestamp;
    // An age of 40 seconds gives "just-now", and so does a time slightly ahead of this clock,
    // whose age is negative.
    if (age < std::chrono::minutes(1)) return translate("chat", "just-now");
    return translate("chat", "ago", {{"time", TimeUtilFormatter::timeRemainingFormatApproximation(age)}});
}

ClubChatListItemData::ClubChatListItemData(std::string username, std::string message, ChatMessage messageData,
                                           ClubMessageType messageType, GuildRole senderRole, bool isLocalPlayer)
    : ListViewItemData(std::string(enumText(messageType))),
      messageData(std::move(messageData)),
      username(std::move(username)),
      message(std::move(message)),
      messageType(messageType),
      senderRole(senderRole),
      isLocalPlayer(isLocalPlayer) {}

void ClubChatListItem::describe(Fields<ClubChatListItem>& f) {
    using C = ClubChatListItem;
    f("messageField", &C::messageField);
    f.optional("userNameField", &C::userNameField), f.optional("timestampField", &C::timestampField);
    f.optional("userClubRoleField", &C::userClubRoleField), f.optional("profilePic", &C::profilePic);
    f.optional("roleImage", &C::roleImage), f.optional("canvasGroup", &C::canvasGroup);
    f.optional("headerHeight", &C::headerHeight);
    f.method("handleReportUser", &C::handleReportUser);
}

void ClubChatListItem::created() {
    ListViewItem::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showAge(); });  // the age grows meanwhile
}

// Text that players have typed stands in labels of its own, which show it exactly as it is.
void ClubChatListItem::UpdateImmediateData() {
    const bool isNotice = data()->messageType == ClubChatListItemData::ClubMessageType::ChatItem_Automated;
    if (userNameField)
        userNameField->setText(isNotice ? translate("guilds", "chat-automated-title") : data()->username);
    messageField->setText(data()->message);
    showAge();
}
void ClubChatListItem::showAge() {
    // A ping can arrive while the row has no data.
    if (!timestampField || !data()) return;
    const std::string age = chatAge(data()->messageData.timestamp);
    // Most pings change nothing, and then the label is left alone.
    if (timestampField->text() != age) timestampField->setText(age);
}

void ClubChatListItem::Setup(std::shared_ptr<ListViewItemData> newData) {
    ListViewItem::Setup(std::move(newData));
    Element::of(node())->layOutNow();  // to know how wide the text may be
    // Needs the layout above, since the height depends on where the text wraps. A text 120 units
    // high with a header of 310 makes a row of 430.
    data()->setSize(messageField->preferredHeight() + headerHeight);
    if (roleImage) roleImage->setColor(roleColor(data()->senderRole, data()->isLocalPlayer));
    if (userClubRoleField) userClubRoleField->setText(roleName(data()->senderRole));
    const ChatUser& sender = data()->messageData.sender;
    if (profilePic && !sender.id.empty()) {
        // Takes away the previous sender's picture, which would otherwise stand beside this line
        // until the answer comes.
        profilePic->reset();
        getService<SocialUserServiceApi>()
            .getSocialUserInfo(sender.id)
            .then(this,
                  [this, id = sender.id](const SocialUserInfo& info) {
                      // By the time of the answer the row may show somebody else, or nothing; such
                      // an answer is dropped.
                      if (data() && data()->messageData.sender.id == id) profilePic->setUserAndImage(info).ifPossible();
                  })
            .ifPossible();
    }
    fadeIn();
}

void ClubChatListItem::fadeIn() {
    // A fade left from the former line would go on changing this one's alpha.
    fade.kill();
    if (!canvasGroup) return;
    canvasGroup->setAlpha(data()->isOnItsWay() ? alphaOnItsWay : 1);
    // The mark is used up here, so a line that is set up a second time appears at once.
    if (!std::exchange(data()->isNew, false)) return;
    canvasGroup->setAlpha(0);
    // `fade` holds first the wait and then the fading itself, so a single `kill` stops either.
    fade = callLater(this, fadeDelay, [this] { fade = canvasGroup->fadeTo(1, fadeTime); });
}

void ClubChatListItem::Cleanup() {
    fade.kill();
    if (profilePic) profilePic->reset();
    ListViewItem::Cleanup();
}

void ClubChatListItem::handleReportUser() {
    if (!data()) return;
    const ChatMessage& message = data()->messageData;
    // Nobody can be reported for a line without a sender, and players cannot report themselves.
    if (message.sender.id.empty() || message.sender.id == getService<UserServiceApi>().getUserId()) return;
    std::string time;
    // Cut down to whole seconds, so 7.9 s becomes 7 s, and then cast back to the finer unit.
    // Without a timestamp the report carries an empty time.
    if (message.timestamp)
        time = toText(
            std::chrono::time_point_cast<Duration>(std::chrono::floor<std::chrono::seconds>(*message.timestamp)));
    openWindow(reportUserModal,
               {message.sender.id, {ReportedArea::CHAT}, ReportUserContext{data()->message, time, message.id}});
}

}
