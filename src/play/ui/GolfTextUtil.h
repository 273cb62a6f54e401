#pragma once
#include <optional>

#include "core/text/NumberExtensions.h"
#include "engine/math/Vector.h"
#include "models/PhysicsTuningData.h"

namespace Game {

class Ball;
enum class HoleResult;
struct ShotSetupDataModel;

// Describes a shot in the player's language: distances, results, and where the ball lies. Distances are given in feet.
struct GolfTextUtil {
    struct DistanceDisplayMode {
        bool displayYards = false, displayFeet = false, displayInches = false, useAbbreviation = false;
    };
    static constexpr DistanceDisplayMode puttingDisplayMode{false, true, true, false};
    static constexpr DistanceDisplayMode swingDisplayMode{true, true, true, false};

    // If an opponent's distance is given, the text gets as many decimals as it takes to tell the two apart.
    static std::string getFormattedDistance(float localDistanceFeet, const DistanceDisplayMode& displayMode,
                                            std::optional<float> opponentDistanceFeet = {});
    static std::string getFormattedDistance(float distInFeet, bool abbreviated);
    static std::string getPuttingFormattedDistance(float distInFeet, bool abbreviated,
                                                   std::optional<float> opponentDistanceFeet = {});
    // One below 10, else none. With a second number, as many as it takes to tell the two apart.
    static int getNumDigitsToShow(float firstNum, std::optional<float> secondNum = {});
    static std::string getDecimalText(float number, int decimals);  // with the language's decimal point
    static std::string getNumberWithUnit(const std::string& number, const std::string& unit);  // "9 ft", "9英尺"
    static std::string getSlopeText(float riseFeet);                                           // "9 ft uphill"
    static std::string getLieName(TerrainType terrain);                                        // "Rough"

    static std::string getHoleResultLocalizationString(HoleResult holeResult);
    static std::string getHoleResultText(HoleResult holeResult);

    // The result of a whole hole: "Birdie", with a word for any number over par, and "3 strokes on a par 4".
    static std::string getScoreText(int strokes, int par);
    static std::string getStrokesText(int strokes, int par);

    static TerrainType getTerrainTypeAtPosition(const engine::Vec3& position);
    static bool isGreenInRegulation(const Ball& ball, HoleResult holeResult, TerrainType endTerrain);
    static bool isFairwayInRegulation(const Ball& ball, TerrainType endTerrain, int shotNumber);
    static bool isBadTeeShot(const Ball& ball, int shotNumber);

    // The key of the text, which analytics uses too. For a ball in the cup, the text itself. Empty if nothing is said.
    static std::string getLieLocalizationString(const Ball& ball, HoleResult holeResult, int shotNumber,
                                                bool isTiebreaker);
    static std::string getLieText(const Ball& ball, HoleResult holeResult, int shotNumber, bool isTiebreaker);
};

// How a score stands to par: "+5", "E" or "-2".
inline std::string toParText(int overPar) {
    return overPar ? (overPar > 0 ? "+" : "") + toText(overPar, NumberFormat::Thousands) : "E";
}

}
