/*
 * Turns maintenance pushes into events that say whether this player is exempt. A push waits for
 * the login, is stored by updateMaintenanceStatus(), and leaves through publishUpdate(). If
 * limited maintenance meets a running match, the event is held back until the match is over.
 */
#include "net/services/MaintenanceService.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"

namespace Game {

void MaintenanceService::listenTo(GameServerProxy& proxy) {
    proxy.topic<MaintenanceTopic>().subscribe<MaintenanceStatusUpdatedMessage>(
        this, [this](const MaintenanceStatusUpdatedMessage& push) {
            // Copies the push, because it may be applied long after the handler has returned.
            auto apply = [this, push] {
                updateMaintenanceStatus(push.maintenanceStatus, push.windowMismatch, push.passthroughUser);
            };
            if (auto login = getService<UserServiceApi>().getUserLoginDataPromise()) return login->done(this, apply);
            // Before the login has begun there is no promise to follow, so this waits for one to
            // appear and then follows it.
            auto hasBegun = [](auto&) { return getService<UserServiceApi>().getUserLoginDataPromise().has_value(); };
            AutoPromiseTimer::instance()
                ->WaitUntil(hasBegun)
                .then(this, [] { return *getService<UserServiceApi>().getUserLoginDataPromise(); })
                .done(this, apply);
        });
}

bool MaintenanceService::isTemporaryExemptionActive() const {
    auto user = getService<UserServiceApi>().getUser();
    if (user && user->h2hUserData->activeMatch) return true;
    auto& isPlayed = world.part<LiveMatch>().isPlayed;
    // Empty until a game mode sets it, and calling an empty std::function throws.
    return isPlayed && isPlayed();
}

void MaintenanceService::updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool mismatch,
                                                 bool passthrough) {
    maintenanceStatus = status;
    windowMismatch = mismatch;
    passthroughUser = passthrough;
    temporaryExemption = isTemporaryExemptionActive();
    bool mayFinish = status && status->state == MaintenanceState::LIMITED && !windowMismatch && temporaryExemption;
    // While a wait is running, a further status is published at once and starts no second wait.
    // The running wait later publishes the members as they are then, so the newest status counts.
    if (!mayFinish || isWaitingForMatch) return publishUpdate();
    isWaitingForMatch = true;
    AutoPromiseTimer::instance()->WaitWhile([this](auto&) { return isTemporaryExemptionActive(); }).done(this, [this] {
        isWaitingForMatch = temporaryExemption = false;
        publishUpdate();
    });
}

void MaintenanceService::publishUpdate() {
    bool isStrict = maintenanceStatus && maintenanceStatus->state == MaintenanceState::STRICT;
    MaintenanceStatusUpdatedEvent event;
    event.maintenanceStatus = maintenanceStatus;
    event.windowMismatch = windowMismatch;
    // With a match running, LIMITED gives true and STRICT gives false; a passthrough user is
    // exempt in both.
    event.userExempt = passthroughUser || (temporaryExemption && !isStrict);
    eventBus().Publish(event);
}

}
