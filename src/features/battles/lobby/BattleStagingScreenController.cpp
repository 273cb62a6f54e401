/*
 * Leads the player from the wait for a battle into its game mode, or back out when the battle
 * ends, is cancelled or no longer stands in the schedule. beginLoad() takes the division and fills
 * the tabs, and afterLoad() starts the listening. From then on pings and schedule news drive
 * updateUI(), which reads the phase from the battle's config and ends in play() once the state is
 * LIVE. The ways out share isLeaving, so the first one taken blocks the others until the screen is
 * loaded again.
 */
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/interface/Button.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleFacts.h"
#include "features/battles/home/BattleRewardsController.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/lobby/BattleLobbyPages.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/ChatView.h"
#include "net/PeriodicPing.h"
#include "presentation/audio/RadioManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UIManager.h"

namespace Game {

// The answer is the id of the chosen button, "STAY" or "LEAVE". The argument `leave` changes only
// the label, so callers compare with "LEAVE" whatever the button says.
static UIManager::Answer askInLobby(const char* title, const char* body, const char* leave) {
    auto question = std::make_shared<GenericModalData>(translate("battle", title), translate("battle", body), true,
                                                       SoundClipTypes::popupEnterNegative);
    question->addButton("STAY", translate("battle", "lobby-stay"));
    question->addButton("LEAVE", translate("battle", leave));
    return UIManager::instance()->openGenericPopup(question);
}

// The lobby of a battle that the player has entered: how long it takes until the start, who is there, and what they
// play with. When the battle begins, the lobby leads into it by itself.
class BattleStagingScreenController final : public MenuScreen {
public:
    enum class BattleScreenState { NONE, JOINED_WAITING_FOR_START, COHORTING, BATTLE_BEGIN, LIVE };

    // The player stays entered: the row on the battles' home leads back.
    void onBack() {
        askInLobby("lobby-leave-title", "lobby-leave-body", "lobby-leave").then(this, [this](auto& answer) {
            if (answer == "LEAVE") leave();
        });
    }

    // Unlike onBack(), this also gives up the entry, by way of quit(). Hence the separate wording
    // when the entry was paid for with real money.
    void onQuitBattle() {
        // A division may have no cost at all; it then gets the ordinary wording.
        const bool isMoney = division->cost && division->cost->currency == CurrencyType::RealMoney;
        askInLobby("alert-quit-title", isMoney ? "alert-quit-body-realmoney" : "alert-quit-body", "lobby-quit")
            .then(this, [this](const std::optional<std::string>& answer) {
                if (answer == "LEAVE") quit();
            });
    }

    void onRulesRewards() { openWindow(battleRulesRewardsModal, {division}); }
    void onLeaders() { openWindow(battleLeadersModal); }

    // An open bag is closed first, whichever tab is chosen. The chat is set up when its tab is
    // first opened rather than with the screen, and getInitStatus() keeps a later visit from doing
    // it again.
    void onLobbyTabSelected(int index) {
        constexpr int chat = 2;
        gear->closeBag();
        for (int i = 0; i < int(lobbyTabs.size()); ++i) lobbyTabs[std::size_t(i)]->setActive(i == index);
        if (index == chat && !liveChatView->getInitStatus()) liveChatView->init(battle().chatChannelId);
    }

    // One press undoes one thing: an open bag is closed, and the question about leaving comes only
    // if there was none. While a popup is open, the press does nothing here.
    Promise<> onBackButton() override {
        if (gear->closeBag()) return Promise<>::resolved();
        if (!UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()) onBack();
        return Promise<>::resolved();
    }

    // The division has to be set before anything below calls battle(), which reads its config.
    // Without a division the load fails before any field is touched.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<BattleStagingLoadData>();
        if (!given || !given->division) throw NonFatalException("There is no battle to wait for");
        division = given->division;
        headerInfoField->setText(localizedText(battle().getName()));
        // Stays blank until a count of at least 1 arrives, see handlePlayerCount().
        numUsersField->setText("");
        needleField->setText(BattleFacts::needle(division));
        chatTabButton->setActive(battle().chatEnabled);
        featured->show(battle().featuredUserIds);
        gear->setup(battle().id);
        players->setup(battle().id);
        onLobbyTabSelected(0);
        if (auto* radio = RadioManager::instance(); radio && !radio->isMicHot()) radio->startRadio();
        MenuScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        MenuScreen::afterLoad();
        isLeaving = isAsking = false;  // the lobby comes back if the next screen fails to load
        hear<BattleScheduleUpdatedEvent>(this,
                                         [this](const BattleScheduleUpdatedEvent& event) { handleSchedule(event); });
        // The ping is the lobby's clock: it renews the countdown, notices a new phase and repeats
        // a failed attempt to play.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
        hear<BattlePlayerCountUpdatedEvent>(this, [this](const BattlePlayerCountUpdatedEvent& event) {
            if (event.battleId == battle().id) handlePlayerCount(event.playerCount);
        });
        hear<BattleCancelledEvent>(this, [this](const BattleCancelledEvent& event) {
            if (event.battleId == battle().id) leaveCancelled();
        });
        // Called at once, so that a player who enters late sees the right phase without waiting
        // for the next ping.
        updateUI();
        // Has to be matched by letSleep(), which is called both in beginUnload() and in
        // destroyed().
        Device::current().keepAwake(this);
    }

    void beginUnload(const ViewPromise& unloadPromise) override {
        Device::current().letSleep(this);
        // A ping or an answer that arrives during the unloading must not start another change of
        // screen.
        isLeaving = true;
        MenuScreen::beginUnload(unloadPromise);
    }

    void destroyed() override {  // a game that starts anew unloads nothing
        Device::current().letSleep(this);
        MenuScreen::destroyed();
    }

    static void describe(Fields<BattleStagingScreenController>& f) {
        using S = BattleStagingScreenController;
        f.inherit<MenuScreen>();
        f("headerInfoField", &S::headerInfoField), f("timerField", &S::timerField), f("tipsField", &S::tipsField);
        f("numUsersField", &S::numUsersField), f("needleField", &S::needleField);
        f("chatTabButton", &S::chatTabButton), f("lobbyTabs", &S::lobbyTabs);
        f("featured", &S::featured), f("gear", &S::gear), f("players", &S::players),
            f("liveChatView", &S::liveChatView);
        f.method("onBack", &S::onBack), f.method("onQuitBattle", &S::onQuitBattle);
        f.method("onRulesRewards", &S::onRulesRewards), f.method("onLeaders", &S::onLeaders);
        f.method("onLobbyTabSelected", &S::onLobbyTabSelected);
    }

private:
    // Needs a division with a config. beginLoad() refuses to go on without a division, and
    // handleSchedule() replaces it only by one that holds.
    const BattleConfig& battle() const { return *division.config; }

    void handleSchedule(const BattleScheduleUpdatedEvent& event) {
        // An event without a list says nothing about this battle, so the lobby stays as it is.
        if (!event.scheduledBattles) return;
        const auto found = std::ranges::find(*event.scheduledBattles, battle().id, &BattleInfo::id);
        const bool isThere = found != event.scheduledBattles->end() && (*found)->config;
        // The fresh config is joined with the division type that the player entered, so an update
        // cannot move the player into another division.
        const BattleDivision newer =
            isThere ? BattleDivision((*found)->config, division->divisionType) : BattleDivision();
        // This test has to come before `found` is read below: without an entry that has a config,
        // `newer` is empty and there may be nothing to read. A battle that has gone from the
        // schedule ends the lobby without a notice; one marked as cancelled gets the notice.
        if (!newer) return leave();
        if ((*found)->state == BattleState::CANCELLED) return leaveCancelled();
        division = newer;
        handlePlayerCount((*found)->playerCount);
        chatTabButton->setActive(battle().chatEnabled);
        featured->show(battle().featuredUserIds);  // those of the entered division
        updateUI();
    }

    void handlePlayerCount(int playerCount) {
        // A count below 1 is not shown, since the player is in the lobby too. The last text stays.
        if (playerCount < 1) return;
        numUsersField->setText(
            translate("battle", "lobby-players", {{"quantity", toText(playerCount, NumberFormat::Thousands)}}));
        // The analytics event waits for the first usable count, because it reports that count. The
        // flag is never reset here, so later counts, say 12 and then 15, only change the text.
        if (std::exchange(enterEventHasBeenSent, true)) return;
        // The time remaining is what is left until the start at this moment: 90 if the start is
        // one and a half minutes away.
        AnalyticsUtils::post("enter-battle-lobby", {{"MODE", "battle"},
                                                    {"TIME_REMAINING", toSeconds(battle().startTime - TimeUtil::now())},
                                                    {"PLAYERS_IN_LOBBY", playerCount}});
    }

    // May be called as often as one likes: enterState() ignores a state that is already set, and
    // isLeaving stops everything once a way out has been taken.
    void updateUI() {
        using enum BattleScreenState;
        if (isLeaving) return;
        // LIVE is not left by the tests below. Each further call only tries to play, and play()
        // itself checks whether the battle still runs.
        if (state == LIVE) return play();
        if (battle().isOpenJoinable()) enterState(JOINED_WAITING_FOR_START);
        if (battle().isCohorting()) enterState(COHORTING);
        if (battle().isActive() && state != BATTLE_BEGIN) enterState(BATTLE_BEGIN);
        if (battle().isComplete()) return leave();
        if (state == JOINED_WAITING_FOR_START) timerField->setText(BattleFacts::untilStart(battle()));
    }

    void enterState(BattleScreenState newState) {
        using enum BattleScreenState;
        constexpr Seconds readsFor{2};
        // Repeated calls with the same state end here. Without this, each ping during BATTLE_BEGIN
        // would start another delayed step.
        if (std::exchange(state, newState) == newState) return;
        timerField->node().setActive(state == JOINED_WAITING_FOR_START);
        // Only used outside JOINED_WAITING_FOR_START, where the text introduces the countdown
        // instead.
        const char* tip = state == COHORTING ? "message-creating-groups" : "message-battle-begin";
        tipsField->setText(translate("battle", state == JOINED_WAITING_FOR_START ? "lobby-begins-in" : tip));
        if (state == BATTLE_BEGIN)
            callLater(this, readsFor, [this] {
                // The message stands for two seconds before the state turns LIVE. updateUI() is
                // called directly, so the first attempt to play does not wait for a ping.
                state = LIVE;
                updateUI();
            });
    }

    // The server's answer may come before the player's place in the match does. So this is tried again once a second,
    // as long as the battle runs. Who was away may be out already: the battle's row leads to the standings.
    void play() {
        const auto entry = getService<BattleServiceApi>().getActiveUserBattleEntry(battle().id);
        // A match id without an active match means that the player's part is over. An entry that
        // has no match id yet does not count as out, so the attempts go on.
        const bool isOut = entry && !entry->battleMatchId.empty() && !entry->activeMatch;
        if (!battle().isActive() || isOut) return leave();
        // One request at a time: pings that come before the answer end here. A failure clears the
        // flag, so the next ping asks again. After a success it stays set until afterLoad().
        if (std::exchange(isAsking, true)) return;
        getService<BattleServiceApi>()
            .playJoinedEvent(battle().id)
            .then(this,
                  [this] {
                      // Set before the mode loads, so that a ping in between cannot call leave()
                      // and compete with the loading.
                      isLeaving = true;
                      FlowManager::instance()->loadGameMode(battleGameMode, battleStageLoadingScreen);
                  })
            .catchError(this, [this] { isAsking = false; });
    }

    // Several events may ask for this; only the first one goes back.
    void leave() {
        if (!std::exchange(isLeaving, true)) goBack();
    }

    // Once the player has read that the battle does not take place.
    void leaveCancelled() {
        // Claimed before the notice opens, not after it is read. Otherwise a ping could lead into
        // the battle behind the notice.
        if (std::exchange(isLeaving, true)) return;
        // The screen may be gone by the time the player answers, so the reference is tested before
        // use.
        showEventCancelled([self = Ref<BattleStagingScreenController>(this)] {
            if (self) self->goBack();
        });
    }

    // The player leaves without waiting for the answer. When it was too late to quit, a notice says so, and the
    // battle's row leads back.
    void quit() {
        // These callbacks are not tied to the screen, which leave() sends away at once. They use
        // nothing of it, so the notice can still appear on the next screen.
        getService<BattleServiceApi>()
            .cancelEvent(battle().id)
            .then([](bool isOut) {
                constexpr float noticeSeconds = 2;
                if (auto* interface = UIManager::instance())
                    interface->showNotification(std::make_shared<NotificationLoadData>(
                        std::nullopt, translate("battle", isOut ? "notif-quit-succeed" : "notif-quit-failed"), 0.f,
                        noticeSeconds));
            })
            .catchError(tellFailure);
        leave();
    }

    BattleDivision division;
    BattleScreenState state = BattleScreenState::NONE;
    bool isLeaving = false, isAsking = false, enterEventHasBeenSent = false;

    Ref<Label> headerInfoField, timerField, tipsField, numUsersField, needleField;
    Ref<Node> chatTabButton;
    std::vector<Ref<Node>> lobbyTabs;
    Ref<FeaturedPlayers> featured;
    Ref<BattleLobbyGear> gear;
    Ref<BattleLobbyPlayers> players;
    Ref<LiveChatView> liveChatView;
};

static const ComponentClass<BattleStagingScreenController> battleStagingClass("BattleStagingScreenController");

// The history is written once the lobby has loaded, whatever the player came from. Going back then
// leads to the battles' home, and from there to the mode selection and the main menu. If the load
// fails, the history is left alone.
Promise<> goToLobby(const BattleDivision& division) {
    auto* flow = FlowManager::instance();
    return flow->loadFrontEndScreen(battleStagingScreen, {division}).then(flow, [] {
        UIManager::instance()
            ->getUILayer(LayerType::Screen)
            ->setHistory({mainMenuScreen, modeSelectScreen, battleHomeScreen, battleStagingScreen});
    });
}

}
