#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "ui/widgets/AudioStateManager.h"
#include "ui/widgets/VisibilityManager.h"

// Components with numbers that the states of a blueprint animate. They write them to places that states cannot reach.
namespace Game {

// Animates sizes in a layout, as factors of the element's usual sizes.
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

// Animates the outline and the shadow of a text's letters.
class AnimateTypesetValues : public Component {
public:
    Ref<Label> text;
    Color faceColor{1, 1, 1, 1}, outlineColor{1, 1, 1, 1}, underlayColor{1, 1, 1, 1};
    float faceDilate = 0;  // units that the letters grow by; not for letters with an outline
    float outlineThickness = 0, underlayOffsetX = 0, underlayOffsetY = 0, underlayDilate = 0;  // units
    void enabled() override { apply(); }
    void update() override { apply(); }
    static void describe(Fields<AnimateTypesetValues>& f);

private:
    void apply();
};

// Plays a clip when a state says so: the one of the audio source beside it, or one of its own that differs from the
// last one.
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
