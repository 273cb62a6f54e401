#pragma once
#include "models/UserSummary.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct GetCurrentSocialUserInfoCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::optional<SocialUserInfo> socialUser;
        NetworkIdentity networkIdentity;
        static void describe(Fields<Result>& f);
    };
};
struct GetSocialUserInfoCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::vector<std::string> userIds;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        Map<std::string, SocialUserInfo> socialUsers;  // without unknown users
        static void describe(Fields<Result>& f);
    };
};

struct UpdateUserNameCommand : ClientCommand {
    struct Params {
        std::string name;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        std::optional<ServiceException> exception;
        std::optional<SocialUserInfo> updatedSocialInfo;
        NetworkIdentity networkIdentity;
        static void describe(Fields<Result>& f);
    };
};
struct UpdateUserProfileImageCommand : ClientCommand {
    struct Params {
        std::optional<std::string> pngBytes;  // base64 on the wire
        std::optional<std::string> stockImage;

        Json writtenBytes() const;
        void readBytes(const Json& text);  // throws std::runtime_error when it is not base64
        static void describe(Fields<Params>& f);
    };
    using Result = UpdateUserNameCommand::Result;
};

struct GetFriendUserIdsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        SNID snid{};
        std::vector<std::string> friendNetworkUserIds;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        Map<std::string, std::string> friendUserIds;
        static void describe(Fields<Result>& f);
    };
};

}
