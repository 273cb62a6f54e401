/*
 * Keeps the panels around the view up to date: the hole's number, the time left and the practice
 * button. The write methods set the contents whether or not the panels can be seen, while show
 * fades the whole group. Two functions for the sounds of a round stand beside the class and use
 * none of its state.
 */
#include "features/tournaments/RoundPanels.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/audio/SoundManager.h"

namespace Game {

static const ComponentClass<RoundPanels> roundPanelsClass("RoundPanels");

void RoundPanels::write(const Hole& hole) {
    // Holes are counted from 0 but shown from 1: index 0 with count 9 gives hole 1 of 9. Practice
    // replaces the number altogether.
    holeNumField->setText(
        hole.isPractice ? translate("menu", "practice")
                        : translate("game", "hole-of",
                                    {{"hole", std::to_string(hole.index + 1)}, {"holes", std::to_string(hole.count)}}));
    practiceButtonContainer->setActive(hole.isPractice || hole.offersPractice);
    practicePinsCountLabel->setText("x" + toText(hole.practicePins, NumberFormat::Thousands));
}

void RoundPanels::writeTime(std::optional<Duration> left) {
    for (Node* part : {timeSign.get(), &timeRemaining->node()}) part->setActive(left.has_value());
    if (!left) return;
    const auto second = std::chrono::floor<std::chrono::seconds>(*left).count();
    // The text is rewritten only when the whole second changes: 61.9 and 61.2 seconds both floor
    // to 61, so the second call stops here. Hiding the time keeps shownSecond, which still matches
    // the label's text.
    if (std::exchange(shownSecond, second) == second) return;
    timeRemaining->setText(TimeUtilFormatter::timeRemainingFormatShort(*left));
}

bool RoundPanels::show(bool isWanted) {
    constexpr Seconds fadeTime{0.18};
    // isShown starts as false, so a first show(false) changes nothing and leaves the group as it
    // was loaded.
    if (std::exchange(isShown, isWanted) == isWanted) return false;
    canvasGroup->fadeTo(isWanted ? 1 : 0, fadeTime);
    // Input is switched at once and doesn't wait for the fade, so panels that are fading out take
    // no more presses.
    canvasGroup->interactable = canvasGroup->blocksRaycasts = isWanted;
    return true;
}

static constexpr float roundSoundFade = 0.25f;  // seconds

void playSoundsOfHole() {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    sounds->loopSfx(GameSoundManager::getClip(SoundClipTypes::music_forestLoop), roundSoundFade);
    sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::GP_MusicLoop), roundSoundFade);
}

void playSoundsOfCard() {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    // The forest loop was started by playSoundsOfHole; if it has no source, only the music
    // changes.
    if (auto* ambience = GameSoundManager::getSfxAudioSource(SoundClipTypes::music_forestLoop))
        sounds->stopLoopingSfx(ambience);
    sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::Golf_UI_Tournament_ScorecardMusicLoop),
                      roundSoundFade);
}

}
