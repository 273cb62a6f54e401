#include "app/BackKey.h"

#include "app/ApplicationExt.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "engine/interface/PointerInput.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/LongWait.h"
#include "ui/views/UIView.h"

namespace Game {

// Guides that the player must follow.
static constexpr const char *targetGuide = "FTUEDynamicTargetController", *bagGuide = "TapMysteryBagFTUEController";

static UILayer& layerOf(LayerType type) { return *UIManager::instance()->getUILayer(type); }

void BackKey::created() {
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (event.key != Key::Back) return;
        if (event.kind == InputKind::KeyDown) isFieldLeft = world().part<PointerInput>().focus() != nullptr;
        if (event.kind == InputKind::KeyUp && !isFieldLeft) releaseFrame = world().time.frame;
    });
}

bool BackKey::endsLongWait() {
    auto* wait = releaseFrame == world().time.frame ? world().find<LongWait>() : nullptr;
    const auto ended = wait ? wait->end() : LongWait::Ended::Nothing;
    if (ended != LongWait::Ended::Nothing) isBusy = false;  // the last press may wait for the server, too
    return ended == LongWait::Ended::Locks;
}

bool BackKey::handle() {
    if (isBusy) return true;
    if (releaseFrame != world().time.frame) return false;
    releaseFrame = -1;
    UILayer &tools = layerOf(LayerType::Debug), &popups = layerOf(LayerType::Popups);
    if (tools.getCurrentView()) {
        closePopup(tools);
        return true;
    }
    const UIView* guide = layerOf(LayerType::FTUE).getCurrentView();
    if (const UIView* popup = popups.getCurrentView()) {
        // Ignores a popup that is still loading, such as an invitation. The player has not seen it, so the key was not
        // meant for it.
        const bool isSeen = popup->loadState >= UIView::LoadState::DONE_LOADING;
        const auto* screen = dynamic_cast<const UIScreen*>(popup);
        const bool stays = !isSeen || (screen && screen->ignoreBackButton) || classOf(guide) == targetGuide;
        if (!stays) closePopup(popups);
        return true;
    }
    for (LayerType type : {LayerType::Screen, LayerType::Gameplay}) {
        auto* screen = dynamic_cast<UIScreen*>(layerOf(type).getCurrentView());
        if (!screen || screen->ignoreBackButton) continue;
        goBack(*screen);
        return true;
    }
    const bool isNowhere =
        !layerOf(LayerType::Screen).getCurrentView() && !layerOf(LayerType::Gameplay).getCurrentView();
    if (isNowhere && FlowManager::instance())
        goHome();
    else if (allowQuit && classOf(guide) != bagGuide)
        askToLeave();
    return true;
}

// Lets the popup answer the key itself: it may have something to report, or lead from one of its pages back to another.
// A popup that leaves the key to its layer closes as by its cross.
void BackKey::closePopup(UILayer& popups) {
    isBusy = true;
    const Ref<UIView> popup = popups.getCurrentView();
    auto* screen = dynamic_cast<UIScreen*>(popup.get());
    (screen ? screen->onBackButton() : Promise<>::rejected(NonFatalException("It has no answer to the key")))
        .catchError(this,
                    [&popups, popup](const Failure&) {
                        if (auto* screen = dynamic_cast<UIScreen*>(popup.get())) screen->dismiss();
                        return popup && !isLeaving(*popup) ? popups.unloadAndHideView(popup.get())
                                                           : Promise<>::resolved();
                    })
        .ifPossible()
        .then(this, [this] { isBusy = false; });
}

// A screen that leaves the key to its layer goes back to the previous screen.
void BackKey::goBack(UIScreen& screen) {
    isBusy = true;
    screen.onBackButton()
        .catchError(this,
                    [layer = screen.layer](const Failure&) {
                        return layer ? layer->goBack().then([](const Ref<UIView>&) {}) : Promise<>::resolved();
                    })
        .catchError(tellFailure)
        .then(this, [this] { isBusy = false; });
}

// Needed when neither the next screen nor the previous one could be loaded, so that no screen is left.
void BackKey::goHome() {
    isBusy = true;
    FlowManager::instance()->loadFrontEndScreen(mainMenuScreen).orTold().then(this, [this] { isBusy = false; });
}

void BackKey::askToLeave() {
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), translate("common", "leave-message"),
                                                    true, SoundClipTypes::popupEnterNegative);
    modal->addButton("CANCEL", translate("tournaments", "keep-playing"));
    modal->addButton("LEAVE", translate("common", "leave"));
    UIManager::instance()->openGenericPopup(modal).then([](const std::optional<std::string>& answer) {
        if (answer == "LEAVE") ApplicationExt::Quit();
    });
}

}
