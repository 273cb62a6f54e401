#include "app/FatalMessageManager.h"

#include "app/ApplicationExt.h"
#include "app/ReloadManager.h"
#include "assets/BlueprintPaths.h"
#include "assets/GameAssetManager.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "net/services/ConnectionServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<FatalMessageManager> fatalMessageManagerClass("Game.FatalMessageManager");

void FatalMessageManager::created() {
    SceneBehaviourSingleton::created();
    world().part<ContentParts>().showFatalDLCMessage = [](const Failure& failure) {
        if (instance()) instance()->showFatalDLCMessage(failure);
    };
}

void FatalMessageManager::showFatalDLCMessage(const Failure& failure) {
    if (failure.as<DownloadAbortedException>() || std::exchange(busy, true)) return;
    if (!UIManager::instance()) return alertAndQuit();
    if (auto* locks = InputLockManager::instance()) locks->removeAllLocks();
    CrashManager::leaveBreadcrumb("showFatalDLCMessage ex:" + failure.message());
    const std::string message = translate("system", "fatal-dlc-message");
    openFatalPopup(translate("common", "alert"), message).finally(this, [message] {
        ReloadManager::reloadNextFrame("FATALMESSAGE: reloaded due to: " + message);
    });
}

Promise<> FatalMessageManager::openFatalPopup(const std::string& title, const std::string& message) {
    CrashManager::leaveBreadcrumb("showDefaultFatalPopup: " + message);
    getService<ConnectionServiceApi>().stop();
    auto modal = std::make_shared<GenericModalData>(title, message, false);
    modal->addButton("ok", translate("common", "ok"));
    Promise<std::optional<std::string>> answer("fatal message");
    modal->alertPromise = answer;
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::GenericModal, LayerType::FatalMessage, modal)
        .catchError(this, [answer](const Failure& failure) {
            if (answer.isPending()) answer.reject(failure);
            return Ref<UIView>();
        });
    return answer.then(this, [](const std::optional<std::string>&) {});
}

void FatalMessageManager::showFatalOutOfSpaceMessage(const Failure& failure) {
    if (instance()) return instance()->showFatalDLCMessage(failure);
    if (!failure.as<DownloadAbortedException>()) alertAndQuit();
}

// Before there is an interface.
void FatalMessageManager::alertAndQuit() {
    Device::current()
        .alert("Alert",
               "There was a problem downloading new content. Check your device space and network connection. If this "
               "problem continues please contact customer support.",
               {"OK"})
        .then(detached([](int) { ApplicationExt::Quit(); }));
}

}
