#pragma once
#include "engine/interface/Button.h"
#include "features/h2h/match/MatchChat.h"
#include "features/h2h/match/MatchPlay.h"
#include "features/h2h/match/MatchSides.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

class ClubIndicator;
class PlayerHudElementController;

// A match of two on one hole, both at the same time: the players have a clock each, play their own shots, and see each
// other's balls fly. On a tie, they play another hole, which the nearer ball wins.
//
// Here is who stands on the hole, what is said and shown there, and the way out; H2HShots.cpp has the player's shots.
// MatchPlay leads from one to the next.
class H2HSimultaneousGameModeController final : public MatchPlay {
public:
    GameModeKind kind() const override { return GameModeKind::HeadToHead; }
    std::string getFriendlyName() const override;
    std::string getDebuggingInfo() const override;
    std::vector<std::string> getLockedInPins() const;  // those that the match has used up

    void onBack() override;  // asks whether to give up
    void forfeitMatch();     // the match goes on until the server has ended it
    void onChatButton() { chat.open(); }
    void exitMode() override;  // when a hole cannot be loaded: gives up and leaves

    void gotoPreAimState() override;

    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<H2HSimultaneousGameModeController>& f);

protected:
    void makeGolfers() override;
    void placePlayers(const HoleStartedEvent& hole) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleAimSwingSubStateChange(AimSwingSubState subState) override;
    void handleOnBallStopped(Golfer& player) override;
    void handleNewBall(const SelectedGamePlayBallEvent& event) override;
    void handleNewPins(const SelectedGamePlayPinEvent& event) override;
    std::shared_ptr<const ReplayGameModeData> getReplayGameModeData() const override;
    void handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) override;
    void determinePreAimStateMessage(int strokes) override;
    Vec3 teeOf(const Golfer& player) const override;
    std::optional<MatchWindInfo> nextWind() const override;
    int recordedHoleIndex() const override { return 0; }  // recorders see a match of two as one hole
    void leave() override;

private:
    void placeBall(const MatchSides::Side& side, const HoleStartedEvent& hole);
    void settleGear();
    void hideHoledBalls();
    void followOpponent();
    void countStroke(const Golfer* player);
    void say(PreShotMessage::MessageType type, std::string text = {});
    void sayWelcome();
    void sendState(UserStateUpdatedAction::UpdatedState state, const char* what);
    void sendClub();
    void watchClock();

    std::unique_ptr<OpponentActions> opponent;
    std::unique_ptr<ComputerOpponent> computer;  // none against a person
    std::optional<ClubType> lastSelectedClub;    // the last one that was sent to the server

    Ref<PlayerHudElementController> userElement, opponentElement;
    Ref<ClubIndicator> opponentClub;
    Ref<Button> settingsButton, chatButton;
    H2HChatOpener chat;
};

}
