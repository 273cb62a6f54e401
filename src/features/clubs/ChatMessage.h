#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

// What players say to each other, in clubs, battles and matches.
namespace Game {

struct EmojiChatItem;
struct PreCannedTextChatItem;

// Something that is said without typing. Features add kinds of their own; a client leaves out those it does not know.
struct InGameChatItem {
    virtual ~InGameChatItem() = default;
    bool isEmoji() const { return getEmojiChatItem(); }
    bool isPreCannedText() const { return getPreCannedTextChatItem(); }
    const EmojiChatItem* getEmojiChatItem() const;                  // none when it is another kind
    const PreCannedTextChatItem* getPreCannedTextChatItem() const;  // likewise
    static void describe(Fields<InGameChatItem>&) {}
};
struct EmojiChatItem : InGameChatItem {
    EmojiChatItem() = default;
    EmojiChatItem(int id, std::string imageUrl) : id(id), imageUrl(std::move(imageUrl)) {}
    int id = 0;
    std::string imageUrl;
    static void describe(auto& f) { f("id", &EmojiChatItem::id), f("imageUrl", &EmojiChatItem::imageUrl); }
};
struct PreCannedTextChatItem : InGameChatItem {
    PreCannedTextChatItem() = default;
    explicit PreCannedTextChatItem(std::string id, std::string text = {}) : id(std::move(id)), text(std::move(text)) {}
    std::string id;    // of the phrase, in the file "ingamechat"
    std::string text;  // in the reader's language; not sent
    static void describe(auto& f) { f("id", &PreCannedTextChatItem::id); }
};

struct ChatUser {
    std::string id, name, imageUrl;
    static void describe(auto& f) {
        f("id", &ChatUser::id), f("name", &ChatUser::name), f("imageUrl", &ChatUser::imageUrl);
    }
};

struct ChatMessage {
    struct Payload {
        virtual ~Payload() = default;
        static void describe(Fields<Payload>&) {}
    };
    struct TextPayload : Payload {
        TextPayload() = default;
        explicit TextPayload(std::string text) : text(std::move(text)) {}
        std::string text;
        static void describe(auto& f) { f("text", &TextPayload::text); }
    };
    struct InGameChatItemPayload : Payload {
        InGameChatItemPayload() = default;
        explicit InGameChatItemPayload(std::shared_ptr<InGameChatItem> item) : inGameChatItem(std::move(item)) {}
        std::shared_ptr<InGameChatItem> inGameChatItem;
        static void describe(auto& f) { f("messageData", &InGameChatItemPayload::inGameChatItem); }
    };

    // These make a message to be sent; the server fills in the rest.
    ChatMessage() = default;
    explicit ChatMessage(std::string text) : payload(std::make_shared<TextPayload>(std::move(text))) {}
    explicit ChatMessage(std::shared_ptr<InGameChatItem> item)
        : payload(std::make_shared<InGameChatItemPayload>(std::move(item))) {}

    std::int64_t id = 0;  // in its channel; below 0: spam, which only its sender sees
    ChatUser sender;
    std::shared_ptr<Payload> payload;
    std::optional<Instant> timestamp;

    const InGameChatItem* inGameChatItem() const;  // none for a text that was typed
    static void describe(auto& f) {
        f("id", &ChatMessage::id), f("sender", &ChatMessage::sender), f("payload", &ChatMessage::payload);
        f("timestamp", &ChatMessage::timestamp);
    }
};

// What a player may say in a match.
struct InGameChatData {
    using Items = std::vector<std::shared_ptr<InGameChatItem>>;
    Items allowableChatItems;
    Items filteredAllowableChatItems;  // what players choose from: without phrases that the game says for them
};

}
