/*
 * Declares what client and server say to each other about accounts: parameters and result of each
 * command, with a describe that names their fields. Commands that look alike share their structs
 * by inheritance or an alias, yet each stays a type of its own, because the server chooses the
 * handler by the type. The two requests at the end are different: they are addressed by a path and
 * take credentials or an identity as they are.
 */
#pragma once
#include "account/AccountVerification.h"
#include "account/AuthCredentials.h"
#include "net/services/RequestServiceApi.h"

// The commands by which accounts are secured, recovered, linked and deleted. If one fails, the result says why: its
// code is the name of an AccountVerificationCode.
namespace Game {

// The common shape of the two commands that have a code sent. The server answers both with the
// same function, which is why they share these structs.
struct PhoneNumberCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string phoneNumber;  // with the country's prefix, without blanks
        static void describe(auto& f) { f("phoneNumber", &Params::phoneNumber); }
    };
    struct Result {
        // Stays false in a refusal, where only the exception is set.
        bool success = false;
        Instant expireTime{};  // when the code that was sent expires
        std::optional<ServiceException> exception{};
        static void describe(auto& f) {
            f("success", &Result::success), f("expireTime", &Result::expireTime), f("exception", &Result::exception);
        }
    };
};
// Empty, but needed as a type: it tells the server for which purpose the number was sent.
struct StartAccountVerificationCommand : PhoneNumberCommand {};
struct StartAccountRecoveryCommand : PhoneNumberCommand {};

struct CompleteAccountVerificationCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        // A text and not a number, because codes may begin with zeros.
        std::string code;
        static void describe(auto& f) { f("code", &Params::code); }
    };
    struct Result {
        std::optional<ServiceException> exception{};
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
};
// Inherits the parameters. Its own Result hides the inherited one, since a recovery also has to
// hand over a token.
struct CompleteAccountRecoveryCommand : CompleteAccountVerificationCommand {
    struct Result {
        // Signs the client in to the recovered account as a guest. Empty if the recovery was
        // refused.
        std::string recoveredGuestToken;
        std::optional<ServiceException> exception{};
        static void describe(auto& f) {
            f("recoveredGuestToken", &Result::recoveredGuestToken), f("exception", &Result::exception);
        }
    };
};
// Has no parameters: the server takes the number from the player's account.
struct UnverifyAccountCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Result {
        bool success = false;
        std::optional<ServiceException> exception{};
        static void describe(auto& f) { f("success", &Result::success), f("exception", &Result::exception); }
    };
};

// The only one here that is a Question and not a Report.
struct CheckNetworkIdentityCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        SNID networkId{};
        std::string networkUserId;
        static void describe(auto& f) {
            f("networkId", &Params::networkId), f("networkUserId", &Params::networkUserId);
        }
    };
    struct Result {
        bool available = false;
        static void describe(auto& f) { f("available", &Result::available); }
    };
};
struct ConnectToNetworkCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        AuthCredentials connectCredentials;
        static void describe(auto& f) { f("connectCredentials", &Params::connectCredentials); }
    };
    using Result = CompleteAccountVerificationCommand::Result;
};

struct UpgradeTokenRequest : ServiceRequest {  // exchanges the network's token for one of the game server
    static constexpr std::string_view path = "/api/auth/upgradeToken";
    using Params = AuthCredentials;
    using Result = AuthCredentials;
};
// Takes an identity without any token for it. AuthService therefore sends it only where TestLogins
// allow it.
struct GenerateTestJwtRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/auth/generateTestJwt";
    using Params = NetworkIdentity;
    using Result = AuthCredentials;
};

}
