#include "ui/repertoire/AnimatorStates.h"

namespace Game {

namespace {
const ComponentClass<DisableAnimatorBehaviour> disableAnimatorClass("DisableAnimatorBehaviour");
const ComponentClass<AnimatorLayerWeightSetter> layerWeightSetterClass("AnimatorLayerWeightSetter");
const ComponentClass<AnimatorLayerWeightToggle> layerWeightToggleClass("AnimatorLayerWeightToggle");
}

void AnimatorLayerWeightSetter::describe(Fields<AnimatorLayerWeightSetter>& f) {
    f.inherit<AnimatorParameterBase>();
    f("setLayerNamed", &AnimatorLayerWeightSetter::setLayerNamed);
    f("watchIntNamed", &AnimatorLayerWeightSetter::watchIntNamed);
    f("setWeightWhenIntIs", &AnimatorLayerWeightSetter::setWeightWhenIntIs);
}
void AnimatorLayerWeightSetter::SetLayerWeight() {
    if (animator) animator->setLayerWeight(setLayerNamed, getInteger(watchIntNamed) == setWeightWhenIntIs ? 1 : 0);
}
void AnimatorLayerWeightSetter::started() {
    lastIntValue = getInteger(watchIntNamed);
    SetLayerWeight();
}
void AnimatorLayerWeightSetter::update() {
    if (const int now = getInteger(watchIntNamed); std::exchange(lastIntValue, now) != now) SetLayerWeight();
}

void AnimatorLayerWeightToggle::describe(Fields<AnimatorLayerWeightToggle>& f) {
    f.optional("animator", &AnimatorLayerWeightToggle::animator);
    f("layerNames", &AnimatorLayerWeightToggle::layerNames);
}
void AnimatorLayerWeightToggle::setWeights(float weight) {
    if (!animator) return;
    for (auto& layer : layerNames) animator->setLayerWeight(layer, weight);
}

}
