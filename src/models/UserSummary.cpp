/*
 * Answers questions about a player's summary, completes its ball collection, and lists the keys of
 * the summary types. The describe functions pair keys with members; afterRead works on the filled
 * object and is the one function here that depends on the current World. isInTrophyRanks and
 * totalTrophies only read what is already there.
 */
#include "models/UserSummary.h"

#include "engine/describe/Fields.h"
#include "engine/world/World.h"
#include "models/FeatureRecords.h"

namespace Game {

bool GuildSeasonRecord::isInTrophyRanks() const {
    // Both ranks are tested before they are dereferenced, so an absent one gives false. The limit
    // is inclusive: with maxTrophyRank 4, rank 4 counts and rank 5 does not. TIN itself is
    // excluded, and the comparison relies on the order of the GuildSeasonDivision values.
    return completedSeasonWithGuild && playoffsDivision > GuildSeasonDivision::TIN && rank && maxTrophyRank &&
           *rank <= *maxTrophyRank;
}

int UserSummary::totalTrophies() const {
    int total = 0;
    for (auto& [tour, entry] : tourEntries) total += entry.trophies;
    return total;
}

void UserSummary::afterRead() {
    World* world = World::currentOrNone();
    // With no current world there is no list of unlimited balls to consult, and the collection
    // stays as it was read.
    if (!world) return;
    // A count of 0 becomes 1, while a count of 12 stays 12, so a repeated run changes nothing
    // more.
    for (auto& id : world->part<UnlimitedBalls>().ids)
        if (int& count = ballCollection.ballsAcquired[id]; count == 0) count = 1;
}

void GameplayStats::describe(Fields<GameplayStats>& f) {
    using G = GameplayStats;
    f("holeInOnes", &G::holeInOnes), f("albatrosses", &G::albatrosses), f("eagles", &G::eagles),
        f("birdies", &G::birdies), f("longestDrive", &G::longestDrive), f("longestPutt", &G::longestPutt);
}
void UserCourseMasterySummary::describe(Fields<UserCourseMasterySummary>& f) {
    using S = UserCourseMasterySummary;
    f("percentageCompleted", &S::percentageCompleted), f("coursesCompleted", &S::coursesCompleted),
        f("challengesCompleted", &S::challengesCompleted), f("totalPoints", &S::totalPoints),
        f("tiersCompleted", &S::tiersCompleted), f("masteryPinTier", &S::masteryPinTier);
}
void GuildSeasonRecord::describe(Fields<GuildSeasonRecord>& f) {
    using R = GuildSeasonRecord;
    f("id", &R::id), f("guildId", &R::guildId), f("stagesProcessedThrough", &R::stagesProcessedThrough),
        f("titles", &R::titles), f("seasonDivision", &R::seasonDivision),
        f("completedSeasonWithGuild", &R::completedSeasonWithGuild), f("playoffsDivision", &R::playoffsDivision),
        f("rank", &R::rank), f("maxTrophyRank", &R::maxTrophyRank), f("seasonEnd", &R::seasonEnd);
}

void UserSummary::describe(Fields<UserSummary>& f) {
    using U = UserSummary;
    // The key here is holesInOne, whereas GameplayStats uses holeInOnes; the two lists are not
    // interchangeable.
    f("userId", &U::userId), f("globalProgress", &U::globalProgress), f("tourEntries", &U::tourEntries),
        f("dateJoined", &U::dateJoined), f("division", &U::division), f("maxDivisionReached", &U::maxDivisionReached),
        f("coinsWon", &U::coinsWon), f("h2hGamePlayed", &U::h2hGamePlayed), f("h2hGamesWon", &U::h2hGamesWon),
        f("battleFinalRoundsReached", &U::battleFinalRoundsReached), f("battleWins", &U::battleWins),
        f("longestDrive", &U::longestDrive), f("longestPutt", &U::longestPutt), f("holesInOne", &U::holesInOne),
        f("albatrosses", &U::albatrosses), f("eagles", &U::eagles), f("birdies", &U::birdies),
        f("tournamentBadges", &U::tournamentBadges), f("achievementBadges", &U::achievementBadges),
        f("ballCollection", &U::ballCollection), f("crestalCupEntries", &U::crestalCupEntries),
        f("guildId", &U::guildId), f("allowGuildInvitations", &U::allowGuildInvitations),
        f("userGuildSummary", &U::userGuildSummary), f("userCourseMasterySummary", &U::userCourseMasterySummary);
}

void SocialUserInfo::describe(Fields<SocialUserInfo>& f) {
    using S = SocialUserInfo;
    f("name", &S::name), f("imageUrl", &S::imageUrl), f("celebrity", &S::celebrity), f("frameId", &S::frameId),
        f("guildId", &S::guildId);
}

}
