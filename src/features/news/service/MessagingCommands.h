#pragma once
#include "features/news/MessagingServiceApi.h"
#include "models/User.h"
#include "net/commands/ClientCommand.h"

// What the message services of the client and the server's page say to each other, and the rules by which both judge.
namespace Game {

struct MessagingTopic {
    static constexpr std::string_view id = "messaging";
};
// The present list of messages. It contains only those items that are new or have changed since the last push.
struct MessagesUpdatedMessage : ApplicationMessage {
    Map<std::string, std::shared_ptr<MessageItem>> updatedMessages;
    std::vector<std::string> orderedIds;  // of the whole list
    static void describe(Fields<MessagesUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedMessages", &MessagesUpdatedMessage::updatedMessages);
        f("orderedIds", &MessagesUpdatedMessage::orderedIds);
    }
};
// There is new content to download.
struct DLCManifestUpdatedMessage : ApplicationMessage {
    static void describe(Fields<DLCManifestUpdatedMessage>& f) { f.inherit<ApplicationMessage>(); }
};

struct UpdateMessagingStateCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::vector<std::string> messageIds;
        static void describe(auto& f) { f("messageIds", &Params::messageIds); }
    };
};
struct ClaimRewardMessageItemCommand : ClientCommand {
    struct Params {
        std::string messageId;
        static void describe(auto& f) { f("messageId", &Params::messageId); }
    };
    struct Result {
        GrantRewardsResponse grantRewardsResponse;
        static void describe(auto& f) { f("grantRewardsResponse", &Result::grantRewardsResponse); }
    };
};
struct ClearUserMessageItemCommand : ClientCommand {
    using Params = ClaimRewardMessageItemCommand::Params;
    struct Result {
        bool success = false;
        static void describe(auto& f) { f("success", &Result::success); }
    };
};

// How many days have begun since the player joined; 0 on the first day. New players are left alone at first: tips
// begin on the second day, and offers after a week. What the host has to say is for everybody.
inline int daysSinceJoining(const User& user, Instant now) {
    using std::chrono::floor, std::chrono::days;
    return user.dateJoined ? int((floor<days>(now) - floor<days>(*user.dateJoined)) / days(1)) : 1000;
}

// The `linkedId` of an event's picture that leads nowhere.
inline constexpr const char* leadsNowhere = "NONE";

}
