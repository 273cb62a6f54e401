/*
 * Fills a short notice from the friend's data that it is given, and closes it after three seconds
 * or once a challenge has been started. Whoever queued the notice learns of its end through
 * `hidePromise`, which is resolved when the view is destroyed.
 */
#include "features/social/friends/FriendLoginNotice.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/social/ProfilePicController.h"
#include "features/social/friends/ChallengeFriend.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

constexpr Seconds shownFor = 3s;

// Shows for a moment which friend has come online, with a button that invites them to a match.
class FriendSubscriptionNotificationController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The data travels as a pointer to the base type, so the cast tells whether it is this
        // kind of notice. Any other kind, or none, ends the loading with an exception.
        loadData = std::dynamic_pointer_cast<FriendLoginLoadData>(data.shared<NotificationLoadData>());
        if (!loadData) throw std::runtime_error("Nobody has come online");
        const SocialUserInfo& info = loadData->socialUserInfo;
        nameText->setText(translate("notification", "friend-is-onlineNotification", {{"name", info.name}}));
        picture->setUserAndImage(info).ifPossible();
        // A celebrity can be neither challenged from here nor seen with trophies.
        challengeButton->setInteractable(!info.celebrity);
        trophiesContainer->setActive(!info.celebrity);
        trophyText->setText(toText(loadData->userSummary.totalTrophies(), NumberFormat::Thousands));
        // Comes last, so the labels and the picture are set before the base class goes on with
        // loading.
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void didShow() override {
        UIScreen::didShow();
        callLater(this, shownFor, [this] { dismiss(); });
    }
    void destroyed() override {  // the next notice waits for this
        // `loadData` is null if `beginLoad` has thrown, and the promise may be absent or already
        // settled.
        if (loadData && loadData->hidePromise) loadData->hidePromise->resolveIfPending();
        UIScreen::destroyed();
    }
    void onChallengeFriend() {
        // When the friend has already invited the player, the notice stays and a popup tells them
        // so. The friend counts as online, since that is what the notice is about.
        if (!challengeFriend(loadData->socialUserInfo.userId, loadData->socialUserInfo.name, true)) return;
        GameSoundManager::play(SoundClipTypes::sfx_UI_challengeFriend_Challenge);
        dismiss();
    }
    static void describe(Fields<FriendSubscriptionNotificationController>& f) {
        using C = FriendSubscriptionNotificationController;
        f.inherit<UIScreen>();
        f("nameText", &C::nameText), f("trophyText", &C::trophyText), f("trophiesContainer", &C::trophiesContainer);
        f("picture", &C::picture), f("challengeButton", &C::challengeButton);
        f.method("onChallengeFriend", &C::onChallengeFriend);
    }

private:
    std::shared_ptr<FriendLoginLoadData> loadData;
    Ref<Label> nameText, trophyText;
    Ref<Node> trophiesContainer;
    Ref<ProfilePicController> picture;
    Ref<Button> challengeButton;
};
const ComponentClass<FriendSubscriptionNotificationController> friendLoginClass(
    "FriendSubscriptionNotificationController");

const ViewExample friendLoginExample(friendsNotificationModal, [] {
    auto notice = std::make_shared<FriendLoginLoadData>();
    notice->socialUserInfo = {.userId = "player-2", .name = "Marta K.", .imageUrl = "player-2"};
    notice->userSummary.tourEntries[1] = {.tour = 1, .trophies = 1204};
    // Wrapped as the base pointer, because `beginLoad` asks for that type.
    return ViewData(std::shared_ptr<NotificationLoadData>(notice));
});

}

}
