/*
 * Sets up the component class for TabButton under that name.
 */
#include "ui/framework/TabButton.h"

namespace Qorvane {

namespace {
const ComponentClass<TabButton> tabButtonClass("TabButton");
}

}
