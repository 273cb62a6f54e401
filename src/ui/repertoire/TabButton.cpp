/*
 * Registers both kinds of tab under the names blueprints use.
 */
#include "ui/repertoire/TabButton.h"

namespace Game {

namespace {
const ComponentClass<TabButton> tabButtonClass("TabButton");
const ComponentClass<LoadViewTabButton> loadViewTabButtonClass("LoadViewTabButton");
}

}
