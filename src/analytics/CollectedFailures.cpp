/*
 * Hands each failure to the base reporter and then sends it through an outbox together with the
 * player's id. The outbox exists only after start; a failure handled before that goes to the base
 * reporter alone.
 */
#include "analytics/CollectedFailures.h"

namespace Game {

void CollectedFailures::start(const Configuration& configuration) { outbox.emplace("failures", configuration.apiKey); }

void CollectedFailures::setUser(const std::string& userId, const std::string&) {
    player = userId;
    if (outbox) outbox->flush();  // what could not be sent before the game had ended
}

void CollectedFailures::report(const Failure& handled, const Metadata& buildInfo) {
    CrashReporter::report(handled, buildInfo);
    Json value = Json::object();
    for (auto& [name, number] : buildInfo) value[name] = Json(number);
    // Holding self keeps the reporter alive until the posted task has run, so it must be owned by
    // a shared_ptr.
    world.post([this, self = shared_from_this(), message = handled.message(), value = std::move(value)] {
        if (!outbox) return;
        outbox->tell("track", player, message, value);
        outbox->flush();
    });
}

}
