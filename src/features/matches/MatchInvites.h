/*
 * Declares two commands and two messages as plain data, each naming its fields in describe. The
 * commands keep theirs in a nested Params and refer to a lobby by its id, while the messages bring
 * the lobbies themselves as shared objects.
 */
#pragma once
#include "features/matches/MatchServiceApi.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about a friend's invitation to a match.
namespace Game {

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
struct UserLobbyInvitesReceivedMessage : ApplicationMessage {
    std::vector<std::shared_ptr<UserLobby>> userLobbies;
    static void describe(Fields<UserLobbyInvitesReceivedMessage>& f) {
        // Takes in the base's fields before the message's own; without it, this description would
        // not mention them.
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

}
