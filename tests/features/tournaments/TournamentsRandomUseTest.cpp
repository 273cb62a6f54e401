/*
 * Lets a random user wander through the tournament screens while screens fail, the link is cut and
 * hours are skipped. Then it turns the faults off, leads the phone home and checks that phone and
 * server agree on coins and entries. The choices come from one random source, and the user's story
 * is added to the message when the coins differ.
 */
#include "../../RandomUser.h"
#include "../../app/FailingScreens.h"
#include "PassTime.h"
#include "core/services/ServiceLocator.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/User.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

// Somebody touches whatever there is in hub, tournament, entry and standings. Screens fail, the link breaks, and the
// clock leaps over starts and ends while anything is open.
using namespace Game;

TEST(RandomUse, OfTournaments) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        Phone phone;
        // The range starts at 0, so some users can't pay a fee. The new start below lets the phone
        // learn the amount.
        phone.onServer().change<User>().globalProgress->virtualCoins = random.between(0, 12'000);
        phone.startAnew();
        FailingScreens failing{unsigned(random.between(0, 1 << 20))};
        failing.share = 0.1f;
        for (int step = 0; step < 60; ++step) {
            // There may be no interface at the moment, or a new one since the last step, so it is
            // asked for each time.
            if (auto* interface = UIManager::instance()) failing.follow(*interface);
            // Goes back towards the tournaments whenever one of these can be tapped; otherwise the
            // user would soon be lost elsewhere.
            for (const char* way : {"playButton", "TournamentWidget"})
                if (phone.canTap(way)) phone.tap(way);
            if (random.between(0, 6) == 0) phone.link->weather().messagesUntilCut = random.between(1, 6);
            if (random.between(0, 8) == 0) {
                // Between ten minutes and eight hours, in seconds.
                const auto leap = seconds(float(random.between(600, 8 * 3600)));
                passTimeUntil(phone.world, phone.world.clock().utc() + leap);
                somebody.story += "(later), ";
            }
            somebody.touchSomething(phone);
            // Leaves some rounds half played, so that saved ones are met again later.
            const bool isOnCourse = GameModeManager::getCurrentGameMode() && phone.canTap("pauseButton");
            if (isOnCourse && random.between(0, 2) == 0) {
                phone.tap("pauseButton");
                if (phone.canTap("saveExitButton")) phone.tap("saveExitButton", 3);
            }
        }
        // Faults have to end before the comparison, or the phone might not hear the server's last
        // word. The fresh weather also removes a cut that is still to come.
        failing.share = 0;
        phone.link->weather() = {};
        phone.rest(5);
        // A round would keep the phone from getting home; five tries keep this from going on
        // forever.
        for (int i = 0; i < 5 && GameModeManager::getCurrentGameMode(); ++i) {
            phone.press(Key::Back);
            if (phone.canTap("saveExitButton")) phone.tap("saveExitButton", 3);
        }
        somebody.goHome(phone);
        const User& known = phone.onServer().get<User>();
        EXPECT_GE(known.globalProgress->virtualCoins, 0);
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, known.globalProgress->virtualCoins) << somebody.story;
        // May be null on the server, and then there are no entries to compare.
        if (known.tournamentUserData)
            EXPECT_EQ(phone.user()->tournamentUserData->activeEntries.size(),
                      known.tournamentUserData->activeEntries.size());
    });
}
