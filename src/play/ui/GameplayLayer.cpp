#include "play/ui/GameplayLayer.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "ui/views/UIManager.h"

namespace Game {

void GameplayLayer::setVisible(bool isVisible) {
    auto* services = ServiceLocator::instance();
    if (!services || !services->hasService<UserServiceApi>()) return;
    const auto user = services->getService<UserServiceApi>().getUser();
    if (!user || !user->clientSettings->toggleGameplayUI) return;
    auto* interface = UIManager::instance();
    if (UILayer* layer = interface ? interface->getUILayer(LayerType::Gameplay) : nullptr)
        layer->node().getOrAdd<CanvasGroup>().setAlpha(isVisible ? 1 : 0);
}

}
