#pragma once
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Picture.h"
#include "engine/text/PlainText.h"
#include "features/clubs/GuildServiceApi.h"
#include "models/GuildSeasonConfig.h"

// What the pages of a season call divisions, stages, places, points and awards.
namespace Game {

inline std::string wholePoints(std::int64_t points) { return toText(points, NumberFormat::Thousands); }
inline std::string divisionName(GuildSeasonDivision division) {
    return translate("guilds", "season-division-" + inLowerCase(enumText(division)));
}
inline std::string stageName(GuildSeasonStage stage) {
    return translate("guilds", "season-stage-" + inLowerCase(enumText(stage)));
}
// The bonus that all members of a club get after a good season.
inline std::string bonusName(GuildSeasonBonusDivision bonus) {
    return translate("guilds", "bonus-level",
                     {{"bonus", translate("guilds", "bonus-" + inLowerCase(enumText(bonus)))}});
}

// Empty if all members get them.
inline std::string whoGetsPrizes(const GuildSeasonConfig& season) {
    if (season.activityThreshold < 1) return "";
    return translate("guilds", "rewards-for-active", {{"points", wholePoints(season.activityThreshold)}});
}

struct StageEnd {
    const char* key = nullptr;  // of the text in front of the time; none when all is over
    Instant time{};
};
inline StageEnd nextStageEnd(const GuildSeasonConfig& season, Instant now) {
    if (now < season.playoffStart) return {"season-qualifying-ends", season.playoffStart};
    if (now < season.finalsStart) return {"season-playoffs-end", season.finalsStart};
    return now < season.seasonEnd ? StageEnd{"season-finals-end", season.seasonEnd} : StageEnd();
}

inline std::string placeText(int rank) { return toOrdinal(rank, NumberFormat::Thousands); }
inline const std::string clubPointsSign = "<sprite name=\"ccPointsLarge\" tint=1>";  // for texts whose marks are read

// What a club has won in a season: a trophy, or a banner for taking part in the playoffs.
struct ClubAward {
    GuildSeasonDivision division{};
    bool isTrophy = false;

    std::string name() const {
        return translate("guilds", isTrophy ? "award-trophy" : "award-banner", {{"division", divisionName(division)}});
    }
    Promise<SpritePointer> picture() const {
        auto& clubs = getService<GuildServiceApi>();
        return isTrophy ? clubs.getGuildTrophySprite(division) : clubs.getGuildBannerSprite(division);
    }
};
inline void showAward(Picture& picture, const SpritePointer& award) {  // without one its place stays free
    picture.setSprite(award);
    picture.setColor({1, 1, 1, award ? 1.f : 0.f});
}

}
