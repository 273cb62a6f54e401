/*
 * Shows a golfer's picture with its frame, celebrity sign and club badge, and opens the profile on
 * a tap. Callers give either full user info or just an id, which is then looked up through
 * UserInfoManager. Answers may arrive after the picture has moved on, so the current user and club
 * ids are stored first and each lookup's callback compares them with the ids it was started for.
 * The picture and its ProfileButton each hold a user id, and the methods here that change the user
 * keep the two in step.
 */
#include "features/social/ProfilePicController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Element.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<ProfilePicController> profilePicControllerClass("ProfilePicController");
const ComponentClass<ProfileButton> profileButtonClass("ProfileButton");

constexpr std::string_view picturesOfTheGame = "Images/";  // others come from the web

// Shows the player's own picture on the Avatar of its node.
class OwnPicture final : public Component {
public:
    static void describe(Fields<OwnPicture>&) {}

private:
    void started() override {
        const auto* users = serviceIfAny<UserServiceApi>();
        if (!users) return;  // a preview
        // The empty address makes setUserAndImage look the player up by id. Without an id the
        // default picture is shown.
        node().get<ProfilePicController>()->setUserAndImage(users->getUserId().value_or(""), "").ifPossible();
    }
};
const ComponentClass<OwnPicture> ownPictureClass("OwnPicture");

}

void ProfilePicController::describe(Fields<ProfilePicController>& f) {
    f.optional("profilePicImage", &ProfilePicController::profilePicImage);
    f.optional("clubAvatar", &ProfilePicController::clubAvatar);
}

void ProfilePicController::created() {
    // Inactive nodes are searched too. After these two lines profilePicImage is set, which the
    // other methods rely on, as they use it without a test.
    if (!profilePicImage) profilePicImage = node().findBelow<WebImage>(Inactive::Include);
    if (!profilePicImage) profilePicImage = node().add<WebImage>();  // shows nothing
    node().getOrAdd<ProfileButton>();
    if (!world().part<Blueprints>().isPreview) showDefaultPicture();  // until it is known who stands here
    // Keeps the picture up to date when the player's own info changes; pictures of other users
    // ignore the event.
    hear<CurrentUserSocialInfoUpdatedEvent>(this, [this](const CurrentUserSocialInfoUpdatedEvent& event) {
        if (event.socialUserInfo && event.socialUserInfo->userId == userId)
            setUserAndImage(*event.socialUserInfo).ifPossible();
    });
}

// Nobody has somebody else's face beside their name, however long their own picture takes.
void ProfilePicController::turnTo(const std::string& uid) {
    const std::string before = std::exchange(userId, uid);
    // Going from "a" to "b" puts the default picture up; "a" to "a" keeps the picture, so a
    // refresh does not flicker. From an empty id nothing is done, as reset has already shown the
    // default.
    if (!before.empty() && before != uid) showDefaultPicture();
}

Promise<> ProfilePicController::setUserAndImage(const SocialUserInfo& info) {
    checkForFrameAndIconUpdate(info);
    // Must come before the club update, whose callback remembers userId to recognise a late
    // answer.
    turnTo(info.userId);
    checkForGuildLogoUpdate(clubOf(info));
    return setUserAndImage(info.userId, info.imageUrl);
}

Promise<> ProfilePicController::setUserAndImage(const std::string& uid, const std::string& imageUrl) {
    // Sets the button's id and the picture's own in one step, so a tap opens the profile of
    // whoever is shown.
    turnTo(node().getOrAdd<ProfileButton>().userId = uid);
    // With an address the picture is set directly and frame and badge stay as they are. Only the
    // lookup below, which starts from a bare id, brings those along.
    if (!imageUrl.empty()) return setPicture(imageUrl);
    showDefaultPicture();
    auto* users = UserInfoManager::instance();
    if (uid.empty() || !users) return Promise<>::rejected(NonFatalException("nobody to show"));
    return users->getSocialUserInfoData(uid).then(this, [this, uid](const SocialUserInfo& info) {
        // The picture has turned to another user since the question was asked. The late answer
        // counts as done and changes nothing.
        if (userId != uid) return Promise<>::resolved();
        checkForFrameAndIconUpdate(info);
        checkForGuildLogoUpdate(clubOf(info));
        return setPicture(info.imageUrl).ifPossible();
    });
}

Promise<> ProfilePicController::setPicture(const std::string& imageUrl) {
    auto* users = UserInfoManager::instance();
    // Looks up userId, not an argument, so userId must be set before this is called. A computer
    // golfer's own picture replaces whatever address was given.
    const auto bot = users ? users->getBotInfoIfIsBot(userId) : std::nullopt;
    const std::string& picture = bot ? bot->second : imageUrl;
    // "Images/Anna" would be loaded as a resource of the game, while an address without that
    // prefix is fetched as a web image.
    if (picture.starts_with(picturesOfTheGame)) return profilePicImage->setResourceImageDefaultOnFail(picture);
    return profilePicImage->setImageUrl(picture);
}

Promise<> ProfilePicController::setUserAndImageIfNecessary(const SocialUserInfo& info) {
    // Only user and club are compared; a new address or frame for the same user in the same club
    // does not count as a change.
    if (userId != info.userId || guildId != clubOf(info)) return setUserAndImage(info);
    return Promise<>::rejected(NonFatalException("Not Necessary to update user and image"));
}

Promise<> ProfilePicController::setFTUEBotUser() {
    userId = node().getOrAdd<ProfileButton>().userId = UserInfoManager::ftueBotUserId;
    // The empty address is enough, because setPicture finds the computer golfer's picture by the
    // id set above.
    return setPicture("");
}

void ProfilePicController::reset() {
    // With both ids empty, answers still under way for the former user no longer match and are
    // dropped.
    userId.clear();
    node().getOrAdd<ProfileButton>().userId.clear();
    showDefaultPicture();
    checkForFrameAndIconUpdate({});
    checkForGuildLogoUpdate("");
}

std::string ProfilePicController::clubOf(const SocialUserInfo& info) {
    // A club named in the info is taken as it stands. The player's account is consulted only when
    // the info names none and its id is the player's own.
    if (info.userId.empty() || !info.guildId.empty()) return info.guildId;
    auto* services = ServiceLocator::instance();
    const auto user = services ? services->getService<UserServiceApi>().getUser() : nullptr;
    return user && user->id == info.userId ? user->guildUserData->activeGuild : "";
}

void ProfilePicController::checkForGuildLogoUpdate(const std::string& newGuildId) {
    // Stored even when there is no badge to show, because setUserAndImageIfNecessary compares it.
    guildId = newGuildId;
    if (!clubAvatar) return;
    // The old badge is hidden before the new club is asked for, so it never stands beside the
    // wrong player while the answer is awaited.
    clubAvatar->reset();
    clubAvatar->node().setActive(false);
    if (!showClubAvatar || guildId.empty()) return;
    getService<GuildServiceApi>()
        .getGuildSummary(guildId)
        .then(this,
              [this, uid = userId, club = guildId](const GuildSummary& summary) {
                  // Both are compared, since the same user may have changed club and another user
                  // may be in the same one.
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
    // A missing service, missing game data and an unknown id all end in an empty name, which
    // showFrame takes as no frame.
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
    // An unknown override falls back to VIP_GOLD, and the sign is shown whether or not the user is
    // a celebrity.
    showFrame(name.empty() ? "VIP_GOLD" : name, true);
    turnTo(info.userId);
    checkForGuildLogoUpdate(clubOf(info));
    // Passes id and address separately: the overload that takes the whole info would put the
    // user's own frame back.
    return setUserAndImage(info.userId, info.imageUrl);
}

// For the first star who is shown: most pictures never need it. The sign is as large as suits the picture.
static void addFrame(ProfilePicController& player) {
    constexpr float share = 0.38f, over = 0.05f;
    Node& frame = Blueprint::load(player.world(), "Components/StarFrame")->instantiate(&player.node());
    Node *picture = frame.child("frameImage"), *icon = frame.child("iconImage");
    // Without both children the frame is removed again and frameImage stays empty, which showFrame
    // checks for.
    if (!picture || !icon) return frame.destroy();
    player.frameImage = picture->getOrAdd<WebImage>();
    player.iconImage = icon->getOrAdd<WebImage>();
    Element& sign = *Element::of(player.iconImage->node());
    // The anchors run from 1 + 0.05 - 0.38 = 0.67 to 1.05. With zero offsets the sign covers 0.38
    // of its parent each way and reaches 0.05 past the edge.
    sign.setAnchors(Vec2(1 + over - share), Vec2(1 + over));
    sign.setOffsets({}, {});
}

void ProfilePicController::showFrame(const std::string& name, bool hasIcon) {
    // No frame is built just to show none; once built, it is kept and set to its default image
    // instead.
    if (!frameImage && name.empty()) return;
    if (!frameImage) addFrame(*this);
    if (!frameImage) return;
    iconImage->node().setActive(hasIcon && !name.empty());
    if (name.empty()) return frameImage->setToDefaultImage();
    // The name VIP_GOLD gives FRAME_VIP_GOLD.png and, for the sign, ICON_VIP_GOLD.png on the image
    // host.
    frameImage->setImageUrl(imageHost() + "/FRAME_" + name + ".png").ifPossible();
    if (hasIcon) iconImage->setImageUrl(imageHost() + "/ICON_" + name + ".png").ifPossible();
}

// --- the button on it

void ProfileButton::describe(Fields<ProfileButton>& f) {
    f.optional("allowOpenProfile", &ProfileButton::allowOpenProfile);
    f.optional("takesTaps", &ProfileButton::takesTaps);
    f.optional("onMainMenu", &ProfileButton::onMainMenu);
    f.method("openProfile", &ProfileButton::openProfile);
}

// A picture that opens no profile leaves touches to what it stands on.
void ProfileButton::created() {
    if (allowOpenProfile && takesTaps) node().getOrAdd<Button>().onClick.subscribe(this, [this] { openProfile(); });
}

// Opens one profile at a time, however quickly somebody taps. Golfers of the tutorial have none.
void ProfileButton::openProfile() {
    auto* users = UserInfoManager::instance();
    const bool hasProfile = !userId.empty() && users && !users->getBotInfoIfIsBot(userId);
    if (!allowOpenProfile || !hasProfile || !passesSchool(QSchoolUnlock::UserProfiles)) return;
    AnalyticsUtils::post("enter-menu", {{"MENU", "PROFILE"}});
    allowOpenProfile = false;
    // The window and the callbacks share this promise: resolving it, by closing or after a failed
    // load, lets the button open a profile again.
    const Promise<> closed("a profile");
    closed.then(this, [this] { allowOpenProfile = true; }).ifPossible();
    loadWindow(userProfileModal, {.userId = userId, .launchedFromMainMenu = onMainMenu, .closePromise = closed})
        .catchError(this, [closed](const Failure& failure) {
            closed.resolveIfPending();
            tellFailure(failure);
        });
}

// --- the name beside it

// Whoever is known already appears at once, so that a list that is filled again each second does not flicker.
void showPlayer(ProfilePicController& picture, const Ref<Label>& name, const std::string& userId, int longestName) {
    picture.reset();
    name->setText(userId.empty() ? "" : translate("common", "retrieving"));
    if (userId.empty() || !UserInfoManager::instance()) return;
    auto& button = picture.node().getOrAdd<ProfileButton>();
    // Set after the reset, which empties it. The picture's own id stays empty until the answer
    // arrives, so the button's id marks whom this row is waiting for.
    button.userId = userId;
    UserInfoManager::instance()
        ->getSocialUserInfoData(userId)
        .then(&picture,
              [&picture, &button, name, userId, longestName](const SocialUserInfo& info) {
                  // If the row went from "a" to "b" meanwhile, the answer for "a" finds "b" here
                  // and changes neither name nor picture.
                  if (button.userId != userId) return;
                  if (name) name->setText(NameUtil::trimToLength(info.name, longestName));
                  picture.setUserAndImage(info).ifPossible();
              })
        .ifPossible();
}

}
