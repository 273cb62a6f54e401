#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/social/FriendEvents.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UIView.h"

namespace Game {

// A gift that waits: from whom, and how many coins.
class GiftItem : public ListRow<GiftEntry> {
public:
    void onAcceptAndSend();
    static void describe(Fields<GiftItem>& f);

private:
    void show(const GiftEntry& gift) override;
    Ref<Label> giftAmountLabel, userNameField;
    Ref<ProfilePicController> profileImage;
};
using GiftList = ListOf<GiftItem>;

// The page with the gifts on the friends' screen. It opens when the server has sent the gifts and the friends, and
// follows their changes.
class GiftingScreenController : public UIView {
public:
    void onAcceptAndSendAll();
    void onSendAndRequest();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<GiftingScreenController>& f);

private:
    void updateGifts();

    std::shared_ptr<const GiftUserData> giftUserData;
    std::shared_ptr<const FriendData> friendData;
    Promise<> giftsAreKnown{"gifts"}, friendsAreKnown{"friends"};
    Tween nextOne;  // runs until the next gift is due

    Ref<Node> connectedContainer, notConnectedContainer, noGiftsContainer;
    Ref<Label> rewardSummaryLabel;
    Ref<Button> acceptAndSendAll;
    Ref<GiftList> gifts;
};

}
