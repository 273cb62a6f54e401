/*
 * Decides frame by frame whether a player without screens has a shot to send, and builds it. due()
 * reads the running stage and its input window from the session, asks strokes for the next stroke,
 * and hands it to shot(), which lets it fly from the place that placeOf() picks. playedStage,
 * shots and nextShotAt carry over from frame to frame, so each player needs their own BattleShots.
 */
#pragma once
#include "../h2h/SentShot.h"
#include "features/battles/BattleServiceApi.h"

namespace Game {

// What a player without screens sends in a battle: one shot after the other, as long as the window is open.
struct BattleShots {
    std::function<Stroke(int stage, int shot)> strokes = [](int, int) {
        return Stroke{.feet = 5, .after = 8, .flight = 6};
    };
    int playedStage = -1, shots = 0;
    Instant nextShotAt{};

    // The shot that is due now, or none. To be asked each frame, in the world of its player.
    std::shared_ptr<BattleUserShotTakenAction> due(const BattleMatchSessionPointer& match, Instant now) {
        const auto stage = match ? match->getLastBattleStageEvent<BattleStageStartedEvent>() : nullptr;
        if (!stage || match->isEliminated) return nullptr;
        const auto input = match->getBattleStageEvent<BattleStageInputStartedEvent>(stage->stageIndex);
        // In a new stage the count starts from the leaderboard row: who comes back with two
        // strokes goes on with number 2, as numbers begin at 0. Setting playedStage to -1 from
        // outside brings this about again.
        if (std::exchange(playedStage, stage->stageIndex) != stage->stageIndex)
            shots = stage->userLeaderboardRow ? stage->userLeaderboardRow->shotCount : 0, nextShotAt = {};
        if (!input || now < input->inputStartTime || now > input->inputEndTime || now < nextShotAt) return nullptr;
        const Stroke stroke = strokes(stage->stageIndex, shots);
        // A stroke that is not taken changes neither the count nor the time, so strokes is asked
        // again in the next frame.
        if (!stroke.isTaken) return nullptr;
        nextShotAt = now + seconds(stroke.flight + stroke.after);
        return shot(*match, stage->stageIndex, shots++, stroke);
    }

    static const BattleConfig::ShotDefn& placeOf(const BattleMatchSession& match, int stage, int number) {
        const auto& places = match.getStageConfig(stage).shotDefns;
        // The places are used in turn: of five, shot 7 gets the one at index 2. The stage needs at
        // least one place.
        return places.at(std::size_t(number) % places.size());
    }
    static std::shared_ptr<BattleUserShotTakenAction> shot(const BattleMatchSession& match, int stage, int number,
                                                           const Stroke& stroke) {
        const auto& hole = match.getStageConfig(stage).holeInfo;
        const auto& place = placeOf(match, stage, number);
        auto shot =
            std::make_shared<BattleUserShotTakenAction>(match.localUserId, match.matchInfo->id, stage, number, "basic");
        flyFrom(place.ballPos, *shot, {"build/content", hole.configItem->asset, hole.hole, 0, place.pinIndex}, stroke);
        shot->aimSwingTime = 5;
        return shot;
    }
};

}
