/*
 * Lists what waits for the player in the clubs and carries out the answers. updateClubMessages
 * rebuilds the rows from the club's board and the player's own membership data, and
 * updateMessagesVisuals passes them to the list and the badge. Opening a row shows its text or,
 * for invitations and join requests, looks up the sender's name and asks for a decision, which
 * settle follows to its end. An answered row goes once the service has agreed, a dismissed one at
 * once.
 */
#include "features/clubs/house/ClubMessagesPage.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/house/ClubProfileController.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "net/commands/RequestException.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<ClubMessagesListItem> clubMessagesItemClass("ClubMessagesListItem");
const ComponentClass<ClubMessagesList> clubMessagesListClass("ClubMessagesList");
}

void ClubMessagesListItem::describe(Fields<ClubMessagesListItem>& f) {
    using C = ClubMessagesListItem;
    f("nameField", &C::nameField), f("clubField", &C::clubField), f("subjectField", &C::subjectField);
    f("bodyField", &C::bodyField), f("timeField", &C::timeField), f("profilePic", &C::profilePic);
    f.optional("headerHeight", &C::headerHeight);
    f.method("onRowClicked", &C::onRowClicked), f.method("onDismissButton", &C::onDismissButton);
}

void ClubMessagesListItem::UpdateImmediateData() {
    const ClubMessagesListItemData& message = *data();
    const int number = ++request;
    bodyField->setText(message.messageBody);
    subjectField->node().setActive(!message.messageSubject.empty());
    subjectField->setText(message.messageSubject);
    timeField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::gameTimeNow() - message.timeMessageSent));
    showPlayer(*profilePic, nameField, message.userFromId);
    clubField->setText("");
    if (!message.guildFromId.empty())
        getService<GuildServiceApi>()
            .getGuildSummary(message.guildFromId)
            .then(this,
                  [this, number](const GuildSummary& club) {
                      if (number == request) clubField->setText(club.name);
                  })
            .ifPossible();
    Element::of(node())->layOutNow();
    data()->setSize(headerHeight + bodyField->preferredHeight() +
                    (message.messageSubject.empty() ? 0 : subjectField->preferredHeight()));
}
void ClubMessagesListItem::Cleanup() {
    ++request;
    ListViewItem::Cleanup();
}
void ClubMessagesListItem::onRowClicked() {
    if (data() && data()->open) data()->open(*data());
}
void ClubMessagesListItem::onDismissButton() {
    if (data() && data()->dismiss) data()->dismiss(*data());
}

using Popup = CountryClubsPopupModal;

static const ComponentClass<ClubMessagesPage> clubMessagesPageClass("ClubMessagesPage");

// Builds the key in the guilds texts: "kicked" becomes "message-kicked".
static std::string ofMessages(const std::string& key) { return translate("guilds", "message-" + key); }

// Why a captain could not let somebody in.
static std::optional<std::string> whyNotLetIn(const Failure& failure) {
    // Two error codes of the service have a text of their own. Otherwise the result is empty, and
    // settle falls back to the general failure message.
    const auto* refused = failure.as<ServiceApiException>();
    if (!refused) return std::nullopt;
    if (refused->errorCode == "GUILD_FULL") return ofMessages("invite-unable-full");
    if (refused->errorCode == "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT") return ofMessages("invite-unable-level");
    return std::nullopt;
}

void ClubMessagesPage::describe(Fields<ClubMessagesPage>& f) {
    using C = ClubMessagesPage;
    f("clubMessagesList", &C::clubMessagesList), f("noMessagesLabel", &C::noMessagesLabel);
    f("menuBadge", &C::menuBadge), f("menuBadgeLabel", &C::menuBadgeLabel);
    f("sendClubMessageBtn", &C::sendClubMessageBtn);
    f.method("onSendClubMessageBtn", &C::onSendClubMessageBtn);
}

void ClubMessagesPage::show(const GuildInfoPointer& shown) {
    // Null is allowed: the send button is then hidden, while invitations and kick messages are
    // still listed.
    club = shown;
    sendClubMessageBtn->node().setActive(club != nullptr);
    updateClubMessages();
}

// --- the list

ClubMessagesPage::Message& ClubMessagesPage::add(Message::ClubMessageType type, const std::string& fromUser,
                                                 const std::string& fromClub, Instant when) {
    // The reference stays valid while the vector grows, because it points to the shared row and
    // not into the vector. The row's actions call back into this page.
    Message& row = *clubMessages.emplace_back(std::make_shared<Message>());
    row.messageType = type, row.userFromId = fromUser, row.guildFromId = fromClub, row.timeMessageSent = when;
    row.open = [this](const Message& message) { openMessage(message); };
    row.dismiss = [this](const Message& message) { dismissClubMessage(message); };
    return row;
}

void ClubMessagesPage::addFromBoard() {
    // Needs a club, which updateClubMessages checks. The result is null when the player is not
    // among the members; then only written messages get a row.
    const GuildInfo::GuildMember* own = club->findMember(player().id);
    const auto& dismissed = player().guildUserData->dismissedMessages;
    for (auto& message : club->messages) {
        if (!message || dismissed.contains(message->id)) continue;
        const auto put = [&](Message::ClubMessageType type, const std::string& from, std::string body) -> Message& {
            Message& row = add(type, from, club->id, message->sendTime);
            row.messageId = message->id, row.messageBody = std::move(body);
            return row;
        };
        const auto* application = dynamic_cast<const GuildApplicationMessage*>(message.get());
        const auto* invited = dynamic_cast<const GuildInvitationMessage*>(message.get());
        if (const auto* written = dynamic_cast<const GuildMessage*>(message.get()))
            put(generic, written->senderId, written->messageBody);
        // Shown to members who may invite themselves. The row's player is the one invited, not the
        // one who invites.
        if (invited && own && own->canInviteMembers()) put(generic, invited->invitedUserId, ofMessages("invited"));
        // Shown only to those who can decide. The applicant's id goes into userFromId, from where
        // joinRequestMessageResolution sends it back with the answer.
        if (application && own && own->canAcceptJoinRequests())
            put(joinRequest, application->applicantId, ofMessages("accept-or-decline")).messageSubject =
                ofMessages("join-request-subject");
    }
}

void ClubMessagesPage::updateClubMessages() {
    clubMessages.clear();
    if (club) addFromBoard();
    const auto& membership = *player().guildUserData;
    for (auto& invitation : membership.invitations) {
        // An invitation gets no messageId. Its club's id stands for it, both in the answer and
        // when the row is removed.
        Message& row = add(invite, invitation.invitingUserId, invitation.guildId, invitation.sendTime);
        row.messageBody = ofMessages("accept-or-decline"), row.messageSubject = ofMessages("invite-subject");
    }
    // These lie in the player's own data, not on a board, so they can be read after the club is
    // gone.
    for (auto& message : membership.messages)
        if (const auto* kick = dynamic_cast<const GuildUserKickMessage*>(message.get())) {
            Message& row = add(generic, kick->kickingMemberId, kick->guildId, kick->sendTime);
            row.messageId = kick->id, row.messageBody = ofMessages("kicked");
        }
    // Sorted oldest first, then turned round: 10, 30, 20 becomes 10, 20, 30 and then 30, 20, 10.
    // Rows with the same time end up in the reverse of the order in which they were added.
    std::ranges::stable_sort(clubMessages, {}, [](auto& message) { return message->timeMessageSent; });
    std::ranges::reverse(clubMessages);
    updateMessagesVisuals();
}

void ClubMessagesPage::updateMessagesVisuals() {
    noMessagesLabel->setActive(clubMessages.empty());
    clubMessagesList->setData(clubMessages);
    // The badge counts the rows, so each change of clubMessages in this class has to end here.
    menuBadge->setActive(!clubMessages.empty());
    menuBadgeLabel->setText(std::to_string(clubMessages.size()));
}

void ClubMessagesPage::removeClubMessage(const Message& message) {
    const Message gone = message;                  // it may lie in the list
    std::erase_if(clubMessages, [&](auto& each) {  // invitations have no id
        // Both ids have to match. Invitations from clubs A and B share the empty messageId, so an
        // answer to A removes A's row and leaves B's.
        return each->messageId == gone.messageId && each->guildFromId == gone.guildFromId;
    });
    updateMessagesVisuals();
}

// --- answers

void ClubMessagesPage::openMessage(const Message& message) {
    if (message.messageType == generic) return tellInClubs(ofMessages("title"), message.messageBody);
    // The name is looked up before the question is asked. If that fails, blank user data takes its
    // place, so the message can still be answered. The message is copied, as the list may be
    // rebuilt before the name arrives.
    UserInfoManager::instance()
        ->getSocialUserInfoData(message.userFromId)
        .catchError(this, [] { return SocialUserInfo(); })
        .then(this, [this, message](const SocialUserInfo& info) { ask(message, info.name); });
}

void ClubMessagesPage::ask(const Message& message, const std::string& name) {
    const std::string key = message.messageType == invite ? "invite-pop-" : "join-request-pop-";
    const auto answer = [self = Ref(this), message](const Popup::Result& result) {
        const bool isAccepted = result.resolution == Popup::Resolution::Positive;
        // The page can be gone when the window closes. Closing it without a choice is no answer,
        // and the message stays in the list.
        if (!self || (!isAccepted && result.resolution != Popup::Resolution::Negative)) return;
        message.messageType == invite ? self->inviteMessageResolution(message, isAccepted)
                                      : self->joinRequestMessageResolution(message, isAccepted);
    };
    // The name was chosen by another player, so its marks are escaped before it goes into the
    // text.
    openWindow(clubsPopupModal,
               {.titleText = ofMessages(key + "title"),
                .positiveButtonText = translate("common", "accept"),
                .negativeButtonText = translate("common", "decline"),
                .resolutionAction = answer,
                .costPreviewText = translate("guilds", "message-" + key + "body", {{"username", escapeMarks(name)}})});
}

void ClubMessagesPage::inviteMessageResolution(const Message& message, bool isAccepted) {
    auto& clubs = getService<GuildServiceApi>();
    // A player with a club cannot accept: no request goes out and the row stays. Declining passes
    // this check.
    if (isAccepted && clubs.isUserInGuild()) return ClubProfileController::alreadyInClubPopup();
    settle(message, clubs.resolveGuildInvitation(message.guildFromId, isAccepted));
}
void ClubMessagesPage::joinRequestMessageResolution(const Message& message, bool isAccepted) {
    settle(message, getService<GuildServiceApi>().resolveGuildApplication(message.userFromId, isAccepted));
}
void ClubMessagesPage::settle(const Message& message, const Promise<>& answered) {
    // The row is removed only on success, so a refused answer can be given again later.
    lockedWhile("CLUB_MESSAGE_LOCK", answered)
        .then(this, [this, message] { removeClubMessage(message); })
        .catchError(detached([isInvited = message.messageType == invite](const Failure& failure) {
            const auto why = isInvited ? ClubProfileController::textOfRefusal(failure) : whyNotLetIn(failure);
            if (!why) return tellFailure(failure);
            UIManager::instance()->openGenericPopup(translate("common", "alert"), *why);
        }));
}

void ClubMessagesPage::dismissClubMessage(const Message& message) {
    auto& clubs = getService<GuildServiceApi>();
    // To dismiss an invitation is to decline it. Other messages are just hidden: a join request
    // stays undecided.
    if (message.messageType == invite) {
        clubs.resolveGuildInvitation(message.guildFromId, false).ifPossible();
    } else {
        // Noted here as well as at the service, so that addFromBoard skips the message in the next
        // rebuild without waiting for an answer.
        player().guildUserData->dismissedMessages.insert(message.messageId);
        clubs.dismissGuildMessage(message.messageId).ifPossible();
    }
    removeClubMessage(message);
}

// --- writing

void ClubMessagesPage::onSendClubMessageBtn() {
    const GuildInfo::GuildMember* own = club ? club->findMember(player().id) : nullptr;
    // The button shows for any club, whatever the player's rights, so these are checked at the
    // tap.
    if (!own || !own->canSendClubMessages()) return tellInClubs(ofMessages("title"), ofMessages("not-allowed"));
    const auto send = [](const Popup::Result& result) {
        // A cancelled window or an empty text sends nothing. A sent message gets no row here; it
        // appears when the list is next rebuilt from a club that contains it.
        if (result.resolution != Popup::Resolution::Positive || result.description.empty()) return;
        getService<GuildServiceApi>().sendGuildMessage(result.description).catchError(tellFailure);
    };
    openWindow(clubsPopupModal, {.titleText = ofMessages("send"),
                                 .positiveButtonText = translate("common", "ok"),
                                 .resolutionAction = send,
                                 .showDescriptionInput = true});
}

}
