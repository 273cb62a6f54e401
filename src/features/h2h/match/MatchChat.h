#pragma once
#include <set>

#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "features/clubs/ChatMessageItem.h"
#include "features/h2h/H2HServiceApi.h"
#include "play/ui/PanelApis.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// What a player can say to the opponent, during a match and after it. One tap sends it and closes the window.
class H2HChatModalConroller final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<H2HChatModalConroller>& f);

private:
    void onChatMessagePressed(const ChatMessageItem::Item& item);

    H2HServiceApi* h2hService = nullptr;
    Ref<Node> grid, emojis;
    BlueprintRef chatItemBlueprint, emojiBlueprint;
};
inline constexpr Window<> h2hChatModal{"Blueprints/Screens/Chat/H2HChatModal"};

// Opens that window for a chat button, in a match and on its results. Only one is open at a time.
class H2HChatOpener : public Object {
public:
    void open();

private:
    bool isOpen = false;
};

// The speech bubble beside a player. It pops up with what the player has just said, and disappears after a moment. A
// bubble for the phrases about a rematch shows nothing else, and stays.
class H2HChatBubble : public Component, public ChatBubbleApi {
public:
    // Messages that some bubble has shown already. A part of the world; it is emptied when the player joins or leaves a
    // match.
    struct MessagesShown {
        std::set<std::int64_t> ids;
    };

    bool rematchMessagesOnly = false;

    void setUserId(const std::string& id) override { userId = id; }
    bool showNewMessageInList(const std::vector<ChatMessage>& messages, const std::string& locationSent) override;

    void started() override;
    static void describe(auto& f) {
        f.optional("rematchMessagesOnly", &H2HChatBubble::rematchMessagesOnly);
        f("canvasGroup", &H2HChatBubble::canvasGroup);
        f("horizontalBubble", &H2HChatBubble::horizontalBubble), f("emojiBubble", &H2HChatBubble::emojiBubble);
        f("messageField", &H2HChatBubble::messageField);
        f("emojiImage", &H2HChatBubble::emojiImage);
    }

private:
    const ChatMessage* newMessage(const std::vector<ChatMessage>& messages) const;
    void write(const InGameChatItem& item);
    void popUp();

    Ref<CanvasGroup> canvasGroup;
    Ref<Node> horizontalBubble, emojiBubble;
    Ref<Label> messageField;
    Ref<WebImage> emojiImage;
    std::string userId;
    bool wasShown = false;
    Tween going;
};

}
