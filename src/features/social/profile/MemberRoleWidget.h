#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/clubs/GuildInfo.h"

namespace Game {

// One of the roles to choose from, or the way out of the club.
class UserProfileRoleToggle : public Component {
public:
    void setInteractable(bool isInteractable) {
        toggle->setInteractable(isInteractable);
        node().getOrAdd<CanvasGroup>().setAlpha(isInteractable ? 1 : 0.45f);
    }
    void toggleCurrentText(bool isTheirRole) { currentText->setActive(isTheirRole); }
    static void describe(auto& f) {
        f("toggle", &UserProfileRoleToggle::toggle), f("currentText", &UserProfileRoleToggle::currentText);
    }

private:
    Ref<Toggle> toggle;
    Ref<Node> currentText;
};

// Lets the player choose a new role for a member of their club. Only what the player may decide can be chosen.
class UserProfileGuildMemberRoleWidget : public Component {
public:
    static constexpr int KICK = -1;
    void SetData(const std::string& playerName, const GuildInfo::GuildMember* targetPlayer,
                 const GuildInfo::GuildMember* localPlayer);
    int getOriginalRole() const { return originalRole; }
    int getUpdatedRole() const;  // a GuildRole, or KICK
    static void describe(Fields<UserProfileGuildMemberRoleWidget>& f);

private:
    int originalRole = 0;
    Ref<Label> username;
    Ref<ToggleGroup> toggleGroup;
    std::vector<Ref<UserProfileRoleToggle>> toggles;  // in the order of the roles, then the one to remove the member
};

}
