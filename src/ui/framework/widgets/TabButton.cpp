/*
 * Registers the component class under the name "TabButton".
 */
#include "ui/framework/widgets/TabButton.h"

namespace Qorvane {

namespace {
const ComponentClass<TabButton> tabButtonClass("TabButton");
}

}
