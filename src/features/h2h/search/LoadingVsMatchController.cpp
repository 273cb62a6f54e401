/*
 * Takes the player from a chosen tour to a running match. beginLoad reads the search and fills the
 * player's column, and didShow either joins a match or follows the given rematch. From then on
 * session updates drive the screen: the first one shows the opponent and then the prize, and later
 * ones can report the start. The match mode loads once the start is noted and the prize has been
 * shown or skipped. All ways out share hasLeft, so that only one of them is taken.
 */
#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/h2h/search/TourSelectionItem.h"
#include "features/h2h/search/VersusPlayer.h"
#include "features/matches/MatchServiceApi.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

// Looks for an opponent, shows who it is and what both play for, and leads into the match.
class LoadingVsMatchController final : public UIScreen {
public:
    // While nobody has been found.
    void onBack() {
        // Locked before the call, so that a second press, here or through onBackButton, does not
        // cancel again.
        backButton->setInteractable(false);
        h2hService->cancelMatch();  // its answer leads out of this screen
    }

    Promise<> onBackButton() override {
        // This way back works just as long as the button on the screen does: it ends when onBack
        // locks the button or follow hides it.
        if (backButton->node().isActive() && backButton->interactable()) onBack();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<VersusData>();
        // Later steps use search.tour without asking whether it is there, so a search without a
        // tour stops here.
        if (!given || !given->tour) throw std::runtime_error("Nobody knows on which tour to look for an opponent");
        search = *given;
        hasLeft = false;  // it also comes back when the next screen could not be loaded
        h2hService = &getService<H2HServiceApi>();
        tourLabel->setText(search.tour->getName());
        tourSign->show(search.tour);
        const User& user = player();
        addLoadDependency(inTime(userColumn->show(user.id, user.h2hUserData->getTotalTrophies())));
        userColumn->showBall(user.inventory);
        const auto match = h2hService->getCurrentMatchSession();
        // A given rematchMatchId is not enough: the current session must be that very match,
        // because nameOpponent reads the opponent from it. If it is not, the column shows a
        // search, while didShow still follows the given id.
        isRematch = match && match->matchInfo->id == search.rematchMatchId;
        if (isRematch) {
            matchStatusField->setText(translate("game", "match.rematch"));
            addLoadDependency(inTime(nameOpponent(*match)));
        } else {
            opponentColumn->search();
        }
        // Every press is passed on, from the first moment; hurry itself ignores those that come
        // before an opponent is there.
        world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
            if (event.kind == InputKind::PointerDown) hurry();
        });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void didShow() override {
        UIScreen::didShow();
        if (!isRematch) ticking.start(SoundClipTypes::UI_OpponentScroll);
        // A rematch already has its match, so there is nothing to join and nothing to cancel:
        // following its id is enough.
        if (!search.rematchMatchId.empty()) return follow(search.rematchMatchId);
        auto joined = search.userLobbyId.empty()
                          ? h2hService->joinMatch(search.tour, search.currency, search.usingMasteryPin)
                          : h2hService->joinMatchByUserLobbyId(search.tour, search.userLobbyId, search.currency,
                                                               search.usingMasteryPin);
        backButton->setInteractable(true);  // pressed any earlier it has called nothing off
        joined.then(this, [this](const std::shared_ptr<const MatchInfo>& match) { follow(match->id); })
            .catchError(this, [this](const Failure& failure) { handleFailure(failure); });
    }

    void beginUnload(const ViewPromise& unloadPromise) override {
        // If checkMatchStartReady or transitionOut has led out, hasLeft is set already. Only an
        // unload that comes from elsewhere still has to call leaveWayToMatch.
        if (!std::exchange(hasLeft, true)) leaveWayToMatch();
        UIScreen::beginUnload(unloadPromise);
    }

    static void describe(Fields<LoadingVsMatchController>& f) {
        using Screen = LoadingVsMatchController;
        f.inherit<UIScreen>();
        f("userColumn", &Screen::userColumn), f("opponentColumn", &Screen::opponentColumn);
        f("tourLabel", &Screen::tourLabel), f("matchStatusField", &Screen::matchStatusField);
        f("courseLabel", &Screen::courseLabel), f("prizeField", &Screen::prizeField);
        f("prizePart", &Screen::prizePart);
        f("tourSign", &Screen::tourSign);
        f("backButton", &Screen::backButton);
        f.method("onBack", &Screen::onBack);
    }

private:
    // If nothing is heard of the match for some seconds, its mode begins all the same: it goes on waiting, and offers a
    // way out.
    void follow(const std::string& matchId) {
        constexpr Seconds startTakes{8};
        // This closes onBackButton too, which asks whether the button's node is active.
        backButton->node().setActive(false);
        callLater(this, startTakes, [this] {
            matchStarted = true;
            checkMatchStartReady();
        }).onRealTime();
        hear<MatchSessionUpdatedEvent>(this, [this, matchId](const MatchSessionUpdatedEvent& event) {
            // The event can carry another kind of session, for which the cast gives null. The id
            // then keeps out updates of a different match.
            const auto* match = dynamic_cast<const H2HMatchSession*>(event.matchSession.get());
            if (match && match->matchInfo->id == matchId) handleSession(*match);
        });
    }

    void handleFailure(const Failure& failure) {
        // A search that the player called off arrives here as a failure as well, known by its
        // error code. It is posted under its own name and opens no popup. A failure of another
        // type leaves refused null and counts as a real one. Either way the screen is left.
        const auto* refused = failure.as<ServiceApiException>();
        const bool isCancelled = refused && refused->errorCode == "CANCELLED_MATCH_REQUEST";
        AnalyticsUtils::post(isCancelled ? "start-h2h-cancelled" : "start-h2h-failed", {{"MODE", "h2h"}});
        if (!isCancelled)
            UIManager::instance()->openGenericPopup(translate("common", "sorry"),
                                                    translate("game", "alert.unable-create"));
        transitionOut();
    }

    void handleSession(const H2HMatchSession& session) {
        // Updates keep coming while the screen is open, but only the first may fill the opponent's
        // column and set off the prize; a repeat would start the counting anew.
        if (!std::exchange(isPaired, true)) showOpponent(session);
        // Once noted, the start stays noted: with |= a later update whose log lacks the event
        // cannot take it back.
        matchStarted |= session.log.last<MatchStartedEvent>() != nullptr;
        checkMatchStartReady();
    }

    Promise<> nameOpponent(const H2HMatchSession& session) {
        // If the match does not list the opponent, the column is still shown by the user id, with
        // no ball and 0 trophies.
        const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
        opponentColumn->showBall(opponent ? opponent->inventory : nullptr);
        return opponentColumn->show(session.opponentUserId, opponent ? opponent->getTotalTrophies() : 0);
    }

    void showOpponent(const H2HMatchSession& session) {
        const auto& holes = session.matchInfo->matchCourseInfo.holes;
        // Null without a course configuration, without holes, or when getHoleInfo finds none. The
        // status text then keeps its place until showPrize hides it.
        const auto* hole =
            session.courseConfig && !holes.empty() ? session.courseConfig->getHoleInfo(holes[0].hole) : nullptr;
        courseLabel->node().setActive(hole);
        matchStatusField->node().setActive(!hole);  // nobody is looked for any more
        if (hole)
            courseLabel->setText(
                session.courseConfig->getName() + "\n" +
                translate("menu", "hole-and-par",
                          {{"hole", std::to_string(holes[0].hole)}, {"par", std::to_string(hole->par)}}));
        // The purse is what both stakes make together, so each side puts in half: for a purse of
        // 500 each column shows 250, and showPrize counts up to 2 * 250 = 500.
        const int stake = search.tour->getPurse(session.isFriendMatch()) / 2;
        // The stakes wait for the opponent's column, as showPrize writes into both columns.
        inTime(nameOpponent(session)).then(this, [this, stake] { showPrize(stake); });
    }

    // Both put in their stake, and the prize is what they make together.
    void showPrize(int stake) {
        constexpr Seconds putsIn{0.4}, counting{0.8}, reading{0.8};
        ticking.stop();
        GameSoundManager::play(SoundClipTypes::UI_LockOpponent);
        matchStatusField->node().setActive(false);
        prizePart->setActive(true);
        prizeField->setText("0");
        for (auto& player : {userColumn, opponentColumn}) player->showStake(stake);
        callLater(this, putsIn, [this, stake, counting] {
            for (auto& player : {userColumn, opponentColumn}) player->payStake(counting);
            UIUtil::tweenBetweenValues(0, 2 * stake, counting, *prizeField, std::string("{0}"));
            GameSoundManager::play(SoundClipTypes::UI_CoinRollUp);
        }).onRealTime();
        // Counted from the moment the stakes appear, this comes after 0.4 + 0.8 + 0.8 = 2 seconds.
        // If hurry was faster, the flag is set already and the call changes nothing once the
        // screen has been left.
        callLater(this, putsIn + counting + reading, [this] {
            animationsComplete = true;
            checkMatchStartReady();
        }).onRealTime();
    }

    // Skips the rest of what is shown of the opponent.
    void hurry() {
        // The exchange lets only the first press after pairing through. The timers of showPrize
        // run on, and the match still waits for matchStarted.
        if (!isPaired || std::exchange(animationsComplete, true)) return;
        checkMatchStartReady();
    }

    void checkMatchStartReady() {
        // The two conditions may come true in either order, so each place that sets one of them
        // calls this. hasLeft has to be asked last, because asking also sets it: asked first, a
        // call that comes too early would mark the screen as left, and no later call could lead
        // into the match.
        if (!matchStarted || !animationsComplete || std::exchange(hasLeft, true)) return;
        if (layer) layer->removeLastViewFromHistory();  // so that nobody comes back to the search
        tellMatchStart(*search.tour);
        FlowManager::instance()->loadGameMode(h2hSimultaneousGameMode);
    }

    void transitionOut() {
        if (std::exchange(hasLeft, true)) return;
        // A history of one view holds nothing to go back to, and there may be no layer at all; the
        // main menu is the way out then.
        if (layer && layer->getHistoryCount() > 1)
            layer->goBack();
        else
            FlowManager::instance()->loadFrontEndScreen(mainMenuScreen).orTold();
    }

    VersusData search;
    // Null until beginLoad.
    H2HServiceApi* h2hService = nullptr;
    Ref<VersusPlayer> userColumn, opponentColumn;
    Ref<Label> tourLabel, matchStatusField, courseLabel, prizeField;
    Ref<TourSign> tourSign;
    Ref<Node> prizePart;
    Ref<Button> backButton;
    CountingSound ticking;   // during the search
    bool isRematch = false;  // then nobody is searched
    // matchStarted and animationsComplete together open the way into the match, isPaired marks
    // that the opponent has been taken from a session, and hasLeft that a way out has been chosen.
    bool isPaired = false, matchStarted = false, animationsComplete = false, hasLeft = false;
};
static const ComponentClass<LoadingVsMatchController> loadingVsMatchClass("LoadingVsMatchController");

}
