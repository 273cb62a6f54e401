#pragma once
#include "account/AccountVerification.h"
#include "account/UserServiceApi.h"
#include "net/commands/ClientCommand.h"
#include "net/services/RequestServiceApi.h"

namespace Game {

// The messages between the client and the server about the player's document.
// What the player has to accept before they can go on: none, or the terms and the privacy policy.
enum class TargetedAdsConsentCode { None, Basic, TargetedAds, TargetedAdsCCPA };

struct UserLoginCommand : ClientCommand {
    struct Params {
        std::optional<std::string> referralCode;
        static void describe(auto& f) { f("referralCode", &Params::referralCode); }
    };
    struct Result {
        std::shared_ptr<User> user;
        std::shared_ptr<UserNotificationData> userNotificationData;
        std::int64_t maintenanceWindowId = 0;
        AccountVerificationCode accountVerificationStatus{};
        bool isNewUser = false, resetCache = false, forcingFtueMatchId = false;
        TargetedAdsConsentCode targetedAdsConsentCode{};
        static void describe(auto& f) {
            f("user", &Result::user), f("userNotificationData", &Result::userNotificationData);
            f("maintenanceWindowId", &Result::maintenanceWindowId);
            f("accountVerificationStatus", &Result::accountVerificationStatus);
            f("isNewUser", &Result::isNewUser), f("resetCache", &Result::resetCache);
            f("targetedAdsConsentCode", &Result::targetedAdsConsentCode);
            f("forcingFtueMatchId", &Result::forcingFtueMatchId);
        }
    };
};

struct UserSummaryCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::vector<std::string> userIds;
        static void describe(auto& f) { f("userIds", &Params::userIds); }
    };
    struct Result {
        Map<std::string, UserSummary> userSummaries;
        static void describe(auto& f) { f("userSummaries", &Result::userSummaries); }
    };
};

struct UpdateClientSettingsCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::shared_ptr<GlobalSettings> settings;
        static void describe(auto& f) { f("settings", &Params::settings); }
    };
};

struct UpdateTargetedAdsConsentStateCommand : ClientCommand {
    static constexpr bool goesAtOnce = true;  // the latest choice counts
    struct Params {
        bool allow = false, hasSeenGDPRModal = false;
        static void describe(auto& f) { f("allow", &Params::allow), f("hasSeenGDPRModal", &Params::hasSeenGDPRModal); }
    };
};

struct GameStatesRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/user/gameStates";
    struct Params {
        std::vector<NetworkIdentity> networkIdentities;
        static void describe(auto& f) { f("networkIdentities", &Params::networkIdentities); }
    };
    struct Result {
        std::vector<UserGameState> userGameStates;
        static void describe(auto& f) { f("userGameStates", &Result::userGameStates); }
    };
};

// Messages about changes to the player's document that no command of the client has caused.
struct UserTopic {
    static constexpr std::string_view id = "user";
};
struct UserStateUpdatedMessage : ApplicationMessage {
    std::shared_ptr<SidebandData> sideband;
    static void describe(Fields<UserStateUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("sideband", &UserStateUpdatedMessage::sideband);
    }
};

// For testers: deletes the player's account, as the settings do. It does nothing for other players.
struct ResetUserCommand : ClientCommand {};

// Asks for a longer-lasting token that a social network has given this player. No screen uses it.
struct GetFacebookAuthTokenCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::string extendedToken;
        std::optional<Instant> expires;
        static void describe(auto& f) { f("extendedToken", &Result::extendedToken), f("expires", &Result::expires); }
    };
};

}
