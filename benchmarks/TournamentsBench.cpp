/*
 * Measures tournaments from both ends: what the server needs to work out its tables as text, and
 * the longest frame a player sees while the hub, the info screen and the standings open. The
 * screens are measured without a picture and then with one, each time with a new player. That
 * player must enter a tournament and leave it again before the standings have a table to show.
 */
#include "PlayerAtHome.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/server/ChallengeBoard.h"
#include "features/tournaments/server/TournamentTables.h"
#include "features/tournaments/service/TournamentCommands.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// What the server works out for a player who looks, up to the text that is sent: they may wait 2 ms for it at most.
void measureServer() {
    GameServer server;
    // A fixed instant keeps the choice of running tournaments the same from one run to the next.
    server.step(*readInstant("2027-01-06T17:50:00Z"));
    TournamentPlans plans(server);
    TournamentTables tables(server, plans);
    std::optional<TournamentGroup> largest;
    std::size_t rows = 0;
    for (auto& tournament : plans.shown(server.now())) {
        const TournamentGroup group{tournament, DivisionType::Amateur};
        // Because rows starts at 0, an empty table is passed over too. If no running tournament
        // has rows, largest stays empty and value() below throws instead of timing nothing.
        if (!tournament->stageOn(server.now()) || tables.table(group, 0).size() <= rows) continue;
        largest = group, rows = tables.table(group, 0).size();
    }
    // Working out the table and writing it as JSON are timed together, as both happen for one
    // answer.
    const auto answer = [&] {
        GetTournamentLeaderboardCommand::Result result;
        result.leaderboard = std::make_shared<TournamentLeaderboard>(tables.table(largest.value(), 0));
        return writeJson(result);
    };
    report("tournaments.table_rows", double(rows), "");
    report("tournaments.table", secondsPerCall([&] { answer(); }) * fromSeconds, "ms");
    ChallengeBoard board(server);
    const Challenge& challenge = *board.find("heron_grand_round");
    report("tournaments.challenge_table", secondsPerCall([&] { writeJson(board.best(challenge, 100)); }) * fromSeconds,
           "ms");
}

// The longest frame until the view can be read and has come to rest.
double longestOpening(PlayerAtHome& player, const char* path, LayerType layer, const ViewData& data) {
    const auto isRead = player.world.part<Blueprints>().readAhead({path});  // as the menu does it
    double longest = 0;
    while (isRead.isPending()) longest = std::max(longest, player.frame());
    const auto opened = UIManager::instance()->loadViewIntoLayer(path, layer, data);
    // The 600 frames bound the wait, so a view that stays pending yields the longest frame so far
    // and does not hang the bench.
    for (int frames = 0; opened.isPending() && frames < 600; ++frames) longest = std::max(longest, player.frame());
    // The view may still be moving once its promise has settled, so 60 more frames count towards
    // the maximum.
    return std::max(longest, player.frames(60));
}

// With a picture, the time counts that the driver takes of the game's own thread.
void measureScreens(PlayerAtHome::Picture picture) {
    PlayerAtHome player(picture);
    const std::string suffix = picture == PlayerAtHome::Picture::None ? "_undrawn" : "";
    TournamentInfoPointer open;
    Object listener;
    // The subscription has to stand before the loop below, which turns frames until this handler
    // has found a playable tournament. If a schedule holds several, the last match is kept.
    EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
        &listener, [&](const TournamentScheduleUpdatedEvent& event) {
            for (auto& info : *event.scheduledTournaments)
                if (info->id.starts_with("heron-nine") && info->config->isPlayable()) open = info;
        });
    while (!open) player.frame();
    auto& service = getService<TournamentServiceApi>();
    const auto entered =
        service.playEvent(open->id, service.getMaxEligibleDivision(), 0, CurrencyType::Virtual, 0, false, false);
    while (entered.isPending()) player.frame();  // only those who take part see a table
    // Without a successful entry the standings would be measured for somebody who has no table, so
    // the bench stops here.
    if (!entered.isResolved()) throw std::runtime_error("cannot enter " + open->id);
    player.frames(30);
    service.exitEvent(open->id);

    UILayer& screens = *UIManager::instance()->getUILayer(LayerType::Screen);
    UILayer& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
    StandingsScorecardLoadData standings;
    standings.tournamentId = open->id;
    standings.tournamentConfig = open->config;
    // Both passes use the same world, so "again" shows what opening costs once the first pass has
    // been through the same views.
    for (const char* when : {"first", "again"}) {
        const auto tell = [&](const std::string& what, double longest) {
            // The first hub measured without a picture is reported as
            // "tournaments.longest_frame_hub_first_undrawn".
            report("tournaments.longest_frame_" + what + "_" + when + suffix, longest * fromSeconds, "ms");
        };
        tell("hub", longestOpening(player, tournamentHubScreen, LayerType::Screen, {}));
        tell("info", longestOpening(player, tournamentInfoScreen, LayerType::Screen,
                                    TournamentInfoLoadData{.tournamentInfo = open}));
        tell("standings", longestOpening(player, standingsScorecardModal, LayerType::Popups, standings));
        // The standings lie in the popup layer and the other two views in the screen layer, so
        // each layer is wound back separately, with frames in between for the views to leave
        // before the next pass.
        popups.unloadAndHideAllViews();
        player.frames(30);
        screens.goBack();
        player.frames(60);
    }
}

Bench tournamentsBench("tournaments", [] {
    measureServer();
    measureScreens(PlayerAtHome::Picture::None);
    measureScreens(PlayerAtHome::Picture::Drawn);
});

}
