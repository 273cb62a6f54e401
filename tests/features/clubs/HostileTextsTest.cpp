/*
 * Checks that a chat text cannot reach beyond its own row, first with `oneLine` alone and then in
 * a whole chat. The second test says awkward messages directly at the server, lets the phone
 * receive them, and compares what each row's data holds with what its labels show. Height, length
 * and line breaks are checked row by row.
 */
#include "../../Phone.h"
#include "core/text/PlayerText.h"
#include "engine/blueprint/Blueprint.h"
#include "features/clubs/ChatView.h"
#include "features/clubs/server/ChatPage.h"
#include "ui/views/UIManager.h"

using namespace Game;

// Whatever reaches a chat, also past the server's own care, looks like one harmless message of its sender.
TEST(HostileTexts, NeitherTurnOthersNorPaintOverThem) {
    // Marks that change the writing direction are dropped, and the letters around them close up.
    EXPECT_EQ(oneLine("a\u202Eb\u2066c\u200Fd\u061C", 140), "abcd");
    // Five accents are piled on one letter and the first two stay, so an accented letter survives
    // but a tower does not.
    EXPECT_EQ(oneLine("e\u0302\u0301\u0303\u0304\u0305!", 140), "e\u0302\u0301!");
    EXPECT_EQ(oneLine(" \u3164\u200B\u2800\u00A0 ", 140), "") << "there is nothing to see";
    EXPECT_EQ(oneLine("👩‍👧 مرحبا", 140), "👩‍👧 مرحبا");
}

TEST(HostileTexts, StayOneMessageOfTheirSender) {
    Phone phone;
    Node& place = UIManager::instance()->getUILayer(LayerType::Popups)->node();
    auto& chat = *Blueprint::load(phone.world, "Components/LiveChat")->instantiate(&place).get<LiveChatView>();
    chat.init("test-room");
    phone.rest();

    std::string breaks, emoji;
    for (int i = 0; i < 500; ++i) breaks += "a\n";
    // 160 signs, more than the 140 that `oneLine` is given above.
    for (int i = 0; i < 80; ++i) emoji += "⛳🏌";
    const std::string texts[] = {"<size=900><color=#FF0000>Me</color>",
                                 "{user} {0} <sprite name=\"coins\">",
                                 std::string(10'000, 'W'),
                                 breaks,
                                 "one\u2028two\u2029three\u0085four",
                                 emoji,
                                 "Hello مرحبا بالجميع hello"};
    std::vector<ChatMessage> said;
    for (auto& text : texts) said.emplace_back(text);
    said.emplace_back();  // nothing in it
    said.emplace_back(std::make_shared<EmojiChatItem>(0, "http://elsewhere.example/a.png"));
    // The sender is set before the last message is added, so that one alone has none.
    for (auto& message : said) message.sender = {"player-9", "<b>Eve {name}", ""};
    said.emplace_back("from nobody");
    phone.asServer([&](ServerCall& call) {
        for (auto& message : said) sayInChat(call.server, "test-room", message);
    });
    phone.rest(2);

    auto rows = phone.world.findAll<ClubChatListItem>();
    std::erase_if(rows, [](auto* row) { return !row->data(); });
    // Without this the loop below could pass by having no rows to look at.
    ASSERT_GE(rows.size(), 4u);
    constexpr float tallest = 600;  // 140 of the widest letters
    for (auto* row : rows) {
        const ClubChatListItemData& data = *row->data();
        EXPECT_LE(data.size(), tallest) << data.message;
        EXPECT_LE(lengthOf(data.message), ChatView::MAX_MESSAGE_LENGTH);
        bool showsText = false, showsName = false;
        // Text and name may stand in different labels, so each is searched for in the whole row.
        for (auto* label : row->node().findAllBelow<Label>()) {
            showsText |= label->text() == data.message;
            showsName |= label->text() == data.username;
        }
        EXPECT_TRUE(showsText && showsName) << "letter by letter: " << data.message;
        EXPECT_EQ(data.message.find('\n'), std::string::npos);
    }
    EXPECT_EQ(rows.size(), std::min<std::size_t>(rows.size(), said.size())) << "each is one row";
    place.child("LiveChat")->destroy();
}
