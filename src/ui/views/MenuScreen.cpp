/*
 * Leads the player out of a menu screen: back through the layer's history, or home when that is
 * not possible.
 */
#include "ui/views/MenuScreen.h"

#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UILayer.h"

namespace Game {

static const ComponentClass<MenuScreen> menuScreenClass("MenuScreen");

void MenuScreen::describe(Fields<MenuScreen>& f) {
    f.inherit<UIScreen>();
    f.method("goHome", &MenuScreen::goHome);
    f.method("goBack", &MenuScreen::goBack);
}

void MenuScreen::goHome() {
    if (auto* flow = FlowManager::instance())  // it tells the player if there is no way back
        flow->loadFrontEndScreen(mainMenuScreen).catchError(tellFailure);
}

void MenuScreen::goBack() {
    // The current screen counts as an entry, so going back takes at least two.
    if (!layer || layer->getHistoryCount() < 2) return goHome();
    layer->goBack().then([](const Ref<UIView>&) {}).catchError(this, [this](const Failure&) { goHome(); });
}

Promise<> MenuScreen::onBackButton() {
    goBack();
    // Resolved at once, without waiting for the previous screen to load.
    return Promise<>::resolved();
}

}
