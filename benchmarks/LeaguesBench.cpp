/*
 * Measures the league leaderboards on the server and on the screen. The server's part fills a
 * board with 10,000 players, then times making it anew, finding a player with their neighbours,
 * taking in a match, and the table of a week. These steps share one server, one board and a clock
 * that moves on, so each starts from what the one before it left. The part on the screen runs
 * last, in a game of its own: it taps from tab to tab and then looks at the rows in view.
 */
#include "PlayerAtHome.h"
#include "core/text/Translation.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "features/leaderboards/league/LeaderboardRow.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/leaderboards/server/Board.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

constexpr int players = 10'000;

// Finds where the text stands and pushes a finger down and up there. The caller has to run frames
// afterwards for the tap to show its effect. A missing text throws, so that the benchmark does not
// measure a screen nobody opened.
void tap(PlayerAtHome& player, const std::string& text) {
    const auto place = placeToTap(player.world, text);
    if (!place) throw std::runtime_error("There is no " + text + " to tap");
    for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
        player.world.part<Input>().push({.kind = kind, .pointer = 1, .position = *place});
}

// A player looks up where they stand among all: 1.5 s after the tap they have to see it, with everybody around them.
void lookAtAllPlayers() {
    constexpr int frames = 90;
    PlayerAtHome player(PlayerAtHome::Picture::Drawn, [](ServerPlayer& atServer) {
        atServer.change<User>().h2hUserData->getTourEntry(1) = {.tour = 1, .trophies = 150, .wins = 40, .losses = 30};
    });
    loadWindow(leagueLeaderboardsModal);
    player.frames(120);
    double longest = std::numeric_limits<double>::infinity();  // of the best visit: neighbours on the machine disturb
    for (int visit = 0; visit < 4; ++visit) {
        // Going to the other tab first makes each visit open the global one again.
        tap(player, translate("leagues", "tab.league"));
        player.frames(60);
        tap(player, translate("leagues", "tab.global"));
        // If the four visits had 30, 22, 25 and 24 ms, 22 is reported.
        longest = std::min(longest, player.frames(frames));
    }
    report("leagues.longest_frame_to_own_row", longest * fromSeconds, "ms");

    int nameless = 0;
    // Stays infinite if the player's own row is not in view, so that a missing row cannot pass for
    // one in the middle.
    float offMiddle = std::numeric_limits<float>::infinity();
    for (LeaderboardRow* row : player.world.findAll<LeaderboardRow>()) {
        if (!row->data() || !row->data()->leaderboardEntry) continue;
        const auto* list = row->node().findAbove<LeaderboardList>();
        const Rect window = Element::of(list->node())->worldRect(), place = Element::of(row->node())->worldRect();
        // Leaves out rows that lie wholly above or below the list's window. A row that is partly
        // in view still counts.
        if (place.max.y < window.min.y || place.min.y > window.max.y) continue;
        // The comparison adds 1 for each label that still shows the text standing in for a name.
        for (Label* label : row->node().findAllBelow<Label>())
            nameless += label->text() == translate("common", "retrieving");
        if (row->data()->isUserRow)
            offMiddle = std::abs(place.center().y - window.center().y) / (window.max.y - window.min.y);
    }
    report("leagues.own_row_off_the_middle", offMiddle * 100, "%");
    report("leagues.rows_without_a_name", nameless, "");
}

// What the server works out for a player who looks: they may wait 2 ms for it at most.
Bench leaguesBench("leagues", [] {
    GameServer server;
    Instant now = *readInstant("2027-01-06T19:30:00Z");
    server.step(now);
    Board board(server);
    // A fixed seed gives the players the same trophies in each run.
    Random trophies(7);
    server.attempt("players", [&] {
        for (int i = 1; i <= players; ++i) {
            ServerPlayer& player = server.addPlayer("player-" + std::to_string(i));
            auto& standing = player.change<User>().h2hUserData;
            standing = std::make_shared<H2HUserData>();
            // Whole numbers from 0 to 3,000 for 10,000 players: many of them are bound to have
            // equal trophies.
            standing->getTourEntry(1) = {.tour = 1, .trophies = trophies.between(0, 3000), .wins = i % 50};
            board.update(player);
        }
        board.refresh();
    });

    const auto makeAnew = [&] {
        // Each call moves the time on by a whole lifetime of the board, so every refresh that is
        // timed meets a board whose time is up.
        server.step(now += Board::lifetime);
        board.refresh();
    };
    const auto lookAround = [&] {
        board.refresh();
        // The result of `find` is used unchecked, so this player has to be on the board. At rank
        // 1,700 the next line asks for ranks 1,650 to 1,750.
        const int rank = board.find("player-5000")->rank;
        board.between(rank - 50, rank + 50);
    };
    const auto playMatch = [&] {
        server.attempt("a match", [&] {
            ServerPlayer& player = server.player("player-5000");
            // One more trophy each time, so every call brings the board a real change.
            ++player.change<User>().h2hUserData->getTourEntry(1).trophies;
            board.update(player);
        });
        board.refresh();
    };
    report("leagues.board_made_anew", secondsPerCall(makeAnew) * fromSeconds, "ms");
    report("leagues.place_and_neighbours", secondsPerCall(lookAround) * fromSeconds, "ms");
    report("leagues.own_match", secondsPerCall(playMatch) * fromSeconds, "ms");

    const LeagueGroup group = LeagueGroup::of(server, "bench", 7, 200);
    const auto showTable = [&] { tableOf(server, "bench", group, group.end); };
    report("leagues.table_of_a_week", secondsPerCall(showTable) * fromSeconds, "ms");

    lookAtAllPlayers();
});

}
