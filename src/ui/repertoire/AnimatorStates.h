#pragma once
#include "ui/widgets/AnimatorParameterSetter.h"

namespace Game {

// Marks the states in which an animator is switched off at once.
class DisableAnimatorBehaviour : public AnimatorBehaviour {
public:
    void stateUpdated(Animator& animator) override { animator.setEnabled(false); }
    static void describe(Fields<DisableAnimatorBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }
};

// Gives a layer of the animator its weight while an integer parameter has this value.
class AnimatorLayerWeightSetter : public AnimatorParameterBase {
public:
    std::string setLayerNamed, watchIntNamed;
    int setWeightWhenIntIs = 0;
    void SetLayerWeight();
    void started() override;
    void update() override;
    static void describe(Fields<AnimatorLayerWeightSetter>& f);

private:
    int lastIntValue = 0;
};
// Gives layers of an animator their weight while this component is enabled.
class AnimatorLayerWeightToggle : public Component {
public:
    Ref<Animator> animator;
    std::vector<std::string> layerNames;
    void enabled() override { setWeights(1); }
    void disabled() override { setWeights(0); }
    static void describe(Fields<AnimatorLayerWeightToggle>& f);

private:
    void setWeights(float weight);
};

}
