#pragma once
#include "features/clubs/GuildInfo.h"
#include "models/GlobalGameData.h"
#include "server/GameServer.h"

namespace Game {

// A club as the server stores it. Clubs of residents are worked out, and only stored once a player has changed them.
struct StoredClub {
    using Points = GuildInfo::Points;
    struct Member {
        std::string userId;
        GuildRole role{};
        Instant since{};  // what a resident earns counts from then on
        static void describe(auto& f) {
            f("userId", &Member::userId), f("role", &Member::role), f("since", &Member::since);
        }
    };
    struct Request {  // an application, or an invitation
        std::string userId;
        Instant expiresAt{};
        static void describe(auto& f) { f("userId", &Request::userId), f("expiresAt", &Request::expiresAt); }
    };
    // Something that will happen by itself, even if the server is not running then.
    struct Plan {
        enum class What {
            Arrival,            // a resident comes in, or asks to
            AnswerApplication,  // the club answers a player
            AnswerInvitation,   // a resident answers the club
            ApproveLogo,
            Welcome,  // somebody greets a new member
            Answer,   // somebody answers what a player has said; `text` is the occasion
            Chatter,  // somebody tells something
            Invite,   // a resident invites a player; `text` is the resident
        };
        What what{};
        Instant when{};
        std::string userId, text;
        static void describe(auto& f) {
            f("what", &Plan::what), f("when", &Plan::when), f("userId", &Plan::userId), f("text", &Plan::text);
        }
    };

    std::string id, name, description, location, language;
    std::string logo, pendingLogo;  // paths on this server
    GuildJoinMode joinMode{};
    int minimumDivisionId = 0;
    Instant founded{}, lastActivity{};
    std::vector<Member> members;
    std::vector<Member> formerMembers;  // who left with points of the present season
    std::vector<std::string> kickedMembers;
    std::vector<Request> applications, invitations;
    std::vector<std::shared_ptr<GuildMessageBase>> messages;
    int lastMessage = 0;

    int season = -1;  // the number of the season to which the next two belong
    // By window: what players have earned, and residents who have left. What residents earn as members is worked out.
    std::vector<Map<std::string, Points>> scores;
    Map<GuildSeasonTitle, GuildInfo::TitleAward> firsts;  // the first player to reach a title's points, and when
    // The same of another season. It goes on if the server has had a wrong clock in between.
    struct OtherSeason {
        int season = -1;
        std::vector<Map<std::string, Points>> scores;
        Map<GuildSeasonTitle, GuildInfo::TitleAward> firsts;
        static void describe(auto& f) {
            using S = OtherSeason;
            f("season", &S::season), f("scores", &S::scores), f("firsts", &S::firsts);
        }
    };
    OtherSeason other;
    Map<std::string, GuildInfo::GuildSeasonInstance> completedSeasons;

    std::vector<Plan> plans;
    int arrivals = 0;                // residents that have come by themselves, or asked to
    Map<std::string, Instant> said;  // in the last days: who said what in the chat

    Member* member(const std::string& userId);  // or none
    const Member* member(const std::string& userId) const { return const_cast<StoredClub*>(this)->member(userId); }
    const Member* president() const;  // the member with the highest role; none in an empty club
    void choosePresident();           // where nobody has that role; among equals, who has been there longest
    void plan(Plan::What what, Instant when, std::string userId = {}, std::string text = {});
    bool hasApplied(const std::string& userId) const;
    // These end a request, with its message on the board. False when there was none.
    bool endApplication(const std::string& userId);
    bool endInvitation(const std::string& userId);
    void beginSeason(int number);  // puts the points of the one before aside
    // Puts a message of this kind on the board.
    template <class Kind>
    Kind& post(Instant when, Duration lasts) {
        auto message = std::make_shared<Kind>();
        message->id = id + "-" + std::to_string(++lastMessage);
        message->sendTime = when, message->expiresAt = when + lasts;
        messages.push_back(message);
        return *message;
    }
    // For a player whose account has ended: the points stay, the name does not. False when the club did not have it.
    bool forget(const std::string& userId);
    std::string channel() const { return "chat-" + id; }
    void afterRead() { choosePresident(); }  // clubs that were stored before may have none
    static void describe(auto& f) {
        using C = StoredClub;
        f("id", &C::id), f("name", &C::name), f("description", &C::description), f("location", &C::location);
        f("language", &C::language), f("logo", &C::logo), f("pendingLogo", &C::pendingLogo);
        f("joinMode", &C::joinMode), f("minimumDivisionId", &C::minimumDivisionId), f("founded", &C::founded);
        f("lastActivity", &C::lastActivity), f("members", &C::members), f("formerMembers", &C::formerMembers);
        f("kickedMembers", &C::kickedMembers), f("applications", &C::applications);
        f("invitations", &C::invitations), f("messages", &C::messages), f("lastMessage", &C::lastMessage);
        f("season", &C::season), f("scores", &C::scores), f("firsts", &C::firsts), f("other", &C::other);
        f("completedSeasons", &C::completedSeasons), f("plans", &C::plans), f("arrivals", &C::arrivals);
        f("said", &C::said);
    }
};

std::string clubOfChannel(const std::string& channelId);  // empty when it is not a club's
std::string pathOf(const StockClubLogo& logo);            // on this server

}
