#pragma once
#include "features/h2h/MatchScreens.h"
#include "features/h2h/results/MatchResults.h"
#include "play/states/MessageStates.h"
#include "play/states/WaitForGameCompleteState.h"
#include "ui/views/UIManager.h"

namespace Game {

class H2HSimultaneousGameModeController;
class PreAimStateUI;

// The loading screen between the match's hole and a tie-breaker. It is done after a fixed time; the mode itself checks
// whether the hole has come.
class H2HLoadTieBreakerHoleState final : public GameModeLoadingState {
public:
    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;

private:
    Tween pause;
};

// The player has finished the hole and watches the opponent. Ends with the match, or as soon as another hole has begun.
class H2HWaitForGameCompleteState final : public WaitForGameCompleteState {
protected:
    void load() override;
    bool isWaitComplete() const override;

private:
    Ref<H2HSimultaneousGameModeController> mode;
};

// The picture fades out; then a screen shows the result, while the cameras circle the hole. A player who has given up
// sees the screen at once.
class MatchScreenState : public GolfGameState {
public:
    H2HMatchSessionPointer matchSession;  // set by the mode before an entry

    void onEnterState() override;
    void circleHole();  // anew, where another one has come meanwhile

protected:
    void load() override {}
    virtual std::string_view sequenceName() const = 0;
    virtual ViewPromise loadScreen() = 0;
    virtual void screenShown() {}

private:
    void show();
};

// The hole ended in a tie, and another one follows.
class HoleCompleteState final : public MatchScreenState, public IHoleCompleteResults {
public:
    const H2HMatchSession& getMatchSession() const override { return *matchSession; }

protected:
    void shutDown(Leaving how) override;
    std::string_view sequenceName() const override { return "H2HCompleteState"; }
    ViewPromise loadScreen() override { return loadWindow(holeResultsScreen, {this}); }
    void screenShown() override;

private:
    Tween reading;
};

class MatchResultsState final : public MatchScreenState, public IMatchResults {
public:
    std::string lastWord;                       // stands over the hole until the screen covers it; may be empty
    std::optional<std::string> rematchMatchId;  // none: the player has left

    const H2HMatchSession& getMatchSession() const override { return *matchSession; }
    void exit() override;
    void rematch(const std::string& matchId) override;

    void onEnterState() override;

protected:
    void load() override;
    void screenShown() override;
    std::string_view sequenceName() const override { return "MatchResultsState"; }
    ViewPromise loadScreen() override { return loadWindow(matchResultsScreen, {this}); }

private:
    Ref<PreAimStateUI> message;
};

}
