#pragma once
#include "features/clubs/ChatMessage.h"
#include "server/GameServer.h"

// Chats on the server. A channel is made up by the page of what it belongs to, and that page says who may be in it:
//     server.hear<ChatEntered>([](ServerCall& call, const ChatEntered& entry) {
//         if (entry.channelId.starts_with("club-")) entry.isAllowed = isMember(call.player, entry.channelId);
//     });
namespace Game {

struct ChatEntered {  // to listen or to speak
    const std::string& channelId;
    bool& isAllowed;
};

// What a page says in somebody's name.
void sayInChat(GameServer& server, const std::string& channelId, const ChatUser& sender,
               std::shared_ptr<InGameChatItem> item);
void endChat(GameServer& server, const std::string& channelId);  // forgets what was said

}
