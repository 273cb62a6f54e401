/*
 * Tells the rest of the game when the player leaves the app and comes back, and holds the
 * connection and the input meanwhile. pauseInstant links the two ends: it is set on leaving and
 * cleared only when the connection is back. Both ends publish the same event type, and the second
 * one carries the duration.
 */
#include "app/ResumeManager.h"

#include "account/LoginManager.h"
#include "app/StartupManager.h"
#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/time/TimeUtil.h"
#include "net/services/ConnectionServiceApi.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<ResumeManager> resumeManagerClass("Game.ResumeManager");

void ResumeManager::created() {
    SceneBehaviourSingleton::created();
    StartupInitializerManager::instance()->addInitializer<LoginManager>(this, &ResumeManager::startupInitializer);
}

void ResumeManager::applicationPaused(bool isPaused) { isPaused ? handlePause() : handleResume(); }

void ResumeManager::handlePause() {
    CrashManager::leaveBreadcrumb("ApplicationPaused");
    // Leaving again before the connection is back keeps the first instant and publishes nothing
    // new. Away at 0 s, briefly back at 20 s, away again and back for good at 60 s counts as one
    // pause of 60 s.
    if (!pauseInstant) {
        pauseInstant = TimeUtil::now();
        eventBus().Publish(ApplicationPauseEvent());
    }
    if (!StartupManager::loadingComplete()) return;
    getService<ConnectionServiceApi>().pause();
    if (auto* locks = InputLockManager::instance())
        locks->addLock(RESUME_MANAGER_LOCK, !GameModeManager::isReplayGameMode());
}

void ResumeManager::handleResume() {
    if (!pauseInstant) return;
    getService<ConnectionServiceApi>()
        .resume()
        .orTold()  // the connection reports failures itself
        .then(this, [this] { handleReturn(); });
}

// Called once the connection is back. The player may have left again meanwhile.
void ResumeManager::handleReturn() {
    // Two quick returns can both get here. The first clears the instant, so the second does
    // nothing.
    if (!pauseInstant || world().isPaused()) return;
    CrashManager::leaveBreadcrumb("ApplicationResumed");
    ApplicationPauseEvent event;
    event.durationPaused = TimeUtil::now() - *std::exchange(pauseInstant, {});
    eventBus().Publish(event);
    if (auto* locks = InputLockManager::instance()) locks->removeLock(RESUME_MANAGER_LOCK);
}

}
