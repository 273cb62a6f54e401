#pragma once
#include "analytics/Outbox.h"
#include "core/CrashManager.h"
#include "engine/world/World.h"

namespace Game {

// Sends failures to the server's collector, which shows them on the player's page. They also stand in the console log.
class CollectedFailures final : public CrashReporter, public std::enable_shared_from_this<CollectedFailures> {
public:
    explicit CollectedFailures(World& world) : world(world) {}
    void start(const Configuration& configuration) override;
    void setUser(const std::string& userId, const std::string& userName) override;
    void report(const Failure& handled, const Metadata& buildInfo) override;

private:
    World& world;
    std::string player;  // empty before the login
    std::optional<Outbox> outbox;
};

}
