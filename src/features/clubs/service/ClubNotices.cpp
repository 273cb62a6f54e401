#include "features/clubs/service/ClubNotices.h"

#include "features/clubs/widgets/GuildRoles.h"

namespace Game {

static const SubtypeOf<InGameChatItem, GuildUserJoinedChatItem> joined("GuildUserJoinedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserLeftChatItem> left("GuildUserLeftChatItem");
static const SubtypeOf<InGameChatItem, GuildUserKickedChatItem> kicked("GuildUserKickedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserInvitedChatItem> invited("GuildUserInvitedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserAcceptedChatItem> accepted("GuildUserAcceptedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserDeclinedChatItem> declined("GuildUserDeclinedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserRoleChangedChatItem> roleChanged("GuildUserRoleChangedChatItem");

static std::string lineOf(const char* key, const std::string& user) {
    return translate("guilds", std::string("chat-message-") + key, {{"user", user}});
}
std::string GuildUserJoinedChatItem::getChatLoc(const std::string& user) const { return lineOf("join", user); }
std::string GuildUserLeftChatItem::getChatLoc(const std::string& user) const { return lineOf("leave", user); }
std::string GuildUserKickedChatItem::getChatLoc(const std::string& user) const { return lineOf("kicked", user); }
std::string GuildUserInvitedChatItem::getChatLoc(const std::string& user) const { return lineOf("invited", user); }
std::string GuildUserAcceptedChatItem::getChatLoc(const std::string& user) const { return lineOf("accepted", user); }
std::string GuildUserDeclinedChatItem::getChatLoc(const std::string& user) const { return lineOf("declined", user); }

std::string GuildUserRoleChangedChatItem::getChatLoc(const std::string& user) const {
    return translate("guilds", newRole > oldRole ? "chat-message-role-up" : "chat-message-role-down",
                     {{"user", user}, {"newRole", roleName(newRole)}});
}
void GuildUserRoleChangedChatItem::describe(Fields<GuildUserRoleChangedChatItem>& f) {
    f("oldRole", &GuildUserRoleChangedChatItem::oldRole), f("newRole", &GuildUserRoleChangedChatItem::newRole);
}

}
