#include "engine/interface/Button.h"

// The kit stands on controls of the game, which the engine does not know. In the engine's own tests, controls of the
// engine take their place.
namespace {

using namespace engine;

struct KitControlOptions {
    bool tweenOnPress = true;
    static void describe(Fields<KitControlOptions>& f) { f("tweenOnPress", &KitControlOptions::tweenOnPress); }
};
template <class Base>
struct KitControl : Base {
    KitControlOptions options;
    static void describe(Fields<KitControl>& f) {
        f.template inherit<Base>();
        f("options", &KitControl::options);
    }
};
struct KitSounds : Component {
    std::string pressSound, releaseSound, toggleSound;
    static void describe(Fields<KitSounds>& f) {
        f("pressSound", &KitSounds::pressSound), f("releaseSound", &KitSounds::releaseSound);
        f("toggleSound", &KitSounds::toggleSound);
    }
};

const ComponentClass<KitControl<Button>> kitButton("QorButton");
const ComponentClass<KitControl<Toggle>> kitToggle("QorToggle");
const ComponentClass<KitControl<Slider>> kitSlider("QorSlider");
const ComponentClass<KitSounds> kitSounds("AudioStateManager");

}
