/*
 * Shows on a player's profile how they stand in a cup, or a line of text when there is no cup to
 * show. setData filters the entries of the summary, takes the first one left and fills the badge
 * and three lines of figures from it. It also keeps the user id, which openTrophies needs later to
 * open the trophy screen for the same player, so setData has to come first.
 */
#include "features/leaderboards/CrestalCupProfile.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/cup/CrestalCupStandings.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "play/modes/GameModeManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<CrestalCupProfile> crestalCupProfileClass("CrestalCupProfile");

void CrestalCupProfile::describe(Fields<CrestalCupProfile>& f) {
    using C = CrestalCupProfile;
    f("crestalCupActiveCup", &C::crestalCupActiveCup), f("crestalCupInactiveCup", &C::crestalCupInactiveCup);
    f("crestalCupInactiveLabel", &C::crestalCupInactiveLabel), f("crestalCupBadgeImage", &C::crestalCupBadgeImage);
    f("crestalCupStats", &C::crestalCupStats), f("crestalCupRoyaleStats", &C::crestalCupRoyaleStats);
    f("crestalCupTournamentStats", &C::crestalCupTournamentStats);
    f("crestalCupStatsButton", &C::crestalCupStatsButton);
    f("crestalCupRoyaleStatsButton", &C::crestalCupRoyaleStatsButton);
    f("crestalCupTournamentStatsButton", &C::crestalCupTournamentStatsButton);
    f.method("openOverall", &C::openOverall), f.method("openRoyale", &C::openRoyale);
    f.method("openTournament", &C::openTournament);
}

void CrestalCupProfile::setData(const UserSummary& userSummary, const std::string& name, bool isLocalUser) {
    userId = userSummary.userId;
    CrestalCupUtils::Entries entries;
    // An entry of the summary can be empty; those are dropped here, as the filter takes plain
    // values.
    for (auto& entry : userSummary.crestalCupEntries)
        if (entry) entries.push_back(*entry);
    entries = CrestalCupUtils::filterCrestalCupEntries(entries);
    // Exactly one of the two nodes is active after this.
    crestalCupActiveCup->setActive(!entries.empty()), crestalCupInactiveCup->setActive(entries.empty());
    if (entries.empty()) {
        crestalCupInactiveLabel->setText(isLocalUser
                                             ? translate("crestalCup", "profile-cup-inactive")
                                             : translate("crestalCup", "profile-cup-inactive-user", {{"user", name}}));
        // The figures of the active node are left as they were, since that node is now hidden.
        return;
    }
    // Refers into the local list, so it must not be kept beyond this call.
    const CrestalCupEntry& cup = entries.front();
    const std::string badge = CrestalCupUtils::determineCrestalCupBadgeSprite(cup.crestalCupRank, cup.bracket);
    crestalCupBadgeImage->setResourceImageDefaultOnFail(badge);
    const auto show = [&](const auto& line, const char* title, CrestalCupType part) {
        const auto standing = CrestalCupUtils::standingIn(cup, part);
        line->setItemDefn(translate("profile", title), standing.score, standing.rank, {});
    };
    show(crestalCupStats, "crestal-cup-overall-title", CrestalCupType::OVERALL);
    show(crestalCupRoyaleStats, "crestal-cup-royale-title", CrestalCupType::BATTLE);
    show(crestalCupTournamentStats, "crestal-cup-tournament-title", CrestalCupType::TOURNAMENT);
    // During a game mode the figures can still be read, but the buttons do not lead away from it.
    const bool isInMenus = !GameModeManager::getCurrentGameMode();
    for (auto* button : {&crestalCupStatsButton, &crestalCupRoyaleStatsButton, &crestalCupTournamentStatsButton})
        (*button)->setInteractable(isInMenus);
}

void CrestalCupProfile::openTrophies(CrestalCupType part) {
    // Without this pass no window is loaded and no visit is counted.
    if (!passesSchool(QSchoolUnlock::CrestalCup)) return;
    // The popups are cleared only once the trophy screen has loaded, so a failed load leaves them
    // open and the player gets the message. The step is tied to the UIManager and not to this
    // component, which may itself go away with the popups.
    loadWindow(crestalCupTrophyScreen, {userId, part})
        .then(UIManager::instance(),
              [](const Ref<UIView>&) {
                  return UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
              })
        .catchError(tellFailure);
    // Sent as soon as loading has been asked for, whether or not it succeeds later.
    AnalyticsUtils::post("enter-menu", {{"MENU", "CRESTAL_CUP"}, {"LOCATION_OPENED", "profile_modal"}});
}

}
