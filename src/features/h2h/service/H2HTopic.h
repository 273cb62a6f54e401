/*
 * Defines the messages and commands for joining, cancelling and repeating a match, for inviting a
 * friend and for setting tour values. The messages build on ApplicationMessage and list its fields
 * before their own. The commands instead pair a Params type, which is sent, with a Result type,
 * which the promise of runCommand delivers.
 */
#pragma once
#include "core/Failures.h"
#include "core/events/EventBus.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/matches/MatchInfo.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other to bring two players together.
namespace Game {

struct H2HTopic {
    static constexpr std::string_view id = "h2h";
};

// Asks for one of three things: a match of a tour, the match of a friend's lobby, or a finished match once more.
struct JoinH2HMatchRequest : ApplicationMessage {
    // matchIdForRematch names the finished match and userLobbyId the friend's lobby. They are
    // optional because no single kind of request needs all three.
    std::optional<std::string> matchConfigId, matchIdForRematch, userLobbyId;
    bool allowBot = false;
    CurrencyType currencyType{};  // that the entry is paid in
    bool usingMasteryPin = false;
    static void describe(Fields<JoinH2HMatchRequest>& f) {
        f.inherit<ApplicationMessage>();
        using Request = JoinH2HMatchRequest;
        // A new field needs an entry here too, or whatever goes by describe will not know of it.
        f("matchConfigId", &Request::matchConfigId), f("allowBot", &Request::allowBot);
        f("matchIdForRematch", &Request::matchIdForRematch), f("userLobbyId", &Request::userLobbyId);
        f("currencyType", &Request::currencyType), f("usingMasteryPin", &Request::usingMasteryPin);
    }
};
// Brings either a match or an exception, so matchInfo can be null. The service keeps a requestId
// with its waiting join as well.
struct JoinH2HMatchResponse : ApplicationMessage {
    std::string requestId;
    std::shared_ptr<MatchInfo> matchInfo;  // or else:
    std::optional<ServiceException> exception;
    static void describe(Fields<JoinH2HMatchResponse>& f) {
        f.inherit<ApplicationMessage>();
        f("requestId", &JoinH2HMatchResponse::requestId), f("matchInfo", &JoinH2HMatchResponse::matchInfo);
        f("exception", &JoinH2HMatchResponse::exception);
    }
};
// Has no field to say which request is meant; the service keeps at most one waiting.
struct CancelH2HMatchRequest : ApplicationMessage {
    static void describe(Fields<CancelH2HMatchRequest>& f) { f.inherit<ApplicationMessage>(); }
};
struct RejectH2HRematchMatchRequest : ApplicationMessage {
    std::string matchId;
    static void describe(Fields<RejectH2HRematchMatchRequest>& f) {
        f.inherit<ApplicationMessage>();
        f("matchId", &RejectH2HRematchMatchRequest::matchId);
    }
};

// What the other one says to another match.
struct H2HOpponentRematchStatusMessage : ApplicationMessage {
    enum class Status { ACCEPTED, REJECTED };
    std::string matchId, userId;
    // Starts as ACCEPTED, the first enumerator, so a refusal has to be set expressly.
    Status status{};
    static void describe(Fields<H2HOpponentRematchStatusMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("matchId", &H2HOpponentRematchStatusMessage::matchId);
        f("userId", &H2HOpponentRematchStatusMessage::userId);
        f("status", &H2HOpponentRematchStatusMessage::status);
    }
};
struct H2HOpponentRematchStatusEvent : EventBase {
    explicit H2HOpponentRematchStatusEvent(H2HOpponentRematchStatusMessage message)
        : rematchStatusMessage(std::move(message)) {}
    H2HOpponentRematchStatusMessage rematchStatusMessage;
};

// The userLobbyId of the result is the kind of id that JoinH2HMatchRequest takes to enter a
// friend's lobby.
struct InitiateFriendMatchCommand : ClientCommand {
    struct Params {
        std::string matchConfigId, friendUserId;
        CurrencyPrice entryCost;
        static void describe(auto& f) {
            f("matchConfigId", &Params::matchConfigId), f("friendUserId", &Params::friendUserId);
            f("entryCost", &Params::entryCost);
        }
    };
    struct Result {
        std::string userLobbyId;
        static void describe(auto& f) { f("userLobbyId", &Result::userLobbyId); }
    };
};

// For testers.
struct SetTourValueCommand : ClientCommand {
    // Keep the order of these fields: debugSetTourValuesCommand fills them by position.
    struct Params {
        int tour = 0;
        // Empty means that no value was given, which is not the same as 0.
        std::optional<int> trophies;
        std::optional<std::int64_t> coinsEarned;
        bool resetAll = false;
        static void describe(auto& f) {
            f("tour", &Params::tour), f("trophies", &Params::trophies), f("coinsEarned", &Params::coinsEarned);
            f("resetAll", &Params::resetAll);
        }
    };
    struct Result {
        // Null counts as a failure in setTourValues; otherwise the player's document becomes this
        // very object.
        std::shared_ptr<H2HUserData> updatedH2HUserData;
        static void describe(auto& f) { f("updatedH2HUserData", &Result::updatedH2HUserData); }
    };
};

}
