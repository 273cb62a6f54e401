/*
 * Runs the rematch flag as a small state machine. show() picks the starting state, a tap either
 * asks for a rematch or leads away, and the opponent's chat message can close the offer. Asking
 * goes through the choice of fee, the spending, the pin question and then the request, while the
 * player may leave at any step. The way out is handed over once and then cleared, so the screen is
 * left either by exit or by rematch, not by both.
 */
#include "features/h2h/results/RematchOffer.h"

#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchStart.h"
#include "features/h2h/TourRules.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "models/GameDataServiceApi.h"
#include "net/commands/RequestException.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<RematchOffer> rematchOfferClass("RematchOffer");

// The tour that the match has opened, or none. `isCounted`: it is among the player's wins or defeats.
static std::shared_ptr<const H2HConfigItem> openedTour(const H2HMatchSession& match, bool isCounted) {
    const auto* player = match.matchInfo->getPlayer(match.localUserId);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!player || !gameData || match.isFriendMatch()) return nullptr;
    const User& user = Game::player();
    const auto* highest = gameData->h2hConfig.get(getService<H2HServiceApi>().getHighestTourUnlocked(user));
    if (!highest) return nullptr;
    // `isCounted` takes off the match just played: 12 wins and 8 defeats give 19 if it is among
    // them, else 20.
    const int before = user.h2hUserData->getTotalWins() + user.h2hUserData->getTotalLosses() - isCounted;
    // Asks whether the highest tour was open already with the trophies and the number of matches
    // from before. If so, it isn't new and there is nothing to announce.
    return opensTour(*gameData, **highest, player->totalMaxTrophies, before) ? nullptr : *highest;
}

static CurrencyPrice coinFee(const H2HMatchSession& match) {
    const H2HConfigItem& tour = *match.h2hConfig;
    return {float(match.isFriendMatch() ? tour.friendChallengeCoinCost : tour.coinCost), CurrencyType::Virtual};
}

void RematchOffer::show(const H2HMatchSessionPointer& finished, const Ref<IMatchResults>& shown, bool isCounted) {
    match = finished, results = shown;
    // The state stays Over here, so a tap on the flag goes to onExit.
    if (match->isInTutorial) return void(setState(node(), "first"));  // the flag leads on to the player's first bag
    if (match->isFriendMatch()) setState(node(), "friendly");
    state = State::Open;
    // A free rematch keeps the label as it is.
    if (const CurrencyPrice fee = coinFee(*match); fee.price > 0)
        label->setText(translate("game", "match.rematch-for", {{"price", StoreUIUtil::priceOnButton(fee)}}),
                       Marks::Read);
    // In a row of rematches, nobody would hear of a new tour.
    if (const auto tour = openedTour(*match, isCounted)) {
        state = State::Unwanted;
        setState(node(), "newTour");
        label->setText(translate("game", "match.new-tour", {{"tour", tour->getName()}}));
    }
    hear<H2HChatMessagesUpdatedEvent>(this, [this](const auto& event) { handleChatMessage(event); });
}

// A tap while asking is ignored. In the states Over and Unwanted it leads out of the results.
void RematchOffer::onRematch() {
    if (state == State::Open) return ask();
    if (state != State::Asked) onExit();
}

void RematchOffer::ask() {
    // Set before anything is waited for. It blocks a second tap, and the later steps compare
    // against it to notice that the player has left.
    state = State::Asked;
    button->setWorking(true);
    chooseFee(coinFee(*match), {float(match->h2hConfig->sponsorshipCost), CurrencyType::SponsorshipTicketsH2H})
        .then(this,
              [this](const CurrencyPrice& fee) {
                  return spend(this, fee, {.on = "h2h", .type = "entry_fee"}).then(this, [this, fee] {
                      return request(fee.currency);
                  });
              })
        .then(this,
              [this](const std::shared_ptr<const MatchInfo>& next) {
                  // Over comes first, so that the decline() of the closing screen neither cancels
                  // nor rejects the match that was just agreed on.
                  state = State::Over;
                  if (const auto way = std::exchange(results, {})) way->rematch(next->id);
              })
        .catchError(this, [this](const Failure& failure) { handleFailure(failure); });
}

// The match may begin, and its clocks run, as soon as the request is out. So there is nothing left to ask by then.
H2HServiceApi::JoinedMatch RematchOffer::request(CurrencyType currency) {
    // Matches between friends pass no tour to the pin question.
    const auto tour = match->isFriendMatch() ? std::nullopt : std::optional(match->h2hConfig->tour);
    return askForMasteryPin(translate("pins", "mastery.use-title"), tour).then(this, [this, currency](bool usesPin) {
        // The player may have left while the question was open, and decline() has then set the
        // state to Over. Throwing keeps the request from going out after that.
        if (state != State::Asked) throw NonFatalException("The player has left the results");
        return getService<H2HServiceApi>().rematch(match->h2hConfig, match->matchInfo->id, currency, usesPin);
    });
}

void RematchOffer::handleFailure(const Failure& failure) {
    // Failures that arrive after the player has left are dropped without a popup.
    if (state != State::Asked) return;
    const auto* refused = failure.as<ServiceApiException>();
    const bool isDeclined = refused && refused->errorCode == "REJECTED_MATCH_REQUEST";
    // A refusal by the opponent is final and hides the button. After any other failure the offer
    // is open again and can be retried.
    state = isDeclined ? State::Over : State::Open;
    button->setWorking(false);
    if (isDeclined) return button->node().setActive(false);
    if (!wasCalledOff(failure))
        UIManager::instance()->openGenericPopup(translate("common", "sorry"), translate("game", "alert.unable-create"));
}

// Either player may say no. After that, nobody can ask for a rematch.
void RematchOffer::handleChatMessage(const H2HChatMessagesUpdatedEvent& event) {
    const bool isDeclined = std::ranges::any_of(event.chatMessages, [](const ChatMessage& message) {
        const auto* item = message.inGameChatItem();
        const auto* phrase = item ? item->getPreCannedTextChatItem() : nullptr;
        return phrase && phrase->id == H2HServiceApi::rejectedRematchChatId;
    });
    // In the state Unwanted the button leads to the new tour and not to a rematch, so it has to
    // stay.
    if (!isDeclined || state == State::Unwanted) return;
    button->node().setActive(false);
    // A request of the player's own stays Asked, and its answer settles the state.
    if (state == State::Open) state = State::Over;
}

void RematchOffer::decline() {
    // Swapping the state first makes a second call return at once, so the opponent is turned down
    // once at most.
    const State before = std::exchange(state, State::Over);
    if (before == State::Over) return;
    auto& h2h = getService<H2HServiceApi>();
    // Only a player who has asked has a request to cancel. The rejection goes out in each of the
    // remaining states.
    if (before == State::Asked) h2h.cancelMatch();
    h2h.rejectRematch(match->matchInfo->id);
}
void RematchOffer::onExit() {
    // Declining comes before the exit, while the match is still at hand. If the offer is over
    // already, this does nothing and the player still leaves.
    decline();
    if (const auto way = std::exchange(results, {})) way->exit();
}

}
