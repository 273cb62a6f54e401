#include "features/social/ProfilePicController.h"

#include "core/ContentHost.h"
#include "core/services/ServiceLocator.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"

namespace Game {

static const ComponentClass<ProfilePicController> profilePicControllerClass("ProfilePicController");

static constexpr std::string_view picturesOfTheGame = "Images/";  // others come from the web

void ProfilePicController::describe(Fields<ProfilePicController>& f) {
    f.optional("profilePicImage", &ProfilePicController::profilePicImage);
    f.optional("frameImage", &ProfilePicController::frameImage);
    f.optional("iconImage", &ProfilePicController::iconImage);
}

void ProfilePicController::created() {
    if (!profilePicImage) profilePicImage = node().findBelow<WebImage>(Inactive::Include);
    if (iconImage) iconImage->node().setActive(false);
}

Promise<> ProfilePicController::setUserAndImage(const SocialUserInfo& info) {
    checkForFrameAndIconUpdate(info);
    return setUserAndImage(info.userId, info.imageUrl);
}

Promise<> ProfilePicController::setUserAndImage(const std::string& uid, const std::string& imageUrl) {
    userId = uid;
    if (!imageUrl.empty()) return setPicture(imageUrl);
    showDefaultPicture();
    auto* users = UserInfoManager::instance();
    if (uid.empty() || !users) return Promise<>::rejected(NonFatalException("nobody to show"));
    return users->getSocialUserInfoData(uid).then(this, [this, uid](const SocialUserInfo& info) {
        if (userId != uid) return;
        checkForFrameAndIconUpdate(info);
        setPicture(info.imageUrl).catchError([] {});
    });
}

Promise<> ProfilePicController::setPicture(const std::string& imageUrl) {
    auto* users = UserInfoManager::instance();
    const auto bot = users ? users->getBotInfoIfIsBot(userId) : std::nullopt;
    const std::string& picture = bot ? bot->second : imageUrl;
    if (picture.starts_with(picturesOfTheGame)) return profilePicImage->setResourceImageDefaultOnFail(picture);
    return profilePicImage->setImageUrl(picture);
}

Promise<> ProfilePicController::setUserAndImageIfNecessary(const SocialUserInfo& info) {
    if (userId != info.userId) return setUserAndImage(info);
    return Promise<>::rejected(NonFatalException("Not Necessary to update user and image"));
}

Promise<> ProfilePicController::setFTUEBotUser() {
    userId = UserInfoManager::ftueBotUserId;
    return setPicture("");
}

void ProfilePicController::reset() {
    userId.clear();
    showDefaultPicture();
    checkForFrameAndIconUpdate({});
}

void ProfilePicController::showDefaultPicture() {
    profilePicImage->setResourceImageDefaultOnFail(UserInfoManager::UNKNOWN_IMAGE);
}

void ProfilePicController::checkForFrameAndIconUpdate(const SocialUserInfo& info) {
    if (!frameImage || !iconImage) return;
    auto* services = ServiceLocator::instance();
    const GameData gameData = services && services->hasService<GameDataServiceApi>()
                                  ? services->getService<GameDataServiceApi>().getCachedGlobalGameData()
                                  : nullptr;
    const FrameItem* frame = gameData ? gameData->frameItems.get(info.frameId) : nullptr;
    const bool hasIcon = frame && info.celebrity;
    iconImage->node().setActive(hasIcon);
    if (!frame) return frameImage->setToDefaultImage();
    const std::string name = (*frame)["baseUrl"].asText() + ".png";
    frameImage->setImageUrl(imageHost() + "/FRAME_" + name).catchError([] {});
    if (hasIcon) iconImage->setImageUrl(imageHost() + "/ICON_" + name).catchError([] {});
}

}
