/*
 * Plays battles for one player without a screen: it finds an open battle, joins it, goes from the
 * lobby into the match and shoots until a condition holds. A join has to succeed before
 * enterMatch, which waits for the match in the player's entry. Once that is done, the session
 * leads both to the next shot that is due and to the server's own record of the match.
 */
#pragma once
#include "../tournaments/RoundClient.h"
#include "BattleShots.h"
#include "features/battles/server/BattleReferee.h"

// A client without screens that plays battles. It sends what the game mode sends after touches.
struct BattleClient : RoundClient {
    explicit BattleClient(const std::string& name, Options options = {}) : RoundClient(name, std::move(options)) {
        // Waits for the first schedule, so that a test can ask for an open battle right away.
        runUntil([&] { return !schedule().empty(); });
    }

    Game::BattleServiceApi& battles() {
        engine::World::Scope asThisPlayer(world);
        return Game::getService<Game::BattleServiceApi>();
    }
    // The battles as a new subscriber hears of them.
    std::vector<Game::BattleInfoPointer> schedule() {
        std::vector<Game::BattleInfoPointer> all;
        speaks([&] {
            // The listener belongs to this call alone. What has not reached it by the end of the
            // update below is not in the list, which then stays empty.
            engine::Object once;
            Game::EventHub::instance()->subscribe<Game::BattleScheduleUpdatedEvent>(
                &once, [&](const Game::BattleScheduleUpdatedEvent& event) {
                    if (event.scheduledBattles) all = *event.scheduledBattles;
                });
            Game::EventHub::instance()->update();
        });
        return all;
    }
    Game::BattleInfoPointer open() {
        for (auto& battle : schedule())
            if (battle->config->isOpenJoinable()) return battle;
        return nullptr;
    }
    std::optional<Game::BattleEntry> entry(const std::string& id) {
        return speaks([&] { return battles().getUserBattleEntry(id); });
    }
    std::string join(const std::string& id, Game::DivisionType division = {},
                     Game::CurrencyType currency = Game::CurrencyType::Virtual) {
        return settled(speaks([&] {
            return battles().joinEvent(id, division, currency, usesCoursePin).then([](const Game::BattleEntry&) {});
        }));
    }
    // Goes from the lobby into the battle.
    std::string enterMatch(const std::string& id) {
        // Both join and this answer with an empty text on success, which is what tests compare
        // with.
        runUntil([&] { return entry(id) && entry(id)->activeMatch; }, 70);
        return settled(
            speaks([&] { return battles().playJoinedEvent(id).then([](const Game::PlayBattleResult&) {}); }));
    }
    Game::BattleMatchSessionPointer battle() { return battles().getCurrentMatchSession(); }
    Game::BattleMatch& atServer() { return server.shared().change<Game::BattleMatch>(battle()->matchInfo->id); }

    // What the mode does each frame.
    void playOnBattle() {
        if (auto shot = speaks([&] { return battleShots.due(battle(), server.now()); })) send(std::move(shot));
    }
    bool playBattleUntil(const std::function<bool()>& isSo, double atMost = 400) {
        // The comma shoots first and then asks, in each round of the wait.
        return runUntil([&] { return playOnBattle(), isSo(); }, atMost);
    }

    Game::BattleShots battleShots;
};
