/*
 * Sends chat lines from simulated players to a server and compares what each of them then sees.
 * Players made with another one share that one's server, so that a line said by one can reach the
 * others in the same room. A server page added here decides which of the test rooms are open. The
 * tests go through late arrivals, refused words and rooms, a lost link, a removed account, and
 * limits on how much one player may say. Answers take time, so the visits have to run on before
 * anything is read.
 */
#include "ChatVisit.h"
#include "features/clubs/server/ChatPage.h"
#include "server/OwnServer.h"

using namespace Game;

namespace {

// A room that everybody may enter, one that opens later, and one for nobody.
struct ChatRoomPage : ServerPage {
    // One flag for all servers in the program, as the tests never hold the page itself. Whoever
    // sets it has to put it back, or later tests find the room open.
    static inline bool isLateRoomOpen = false;
    explicit ChatRoomPage(GameServer& server) {
        // With |= a yes from another listener stays, and this one only adds its own. It gives none
        // to another-room, which the tests use as the closed one.
        server.hear<ChatEntered>([](ServerCall&, const ChatEntered& entry) {
            entry.isAllowed |= entry.channelId == "test-room" || (entry.channelId == "late-room" && isLateRoomOpen);
        });
    }
};
// No test names this object; defining it is what makes the page part of the servers.
const ServerPageClass<ChatRoomPage> chatRoomPage;

}

TEST(Chat, WhoComesLaterHearsWhatWasSaid) {
    ChatVisit ada("Ada"), bob("Bob", {.with = &ada});
    const auto adas = ada.enterChat("test-room");
    ada.run(0.5);
    ada.say(adas, ChatMessage("hello"));
    const auto bobs = bob.enterChat("test-room");
    bob.run(0.5);
    bob.say(bobs, ChatMessage(std::make_shared<PreCannedTextChatItem>("chat-text-2")));
    EXPECT_EQ(ada.words(), "hello chat-text-2 ");
    EXPECT_EQ(bob.words(), ada.words());
    // From here on Bob's lines are no longer renewed, so words() keeps giving what he had last.
    bob.speaks([&] { getService<ChatServiceApi>().unregisterSubscription(bobs); });
    ada.say(adas, ChatMessage("still here?"));
    EXPECT_EQ(bob.words(), "hello chat-text-2 ");
}

// Nobody can write in a room that is not open to them, nor use the game's own words, nor pictures from anywhere.
TEST(Chat, TheServerLetsThroughOnlyWhatMayBeSaid) {
    ChatVisit ada("Ada");
    const auto room = ada.enterChat("test-room"), elsewhere = ada.enterChat("another-room");
    ada.run(0.5);
    const std::pair<std::shared_ptr<ChatChannelSubscription>, ChatMessage> said[] = {
        {elsewhere, ChatMessage("let me in")},
        {room, ChatMessage(std::make_shared<PreCannedTextChatItem>("private-chat-text-1"))},
        {room, ChatMessage(std::make_shared<EmojiChatItem>(0, "http://elsewhere.example/a.png"))}};
    for (auto& [where, message] : said) {
        const auto sent = ada.say(where, message);
        ada.run(0.5);
        // A refusal is a resolved promise with an exception in its value, not a failed one, so
        // both are checked.
        ASSERT_TRUE(sent.isResolved());
        EXPECT_TRUE(sent.value().exception);
    }
    EXPECT_EQ(ada.words(), "");
    ada.say(room, ChatMessage("two\nlines " + std::string(10'000, 'a')));
    // The line break has become a space, and the line ends at 140 characters: the 10 of "two lines
    // " and 130 of the 10,000 letters.
    EXPECT_EQ(ada.words(), "two lines " + std::string(130, 'a') + " ");
}

TEST(Chat, EmojisAloneAreRefusedAsSuch) {
    const OwnServer::Files files{{"events/remote.json", R"({"chatAlphaNumericOnly": {"boolVal": true}})"}};
    OwnServer own(files);
    ChatVisit ada("Ada", {.server = &*own});
    const auto room = ada.enterChat("test-room"), elsewhere = ada.enterChat("another-room");
    ada.run(0.5);
    // Gives the error code of a refusal, and an empty text when none has come.
    const auto refusalOf = [&](auto& where, const std::string& text) {
        const auto sent = ada.say(where, text);
        return sent.isResolved() && sent.value().exception ? sent.value().exception->errorCode : "";
    };
    // Letters beside the emoji are enough to pass under this setting.
    EXPECT_EQ(refusalOf(room, "well done \U0001F600"), "");
    EXPECT_EQ(refusalOf(room, "\U0001F600"), "EMOJIS_DISABLED");
    EXPECT_EQ(refusalOf(elsewhere, "let me in"), "NOT_ALLOWED");
}

// The game was closed before the link came back. The same words of another day are not taken for those.
TEST(Chat, ALineWithoutALinkArrivesWithTheNextStart) {
    GameServer server;
    ChatVisit bob("Bob", {.server = &server});
    const auto bobs = bob.enterChat("test-room");
    bob.run(0.5);
    // Outside the block, to carry the unsent line from Ada's first visit over to her second.
    std::string unsent;
    {
        ChatVisit ada("Ada", {.with = &bob});
        const auto room = ada.enterChat("test-room");
        ada.run(0.5);
        ada.say(room, "hello");
        // Both the weather and the open sockets are dealt with, so that the second hello cannot
        // reach the server and waits in the resend list.
        ada.link->weather().isDown = true, ada.link->cutSockets();
        ada.say(room, "hello");
        unsent = ada.resendList();
    }
    EXPECT_EQ(bob.words(), "hello ");
    ChatVisit ada("Ada", {.resendList = unsent, .with = &bob});
    ada.run(2);
    // Ada has not entered the room again: the kept line goes out by itself after she has signed
    // in.
    EXPECT_EQ(bob.words(), "hello hello ");
    const auto room = ada.enterChat("test-room");
    ada.run(0.5);
    // The same word for the third time, but newly said, so it must not be dropped as a repetition
    // of the one sent again.
    ada.say(room, "hello");
    EXPECT_EQ(bob.words(), "hello hello hello ");
}

TEST(Chat, WhoseAccountHasEndedLeavesNoWordBehind) {
    ChatVisit ada("Ada"), bob("Bob", {.with = &ada});
    const auto adas = ada.enterChat("test-room"), bobs = bob.enterChat("test-room");
    ada.run(0.5);
    ada.say(adas, ChatMessage("my name is Ada"));
    bob.say(bobs, ChatMessage("hello"));
    bob.asServer([&](ServerCall& call) { call.server.removePlayer(ada.player()); });
    // A newcomer shows what the server still keeps, as Bob was there when Ada's line was said.
    ChatVisit eve("Eve", {.with = &bob});
    eve.enterChat("test-room");
    eve.run(0.5);
    EXPECT_EQ(eve.words(), "hello ");
}

// Otherwise the player would write, and see nothing.
TEST(Chat, APlayerWhoWasRefusedComesInWithTheirNextWord) {
    ChatVisit ada("Ada");
    const auto room = ada.enterChat("late-room");
    ada.run(0.5);
    ChatRoomPage::isLateRoomOpen = true;
    // There is no second enterChat after the room has opened, so sending the line has to bring Ada
    // in and show it to her.
    ada.say(room, "hello");
    EXPECT_EQ(ada.words(), "hello ");
    ChatRoomPage::isLateRoomOpen = false;
}

TEST(Chat, WhoeverSaysTooMuchIsHeardByNobodyElse) {
    ChatVisit ada("Ada"), bob("Bob", {.with = &ada});
    const auto adas = ada.enterChat("test-room"), bobs = bob.enterChat("test-room");
    ada.run(0.5);
    auto talk = [&](int times) {
        // Each say runs half a second by itself, so 7 lines take 3.5 seconds and all fall within
        // the same ten.
        for (int i = 0; i < times; ++i) ada.say(adas, ChatMessage("a"));
        ada.run(0.5);
    };
    talk(7);  // of which five in ten seconds are heard
    EXPECT_EQ(bob.words(), "a a a a a ");
    // The star marks what only its sender sees. Ada has all 7 lines, the last 2 with a star, and
    // Bob has the first 5.
    EXPECT_EQ(ada.words(), "a a a a a a* a* ");
    // Lets the first five drop out of the ten seconds, so that the next line is heard again.
    ada.run(10);
    talk(1);
    EXPECT_EQ(bob.words(), "a a a a a a ");
}

// Each player who floods a room is told so alone. All others read on, and are answered as before.
TEST(Chat, TenWhoFloodARoomDisturbNobodyElse) {
    ChatVisit ada("Ada");
    const auto room = ada.enterChat("test-room");
    // Held by pointer, since the handler set in enterChat keeps the address of its visit, which
    // must not move when the vector grows.
    std::vector<std::unique_ptr<ChatVisit>> flooding;
    std::vector<std::shared_ptr<ChatChannelSubscription>> rooms;
    for (int i = 0; i < 10; ++i) {
        flooding.push_back(std::make_unique<ChatVisit>("Flood " + std::to_string(i), LocalGame::Options{.with = &ada}));
        // Turns off the check on the sender's side, so that it is left to the server to stop the
        // flood.
        flooding.back()->speaks([] { getService<ChatServiceApi>().setAnitSpamChecking(false); });
        rooms.push_back(flooding.back()->enterChat("test-room"));
    }
    ada.run(0.5);
    std::vector<Promise<SentChatMessage>> sent;
    // Calls sendMessage directly, as say would run half a second after each line. So 30 rounds of
    // 10 players put 300 lines on their way with no time between them.
    for (int line = 0; line < 30; ++line)
        for (std::size_t i = 0; i < flooding.size(); ++i)
            sent.push_back(flooding[i]->speaks(
                [&] { return getService<ChatServiceApi>().sendMessage(rooms[i], ChatMessage("buy")); }));
    // Sent behind all 300 lines, and still to be answered within the next 0.3 seconds.
    const auto own = ada.speaks([&] { return getService<ChatServiceApi>().sendMessage(room, ChatMessage("calm")); });
    const auto other = ada.speaks([] { return getService<UserServiceApi>().getUserSummary("player-1"); });
    ada.run(0.3);
    EXPECT_TRUE(own.isResolved() && !own.value().exception);
    EXPECT_FALSE(other.isPending()) << "their other commands are answered as well";
    ada.run(10);
    int muted = 0, heard = 0;
    for (auto& answer : sent) {
        ASSERT_TRUE(answer.isResolved());
        answer.value().exception ? ++muted : ++heard;
    }
    EXPECT_EQ(heard, 10 * 5) << "five in ten seconds of each";
    EXPECT_EQ(muted, 10 * 25);
    ada.say(room, "still here");
    // Only the end is compared, because the lines of the flood that were heard stand in Ada's list
    // too.
    EXPECT_TRUE(ada.words().ends_with("still here ")) << ada.words();
}
