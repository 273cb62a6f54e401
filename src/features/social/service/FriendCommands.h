/*
 * Defines the friend commands that the client sends and the pushes that arrive on the friend
 * topic. A command carries its Params to the server and names the Result that comes back;
 * FriendService reads the answer as Empty where no Result is declared here. The describe functions
 * tie each field to its name in the message, and those of the pushes first take over the fields of
 * their base.
 */
#pragma once
#include "core/Failures.h"
#include "features/social/FriendData.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about friends.
namespace Game {

struct FriendTopic {
    static constexpr std::string_view id = "friend";
};
struct FriendTopicMessage : ApplicationMessage {
    static void describe(Fields<FriendTopicMessage>& f) { f.inherit<ApplicationMessage>(); }
};
struct FriendDataUpdatedMessage : FriendTopicMessage {
    std::shared_ptr<FriendData> updatedFriendData;
    static void describe(Fields<FriendDataUpdatedMessage>& f) {
        f.inherit<FriendTopicMessage>();
        f("updatedFriendData", &FriendDataUpdatedMessage::updatedFriendData);
    }
};
struct FriendPresenceUpdatedMessage : FriendTopicMessage {
    FriendsPresence updatedPresenceInfo;  // only those who have changed
    static void describe(Fields<FriendPresenceUpdatedMessage>& f) {
        f.inherit<FriendTopicMessage>();
        f("updatedPresenceInfo", &FriendPresenceUpdatedMessage::updatedPresenceInfo);
    }
};

struct FriendCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string friendId;
        static void describe(auto& f) { f("friendId", &Params::friendId); }
    };
};
// A refusal comes back as an ordinary result: exception is set when the server says no and empty
// when it agrees. FriendService::ask hands it to the caller, so a refusal does not have to reject
// the promise.
struct FriendCommandResult {
    std::optional<ServiceException> exception;
    static void describe(auto& f) { f("exception", &FriendCommandResult::exception); }
};
struct SendFriendRequestCommand : FriendCommand {
    using Result = FriendCommandResult;
};
// Without FriendCommandResult, these cannot carry a refusal in their answer as
// SendFriendRequestCommand does.
struct CancelFriendRequestCommand : FriendCommand {};
struct AcceptFriendRequestCommand : FriendCommand {};

// Shared by declining a request and removing a friend. Both can block the user in the same
// command, and block stays false unless the caller sets it.
struct FriendEndCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string friendId;
        bool block = false;
        static void describe(auto& f) { f("friendId", &Params::friendId), f("block", &Params::block); }
    };
};
struct DeclineFriendRequestCommand : FriendEndCommand {};
struct RemoveFriendCommand : FriendEndCommand {};

struct UnblockFriendRequestCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string friendId;
        // May be left out, whereas the two ids are plain strings and at most empty.
        std::optional<SNID> socialNetworkId;
        std::string socialNetworkUserId;
        static void describe(auto& f) {
            f("friendId", &Params::friendId), f("socialNetworkId", &Params::socialNetworkId);
            f("socialNetworkUserId", &Params::socialNetworkUserId);
        }
    };
};
struct ConsumeFriendReferralCodeCommand : ClientCommand {
    struct Params {
        std::string referralCode;
        static void describe(auto& f) { f("referralCode", &Params::referralCode); }
    };
    using Result = FriendCommandResult;
};
struct AddNetworkFriendsCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        // The ids are those that the network uses, not the game's own: {FACEBOOK: [a, b]} names
        // two accounts there.
        Map<SNID, std::vector<std::string>> networkFriends;
        static void describe(auto& f) { f("networkFriends", &Params::networkFriends); }
    };
    using Result = FriendCommandResult;
};
// Has no fields to fill, so FriendService runs it with empty braces.
struct SendAppInviteCommand : ClientCommand {
    static constexpr Kind kind = Report;
};

struct ReferUsersCommand : ClientCommand {
    struct Params {
        std::vector<std::string> userIdsReferred;
        static void describe(auto& f) { f("userIdsReferred", &Params::userIdsReferred); }
    };
};

}
