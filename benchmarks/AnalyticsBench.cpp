#include <malloc.h>

#include "PlayerAtHome.h"
#include "analytics/AnalyticsService.h"
#include "assets/AssetManager.h"
#include "features/ads/film/FilmService.h"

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

// How much more memory the game uses after another hour in which nobody answers. The first hour fills what has a limit.
void tellForHours(PlayerAtHome& player) {
    auto used = [&player] {
        for (int second = 0; second < 60 * 60; ++second) {
            AnalyticsUtils::post("shot", {{"MODE", "h2h"}, {"HOLE", second}});
            player.world.frame(1);
        }
        return double(mallinfo2().uordblks);
    };
    const double first = used();
    report("analytics.hour_unanswered", (used() - first) / 1024, "KB");
}

// The hole of the next film comes while the player is at home: the longest frame meanwhile, and the longest without it.
void bringFilms() {
    PlayerAtHome player(PlayerAtHome::Picture::None);
    auto& films = player.world.part<FilmService>();
    player.frames(60 * 10);
    report("film.home", player.frames(60 * 20) * 1000, "ms");
    double longest = 0;
    for (int time = 0; time < 20; ++time) {
        AssetManager::instance()->deleteAssetBundles();
        films.beginAnew();
        while (!films.isAvailable()) longest = std::max(longest, player.frame());
        longest = std::max(longest, player.frames(30));
    }
    report("film.brought", longest * 1000, "ms");
}
Bench filmBench("film", bringFilms);

Bench analyticsBench("analytics", [] {
    PlayerAtHome player(PlayerAtHome::Picture::None);
    tellThings(player, "answered");
    player.link->weather().isDown = true;
    tellThings(player, "unanswered");
    tellForHours(player);
});

}
