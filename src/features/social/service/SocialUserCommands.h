/*
 * Defines the questions and changes about social users that the client sends to the server. A
 * command pairs the Params that go out, where it has any, with the Result that comes back, and
 * describe ties their fields to the names in the message. The three lookups are marked as
 * questions, while the two profile changes go at once. Those two share one Result type, so the
 * service can handle both answers with the same code.
 */
#pragma once
#include "core/tasks/ZipUtils.h"
#include "models/UserSummary.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct GetCurrentSocialUserInfoCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        // May be unset, so check it before use; the identity next to it has no such unset state.
        std::optional<SocialUserInfo> socialUser;
        NetworkIdentity networkIdentity;
        static void describe(auto& f) {
            f("socialUser", &Result::socialUser), f("networkIdentity", &Result::networkIdentity);
        }
    };
};
struct GetSocialUserInfoCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::vector<std::string> userIds;
        static void describe(auto& f) { f("userIds", &Params::userIds); }
    };
    struct Result {
        // The key is the user id. The service copies it into the userId of the info before the
        // info is cached.
        Map<std::string, SocialUserInfo> socialUsers;  // without unknown users
        static void describe(auto& f) { f("socialUsers", &Result::socialUsers); }
    };
};

struct UpdateUserNameCommand : ClientCommand {
    static constexpr bool goesAtOnce = true;  // the latest choice counts
    struct Params {
        std::string name;
        static void describe(auto& f) { f("name", &Params::name); }
    };
    struct Result {
        // When this is set, the service throws its errorCode and reads none of the other fields.
        std::optional<ServiceException> exception;
        std::optional<SocialUserInfo> updatedSocialInfo;
        NetworkIdentity networkIdentity;
        static void describe(auto& f) {
            f("exception", &Result::exception), f("updatedSocialInfo", &Result::updatedSocialInfo);
            f("networkIdentity", &Result::networkIdentity);
        }
    };
};
struct UpdateUserProfileImageCommand : ClientCommand {
    static constexpr bool goesAtOnce = true;  // the latest choice counts
    struct Params {
        std::optional<std::string> pngBytes;  // base64 on the wire
        // The service leaves this or pngBytes unset when the text it was given is empty.
        std::optional<std::string> stockImage;

        Json writtenBytes() const { return pngBytes ? Json(ZipUtils::encodeBytesToString(*pngBytes)) : Json(); }
        void readBytes(const Json& text) {  // throws std::runtime_error when it is not base64
            if (!text.isNull()) pngBytes = ZipUtils::decodeStringToBytes(text.asText());
        }
        static void describe(auto& f) {
            // A property with two functions, since the member holds raw bytes and the message
            // needs text; binding the member directly would skip the conversion.
            f.property("pngBytes", &Params::writtenBytes, &Params::readBytes);
            f("stockImage", &Params::stockImage);
        }
    };
    using Result = UpdateUserNameCommand::Result;
};

struct GetFriendUserIdsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        // The braces give it a defined value even if the caller sets none.
        SNID snid{};
        std::vector<std::string> friendNetworkUserIds;
        static void describe(auto& f) {
            f("snid", &Params::snid), f("friendNetworkUserIds", &Params::friendNetworkUserIds);
        }
    };
    struct Result {
        Map<std::string, std::string> friendUserIds;
        static void describe(auto& f) { f("friendUserIds", &Result::friendUserIds); }
    };
};

}
