#pragma once
#include "features/clubs/ChatMessage.h"
#include "server/GameServer.h"

// Chats on the server. The page to which a chat belongs makes up its channel, and says who may be in it:
//     server.hear<ChatEntered>([](ServerCall& call, const ChatEntered& entry) {
//         if (entry.channelId.starts_with("club-")) entry.isAllowed = isMember(call.player, entry.channelId);
//     });
namespace Game {

struct ChatEntered {  // a player wants to listen or speak
    const std::string& channelId;
    bool& isAllowed;
    std::string& kind;  // by which content/events/remote.json closes such chats; without one they are always open
};
struct ChatSpoken {  // what a player has typed, as the others read it
    const std::string& channelId;
    const std::string& text;
};

// Says something for a page, in somebody's name. A message may have a time of its own, when it is about something that
// happened while the server was not running. Channels keep the order of these calls.
void sayInChat(GameServer& server, const std::string& channelId, ChatMessage message);
void sayInChat(GameServer& server, const std::string& channelId, const ChatUser& sender,
               std::shared_ptr<InGameChatItem> item);
// The player hears nothing more from the channel until they enter it again.
void leaveChat(GameServer& server, const std::string& channelId, const std::string& playerId);
void endChat(GameServer& server, const std::string& channelId);  // forgets what was said

}
