#pragma once
#include "core/collections/Pair.h"
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "engine/interface/Pictures.h"
#include "features/clubs/GuildRecords.h"
#include "models/TournamentConfig.h"
#include "models/UserSummary.h"

namespace Game {

// The player's own membership, as it is now and as it was before. The first event that a subscriber hears has neither.
struct GuildUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const GuildUserData> guildUserData, previousGuildUserData;
};
struct GuildData {
    std::string guildId;
};
// The player's club has changed. Its old data is forgotten by then, so screens that show the club ask again.
struct UserGuildUpdatedEvent : EventHubEvent {
    std::optional<GuildData> guildData;
};
struct GuildUpdatedEvent : EventBase {  // any club has changed
    std::string guildId;
};
struct GuildUserRoleUpdatedEvent : EventBase {  // a screen has changed a member's role, or removed a member
    GuildInfoPointer guildInfo;
};

// Everything about clubs: asks the server, keeps answers for a while, and tells what has changed. A request that the
// server refuses is rejected with a ServiceApiException, unless a comment here says otherwise.
class GuildServiceApi {
public:
    virtual ~GuildServiceApi() = default;

    // --- to found, join, leave
    virtual Promise<> checkGuildName(const std::string& name) = 0;  // rejected when the name is not allowed
    virtual Promise<std::string> createGuild(const GuildSettings& settings) = 0;  // the id of the new club
    virtual Promise<> leaveGuild(const std::string& guildId) = 0;
    virtual Promise<std::vector<GuildSummary>> getOpenGuilds(const GuildSearchParams& terms) = 0;
    virtual Promise<GuildInfoPointer> joinGuild(const std::string& guildId) = 0;  // rejected with the code as message
    virtual Promise<> submitGuildApplication(const std::string& guildId) = 0;

    // --- kept for a while
    virtual Promise<GuildInfoPointer> getGuildInfo(const std::string& guildId) = 0;
    virtual Promise<GuildSummary> getGuildSummary(const std::string& guildId) = 0;
    using SeasonConfig = std::shared_ptr<const GuildSeasonConfig>;
    virtual Promise<SeasonConfig> getGuildSeasonConfigWithGuildSeasonId(const std::string& seasonId) = 0;
    virtual Promise<SeasonConfig> getGuildSeasonConfigWithGuildId(const std::string& guildId) = 0;  // of its season
    virtual Promise<std::vector<SeasonScoreSnapshot>> getSeasonScoreSnapshots(const std::string& seasonId) = 0;
    virtual Promise<SpritePointer> getGuildChallengeSprite(GuildSeasonTitle title) = 0;
    virtual Promise<SpritePointer> getGuildBannerSprite(GuildSeasonDivision division) = 0;
    virtual Promise<SpritePointer> getGuildTrophySprite(GuildSeasonDivision division) = 0;
    virtual Promise<std::optional<UserGuildSummary>> getUserGuildSummary(const std::string& userId) = 0;

    // --- in a club
    virtual Promise<> updateGuildMemberRole(const std::string& userId, GuildRole newRole) = 0;
    virtual Promise<> kickGuildMember(const std::string& userId) = 0;
    virtual Promise<bool> inviteToGuild(const std::string& userId) = 0;  // tells the player the outcome; never rejected
    virtual Promise<> resolveGuildInvitation(const std::string& guildId, bool accepted) = 0;
    virtual Promise<> resolveGuildApplication(const std::string& userId, bool accepted) = 0;
    virtual Promise<> modifyGuildSettings(const GuildSettings& settings) = 0;
    virtual Promise<> sendGuildMessage(const std::string& text) = 0;
    virtual Promise<> dismissGuildMessage(const std::string& messageId) = 0;

    // --- the club as the player last saw it; saving a club without a season deletes that
    virtual void saveGuildSnapshot(const GuildInfo* guild) = 0;
    virtual std::optional<GuildSnapshot> getGuildSnapshot() const = 0;

    // --- boards; fetched each time
    virtual Promise<std::string> getGuildSeasonId() = 0;  // the present one
    virtual Promise<std::vector<GuildSeasonCohort::LeaderboardEntry>> getGuildSeasonCohortLeaderboard(
        const std::string& cohortId, GuildSeasonStage stage) = 0;
    virtual Promise<GuildSeasonCohortInfo> getGuildSeasonCohortInfo(const std::string& cohortId) = 0;
    virtual Promise<std::vector<GuildLeaderboardEntry>> getGuildLeaderboardEntries(
        LeaderboardScope scope, const std::string& seasonId, const std::vector<std::string>& guildIds) = 0;
    // Only SEASON needs a season.
    virtual Promise<GuildLeaderboardResult> getGuildLeaderboard(LeaderboardScope scope, const std::string& seasonId,
                                                                const std::string& guildId) = 0;
    virtual Promise<GuildLeaderboardResult> getGuildDivisionLeaderboard(const std::string& seasonId,
                                                                        GuildSeasonDivision division,
                                                                        const std::string& guildId) = 0;

    // --- at once
    virtual bool isBotClub(const std::string& guildId) const = 0;  // one that cannot be opened
    virtual bool isUserInGuild() const = 0;
    virtual int getGuildCreateCost() const = 0;  // gems
    virtual int getGuildMaxMembers() const = 0;
    virtual int getGuildBenchWarmerThreshold() const = 0;  // points

    // --- the rules of a season
    using Season = GuildInfo::GuildSeasonInstance;
    // Whether the club does not take part in this stage.
    virtual Promise<bool> hasMissedStage(const Season& season, GuildSeasonStage currentStage) = 0;
    virtual bool hasStageProcessedThrough(GuildSeasonStage target, const Season* season) const = 0;
    virtual Promise<bool> hasActiveStageProcessedThrough(GuildSeasonStage target, const std::string& guildId) = 0;
    virtual GuildSeasonBonusDivision getBonusDivision(GuildSeasonDivision division) const = 0;
    virtual std::string getSeasonStageIdFromDebugId(const std::string& seasonId) const = 0;
    // The points that a place brings the player's club; 0 without one, or if they play too far below their division.
    using Boosts = std::vector<RewardBoost>;
    virtual Promise<int> getUserGuildSeasonPoints(DivisionType division, int rank, GameType gameType,
                                                  std::optional<int> multiplier, const Boosts& boosts) = 0;
    virtual Promise<bool> hasAnyClubPointsForGameType(DivisionType division, GameType gameType,
                                                      std::optional<int> multiplier) = 0;
    // Longer tournaments bring more points. None without a division.
    virtual std::optional<int> computeTournamentGuildPointsMultipliers(
        const TournamentConfigItem::DivisionConfig* selectedDivision) const = 0;
    using RewardTier = TournamentConfigItem::RewardTierConfig;
    struct Flight {  // the group in which a player is ranked, and its rewards
        std::optional<int> index;
        std::optional<RewardTier> tier;
    };
    virtual std::optional<Flight> getFlight(DivisionType division, int cohortTier,
                                            const TournamentConfigItem& tournament) const = 0;
};

}
