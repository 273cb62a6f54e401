/*
 * Runs the screen after a match, from claiming the reward to leaving. Loading copies the session,
 * notes the bags, claims the gains and fills in the texts from them. Once shown, the screen
 * reports the match and plays its gains in a timed order: the rows count, the coins fly, then the
 * pin and bag follow. The rows, the prizes and the rematch offer work on the same session, and the
 * offer decides how the player gets away. Until the coins fly, the wallet is held back.
 */
#include "core/tasks/InTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/ParticleBurst.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/h2h/match/MatchChat.h"
#include "features/h2h/results/MatchGains.h"
#include "features/h2h/results/MatchPrizes.h"
#include "features/h2h/results/MatchupRows.h"
#include "features/h2h/results/RematchOffer.h"
#include "features/h2h/search/TourSelectionItem.h"
#include "features/social/FriendLimits.h"
#include "features/social/UserInfoManager.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

// Shows who has won and what the match has brought, and asks both players whether they want another one.
class MatchResultsScreenController final : public UIScreen {
public:
    void onChat() { chat.open(); }

    // A reason from whyNoMoreRequests ends this early with a popup, and no request is sent. After
    // a success the button stays disabled and its label says so. Only a failure enables it again.
    void onAddFriendPressed() {
        if (const char* why = whyNoMoreRequests()) {
            UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("friends", why));
            return;
        }
        // Disabled before the request goes out, so that a second tap can't send another while the
        // first is under way.
        addFriendButton->setInteractable(false);
        getService<FriendServiceApi>()
            .sendFriendRequest(match->opponentUserId)
            .then(this,
                  [this](const FriendServiceApi::Refusal& refusal) {
                      // A refusal arrives as an ordinary answer. Throwing it here hands it to
                      // catchError below, so that it is told like a failed request and the button
                      // comes back.
                      if (refusal) throw ServiceApiException(*refusal);
                      addFriendLabel->setText(translate("friends", "added"));
                  })
            .catchError(this, [this](const Failure& failure) {
                addFriendButton->setInteractable(true);
                tellFailure(failure);
            });
    }

    // The offer declines the rematch and calls the state's exit, which takes the player away.
    // Nothing is left to wait for here.
    Promise<> onBackButton() override {
        rematchOffer->onExit();
        return Promise<>::resolved();
    }

    // The reward is claimed before the screen is seen.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // This must come before the claim. Otherwise the wallet would show the new coins before
        // they have flown there.
        heldGains.emplace();
        const auto* given = data.as<MatchResultsData>();
        if (!given || !given->state) throw std::runtime_error("There is no match whose result could be shown");
        match = std::make_shared<H2HMatchSession>(given->state->getMatchSession());
        // Has to run before claimGains, because afterwards the new bag could not be told from
        // those the player had already.
        matchPrizes->remember();
        addLoadDependency(inTime(players->show(*match)));
        // The gains are stored first, since showResult and the offer read them. As this whole
        // chain is a load dependency, they are also there for afterLoad and didShow.
        addLoadDependency(claimGains(this, match).then(this, [this, results = given->state](const MatchGains& known) {
            gains = known;
            showResult();
            rematchOffer->show(match, results, gains.isCounted());
        }));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        matchPrizes->hold(match, gains.reward.get());
    }

    // First the coins fly to the wallet, which counts up. Then come the pin and the bag.
    void didShow() override {
        // With coins, the prizes wait for 1 + 1.2 = 2.2 seconds, so that they follow the flight.
        // Without coins they come after 1 second.
        constexpr Seconds reading{1}, coinsFly{1.2};
        UIScreen::didShow();
        tellMatchResult(*match, gains);
        tellLostConnection();
        if (match->didLocalUserWinMatch()) celebrate();
        players->count(gains);
        callLater(this, reading, [this] {
            if (gains.coins > 0) coinFlight->OnSpawnClones();
            // Let go even when no coins fly, so that the wallet isn't held back for as long as the
            // screen lives.
            heldGains.reset();
        });
        matchPrizes->bring(gains.coins > 0 ? reading + coinsFly : reading);
    }

    // Covers the ways out that don't pass through onBackButton. After an exit or an agreed rematch
    // the offer is over already, and declining again does nothing. The same holds if loading never
    // got as far as showing the offer.
    void beginUnload(const ViewPromise& unloadPromise) override {
        rematchOffer->decline();
        UIScreen::beginUnload(unloadPromise);
    }

    static void describe(Fields<MatchResultsScreenController>& f) {
        using Screen = MatchResultsScreenController;
        f.inherit<UIScreen>();
        f("players", &Screen::players), f("resultLabel", &Screen::resultLabel), f("holeLabel", &Screen::holeLabel);
        f("feeLabel", &Screen::feeLabel), f("coinsLabel", &Screen::coinsLabel), f("coinsPart", &Screen::coinsPart);
        f("coinFlight", &Screen::coinFlight), f("matchPrizes", &Screen::matchPrizes);
        f("rematchOffer", &Screen::rematchOffer);
        f("chatButton", &Screen::chatButton), f("addFriendButton", &Screen::addFriendButton);
        f("addFriendLabel", &Screen::addFriendLabel);
        f("victory", &Screen::victory), f("paper", &Screen::paper), f("tourSign", &Screen::tourSign);
        f.method("onChat", &Screen::onChat), f.method("onAddFriendPressed", &Screen::onAddFriendPressed);
    }

private:
    // Needs the match and the gains, so it runs inside the claim's continuation. A tie is tested
    // before a win wherever both matter.
    void showResult() {
        const bool hasWon = match->didLocalUserWinMatch(), isTie = match->didMatchEndInTie();
        resultLabel->setText(translate("game", isTie ? "match.tied" : hasWon ? "match.won" : "match.lost"));
        using Result = h2HRewardsDefn::PlacementType;
        playResult(this, isTie ? Result::TIED : hasWon ? Result::WON : Result::LOST);
        ScreenMusic::play(SoundClipTypes::PG_MusicLoop);
        using enum MatchHoleType;
        holeLabel->setText(MatchupRows::holeOf(*match, match->isInTieBreaker() ? TIEBREAKER : REGULATION));
        tourSign->show(match->h2hConfig);
        showCoins();
        tellWhatCoursePinBrought();
        // There is no chat in the tutorial, after a tie, or when the match has no channel.
        chatButton->node().setActive(!match->isInTutorial && !isTie && !match->matchInfo->chatChannelId.empty());
        showAddFriend();
    }

    // A player who has paid with a ticket, or has started the game anew since, sees no fee.
    void showCoins() {
        // The config may be missing, and it is read below only after this check.
        const bool hasPaidCoins = match->paidIn == CurrencyType::Virtual && match->h2hConfig;
        feeLabel->node().setActive(hasPaidCoins);
        if (hasPaidCoins) {
            // The purse is made up of both players' fees, so half of it is this player's: a purse
            // of 200 shows a fee of 100.
            const auto fee = match->h2hConfig->getPurse(match->isFriendMatch()) / 2;
            feeLabel->setText(translate("game", "match.fee", {{"value", toText(fee, NumberFormat::Thousands)}}));
        }
        coinsPart->setActive(gains.reward != nullptr);
        // Only a positive amount gets a plus. Zero is shown without a sign.
        coinsLabel->setText((gains.coins > 0 ? "+" : "") + toText(gains.coins, NumberFormat::Thousands));
    }

    // Residents can be asked, too: only ids of other computer golfers say that they belong to one.
    void showAddFriend() {
        const std::string& opponent = match->opponentUserId;
        const auto& friends = getService<FriendServiceApi>();
        // The button is also hidden for friends and for an opponent from whom there are messages
        // already.
        addFriendButton->node().setActive(!match->isInTutorial && !opponent.starts_with(UserInfoManager::BotPrefix) &&
                                          !friends.isFriend(opponent) && !friends.hasMessagesFromUser(opponent));
    }

    // A won match is greeted as what comes out of a bag.
    void celebrate() {
        // With reduced motion only the light fades in. Otherwise the result also grows from 0.7 to
        // full size within 0.36 seconds, and outBack carries it a little beyond before it settles.
        constexpr Seconds dawn{0.5}, arrival{0.36};
        constexpr float fromAfar = 0.7f;
        victory->node().setActive(true);
        victory->fadeTo(1, dawn);
        if (world().part<MotionSetting>().isReduced()) return;
        paper->play();
        tween(this, fromAfar, 1.0f, arrival, [this](float size) { resultLabel->node().setLocalScale(Vec3(size)); })
            .ease(Ease::outBack)
            .onRealTime();
    }

    // Does nothing unless the player entered this match with a mastery pin. Coins count as boosted
    // after a win or a tie, but not after a defeat or without a reward. Club points count when
    // there were any.
    void tellWhatCoursePinBrought() {
        const auto* player = match->matchInfo->getPlayer(match->localUserId);
        if (!player || !player->masteryPinTier) return;
        const bool hasCoins = gains.reward && gains.reward->placementType != h2HRewardsDefn::PlacementType::LOST;
        getService<CourseMasteryServiceApi>().displayMasteryPinConsumed(
            {.tier = *player->masteryPinTier, .boostedClubPoints = gains.clubPoints > 0, .boostedVC = hasCoins});
    }

    // Looks only at the local player's own entry. An opponent who lost the connection brings up no
    // popup here.
    void tellLostConnection() {
        const auto complete = match->log.last<StrokePlayMatchCompleteEvent>();
        if (!complete) return;
        for (auto& player : complete->results)
            if (player.userId == match->localUserId && player.matchStatus == MatchPlayerInfo::MatchStatus::DISCONNECTED)
                UIManager::instance()->openGenericPopup(translate("game", "alert.connection-lost-title"),
                                                        translate("game", "alert.connection-lost-body"));
    }

    // Set in beginLoad and then shared with the prizes and the rematch offer.
    H2HMatchSessionPointer match;
    // Empty until the claim has been answered. Its reward may be null even then, so each use
    // checks for that or passes the pointer on.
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
static const ComponentClass<MatchResultsScreenController> matchResultsScreenClass("MatchResultsScreenController");

}
