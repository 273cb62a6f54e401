#pragma once
#include "ui/widgets/VisibilityManager.h"

namespace Game {

// The values of animator parameters.
struct AnimationPropertyUtil {
    static constexpr ParameterId ANIM_PROPERTY_REFRESH = parameterId("refresh"), ANIM_PROPERTY_ON = parameterId("on"),
                                 ANIM_PROPERTY_READY = parameterId("ready"),
                                 ANIM_PROPERTY_SEARCH = parameterId("search"),
                                 ANIM_PROPERTY_FOUND = parameterId("found"),
                                 ANIM_PROPERTY_CONNECTED = parameterId("connected"),
                                 ANIM_PROPERTY_DEFAULT = parameterId("default");
    static ParameterId getLazyAnimationProperty(std::string_view name) { return parameterId(name); }
    static bool doesAnimatorHaveProperty(const Animator& animator, std::string_view name);
};

// Sets the parameters of an Animator that is switched off while nothing happens. A parameter arrives at the end of the
// next frame, because the animator must be switched on first and run once. Until then the old value is read. Parameters
// that are set while the node is inactive are lost.
class AnimatorParameterBase : public Component {
public:
    static constexpr float EPSILON = 1e-6f;
    Ref<Animator> animator;
    int waitFrames = 20;  // frames until the animator is switched off when that was asked for

    void setTrigger(std::string_view name) { setTrigger(parameterId(name)); }
    void setTrigger(ParameterId id);
    void setBool(std::string_view name, bool value) { setBool(parameterId(name), value); }
    void setBool(ParameterId id, bool value);
    void setInteger(std::string_view name, int value);
    void setFloat(std::string_view name, float value);
    bool getBool(std::string_view name) const { return animator && animator->getBool(parameterId(name)); }
    int getInteger(std::string_view name) const { return animator ? animator->getInteger(parameterId(name)) : 0; }
    float getFloat(std::string_view name) const { return animator ? animator->getFloat(parameterId(name)) : 0; }

    void DisableAnimator();  // after `waitFrames`, unless a parameter is set before

    static void describe(Fields<AnimatorParameterBase>& f);

private:
    void later(std::function<void(Animator&)> change);
    Routine enableThenChange(std::function<void(Animator&)> change);
    Routine disableAfterWait(int frames);
    RoutineId disableRoutine = 0;
};

// Sets animator parameters for screens and for the events of a blueprint.
class AnimatorParameterSetter : public AnimatorParameterBase {
public:
    Event<std::string> OnTriggerSet, OnBoolTrue, OnBoolFalse;  // fired at once, with the parameter's name
    Ref<VisibilityManager> visibilityManager;
    Ref<UIComponentDisabler> uiComponentDisabler;
    bool doNotDisableAnimator = false;
    std::string parameterToSet;  // for the methods that only take a value

    void SetTrigger(const std::string& name);
    void SetTrigger(ParameterId id);
    void SetBoolTrue(const std::string& name) { SetBool(name, true); }
    void SetBoolFalse(const std::string& name) { SetBool(name, false); }
    void SetBool(const std::string& name, bool value);
    void SetBool(ParameterId id, bool value) { setBool(id, value); }
    void ToggleBool(const std::string& name) { setBool(name, !getBool(name)); }
    void ChangeIntByValue(int change) { setInteger(parameterToSet, getInteger(parameterToSet) + change); }
    void SetFloatValue(float value) { setFloat(parameterToSet, value); }
    void SetIntValue(int value) { setInteger(parameterToSet, value); }
    void SetParameterName(const std::string& name);
    void SetAnimator(Animator* wanted) { animator = wanted; }
    void Hookup();  // finds the animator of its own node and the first visibility manager
    void RequestDisableAnimator();
    void OnDisableComponents();
    void OnEnableComponents();

    void created() override;
    static void describe(Fields<AnimatorParameterSetter>& f);

private:
    RoutineId componentDisablerRoutine = 0;
};

// Connects a setter on another node with the animator on this node or below.
class AnimatorParameterSetterChildBinder : public Component {
public:
    Ref<AnimatorParameterSetter> animatorParameterSetter;
    void created() override;
    static void describe(auto& f) {
        f.optional("animatorParameterSetter", &AnimatorParameterSetterChildBinder::animatorParameterSetter);
    }
};

// Marks the states in which an animator may be switched off, after a while.
class AnimatorDisablerBehaviour : public AnimatorBehaviour {
public:
    void stateEntered(Animator& animator) override;
    static void describe(Fields<AnimatorDisablerBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }
};

}
