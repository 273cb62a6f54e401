/*
 * Ties the server connection to sign-in, configuration and maintenance. New credentials are stored
 * in the world's SignIn and start the proxy, which calls back for its address and its headers.
 * What the proxy reports comes out as events for the rest of the game. Maintenance that hits the
 * player leaves through the same exception event as a failed connection.
 */
#include "net/services/ConnectionService.h"

#include "account/UserServiceApi.h"
#include "core/text/Guid.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugButtons.h"
#include "engine/text/PlainText.h"
#include "net/services/BuildSettings.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "net/services/SignIn.h"

namespace Game {

namespace {

// Kept as a part of the world and not as a member, so that it does not depend on the life of one
// ConnectionService.
struct BootTimeConfig {
    std::optional<RuntimeConfig> config;
};

}

// The callbacks use `this`. The proxy is the last member, so the session id and the publishers
// exist before it and are destroyed after it.
ConnectionService::ConnectionService()
    : world(World::current()),
      sessionID(newGuid()),
      proxy({.urlSupplier = [this] { return webSocketUrl(); },
             .requestDecorator = [this](HttpHeaders& headers) { applyAuthCredentials(headers); },
             .publishSideband = [this](SidebandDataUpdatedEvent event) { sidebands.publish(std::move(event)); },
             .publishException =
                 [this](RequestExceptionPointer exception) { exceptions.publish({.exception = exception}); }}) {
    // Stays set until the first real credentials arrive; empty ones do not clear it.
    world.part<SignIn>().isAwaited = true;
    proxy.connectionStatusChanged().subscribe(this,
                                              [this](bool connected) { status.publish({.connected = connected}); });
    EventHub::instance()->subscribe<AuthCredentialsUpdatedEvent>(
        this,
        [this](const AuthCredentialsUpdatedEvent& event) { handleUpdatedAuthCredentials(event.authCredentials); });
    eventBus().Subscribe<MaintenanceStatusUpdatedEvent>(
        this, [this](const MaintenanceStatusUpdatedEvent& event) { handleMaintenanceStatusUpdatedEvent(event); });
}

// Empty credentials are stored too, so applyAuthCredentials() throws from then on, but they
// neither start nor stop the proxy here.
void ConnectionService::handleUpdatedAuthCredentials(const std::optional<AuthCredentials>& credentials) {
    auto& signIn = world.part<SignIn>();
    // Must come before proxy.start(), because the headers are built from these credentials.
    signIn.credentials = credentials;
    if (!credentials) return;
    signIn.isAwaited = false;
    signIn.updated();
    proxy.start();
}

std::string ConnectionService::webSocketUrl() const {
    auto& config = world.part<BootTimeConfig>().config;
    // A missing configuration is not remembered: this call throws, and the next one asks again.
    if (!config) config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    if (!config) throw std::runtime_error("Runtime config is null!");
    const std::string& url = config->gameServerURL;
    return (url.starts_with("http") ? "ws" + url.substr(4) : url) + "/ws-api/";
}

void ConnectionService::applyAuthCredentials(HttpHeaders& headers) const {
    const SignIn& player = world.part<SignIn>();
    if (!player.credentials) throw std::runtime_error("No auth credentials provided");
    player.addTo(headers);
    headers.add("Session-Id", sessionID);
    if (maintenanceWindowId) headers.add("maintenance-window-id", std::to_string(*maintenanceWindowId));
    headers.add("client-os", BuildVersion::platform);
    headers.add("client-version", BuildVersion::connectionText());
    if (world.part<DebugButtons>().areOn) headers.add("client-tester", "true");
    // Rounds down to whole seconds.
    headers.add("client-time", toText(Instant(std::chrono::floor<std::chrono::seconds>(TimeUtil::now()))));
    // Both values are scaled by 1000 for the header: 0.25 is sent as 250.
    headers.add("client-time-offset", numberText(TimeUtil::averageServerTimeOffset() * 1000));
    headers.add("client-time-latency", numberText(TimeUtil::averageLatency() * 1000));
    // The connection can be made without a user service or a user id; the header is then left out.
    if (!serviceIfAny<UserServiceApi>()) return;
    if (auto userId = getService<UserServiceApi>().getUserId()) headers.add("client-userid", *userId);
}

// An exempt player is never interrupted. For the others, a window mismatch is enough even without
// a status.
void ConnectionService::handleMaintenanceStatusUpdatedEvent(const MaintenanceStatusUpdatedEvent& event) {
    if (event.userExempt) return;
    bool isLimited = event.maintenanceStatus && event.maintenanceStatus->state == MaintenanceState::LIMITED;
    if (event.windowMismatch || isLimited)
        exceptions.publish({.exception = std::make_shared<RequestException>(RequestErrorCode::MAINTENANCE_MODE)});
}

}
