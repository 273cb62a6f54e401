#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/clubs/ChatMessage.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// How long ago something was said, as rows tell it: "Just now", "5 minutes ago". Empty without a time.
std::string chatAge(const std::optional<Instant>& timestamp);

// One line of a chat. Each message type has the name of its row's template.
struct ClubChatListItemData : ListViewItemData {
    enum class ClubMessageType { ChatItem_User, ChatItem_Other, ChatItem_Automated };

    ClubChatListItemData(std::string username, std::string message, ChatMessage messageData,
                         ClubMessageType messageType, GuildRole senderRole, bool isLocalPlayer);
    bool isOnItsWay() const { return messageData.id == 0; }  // the player's own, which the server has not answered yet
    ChatMessage messageData;
    std::string username, message;
    bool isNew = false;  // fades in
    ClubMessageType messageType;
    GuildRole senderRole;
    bool isLocalPlayer;
};

class ClubChatListItem : public ListViewItem<ClubChatListItemData> {
public:
    void Setup(std::shared_ptr<ListViewItemData> data) override;
    void Cleanup() override;
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void handleReportUser();

    void created() override;
    static void describe(Fields<ClubChatListItem>& f);

private:
    void showAge();
    void fadeIn();

    Ref<Label> userNameField, timestampField, messageField, userClubRoleField;  // all but the message may be missing
    Ref<ProfilePicController> profilePic;
    Ref<Graphic> roleImage;
    Ref<CanvasGroup> canvasGroup;
    float headerHeight = 310;  // the row's height without its text
    Tween fade;
};

using ClubChatList = ListViewController<ClubChatListItemData, ClubChatListItem>;

}
