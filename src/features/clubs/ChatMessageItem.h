#pragma once
#include <functional>

#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/clubs/ChatMessage.h"

namespace Game {

// Something that can be said with one tap: a phrase, or a small picture.
class ChatMessageItem : public Component {
public:
    using Item = std::shared_ptr<InGameChatItem>;
    using Callback = std::function<void(const Item&)>;

    // Resolves when the item can be seen. Rejected for an item of a kind that this cannot show.
    Promise<> setData(Item inGameChatItem, Callback callback);
    void onPress();

    void created() override;
    static void describe(Fields<ChatMessageItem>& f);

private:
    Ref<Label> textField;      // or none
    Ref<WebImage> emojiImage;  // likewise
    Item item;
    Callback onChosen;
};

}
