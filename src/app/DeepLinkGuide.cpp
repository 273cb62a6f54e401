#include "app/DeepLinkGuide.h"

#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "menu/DeepLinkingServiceApi.h"
#include "ui/modals/TellFailure.h"

namespace Game {

static constexpr const char *toMainMenu = "mainmenu", *toStore = "store", *toRewards = "rewards";

static DeepLinkingServiceApi* deepLinks() {
    const auto* services = ServiceLocator::instance();
    return services && services->hasService<DeepLinkingServiceApi>() ? &services->getService<DeepLinkingServiceApi>()
                                                                     : nullptr;
}

bool DeepLinkGuide::rewardRequested() const {
    const auto* links = deepLinks();
    return links && links->deepLinkDescriptionIfMatch(toRewards);
}

void DeepLinkGuide::follow() {
    auto* links = deepLinks();
    const auto link = links ? links->getDeepLinkDescription() : nullptr;
    if (!link || link->level > 0 || (link->command != toMainMenu && link->command != toStore)) return;
    const auto isThere = [](LayerType type) { return UIManager::instance()->getUILayer(type)->getCurrentView(true); };
    if (isThere(LayerType::Gameplay)) return links->clearDeepLink();  // a player is not taken out of a game
    if (!isReady || isThere(LayerType::Popups)) return;
    link->incrementLevel();
    open(link->command == toStore ? BlueprintPaths::StoreScreen : BlueprintPaths::MainMenuScreen);
}

void DeepLinkGuide::open(const std::string& path) {
    auto lock = std::make_shared<InputLock>(DEEP_LINK_LOCK);
    const Promise<> opened =
        path == BlueprintPaths::StoreScreen
            ? UIManager::instance()->loadViewIntoLayer(path, LayerType::Popups).then([](const Ref<UIView>&) {})
            : FlowManager::instance()->loadFrontEndScreen(path);
    opened.catchError(tellFailure).then(this, [lock] { lock->release(); });
}

}
