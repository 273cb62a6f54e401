#pragma once
#include "engine/world/Component.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

using namespace engine;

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

}
