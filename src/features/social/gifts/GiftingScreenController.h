#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/social/FriendEvents.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListRow.h"
#include "ui/views/UIView.h"

namespace Game {

// A gift that waits: from whom, and how many coins.
class GiftItem : public ListRow<GiftEntry> {
public:
    void onAcceptAndSend();
    void Cleanup() override;
    static void describe(Fields<GiftItem>& f);

private:
    void show(const GiftEntry& gift) override;
    int request = 0;  // a name that comes too late is somebody else's
    Ref<Label> giftAmountLabel, userNameField;
    Ref<ProfilePicController> profileImage;
};
using GiftList = ListOf<GiftItem>;

// The page of the friends' screen with their gifts. It opens when the server has told of both, and follows them.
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
    Tween nextOne;  // becomes due

    Ref<Node> connectedContainer, notConnectedContainer, noGiftsContainer;
    Ref<Label> rewardSummaryLabel;
    Ref<Button> acceptAndSendAll;
    Ref<GiftList> gifts;
};

}
