/*
 * Fills the three screens that frame a battle's stages: the introduction, the result of a stage,
 * and the end of the battle. Each beginLoad reads its own data type from the ViewData, chooses
 * texts, and on the two result screens a sound, then hands over to UIScreen::beginLoad as its last
 * step. Data that is missing or of another type is no error; each screen then falls back to a
 * default.
 */
#include "features/battles/play/BattleOverModals.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/SoundComponents.h"

namespace Game {

static const ComponentClass<BattleIntroStateUI> battleIntroClass("BattleIntroStateUI");
static const ComponentClass<BattleStageOverModalController> battleStageOverClass("BattleStageOverModalController");
static const ComponentClass<BattleOverModalController> battleOverClass("BattleOverModalController");

// Looks up texts of the "battle" group only; a text from another group, such as the times-up
// label, goes through translate directly.
static std::string ofBattle(const char* key, Replacements values = {}) { return translate("battle", key, values); }

// A screen whose node has no PlayScreenEventAudio is left as it is. The callers do this before
// UIScreen::beginLoad, so the sound is chosen by the time the base class loads the screen.
static void soundWith(UIScreen& screen, SoundClipTypes enterSound) {
    if (auto* audio = screen.node().get<PlayScreenEventAudio>()) audio->enterSound = enterSound;
}

// --- before a stage

void BattleIntroStateUI::describe(Fields<BattleIntroStateUI>& f) {
    f.inherit<UIScreen>();
    f("titleField", &BattleIntroStateUI::titleField), f("cutLineField", &BattleIntroStateUI::cutLineField);
    f("timeField", &BattleIntroStateUI::timeField);
}
void BattleIntroStateUI::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    const auto* its = data.as<BattleStageIntro>();
    // A copy or a default object, so the lines below need no test for missing data.
    const BattleStageIntro intro = its ? *its : BattleStageIntro();
    // The stage number is shown as it comes, without the 1 that roundTitle adds to its index, so
    // it must already count from one.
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

// --- after a stage

void BattleStageOverModalController::describe(Fields<BattleStageOverModalController>& f) {
    f.inherit<UIScreen>();
    f("title", &BattleStageOverModalController::title), f("subTitle", &BattleStageOverModalController::subTitle);
}
void BattleStageOverModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    const auto* its = data.as<BattleStageOver>();
    // Without data the screen shows that time is up, the result that claims nothing about the
    // player's fate.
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
        // This branch sets no state, so the node keeps the one it has.
        soundWith(*this, SoundClipTypes::Golf_UI_Royale_TimesUp);
        title->setText(translate("common", "label-times-up"));
    }
    // While the result is still TIMES_UP the subtitle speaks of processing; once it is known, of
    // calculating.
    subTitle->setText(
        ofBattle(result == BattleStageResult::TIMES_UP ? "stage-over-processing" : "stage-over-calculating"));
    // For a watched player the texts set above are replaced, while sound and state stay. An
    // ADVANCED result then shows "result-through" as title and the player's name below it, with
    // the "advanced" state.
    if (its && !its->watchedPlayer.empty()) {
        title->setText(ofBattle(result == BattleStageResult::ELIMINATED ? "result-out" : "result-through"));
        subTitle->setText(its->watchedPlayer);
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// --- after the last stage

void BattleOverModalController::describe(Fields<BattleOverModalController>& f) {
    f.inherit<UIScreen>();
    f("title", &BattleOverModalController::title);
}
void BattleOverModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    const auto* its = data.as<BattleStageOver>();
    // A missing rank counts as 0. The winner's text does not use the placement; the other two do.
    const Replacements place{{"placement", toOrdinal(its ? its->rank.value_or(0) : 0)}};
    if (its && its->result == BattleStageResult::OVER_WINNER) {
        soundWith(*this, SoundClipTypes::Golf_UI_Royale_WinnerCard);
        title->setText(ofBattle("game-over-winner"));
        setState(node(), "winner");
    } else if (its && its->result == BattleStageResult::OVER_TOP_10) {
        soundWith(*this, SoundClipTypes::popupEnterPositive);
        title->setText(ofBattle("game-over-top-10", place));
    } else {
        // Also taken when there is no data at all. Only the winner's branch changes the node's
        // state.
        soundWith(*this, SoundClipTypes::popupEnter);
        title->setText(ofBattle("game-over-top-25", place));
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

}
