#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/ClubAwards.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/profile/UserProfileModalController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

// What a player can do about clubs on a profile.
namespace Game {

// --- the role in the player's club

void UserProfileModalController::handleMemberRole() {
    memberRoleWidget->SetData(socialUserInfo.name, clubs.targetPlayerGuildMember(), clubs.localPlayerGuildMember());
    showPage(Page::MemberRole);
}

void UserProfileModalController::handleAcceptMemberRole() {
    const int original = memberRoleWidget->getOriginalRole(), updated = memberRoleWidget->getUpdatedRole();
    if (updated == UserProfileGuildMemberRoleWidget::KICK) {
        lockedWhile("KICK_MEMBER_LOCK", getService<GuildServiceApi>().kickGuildMember(loadData.userId))
            .then(this,
                  [this] {
                      clubs.forgetTarget();
                      clubHasChanged();
                  })
            .catchError(tellFailure);
        return;
    }
    if (updated == original || !clubs.targetPlayerGuildMember()) return leaveMemberRole();
    if (GuildRole(updated) != GuildRole::PRESIDENT) return changeRole(GuildRole(updated));
    const GuildInfo* own = clubs.localPlayerGuildInfo();
    auto question = std::make_shared<GenericModalData>(
        translate("common", "alert"),
        translate("guilds", "relinquish-control",
                  {{"localName", own ? own->name : ""}, {"targetName", socialUserInfo.name}}),
        false);
    question->addButton("CANCEL", translate("common", "cancel"));
    question->addButton("OK", translate("common", "ok"));
    UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
        answer == "OK" ? changeRole(GuildRole::PRESIDENT) : leaveMemberRole();
    });
}

void UserProfileModalController::changeRole(GuildRole role) {
    lockedWhile("CHANGE_ROLE_LOCK", getService<GuildServiceApi>().updateGuildMemberRole(loadData.userId, role))
        .then(this, [this] { clubHasChanged(); })
        .catchError(tellFailure);
}

// If the club house is open, it hears of the change.
void UserProfileModalController::clubHasChanged() {
    clubs.loadOwn()
        .then(this,
              [this] {
                  GuildUserRoleUpdatedEvent event;
                  event.guildInfo = clubs.local();
                  if (event.guildInfo) eventBus().Publish(event);
                  fillHead(), fillClub(), updateActionButtons();
                  leaveMemberRole();
              })
        .ifPossible();
}

void UserProfileModalController::handleSendGuildInvite() {
    guildInviteButton->setActive(false);
    getService<GuildServiceApi>().inviteToGuild(loadData.userId).then(this, [this](bool isInvited) {
        if (!isInvited) guildInviteButton->setActive(true);
    });
}

// Called when the player is in another club now, or when the club has changed. If that does not fit what is known about
// the golfer shown here, their data is fetched again as well.
void UserProfileModalController::handleUpdatedUserGuildData() {
    if (isLocalUser) return;
    const auto show = [this] { fillHead(), updateActionButtons(); };
    clubs.loadOwn()
        .then(this,
              [this, show] {
                  if (clubs.isSettled()) return Promise<>::resolved();
                  auto& users = getService<UserServiceApi>();
                  users.invalidateUserSummaryCache(loadData.userId);
                  return users.getUserSummary(loadData.userId).then(this, [this](const UserSummary& summary) {
                      userSummary = summary;
                      return clubs.load(summary.guildId);
                  });
              })
        .finally(this, show)
        .ifPossible();
}

// --- club awards

void UserProfileModalController::openClubsHubScreenController() {
    if (!passesSchool(QSchoolUnlock::CountryClubs)) return;
    showClubAwards({clubs.target(), userSummary, socialUserInfo}).catchError(tellFailure);
}

}
