/*
 * Turns distances, slopes, lies and results into text for the player. A distance in feet gets its
 * unit from unitFor(), its decimals from getNumDigitsToShow(), its digits from getDecimalText()
 * and its spacing from getNumberWithUnit(); slopes share the last two steps. The lie functions
 * read the shot's results and the ground under the ball to choose a translation key, which
 * getLieText() translates. Nothing is stored between calls.
 */
#include "play/ui/GolfTextUtil.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "models/HoleResult.h"
#include "physics/ball/Ball.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"

namespace Game {

namespace {

constexpr float yardsInFoot = 0.33333334f, feetInInch = 0.08333333f;
constexpr int mostDecimals = 5;
constexpr float wholeFrom = 9.95f;  // a number that would round up to 10 has no decimals either

struct DistanceUnit {
    float inFoot;
    const char *key, *abbreviatedKey;
    float of(float feet) const { return feet * inFoot; }
};
constexpr DistanceUnit inches{1 / feetInInch, "distance.inches", "distance.in"};
constexpr DistanceUnit feetUnit{1, "distance.ft", "distance.ft"};
constexpr DistanceUnit yards{yardsInFoot, "distance.yards", "distance.yds"};

const DistanceUnit& unitFor(float feet, const GolfTextUtil::DistanceDisplayMode& mode) {
    if (feet < 1 && mode.displayInches) return inches;
    // Yards begin at 3 feet, unless the mode shows no feet: then 2 feet become 0.7 yards.
    return mode.displayYards && (feet >= 3 || !mode.displayFeet) ? yards : feetUnit;
}

std::string lieKey(const Ball& ball, HoleResult holeResult, int shotNumber) {
    const ShotResultsDataModel& results = *ball.shotResultsData;
    const TerrainType terrain = ball.currentTerrainUnderBall();
    // The first match wins. Water and out of bounds come before the ground, which would otherwise
    // name the lie.
    if (results.isInHazard()) return "message.in-water";
    if (results.isOutOfBound) return "message.out-of-bounds";
    if (TerrainUtils::isRough(terrain)) return "message.in-rough";
    if (TerrainUtils::isSand(terrain)) return "message.in-sand";
    // A green reached with the first shot is just called on the green. isGreenInRegulation()
    // doesn't know the shot number, so it is checked here.
    if (TerrainUtils::isGreen(terrain))
        return shotNumber != 1 && GolfTextUtil::isGreenInRegulation(ball, holeResult, terrain) ? "message.green-in-reg"
                                                                                               : "message.on-green";
    if (terrain == TerrainType::Fairway)
        return GolfTextUtil::isFairwayInRegulation(ball, terrain, shotNumber) ? "message.fairway-in-reg"
                                                                              : "message.on-fairway";
    if (terrain == TerrainType::Fringe) return "message.on-fringe";
    // Other ground has no message, and getLieText() turns the empty key into empty text.
    return terrain == TerrainType::Tee ? "message.on-tee" : "";
}

}

std::string GolfTextUtil::getFormattedDistance(float feet, const DistanceDisplayMode& mode,
                                               std::optional<float> opponentFeet) {
    const DistanceUnit& unit = unitFor(feet, mode);
    const float value = unit.of(feet);
    // The opponent's distance is converted to the unit chosen for this one, as the two can only be
    // compared as text in the same unit.
    const int decimals = getNumDigitsToShow(value, opponentFeet ? std::optional(unit.of(*opponentFeet)) : std::nullopt);
    const std::string number = getDecimalText(value, decimals);
    return getNumberWithUnit(
        number, translate("game", mode.useAbbreviation ? unit.abbreviatedKey : unit.key, {{"value", number}}));
}

std::string GolfTextUtil::getDecimalText(float number, int decimals) {
    std::string text = engine::formatted("%.*f", decimals, double(number));
    // The formatted number has a point, which gives way to the mark of the player's language, so
    // that 2.5 may read 2,5.
    if (auto point = text.find('.'); point != text.npos) text.replace(point, 1, numberStyle().decimalPoint);
    return text;
}

static std::string distanceText(float feet, GolfTextUtil::DistanceDisplayMode mode, bool abbreviated,
                                std::optional<float> opponentFeet = {}) {
    // The argument can add the short form but not take it away from a mode that has it. The mode
    // is a copy, so the shared ones don't change.
    mode.useAbbreviation |= abbreviated;
    return GolfTextUtil::getFormattedDistance(feet, mode, opponentFeet);
}
std::string GolfTextUtil::getFormattedDistance(float feet, bool abbreviated) {
    return distanceText(feet, swingDisplayMode, abbreviated);
}
std::string GolfTextUtil::getPuttingFormattedDistance(float feet, bool abbreviated, std::optional<float> opponentFeet) {
    return distanceText(feet, puttingDisplayMode, abbreviated, opponentFeet);
}

std::string GolfTextUtil::getNumberWithUnit(const std::string& number, const std::string& unit) {
    constexpr unsigned char eastAsian = 0xE3;  // the first byte of Japanese and Chinese letters, or a greater one
    // The cast matters where char is signed: such a byte would be negative and never reach the
    // limit. These units follow the number without a space.
    const bool isBeside = !unit.empty() && static_cast<unsigned char>(unit[0]) >= eastAsian;
    return number + (isBeside ? "" : " ") + unit;
}

std::string GolfTextUtil::getSlopeText(float riseFeet) {
    // In feet. Below a whole one, inches say more; from three on, tenths are too exact.
    constexpr float level = feetInInch / 2, inInches = 1 - feetInInch / 2, inTenths = 2.95f;
    const float height = std::abs(riseFeet);
    if (height < level) return translate("game", "figures.level");
    // Half an inch below a foot would round to 12 inches, so feet begin there. A rise of 0.5 feet
    // reads 6 inches, 1.5 feet keeps its tenth, and 4.2 feet reads 4.
    const DistanceUnit& unit = height < inInches ? inches : feetUnit;
    return translate(
        "game", riseFeet > 0 ? "figures.uphill" : "figures.downhill",
        {{"height", getNumberWithUnit(getDecimalText(unit.of(height), height >= inInches && height < inTenths ? 1 : 0),
                                      translate("game", unit.abbreviatedKey))}});
}

static const char* keyOfTerrain(TerrainType terrain) {
    if (TerrainUtils::isRough(terrain)) return "lie.rough";
    if (TerrainUtils::isSand(terrain)) return "lie.sand";
    if (TerrainUtils::isGreen(terrain)) return "lie.green";
    if (terrain == TerrainType::Tee || terrain == TerrainType::TeeLynx) return "lie.tee";
    if (terrain == TerrainType::Fairway || terrain == TerrainType::FairwayLynx) return "lie.fairway";
    // Ground that matches nothing above is called a path, so a lie always has a name here.
    return terrain == TerrainType::Fringe ? "lie.fringe" : "lie.path";
}

std::string GolfTextUtil::getLieName(TerrainType terrain) { return translate("game", keyOfTerrain(terrain)); }

int GolfTextUtil::getNumDigitsToShow(float first, std::optional<float> second) {
    int decimals = first < wholeFrom ? 1 : 0;  // more would be too exact for a game
    // Two distances that would read the same get more decimals until they differ: 4.32 and 4.34
    // are both 4.3 with one, so two are used. Equal ones would go on for ever without the limit.
    if (second)
        while (decimals < mostDecimals && getDecimalText(first, decimals) == getDecimalText(*second, decimals))
            ++decimals;
    return decimals;
}

// The namespace is needed: without it the method would call itself.
std::string GolfTextUtil::getHoleResultText(HoleResult holeResult) { return Game::getHoleResultText(holeResult); }

std::string GolfTextUtil::getHoleResultLocalizationString(HoleResult result) {
    if (result == HoleResult::Over) return {};
    const std::string key = holeResultKey(result);
    // A result without a key of its own gets the general one, followed by a space and its number
    // relative to par.
    return key.empty() ? "hole.result.over " + std::to_string(getParRelativeByHoleResult(result)) : key;
}

std::string GolfTextUtil::getScoreText(int strokes, int par) {
    // One stroke is a hole-in-one whatever the par. Otherwise the difference decides: 3 strokes on
    // a par 4 look up -1. If that has no word, the number itself is shown.
    const std::string word =
        getHoleResultText(strokes == 1 ? HoleResult::HoleInOne : getHoleResultByParRelative(strokes - par));
    return word.empty() ? translate("game", "hole.result.over", {{"value", std::to_string(strokes - par)}}) : word;
}
std::string GolfTextUtil::getStrokesText(int strokes, int par) {
    return translate("game", strokes == 1 ? "stroke-on-par" : "strokes-on-par",
                     {{"strokes", std::to_string(strokes)}, {"par", std::to_string(par)}});
}

TerrainType GolfTextUtil::getTerrainTypeAtPosition(const engine::Vec3& position) {
    return GolfPhysicsUtils::GetTerrainBelowPosition(position);
}

bool GolfTextUtil::isGreenInRegulation(const Ball& ball, HoleResult holeResult, TerrainType endTerrain) {
    // The comparison relies on the order of the values in HoleResult, so moving one there changes
    // the answer here. The ground at the start of the shot is looked up anew from its position.
    return TerrainUtils::isGreen(endTerrain) && holeResult < HoleResult::Birdie &&
           TerrainUtils::isApproach(getTerrainTypeAtPosition(ball.shotResultsData->startPosition), endTerrain);
}

// A ball without setup data counts as not played from the tee.
static bool isTeeShot(const Ball& ball) { return ball.shotSetupData && ball.shotSetupData->IsTeeShot; }

bool GolfTextUtil::isFairwayInRegulation(const Ball& ball, TerrainType endTerrain, int shotNumber) {
    return endTerrain == TerrainType::Fairway && isTeeShot(ball) && shotNumber == 1;
}

bool GolfTextUtil::isBadTeeShot(const Ball& ball, int) {
    const TerrainType terrain = ball.currentTerrainUnderBall();
    return isTeeShot(ball) && (ball.shotResultsData->isOutOfBound || ball.shotResultsData->isInHazard() ||
                               TerrainUtils::isRough(terrain) || TerrainUtils::isSand(terrain));
}

std::string GolfTextUtil::getLieLocalizationString(const Ball& ball, HoleResult holeResult, int shotNumber,
                                                   bool isTiebreaker) {
    // A ball in the cup gives finished text here, not a key, even in a tiebreaker. Any other lie
    // goes unmentioned in a tiebreaker.
    if (ball.shotResultsData->isBallInCup) return getHoleResultText(holeResult);
    return isTiebreaker ? "" : lieKey(ball, holeResult, shotNumber);
}

std::string GolfTextUtil::getLieText(const Ball& ball, HoleResult holeResult, int shotNumber, bool isTiebreaker) {
    // Has to come first: the call below would return the finished text for a holed ball, and
    // translate() would then take it for a key.
    if (ball.shotResultsData->isBallInCup) return getHoleResultText(holeResult);
    const std::string key = getLieLocalizationString(ball, holeResult, shotNumber, isTiebreaker);
    return key.empty() ? key : translate("game", key);
}

}
