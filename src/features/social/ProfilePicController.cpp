#include "features/social/ProfilePicController.h"

#include "account/UserServiceApi.h"
#include "core/ContentHost.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Element.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/ProfileButton.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"

namespace Game {

static const ComponentClass<ProfilePicController> profilePicControllerClass("ProfilePicController");

static constexpr std::string_view picturesOfTheGame = "Images/";  // others come from the web

void ProfilePicController::describe(Fields<ProfilePicController>& f) {
    f.optional("profilePicImage", &ProfilePicController::profilePicImage);
    f.optional("clubAvatar", &ProfilePicController::clubAvatar);
}

void ProfilePicController::created() {
    if (!profilePicImage) profilePicImage = node().findBelow<WebImage>(Inactive::Include);
    node().getOrAdd<ProfileButton>();
    hear<CurrentUserSocialInfoUpdatedEvent>(this, [this](const CurrentUserSocialInfoUpdatedEvent& event) {
        if (event.socialUserInfo && event.socialUserInfo->userId == userId)
            setUserAndImage(*event.socialUserInfo).ifPossible();
    });
}

Promise<> ProfilePicController::setUserAndImage(const SocialUserInfo& info) {
    checkForFrameAndIconUpdate(info);
    userId = info.userId;
    checkForGuildLogoUpdate(clubOf(info));
    return setUserAndImage(info.userId, info.imageUrl);
}

Promise<> ProfilePicController::setUserAndImage(const std::string& uid, const std::string& imageUrl) {
    userId = node().getOrAdd<ProfileButton>().userId = uid;
    if (!imageUrl.empty()) return setPicture(imageUrl);
    showDefaultPicture();
    auto* users = UserInfoManager::instance();
    if (uid.empty() || !users) return Promise<>::rejected(NonFatalException("nobody to show"));
    return users->getSocialUserInfoData(uid).then(this, [this, uid](const SocialUserInfo& info) {
        if (userId != uid) return Promise<>::resolved();
        checkForFrameAndIconUpdate(info);
        checkForGuildLogoUpdate(clubOf(info));
        return setPicture(info.imageUrl).ifPossible();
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
    if (userId != info.userId || guildId != clubOf(info)) return setUserAndImage(info);
    return Promise<>::rejected(NonFatalException("Not Necessary to update user and image"));
}

Promise<> ProfilePicController::setFTUEBotUser() {
    userId = node().getOrAdd<ProfileButton>().userId = UserInfoManager::ftueBotUserId;
    return setPicture("");
}

void ProfilePicController::reset() {
    userId.clear();
    node().getOrAdd<ProfileButton>().userId.clear();
    showDefaultPicture();
    checkForFrameAndIconUpdate({});
    checkForGuildLogoUpdate("");
}

std::string ProfilePicController::clubOf(const SocialUserInfo& info) {
    if (info.userId.empty() || !info.guildId.empty()) return info.guildId;
    auto* services = ServiceLocator::instance();
    const auto user = services ? services->getService<UserServiceApi>().getUser() : nullptr;
    return user && user->id == info.userId ? user->guildUserData->activeGuild : "";
}

void ProfilePicController::checkForGuildLogoUpdate(const std::string& newGuildId) {
    guildId = newGuildId;
    if (!clubAvatar) return;
    clubAvatar->reset();
    clubAvatar->node().setActive(false);
    if (!showClubAvatar || guildId.empty()) return;
    getService<GuildServiceApi>()
        .getGuildSummary(guildId)
        .then(this,
              [this, uid = userId, club = guildId](const GuildSummary& summary) {
                  if (userId != uid || guildId != club) return;
                  clubAvatar->node().setActive(true);
                  clubAvatar->setImageUrl(summary.logo).ifPossible();
              })
        .ifPossible();
}

void ProfilePicController::showDefaultPicture() {
    profilePicImage->setResourceImageDefaultOnFail(UserInfoManager::UNKNOWN_IMAGE);
}

// The name from which the addresses of the frame's pictures are made; empty when the game data has no such frame.
static std::string frameName(const std::string& frameId) {
    const auto* service = serviceIfAny<GameDataServiceApi>();
    const GameData gameData = service ? service->getCachedGlobalGameData() : nullptr;
    const FrameItem* frame = gameData ? gameData->frameItems.get(frameId) : nullptr;
    return frame ? frame->baseUrl : "";
}

void ProfilePicController::checkForFrameAndIconUpdate(const SocialUserInfo& info) {
    showFrame(frameName(info.frameId), info.celebrity);
}

Promise<> ProfilePicController::setUserAndImageOverrideFrameAndIcon(const SocialUserInfo& info,
                                                                    const std::string& overrideFrameId) {
    const std::string name = frameName(overrideFrameId);
    showFrame(name.empty() ? "VIP_GOLD" : name, true);
    userId = info.userId;
    checkForGuildLogoUpdate(clubOf(info));
    return setUserAndImage(info.userId, info.imageUrl);
}

// For the first star who is shown: most pictures never need it. The sign is as large as suits the picture.
static void addFrame(ProfilePicController& player) {
    constexpr float share = 0.38f, over = 0.05f;
    Node& frame = Blueprint::load(player.world(), "Components/StarFrame")->instantiate(&player.node());
    player.frameImage = frame.child("frameImage")->get<WebImage>();
    player.iconImage = frame.child("iconImage")->get<WebImage>();
    Element& sign = *Element::of(player.iconImage->node());
    sign.setAnchors(Vec2(1 + over - share), Vec2(1 + over));
    sign.setOffsets({}, {});
}

void ProfilePicController::showFrame(const std::string& name, bool hasIcon) {
    if (!frameImage && name.empty()) return;
    if (!frameImage) addFrame(*this);
    iconImage->node().setActive(hasIcon && !name.empty());
    if (name.empty()) return frameImage->setToDefaultImage();
    frameImage->setImageUrl(imageHost() + "/FRAME_" + name + ".png").ifPossible();
    if (hasIcon) iconImage->setImageUrl(imageHost() + "/ICON_" + name + ".png").ifPossible();
}

}
