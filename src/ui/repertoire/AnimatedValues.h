#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "ui/widgets/IAudioPlayer.h"
#include "ui/widgets/VisibilityManager.h"

// Numbers that the states of a blueprint move, and that end up where no state reaches.
namespace Game {

// Sizes in a layout, as factors of what they are by themselves.
class AnimateLayoutElement : public Component, public IDisableUIWhenInvisible {
public:
    float minWidthAnimation = 1, minHeightAnimation = 1, preferredWidthAnimation = 1, preferredHeightAnimation = 1;
    float minWidth = 0, minHeight = 0, preferredWidth = 0, preferredHeight = 0;
    void created() override;
    void update() override;
    static void describe(Fields<AnimateLayoutElement>& f);

private:
    Ref<LayoutElement> layoutElement;
    Vec4 last{1};
};

// Letters with an outline and a shadow of their own.
class AnimateTypesetValues : public Component {
public:
    Ref<Label> text;
    Color faceColor{1, 1, 1, 1}, outlineColor{1, 1, 1, 1}, underlayColor{1, 1, 1, 1};
    float faceDilate = 0;  // units that the letters grow by; not those with an outline
    float outlineThickness = 0, underlayOffsetX = 0, underlayOffsetY = 0, underlayDilate = 0;  // units
    void enabled() override { apply(); }
    void update() override { apply(); }
    static void describe(Fields<AnimateTypesetValues>& f);

private:
    void apply();
};

// Plays the clip of the source beside it, or one of its own that is not the last one, when a state says so.
class AudioSourcePlayer : public Component {
public:
    bool play = false;
    Ref<AudioSource> audioSource;
    std::vector<SoundName> audioClips;
    float fadeInTime = 0, fadeOutTime = 0;  // seconds
    void PlaySource();
    void FadeOut();
    void created() override;
    void update() override;
    static void describe(Fields<AudioSourcePlayer>& f);

private:
    bool lastPlay = false;
    float defaultLevel = 1;
    std::string lastClip;
};

}
