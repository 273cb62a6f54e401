/*
 * Defines the data, the row and the page for the messages in the clubs' menu. One row class serves
 * all the kinds of entry, which are told apart by the type in their data. The entries also carry
 * their actions as functions, so what a click does is decided where an entry is made and not by
 * its kind of row.
 */
#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/clubs/GuildInfo.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// What waits for the player in the clubs' menu: a message, somebody who wants to join, an invitation.
struct ClubMessagesListItemData : ListViewItemData {
    enum class ClubMessageType { generic, joinRequest, invite };
    ClubMessagesListItemData() : ListViewItemData("MessageRow") {}
    // The empty braces give the first enumerator, generic, so an entry counts as a plain message
    // until its type is set. Putting another enumerator first would change that default.
    ClubMessageType messageType{};
    std::string userFromId, guildFromId, messageSubject, messageBody, messageId;
    Instant timeMessageSent{};
    std::function<void(const ClubMessagesListItemData&)> open, dismiss;
};

class ClubMessagesListItem : public ListViewItem<ClubMessagesListItemData> {
public:
    void UpdateImmediateData() override;
    // Nothing is left to load later for a row, so it reports at once that it is complete.
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void Cleanup() override;
    void onRowClicked();
    void onDismissButton();
    static void describe(Fields<ClubMessagesListItem>& f);

private:
    int request = 0;
    float headerHeight = 310;  // the row's height without subject and body
    Ref<Label> nameField, clubField, subjectField, bodyField, timeField;
    Ref<ProfilePicController> profilePic;
};
using ClubMessagesList = ListViewController<ClubMessagesListItemData, ClubMessagesListItem>;

// The messages in the clubs' menu: what members have written, and what waits for the player's answer.
class ClubMessagesPage final : public Component {
public:
    void show(const GuildInfoPointer& shown);  // none without a club
    void updateClubMessages();
    static void describe(Fields<ClubMessagesPage>& f);

private:
    using Message = ClubMessagesListItemData;
    using enum Message::ClubMessageType;
    // The reference that comes back is not const, so the caller can fill in what the parameters
    // leave out, such as subject, body and message id.
    Message& add(Message::ClubMessageType type, const std::string& fromUser, const std::string& fromClub, Instant when);
    void addFromBoard();
    void updateMessagesVisuals();
    void removeClubMessage(const Message& message);

    void openMessage(const Message& message);
    void ask(const Message& message, const std::string& name);
    void inviteMessageResolution(const Message& message, bool isAccepted);
    void joinRequestMessageResolution(const Message& message, bool isAccepted);
    void settle(const Message& message, const Promise<>& answered);
    void dismissClubMessage(const Message& message);
    void onSendClubMessageBtn();

    GuildInfoPointer club;
    ClubMessagesList::Data clubMessages;
    Ref<ClubMessagesList> clubMessagesList;
    Ref<Node> noMessagesLabel, menuBadge;
    Ref<Label> menuBadgeLabel;
    Ref<Button> sendClubMessageBtn;
};

}
