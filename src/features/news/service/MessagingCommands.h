#pragma once
#include "features/news/MessagingServiceApi.h"
#include "net/commands/ClientCommand.h"

// What the message services of the client and the server's page say to each other.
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

}
