/*
 * Helps players become friends by a code: one screen shows the player's own code and takes
 * somebody else's, and a small panel advertises the reward and leads to the connect window. The
 * player's code comes with ReferralUserDataUpdatedEvent and is kept for copying, for sharing and
 * for refusing it as input. An entered code passes local checks before it goes to
 * FriendServiceApi, whose answer picks the popup. Inviting hands text and picture name to a
 * ShareController below the screen's node, which fetches the picture first and then opens the
 * device's sharing.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/interface/TextField.h"
#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendLimits.h"
#include "features/social/FriendWindows.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "features/store/StoreUIUtil.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/CustomScreenshot.h"

namespace Game {

namespace {

// Turns the configured bag type into its translated name. The screen and the panel both use it, so
// they promise the same reward.
std::string nameOfBag() {
    return translate("bagType", std::string(enumText(friendConfig().friendInviteRewardBagType)));
}

// `file` applies to the title only; the body is looked up in "friends" in any case. So
// tell("common", "alert", why) mixes a common title with a friends' text.
void tell(const char* file, const char* title, const char* body) {
    UIManager::instance()->openGenericPopup(translate(file, title), translate("friends", body));
}
// Unlike in tell(), `why` is the finished text and not a key.
void tellError(const std::string& why) {
    UIManager::instance()->openGenericPopup(translate("friends", "connect-error-title"), why);
}

// Sends an invitation by whatever means the device has. `imageName` names a picture on the content host. "none", or a
// picture that cannot be fetched, is left out.
class ShareController : public Component {
public:
    void launchShareModal(const std::string& analyticFrom, const std::string& subject, const std::string& msg,
                          const std::string& imageName) {
        if (imageName.empty() || isSameWord(imageName, "none")) return share(analyticFrom, subject, msg, "");
        // The download outlasts this call, so the continuation keeps its own copies of the
        // strings.
        startRoutine(
            CustomScreenshot::downloadImage(imageHost() + "/" + imageName, [=, this](const Texture2D& picture) {
                constexpr const char* file = "Image.png";
                // The device is given a path and not the pixels, so the picture has to be written
                // to a file first. The name is fixed, so each new picture replaces the last.
                auto& folder = world().part<DataFolder>();
                if (picture) folder.write(file, encodePng(*picture));
                share(analyticFrom, subject, msg, picture ? folder.at(file).string() : "");
            }));
    }

    static void sendAnalyticsInviteShare(const std::string& analyticFrom, const std::string& platform,
                                         bool isExternal) {
        // Shares started from anywhere else are not counted. The platform is added only for an
        // external share.
        if (analyticFrom != "friend-invite") return;
        Json::Object told{{"CONTEXT", isExternal ? "external" : "internal"}, {"SENT_BY", player().id}};
        if (isExternal) told["SEND_PLATFORM"] = platform;
        AnalyticsUtils::post("invite-flow", told);
    }
    static void describe(Fields<ShareController>&) {}

private:
    void share(const std::string& analyticFrom, const std::string& subject, const std::string& msg,
               const std::string& picturePath) {
        // The subject does not go to the device. It serves as the title of the popup that follows.
        Device::current().share({msg, picturePath}).then(this, [analyticFrom, subject, msg](bool isShared) {
            // When the device reports that nothing was shared, there is no popup, no analytics and
            // no app invite.
            if (!isShared) return;
            UIManager::instance()->openGenericPopup(
                subject,
                translate("common", "name-and-value", {{"name", translate("friends", "copied")}, {"value", msg}}));
            sendAnalyticsInviteShare(analyticFrom, std::string(Device::current().operatingSystem()), true);
            getService<FriendServiceApi>().sendAppInvite().ifPossible();
        });
    }
};
const ComponentClass<ShareController> shareClass("ShareController");

// Lets players find each other: it shows the player's own code to read out, and a field for somebody else's.
class FriendsConnectController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Hidden until onCopyFriendCode() fades it in.
        buttonMessage->setAlpha(0);
        inviteFriendsInfoText->setText(
            translate("friends", "incentive-header", {{"bagType", nameOfBag()}}) + " " +
            translate("friends", "connect-limitations",
                      {{"value", std::to_string(friendConfig().numTrophiesUntilReferrerReward)}}));
        // `ownCode` is empty until this event comes. Until then onInvitePressed() falls back to
        // the player's id, and the check for the own code has nothing real to compare with.
        hear<ReferralUserDataUpdatedEvent>(this, [this](const ReferralUserDataUpdatedEvent& event) {
            ownCode = event.referralUserData->code;
            userFriendsCode->setText(ownCode);
        });
        friendsCodeInput->onSubmit.subscribe(this, [this](const std::string&) { onEnteredCode(); });
        // Loading depends on the name but not on the picture, because the promise of
        // setUserAndImage() is not handed back.
        addLoadDependency(UserInfoManager::instance()
                              ->getSocialUserInfoData(player().id)
                              .then(this, [this](const SocialUserInfo& info) {
                                  userName->setText(info.name);
                                  userImage->setUserAndImage(info).ifPossible();
                              }));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void onEnteredCode() {
        const std::string code = withoutBlanksAround(narrow(friendsCodeInput->text()));
        // The limit comes first, so a code entered while no more requests are possible is not
        // remembered below and can be entered again later.
        if (const char* why = whyNoMoreRequests()) return tell("common", "alert", why);
        if (isSameWord(code, ownCode)) return tellError(translate("common", "referral-code-error-own-code"));
        // The exchange remembers this code and compares it with the last one in one step. "ABC"
        // twice in a row is sent once, which also covers submitting the field and then pressing a
        // button. "ABC", "XYZ", "ABC" is sent three times. An empty entry is not sent, but it
        // replaces the remembered code.
        if (std::exchange(previousFriendsCodeInput, code) == code || code.empty()) return;
        auto& friends = getService<FriendServiceApi>();
        // `before` is counted while the answer is still outstanding. With 12 friends then and 13
        // when the answer is handled, the code has made a friend at once; with 12 both times it
        // has only sent a request.
        lockedWhile("FRIEND_CODE_LOCK", friends.consumeFriendReferralCode(code))
            .then(this, [this, code, &friends,
                         before = friends.getFriends().size()](const FriendServiceApi::Refusal& refusal) {
                if (refusal) return tellError(whyFriendCodeFailed(*refusal, code));
                // Emptied only on success, so a refused code stays in the field to be corrected.
                friendsCodeInput->setText("");
                // Somebody who had already asked is a friend at once, and the server tells that before it answers.
                if (friends.getFriends().size() > before)
                    return tell("friends", "connect-friends-title", "connect-friends-body");
                tell("friends", "connect-success-title", "connect-success-body");
            });
    }

    void onCopyFriendCode() {
        constexpr Seconds comes = 0.2s, isRead = 2s, goes = 0.5s;
        Device::current().setClipboard(ownCode);
        buttonMessage->fadeTo(1, comes);
        // Each press gets its own number, and only the timer of the latest press may hide the
        // message. Pressed at 0 s and 1.5 s, the first timer fires at 2 s, finds 2 instead of its
        // 1 and does nothing; the second hides the message at 3.5 s.
        const int mine = ++copies;
        callLater(this, isRead, [this, mine, goes = goes] {
            if (copies == mine) buttonMessage->fadeTo(0, goes);
        }).onRealTime();
    }

    void onInvitePressed() {
        const std::string code = !ownCode.empty() ? ownCode : player().id;
        // The picture's name comes from the translations, so it can differ by language. Without a
        // ShareController below this node nothing is shared.
        if (auto* sharing = node().findBelow<ShareController>())
            sharing->launchShareModal("friend-invite", translate("social", "invite.friends.subject"),
                                      translate("social", "invite.friends.msg", {{"referral_code", code}}),
                                      translate("social", "invite.friends.image"));
        // Counts the press itself, whether or not anything gets shared.
        AnalyticsUtils::post("enter-menu", {{"MENU", "FRINEDS"}, {"WHAT", "INVITE"}});
    }

    void onInstructions() {
        static constexpr Window<> instructions{"Blueprints/Screens/Friends/FriendsConnectInstructionsModal"};
        openWindow(instructions);
    }

    static void describe(Fields<FriendsConnectController>& f) {
        using C = FriendsConnectController;
        f.inherit<UIScreen>();
        f("friendsCodeInput", &C::friendsCodeInput), f("userImage", &C::userImage), f("userName", &C::userName);
        f("userFriendsCode", &C::userFriendsCode), f("inviteFriendsInfoText", &C::inviteFriendsInfoText);
        f("buttonMessage", &C::buttonMessage);
        // Entering a code can be called by name as well as by the field's onSubmit, so
        // onEnteredCode() has to cope with being called twice for one input.
        f.method("onEnteredCode", &C::onEnteredCode), f.method("onCopyFriendCode", &C::onCopyFriendCode);
        f.method("onInvitePressed", &C::onInvitePressed), f.method("onInstructions", &C::onInstructions);
    }

private:
    // `previousFriendsCodeInput` holds the last input that passed the limit and the own-code
    // check, even if the server then refused it.
    std::string ownCode, previousFriendsCodeInput;
    // Only whether it still equals the number a timer has noted matters, so it is never reset.
    int copies = 0;
    Ref<TextField> friendsCodeInput;
    Ref<ProfilePicController> userImage;
    Ref<Label> userName, userFriendsCode, inviteFriendsInfoText;
    Ref<CanvasGroup> buttonMessage;
};
const ComponentClass<FriendsConnectController> friendsConnectClass("FriendsConnectController");

// Shows what an invitation brings, with a button that leads to it.
class InviteFriendController final : public Component {
public:
    void created() override {
        // Subscribed before the early return, so the button is connected in a preview too.
        inviteButton->onClick.subscribe(this, [this] { onInviteFriend(); });
        if (!serviceIfAny<GameDataServiceApi>()) return;  // a preview
        // Both texts and the picture are filled from this one configuration, so the figures belong
        // together.
        const auto config = friendConfig();
        bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(config.friendInviteRewardBagType));
        headerText->setText(translate("friends", "incentive-header", {{"bagType", nameOfBag()}}));
        descriptionText->setText(translate("friends", "incentive-description",
                                           {{"trophy_quantity", std::to_string(config.numTrophiesUntilReferrerReward)},
                                            {"reward_quantity", std::to_string(config.inviteRewardLimit)}}));
    }
    void onInviteFriend() { openWindow(friendsConnectModal); }
    static void describe(Fields<InviteFriendController>& f) {
        using C = InviteFriendController;
        f("inviteButton", &C::inviteButton), f("bagImage", &C::bagImage);
        f("headerText", &C::headerText), f("descriptionText", &C::descriptionText);
    }

private:
    Ref<Button> inviteButton;
    Ref<WebImage> bagImage;
    Ref<Label> headerText, descriptionText;
};
const ComponentClass<InviteFriendController> inviteFriendClass("InviteFriendController");

}

}
