/*
 * Turns a division and the trophy flag into a translated name and a matching sprite, which
 * showAward puts on a picture.
 */
#include "features/clubs/season/ClubAward.h"

#include "core/services/ServiceLocator.h"
#include "features/clubs/season/ClubSeasonTexts.h"

namespace Game {

std::string ClubAward::name() const {
    return translate("guilds", isTrophy ? "award-trophy" : "award-banner", {{"division", divisionName(division)}});
}

Promise<SpritePointer> ClubAward::picture() const {
    auto& clubs = getService<GuildServiceApi>();
    return isTrophy ? clubs.getGuildTrophySprite(division) : clubs.getGuildBannerSprite(division);
}

void showAward(Picture& picture, const SpritePointer& award) {
    picture.setSprite(award);
    // Without a sprite the alpha is 0, so the picture is invisible yet stays active.
    picture.setColor({1, 1, 1, award ? 1.f : 0.f});
}

}
