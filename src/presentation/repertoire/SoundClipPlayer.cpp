/*
 * Plays interface sounds through GameSoundManager. SoundClipPlayer lets clips and controls choose
 * a sound from its list by index, while ButtonAudio subscribes once, when it starts, to the button
 * on its own node.
 */
#include "engine/world/Component.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/repertoire/ButtonKinds.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

// For the moments of a clip, and for controls: `onReached=sounds.playSound(1)`.
class SoundClipPlayer : public Component {
public:
    std::vector<SoundClipTypes> clips;
    void playSound(int index);  // silent beyond the list
    static void describe(Fields<SoundClipPlayer>& f);
};

// The sound of the button beside it.
class ButtonAudio : public Component {
public:
    SoundClipTypes clipType = SoundClipTypes::click;
    void started() override;
    static void describe(auto& f) { f("clipType", &ButtonAudio::clipType); }
};

static const ComponentClass<SoundClipPlayer> soundClipPlayer("SoundClipPlayer");
static const ComponentClass<ButtonAudio> buttonAudio("ButtonAudio");

void SoundClipPlayer::describe(Fields<SoundClipPlayer>& f) {
    f("clips", &SoundClipPlayer::clips);
    f.method("playSound", &SoundClipPlayer::playSound);
}

void SoundClipPlayer::playSound(int index) {
    // With two clips, 0 and 1 sound, while -1 and 2 do nothing. The sign is tested before the
    // conversion, which would turn -1 into a huge index.
    if (index >= 0 && index < int(clips.size())) GameSoundManager::play(clips[std::size_t(index)]);
}

void ButtonAudio::started() {
    // Reads clipType at the moment of the press, so a later change to it is heard.
    auto play = [this] { GameSoundManager::play(clipType); };
    // Subscribes to one kind of button at most, so a node that has both does not sound twice.
    // Without either it stays silent.
    if (auto* button = node().get<PressEffectButton>())
        button->onPress.subscribe(this, [play](PressEffectButton*) { play(); });
    else if (auto* plain = node().get<Button>())
        plain->onClick.subscribe(this, play);
}

}
