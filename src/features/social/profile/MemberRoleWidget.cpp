/*
 * Offers the roles a club member can be given, plus removal, as one group of toggles. SetData
 * marks the present role and enables what the local player may do; getUpdatedRole then reads the
 * choice.
 */
#include "features/social/profile/MemberRoleWidget.h"

#include "core/text/Translation.h"

namespace Game {

namespace {
const ComponentClass<UserProfileRoleToggle> roleToggleClass("UserProfileRoleToggle");
const ComponentClass<UserProfileGuildMemberRoleWidget> memberRoleClass("UserProfileGuildMemberRoleWidget");
// Removal sits right behind the highest role, so toggle indexes below it are role values.
constexpr int kickIndex = int(GuildRole::PRESIDENT) + 1;
}

void UserProfileGuildMemberRoleWidget::describe(Fields<UserProfileGuildMemberRoleWidget>& f) {
    using W = UserProfileGuildMemberRoleWidget;
    f("username", &W::username), f("toggleGroup", &W::toggleGroup), f("toggles", &W::toggles);
}

void UserProfileGuildMemberRoleWidget::SetData(const std::string& playerName,
                                               const GuildInfo::GuildMember* targetPlayer,
                                               const GuildInfo::GuildMember* localPlayer) {
    // Without a target the earlier role stays, and no toggle can be used.
    if (targetPlayer) originalRole = int(targetPlayer->role);
    username->setText(translate("guilds", "profile.change-role-label", {{"name", playerName}}));
    for (int i = 0; i < int(toggles.size()); ++i) {
        auto& choice = *toggles[std::size_t(i)];
        choice.toggleCurrentText(i == originalRole);
        choice.setInteractable(
            targetPlayer && localPlayer &&
            (i == kickIndex ? localPlayer->mayKick(*targetPlayer) : localPlayer->mayGive(GuildRole(i), *targetPlayer)));
    }
    toggleGroup->select(originalRole);
}

int UserProfileGuildMemberRoleWidget::getUpdatedRole() const {
    const int chosen = toggleGroup->selected();
    // A negative selection becomes 0, so it cannot be mistaken for KICK, which is -1.
    return chosen == kickIndex ? KICK : std::max(chosen, 0);
}

}
