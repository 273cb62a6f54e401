/*
 * Picks the widgets of one place by rank and builds those that are wanted. A widget that throws is
 * logged and left out, so the others still appear.
 */
#include "menu/MenuEntries.h"

#include <limits>

#include "core/CrashManager.h"
#include "engine/blueprint/Blueprint.h"

namespace Game {

std::vector<MenuEntries::Widget> widgetsOf(World& world, MenuEntries::Place place) {
    std::vector<MenuEntries::Widget> found;
    for (auto& widget : world.part<MenuEntries>().widgets)
        if (widget.place == place) found.push_back(widget);
    // Stable, so widgets of equal rank keep their order in the list.
    std::ranges::stable_sort(found, {}, &MenuEntries::Widget::rank);
    return found;
}

bool isWanted(const MenuEntries::Widget& widget) try { return !widget.isWanted || widget.isWanted(); } catch (...) {
    CrashManager::logNonFatalHandledException(Failure::current());
    return false;
}

std::vector<std::string> widgetBlueprints(World& world) {
    std::vector<std::string> paths;
    for (auto& widget : world.part<MenuEntries>().widgets) paths.push_back(widget.blueprint);
    return paths;
}

Node* build(const MenuEntries::Widget& widget, Node& into) try {
    return &Blueprint::load(into.world(), widget.blueprint)->instantiate(&into);
} catch (...) {
    CrashManager::logNonFatalHandledException(Failure::current());
    return nullptr;
}

int buildWidgets(Node& into, MenuEntries::Place place) {
    using enum MenuEntries::Place;
    const int room = place == Alert ? 1 : place == Card ? 2 : std::numeric_limits<int>::max();
    int count = 0;
    for (auto& widget : widgetsOf(into.world(), place))
        if (count < room && isWanted(widget) && build(widget, into)) ++count;
    return count;
}

}
