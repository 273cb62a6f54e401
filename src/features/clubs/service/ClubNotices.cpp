/*
 * Ties chat item classes to type names under InGameChatItem and builds the translated line for a
 * notice. The plain notices share one getChatLoc and differ only in their text key, while the role
 * change picks its key from the two roles it holds.
 */
#include "features/clubs/service/ClubNotices.h"

#include "features/clubs/GuildRoles.h"

namespace Game {

static const SubtypeOf<InGameChatItem, GuildUserJoinedChatItem> joined("GuildUserJoinedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserLeftChatItem> left("GuildUserLeftChatItem");
static const SubtypeOf<InGameChatItem, GuildUserKickedChatItem> kicked("GuildUserKickedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserInvitedChatItem> invited("GuildUserInvitedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserAcceptedChatItem> accepted("GuildUserAcceptedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserDeclinedChatItem> declined("GuildUserDeclinedChatItem");
static const SubtypeOf<InGameChatItem, GuildUserRoleChangedChatItem> roleChanged("GuildUserRoleChangedChatItem");

std::string PlainClubNotice::getChatLoc(const std::string& user) const {
    return translate("guilds", text, {{"user", user}});
}

// The order of GuildRole decides the wording: a greater new value gives the role-up line, and
// anything else, an equal one too, gives the role-down line.
std::string GuildUserRoleChangedChatItem::getChatLoc(const std::string& user) const {
    return translate("guilds", newRole > oldRole ? "chat-message-role-up" : "chat-message-role-down",
                     {{"user", user}, {"newRole", roleName(newRole)}});
}
void GuildUserRoleChangedChatItem::describe(Fields<GuildUserRoleChangedChatItem>& f) {
    f("oldRole", &GuildUserRoleChangedChatItem::oldRole), f("newRole", &GuildUserRoleChangedChatItem::newRole);
}

}
