/*
 * Measures the board of all clubs on a server and the chat in a client. The board is asked for in
 * three situations: after a change, at another time, and by a newly made `Clubs`. The chat is
 * first filled with messages, then frames are measured at rest, with a new message and while
 * scrolling, all by the same median, so that they can be compared.
 */
#include "PlayerAtHome.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "features/clubs/ChatView.h"
#include "features/clubs/server/Clubs.h"
#include "features/clubs/service/ChatCommands.h"
#include "net/services/ConnectionServiceApi.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

constexpr int lines = 5000;

// After each change of a club, the board of all clubs is made anew for the next player who asks: 5 ms are the most.
void measureBoard() {
    GameServer server;
    const Instant now = *readInstant("2026-06-06T18:00:00Z");  // in the playoffs, when cohorts are formed as well
    server.step(now);
    Clubs clubs(server);
    const ClubSeason& season = *clubs.seasons.at(now);
    report("clubs.board_rows", double(clubs.standings(season, now).size()), "");
    const std::string some = clubs.standings(season, now).front().clubId;
    report("clubs.board_made_anew", secondsPerCall([&] {
                                        // Each call changes a club first, so that the board cannot
                                        // be taken from the call before.
                                        server.attempt("a change", [&] { clubs.change(some).lastActivity = now; });
                                        clubs.standings(season, now);
                                    }) * fromSeconds,
           "ms");
    int steps = 0;  // more than it remembers tables of
    // The remainder is taken before the multiplication: the time goes from 1 to 99 steps ahead,
    // then back to 0, and never repeats within 100 calls.
    report("clubs.board_after_a_step",
           secondsPerCall([&] { clubs.standings(season, now + ++steps % 100 * ClubSeasons::step); }) * fromSeconds,
           "ms");
    // A new object each time, so nothing remembered by an earlier one helps.
    report("clubs.first_board_of_a_server", secondsPerCall([&] {
                                                Clubs fresh(server);
                                                fresh.standings(*fresh.seasons.at(now), now);
                                            }) * fromSeconds,
           "ms");
}

// A new message, and a frame of scrolling, with as many lines as a chat holds: 1 ms are the most. What no message costs
// stands beside it.
void measureChat() {
    PlayerAtHome player(PlayerAtHome::Picture::None);
    Node& place = UIManager::instance()->getUILayer(LayerType::Popups)->node();
    auto& chat = *Blueprint::load(player.world, "Components/LiveChat")->instantiate(&place).get<LiveChatView>();
    chat.init("a-room");
    auto& topic = getService<ConnectionServiceApi>().serverProxy()->topic<ChatTopic>();
    std::int64_t last = 0;
    // Hands one push with `count` messages directly to the topic, without the network. Ids and
    // times go on rising from call to call, and the senders take turns among 12 ids.
    const auto say = [&](int count) {
        ChatChannelUpdatedMessage push;
        push.channelId = "a-room";
        while (count--) {
            ChatMessage message("Line " + std::to_string(++last) + ", and the wind is calm until nine.");
            message.id = last;
            message.sender = {"player-" + std::to_string(last % 12), "Marta", ""};
            message.timestamp = Instant() + std::chrono::seconds(last);
            push.messages.push_back(message);
        }
        topic.handleReceivedMessage(push);
    };
    constexpr int atOnce = 50;
    // 100 pushes of 50 lines, each followed by a frame, then a second to settle before anything is
    // measured.
    for (int i = 0; i < lines / atOnce; ++i) say(atOnce), player.frame();
    player.frames(60);
    // `before` counts as part of the frame. The three frames after each sample do not, so what one
    // change leaves behind stays out of the next. Of 40 samples the one at place 20 in order is
    // taken, which a few slow frames do not move.
    const auto middle = [&](const std::function<void()>& before) {  // of many frames
        std::vector<double> worked;
        for (int i = 0; i < 40; ++i) {
            const double begin = secondsWorked();
            before();
            player.world.frame();
            worked.push_back(secondsWorked() - begin);
            player.frames(3);
        }
        std::ranges::nth_element(worked, worked.begin() + 20);
        return worked[20] * fromSeconds;
    };
    report("clubs.chat_lines", double(last), "");
    report("clubs.chat_frame_at_rest", middle([] {}), "ms");
    report("clubs.chat_new_message", middle([&] { say(1); }), "ms");
    auto* list = chat.node().findBelow<ClubChatList>();
    float position = 0;
    // The position grows by 300 with each sample and ends at 12000, so each frame has to show
    // another part of the list.
    report("clubs.chat_frame_scrolled",
           middle([&] { list->verticalScrollTo(position += 300, Scrolling::AtOnce).ifPossible(); }), "ms");
    chat.node().destroy();
    player.frame();
}

Bench clubsBench("clubs", [] {
    measureBoard();
    measureChat();
});

}
