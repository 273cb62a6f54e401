#pragma once
#include <functional>
#include <optional>

#include "engine/picture/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "engine/world/Component.h"

namespace engine {
class ClipPlayer;
class Label;
class VirtualCamera;
}

namespace Game {

using namespace engine;

class ScreenDimmer;

// Particles that are played as one, with whatever else belongs to them: words in the interface, clips, a darker
// picture, a camera of their own. A caller that waits for its end is always called back exactly once, also when the
// effect is played anew, switched off or destroyed before.
class GenericPSEffect : public Component {
public:
    using Callback = std::function<void()>;

    Ref<ParticleSystem> main;  // with all below it
    float effectDuration = 0;  // seconds; 0: as long as the main system emits
    Ref<Renderer> psRenderer;  // what is faded; such an effect begins invisible
    Ref<Node> textCanvas;
    std::string fadePropertyName = "_TintColor";
    bool useVCamAndScreenDimmer = true;  // for the next play; each end sets it back
    Event<> onPlay;

    // Without a place it stays where it is. `forward` counts flat, unless it is straight up. Without
    // autoForceDeactivate the particles go on after the end.
    void activate(bool enable, const std::optional<Vec3>& position = {}, const std::optional<Vec3>& forward = {},
                  Callback onStop = nullptr, bool autoForceDeactivate = true);
    // Comes and goes by fading its tint. Called again while it is on, it only changes its colour.
    void activate(bool enable, const std::optional<Vec3>& position, const std::optional<Vec3>& forward,
                  const Color& startColor, bool fade, bool autoForceDeactivate);
    // An empty text keeps the effect's own words.
    enum class Words { shown, none };
    void activateWithText(Words words, const std::optional<Vec3>& position, const std::optional<Vec3>& forward,
                          Callback onStop, const std::string& displayText = {});
    void deActivate();
    bool isPlaying() const { return main && main->isPlaying(); }

    void created() override;
    void destroyed() override;
    static void describe(Fields<GenericPSEffect>& f);

private:
    static constexpr Seconds FADE_TWEEN_DURATION = 0.5s;
    enum class Fade { none, in, out };

    void onStoppingPS();
    void endEarlierPlay();
    void takePlace(const std::optional<Vec3>& position, const std::optional<Vec3>& forward);
    void fadeTo(Fade way, std::function<void()> complete);
    void setTint(const Vec4& tint);
    void showText(bool isShown);

    Callback onStopCallback;
    Tween ending, fadeTween;
    Fade faded = Fade::none;
    bool hasView = false;
    Vec4 defaultTintColor{1}, tint{1};
    std::vector<Ref<ClipPlayer>> allAnimators;
    std::vector<Ref<Label>> textMessageFields;
    std::vector<std::string> originalTexts;
    Ref<VirtualCamera> virtualCamera;
    Ref<ScreenDimmer> screenDimmer;
};

}
