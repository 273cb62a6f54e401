#pragma once
#include "engine/interface/Button.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/lobby/BattleLobbyGear.h"
#include "features/battles/lobby/BattleLobbyPlayers.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/LiveChatView.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// The lobby of a battle that the player has entered: how long it takes until the start, who is there, and what they
// play with. When the battle begins, the lobby leads into it by itself.
class BattleStagingScreenController final : public MenuScreen {
public:
    enum class BattleScreenState { NONE, JOINED_WAITING_FOR_START, COHORTING, BATTLE_BEGIN, LIVE };

    void onBack();
    void onQuitBattle();
    void onRulesRewards();
    void onLeaders();
    void onLobbyTabSelected(int index);

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<BattleStagingScreenController>& f);

private:
    const BattleConfig& battle() const { return *division.config; }
    void handleSchedule(const BattleScheduleUpdatedEvent& event);
    void handlePlayerCount(int playerCount);
    void updateUI();
    void enterState(BattleScreenState newState);
    void play();
    void leave();
    void leaveCancelled();  // once the player has read that the battle does not take place
    void quit();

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

}
