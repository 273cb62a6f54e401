#pragma once
#include "account/AccountVerification.h"
#include "account/UserServiceApi.h"
#include "net/services/RequestServiceApi.h"

// The messages between the client and the server about the player's document.
namespace Game {

// What the player has to accept before they can go on: none, or the terms and the privacy policy.
enum class TargetedAdsConsentCode { None, Basic, TargetedAds, TargetedAdsCCPA };

struct UserLoginCommand : ClientCommand {
    struct Params {
        std::optional<std::string> referralCode;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        std::shared_ptr<User> user;
        std::shared_ptr<UserNotificationData> userNotificationData;
        std::int64_t maintenanceWindowId = 0;
        AccountVerificationCode accountVerificationStatus{};
        bool isNewUser = false, resetCache = false, forcingFtueMatchId = false;
        TargetedAdsConsentCode targetedAdsConsentCode{};
        static void describe(Fields<Result>& f);
    };
};

struct UserSummaryCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::vector<std::string> userIds;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        Map<std::string, UserSummary> userSummaries;
        static void describe(Fields<Result>& f);
    };
};

struct UpdateClientSettingsCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::shared_ptr<GlobalSettings> settings;
        static void describe(Fields<Params>& f);
    };
};

struct UpdateTargetedAdsConsentStateCommand : ClientCommand {
    struct Params {
        bool allow = false, hasSeenGDPRModal = false;
        static void describe(Fields<Params>& f);
    };
};

struct GameStatesRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/user/gameStates";
    struct Params {
        std::vector<NetworkIdentity> networkIdentities;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        std::vector<UserGameState> userGameStates;
        static void describe(Fields<Result>& f);
    };
};

// Messages about changes to the player's document that no command of the client has caused.
struct UserTopic {
    static constexpr std::string_view id = "user";
};
struct UserStateUpdatedMessage : ApplicationMessage {
    std::shared_ptr<SidebandData> sideband;
    static void describe(Fields<UserStateUpdatedMessage>& f);
};

}
