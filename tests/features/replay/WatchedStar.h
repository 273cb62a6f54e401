/*
 * Sets up a battle in which Ada is the featured player and Bob can watch her. The order is enter()
 * or begin(), then watch(), then look() if flights are to be compared. Ada's world stays in scope
 * for the rest of the test, so what concerns Bob opens a scope on his world first. Each Eyes
 * collects the shots of Ada's ball as one phone shows them.
 */
#pragma once
#include "../battles/BattleByTouches.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/replay/WatchModes.h"
#include "features/replay/play/ReplayBattleGameModeController.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"

namespace Game {

// Ada is featured in a battle, and Bob watches her.
struct WatchedStar {
    struct Flight {
        int stage = 0, stroke = 0;
        Vec3 aim, to;
    };
    struct Eyes : Object {  // of one of them
        std::vector<Flight> flights;
        template <class Mode>
        void look(World& world, std::function<Mode*()> mode, int (Mode::*stage)() const) {
            World::Scope scope(world);
            Ball::events().onBallStopped.subscribe(this, [this, mode, stage](Ball& ball) {
                const Mode* played = mode();
                // Other golfers' balls stop in the same world and must not be counted, nor a ball
                // that stops without a shot set up for it.
                if (!played || !played->getGolfer() || played->getGolfer()->ball != &ball || !ball.shotSetupData)
                    return;
                flights.push_back(
                    {(played->*stage)(), played->getShotNumber(), ball.shotSetupData->aimPosition, ball.position()});
            });
        }
    };

    explicit WatchedStar(Phone& ada) : ada(ada) {}

    Phone& ada;
    // Taken from ada, so it has to stand below her: members are built in the order in which they
    // are declared.
    GameServer& server = ada.server;
    BattleByTouches battle{ada};
    // Empty until enter() has brought Ada to the menu. Calling bob() or watching() before that is
    // not allowed.
    std::optional<Phone> bobs;
    std::optional<World::Scope> inHand;
    Eyes hers, seen;

    Phone& bob() { return *bobs; }
    ReplayBattleGameModeController* watching() {
        World::Scope inTheirs(bob().world);
        return dynamic_cast<ReplayBattleGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    void watch() {
        World::Scope inTheirs(bob().world);
        FlowManager::instance()->loadGameMode(replayBattleGameMode, WatchedBattle{battle.id, ada.user()->id},
                                              battleStageLoadingScreen);
    }
    // Into the lobby of the battle at half past. The player who has entered first is featured, as soon as somebody else
    // is there.
    void enter() {
        ada.reachMenu();
        ada.killAndStart(29min);
        battle.listen();
        ada.reachMenu();
        ada.asServer([](ServerCall& call) {
            RewardedItem ticket;
            ticket.sponsorshipTicketsBattle = 1;
            giveReward(call, ticket);
        });
        bobs.emplace(Phone::Options{.with = &ada});
        inHand.emplace(ada.world);
        ada.play("BattleWidget");
        ada.tap("Star Battle", 3);
        ada.tap("fee", 3);
        ASSERT_TRUE(ada.shows(battleStagingScreen)) << ada.whatIsThere();
        // The server's entry gives the id that Bob needs to find the battle. Ada is expected to
        // have one; with several, the last would stay.
        for (auto& [id, entry] : ada.onServer().get<User>().battleUserData->activeEntries) battle.id = id;
    }
    void look() {
        hers.look<BattleGameModeController>(
            ada.world, [this] { return battle.mode(); }, &BattleGameModeController::getCurrentHoleIndex);
        seen.look<ReplayBattleGameModeController>(
            bob().world, [this] { return watching(); }, &ReplayBattleGameModeController::getCurrentStage);
    }
    void begin() {
        enter();
        ASSERT_TRUE(ada.runUntil([&] { return battle.mode(); }, 80)) << ada.whatIsThere();
    }
    // Gives the player itself and not a copy, so a test can change the score. The battle must be
    // running and Ada must be in it.
    BattlePlayer& onServer() {
        return *server.shared().change<BattleMatch>(battle.session()->matchInfo->id).find(ada.user()->id);
    }
    void cut(Phone& phone) {
        // The link goes down before the sockets are cut, or the phone could connect again at once.
        // It stays so for 20.
        phone.link->weather().isDown = true;
        phone.link->cutSockets();
        ada.rest(20);
        phone.link->weather().isDown = false;
    }
};

}
