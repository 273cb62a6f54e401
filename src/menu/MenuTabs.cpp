#include "menu/MenuTabs.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"
#include "engine/tween/Tween.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<MenuTab> menuTabClass("MenuTab");
static const ComponentClass<MenuTabs> menuTabsClass("MenuTabs");

static constexpr Seconds untilHomeRests = 1s;
static constexpr const char* transitionLock = "HUD_TRANSITION_LOCK";

// --- one place

void MenuTab::describe(Fields<MenuTab>& f) {
    f("icon", &MenuTab::icon);
    f("label", &MenuTab::label);
    f("badge", &MenuTab::badge);
}

// The badge's class is added to the badge itself, because it switches the badge on and off.
void MenuTab::show(const MenuEntries::Tab& tab) {
    node().rename(inLowerCase(enumText(tab.place)));
    text = tab.text;
    icon->setSprite(tab.icon);
    localizeText();
    if (const auto* badgeClass = findComponentClass(tab.badge)) badge->add(*badgeClass);
}

void MenuTab::localizeText() {
    const std::size_t dot = text.find('.');
    label->setText(translate(text.substr(0, dot), text.substr(dot + 1)));
}

// --- all of them

void MenuTabs::describe(Fields<MenuTabs>& f) {
    f("place", &MenuTabs::place);
    f("places", &MenuTabs::places);
    f("group", &MenuTabs::group);
}

// The buttons join their group in the order in which they are made, so they are sorted first.
void MenuTabs::build() {
    tabs = world().part<MenuEntries>().tabs;
    tabs.push_back({.place = MenuEntries::TabPlace::Home,
                    .icon = "icons/home",
                    .text = "menu.home",
                    .screen = mainMenuScreen,
                    .menu = "HOME"});
    std::ranges::stable_sort(tabs, {}, &MenuEntries::Tab::place);
    for (auto& tab : tabs)
        if (auto* made = place.instantiate(places.get()).get<MenuTab>()) made->show(tab);
    group->onTabSelected.subscribe(this, [this](int index, UISelectableBase*) { handleTabChange(index); });
    highlight();
    // Reads the screens in the background, so that each one opens at once when it is tapped.
    callLater(this, untilHomeRests, [this] {
        std::vector<std::string> screens;
        for (auto& tab : tabs) screens.push_back(tab.screen);
        (void)world().part<Blueprints>().readAhead(std::move(screens));
    });
}

void MenuTabs::localizeText() {
    for (auto* tab : places->findAllBelow<MenuTab>(Inactive::Include)) tab->localizeText();
}

static Promise<> goTo(const MenuEntries::Tab& tab) try {
    if (tab.open) return tab.open();
    return FlowManager::instance()->loadFrontEndScreen({tab.screen});
} catch (...) {
    return Promise<>::rejected(Failure::current());
}

void MenuTabs::handleTabChange(int index) {
    if (index < 0 || index >= int(tabs.size())) return;
    const auto& tab = tabs[std::size_t(index)];
    isOnTheWay = true;
    AnalyticsUtils::post("enter-menu", {{"MENU", tab.menu}});
    lockedWhile(transitionLock, goTo(tab))
        .catchError(tellFailure)  // the player stays at the current place
        .then(this, [this] {
            isOnTheWay = false;
            highlight();
        });
}

void MenuTabs::update() {
    const auto isThere = [](const Ref<UIView>& view, LayerType type) { return UIManager::viewOn(type) == view.get(); };
    if (!isOnTheWay && !(isThere(screen, LayerType::Screen) && isThere(popup, LayerType::Popups))) highlight();
}

// A popup with a place of its own, such as the store, counts before the screen below it.
void MenuTabs::highlight() {
    screen = UIManager::viewOn(LayerType::Screen), popup = UIManager::viewOn(LayerType::Popups);
    int lit = -1, home = 0;
    for (const UIView* view : {screen.get(), popup.get()})
        for (std::size_t i = 0; i < tabs.size(); ++i) {
            if (tabs[i].place == MenuEntries::TabPlace::Home) home = int(i);
            if (view && view->path == tabs[i].screen) lit = int(i);
        }
    group->setSelected(lit < 0 ? home : lit);
}

}
