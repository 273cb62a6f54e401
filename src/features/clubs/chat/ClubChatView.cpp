/*
 * Runs the live chat on a club's channel; the club is stored first, because rows ask it for their
 * senders' roles.
 */
#include "features/clubs/chat/ClubChatView.h"

namespace Game {

static const ComponentClass<ClubChatView> clubChatViewClass("ClubChatView");

void ClubChatView::init(GuildInfoPointer newGuildInfo) {
    guildInfo = std::move(newGuildInfo);
    LiveChatView::init(guildInfo ? guildInfo->chatChannelId : "", ViewContext::GUILDS);
}

GuildRole ClubChatView::roleOf(const std::string& userId) const { return guildInfo->getGuildMemberRole(userId); }

}
