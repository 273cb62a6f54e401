#pragma once
#include "features/clubs/GuildMessage.h"
#include "models/GuildSeasonConfig.h"

// Clubs that players form. The code calls them guilds, as the server does. All functions here work with what the server
// has sent, and do not ask it again.
namespace Game {

enum class GuildJoinMode { PUBLIC, PRIVATE, CLOSED };  // at once, by asking, or by invitation

inline constexpr GuildSeasonTitle allGuildSeasonTitles[] = {
    GuildSeasonTitle::FIRST_H2H,          GuildSeasonTitle::HIGHEST_H2H,  GuildSeasonTitle::FIRST_TOURNAMENT,
    GuildSeasonTitle::HIGHEST_TOURNAMENT, GuildSeasonTitle::FIRST_BATTLE, GuildSeasonTitle::HIGHEST_BATTLE};
GuildPointsCategory categoryOf(GuildSeasonTitle title);  // whose points decide on the title

// A club as its members and visitors see it.
struct GuildInfo {
    enum class PointsSpecialization {
        TripleThreat,
        TournamentSpecialist,
        BattleSpecialist,
        H2HSpecialist,
        BenchWarmer
    };
    struct GuildMember {
        std::string userId;
        GuildRole role{};

        bool canInviteMembers() const { return role >= GuildRole::VICE_CAPTAIN; }
        bool canAcceptJoinRequests() const { return role >= GuildRole::VICE_CAPTAIN; }
        bool canKickMember() const { return role >= GuildRole::VICE_CAPTAIN; }
        bool canSendClubMessages() const { return role >= GuildRole::VICE_CAPTAIN; }
        bool canChangeMemberRole() const { return role >= GuildRole::CAPTAIN; }
        bool canEditClubSettings() const { return role == GuildRole::PRESIDENT; }
        // Officers decide about members below them, and give roles below their own. Only the president hands over the own.
        bool mayKick(const GuildMember& other) const { return canKickMember() && other.role < role; }
        bool mayGive(GuildRole newRole, const GuildMember& other) const {
            return canChangeMemberRole() && other.role < role && (newRole < role || role == GuildRole::PRESIDENT);
        }
        static void describe(Fields<GuildMember>& f);
    };
    struct PendingMembership {  // an application or an invitation
        std::string userId;
        Instant expiresAt{};
        static void describe(Fields<PendingMembership>& f);
    };
    using Points = Map<GuildPointsCategory, int>;
    struct TimeSeriesScoreData {  // what was earned from this time until the next window
        Instant startTime{};
        Map<std::string, Points> userScores;
        static void describe(Fields<TimeSeriesScoreData>& f);
    };
    struct TitleAward {
        Instant timestamp{};
        std::string userId;
        static void describe(Fields<TitleAward>& f);
    };
    struct CohortData {  // the clubs that it competes with after the regular season
        std::string guildSeasonCohortId;
        GuildSeasonDivision division{};
        Map<GuildSeasonStage, int> stageRanks;
        int maxTrophyRank = 0;  // the last rank that wins a trophy
        static void describe(Fields<CohortData>& f);
    };
    struct GuildSeasonInstance {
        std::string guildSeasonId;
        std::optional<GuildSeasonStage> stagesProcessedThrough;  // none before the first one is over
        Map<GuildSeasonStage, std::vector<TimeSeriesScoreData>> seasonScores;
        Map<GuildSeasonTitle, TitleAward> titles;
        GuildSeasonDivision division{};
        std::optional<CohortData> cohortData;
        std::optional<Instant> seasonEnd;
        std::string idBase;  // names the season's texts: the id without its running number

        template <class S, class C, class U>
        int getPoints(S isStage, C isCategory, U isUser) const {
            int sum = 0;
            eachScore(isStage, isCategory, [&](const std::string& userId, int points) {
                if (isUser(userId)) sum += points;
            });
            return sum;
        }
        // Everybody who has a score there, even one of 0 points.
        template <class S, class C>
        Map<std::string, int> getPointsPerUser(S isStage, C isCategory) const {
            Map<std::string, int> points;
            eachScore(isStage, isCategory, [&](const std::string& userId, int more) { points[userId] += more; });
            return points;
        }
        int getClubPointsForUser(const std::string& userId) const;
        int getPointsForUser(const std::string& userId, GuildPointsCategory category) const;
        int getTotalClubPoints() const;
        int getStagePoints(GuildSeasonStage stage) const;
        int getTitlePointsForUser(const std::string& userId, GuildSeasonTitle title) const;
        // None when nobody has more than 0 points.
        std::optional<std::pair<std::string, int>> getHighestUserScoreByCategory(GuildPointsCategory category) const;
        std::optional<std::string> getTitleLeader(GuildSeasonTitle title) const;
        Map<GuildSeasonTitle, bool> getTitlesForUser(const std::string& userId) const;  // true for the user's own
        // Members with no more points than the threshold count as bench warmers. Points from missions and small games
        // make nobody a specialist.
        PointsSpecialization getPointsSpecializationForUser(const std::string& userId, int benchWarmerThreshold) const;
        std::string localizedSeasonTitle() const;

        void afterRead();
        static void describe(Fields<GuildSeasonInstance>& f);

    private:
        template <class S, class C, class F>
        void eachScore(S isStage, C isCategory, F see) const {
            for (auto& [stage, windows] : seasonScores)
                if (isStage(stage))
                    for (auto& window : windows)
                        for (auto& [userId, scores] : window.userScores)
                            for (auto& [category, points] : scores)
                                if (isCategory(category)) see(userId, points);
        }
    };

    std::string id, name, description;
    GuildJoinMode joinMode{};
    std::vector<GuildMember> members;
    int minimumJoinDivisionId = 0;
    Instant createdTime{}, lastActivity{};
    Map<std::string, GuildSeasonInstance> completedSeasons;  // the latest one last
    std::optional<GuildSeasonInstance> activeSeason;
    std::vector<PendingMembership> applications, invitations;
    std::vector<std::shared_ptr<GuildMessageBase>> messages;
    GuildSeasonDivision lastSeasonDivision{};
    std::string logo, pendingLogo;  // addresses; the second one is not approved yet, and mostly empty
    std::string location;           // its flag is Images/flags/location-<location>
    std::string chatChannelId;
    std::vector<GuildMember> formerMembers;
    std::vector<std::string> kickedMembers;

    const GuildSeasonInstance* getGuildSeasonInstance(const std::string& seasonId) const;  // or none
    int getActiveSeasonPointsForUser(const std::string& userId, std::optional<GuildSeasonStage> stage = {}) const;
    int getSpecifiedSeasonPointsForUser(const std::string& userId, const std::string& seasonId) const;
    int getAllSeasonPointsForUser(const std::string& userId) const;
    PointsSpecialization getActiveSeasonSpecializationForUser(const std::string& userId,
                                                              int benchWarmerThreshold) const;
    Map<GuildSeasonTitle, int> getAllTitleCountsForUser(const std::string& userId) const;  // always all six
    const GuildMember* findMember(const std::string& userId) const;                        // or none
    GuildRole getGuildMemberRole(const std::string& userId) const;                         // a stranger is a MEMBER
    bool isUserMembershipPending(const std::string& userId) const;                         // has applied, or is invited
    static void describe(Fields<GuildInfo>& f);
};
using GuildInfoPointer = std::shared_ptr<const GuildInfo>;

// The part of a season's id in front of "_***_". It names the season without its number.
std::string guildSeasonBase(const std::string& seasonId);

}
