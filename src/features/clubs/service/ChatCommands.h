#pragma once
#include "engine/time/Time.h"
#include "features/clubs/ChatServiceApi.h"
#include "models/GameDataRecords.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about chats, and how fast players may write.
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
    static constexpr bool isPersistent = true;  // the field was emptied, so what stood there arrives
    struct Params {
        std::string channelId;
        std::shared_ptr<ChatMessage::Payload> payload;
        Instant writtenAt{};  // tells the same words of another day from those that are sent again
        static void describe(auto& f) {
            f("channelId", &Params::channelId), f("payload", &Params::payload), f("writtenAt", &Params::writtenAt);
        }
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

// The rule against spam, for one player: at most so many messages in so many seconds. The game applies the rule to
// itself, and the server checks it again.
class ChatPace {
public:
    // Whether one more message would be too much; if not, it is counted. Two messages may come closer together by
    // `delays`, as can happen on their way, so that a player who keeps to the rules is not muted.
    bool isTooMuch(const std::vector<AntiSpamParams>& rules, Instant now, Duration delays = {});

private:
    std::vector<Instant> sent;  // in the last rule's time
};

}
