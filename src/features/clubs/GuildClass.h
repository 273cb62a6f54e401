/*
 * Turns a member's specialization into the key of its text, which the caller still has to
 * translate.
 */
#pragma once
#include "features/clubs/GuildInfo.h"

namespace Game {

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
    // A value without a case above gets the same key as TripleThreat.
    return "player.class-balanced";
}

}
