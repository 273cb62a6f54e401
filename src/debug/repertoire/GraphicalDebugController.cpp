#include "core/services/SceneBehaviourSingleton.h"

// A name that scenes may use; it does nothing.
namespace Game {

namespace {
struct GraphicalDebugController final : SceneBehaviourSingleton<GraphicalDebugController> {
    static void describe(Fields<GraphicalDebugController>&) {}
};
const ComponentClass<GraphicalDebugController> graphicalDebugClass("GraphicalDebugController");
}

}
