/*
 * Registers the two tab button components under their class names.
 */
#include "ui/widgets/TabButton.h"

namespace Game {

namespace {
const ComponentClass<TabButton> tabButtonClass("TabButton");
const ComponentClass<LoadViewTabButton> loadViewTabButtonClass("LoadViewTabButton");
}

}
