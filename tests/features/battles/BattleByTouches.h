#pragma once
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/BattleServiceApi.h"
#include "features/battles/play/BattleGameModeController.h"
#include "features/battles/server/BattleReferee.h"
#include "play/Finger.h"
#include "play/modes/GameModeManager.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

namespace Game {

// Plays a battle on a phone, over the real server.
class BattleByTouches {
public:
    explicit BattleByTouches(Phone& phone) : phone(phone) { listen(); }
    void listen() {  // also after the process was killed
        finger.emplace(phone.world, [this] { phone.frame(); });
    }

    // Enters as the home of battles and the lobby do it. False if the server or the mode says no.
    bool enter() { return join() && play(); }
    bool join() {
        World::Scope inHand(phone.world);
        const auto info = open();
        if (!info) return false;
        id = info->id;
        auto& service = getService<BattleServiceApi>();
        const auto asked = service.joinEvent(id, DivisionType::Amateur, CurrencyType::Virtual, false);
        asked.ifPossible();
        return phone.runUntil([&] { return !asked.isPending(); }) && asked.isResolved();
    }
    bool play() {
        World::Scope inHand(phone.world);
        auto& service = getService<BattleServiceApi>();
        const auto hasBegun = [&] {
            const auto entry = service.getActiveUserBattleEntry(id);
            return entry && entry->activeMatch;
        };
        if (!phone.runUntil(hasBegun, 70)) return false;
        const auto asked = service.playJoinedEvent(id);
        asked.ifPossible();
        if (!phone.runUntil([&] { return !asked.isPending(); }) || !asked.isResolved()) return false;
        FlowManager::instance()->loadGameMode(battleGameMode);
        return phone.runUntil([&] { return mode(); });
    }
    // The player's game is killed, and the server goes on without them.
    void goAway(Duration length) {
        phone.link->cutSockets();
        const Instant now = phone.server.now();
        for (Duration passed = 1s; passed < length; passed += 1s) phone.server.step(now + passed);
        phone.killAndStart(length);
    }
    BattleInfoPointer open() {
        World::Scope inHand(phone.world);
        BattleInfoPointer found;
        Object listener;
        EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(
            &listener, [&](const BattleScheduleUpdatedEvent& event) {
                if (!event.scheduledBattles) return;
                for (auto& info : *event.scheduledBattles)
                    if (!found && info->config->isOpenJoinable()) found = info;
            });
        phone.runUntil([&] { return found != nullptr; }, 10);
        return found;
    }

    BattleGameModeController* mode() {
        World::Scope inHand(phone.world);
        return dynamic_cast<BattleGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    BattleMatchSessionPointer session() {
        World::Scope inHand(phone.world);
        return getService<BattleServiceApi>().getCurrentMatchSession();
    }
    bool isTurn() { return mode() && finger->canPlay(); }
    bool waitForTurn(double atMost = 60) {
        return phone.runUntil([&] { return isTurn() || !mode(); }, atMost) && isTurn();
    }
    bool isStageOver() { return !mode() || mode()->modeState() >= BattleGameModeController::ModeState::TIMES_UP; }
    void hit() {
        const int before = mode()->getStrokes();
        pullAndLetGo();
        phone.runUntil([&] { return !mode() || mode()->getStrokes() > before; }, 2);
    }
    void pullAndLetGo() {
        World::Scope inHand(phone.world);
        if (finger->canPutt()) return void(finger->putt());
        if (finger->canAim()) finger->shoot();
        for (int i = 0; i < 600 && !isStageOver() && !finger->canSwing(); ++i) finger->wait(1);
        if (finger->canSwing()) finger->swing();
    }
    // Gives each of the player's balls in this stage so many points. A single ball gets twice as many, as if there were
    // two.
    void score(int points) {
        BattleMatch& match = atServer();
        BattlePlayer& player = *match.find(phone.user()->id);
        if (player.balls.empty()) player.balls.push_back({.feet = 1, .restsAt = phone.server.now()});
        for (BattleBall& ball : player.balls) ball.points = player.balls.size() > 1 ? points : 2 * points;
    }
    BattleMatch& atServer() { return phone.server.shared().change<BattleMatch>(session()->matchInfo->id); }

    // Plays one ball after the other until the time is up.
    int playStage() {
        int shots = 0;
        while (phone.runUntil([&] { return isTurn() || isStageOver(); }, 90) && !isStageOver()) hit(), ++shots;
        return shots;
    }

    bool reaches(BattleGameModeController::ModeState state, double atMost = 130) {
        return phone.runUntil([&] { return !mode() || mode()->modeState() == state; }, atMost) && mode();
    }

    Phone& phone;
    std::string id;
    std::optional<Finger> finger;
};

// A player at a phone, and battles.
struct BattleTest : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone{server};
    BattleByTouches battle{phone};
};

}
