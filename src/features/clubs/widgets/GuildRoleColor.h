#pragma once
#include "models/GameDataVocabulary.h"
#include "ui/theme/GameColors.h"

namespace Game {

// The colour that marks a member's role in rows.
inline Color roleColor(GuildRole role, bool isLocalPlayer) {
    return role == GuildRole::PRESIDENT ? GameColors::presidentRole
           : isLocalPlayer              ? GameColors::localMemberRole
                                        : GameColors::otherMemberRole;
}

}
