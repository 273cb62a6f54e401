/*
 * Defines the commands that a client sends about invitations and matches, and the messages that
 * come back without being asked for. A command carries Params and may name a Result; describe
 * lists their fields under the names used in the data. After a StartMatchSubscriptionCommand, a
 * match's events arrive in MatchEventsMessage, while the player's own actions go out in
 * ProcessUserMatchActionCommand.
 */
#pragma once
#include "features/matches/MatchServiceApi.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about matches of any kind.
namespace Game {

// --- a friend's invitation

struct DeferMatchInviteCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string userLobbyId, gameState;
        static void describe(auto& f) { f("userLobbyId", &Params::userLobbyId), f("gameState", &Params::gameState); }
    };
};
struct RejectUserLobbyInviteCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string userLobbyId;
        static void describe(auto& f) { f("userLobbyId", &Params::userLobbyId); }
    };
};

struct MatchTopic {
    static constexpr std::string_view id = "match";
};
// Carries whole lobbies, whereas the two commands above answer with no more than a lobby's id.
struct UserLobbyInvitesReceivedMessage : ApplicationMessage {
    std::vector<std::shared_ptr<UserLobby>> userLobbies;
    static void describe(Fields<UserLobbyInvitesReceivedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("userLobbies", &UserLobbyInvitesReceivedMessage::userLobbies);
    }
};
struct UserLobbyUpdatedMessage : ApplicationMessage {
    std::shared_ptr<UserLobby> userLobby;
    static void describe(Fields<UserLobbyUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("userLobby", &UserLobbyUpdatedMessage::userLobby);
    }
};

// --- the matches themselves

struct MatchCommand : ClientCommand {
    struct Params {
        std::string matchId;
        static void describe(auto& f) { f("matchId", &Params::matchId); }
    };
};
struct MatchSubscriptionCommand : MatchCommand {
    static constexpr Kind kind = Report;
    struct Result {
        bool processed = false;
        static void describe(auto& f) { f("processed", &Result::processed); }
    };
};
struct StartMatchSubscriptionCommand : MatchSubscriptionCommand {};  // events come from here on, the earlier ones first
struct StopMatchSubscriptionCommand : MatchSubscriptionCommand {};
// Asks for the match itself, so its Result is the MatchInfo model and needs no struct of its own.
struct GetMatchInfoCommand : MatchCommand {
    static constexpr Kind kind = Question;
    using Result = MatchInfo;
};

struct ProcessUserMatchActionCommand : ClientCommand {
    struct Params {
        std::shared_ptr<UserMatchAction> action;
        static void describe(auto& f) { f("action", &Params::action); }
    };
    // The action decides at run time through its virtual function: a UserShotTakenAction is
    // persistent, a UserShotReadyAction is not. Without an action the answer is false.
    static bool isPersistent(const Params& params) { return params.action && params.action->isPersistent(); }
    static constexpr bool goesAtOnce = true;
};

struct MatchEventsMessage : ApplicationMessage {
    // As the list can mix matches, a receiver has to look at the matchId of each event.
    std::vector<std::shared_ptr<MatchEvent>> events;  // of any matches that the player listens to
    static void describe(Fields<MatchEventsMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("events", &MatchEventsMessage::events);
    }
};

}
