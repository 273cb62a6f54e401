#include "account/UserServiceApi.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/server/ChatPage.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

using namespace Game;

namespace {

// A room that everybody may enter, and one for nobody.
struct ChatRoomPage : ServerPage {
    explicit ChatRoomPage(GameServer& server) {
        server.hear<ChatEntered>([](ServerCall&, const ChatEntered& entry) {
            entry.isAllowed |= entry.channelId == "test-room";
        });
    }
};
const ServerPageClass<ChatRoomPage> chatRoomPage;

struct Talker : LocalGame {
    explicit Talker(const std::string& name, Options options = {}) : LocalGame(std::move(options)) {
        signInAs(name);
        speaks([] {
            getService<UserServiceApi>().loginUser({}).done(EventHub::instance(), [] {
                getService<UserServiceApi>().finalizeLogin();
                getService<GameDataServiceApi>().getGlobalGameData(false);
            });
        });
        run(1);
    }
    std::shared_ptr<ChatChannelSubscription> enter(const std::string& channel) {
        return speaks([&] {
            auto subscription = std::make_shared<ChatChannelSubscription>(channel);
            subscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& messages) {
                heard.clear();
                for (auto& message : messages) {
                    auto* text = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get());
                    auto* item = message.inGameChatItem();
                    heard += text ? text->text : item->getPreCannedTextChatItem()->id;
                    heard += message.id < 0 ? "* " : " ";
                }
            };
            getService<ChatServiceApi>().registerSubscription(subscription);
            return subscription;
        });
    }
    auto say(const std::shared_ptr<ChatChannelSubscription>& where, const ChatMessage& message) {
        return speaks([&] { return getService<ChatServiceApi>().sendMessage(where, message); });
    }
    std::string heard;
};

}

TEST(Chat, WhoComesLaterHearsWhatWasSaid) {
    Talker ada("Ada"), bob("Bob", {.with = &ada});
    const auto adas = ada.enter("test-room");
    ada.run(0.5);
    ada.say(adas, ChatMessage("hello"));
    ada.run(0.5);
    const auto bobs = bob.enter("test-room");
    bob.run(0.5);
    bob.say(bobs, ChatMessage(std::make_shared<PreCannedTextChatItem>("chat-text-2")));
    ada.run(0.5);
    EXPECT_EQ(ada.heard, "hello chat-text-2 ");
    EXPECT_EQ(bob.heard, ada.heard);
    bob.speaks([&] { getService<ChatServiceApi>().unregisterSubscription(bobs); });
    ada.say(adas, ChatMessage("still here?"));
    ada.run(0.5);
    EXPECT_EQ(bob.heard, "hello chat-text-2 ");
}

// Nobody speaks where he may not be, nor in the game's own words, nor with pictures from anywhere.
TEST(Chat, TheServerLetsThroughOnlyWhatMayBeSaid) {
    Talker ada("Ada");
    const auto room = ada.enter("test-room"), elsewhere = ada.enter("another-room");
    ada.run(0.5);
    const std::pair<std::shared_ptr<ChatChannelSubscription>, ChatMessage> said[] = {
        {elsewhere, ChatMessage("let me in")},
        {room, ChatMessage(std::make_shared<PreCannedTextChatItem>("private-chat-text-1"))},
        {room, ChatMessage(std::make_shared<EmojiChatItem>(0, "http://elsewhere.example/a.png"))}};
    for (auto& [where, message] : said) {
        const auto sent = ada.say(where, message);
        ada.run(0.5);
        ASSERT_TRUE(sent.isResolved());
        EXPECT_TRUE(sent.value().exception);
    }
    EXPECT_EQ(ada.heard, "");
    ada.say(room, ChatMessage("two\nlines " + std::string(10'000, 'a')));
    ada.run(0.5);
    EXPECT_EQ(ada.heard, "two lines " + std::string(130, 'a') + " ");
}

TEST(Chat, WhoSaysTooMuchIsHeardByHimselfAlone) {
    Talker ada("Ada"), bob("Bob", {.with = &ada});
    const auto adas = ada.enter("test-room"), bobs = bob.enter("test-room");
    ada.run(0.5);
    auto talk = [&](int times) {
        for (int i = 0; i < times; ++i) ada.say(adas, ChatMessage("a"));
        ada.run(0.5);
    };
    talk(7);  // of which five in ten seconds are heard
    EXPECT_EQ(bob.heard, "a a a a a ");
    EXPECT_EQ(ada.heard, "a* a* a a a a a ");
    ada.run(10);
    talk(1);
    EXPECT_EQ(bob.heard, "a a a a a a ");
}
