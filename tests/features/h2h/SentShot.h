#pragma once
#include "features/matches/MatchActions.h"
#include "physics/shots/ShotDefault.h"

struct Stroke {  // how a shot ends, for clients of tests that hit no balls
    bool isHoled = false;
    float feet = 100;
    bool isTaken = true;  // or else his clock runs out
    float after = 2;      // seconds of his clock
    float flight = 3;     // seconds
    bool isOutOfPlay = false;
    Game::GreenInRegulationType gir{};
};

// The ball rests where only this shot of this hole does.
inline std::shared_ptr<Game::StrokePlayUserShotTakenAction> sentShot(const std::string& who, const std::string& match,
                                                                     int hole, int attempt, int number,
                                                                     const Stroke& stroke) {
    auto action = std::make_shared<Game::StrokePlayUserShotTakenAction>(who, match, hole, attempt, number);
    action->ballInHole = stroke.isHoled;
    action->distToHole = stroke.isHoled ? 0 : stroke.feet;
    action->gir = stroke.gir;
    action->ballShotTime = stroke.flight;
    action->ballSetupData.pos = {float(hole), float(number), stroke.feet};
    action->shotSetupData = std::make_shared<Game::ShotSetupDataModel>();
    action->shotSetupData->shot = std::make_shared<Game::ShotDefault>(engine::forward);
    action->shotReplayData = std::make_shared<Game::ShotReplayDataModel>();
    action->shotReplayData->results.isBallInCup = stroke.isHoled;
    action->shotReplayData->results.isOutOfBound = stroke.isOutOfPlay;
    auto last = std::make_shared<Game::SnapshotData>();
    last->type = Game::SnapshotType::End, last->time = stroke.flight;
    action->shotReplayData->snapshotAdd(last);
    return action;
}
