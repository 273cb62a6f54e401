#pragma once
#include "../tournaments/RoundClient.h"
#include "features/battles/BattleServiceApi.h"
#include "features/battles/server/BattleReferee.h"

// A client without screens that plays battles by what it sends, as the game mode does it by touches.
struct BattleClient : RoundClient {
    explicit BattleClient(const std::string& name, Options options = {}) : RoundClient(name, std::move(options)) {
        runUntil([&] { return !schedule().empty(); });
    }

    Game::BattleServiceApi& battles() {
        engine::World::Scope asThisPlayer(world);
        return Game::getService<Game::BattleServiceApi>();
    }
    // As a new subscriber hears it.
    std::vector<Game::BattleInfoPointer> schedule() {
        std::vector<Game::BattleInfoPointer> all;
        speaks([&] {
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
        return settled(speaks(
            [&] { return battles().joinEvent(id, division, currency, false).then([](const Game::BattleEntry&) {}); }));
    }
    // From the lobby into the battle.
    std::string enterMatch(const std::string& id) {
        runUntil([&] { return entry(id) && entry(id)->activeMatch; }, 70);
        return settled(
            speaks([&] { return battles().playJoinedEvent(id).then([](const Game::PlayBattleResult&) {}); }));
    }
    Game::BattleMatchSessionPointer battle() { return battles().getCurrentMatchSession(); }
    Game::BattleMatch& atServer() { return server.shared().change<Game::BattleMatch>(battle()->matchInfo->id); }

    std::shared_ptr<Game::BattleUserShotTakenAction> battleShot(int stage, int number, const Stroke& stroke) {
        using namespace Game;
        const auto match = battle();
        const auto& planned = match->getStageConfig(stage);
        const auto& place = planned.shotDefns.at(std::size_t(number) % planned.shotDefns.size());
        return speaks([&] {
            auto shot = std::make_shared<BattleUserShotTakenAction>(match->localUserId, match->matchInfo->id, stage,
                                                                    number, "basic");
            flyFrom(place.ballPos, *shot,
                    {"build/content", planned.holeInfo.configItem->asset, planned.holeInfo.hole, 0, place.pinIndex},
                    stroke);
            shot->aimSwingTime = 5;
            return shot;
        });
    }
    // What the mode does each frame: one shot after the other, as long as the window is open.
    void playOnBattle() {
        const auto match = battle();
        const auto stage = match ? match->getLastBattleStageEvent<Game::BattleStageStartedEvent>() : nullptr;
        if (!stage || match->isEliminated) return;
        const auto input = match->getBattleStageEvent<Game::BattleStageInputStartedEvent>(stage->stageIndex);
        if (std::exchange(playedStage, stage->stageIndex) != stage->stageIndex)
            shots = stage->userLeaderboardRow ? stage->userLeaderboardRow->shotCount : 0, nextShotAt = {};
        const auto now = server.now();
        if (!input || now < input->inputStartTime || now > input->inputEndTime || now < nextShotAt) return;
        const Stroke stroke = battleStrokes(stage->stageIndex, shots);
        if (!stroke.isTaken) return;
        nextShotAt = now + engine::seconds(stroke.flight + stroke.after);
        send(battleShot(stage->stageIndex, shots++, stroke));
    }
    bool playBattleUntil(const std::function<bool()>& isSo, double atMost = 400) {
        return runUntil([&] { return playOnBattle(), isSo(); }, atMost);
    }

    std::function<Stroke(int stage, int shot)> battleStrokes = [](int, int) {
        return Stroke{.feet = 5, .after = 8, .flight = 6};
    };
    int playedStage = -1, shots = 0;
    engine::Instant nextShotAt{};
};
