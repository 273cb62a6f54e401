/*
 * Registers the container of a ball's look as a component by name.
 */
#include "presentation/ball/BallBlueprintData.h"

namespace Game {

static const ComponentClass<BallBlueprintDataContainer> ballBlueprintDataContainer("BallBlueprintDataContainer");

}
