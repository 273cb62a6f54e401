#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/ParticleBurst.h"
#include "features/equipment/PropPinResult.h"
#include "features/h2h/H2HEvents.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/match/H2HChatModalConroller.h"
#include "features/h2h/results/MatchGains.h"
#include "features/h2h/results/MatchResults.h"
#include "features/h2h/results/MatchupRows.h"
#include "features/h2h/search/TourSign.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "features/store/PinChestApi.h"
#include "models/RewardGrants.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/HeldGains.h"
#include "ui/widgets/SpawnedObjects.h"

namespace Game {

// Shows who has won and what the match has brought, and asks both players whether they want another one.
class MatchResultsScreenController final : public UIScreen {
public:
    void onRematch();
    void onExit();
    void onChat() { chat.open(); }
    void onAddFriendPressed();
    Promise<> onBackButton() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<MatchResultsScreenController>& f);

private:
    void findReward();
    void showResult();
    void celebrate();
    void showAddFriend();
    void showGains();
    MatchGains gains() const;
    void tellHowItEnded();
    void findNewBag();
    void findPinChest();
    void bringPin();
    void bringBag();
    void offerBags();
    void showNewTour();
    void tellWhatPinsBrought();
    void tellWhatCoursePinBrought();
    CurrencyPrice rematchFee() const;  // in coins
    void askForRematch(const CurrencyPrice& fee);
    void handleRematchFailure(const Failure& failure);
    void resetRematchButton();
    void hearWhatWasSaid();
    void handleChatMessage(const H2HChatMessagesUpdatedEvent& event);

    Ref<IMatchResults> results;
    H2HMatchSessionPointer matchSession;
    H2HServiceApi* h2hService = nullptr;
    std::shared_ptr<H2HMatchRewardGrant> userRewardGrant;  // of this match; none when it didn't come in time
    std::optional<Promise<>> rewardFound;                  // while it is waited for
    Ref<TourSign> tourSign;
    Ref<MatchupRows> players;
    Ref<Label> resultLabel, holeLabel, coinsLabel, feeLabel, pinsLabel, bagLabel;
    Ref<Node> coinsPart;
    Ref<CanvasGroup> pinsPart, bagPart;  // in one place: first the pin, then the bag
    Ref<CanvasGroup> victory;            // light behind the result
    Ref<ParticleBurst> paper;
    Ref<Button> rematchButton, chatButton, addFriendButton;
    Ref<Label> addFriendLabel, rematchLabel;
    std::vector<PropPinResult> completedPropPins;
    int coinsWon = 0, clubPoints = 0;  // clubPoints: without those of prop pins
    Ref<Node> bagSlots;
    Ref<Element> bagPlace;      // where the flight ends
    std::set<int> slotsBefore;  // that had a bag before the match brought one
    std::vector<MysteryBoxSlotApi*> slots;
    MysteryBoxSlotApi* newBag = nullptr;  // looks empty until the bag has arrived
    PinChestApi* pinChest = nullptr;      // is shown without the new pin until its turn comes
    bool isPinChestFull = false;          // it was before the match
    bool isBagOffered = false;            // a tap on one starts it
    Ref<UISpawnedObjectOrigin> coinFlight, bagFlight;
    std::optional<HeldGains> heldGains;  // the wallet grows when the coins arrive there
    H2HChatOpener chat;
    bool needToRejectRematch = true;  // leaving without a word declines it
    bool rematchInitiated = false;    // the player's own request is under way: leaving takes it back
    bool leadsToNewTour = false;      // the flag does, in place of a rematch
    bool isLeaving = false;           // the way out takes a moment, in which nobody may ask for another match
};

}
