#include "PlayerAtHome.h"
#include "analytics/AnalyticsService.h"

using namespace Game;

namespace {

// What it costs to tell something, and what the services take of each frame. With "none" nobody answers them.
void tellThings(PlayerAtHome& player, const std::string& name) {
    constexpr int seconds = 30, perSecond = 2;
    player.frames(60 * 13);
    const auto post = [] {
        AnalyticsUtils::post("shot", {{"MODE", "h2h"}, {"COURSE", "heron"}, {"HOLE", 4}, {"POWER", 0.8f}, {"TEE", 2}});
    };
    double busy = 0, calm = 0;
    for (int second = 0; second < seconds; ++second) {
        for (int frame = 0; frame < 60; ++frame) calm += player.frame();
        for (int frame = 0; frame < 60; ++frame) {
            const double begin = secondsWorked();
            if (frame % (60 / perSecond) == 0) post();
            busy += secondsWorked() - begin + player.frame();
        }
    }
    report("analytics.post_" + name, secondsPerCall(post) * 1e6, "us");
    report("analytics.frame_" + name, (busy - calm) / (seconds * 60) * 1000, "ms");
}

Bench analyticsBench("analytics", [] {
    PlayerAtHome player(PlayerAtHome::Picture::None);
    tellThings(player, "answered");
    player.world.part<BuildSettings>().fallbackGameServerUrl = "http://127.0.0.1:9";  // nobody
    tellThings(player, "unanswered");
});

}
