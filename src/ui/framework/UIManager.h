#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Graphic.h"
#include "ui/framework/UILayer.h"
#include "ui/framework/utils/AspectScaling.h"

namespace Qorvane {

// The levels of the interface, from back to front. Each one's node has the name of its value.
enum class LayerType {
    Background, Screen, Gameplay, HUD, Drawer, Ticker, Rewards, Lobby, Popups, FTUE, Notification, FatalMessage, Debug, InputLock
};

// What a notification is opened with. Its view resolves the promise once it has hidden.
struct NotificationLoadData {
    std::string title, message;
    float delaySeconds = 0, showForSeconds = 3;
    Promise<> hidePromise;
    virtual ~NotificationLoadData() = default;
};

// The door to the interface: opens views in its levels by the path of their blueprint.
//     UIManager::instance()->loadViewIntoLayer("Blueprints/Modals/StageModal", LayerType::Popups, stage);
class UIManager : public SceneBehaviourSingleton<UIManager> {
public:
    Ref<Graphic> cameraFadeImage;  // black, over everything
    Ref<ScaleToFitAspect> scaledCanvas;

    UILayer* getUILayer(LayerType layer) const;  // none when the interface has no such level

    // With data always a new view; without, the one that is kept for the path if there is one.
    ViewPromise loadViewIntoLayer(const std::string& path, LayerType layer, const ViewData& viewData);
    ViewPromise loadViewIntoLayer(const std::string& path, LayerType layer);
    ViewPromise loadViewIntoLayer(UIView* view, LayerType layer, const ViewData& viewData = {});
    Promise<> unloadViewForLayer(LayerType layer);
    Promise<> unloadViewForLayer(LayerType layer, UIView* view);
    int getLayerLoadQuantity(const std::string& path) const;  // loads by path since the start

    // One at a time of each blueprint. Resolves when it has hidden. The blueprint has autoShowHide off.
    Promise<> showNotification(std::shared_ptr<NotificationLoadData> loadData);
    Promise<> showNotification(const std::string& blueprintPath, std::shared_ptr<NotificationLoadData> loadData);
    bool isMessageDisplayed(const std::string& path) const;

    Tween fadeToBlack(bool instant = false, float duration = 0.4f);  // seconds; no tween when it is instant
    Tween fadeFromBlack(float duration = 0.4f);
    float getFadeOpacity() const { return cameraFadeImage ? cameraFadeImage->alpha() : 0; }

    void created() override;
    static void describe(Fields<UIManager>& f);

private:
    struct Notifications { std::deque<Ref<UIView>> waiting; std::vector<Ref<UIView>> shown; };
    void showNextNotification(const std::string& path);
    void notificationHidden(UIView* view);
    Tween fade(float alpha, float duration, Ease ease);

    std::map<std::string, Ref<UILayer>> layersByName;
    std::map<std::string, int> totalNumberOfTimesLayersHaveLoaded;
    std::map<std::string, Notifications> notifications;  // by blueprint
    bool notificationLayerListenerSet = false;
    Tween fadeTween;
};

}
