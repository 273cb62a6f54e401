#pragma once
#include "engine/interface/ParticleBurst.h"
#include "features/h2h/match/H2HChatModalConroller.h"
#include "features/h2h/results/MatchPrizes.h"
#include "features/h2h/results/MatchupRows.h"
#include "features/h2h/results/RematchOffer.h"
#include "features/h2h/search/TourSign.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

// Shows who has won and what the match has brought, and asks both players whether they want another one.
class MatchResultsScreenController final : public UIScreen {
public:
    void onChat() { chat.open(); }
    void onAddFriendPressed();
    Promise<> onBackButton() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<MatchResultsScreenController>& f);

private:
    void showResult();
    void showCoins();
    void showAddFriend();
    void celebrate();
    void tellWhatCoursePinBrought();
    void tellLostConnection();

    H2HMatchSessionPointer match;
    MatchGains gains;
    Ref<MatchupRows> players;
    Ref<MatchPrizes> matchPrizes;
    Ref<RematchOffer> rematchOffer;
    Ref<TourSign> tourSign;
    Ref<Label> resultLabel, holeLabel, coinsLabel, feeLabel, addFriendLabel;
    Ref<Node> coinsPart;
    Ref<CanvasGroup> victory;  // light behind the result
    Ref<ParticleBurst> paper;
    Ref<Button> chatButton, addFriendButton;
    Ref<UISpawnedObjectOrigin> coinFlight;
    std::optional<HeldGains> heldGains;  // the wallet grows when the coins arrive there
    H2HChatOpener chat;
};

}
