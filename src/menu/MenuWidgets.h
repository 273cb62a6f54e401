#pragma once
#include "menu/MenuEntries.h"

namespace Game {

std::vector<MenuEntries::Widget> widgetsOf(World& world, MenuEntries::Place place);  // the lowest rank first
bool isWanted(const MenuEntries::Widget& widget);
Node* build(const MenuEntries::Widget& widget, Node& into);  // if it cannot be built: none, and a report

// Builds all entries that are wanted now, or only the first ones where there is little room. Returns their number.
int buildWidgets(Node& into, MenuEntries::Place place);

std::vector<std::string> widgetBlueprints(World& world);  // for reading them ahead

}
