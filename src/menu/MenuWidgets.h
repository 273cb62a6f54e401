#pragma once
#include "menu/MenuEntries.h"

namespace Game {

std::vector<MenuEntries::Widget> widgetsOf(World& world, MenuEntries::Place place);  // the lowest rank first
bool isWanted(const MenuEntries::Widget& widget);
Node* build(const MenuEntries::Widget& widget, Node& into);  // none, and reported, when it cannot be built

// All that are wanted now, or the first ones where there is little room. Gives how many there are.
int buildWidgets(Node& into, MenuEntries::Place place);

std::vector<std::string> widgetBlueprints(World& world);  // of all, to be read ahead

}
