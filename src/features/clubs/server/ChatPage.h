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
struct ChatSpoken {  // what a player has typed, as the others read it
    const std::string& channelId;
    const std::string& text;
};

// What a page says in somebody's name. A message may have a time of its own: that of something which has happened while
// the server slept. Channels keep the order in which this is called.
void sayInChat(GameServer& server, const std::string& channelId, ChatMessage message);
void sayInChat(GameServer& server, const std::string& channelId, const ChatUser& sender,
               std::shared_ptr<InGameChatItem> item);
// Hears no further word, unless he may enter again.
void leaveChat(GameServer& server, const std::string& channelId, const std::string& playerId);
void endChat(GameServer& server, const std::string& channelId);  // forgets what was said

}
