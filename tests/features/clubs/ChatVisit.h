#pragma once
#include "account/UserServiceApi.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/service/ClubNotices.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

namespace Game {

// Somebody who follows chats, with the services alone.
//     ChatVisit ada("Ada"), bob("Bob", {.with = &ada});
//     const auto room = ada.enterChat("test-room");
//     ada.say(room, "hello");
//     EXPECT_EQ(ada.words(), "hello ");
struct ChatVisit : LocalGame {
    explicit ChatVisit(const std::string& who, Options options = {}) : ChatVisit(std::move(options)) { begin(who); }

    std::shared_ptr<ChatChannelSubscription> enterChat(const std::string& channel) {
        return speaks([&] {
            auto subscription = std::make_shared<ChatChannelSubscription>(channel);
            subscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& all) { lines = all; };
            getService<ChatServiceApi>().registerSubscription(subscription);
            return subscription;
        });
    }
    Promise<SentChatMessage> say(const std::shared_ptr<ChatChannelSubscription>& where, const ChatMessage& message) {
        const auto sent = speaks([&] { return getService<ChatServiceApi>().sendMessage(where, message); });
        run(0.5);
        return sent;
    }
    auto say(const std::shared_ptr<ChatChannelSubscription>& where, const std::string& text) {
        return say(where, ChatMessage(text));
    }

    std::vector<ChatMessage> lines;  // of the channel that has spoken last

    // The texts of all lines, "hello chat-text-2 ", with a star behind what only its sender sees.
    std::string words() const {
        std::string all;
        for (auto& line : lines) all += wordsOf(line) + (line.id < 0 ? "* " : " ");
        return all;
    }
    // The lines with their senders, "Ada:hello +Bob ", with a sign in front of a notice.
    std::string heard() const {
        std::string all;
        for (auto& line : lines) {
            const auto* item = line.inGameChatItem();
            if (dynamic_cast<const GuildUserKickedChatItem*>(item))
                all += "-" + line.sender.name + " ";
            else if (dynamic_cast<const ClubNotice*>(item))
                all += "+" + line.sender.name + " ";
            else
                all += line.sender.name + ":" + wordsOf(line) + " ";
        }
        return all;
    }

    // After days away: the server has forgotten the session.
    void startAnew() { start(), enter(); }

protected:
    explicit ChatVisit(Options options) : LocalGame(std::move(options)) {}  // then `begin`
    void begin(const std::string& who) { signInAs(who), enter(); }

private:
    void enter() {
        speaks([] { getService<GameDataServiceApi>().getGlobalGameData(false); });
        speaks([] { getService<UserServiceApi>().loginUser({}); });
        run(1);
        speaks([] { getService<UserServiceApi>().finalizeLogin(); });
        run(0.2);
    }
    static std::string wordsOf(const ChatMessage& message) {
        if (auto* text = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get())) return text->text;
        const auto* item = message.inGameChatItem();
        const auto* phrase = item ? item->getPreCannedTextChatItem() : nullptr;
        return phrase ? phrase->id : "?";
    }
};

}
