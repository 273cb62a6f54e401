#pragma once
#include "engine/interface/Picture.h"
#include "features/clubs/GuildServiceApi.h"

namespace Game {

// What a club has won in a season: a trophy, or a banner for taking part in the playoffs.
struct ClubAward {
    GuildSeasonDivision division{};
    bool isTrophy = false;

    std::string name() const;
    Promise<SpritePointer> picture() const;
};
void showAward(Picture& picture, const SpritePointer& award);  // without one its place stays free

}
