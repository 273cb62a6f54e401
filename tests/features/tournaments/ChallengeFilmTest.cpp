/*
 * Starts a game against a test server and opens the film of a challenge, once with a good hole and
 * once with a damaged one. Both passes take the same way from the menu by a link to the film's
 * button, then wait until either a picture or a popup appears. The server is shared, so the good
 * pass has to come first: the damaged file stays damaged.
 */
#include "app/GameStart.h"
#include "engine/picture/GraphicsDevice.h"
#include "features/tournaments/challenge/StrokeFilm.h"
#include "presentation/audio/SoundManager.h"
#include "ui/views/FlowManager.h"

using namespace Game;

// The holes of the challenge lie on the server, and one of them may be damaged there.
TEST(ChallengeFilm, ShowsADownloadedHoleOrSaysThatItCannot) {
    StartServer server;
    server.addHole("whisper", 1), server.addHole("whisper", 4);
    for (const bool isDamaged : {false, true}) {
        SCOPED_TRACE(isDamaged);
        if (isDamaged) server.made.write("meshes/courses/whisper/hole-04.glb", "no mesh");
        server.restart();
        // Each pass has its own data folder, so nothing that the first one stored there can stand
        // in for the damaged hole.
        GameStart start(server, server.disk.part<DataFolder>().at(isDamaged ? "bob" : "ada"));
        start.world.part<Graphics>().use(
            std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 90, .height = 160}));
        start.begin();
        ASSERT_TRUE(start.reachesTheMenu());
        FlowManager::instance()->loadHyperlink("tournaments/challenge/whisper_sprint").ifPossible();
        // The press is tried again until it succeeds, because the button may not be there yet.
        ASSERT_TRUE(start.runUntil([&] { return start.press(LayerType::Screen, "filmButton"); }));
        const auto hasPicture = [&] {
            const auto* film = start.world.find<HoleScenery>();
            return film && film->picture();
        };
        const auto isTold = [&] { return start.shown(LayerType::Popups) != nullptr; };
        // Waiting for either outcome lets a wrong one fail in the checks below instead of running
        // into the time limit.
        EXPECT_TRUE(start.runUntil([&] { return hasPicture() || isTold(); }));
        EXPECT_EQ(hasPicture(), !isDamaged);
        EXPECT_EQ(isTold(), isDamaged);
        // The music is silent while the film shows its picture and can be heard when the hole
        // could not be shown.
        EXPECT_EQ(SoundManager::instance()->getMusicSource()->volume() > 0, isDamaged);
    }
}
