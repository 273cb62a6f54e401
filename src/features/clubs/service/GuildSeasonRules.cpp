/*
 * Computes what a result is worth to a club and answers questions about season stages. The pure
 * functions in GuildSeasonRules work only on the config and numbers they are given. The
 * GuildService methods below fetch the club and its season config, then pass them to those
 * functions. Points come from a row of the rank table, are multiplied by the measures played and
 * are boosted last. Players without a club get 0 or false without any request.
 */
#include "features/clubs/service/GuildSeasonRules.h"

#include <cmath>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/service/GuildService.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

namespace GuildSeasonRules {

// None for a division that the season does not name.
static const std::vector<GuildSeasonConfig::RankPointMap>* rowsOf(const GuildSeasonConfig& config,
                                                                  DivisionType division, GameType gameType) {
    const auto& points = config.pointsConfig;
    if (gameType == GameType::TOURNAMENT) return points.tournamentRankPoints.get(division);
    if (gameType == GameType::BATTLE) return points.battleRankPoints.get(division);
    return nullptr;
}

// Adds up the boosts of each sort before using them, so two of 10 % make 20 % and not 21 %. Flat
// amounts are not raised by the percentage. For example, 25 points with 10 flat, 20 % and 30 %
// give 25 * 1.5 + 10 = 47.5, which is rounded up to 48.
int withBoosts(int points, const std::vector<RewardBoost>& boosts) {
    int flat = 0, percent = 0;
    for (auto& boost : boosts) (boost.increaseType == RewardBoost::IncreaseType::Flat ? flat : percent) += boost.amount;
    // Flat boosts alone stay in whole numbers and need no rounding.
    if (percent == 0) return flat + points;
    // The order and the single precision matter: 50 points and 20 % must make 61, wherever they are counted.
    const float raised = (float(percent) / 100.0f + 1.0f) * float(points);
    return int(std::ceil(float(flat) + raised));
}

int clubPoints(const GuildSeasonConfig& config, int rank, DivisionType division, GameType gameType,
               std::optional<int> multiplier, const std::vector<RewardBoost>& boosts) {
    // Stays 0 when the game type, the division or the rank has no row. The boosts are still
    // applied then, so a flat boost counts even for such a result.
    int points = 0;
    if (const auto* rows = rowsOf(config, division, gameType)) {
        // Both ends of a row belong to it, and a row without maxRank is open downwards: minRank 11
        // with no maxRank covers rank 11 and anything after. If rows overlap, the first one wins.
        const auto row = std::ranges::find_if(
            *rows, [&](auto& row) { return row.minRank <= rank && (!row.maxRank || rank <= *row.maxRank); });
        if (row != rows->end()) points = row->seasonPoints * multiplier.value_or(1);
    }
    return withBoosts(points, boosts);
}

// Tells whether some rank could bring points, before a rank is known. Boosts are not considered.
bool hasAnyClubPoints(const GuildSeasonConfig& config, DivisionType division, GameType gameType,
                      std::optional<int> multiplier) {
    const auto& points = config.pointsConfig;
    const auto* table = gameType == GameType::TOURNAMENT ? &points.tournamentRankPoints
                        : gameType == GameType::BATTLE   ? &points.battleRankPoints
                                                         : nullptr;
    // A missing multiplier passes this test, because an empty optional is unequal to 0. It counts
    // as 1 in clubPoints, so both agree.
    const auto* rows = table && multiplier != 0 ? table->get(division) : nullptr;
    return rows && std::ranges::any_of(*rows, [](auto& row) { return row.seasonPoints > 0; });
}

bool isOutsideDivisions(const GuildSeasonConfig& config, DivisionType division, GameType gameType,
                        DivisionType highestEligible) {
    // Relies on DivisionType rising with the division. With a highest of 5 and a limit of 2,
    // division 3 is still inside and division 2, which lies 3 below, is outside.
    const int below = int(highestEligible) - int(division);
    return (gameType == GameType::TOURNAMENT && below > config.maxTournamentDivisionsOver) ||
           (gameType == GameType::BATTLE && below > config.maxBattleDivisionsOver);
}

// Whole-number division rounded up: 9 holes give 1, 10 give 2, 18 give 2, and 0 give 0.
int measuresOf(int holes) { return (holes + 8) / 9; }

}

// --- as the club service answers them

bool GuildService::hasStageProcessedThrough(GuildSeasonStage target, const Season* season) const {
    // Needs GuildSeasonStage to be declared in playing order, since a later stage counts as having
    // passed the earlier ones. No season or no processed stage gives false.
    return season && season->stagesProcessedThrough && *season->stagesProcessedThrough >= target;
}

// Never tells a failed request from a stage that is still open: both end as false.
Promise<bool> GuildService::hasActiveStageProcessedThrough(GuildSeasonStage target, const std::string& guildId) {
    return getGuildInfo(guildId)
        .then(this,
              [this, target](const GuildInfoPointer& guild) {
                  return hasStageProcessedThrough(target, guild->activeSeason ? &*guild->activeSeason : nullptr);
              })
        .catchError(this, [] { return false; });
}

// Tells whether the club is out of the given stage. For the playoffs the cohort alone decides, for
// the finals the playoff rank against the size of the finals cohort, and for other stages the
// answer is false.
Promise<bool> GuildService::hasMissedStage(const Season& season, GuildSeasonStage currentStage) {
    // A copy, because the callback below may run when the caller's season is gone.
    const auto cohort = season.cohortData;
    if (currentStage == GuildSeasonStage::PLAYOFFS)
        return Promise<bool>::resolved(!cohort || cohort->division == GuildSeasonDivision::TIN);
    if (currentStage != GuildSeasonStage::FINALS) return Promise<bool>::resolved(false);
    return getGuildSeasonConfigWithGuildSeasonId(season.guildSeasonId).then(this, [cohort](const SeasonConfig& config) {
        const int* rank = cohort ? cohort->stageRanks.get(GuildSeasonStage::PLAYOFFS) : nullptr;
        // With a finalsCohortSize of 10, rank 10 goes on and rank 11 has missed the finals. So has
        // a club without a playoff rank.
        return !rank || *rank > config->bracketConfigs.brackets.at(cohort->division).finalsCohortSize;
    });
}

// Divisions not listed here have no bonus division and give NONE.
GuildSeasonBonusDivision GuildService::getBonusDivision(GuildSeasonDivision division) const {
    switch (division) {
        case GuildSeasonDivision::SILVER: return GuildSeasonBonusDivision::D;
        case GuildSeasonDivision::GOLD: return GuildSeasonBonusDivision::C;
        case GuildSeasonDivision::PLATINUM: return GuildSeasonBonusDivision::B;
        case GuildSeasonDivision::DIAMOND: return GuildSeasonBonusDivision::A;
        default: return GuildSeasonBonusDivision::NONE;
    }
}

std::string GuildService::getSeasonStageIdFromDebugId(const std::string& seasonId) const {
    return guildSeasonBase(seasonId);
}

std::optional<int> GuildService::computeTournamentGuildPointsMultipliers(
    const TournamentConfigItem::DivisionConfig* selectedDivision) const {
    if (!selectedDivision) return std::nullopt;
    // The holes are added up before rounding: three stages of 3 holes make 9 and count once, not
    // three times.
    int holes = 0;
    for (auto& stage : selectedDivision->stages) holes += stage.numHoles();
    return GuildSeasonRules::measuresOf(holes);
}

// Picks the reward tier with the largest minTier that the cohort tier reaches, together with its
// place in the list. With minTier values 0, 3 and 6, a cohortTier of 5 gives index 1.
std::optional<GuildService::Flight> GuildService::getFlight(DivisionType division, int cohortTier,
                                                            const TournamentConfigItem& tournament) const {
    const auto found =
        std::ranges::find(tournament.divisions, division, &TournamentConfigItem::DivisionConfig::divisionType);
    if (found == tournament.divisions.end()) return std::nullopt;
    Flight flight;
    int highest = 0;
    for (int index = 0; auto& tier : found->rewardTiers) {
        // The second condition keeps the result right when the tiers are not sorted; of two equal
        // ones the later is taken.
        if (cohortTier >= tier.minTier && tier.minTier >= highest) {
            flight = {index, tier};
            highest = tier.minTier;
        }
        ++index;
    }
    return flight;
}

static DivisionType highestEligibleDivision() { return getService<TournamentServiceApi>().getMaxEligibleDivision(); }

Promise<int> GuildService::getUserGuildSeasonPoints(DivisionType division, int rank, GameType gameType,
                                                    std::optional<int> multiplier, const Boosts& boosts) {
    using namespace GuildSeasonRules;
    if (!isUserInGuild()) return Promise<int>::resolved(0);
    // The lambda copies its arguments, boosts included, since the config may arrive after the
    // caller has returned.
    return getGuildSeasonConfigWithGuildId(activeGuild()).then(this, [=](const SeasonConfig& config) {
        if (isOutsideDivisions(*config, division, gameType, highestEligibleDivision())) return 0;
        return clubPoints(*config, rank, division, gameType, multiplier, boosts);
    });
}

Promise<bool> GuildService::hasAnyClubPointsForGameType(DivisionType division, GameType gameType,
                                                        std::optional<int> multiplier) {
    using namespace GuildSeasonRules;
    if (!isUserInGuild()) return Promise<bool>::resolved(false);
    // Applies the same division limit as getUserGuildSeasonPoints, so a tournament that would
    // bring nothing for that reason is not announced as bringing points.
    return getGuildSeasonConfigWithGuildId(activeGuild()).then(this, [=](const SeasonConfig& config) {
        return !isOutsideDivisions(*config, division, gameType, highestEligibleDivision()) &&
               hasAnyClubPoints(*config, division, gameType, multiplier);
    });
}

}
