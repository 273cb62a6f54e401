#include "engine/object/Event.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

void detail::reportListener() {
    Failure failure = Failure::current();
    if (World* world = World::currentOrNone())
        world->report(failure, "a listener");
    else
        logError("exception in a listener: " + failure.message());
}

}
