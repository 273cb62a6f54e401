#pragma once
#include "engine/interface/Label.h"
#include "features/clubs/GuildInfo.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// What waits for the player in the clubs' menu: a message, somebody who wants to join, an invitation.
struct ClubMessagesListItemData : ListViewItemData {
    enum class ClubMessageType { generic, joinRequest, invite };
    ClubMessagesListItemData() : ListViewItemData("MessageRow") {}
    ClubMessageType messageType{};
    std::string userFromId, guildFromId, messageSubject, messageBody, messageId;
    Instant timeMessageSent{};
    std::function<void(const ClubMessagesListItemData&message)> open, dismiss;
};

class ClubMessagesListItem : public ListViewItem<ClubMessagesListItemData> {
public:
    void UpdateImmediateData() override;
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

}
