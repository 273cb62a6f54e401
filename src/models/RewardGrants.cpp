#include "models/RewardGrants.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

template <class G>
using GrantType = SubtypeOf<RewardGrant, G>;
static const GrantType<LevelUpRewardGrant> levelUpGrant("LevelUpRewardGrant");
static const GrantType<DefaultRewardGrant> defaultGrant("DefaultRewardGrant");
static const GrantType<ReferralRewardGrant> referralGrant("ReferralRewardGrant");
static const GrantType<SentReferralRewardGrant> sentReferralGrant("SentReferralRewardGrant");
static const GrantType<VipRewardGrant> vipGrant("VipRewardGrant");
static const GrantType<AcceptedReferralRewardGrant> acceptedReferralGrant("AcceptedReferralRewardGrant");
static const GrantType<ExtraLifeCreditsMetRewardGrant> extraLifeCreditsMetGrant("ExtraLifeCreditsMetRewardGrant");
static const GrantType<MysteryBoxRewardGrant> mysteryBoxGrant("MysteryBoxRewardGrant");
static const GrantType<H2HMatchRewardGrant> h2hMatchGrant("H2HMatchRewardGrant");
static const GrantType<LeagueRewardGrant> leagueGrant("LeagueRewardGrant");
static const GrantType<TournamentRewardGrant> tournamentGrant("TournamentRewardGrant");
static const GrantType<TournamentStageRewardGrant> tournamentStageGrant("TournamentStageRewardGrant");
static const GrantType<BattleRewardGrant> battleGrant("BattleRewardGrant");
static const GrantType<AdminRewardGrant> adminGrant("AdminRewardGrant");
static const GrantType<CrestalCupRewardGrant> crestalCupGrant("CrestalCupRewardGrant");
static const GrantType<CrestalCupTournamentRewardGrant> crestalCupTournamentGrant("CrestalCupTournamentRewardGrant");
static const GrantType<CrestalCupBattleRewardGrant> crestalCupBattleGrant("CrestalCupBattleRewardGrant");
static const GrantType<GuildSeasonRewardGrant> guildSeasonGrant("GuildSeasonRewardGrant");
static const GrantType<ChallengeRewardGrant> challengeGrant("ChallengeRewardGrant");
static const GrantType<QSchoolRewardGrant> qSchoolGrant("QSchoolRewardGrant");

std::string GuildSeasonRewardDefn::localizedSeasonTitle() const {
    return translate("guilds", "season." + idBase + "-title");
}

void h2HRewardsDefn::describe(Fields<h2HRewardsDefn>& f) {
    using D = h2HRewardsDefn;
    f("id", &D::id), f("matchId", &D::matchId), f("rewardIds", &D::rewardIds), f("placementType", &D::placementType),
        f("place", &D::place);
    f("purse", &D::purse), f("mysteryBagAwardType", &D::mysteryBagAwardType), f("mysteryBagType", &D::mysteryBagType),
        f("pins", &D::pins);
    f("pinAwardType", &D::pinAwardType), f("possibleTrophiesEarned", &D::possibleTrophiesEarned),
        f("guildPointEligibility", &D::guildPointEligibility);
}
void LeagueRewardDefn::describe(Fields<LeagueRewardDefn>& f) {
    using D = LeagueRewardDefn;
    f("id", &D::id), f("leagueId", &D::leagueId), f("rewardIds", &D::rewardIds), f("progression", &D::progression);
}
void TournamentRewardDefn::describe(Fields<TournamentRewardDefn>& f) {
    using D = TournamentRewardDefn;
    f("id", &D::id), f("tournamentId", &D::tournamentId), f("imageURL", &D::imageURL), f("place", &D::place),
        f("clubBagType", &D::clubBagType);
    f("clubMulti", &D::clubMulti), f("rewardTier", &D::rewardTier), f("rewardBoosts", &D::rewardBoosts);
}
void BattleRewardDefn::describe(Fields<BattleRewardDefn>& f) {
    using D = BattleRewardDefn;
    f("id", &D::id), f("battleId", &D::battleId), f("winnerUserId", &D::winnerUserId), f("place", &D::place),
        f("isFinalStage", &D::isFinalStage);
    f("clubBagType", &D::clubBagType), f("stageCount", &D::stageCount), f("clubMulti", &D::clubMulti);
}
void BundleRewardDefn::describe(Fields<BundleRewardDefn>& f) {
    using D = BundleRewardDefn;
    f("id", &D::id), f("virtual", &D::virtualCurrency), f("clubTier", &D::clubTier), f("balls", &D::balls),
        f("ballPackIds", &D::ballPackIds);
    f("pins", &D::pins), f("pinPackIds", &D::pinPackIds);
}
void GuildSeasonRewardDefn::describe(Fields<GuildSeasonRewardDefn>& f) {
    using D = GuildSeasonRewardDefn;
    f.inherit<BundleRewardDefn>();
    f("guildId", &D::guildId), f("guildSeasonId", &D::guildSeasonId), f("place", &D::place),
        f("clubBagType", &D::clubBagType), f("rewardTier", &D::rewardTier);
}
void ChallengeRewardDefn::describe(Fields<ChallengeRewardDefn>& f) {
    using D = ChallengeRewardDefn;
    f.inherit<BundleRewardDefn>();
    f("challengeId", &D::challengeId), f("missionId", &D::missionId), f("clubBagType", &D::clubBagType),
        f("rewardTier", &D::rewardTier);
    f("rewardBoosts", &D::rewardBoosts);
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
    f("score", &D::score), f("prevRankMode", &D::prevRankMode), f("prevRankCrestalCup", &D::prevRankCrestalCup);
}

void RewardGrant::describe(Fields<RewardGrant>& f) {
    using G = RewardGrant;
    f("grantId", &G::grantId), f("grantTime", &G::grantTime), f("reason", &G::reason), f("rewardItem", &G::rewardItem);
}
void LevelUpRewardGrant::describe(Fields<LevelUpRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("newLevel", &LevelUpRewardGrant::newLevel);
}
void DefaultRewardGrant::describe(Fields<DefaultRewardGrant>& f) { f.inherit<RewardGrant>(); }
void ReferralRewardGrant::describe(Fields<ReferralRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("userId", &ReferralRewardGrant::userId);
}
void SentReferralRewardGrant::describe(Fields<SentReferralRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("userId", &SentReferralRewardGrant::userId);
}
void VipRewardGrant::describe(Fields<VipRewardGrant>& f) {
    f.inherit<RewardGrant>();
    f("gameMode", &VipRewardGrant::gameMode), f("placementType", &VipRewardGrant::placementType),
        f("rewardId", &VipRewardGrant::rewardId);
}
void AcceptedReferralRewardGrant::describe(Fields<AcceptedReferralRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("referrerUserId", &AcceptedReferralRewardGrant::referrerUserId);
}
void ExtraLifeCreditsMetRewardGrant::describe(Fields<ExtraLifeCreditsMetRewardGrant>& f) { f.inherit<RewardGrant>(); }
void MysteryBoxRewardGrant::describe(Fields<MysteryBoxRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("numberOfRewards", &MysteryBoxRewardGrant::numberOfRewards);
}
void H2HMatchRewardGrant::describe(Fields<H2HMatchRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("h2HRewardsDefn", &H2HMatchRewardGrant::h2HRewardsDefn);
}
void LeagueRewardGrant::describe(Fields<LeagueRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("leagueRewardDefn", &LeagueRewardGrant::leagueRewardDefn);
}
void TournamentRewardGrant::describe(Fields<TournamentRewardGrant>& f) {
    f.inherit<RewardGrant>();
    f("tournamentRewardDefn", &TournamentRewardGrant::tournamentRewardDefn),
        f("crestalCupStats", &TournamentRewardGrant::crestalCupStats);
}
void TournamentStageRewardGrant::describe(Fields<TournamentStageRewardGrant>& f) {
    using G = TournamentStageRewardGrant;
    f.inherit<RewardGrant>();
    f("tournamentId", &G::tournamentId), f("stageIndex", &G::stageIndex), f("crestalCupStats", &G::crestalCupStats);
}
void BattleRewardGrant::describe(Fields<BattleRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("battleRewardDefn", &BattleRewardGrant::battleRewardDefn),
        f("crestalCupStats", &BattleRewardGrant::crestalCupStats);
}
void AdminRewardGrant::describe(Fields<AdminRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("messageBody", &AdminRewardGrant::messageBody);
}
void CrestalCupRewardGrant::describe(Fields<CrestalCupRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("crestalCupRewardDefn", &CrestalCupRewardGrant::crestalCupRewardDefn);
}
void CrestalCupTournamentRewardGrant::describe(Fields<CrestalCupTournamentRewardGrant>& f) {
    f.inherit<CrestalCupRewardGrant>(),
        f("tournamentTrophyStats", &CrestalCupTournamentRewardGrant::tournamentTrophyStats);
}
void CrestalCupBattleRewardGrant::describe(Fields<CrestalCupBattleRewardGrant>& f) {
    f.inherit<CrestalCupRewardGrant>(), f("battleTrophyStats", &CrestalCupBattleRewardGrant::battleTrophyStats);
}
void GuildSeasonRewardGrant::describe(Fields<GuildSeasonRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("guildSeasonRewardDefn", &GuildSeasonRewardGrant::guildSeasonRewardDefn);
}
void ChallengeRewardGrant::describe(Fields<ChallengeRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("challengeRewardDefn", &ChallengeRewardGrant::challengeRewardDefn);
}
void QSchoolRewardGrant::describe(Fields<QSchoolRewardGrant>& f) {
    f.inherit<RewardGrant>(), f("qSchoolRewardDefn", &QSchoolRewardGrant::qSchoolRewardDefn);
}

void ClaimedRewardGrant::describe(Fields<ClaimedRewardGrant>& f) {
    f("grantId", &ClaimedRewardGrant::grantId), f("rewardedItem", &ClaimedRewardGrant::rewardedItem);
}
void PassiveBonus::describe(Fields<PassiveBonus>& f) {
    f("bonusType", &PassiveBonus::bonusType), f("bonusPercent", &PassiveBonus::bonusPercent),
        f("expiresAt", &PassiveBonus::expiresAt);
}
void Rewards::describe(Fields<Rewards>& f) {
    f("rewardsToClaim", &Rewards::rewardsToClaim), f("passiveBonuses", &Rewards::passiveBonuses);
}
}
