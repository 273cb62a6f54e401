#pragma once
#include "features/clubs/ChatServiceApi.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about chats.
namespace Game {

struct ChatChannelParams {
    std::string channelId;
    static void describe(auto& f) { f("channelId", &ChatChannelParams::channelId); }
};
struct StartChatChannelSubscriptionCommand : ClientCommand {
    static constexpr Kind kind = Report;
    using Params = ChatChannelParams;
    struct Result {
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
};
struct StopChatChannelSubscriptionCommand : ClientCommand {
    static constexpr Kind kind = Report;
    using Params = ChatChannelParams;
};
struct SendChatMessageCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string channelId;
        std::shared_ptr<ChatMessage::Payload> payload;
        static void describe(auto& f) { f("channelId", &Params::channelId), f("payload", &Params::payload); }
    };
    using Result = SentChatMessage;
};

struct ChatTopic {
    static constexpr std::string_view id = "chat";
};
struct ChatChannelUpdatedMessage : ApplicationMessage {
    std::string channelId;
    std::vector<ChatMessage> messages;  // the new ones
    std::optional<ServiceException> exception;
    static void describe(Fields<ChatChannelUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("channelId", &ChatChannelUpdatedMessage::channelId), f("messages", &ChatChannelUpdatedMessage::messages);
        f("exception", &ChatChannelUpdatedMessage::exception);
    }
};

}
