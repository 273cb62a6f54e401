#include "analytics/AttributionService.h"

#include "analytics/Collector.h"
#include "core/text/Guid.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"

namespace Game {

static constexpr Duration askAgain = std::chrono::seconds(30);

namespace {
// Belongs to the process, because a soft restart does not count as a new start of the game, and its link has already
// been followed.
struct Run {
    std::string id = newGuid();
    std::set<std::string> answered;  // services that have answered
};
}

AttributionService::AttributionService(std::string name, std::string key)
    : name(std::move(name)), key(std::move(key)), outbox(this->name, this->key) {}

void AttributionService::start() {
    World& world = World::current();
    auto& run = world.part<Run>();
    if (isAsking || run.answered.contains(name)) return;
    isAsking = true;
    nextAsk = TimeUtil::now() + askAgain;
    world.part<Network>()
        .send(collectorRequest(name + "/start", key, writeJson(Json::object({{"run", run.id}}))))
        .then(this,
              [this](const HttpResponse& answer) {
                  isAsking = false;
                  if (answer.status != 200) return;
                  World::current().part<Run>().answered.insert(name);
                  onStarted(readJson(answer.body));
              })
        .ifPossible();
}

void AttributionService::track(const std::string& event, Json values) {
    outbox.tell("track", customerId, event, std::move(values));
}

void AttributionService::tick() {
    if (TimeUtil::now() >= nextAsk) start();
    outbox.tick();
}

}
