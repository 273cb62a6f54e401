#pragma once
#include "core/services/ServiceLocator.h"
#include "features/matches/server/MatchPlayer.h"
#include "features/matches/server/ShotLanding.h"
#include "models/GameDataServiceApi.h"
#include "physics/shots/ShotDefault.h"
#include "server/GameServer.h"

struct Stroke {  // how a shot ends, for clients of tests that hit no balls
    bool isHoled = false;
    float feet = 100;
    bool isTaken = true;  // or else the player's clock runs out
    float after = 2;      // seconds of the player's clock
    float flight = 3;     // seconds, or as long as the ball needs for its way
    bool isOutOfPlay = false;
    Game::GreenInRegulationType gir{};
    bool isPutt = false, isDrive = false;
};

// Plays a shot from there to so many feet in front of the cup, or beside it where that would be in the water. Returns
// where the ball rests.
inline engine::Vec3 flyFrom(const engine::Vec3& from, Game::UserShotTakenAction& action, const Game::HoleInPlay& hole,
                            Stroke stroke) {
    using namespace Game;
    constexpr float speed = 190;  // feet a second: about the fastest that the server believes
    const Vec3 way = hole.tee - hole.cup;
    Vec3 rest = hole.cup;
    for (float angle = 0; angle < 360; angle += 15) {
        rest = hole.cup + stroke.feet * (engine::rotation(angle, engine::up) * normalized(Vec3(way.x, 0, way.z)));
        if (!hole.isOutOfPlay(rest)) break;
    }
    stroke.flight = std::max(stroke.flight, glm::distance(from, stroke.isHoled ? hole.cup : rest) / speed);
    action.ballInHole = stroke.isHoled;
    action.distToHole = stroke.isHoled ? 0 : stroke.feet;
    action.ballShotTime = stroke.flight;
    action.shotSetupData = std::make_shared<ShotSetupDataModel>();
    action.shotSetupData->shot = std::make_shared<ShotDefault>(engine::forward);
    if (stroke.isPutt) {
        action.shotSetupData->shotParameters.swingType = SwingType::Putt;
        action.statShotType = StatShotType::LongestPuttEligible;
    }
    if (stroke.isDrive) {
        action.shotSetupData->IsTeeShot = true;
        action.statShotType = StatShotType::LongestDriveEligible;
    }
    action.shotReplayData = std::make_shared<ShotReplayDataModel>();
    auto& results = action.shotReplayData->results;
    results.isBallInCup = action.shotReplayData->sunk = stroke.isHoled;
    results.isOutOfBound = stroke.isOutOfPlay;
    results.startPosition = from;
    results.stopPosition = stroke.isHoled ? hole.cup : rest;
    auto first = std::make_shared<SnapshotData>(), last = std::make_shared<SnapshotData>();
    first->position = from;
    last->type = SnapshotType::End, last->time = stroke.flight;
    last->position = stroke.isHoled ? hole.cup - Vec3(0, 0.5f, 0) : rest;
    action.shotReplayData->snapshotAdd(first);
    if (stroke.isOutOfPlay) {
        auto splash = std::make_shared<SnapshotData>(*last);
        splash->type = SnapshotType::Collision, splash->material = "Water";
        action.shotReplayData->snapshotAdd(splash);
    }
    action.shotReplayData->snapshotAdd(last);
    return rest;
}

inline void fly(Game::StrokePlayUserShotTakenAction& action, const Game::HoleInPlay& hole, const Stroke& stroke,
                const Game::MatchPlayer* player) {
    const bool hasLeftTee = player && player->lastShot && !player->lastShot->ballSetupData.teeShot;
    const engine::Vec3 from = hasLeftTee ? player->lastShot->ballSetupData.pos : hole.tee;
    const engine::Vec3 rest = flyFrom(from, action, hole, stroke);
    action.gir = stroke.gir;
    action.ballSetupData = {stroke.isOutOfPlay ? from : rest, stroke.isOutOfPlay && !hasLeftTee};
}

// From where the server has this player's ball. `player`: none for a resident.
inline std::shared_ptr<Game::StrokePlayUserShotTakenAction> sentShot(const std::string& who,
                                                                     const Game::MatchInfo& match, int hole,
                                                                     int attempt, int number, const Stroke& stroke,
                                                                     const Game::MatchPlayer* player) {
    using namespace Game;
    const MatchHoleInfo& played = match.matchCourseInfo.holes.at(std::size_t(hole));
    const auto& courses = getService<GameDataServiceApi>().getCachedGlobalGameData()->courseConfig;
    auto action = std::make_shared<StrokePlayUserShotTakenAction>(who, match.id, hole, attempt, number);
    fly(*action, {"build/content", (*courses.get(played.course))->asset, played.hole, played.tee, played.pin}, stroke,
        player);
    return action;
}
