/*
 * Times a server's start and then questions about its residents: their strokes, a ranking by
 * trophies and a choice by division. All but the start share one server, and the first look at its
 * residents has to precede the other questions to be a first one.
 */
#include <chrono>

#include "Bench.h"
#include "engine/files/Folder.h"
#include "engine/world/World.h"
#include "features/social/server/Residents.h"

using namespace Game;

namespace {

Bench residentsBench("server", [] {
    World disk;
    GameServer::Settings settings{.folder = disk.part<DataFolder>().inside("server")};
    report("server.start", secondsPerCall([&] { GameServer server(settings); }) * 1000, "ms");

    GameServer server;
    // A fixed instant, so that what depends on the time does not change from run to run.
    const Instant now = *readInstant("2027-01-06T19:30:00Z");
    // Timed once and by hand, as repeated calls would time later looks.
    const auto began = std::chrono::steady_clock::now();
    allResidents(server);
    report("server.first_look_at_residents",
           std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count(), "ms");

    const auto field = residents(server, "bench", now, 100);
    int total = 0;
    report("server.scores_of_100_residents_on_nine_holes",
           secondsPerCall([&] {
               for (const Resident* each : field)
                   for (int hole = 1; hole <= 9; ++hole)
                       total += each->strokes({hole, 4}, "tournament-17-stage-1").strokes;
           }) * 1000,
           "ms");
    std::vector<std::pair<int, const Resident*>> board;
    report("server.board_of_3000_by_trophies", secondsPerCall([&] {
                                                   board.clear();
                                                   for (const Resident& each : allResidents(server))
                                                       board.emplace_back(-each.trophies(now), &each);
                                                   // Negated trophies put the most first: -300 sorts
                                                   // before -120.
                                                   std::ranges::sort(board);
                                               }) * 1000,
           "ms");
    report("server.choice_of_100_in_a_division",
           secondsPerCall([&] {
               residents(server, "bench", now, 100,
                         [](const Resident&, const Resident::Standing& then) { return then.division == 5; });
           }) * 1000,
           "ms");
    // Reading the sum here keeps the strokes from being optimised away.
    if (total == 0) report("server.no_strokes", 0, "");
});

}
