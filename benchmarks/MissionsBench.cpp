/*
 * Measures the missions screen, and what a counted shot costs the server. The screen is opened
 * five times from the main menu and its track of rewards scrolled; each figure keeps the best of
 * the five. After that, `countShots` works with servers of its own, without any screen.
 */
#include "PlayerAtHome.h"
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"
#include "features/progression/Deeds.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// What a shot costs the server with all that listen to it, when a task counts it each time.
void countShots() {
    // Tries one seed after another until a player has a task that this shot counts for. There is
    // no upper limit: the loop ends only by the return, or by an exception.
    for (std::uint64_t seed = 1;; ++seed) {
        GameServer server(GameServer::Settings{.seed = seed});
        server.step(*readInstant("2026-05-26T18:00:00Z"));
        ServerPlayer& player = server.addPlayer("player-1");
        letKnowTheGame(server, player.id);
        const auto tell = [&](const auto& deed) {
            // A failed deed becomes an exception, so that it cannot be timed as if it had been
            // counted.
            if (const Failure failure = server.attempt("a deed", [&] {
                    ServerCall call = server.callOf(player);
                    server.tell(call, deed);
                }))
                throw std::runtime_error(failure.message());
        };
        tell(SchoolStepDone{{QSchoolUnlock::Seasons}});
        int counted = 0;
        // Takes each task's progress into the sum and sets it back to zero in one step, and clears
        // its state as well. Without this, progress would pile up over the repeated calls, and
        // later shots would meet other conditions than the first.
        const auto beginAnew = [&] {
            for (auto& [id, group] : player.change<User>().achievements->activeAchievements)
                for (auto& task : group.items) counted += std::exchange(task.progressAmount, 0), task.state.reset();
        };
        const ShotPlayed shot{.on = {.mode = PlayedIn::LuckyShot}};
        tell(shot), beginAnew();
        // After one trial shot, a sum of zero means that no active task moved.
        if (!counted) continue;  // their tasks are others
        report("missions.shot_counted", secondsPerCall([&] { tell(shot), beginAnew(); }) * 1000, "ms");
        return;
    }
}

Bench missionsBench("missions", [] {
    PlayerAtHome player;
    UILayer& screens = *UIManager::instance()->getUILayer(LayerType::Screen);
    double opened = 1e9, longestOpening = 1e9, scrolling = 1e9;
    for (int again = 0; again < 5; ++again) {
        const double began = player.world.time.real;
        loadWindow(missionsScreen, {MissionsScreenController::seasonTab});
        // There may be no current view, or still that of another screen, so both are checked
        // before the alpha is read.
        const auto isSeen = [&] {  // it still comes in, and can be read
            const UIView* view = screens.getCurrentView();
            return view && view->path == missionsScreen && view->canvasGroup && view->canvasGroup->alpha() > 0.5f;
        };
        double longest = 0;
        while (!isSeen()) longest = std::max(longest, player.frame());
        // The worst frame of each opening, and of those the smallest: 40, 31 and 35 ms give 31.
        longestOpening = std::min(longestOpening, longest);
        opened = std::min(opened, player.world.time.real - began);
        player.frames(40);

        // Along all ranks.
        ScrollView* track = nullptr;
        for (auto* list : screens.getCurrentView()->node().findAllBelow<ScrollView>())
            if (list->node().name() == "seasonRewardsList") track = list;
        if (!track) throw std::runtime_error("There is no track");
        double spent = 0;
        constexpr int steps = 90;
        // Goes from 0 to 89 * 40 = 3,560 units, one step for each frame.
        for (int step = 0; step < steps; ++step) {
            (void)track->scrollTo({0, float(step) * 40}, Seconds(0));
            spent += player.frame();
        }
        scrolling = std::min(scrolling, spent / steps);
        // Leaving for the main menu lets the next round open the screen again.
        loadWindow(mainMenuScreen);
        player.frames(60);
    }
    report("missions.open", opened * 1000, "ms");
    report("missions.longest_frame_opening", longestOpening * 1000, "ms");
    report("missions.scroll_frame", scrolling * 1000, "ms");
    countShots();
});

}
