/*
 * Opens the device's share dialog with a text and, if wanted, a downloaded picture, then reports
 * the share once the device confirms it.
 */
#include "features/social/friends/ShareController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/text/PlainText.h"
#include "features/social/FriendServiceApi.h"
#include "ui/widgets/CustomScreenshot.h"

namespace Game {

static const ComponentClass<ShareController> shareClass("ShareController");

void ShareController::launchShareModal(const std::string& analyticFrom, const std::string& subject,
                                       const std::string& msg, const std::string& imageName) {
    // Without a picture there is nothing to wait for, and the empty path stands for "text only".
    if (imageName.empty() || isSameWord(imageName, "none")) return share(analyticFrom, subject, msg, "");
    // The callback runs after the download, so it holds its own copies of the texts.
    startRoutine(CustomScreenshot::downloadImage(imageHost() + "/" + imageName, [=, this](const Texture2D& picture) {
        constexpr const char* file = "Image.png";
        auto& folder = world().part<DataFolder>();
        // A failed download does not stop the share; it goes out with an empty path.
        if (picture) folder.write(file, encodePng(*picture));
        share(analyticFrom, subject, msg, picture ? folder.at(file).string() : "");
    }));
}

void ShareController::share(const std::string& analyticFrom, const std::string& subject, const std::string& msg,
                            const std::string& picturePath) {
    // A share that was not completed sends neither analytics nor the app invite. The invite does
    // not depend on analyticFrom.
    Device::current().share({subject, msg, picturePath}).then(this, [analyticFrom](bool isShared) {
        if (!isShared) return;
        sendAnalyticsInviteShare(analyticFrom, std::string(Device::current().operatingSystem()), true);
        getService<FriendServiceApi>().sendAppInvite().ifPossible();
    });
}

void ShareController::sendAnalyticsInviteShare(const std::string& analyticFrom, const std::string& platform,
                                               bool isExternal) {
    // Shares from other places are not counted in the invite flow. The platform is added only for
    // external ones.
    if (analyticFrom != "friend-invite") return;
    Json::Object told{{"CONTEXT", isExternal ? "external" : "internal"}, {"SENT_BY", player().id}};
    if (isExternal) told["SEND_PLATFORM"] = platform;
    AnalyticsUtils::post("invite-flow", told);
}

}
