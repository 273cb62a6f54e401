#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Graphic.h"
#include "ui/modals/GenericKeyboardController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/AspectScaling.h"
#include "ui/views/UILayer.h"

namespace Game {

// The levels of the interface, from back to front. Each one's node has the name of its value.
enum class LayerType {
    Background,
    Screen,
    Gameplay,
    HUD,
    Drawer,
    Ticker,
    Rewards,
    Lobby,
    Popups,
    FTUE,
    Notification,
    FatalMessage,
    Debug,
    InputLock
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

    // Ask or tell the player something. Resolves when the modal has hidden: with the id of the button pressed, or with
    // none when it was closed otherwise or could not be opened.
    using Answer = Promise<std::optional<std::string>>;
    Answer openGenericPopup(std::shared_ptr<GenericModalData> modalData);
    Answer openGenericPopup(const std::string& title, const std::string& message, bool showCloseButton = true,
                            SoundClipTypes enterSound = SoundClipTypes::popupEnter, bool addButton = true,
                            bool verticalButtons = false);
    // With buttons "1" and "2"; without a text there is none.
    using Action = GenericButtonData::Action;
    Answer openGenericPopup(const std::string& title, const std::string& message, bool showCloseButton,
                            const std::string& button1Text, Action button1Action = {},
                            const std::string& button2Text = "", Action button2Action = {});

    // One at a time, whatever its blueprint, in the order asked. Resolves when it has hidden. The blueprint has
    // autoShowHide off.
    Promise<> showNotification(std::shared_ptr<NotificationLoadData> loadData);
    Promise<> showNotification(const std::string& blueprintPath, std::shared_ptr<NotificationLoadData> loadData);
    bool isMessageDisplayed(const std::string& path) const;
    bool isAnyMessageDisplayed() const;  // also one that was loaded into the level otherwise

    // Lets the player write. While one text is being written, another caller is answered with false and no text.
    void openGenericKeyboard(const std::string& message, GenericKeyboardController::OnComplete onCompleteAction,
                             GenericKeyboardController::OnChanged onMessageChanged = {}, int characterLimit = 0);
    void forceCancelAnyOpenGenericKeyboard();

    Tween fadeToBlack(bool instant = false, float duration = 0.4f);  // seconds; no tween when it is instant
    Tween fadeFromBlack(float duration = 0.4f);
    float getFadeOpacity() const { return cameraFadeImage ? cameraFadeImage->alpha() : 0; }

    void created() override;
    static void describe(Fields<UIManager>& f);

private:
    Answer openModal(const std::shared_ptr<GenericModalData>& modalData, const char* type);
    void showNextNotification();
    Tween fade(float alpha, float duration, Ease ease);

    std::map<std::string, Ref<UILayer>> layersByName;
    std::map<std::string, int> totalNumberOfTimesLayersHaveLoaded;
    std::deque<Ref<UIView>> waitingNotifications;
    Ref<UIView> notification;  // the one that is shown, or about to be
    bool notificationLayerListenerSet = false;
    Tween fadeTween;
};

}
