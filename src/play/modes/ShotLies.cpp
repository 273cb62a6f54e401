/*
 * Names the lie of a ball and links the shots of a hole, so that one is reported as beginning
 * where the last ended. `endShot` takes the word from `getSimpleLieText` and keeps it, shortened
 * by `asStart`, in `lieStart` until its next call; a holed ball sets that back to "tee".
 */
#include "play/modes/ShotLies.h"

#include "physics/ground/TerrainUtils.h"

namespace Game {

std::string ShotLies::getSimpleLieText(const Ball& ball) {
    const ShotResultsDataModel* results = ball.shotResultsData.get();
    if (results && results->isBallInCup) return "sunk";
    if (results && results->isOutOfBound) return "out-of-bounds";
    if (results && results->isInHazard()) return "hazard";
    const TerrainType terrain = ball.currentTerrainUnderBall();
    if (TerrainUtils::isRough(terrain)) return "rough";
    if (TerrainUtils::isSand(terrain)) return "sand";
    if (TerrainUtils::isGreen(terrain)) return "green";
    if (terrain == TerrainType::Fairway) return "fairway";
    if (terrain == TerrainType::Fringe) return "fringe";
    if (!results && ball.shotSetupData && ball.shotSetupData->IsTeeShot) return "on-tee";
    return "unknown";
}

// Reports have always left out these letters, even inside words: "fringe" is reported as "frge".
std::string ShotLies::asStart(std::string lie) {
    for (std::string_view left : {"on", "in", "reg", "-"})
        for (auto at = lie.find(left); at != lie.npos; at = lie.find(left)) lie.erase(at, left.size());
    return lie;
}

// Call this once for an ended shot, when the ball has its results: a second call would report the
// end of the shot as its start.
Json::Object ShotLies::endShot(const Ball& ball) {
    const bool isHoled = ball.shotResultsData->isBallInCup;
    const std::string lie = isHoled ? "in-cup" : getSimpleLieText(ball);
    Json::Object lies{{"LIE_START", std::exchange(lieStart, isHoled ? "tee" : asStart(lie))}, {"LIE_END", lie}};
    if (isHoled) lies["HOLE_SCORE"] = lie;
    return lies;
}

}
