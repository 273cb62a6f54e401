/*
 * Offers a featured golfer's round to the users whom the schedule names as spectators, and starts
 * the replay mode for it. setup has to come first, since the other methods use the button and
 * label it stores. show may be called often: it looks up a golfer's name when the golfer changes,
 * and reveals the button on a later call, once the name is there. watch downloads the holes and
 * then loads the game mode.
 */
#include "features/tournaments/info/RoundToWatch.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/replay/WatchModes.h"
#include "features/social/UserInfoManager.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "ui/views/FlowManager.h"

namespace Game {

void RoundToWatch::setup(Button& itsButton, Label& itsLabel, DownloadBarController& bar, Node& shownWhileDownloading) {
    button = itsButton, label = itsLabel;
    downloadBar = bar, whileDownloading = shownWhileDownloading;
}

void RoundToWatch::hide() { button->node().setActive(false); }

void RoundToWatch::show(const TournamentInfo& tournament) {
    const auto scheduled = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(tournament.id);
    const std::string me = getService<UserServiceApi>().getUserId().value_or("");
    const bool isOffered = scheduled && !isOnTheWay && scheduled->config->spectatorUserIds.contains(me) &&
                           !scheduled->config->featuredUserIds.empty();
    if (!isOffered) return hide();
    // Taking the first element relies on isOffered, which requires a featured user.
    const std::string& user = *scheduled->config->featuredUserIds.begin();
    // For the same golfer nothing is requested again; an empty label means that the name has not
    // arrived.
    if (std::exchange(watchedUser, user) == user) return button->node().setActive(!label->text().empty());
    label->setText("");
    hide();
    UserInfoManager::instance()
        ->getSocialUserInfoData(user)
        .then(this,
              [this, user](const SocialUserInfo& player) {
                  // The golfer may have changed while the name was on its way, and a late answer
                  // must not label the button with the wrong player.
                  if (user == watchedUser) label->setText(translate("tournaments", "watch", {{"name", player.name}}));
              })
        .ifPossible();
}

void RoundToWatch::watch(TournamentInfoPointer tournament) {
    // The flag is lowered again only on failure. While it is up, show keeps the button hidden.
    if (std::exchange(isOnTheWay, true)) return;
    const auto stage = std::size_t(tournament->config->getActiveStageIndex());
    TournamentConfigItem::DivisionStageConfig holes;  // of all divisions: the watched golfer may be in any
    // Duplicates are kept: two divisions with the same 9 holes put 18 entries in the list.
    for (const auto& division : tournament->config->divisions)
        for (const auto& hole : division.stages.at(stage).holeInfo) holes.holeInfo.push_back(hole);
    hide();
    bringHoles(holes, *downloadBar, *whileDownloading)
        .then(this,
              [tournament] {
                  FlowManager::instance()->loadGameMode(replayTournamentGameMode, WatchedTournament{tournament});
              })
        .catchError(this, [this](const Failure&) { isOnTheWay = false; });
}

}
