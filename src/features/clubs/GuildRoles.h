/*
 * Turns club roles and player specializations into what the interface shows: translated names, row
 * colours and text keys.
 */
#pragma once
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"
#include "features/clubs/GuildInfo.h"
#include "models/GameDataVocabulary.h"
#include "ui/theme/GameColors.h"

namespace Game {

// The key follows the enum's own text, so renaming a role there also calls for a new "role-" text.
inline std::string roleName(GuildRole role) { return translate("guilds", "role-" + inLowerCase(enumText(role))); }

// The colour that marks a member's role in rows.
inline Color roleColor(GuildRole role, bool isLocalPlayer) {
    // Checked first, so a president keeps this colour even in the local player's own row.
    if (role == GuildRole::PRESIDENT) return GameColors::presidentRole;
    return isLocalPlayer ? GameColors::localMemberRole : GameColors::otherMemberRole;
}

// What a member is best at, as a text of "guilds".
inline const char* guildClassKey(GuildInfo::PointsSpecialization specialization) {
    using enum GuildInfo::PointsSpecialization;
    switch (specialization) {
        case TripleThreat: return "player.class-balanced";
        case TournamentSpecialist: return "player.class-tournament";
        case BattleSpecialist: return "player.class-battle";
        case H2HSpecialist: return "player.class-h2h";
        case BenchWarmer: return "player.class-bench-warmer";
    }
    // Reached only by a value outside the enumeration, which is then shown as balanced.
    return "player.class-balanced";
}

}
