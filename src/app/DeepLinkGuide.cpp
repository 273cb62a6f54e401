#include "app/DeepLinkGuide.h"

#include "core/services/ServiceLocator.h"
#include "features/store/StoreWindows.h"
#include "menu/DeepLinkingServiceApi.h"
#include "ui/modals/TellFailure.h"

namespace Game {

static constexpr const char *toMainMenu = "mainmenu", *toStore = "store", *toRewards = "rewards";

bool DeepLinkGuide::rewardRequested() const {
    const auto* links = serviceIfAny<DeepLinkingServiceApi>();
    return links && links->deepLinkDescriptionIfMatch(toRewards);
}

void DeepLinkGuide::follow() {
    auto* links = serviceIfAny<DeepLinkingServiceApi>();
    const auto link = links ? links->getDeepLinkDescription() : nullptr;
    if (!link || link->level > 0 || (link->command != toMainMenu && link->command != toStore)) return;
    const auto isThere = [](LayerType type) { return UIManager::instance()->getUILayer(type)->getCurrentView(true); };
    if (isThere(LayerType::Gameplay)) return links->clearDeepLink();  // a player is not taken out of a game
    if (!isReady || isThere(LayerType::Popups)) return;
    link->incrementLevel();
    auto lock = std::make_shared<InputLock>(DEEP_LINK_LOCK);
    const Promise<> opened = link->command == toStore ? loadWindow(storeScreen).then([](const Ref<UIView>&) {})
                                                      : FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
    opened.catchError(tellFailure).then(this, [lock] { lock->release(); });
}

}
