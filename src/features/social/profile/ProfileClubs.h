#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/clubs/GuildInfo.h"

namespace Game {

// One season of a player in their club.
struct GuildUserSeasonSummary {
    std::string SeasonTitle;
    int PointsH2H = 0, PointsTournaments = 0, PointsBattle = 0, PointsMission = 0;
    GuildInfo::PointsSpecialization specialization = GuildInfo::PointsSpecialization::BenchWarmer;
};

// The clubs of the player and of the golfer whose profile is open, and what follows from them.
class ProfileClubs : public Object {
public:
    using Member = GuildInfo::GuildMember;

    void begin(std::string shownUserId, std::string localUserId);
    // Fetches both clubs. Never rejected: a club that cannot be fetched counts as none.
    Promise<> load(const std::string& shownGuildId);
    Promise<> loadOwn();  // fetches only the player's own club again
    void forgetTarget() { shown = nullptr; }

    const GuildInfo* targetPlayerGuildInfo() const { return shown.get(); }
    const GuildInfo* localPlayerGuildInfo() const { return own.get(); }
    const Member* targetPlayerGuildMember() const { return shown ? shown->findMember(shownUserId) : nullptr; }
    const Member* localPlayerGuildMember() const { return own ? own->findMember(localUserId) : nullptr; }
    GuildInfoPointer target() const { return shown; }
    GuildInfoPointer local() const { return own; }

    bool isSettled() const;  // both clubs agree on whether the two are in the same one
    bool canEditMember() const;
    bool canInvite() const;
    std::vector<GuildUserSeasonSummary> seasons() const;  // of the golfer shown; the present season last

private:
    Promise<GuildInfoPointer> fetch(const std::string& guildId);
    bool isSameClub() const { return own && shown && own->id == shown->id; }
    bool isListed() const { return own && own->findMember(shownUserId); }

    std::string shownUserId, localUserId;
    GuildInfoPointer own, shown;
};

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
