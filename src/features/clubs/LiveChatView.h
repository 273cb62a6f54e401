#pragma once
#include "engine/interface/TextField.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/GuildInfo.h"
#include "features/clubs/chat/ClubChatList.h"
#include "ui/modals/GenericKeyboardController.h"
#include "ui/theme/SoundClipTypes.h"
#include "ui/views/UIView.h"

namespace Game {

// A chat: the newest line stands lowest, and the line to write in below it. Its host calls `init` with the channel that the
// server gave it, and `unInit` when he has left that.
//     Components/LiveChat liveChatView  at=fill
class LiveChatView : public UIView {
public:
    static constexpr int MAX_MESSAGE_LENGTH = 140;        // units
    static constexpr std::size_t PRUNE_THRESHOLD = 5000;  // rows: above that the list begins anew

    void init(const std::string& channelId, ViewContext context);
    void unInit();
    bool getInitStatus() const { return hasInit; }

    void sendChatMessage();
    // For devices whose keyboard brings a line of its own; everywhere else one writes in the field.
    void onChatButtonPress();
    void onMuteChatToggle();
    void handleInputChange(const std::string& text);
    void handleInputEnd(const std::string& text);
    void onSubmit(const std::string& text);  // Enter sends, and he can write on

    void beginUnload(const ViewPromise& unloadPromise) override;
    void update() override;
    void destroyed() override;
    static void describe(Fields<LiveChatView>& f);

protected:
    virtual GuildRole roleOf(const std::string& userId) const;  // of who speaks

private:
    void handleChatDisabled();
    void joinChat();
    void leaveChat();
    void handleChatMessagesUpdated(const std::vector<ChatMessage>& messages);
    std::shared_ptr<ClubChatListItemData> rowOf(const ChatMessage& message) const;
    void clearMessages();
    void updateListUI();
    void showCount();
    void cleanup();

    Ref<ClubChatList> list;
    Ref<CanvasGroup> numCharacterFieldContainer;  // the count beside what is written
    Ref<Label> numCharacterField;
    Ref<Node> spinner, noChatMessagesText;
    Ref<TextField> inputField;
    SoundClipTypes chatMessagePostedSfx = SoundClipTypes::GP_TextPopup;
    bool showClubLogo = false;

    bool hasInit = false, chatSettingEnabled = false, isChatMuted = false, forceScroll = false;
    ViewContext viewContext{};
    std::string chatChannelId, messageInputText;
    std::shared_ptr<ChatChannelSubscription> chatChannelSubscription;
    std::unique_ptr<TouchKeyboard> keyboard;
    ClubChatList::Data messages;  // the newest first
    std::set<std::int64_t> existingMessageIds;
    std::optional<std::int64_t> lastSeenChatMessage;
    Tween layoutStep;
};

}
