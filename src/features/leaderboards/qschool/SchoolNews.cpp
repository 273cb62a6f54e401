/*
 * Finds the latest reward grant that was not shown yet and opens its window over a given screen.
 * waiting() names the grant by its id without showing it, tell() shows it, and followMatches() has
 * tell() run whenever the tour selection appears.
 */
#include "features/leaderboards/qschool/SchoolNews.h"

#include "features/h2h/MatchScreens.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {
struct MatchFollower : Object {};  // one in each world, also after a soft restart
}

std::vector<std::string> SchoolNews::waiting() {
    const auto grant = getService<QSchoolServiceApi>().getLatestNotShownQSchoolRewardGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> SchoolNews::tell(UIView& screen) {
    const auto grant = getService<QSchoolServiceApi>().getLatestNotShownQSchoolRewardGrant();
    if (!grant) return Promise<>::resolved();
    return openOver(screen, qSchoolUnlockModal, {{}, grant});
}

void SchoolNews::followMatches() {
    auto& shown = UIManager::instance()->getUILayer(LayerType::Screen)->onViewDidShow;
    auto& follower = World::current().part<MatchFollower>();
    // Taking the follower off first keeps a second call in the same world from telling the news
    // twice.
    shown.unsubscribe(&follower);
    shown.subscribe(&follower, [](UIView* view) {
        if (view->path == tourSelectionScreen) tell(*view).ifPossible();
    });
}

}
