/*
 * Fetches the player's club and the club of the profile on show, then answers from those two
 * copies what the player may do and which seasons to list. The ids given to begin must be in place
 * before a load, because its result is matched against them. A load stores the shown club first
 * and then the player's own, which may replace it. The role widget at the end works from the
 * member records passed to it and hands the choice back as a number.
 */
#include "features/social/profile/ProfileClubs.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildServiceApi.h"

namespace Game {

void ProfileClubs::begin(std::string newShownUserId, std::string newLocalUserId) {
    shownUserId = std::move(newShownUserId), localUserId = std::move(newLocalUserId);
}

Promise<GuildInfoPointer> ProfileClubs::fetch(const std::string& guildId) {
    // No club and a failed fetch both end as null, so load goes on to the player's own club even
    // when the first request fails.
    const auto none = Promise<GuildInfoPointer>::resolved(nullptr);
    if (guildId.empty()) return none;
    return getService<GuildServiceApi>().getGuildInfo(guildId).catchError(
        this, [](const Failure&) { return GuildInfoPointer(); });
}

Promise<> ProfileClubs::loadOwn() {
    return fetch(player().guildUserData->activeGuild).then(this, [this](const GuildInfoPointer& club) {
        own = club;
        // Both helpers read own, so it has to be assigned first. With equal ids, shown takes over
        // the newer copy, and both then point to the same data.
        if (isSameClub() || (!shown && isListed())) shown = club;  // newer; the summary may not know it yet
    });
}

Promise<> ProfileClubs::load(const std::string& shownGuildId) {
    return fetch(shownGuildId).then(this, [this](const GuildInfoPointer& club) {
        shown = club;
        return loadOwn();
    });
}

// --- what the player may do

bool ProfileClubs::isSettled() const { return isSameClub() == isListed(); }

bool ProfileClubs::canEditMember() const {
    const Member *local = localPlayerGuildMember(), *target = targetPlayerGuildMember();
    // The strict comparison excludes members of equal role, and so also the player looking at
    // themselves.
    return isSettled() && isSameClub() && local && target && target->role < local->role &&
           (local->canKickMember() || local->canChangeMemberRole());
}

bool ProfileClubs::canInvite() const {
    const Member* local = localPlayerGuildMember();
    // A local member can only be found through own, so own is not null when the pending check
    // reads it.
    return isSettled() && !isSameClub() && local && local->canInviteMembers() &&
           !own->isUserMembershipPending(shownUserId);
}

// --- seasons

std::vector<GuildUserSeasonSummary> ProfileClubs::seasons() const {
    std::vector<GuildUserSeasonSummary> all;
    // A member found here also proves that shown is set, which the loops below rely on.
    if (!targetPlayerGuildMember()) return all;
    const int benchWarmers = getService<GuildServiceApi>().getGuildBenchWarmerThreshold();
    auto add = [&](const GuildInfo::GuildSeasonInstance& season) {
        auto points = [&](GuildPointsCategory category) { return season.getPointsForUser(shownUserId, category); };
        // The values go in by position, so their order must follow the fields of
        // GuildUserSeasonSummary.
        all.push_back({season.localizedSeasonTitle(), points(GuildPointsCategory::H2H),
                       points(GuildPointsCategory::TOURNAMENT), points(GuildPointsCategory::BATTLE),
                       points(GuildPointsCategory::MISSION),
                       season.getPointsSpecializationForUser(shownUserId, benchWarmers)});
    };
    for (auto& [id, season] : shown->completedSeasons) add(season);
    if (shown->activeSeason) add(*shown->activeSeason);
    return all;
}

namespace {
const ComponentClass<UserProfileRoleToggle> roleToggleClass("UserProfileRoleToggle");
const ComponentClass<UserProfileGuildMemberRoleWidget> memberRoleClass("UserProfileGuildMemberRoleWidget");
// The toggle for removal comes right after the one for the highest role.
constexpr int kickIndex = int(GuildRole::PRESIDENT) + 1;
}

void UserProfileGuildMemberRoleWidget::describe(Fields<UserProfileGuildMemberRoleWidget>& f) {
    using W = UserProfileGuildMemberRoleWidget;
    f("username", &W::username), f("toggleGroup", &W::toggleGroup), f("toggles", &W::toggles);
}

void UserProfileGuildMemberRoleWidget::SetData(const std::string& playerName,
                                               const GuildInfo::GuildMember* targetPlayer,
                                               const GuildInfo::GuildMember* localPlayer) {
    // Without a target the earlier role stays, 0 at first, and the toggles below are all disabled.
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
    // A negative selection becomes 0. Passed on as it is, -1 would equal KICK and read as a
    // removal.
    return chosen == kickIndex ? KICK : std::max(chosen, 0);
}

}
