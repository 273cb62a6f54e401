#include "ui/views/MenuScreen.h"

#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"

namespace Game {

static const ComponentClass<MenuScreen> menuScreenClass("MenuScreen");

void MenuScreen::describe(Fields<MenuScreen>& f) {
    f.inherit<UIScreen>();
    f.method("goHome", &MenuScreen::goHome);
}

void MenuScreen::goHome() {
    if (auto* flow = FlowManager::instance())  // which tells the player when there is no way
        flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).catchError([](const Failure&) {});
}

Promise<> MenuScreen::onBackButton() {
    goHome();
    return Promise<>::resolved();
}

}
