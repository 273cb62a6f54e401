#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Graphic.h"
#include "ui/modals/GenericKeyboardController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/AspectScaling.h"
#include "ui/views/UILayer.h"
#include "ui/views/Window.h"

namespace Game {

// The interface with its levels. Windows are opened with `openWindow`, below.
class UIManager : public SceneBehaviourSingleton<UIManager> {
public:
    Ref<Graphic> cameraFadeImage;  // black, covers everything
    Ref<ScaleToFitAspect> scaledCanvas;

    UILayer* getUILayer(LayerType layer) const;  // none if the interface has no such level
    // The view that lies on a level now; none outside the game.
    static UIView* viewOn(LayerType type) {
        const UILayer* layer = instance() ? instance()->getUILayer(type) : nullptr;
        return layer ? layer->getCurrentView() : nullptr;
    }
    // Where the player is: the mode that is played, else the menu's screen. When the window that asks the server closes
    // before the answer comes, what that leads to, opens or ends belongs to this place. So it does nothing to a player
    // who has gone on:
    //     service.giveUp(id).then(UIManager::placeOfPlayer(), [id] { goBackTo(id); });
    static Object* placeOfPlayer();

    // With data this always makes a new view. Without data it uses the one that was kept for the path, if there is one.
    ViewPromise loadViewIntoLayer(const std::string& path, LayerType layer, const ViewData& viewData);
    ViewPromise loadViewIntoLayer(const std::string& path, LayerType layer);
    ViewPromise loadViewIntoLayer(UIView* view, LayerType layer, const ViewData& viewData = {});
    Promise<> unloadViewForLayer(LayerType layer);
    Promise<> unloadViewForLayer(LayerType layer, UIView* view);
    int getLayerLoadQuantity(const std::string& path) const;  // how often the path was loaded since the start

    // These ask or tell the player something. The promise resolves when the modal has hidden: with the id of the
    // pressed button, or with none when the modal was closed otherwise or could not be opened.
    using Answer = Promise<std::optional<std::string>>;
    Answer openGenericPopup(std::shared_ptr<GenericModalData> modalData);
    Answer openGenericPopup(const std::string& title, const std::string& message, bool showCloseButton = true,
                            SoundClipTypes enterSound = SoundClipTypes::popupEnter, bool addButton = true,
                            bool verticalButtons = false);
    // The buttons have the ids "1" and "2". A button without a text is left out.
    using Action = GenericButtonData::Action;
    Answer openGenericPopup(const std::string& title, const std::string& message, bool showCloseButton,
                            const std::string& button1Text, Action button1Action = {},
                            const std::string& button2Text = "", Action button2Action = {});

    // Notifications come one at a time, in the order in which they were asked for, whatever their blueprint. Resolves
    // when this one has hidden. Its blueprint must have autoShowHide off.
    Promise<> showNotification(std::shared_ptr<NotificationLoadData> loadData);
    Promise<> showNotification(const Window<>& notice, std::shared_ptr<NotificationLoadData> loadData);
    template <std::derived_from<NotificationLoadData> Data>
    Promise<> showNotification(const Window<Data>& notice, std::shared_ptr<Data> loadData) {
        return showNotification(Window<>{notice.path}, std::move(loadData));
    }
    bool isMessageDisplayed(const std::string& path) const;
    bool isAnyMessageDisplayed() const;  // also true for one that was loaded into the level directly

    // Lets the player write a text. While one text is being written, another caller is answered with false and no text.
    void openGenericKeyboard(const std::string& message, GenericKeyboardController::OnComplete onCompleteAction,
                             GenericKeyboardController::OnChanged onMessageChanged = {}, int characterLimit = 0);
    void forceCancelAnyOpenGenericKeyboard();

    Tween fadeToBlack(bool instant = false, float duration = 0.4f);  // seconds; gives no tween when it is instant
    Tween fadeFromBlack(float duration = 0.4f);
    float getFadeOpacity() const { return cameraFadeImage ? cameraFadeImage->alpha() : 0; }

    void created() override;
    static void describe(auto& f) {
        f.optional("cameraFadeImage", &UIManager::cameraFadeImage);
        f.optional("scaledCanvas", &UIManager::scaledCanvas);
    }

private:
    Answer openModal(const std::shared_ptr<GenericModalData>& modalData, const char* type);
    void showNextNotification();
    Tween fade(float alpha, float duration, Ease ease);

    std::map<LayerType, Ref<UILayer>> layers;
    std::map<std::string, int> totalNumberOfTimesLayersHaveLoaded;
    std::deque<Ref<UIView>> waitingNotifications;
    Ref<UIView> notification;  // the one that is shown, or will be shown next
    Tween fadeTween;
};

namespace detail {
ViewPromise loadWindow(const char* path, LayerType layer, const ViewData& data = {});
void tellNotOpened(const Failure& failure);
}

// Loads a window, for callers who answer for its failure: they have more to say, or something to undo.
template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
ViewPromise loadWindow(const Window<Data>& window, Given data) {
    return detail::loadWindow(window.path, window.layer, ViewData(std::move(data)));
}
template <OpensAlone Data>
ViewPromise loadWindow(const Window<Data>& window) {
    return detail::loadWindow(window.path, window.layer);
}

// Opens a window for the player, who is told when that fails. Then the promise never settles.
//     openWindow(ballInfoModal, {.ballProgressionItem = ball, .whereSelected = "Bag"});
template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
ViewPromise openWindow(const Window<Data>& window, Given data) {
    return loadWindow(window, std::move(data)).catchError(detail::tellNotOpened);
}
template <OpensAlone Data>
ViewPromise openWindow(const Window<Data>& window) {
    return loadWindow(window).catchError(detail::tellNotOpened);
}

}
