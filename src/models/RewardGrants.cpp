/*
 * Gives the record form of the reward definitions and names the concrete types of grants. Each
 * describe function pairs members with their names in the record, and definitions built on
 * BundleRewardDefn first take in the fields of that base. Most grants describe themselves in the
 * header and reach the functions here through the definition they contain. The one piece of logic
 * besides this builds the translation key for a season's title.
 */
#include "models/RewardGrants.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

// Lists the concrete grants that may stand behind a pointer to RewardGrant, as in
// Rewards::rewardsToClaim. A new kind of grant needs its place here as well as its struct.
// CrestalCupRewardGrant is listed beside the two types derived from it, since all three occur as
// grants of their own.
static const SubtypesOf<RewardGrant, LevelUpRewardGrant, DefaultRewardGrant, ReferralRewardGrant,
                        SentReferralRewardGrant, VipRewardGrant, AcceptedReferralRewardGrant,
                        ExtraLifeCreditsMetRewardGrant, MysteryBoxRewardGrant, H2HMatchRewardGrant, LeagueRewardGrant,
                        TournamentRewardGrant, TournamentStageRewardGrant, BattleRewardGrant, AdminRewardGrant,
                        CrestalCupRewardGrant, CrestalCupTournamentRewardGrant, CrestalCupBattleRewardGrant,
                        GuildSeasonRewardGrant, ChallengeRewardGrant, QSchoolRewardGrant>
    grants;

// Relies on idBase, which stays empty until afterRead has run. With an idBase of "spring" the key
// is "season.spring-title" in the table "guilds".
std::string GuildSeasonRewardDefn::localizedSeasonTitle() const {
    return translate("guilds", "season." + idBase + "-title");
}

void h2HRewardsDefn::describe(Fields<h2HRewardsDefn>& f) {
    using D = h2HRewardsDefn;
    f("id", &D::id), f("matchId", &D::matchId), f("rewardIds", &D::rewardIds), f("placementType", &D::placementType),
        f("place", &D::place), f("purse", &D::purse), f("mysteryBagAwardType", &D::mysteryBagAwardType),
        f("mysteryBagType", &D::mysteryBagType), f("pins", &D::pins), f("pinAwardType", &D::pinAwardType),
        f("possibleTrophiesEarned", &D::possibleTrophiesEarned), f("guildPointEligibility", &D::guildPointEligibility);
}
void LeagueRewardDefn::describe(Fields<LeagueRewardDefn>& f) {
    using D = LeagueRewardDefn;
    f("id", &D::id), f("leagueId", &D::leagueId), f("rewardIds", &D::rewardIds), f("progression", &D::progression);
}
void TournamentRewardDefn::describe(Fields<TournamentRewardDefn>& f) {
    using D = TournamentRewardDefn;
    f("id", &D::id), f("tournamentId", &D::tournamentId), f("imageURL", &D::imageURL), f("place", &D::place),
        f("clubBagType", &D::clubBagType), f("clubMulti", &D::clubMulti), f("rewardTier", &D::rewardTier),
        f("rewardBoosts", &D::rewardBoosts);
}
void BattleRewardDefn::describe(Fields<BattleRewardDefn>& f) {
    using D = BattleRewardDefn;
    f("id", &D::id), f("battleId", &D::battleId), f("winnerUserId", &D::winnerUserId), f("place", &D::place),
        f("isFinalStage", &D::isFinalStage), f("clubBagType", &D::clubBagType), f("stageCount", &D::stageCount),
        f("clubMulti", &D::clubMulti);
}
void BundleRewardDefn::describe(Fields<BundleRewardDefn>& f) {
    using D = BundleRewardDefn;
    // The record says "virtual", which is a keyword in C++ and cannot name a member, hence
    // virtualCurrency.
    f("id", &D::id), f("virtual", &D::virtualCurrency), f("clubTier", &D::clubTier), f("balls", &D::balls),
        f("ballPackIds", &D::ballPackIds), f("pins", &D::pins), f("pinPackIds", &D::pinPackIds);
}
void GuildSeasonRewardDefn::describe(Fields<GuildSeasonRewardDefn>& f) {
    using D = GuildSeasonRewardDefn;
    // Takes in the shared fields such as id and balls. The base's describe expects
    // Fields<BundleRewardDefn>, so it cannot be called directly with this f.
    f.inherit<BundleRewardDefn>();
    // idBase is left out on purpose: afterRead derives it from guildSeasonId, so it is no part of
    // the record.
    f("guildId", &D::guildId), f("guildSeasonId", &D::guildSeasonId), f("place", &D::place),
        f("clubBagType", &D::clubBagType), f("rewardTier", &D::rewardTier);
}
void ChallengeRewardDefn::describe(Fields<ChallengeRewardDefn>& f) {
    using D = ChallengeRewardDefn;
    // Without this step the record would have only the challenge's own fields and lose the
    // currency, balls and pins of the bundle.
    f.inherit<BundleRewardDefn>();
    f("challengeId", &D::challengeId), f("missionId", &D::missionId), f("clubBagType", &D::clubBagType),
        f("rewardTier", &D::rewardTier), f("rewardBoosts", &D::rewardBoosts);
}
void QSchoolRewardDefn::describe(Fields<QSchoolRewardDefn>& f) {
    using D = QSchoolRewardDefn;
    f.inherit<BundleRewardDefn>();
    f("itemId", &D::itemId), f("clubBagType", &D::clubBagType), f("rewardBoosts", &D::rewardBoosts);
}
void CrestalCupRewardDefn::describe(Fields<CrestalCupRewardDefn>& f) {
    using D = CrestalCupRewardDefn;
    f("id", &D::id), f("crestalCupId", &D::crestalCupId), f("place", &D::place), f("clubBagType", &D::clubBagType);
}
void CrestalCupStats::describe(Fields<CrestalCupStats>& f) {
    using D = CrestalCupStats;
    // Both earlier ranks are optional members, so a missing rank stays distinct from a rank of 0.
    f("score", &D::score), f("prevRankMode", &D::prevRankMode), f("prevRankCrestalCup", &D::prevRankCrestalCup);
}

void TournamentStageRewardGrant::describe(Fields<TournamentStageRewardGrant>& f) {
    using G = TournamentStageRewardGrant;
    // Brings in grantId, grantTime, reason and rewardItem, which other grants get by calling
    // RewardGrant::describe.
    f.inherit<RewardGrant>();
    f("tournamentId", &G::tournamentId), f("stageIndex", &G::stageIndex), f("crestalCupStats", &G::crestalCupStats);
}

}
