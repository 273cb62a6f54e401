/*
 * Gives rows the translated name of a member's role and the colour that marks it.
 */
#pragma once
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"
#include "models/GameDataVocabulary.h"
#include "ui/theme/GameColors.h"

namespace Game {

inline std::string roleName(GuildRole role) { return translate("guilds", "role-" + inLowerCase(enumText(role))); }

// The colour that marks a member's role in rows.
inline Color roleColor(GuildRole role, bool isLocalPlayer) {
    // Tested first, so a local player who is president gets the president's colour.
    if (role == GuildRole::PRESIDENT) return GameColors::presidentRole;
    return isLocalPlayer ? GameColors::localMemberRole : GameColors::otherMemberRole;
}

}
