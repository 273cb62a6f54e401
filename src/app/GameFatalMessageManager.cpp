#include "app/GameFatalMessageManager.h"

#include "app/ApplicationExt.h"
#include "app/GameSceneManager.h"
#include "app/ReloadManager.h"
#include "assets/AssetSettings.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugService.h"
#include "engine/device/Device.h"
#include "net/services/BuildSettings.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<GameFatalMessageManager> fatalMessageManagerClass("Game.FatalMessageManager");

static std::string systemText(std::string_view key) { return translate("system", key); }
static std::string alertTitle() { return translate("common", "alert"); }

// In the player's own time zone: "3/5/2024 07:09".
static std::string suspensionText(const RequestException& failure) {
    auto* suspended = dynamic_cast<const UserSuspendedException*>(&failure);
    if (!suspended || !suspended->suspendedUntilDT) return systemText("accountSuspended-body");
    const auto end = TimeUtil::instantToSystemDateTime(*suspended->suspendedUntilDT);
    char time[16];
    std::snprintf(time, sizeof time, " %02d:%02d", end.hour, end.minute);
    const std::string until =
        translate("system", "accountSuspended-body-date", {{"date", shortDate(*suspended->suspendedUntilDT) + time}});
    return suspended->cause ? until + "\n\n" + suspended->cause.message() : until;
}

static void openStorePage() { Device::current().openLink(World::current().part<BuildSettings>().storePage()); }

static void reload(const std::string& reason) {
    const std::string what = "FATALMESSAGE: reloaded due to: " + reason;
    DebugService::logInfo(what);
    ReloadManager::reloadNextFrame(what);
}

void GameFatalMessageManager::created() {
    SceneBehaviourSingleton::created();
    auto* initializers = StartupInitializerManager::instance();
    if (!initializers) return;
    initializers->addInitializer<CoreSystemsManager>(this, &GameFatalMessageManager::startupInitializer);
    // If one part of the start fails, the parts that wait for it never begin, and the player would look at the splash
    // for ever.
    initializers->initializationFailed.subscribe(this, [this](const Failure&) {
        if (!UIManager::instance()) return alertAndQuit();
        showFatalGameServerMessage(RequestErrorCode::SERVICE_ERROR);
    });
}

Routine GameFatalMessageManager::startupInitializer() {
    EventHub::instance()->subscribe<ServiceExceptionEvent>(
        this, [this](const ServiceExceptionEvent& event) { handleServiceExceptionEvent(*event.exception); });
    co_return;
}

// False if there is a message already. From here on nothing else is reported, and no lock keeps the player from the
// message, not even one that other code takes only now over a connection that has stopped.
bool GameFatalMessageManager::claimMessage() {
    if (std::exchange(isBusy, true)) return false;
    if (auto* locks = InputLockManager::instance()) locks->removeAllLocks();
    auto& locks = world().part<InputLocks>();
    locks.changed.subscribe(this, [&locks] { locks.removeAll(); });
    return true;
}

void GameFatalMessageManager::handleServiceExceptionEvent(const RequestException& failure) {
    if (!claimMessage()) return;
    switch (failure.errorCode) {
        case RequestErrorCode::INVALID_SESSION_ID:
            return showAndReload({alertTitle(), systemText("duplicateSession"), translate("common", "continue")},
                                 "INVALID SESSION");
        case RequestErrorCode::USER_SUSPENDED:
            return showAndReload({systemText("accountSuspended-title"), suspensionText(failure)}, "USER SUSPENDED");
        case RequestErrorCode::UPGRADE_REQUIRED:
            return showAndReload({systemText("forcedupdate-title"),
                                  systemText("forcedupdate-body-start") + systemText("forcedupdate-body+android") +
                                      systemText("forcedupdate-body-end"),
                                  systemText("forcedupdate-go")},
                                 "FORCED UPGRADE", openStorePage);
        case RequestErrorCode::VERSION_NOT_SUPPORTED:  // no button, because the player cannot go on
            openFatalPopup(
                std::make_shared<GenericModalData>(alertTitle(), systemText("versionNoLongerSupported"), false));
            return;
        case RequestErrorCode::SESSION_EXPIRED: return reload("Session expired");
        default: return showRequestMessage(failure.errorCode);
    }
}

void GameFatalMessageManager::showDefaultFatalPopup() {
    if (!claimMessage()) return;
    CrashManager::leaveBreadcrumb("showDefaultFatalPopup");
    const Message message = messageOf(RequestErrorCode::UNKNOWN_ERROR);
    showAndReload(message, message.body);
}

void GameFatalMessageManager::showFatalGameServerMessage(RequestErrorCode errorCode) {
    if (!claimMessage()) return;
    CrashManager::leaveBreadcrumb("showFatalGameServerMessage: " + std::string(enumText(errorCode)));
    showRequestMessage(errorCode);
}

void GameFatalMessageManager::showRequestMessage(RequestErrorCode errorCode) {
    const bool isInMaintenance = getService<RuntimeConfigServiceApi>().isInMaintenanceMode();
    const Message message = messageOf(isInMaintenance ? RequestErrorCode::MAINTENANCE_MODE : errorCode);
    showAndReload(message, message.body);
}

GameFatalMessageManager::Message GameFatalMessageManager::messageOf(RequestErrorCode errorCode) {
    switch (errorCode) {
        case RequestErrorCode::SERVICE_ERROR:
        case RequestErrorCode::RESPONSE_HANDLING_ERROR: return {alertTitle(), systemText("error")};
        case RequestErrorCode::MAINTENANCE_MODE:
            return {systemText("maintenance-title"), systemText("maintenance-body")};
        case RequestErrorCode::TOTAL_USER_LIMIT_EXCEEDED: return {alertTitle(), systemText("totalUserLimitExceeded")};
        case RequestErrorCode::CONCURRENT_USER_LIMIT_EXCEEDED:
            return {alertTitle(), systemText("concurrentUserLimitExceeded")};
        case RequestErrorCode::UNABLE_TO_LOGIN: return {alertTitle(), systemText("unableToLogIn")};
        default: return {systemText("cantConnectToServer-title"), systemText("cantConnectToServer-body")};
    }
}

void GameFatalMessageManager::showFatalDLCMessage(const Failure& failure) {
    if (failure.as<DownloadAbortedException>() || !claimMessage()) return;
    if (!UIManager::instance()) return alertAndQuit();
    const std::string what = failure ? failure.message() : "Unknown exception in showFatalDLCMessage";
    CrashManager::leaveBreadcrumb("showFatalDLCMessage ex:" + what);
    const std::string message = systemText("fatal-dlc-message");
    showAndReload({alertTitle(), message}, message);
    AnalyticsUtils::post("dlc-failure", {{"WHAT", what}});
}

void GameFatalMessageManager::showFatalOutOfSpaceMessage(const Failure& failure) {
    if (instance()) return instance()->showFatalDLCMessage(failure);
    if (!failure.as<DownloadAbortedException>()) alertAndQuit();
}

// For failures before there is an interface.
void GameFatalMessageManager::alertAndQuit() {
    Device::current()
        .alert("Alert",
               "There was a problem downloading new content. Check your device space and network connection. If this "
               "problem continues please contact customer support.",
               {"OK"})
        .then(detached([](int) { ApplicationExt::Quit(); }));
}

// The game starts anew even if the message itself cannot be shown.
void GameFatalMessageManager::showAndReload(const Message& message, const std::string& reason,
                                            std::function<void()> buttonPressed) {
    auto modal = std::make_shared<GenericModalData>(message.title, message.body, false);
    modal->addButton("ok", message.button.empty() ? translate("common", "ok") : message.button,
                     std::move(buttonPressed));
    openFatalPopup(modal)
        .then(this, [reason](const std::optional<std::string>&) { reload(reason); })
        .catchError(this, [reason](const Failure&) { reload(reason + " - ex"); });
}

Promise<std::optional<std::string>> GameFatalMessageManager::openFatalPopup(std::shared_ptr<GenericModalData> modal) {
    AnalyticsUtils::post("client-fatal-error-message",
                         {{"FATAL_ERROR_TITLE", *modal->title}, {"FATAL_ERROR_MESSAGE", *modal->message}});
    CrashManager::leaveBreadcrumb("fatal message: " + *modal->message);
    getService<ConnectionServiceApi>().stop();
    Promise<std::optional<std::string>> answer("fatal message");
    modal->alertPromise = answer;
    loadWindow(genericModal.on(LayerType::FatalMessage), modal).catchError(this, [answer](const Failure& failure) {
        answer.rejectIfPending(failure);
        return Ref<UIView>();
    });
    return answer;
}

}
