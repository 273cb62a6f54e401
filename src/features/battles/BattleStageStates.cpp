/*
 * Drives what a battle shows around a stage: states that decide when the game goes on, and the
 * windows they or the mode open. The loading state is done after a fixed time and the intro state
 * when its camera arrives, while the state after a stage raises no done event here. Data travels
 * by value from a state into its window, whose beginLoad() picks texts, sound and blueprint state
 * from it before handing over to UIScreen. Each window has a fallback for data that is absent.
 */
#include "features/battles/BattleStageStates.h"

#include "camera/sequences/AimingCameraSequence.h"
#include "core/Failures.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleScreens.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

static const ComponentClass<BattleStageLoadingState> battleStageLoadingStateClass("BattleStageLoadingState");
static const ComponentClass<BattleStageIntroState> battleStageIntroStateClass("BattleStageIntroState");
static const ComponentClass<BattleTimesUpState> battleTimesUpStateClass("BattleTimesUpState");

static constexpr Seconds coveredFor = 1s;

// --- before a stage

const char* BattleStageLoadingState::screenPath() const { return battleStageLoadingScreen; }
void BattleStageLoadingState::onEnterState() {
    GameModeLoadingState::onEnterState();
    // Counted from entering the state and in real time, so a slowed or paused game clock doesn't
    // stretch it.
    pause = callLater(this, coveredFor, [this] { raiseDoneEvent(); }).onRealTime();
}
void BattleStageLoadingState::shutDown(Leaving how) {
    // Without this, a state that is left within the second would still raise its done event
    // afterwards.
    pause.kill();
    GameModeLoadingState::shutDown(how);
}

// Call this before the state is entered: onEnterState() opens the window with whatever `intro`
// holds by then, and a later call doesn't reopen it. The event goes out at once, ahead of the
// window.
void BattleStageIntroState::setData(const BattleStageIntro& data) {
    intro = data;
    eventBus().Publish(BattleStageIntroSetDataEvent(data));
}
void BattleStageIntroState::onEnterState() {
    GolfGameState::onEnterState();
    auto* camera = cameraMgr->CreateSequence<AimingCameraSequence>("PreAimingCamera");
    if (camera) camera->transitionType = CamTransitionType::FADEIN;
    // The camera may arrive after the state has been left or entered again. The entry number
    // captured here lets such a late callback pass without ending the wrong visit.
    startCamera(camera, [this, number = entry()] {
        if (isCurrentEntry(number)) raiseDoneEvent();
    });
    // A window that fails to open is only reported. The done event hangs on the camera alone, so
    // the battle still goes on.
    openScreen(loadWindow(battleRoundIntroModal, intro)).catchError(reportFailure);
}

// --- after a stage

void BattleTimesUpState::onEnterState() {
    GolfGameState::onEnterState();
    // `over` is handed to the window here, so a result set after entering doesn't reach it.
    openScreen(loadWindow(battleStageOverModal, over))
        .catchError(this, [this, number = entry()](const Failure& failure) {
            if (isCurrentEntry(number)) reportFailure(failure);  // else the results came at once, and closed it
        });
}

// --- their windows

static std::string ofBattle(const char* key, Replacements values = {}) { return translate("battle", key, values); }
// Swaps the sound in the screen's audio component. The windows call it before
// UIScreen::beginLoad(), and on a screen without that component it does nothing.
static void soundWith(UIScreen& screen, SoundClipTypes enterSound) {
    if (auto* audio = screen.node().get<PlayScreenEventAudio>()) audio->enterSound = enterSound;
}

// Before a stage: which one it is, how long it lasts, and how many go on.
class BattleIntroStateUI final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* its = data.as<BattleStageIntro>();
        // Absent data gives a default intro rather than a null access below.
        const BattleStageIntro intro = its ? *its : BattleStageIntro();
        // The final stage has neither a number nor a cut line in its texts. For another stage, 2
        // with a cut line of 50 puts "2" in the title and "50" below it; the stage number is shown
        // as given, with nothing added.
        titleField->setText(intro.finalStage
                                ? ofBattle("intro-title-final-round")
                                : ofBattle("intro-title-normal-round", {{"number", std::to_string(intro.stage)}}));
        cutLineField->setText(intro.finalStage
                                  ? ofBattle("intro-cutline-final")
                                  : ofBattle("intro-cutline-normal", {{"amount", std::to_string(intro.cutLine)}}));
        timeField->setText(
            TimeUtilFormatter::timeRemainingFormatApproximation(std::chrono::seconds(intro.secondsPerRound)));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BattleIntroStateUI>& f) {
        f.inherit<UIScreen>();
        f("titleField", &BattleIntroStateUI::titleField), f("cutLineField", &BattleIntroStateUI::cutLineField);
        f("timeField", &BattleIntroStateUI::timeField);
    }

private:
    Ref<Label> titleField, cutLineField, timeField;
};

// After a stage: the time is up, the player goes on, or the player is out. A word and a sign say which.
class BattleStageOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* its = data.as<BattleStageOver>();
        // Absent data counts as TIMES_UP, which is also the default result of BattleStageOver.
        const BattleStageResult result = its ? its->result : BattleStageResult::TIMES_UP;
        if (result == BattleStageResult::ELIMINATED) {
            soundWith(*this, SoundClipTypes::Golf_UI_Royale_RoundOverEliminated);
            title->setText(ofBattle("event-results-eliminated"));
            setState(node(), "eliminated");
        } else if (result == BattleStageResult::ADVANCED) {
            soundWith(*this, SoundClipTypes::Golf_UI_Royale_RoundOverAdvanced);
            title->setText(ofBattle("stage-over-advanced"));
            setState(node(), "advanced");
        } else {
            soundWith(*this, SoundClipTypes::Golf_UI_Royale_TimesUp);
            title->setText(translate("common", "label-times-up"));
        }
        // Only TIMES_UP gets the processing text. ADVANCED and ELIMINATED share the calculating
        // one.
        subTitle->setText(
            ofBattle(result == BattleStageResult::TIMES_UP ? "stage-over-processing" : "stage-over-calculating"));
        // Has to come after the texts above, since it replaces both of them for a watched player:
        // the title becomes the short verdict and the subtitle the player's name. Sound and
        // blueprint state stay as chosen above.
        if (its && !its->watchedPlayer.empty()) {
            title->setText(ofBattle(result == BattleStageResult::ELIMINATED ? "result-out" : "result-through"));
            subTitle->setText(its->watchedPlayer);
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BattleStageOverModalController>& f) {
        f.inherit<UIScreen>();
        f("title", &BattleStageOverModalController::title), f("subTitle", &BattleStageOverModalController::subTitle);
    }

private:
    Ref<Label> title, subTitle;
};

// After the last stage: the player's place.
class BattleOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* its = data.as<BattleStageOver>();
        // A rank of 7 becomes its ordinal, and an absent rank is treated as 0. The winner's title
        // doesn't use it.
        const Replacements place{{"placement", toOrdinal(its ? its->rank.value_or(0) : 0)}};
        if (its && its->result == BattleStageResult::OVER_WINNER) {
            soundWith(*this, SoundClipTypes::Golf_UI_Royale_WinnerCard);
            title->setText(ofBattle("game-over-winner"));
            setState(node(), "winner");
        } else if (its && its->result == BattleStageResult::OVER_TOP_10) {
            // Only the winner switches the blueprint state; here and in the last case the window
            // keeps the one it has.
            soundWith(*this, SoundClipTypes::popupEnterPositive);
            title->setText(ofBattle("game-over-top-10", place));
        } else {
            // Takes OVER_TOP_25 and also whatever the two cases above leave over, absent data
            // included.
            soundWith(*this, SoundClipTypes::popupEnter);
            title->setText(ofBattle("game-over-top-25", place));
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BattleOverModalController>& f) {
        f.inherit<UIScreen>();
        f("title", &BattleOverModalController::title);
    }

private:
    Ref<Label> title;
};
// These stand after the three window classes because no header declares them.
static const ComponentClass<BattleIntroStateUI> battleIntroClass("BattleIntroStateUI");
static const ComponentClass<BattleStageOverModalController> battleStageOverClass("BattleStageOverModalController");
static const ComponentClass<BattleOverModalController> battleOverClass("BattleOverModalController");

}
