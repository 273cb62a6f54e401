#pragma once
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "models/GuildSeasonConfig.h"

// What the pages of a season call divisions, stages, places and points.
namespace Game {

inline std::string divisionName(GuildSeasonDivision division) {
    return translate("guilds", "season-division-" + inLowerCase(enumText(division)));
}
inline std::string stageName(GuildSeasonStage stage) {
    return translate("guilds", "season-stage-" + inLowerCase(enumText(stage)));
}
inline std::string placeText(int rank) { return toOrdinal(rank, NumberFormat::Thousands); }
inline std::string wholePoints(std::int64_t points) { return toText(points, NumberFormat::Thousands); }
inline std::string pointsWithSign(std::int64_t points) {
    return "<sprite name=\"ccPointsLarge\" tint=1> " + wholePoints(points);
}

}
