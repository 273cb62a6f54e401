#pragma once
#include "features/clubs/GuildInfo.h"
#include "features/clubs/chat/ChatView.h"

namespace Game {

// The chat of the player's club. Its screen calls `init` with the club, and `unInit` when the player has left it.
class ClubChatView : public ChatView {
public:
    void init(GuildInfoPointer club) {
        setGuildInfo(std::move(club));
        enterChannel(ViewContext::GUILDS, guildInfo ? guildInfo->chatChannelId : "");
    }
    void unInit() { leaveForGood(); }
    void setGuildInfo(GuildInfoPointer changed) { guildInfo = std::move(changed); }  // when roles have changed
    static void describe(Fields<ClubChatView>& f) { f.inherit<ChatView>(); }

private:
    GuildRole roleOf(const ChatUser& sender) const override {
        return guildInfo ? guildInfo->getGuildMemberRole(sender.id) : GuildRole::MEMBER;
    }
    GuildInfoPointer guildInfo;
};

}
