#include "Bench.h"
#include "features/leaderboards/leaderboards/BoardPage.h"
#include "features/leaderboards/league/LeagueGroupPage.h"
#include "models/User.h"

using namespace Game;

namespace {

constexpr int players = 10'000;

// What the server works out for one who looks: 2 ms are the most that he may wait for it.
Bench leaguesBench("leagues", [] {
    GameServer server;
    Instant now = *readInstant("2027-01-06T19:30:00Z");
    server.step(now);
    Board board(server);
    Random trophies(7);
    server.attempt("players", [&] {
        for (int i = 1; i <= players; ++i) {
            ServerPlayer& player = server.addPlayer("player-" + std::to_string(i));
            auto& standing = player.change<User>().h2hUserData;
            standing = std::make_shared<H2HUserData>();
            standing->getTourEntry(1) = {.tour = 1, .trophies = trophies.between(0, 3000), .wins = i % 50};
            board.update(player);
        }
        board.refresh();
    });

    report("leagues.board_made_anew", secondsPerCall([&] {
                                          server.step(now += Board::lifetime);
                                          board.refresh();
                                      }) * 1000,
           "ms");
    int rank = 0;
    report("leagues.place_and_neighbours", secondsPerCall([&] {
                                               board.refresh();
                                               rank = board.find("player-5000")->rank;
                                               board.between(rank - 50, rank + 50);
                                           }) * 1000,
           "ms");
    report("leagues.own_match", secondsPerCall([&] {
                                    server.attempt("a match", [&] {
                                        ServerPlayer& player = server.player("player-5000");
                                        ++player.change<User>().h2hUserData->getTourEntry(1).trophies;
                                        board.update(player);
                                    });
                                    board.refresh();
                                }) * 1000,
           "ms");

    const LeagueGroup group = LeagueGroup::of(server, "bench", 7, 200);
    report("leagues.table_of_a_week", secondsPerCall([&] { tableOf(server, "bench", group, group.end); }) * 1000, "ms");
});

}
