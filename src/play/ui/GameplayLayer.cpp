/*
 * Fades the gameplay layer to 0 or back to 1 through a CanvasGroup, which is added when first
 * needed. Without a user, a UIManager or the layer, nothing happens.
 */
#include "play/ui/GameplayLayer.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "ui/views/UIManager.h"

namespace Game {

void GameplayLayer::setVisible(bool isVisible) {
    const auto* users = serviceIfAny<UserServiceApi>();
    const auto user = users ? users->getUser() : nullptr;
    if (!user || !user->clientSettings->toggleGameplayUI) return;
    auto* interface = UIManager::instance();
    if (UILayer* layer = interface ? interface->getUILayer(LayerType::Gameplay) : nullptr)
        layer->node().getOrAdd<CanvasGroup>().setAlpha(isVisible ? 1 : 0);
}

}
