/*
 * Compares two ways of telling 100 subscribers about an event. The hub gets a batch of events and
 * then one frame of the world, and both count in its time; the bus is called directly, with no
 * frame. Both kinds of handler add to the same sum, so a delivery does the same work on either
 * side.
 */
#include "Bench.h"
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"

using namespace Game;

namespace {

struct StrokeEvent : EventHubEvent {
    int strokes = 0;
};
struct ShotEvent : EventBase {
    int strokes = 0;
};

// With 100 subscribers: those of the hub are reached over a frame of the game.
Bench events("core", [] {
    World world({.clock = std::make_shared<ManualClock>()});
    World::Scope scope(world);
    auto& hub = Node::create("hub").add<EventHub>();
    auto& bus = Node::create("bus").add<EventBusRef>().eventBus;
    Published<StrokeEvent> published;
    std::int64_t heard = 0;
    // Declared after `world` and `heard`, so the subscribers are destroyed before either of them.
    std::vector<std::unique_ptr<Object>> subscribers;
    for (int i = 0; i < 100; ++i) {
        Object* subscriber = subscribers.emplace_back(std::make_unique<Object>()).get();
        hub.subscribe<StrokeEvent>(subscriber, [&heard](const StrokeEvent& event) { heard += event.strokes; });
        bus.Subscribe<ShotEvent>(subscriber, [&heard](const ShotEvent& event) { heard += event.strokes; });
    }
    world.frame();
    constexpr int batch = 1000;
    double hubSeconds = secondsPerCall([&] {
        for (int i = 0; i < batch; ++i) published.publish({});
        world.frame();
    });
    double busSeconds = secondsPerCall([&] {
        for (int i = 0; i < batch; ++i) bus.Publish(ShotEvent());
    });
    // A batch is 1,000 events, so 0.002 s for a batch reads as 500,000 events a second. Deliveries
    // are a hundred times as many.
    report("core.hub_events_to_100_subscribers", batch / hubSeconds, "1/s");
    report("core.bus_events_to_100_subscribers", batch / busSeconds, "1/s");
});

}
