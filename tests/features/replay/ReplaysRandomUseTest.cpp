/*
 * Lets random users and random commands loose on replays and watched rounds while the link is cut
 * now and then. The first two tests touch whatever is on the screen, then restore the link, go
 * home and expect no errors. The third calls the replay service directly and keeps its own account
 * of what should be there, which it compares with the server's list after each run. Trouble is
 * caused through the link's weather, which is put back to its defaults before the final look.
 */
#include "../../RandomUser.h"
#include "../../Switches.h"
#include "GolfToWatch.h"
#include "Keeper.h"

using namespace Game;

// Somebody touches whatever there is in the list, in a shot that is shown again and in a round that they watch, with a
// poor link.
TEST(RandomUse, OfReplays) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        Keeper ada;
        Phone& phone = ada.phone;
        // Two shots, so that there is something in the list to be touched.
        for (int i = 0; i < 2; ++i) ada.keepNextShot();
        ada.goHome();
        for (int step = 0; step < 60; ++step) {
            // Leads back to the list whenever the touches have ended where its button can be
            // reached; otherwise much of the run could pass elsewhere.
            if (phone.canTap("replaysButton")) phone.tap("replaysButton");
            if (random.between(0, 6) == 0) phone.link->weather().messagesUntilCut = random.between(1, 6);
            somebody.touchSomething(phone);
        }
        // A cut that is still due would disturb the way home, so the link is mended first.
        phone.link->weather() = {};
        somebody.goHome(phone);
        somebody.expectNoErrors();
    });
}

TEST(RandomUse, OfRoundsThatAreWatched) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        GolfToWatch golf;
        Phone phone(golf.server);
        for (int step = 0; step < 60; ++step) {
            // The three taps lead from the menu to the round, in this order. They are tried at
            // each step, because a random touch may have left the round.
            for (const char* way : {"playButton", "TournamentWidget", "spectateButton"})
                if (phone.canTap(way)) phone.tap(way);
            if (random.between(0, 10) == 0) phone.link->weather().messagesUntilCut = random.between(1, 40);
            if (random.between(0, 3) > 0)
                somebody.touchSomething(phone);
            else
                phone.rest(random.between(1, 20));
        }
        phone.link->weather() = {};
        phone.rest(5);
        // Closes up to four windows that may lie over the round, and stops once the button to
        // leave can be tapped.
        for (int i = 0; i < 4 && !phone.canTap("leaveButton"); ++i) phone.press(Key::Back), phone.rest(1);  // windows
        if (phone.canTap("leaveButton")) phone.tap("leaveButton"), phone.tapText("common", "yes");
        somebody.goHome(phone);
        somebody.expectNoErrors();
    });
}

// What is kept, named, marked and deleted over a poor link is so on the server, once.
TEST(SessionRuns, OfReplays) {
    int first = 0, count = 2;
    // The defaults give seeds 0 and 1; the switch can choose others. A failure names its seed in
    // the trace, and that seed alone can then be run again.
    switches::sessionRuns.read(first, count);
    Keeper ada;
    ada.keepNextShot();
    ada.goHome();
    Phone& phone = ada.phone;
    // One recorded shot serves for all saves below; just its name is changed.
    const auto shot = keptShot(phone, keptShots(phone).at(0)->replayId);
    auto& replays = getService<ReplayServiceApi>();
    struct Known {
        std::string name;
        bool isFavorite = false;
    };
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        Random random{std::uint64_t(seed)};
        std::map<std::string, Known> known;
        // Earlier runs leave replays behind, so the account starts from what the server has now.
        for (auto& kept : keptShots(phone)) known[kept->replayId] = {kept->replayShotName, kept->isFavorite};
        auto& weather = phone.link->weather();
        for (int step = 0; step < 40; ++step) {
            const std::string name = "Shot " + std::to_string(seed) + " " + std::to_string(step);
            // The upper bound of between is left out: with three known replays it gives 0 to 2,
            // which keeps the iterator inside the map. With none, any is the end and the switch
            // below can only save.
            const auto any =
                known.empty() ? known.end() : std::next(known.begin(), random.between(0, int(known.size())));
            std::optional<Promise<>> asked;
            switch (any == known.end() ? 0 : random.between(0, 4)) {
                case 0: {
                    // At 30 the list is full, so this step asks for nothing and just changes the
                    // weather.
                    if (known.size() >= 30) break;
                    shot->defaultShotName = name;
                    const auto saved = replays.saveShotReplay(shot);
                    ASSERT_TRUE(phone.runUntil([&] { return !saved.isPending(); }, 60));
                    ASSERT_TRUE(saved.isResolved()) << saved.failure().message();
                    // The id has to be new. A save that was carried out twice would show up in the
                    // count at the end.
                    EXPECT_TRUE(known.try_emplace(saved.value(), Known{name}).second);
                    break;
                }
                case 1: asked = replays.renameShotReplay(any->first, any->second.name = name); break;
                case 2: asked = replays.setFavoriteShotReplay(any->first, any->second.isFavorite ^= true); break;
                // The order counts: the id is read from the entry for the call, and only then is
                // the entry erased.
                case 3: asked = replays.deleteSavedShotReplay(any->first), known.erase(any); break;
            }
            // Set after the command has been asked for and before it is waited for, so the delay
            // and the cut can strike while it is under way. A save has been waited for already; it
            // meets the weather of the step before.
            weather.delay = seconds(random.between(0.0f, 0.3f));
            if (random.between(0, 3) == 0) weather.messagesUntilCut = random.between(1, 8);
            if (asked) ASSERT_TRUE(phone.runUntil([&] { return asked->isResolved(); }, 60));
        }
        weather = {};
        const auto now = keptShots(phone);
        // Together with the size, the names prove that both sides hold the same ids: an unknown id
        // would make known add an entry with an empty name, which does not match.
        EXPECT_EQ(now.size(), known.size());
        for (auto& kept : now) {
            EXPECT_EQ(kept->replayShotName, known[kept->replayId].name);
            EXPECT_EQ(kept->isFavorite, known[kept->replayId].isFavorite);
        }
    }
}
