#pragma once
#include <set>

#include "assets/WebImage.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "features/h2h/H2HServiceApi.h"
#include "play/ui/PanelApis.h"

namespace Game {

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
    static void describe(Fields<H2HChatBubble>& f);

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
