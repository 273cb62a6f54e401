#pragma once
#include "models/GameDataVocabulary.h"
#include "models/GuildSeasonConfig.h"
#include "models/Model.h"

// Clubs that players form. The code calls them guilds, as the server does. All functions here work with what the server
// has sent, and do not ask it again.
namespace Game {

// Messages on a club's board, and those that members and former members find among their own. A client leaves out kinds
// that it does not know.
struct GuildMessageBase {
    std::string id;  // to take it down
    Instant expiresAt{}, sendTime{};
    virtual ~GuildMessageBase() = default;
    static void describe(auto& f) {
        f("id", &GuildMessageBase::id), f("expiresAt", &GuildMessageBase::expiresAt);
        f("sendTime", &GuildMessageBase::sendTime);
    }
};
struct GuildMessage : GuildMessageBase {  // written by a member
    std::string senderId, messageBody;
    static void describe(auto& f) {
        GuildMessageBase::describe(f);
        f("senderId", &GuildMessage::senderId), f("messageBody", &GuildMessage::messageBody);
    }
};
struct GuildApplicationMessage : GuildMessageBase {
    std::string applicantId;
    static void describe(auto& f) {
        GuildMessageBase::describe(f), f("applicantId", &GuildApplicationMessage::applicantId);
    }
};
struct GuildInvitationMessage : GuildMessageBase {
    std::string invitedUserId;
    static void describe(auto& f) {
        GuildMessageBase::describe(f), f("invitedUserId", &GuildInvitationMessage::invitedUserId);
    }
};
struct GuildUserKickMessage : GuildMessageBase {  // to a member who was sent away
    std::string guildId, kickingMemberId;
    GuildRole kickingMemberRole{};
    static void describe(auto& f) {
        GuildMessageBase::describe(f);
        f("guildId", &GuildUserKickMessage::guildId), f("kickingMemberId", &GuildUserKickMessage::kickingMemberId);
        f("kickingMemberRole", &GuildUserKickMessage::kickingMemberRole);
    }
};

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
        // Officers decide about members below them, and give roles below their own. Only the president gives theirs away.
        bool mayKick(const GuildMember& other) const { return canKickMember() && other.role < role; }
        bool mayGive(GuildRole newRole, const GuildMember& other) const {
            return canChangeMemberRole() && other.role < role && (newRole < role || role == GuildRole::PRESIDENT);
        }
        static void describe(auto& f) { f("userId", &GuildMember::userId), f("role", &GuildMember::role); }
    };
    struct PendingMembership {  // an application or an invitation
        std::string userId;
        Instant expiresAt{};
        static void describe(auto& f) {
            f("userId", &PendingMembership::userId), f("expiresAt", &PendingMembership::expiresAt);
        }
    };
    using Points = Map<GuildPointsCategory, int>;
    struct TimeSeriesScoreData {  // what was earned from this time until the next window
        Instant startTime{};
        Map<std::string, Points> userScores;
        static void describe(auto& f) {
            f("startTime", &TimeSeriesScoreData::startTime), f("userScores", &TimeSeriesScoreData::userScores);
        }
    };
    struct TitleAward {
        Instant timestamp{};
        std::string userId;
        static void describe(auto& f) { f("timestamp", &TitleAward::timestamp), f("userId", &TitleAward::userId); }
    };
    struct CohortData {  // the clubs that it competes with after the regular season
        std::string guildSeasonCohortId;
        GuildSeasonDivision division{};
        Map<GuildSeasonStage, int> stageRanks;
        int maxTrophyRank = 0;  // the last rank that wins a trophy

        std::optional<int> lastRank() const;  // in the finals, or else in the playoffs
        bool hasTrophy() const;
        static void describe(auto& f) {
            f("guildSeasonCohortId", &CohortData::guildSeasonCohortId), f("division", &CohortData::division);
            f("stageRanks", &CohortData::stageRanks), f("maxTrophyRank", &CohortData::maxTrophyRank);
        }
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
    static void describe(auto& f) {
        using G = GuildInfo;
        f("id", &G::id), f("name", &G::name), f("description", &G::description), f("joinMode", &G::joinMode);
        f("members", &G::members), f("minimumJoinDivisionId", &G::minimumJoinDivisionId);
        f("createdTime", &G::createdTime), f("lastActivity", &G::lastActivity);
        f("completedSeasons", &G::completedSeasons), f("activeSeason", &G::activeSeason);
        f("applications", &G::applications), f("invitations", &G::invitations), f("messages", &G::messages);
        f("lastSeasonDivision", &G::lastSeasonDivision), f("logo", &G::logo), f("pendingLogo", &G::pendingLogo);
        f("location", &G::location), f("chatChannelId", &G::chatChannelId);
        f("formerMembers", &G::formerMembers), f("kickedMembers", &G::kickedMembers);
    }
};
using GuildInfoPointer = std::shared_ptr<const GuildInfo>;
int countTrophies(const Map<std::string, GuildInfo::GuildSeasonInstance>& seasons);

// The part of a season's id in front of "_***_". It names the season without its number.
std::string guildSeasonBase(const std::string& seasonId);
// The season points that a club's place in a battle brings each member who was in the last round, or 0.
int battleBonusOf(const GuildSeasonConfig::PointsConfig& points, int clubRank);

}
