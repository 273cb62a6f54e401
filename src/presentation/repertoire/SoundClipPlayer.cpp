#include "presentation/repertoire/SoundClipPlayer.h"

#include "presentation/audio/GameSoundManager.h"
#include "ui/repertoire/ButtonKinds.h"

namespace Game {

static const ComponentClass<SoundClipPlayer> soundClipPlayer("SoundClipPlayer");
static const ComponentClass<ButtonAudio> buttonAudio("ButtonAudio");

void SoundClipPlayer::describe(Fields<SoundClipPlayer>& f) {
    f("clips", &SoundClipPlayer::clips);
    f.method("playSound", &SoundClipPlayer::playSound);
}

void SoundClipPlayer::playSound(int index) {
    if (index >= 0 && index < int(clips.size())) GameSoundManager::play(clips[std::size_t(index)]);
}

void ButtonAudio::started() {
    auto play = [this] { GameSoundManager::play(clipType); };
    if (auto* button = node().get<PressEffectButton>())
        button->onPress.subscribe(this, [play](PressEffectButton*) { play(); });
    else if (auto* plain = node().get<Button>())
        plain->onClick.subscribe(this, play);
}

}
