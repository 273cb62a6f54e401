#pragma once
#include "engine/interface/TextField.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/GuildInfo.h"
#include "features/clubs/chat/ClubChatList.h"
#include "ui/modals/GenericKeyboardController.h"
#include "ui/theme/SoundClipTypes.h"
#include "ui/views/UIView.h"

namespace Game {

// A chat in which players type. The newest line stands lowest, and below it the line to write in. Each kind of chat is
// a class of its own, which calls `enterChannel`. All of them look like Components/Clubs/Chat.
class ChatView : public UIView {
public:
    static constexpr int MAX_MESSAGE_LENGTH = 140;        // units
    static constexpr std::size_t PRUNE_THRESHOLD = 5000;  // rows; above that the list begins anew

    bool getInitStatus() const { return hasInit; }
    void sendChatMessage();
    // For devices whose keyboard has an input line of its own. On all others, players type in the field.
    void onChatButtonPress();
    void onMuteChatToggle();
    void handleInputChange(const std::string& text);
    void handleInputEnd(const std::string& text);
    void onSubmit(const std::string& text);  // Enter sends, and the player can write on

    void beginUnload(const ViewPromise& unloadPromise) override;
    void update() override;
    void destroyed() override;
    static void describe(Fields<ChatView>& f);

protected:
    // Without a channel there is nothing to read, and a player who writes is told so.
    void enterChannel(ViewContext context, const std::string& channelId);
    void leaveForGood();  // another channel may be entered afterwards

    virtual GuildRole roleOf(const ChatUser&) const { return GuildRole::MEMBER; }
    virtual std::string invitation() const;  // the text of an empty chat
    // Notes a step on the way of a message, for developers who look for a lost one.
    virtual void trace(std::string_view step, const std::string& details = "") const { (void)step, (void)details; }
    const std::string& channel() const { return chatChannelId; }

private:
    void handleChatDisabled();
    void joinChat();
    void leaveChat();
    void handleChatMessagesUpdated(const std::vector<ChatMessage>& messages);
    std::shared_ptr<ClubChatListItemData> rowOf(const ChatMessage& message) const;
    void clearMessages();
    void checkInstructions();
    void updateListUI();
    void showCount();
    void cleanup();

    Ref<ClubChatList> list;
    Ref<CanvasGroup> numCharacterFieldContainer;  // the count beside what is written
    Ref<Label> numCharacterField;
    Ref<Node> spinner;
    Ref<Label> instructions;  // why there is nothing to read
    Ref<TextField> inputField;
    Ref<Node> alertsPlace;  // shown while the chat is switched off
    Ref<UIView> alerts;     // what the server has to say, inside it
    SoundClipTypes chatMessagePostedSfx = SoundClipTypes::GP_TextPopup;

    ViewContext context = ViewContext::ALL;
    bool hasInit = false, chatSettingEnabled = false, isChatMuted = false, forceScroll = false, hasAlerts = false;
    std::string chatChannelId, messageInputText;
    std::shared_ptr<ChatChannelSubscription> chatChannelSubscription;
    std::unique_ptr<TouchKeyboard> keyboard;
    ClubChatList::Data messages;  // the newest first
    std::set<std::int64_t> existingMessageIds;
    std::optional<std::int64_t> lastSeenChatMessage;
    Tween layoutStep;
};

// The chat of a battle, for players who wait in the lobby or between its stages. The screen that shows it calls `init`
// with the battle's channel when the chat is first opened, and afterwards only switches its node on and off:
//     Components/LiveChat liveChat  at=fill active=false
//     if (!liveChat->getInitStatus()) liveChat->init(division.config->chatChannelId);
class LiveChatView : public ChatView {
public:
    void init(const std::string& chatChannelId) { enterChannel(ViewContext::BATTLE, chatChannelId); }
    static void describe(Fields<LiveChatView>& f);

private:
    std::string invitation() const override;
    void trace(std::string_view step, const std::string& details) const override;
    bool verbose = false;  // sends all steps, and what is written, to the server's log
};

// The chat of the player's club. Its screen calls `init` with the club, and `unInit` when the player has left it.
class ClubChatView : public ChatView {
public:
    void init(GuildInfoPointer club) {
        setGuildInfo(std::move(club));
        enterChannel(ViewContext::GUILDS, guildInfo ? guildInfo->chatChannelId : "");
    }
    void unInit() { leaveForGood(); }
    void setGuildInfo(GuildInfoPointer changed) { guildInfo = std::move(changed); }  // when roles have changed
    static void describe(Fields<ClubChatView>& f) { f.inherit<ChatView>(); }

private:
    GuildRole roleOf(const ChatUser& sender) const override {
        return guildInfo ? guildInfo->getGuildMemberRole(sender.id) : GuildRole::MEMBER;
    }
    GuildInfoPointer guildInfo;
};

}
