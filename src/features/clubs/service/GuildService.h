/*
 * Puts club data, membership changes, leaderboards and season rules behind one interface, with
 * most answers given as a Promise. Score snapshots and sprites are read straight from caches kept
 * in this object, while the club limits and the creation cost fall back to fixed numbers until
 * game data supplies them. Whether the player is in a club is worked out from the active club id
 * at the time of asking, not kept in a flag. The cache pointers start out null and the getters
 * below use them unchecked, so they must be filled before the first call.
 */
#pragma once
#include "core/cache/GenericCache.h"
#include "core/events/EventHub.h"
#include "features/clubs/GuildServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// Declaring the names is enough here because the class only holds references to them; a source
// file that calls them needs their full headers.
class SocialUserServiceApi;
class UserServiceApi;

// Callers such as the member list ask for GuildServiceApi rather than this class, so a change to a
// signature has to be made in that interface too.
class GuildService final : public Object, public GuildServiceApi {
public:
    // Why somebody cannot be invited, as the server names it.
    enum class InviteErrorCode {
        GUILD_FULL,
        GUILD_AT_MAX_INVITATIONS,
        PERMISSION_DENIED,
        USER_DISABLED_INVITATIONS,
        USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT
    };

    // Takes no services as arguments, yet the class has three reference members, so each must be
    // bound in the initializer list, and the services must exist by then.
    GuildService();

    Promise<> checkGuildName(const std::string& name) override;
    Promise<std::string> createGuild(const GuildSettings& settings) override;
    Promise<> leaveGuild(const std::string& guildId) override;
    Promise<std::vector<GuildSummary>> getOpenGuilds(const GuildSearchParams& terms) override;
    Promise<GuildInfoPointer> joinGuild(const std::string& guildId) override;
    Promise<> submitGuildApplication(const std::string& guildId) override;

    Promise<GuildInfoPointer> getGuildInfo(const std::string& guildId) override;
    Promise<GuildSummary> getGuildSummary(const std::string& guildId) override;
    Promise<SeasonConfig> getGuildSeasonConfigWithGuildSeasonId(const std::string& seasonId) override;
    Promise<SeasonConfig> getGuildSeasonConfigWithGuildId(const std::string& guildId) override;
    Promise<std::vector<SeasonScoreSnapshot>> getSeasonScoreSnapshots(const std::string& seasonId) override {
        return guildSeasonAverageScoresCache->get(seasonId);
    }
    Promise<SpritePointer> getGuildChallengeSprite(GuildSeasonTitle title) override {
        // The title itself is the cache key, so no text id has to be built by the caller.
        return guildTitleSpriteCache->get(title);
    }
    Promise<SpritePointer> getGuildBannerSprite(GuildSeasonDivision division) override {
        // Banners and trophies have caches of the same type and key, so mixing the two up would
        // compile and simply show the wrong picture.
        return guildBannerSpriteCache->get(division);
    }
    Promise<SpritePointer> getGuildTrophySprite(GuildSeasonDivision division) override {
        return guildTrophySpriteCache->get(division);
    }
    Promise<std::optional<UserGuildSummary>> getUserGuildSummary(const std::string& userId) override;

    Promise<> updateGuildMemberRole(const std::string& userId, GuildRole newRole) override;
    Promise<> kickGuildMember(const std::string& userId) override;
    Promise<bool> inviteToGuild(const std::string& userId) override;
    Promise<> resolveGuildInvitation(const std::string& guildId, bool accepted) override;
    Promise<> resolveGuildApplication(const std::string& userId, bool accepted) override;
    Promise<> modifyGuildSettings(const GuildSettings& settings) override;
    Promise<> sendGuildMessage(const std::string& text) override;
    Promise<> dismissGuildMessage(const std::string& messageId) override;

    void saveGuildSnapshot(const GuildInfo* guild) override;
    std::optional<GuildSnapshot> getGuildSnapshot() const override;

    Promise<std::string> getGuildSeasonId() override;
    Promise<std::vector<GuildSeasonCohort::LeaderboardEntry>> getGuildSeasonCohortLeaderboard(
        const std::string& cohortId, GuildSeasonStage stage) override;
    Promise<GuildSeasonCohortInfo> getGuildSeasonCohortInfo(const std::string& cohortId) override;
    Promise<std::vector<GuildLeaderboardEntry>> getGuildLeaderboardEntries(
        LeaderboardScope scope, const std::string& seasonId, const std::vector<std::string>& guildIds) override;
    Promise<GuildLeaderboardResult> getGuildLeaderboard(LeaderboardScope scope, const std::string& seasonId,
                                                        const std::string& guildId) override;
    Promise<GuildLeaderboardResult> getGuildDivisionLeaderboard(const std::string& seasonId,
                                                                GuildSeasonDivision division,
                                                                const std::string& guildId) override;

    // Looks only at the start of the id, with case counting: "bot:12" is a bot club, while
    // "Bot:12", "12" and an empty id are not. It needs no loaded data.
    bool isBotClub(const std::string& guildId) const override { return guildId.starts_with("bot:"); }
    bool isUserInGuild() const override { return !activeGuild().empty(); }
    // Before the game data is there, older figures hold than those that are usual in it.
    int getGuildCreateCost() const override { return guildCreateCost.value_or(25); }
    int getGuildMaxMembers() const override { return guildMaxMembers.value_or(35); }
    // rowsOfClub hands this number on when it asks for a member's specialization, so rows built
    // before the game data arrives use 50.
    int getGuildBenchWarmerThreshold() const override { return guildBenchWarmerThreshold.value_or(50); }

    // GuildSeasonRules.cpp
    Promise<bool> hasMissedStage(const Season& season, GuildSeasonStage currentStage) override;
    bool hasStageProcessedThrough(GuildSeasonStage target, const Season* season) const override;
    // Unlike the check above, which answers at once from a Season the caller has, this one starts
    // from a club id and answers through a Promise.
    Promise<bool> hasActiveStageProcessedThrough(GuildSeasonStage target, const std::string& guildId) override;
    GuildSeasonBonusDivision getBonusDivision(GuildSeasonDivision division) const override;
    std::string getSeasonStageIdFromDebugId(const std::string& seasonId) const override;
    Promise<int> getUserGuildSeasonPoints(DivisionType division, int rank, GameType gameType,
                                          std::optional<int> multiplier, const Boosts& boosts) override;
    Promise<bool> hasAnyClubPointsForGameType(DivisionType division, GameType gameType,
                                              std::optional<int> multiplier) override;
    std::optional<int> computeTournamentGuildPointsMultipliers(
        const TournamentConfigItem::DivisionConfig* selectedDivision) const override;
    std::optional<Flight> getFlight(DivisionType division, int cohortTier,
                                    const TournamentConfigItem& tournament) const override;

private:
    // Command appears only through its nested types, so it cannot be deduced and the caller has to
    // name it. The whole Result comes back.
    template <class Command>
    Promise<typename Command::Result> ask(const typename Command::Params& params);
    // The member pointer picks one field of the Result, and Value is deduced from it: naming the
    // Command and passing a pointer to a string field gives a Promise of a string.
    template <class Command, class Value>
    Promise<Value> ask(const typename Command::Params& params, Value Command::Result::*value);
    // The chosen Result field also sets the type the cache holds, so a cache member and the field
    // named for it must agree in type. Keys are strings here.
    template <class Command, class Value>
    std::unique_ptr<ICache<std::string, Value>> cacheOf(Value Command::Result::*value, int mostEntries,
                                                        std::optional<Duration> lifetime);
    // Kind stands only in the return type and must be named by the caller. It lets one helper
    // serve caches keyed by title as well as by division.
    template <class Kind>
    std::unique_ptr<ICache<Kind, SpritePointer>> picturesOf(const char* prefix);
    std::unique_ptr<ICache<std::string, GuildSummary>> summaries();

    std::string activeGuild() const;  // empty without one
    void forgetMyself();
    void handleSidebandData(const SidebandDataUpdatedEvent& event);
    void handleGlobalGameDataEvent(const GlobalGameDataEvent& event);
    void handleUpdatedGuildData(const GuildData& guild);
    // The division is optional because, of the two public leaderboard calls that return this
    // result, only one takes a division.
    Promise<GuildLeaderboardResult> runGetGuildLeaderboardCommand(LeaderboardScope scope, const std::string& seasonId,
                                                                  std::optional<GuildSeasonDivision> division,
                                                                  const std::string& guildId);

    // References cannot be bound anew, so these services have to outlive this object.
    ConnectionServiceApi& connection;
    UserServiceApi& userService;
    SocialUserServiceApi& socialUserService;

    // Copies of the pointer share one GuildInfo, so a change made through one is seen by the other
    // holders, and the object lives on while somebody still holds it.
    std::unique_ptr<ICache<std::string, std::shared_ptr<GuildInfo>>> guildInfoCache;
    std::unique_ptr<ICache<std::string, GuildSummary>> guildSummaryCache;
    std::unique_ptr<ICache<std::string, std::shared_ptr<GuildSeasonConfig>>> guildSeasonConfigCache;
    std::unique_ptr<ICache<std::string, std::vector<SeasonScoreSnapshot>>> guildSeasonAverageScoresCache;
    std::unique_ptr<ICache<GuildSeasonTitle, SpritePointer>> guildTitleSpriteCache;
    std::unique_ptr<ICache<GuildSeasonDivision, SpritePointer>> guildTrophySpriteCache, guildBannerSpriteCache;

    std::optional<int> guildBenchWarmerThreshold, guildMaxMembers, guildCreateCost;  // until the game data is there
    // The event is sent with empty braces and so carries no news of its own; a listener has to ask
    // the service for the current state.
    Published<GuildUserDataUpdatedEvent> guildUserDataUpdated{[](auto& tell) { tell({}); }};
    Published<UserGuildUpdatedEvent> userGuildUpdated{[](auto& tell) { tell({}); }};
};

}
