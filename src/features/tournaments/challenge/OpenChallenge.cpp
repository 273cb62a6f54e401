#include "features/tournaments/challenge/OpenChallenge.h"

#include "ui/views/UIManager.h"

namespace Game {

Promise<> openChallenge(ChallengePointer challenge) {
    UIManager& interface = *UIManager::instance();
    interface.getUILayer(LayerType::Popups)->unloadAndHideAllViews().ifPossible();
    // When the player goes from one challenge to the next, the way back stays the same.
    UILayer* screens = interface.getUILayer(LayerType::Screen);
    const std::string* last = screens->getLastViewInHistory();
    if (last && *last == tournamentInfoVipScreen) screens->removeLastViewFromHistory();
    return loadWindow(tournamentInfoVipScreen, {std::move(challenge)}).then([](const Ref<UIView>&) {});
}

}
