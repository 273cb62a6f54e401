#pragma once
#include "engine/blueprint/States.h"
#include "engine/math/ContentHash.h"

namespace engine {

// The number of a parameter's name, the same in every build. Quicker than the name where a parameter is set each frame.
enum class ParameterId : std::uint32_t {};
constexpr ParameterId parameterId(std::string_view name) { return ParameterId(nameHash(name)); }

// "on", "!on", "power=2", "power!=2", "aim>0.5", "aim<0.5". A trigger is on until a move has taken it.
struct AnimatorCondition {
    enum class Sign { IsOn, IsOff, Equals, Differs, Above, Below };
    std::string parameter;
    Sign sign = Sign::IsOn;
    float value = 0;
    ParameterId id = parameterId(parameter);
    friend bool operator==(const AnimatorCondition&, const AnimatorCondition&) = default;
};
template <>
struct TextForm<AnimatorCondition> {
    static std::string write(const AnimatorCondition& condition);
    static std::optional<AnimatorCondition> read(std::string_view text);
};

class AnimatorBehaviour;

// Leads elements from one of their states to the next when its parameters say so:
//
//     Node meter
//       + Animator  start=hidden
//         moves  to=shown when=on over=0.2
//         moves  to=hidden when=!on over=0.15 ease=inCubic
//         weights  element=needle state=right by=angle
//       state hidden  alpha=0 offset=0,-48
//       state shown
//       Node needle  rotation=0,0,50
//         state right  rotation=0,0,-50
//
// Each element with moves of its own is a layer and goes its own way. Setting a parameter that nothing asks for does
// nothing.
class Animator final : public Component {
public:
    struct Move {
        Ref<Node> element;  // none: the animator's own
        std::string from;   // empty: from every other state
        std::string to;
        std::vector<AnimatorCondition> when;  // all of them
        float after = 0;                      // seconds in the state before, at least
        float over = 0;                       // seconds that it takes
        Ease ease = Ease::outCubic;
        static void describe(Fields<Move>& f);
    };
    // A state that shows as much as a parameter says, from 0 to 1.
    struct Weight {
        Ref<Node> element;
        std::string state, by;
        static void describe(auto& f) {
            f("element", &Weight::element), f("state", &Weight::state), f("by", &Weight::by);
        }
    };

    void setTrigger(ParameterId id) { values[id] = {1, true}; }
    void setBool(ParameterId id, bool value) { values[id] = {float(value)}; }
    void setInteger(ParameterId id, int value) { values[id] = {float(value)}; }
    void setFloat(ParameterId id, float value) { values[id] = {value}; }
    bool getBool(ParameterId id) const { return valueOf(id) != 0; }
    int getInteger(ParameterId id) const { return int(valueOf(id)); }
    float getFloat(ParameterId id) const { return valueOf(id); }
    std::vector<std::string> parameters() const;  // all that its moves and weights ask for

    // The state of the animator's own element, or of the layer whose element has this name.
    const std::string& state(std::string_view layer = {}) const;
    void play(std::string_view state, std::string_view layer = {});  // from its beginning, at once
    void setLayerWeight(std::string_view layer, float weight);

    bool keepsState = false;  // while it is switched off; otherwise it begins anew, without its parameters
    bool isOnRealTime = false;
    std::string start;        // the first state of its own element
    std::vector<Move> moves;  // the first that fits is taken; one a frame in each layer
    std::vector<Weight> weights;

    void created() override;
    void enabled() override;
    void disabled() override;
    void lateUpdate() override;
    static void describe(Fields<Animator>& f);

private:
    struct Layer {
        Ref<States> states;
        std::vector<const Move*> moves;
        double since = 0;  // when it entered its state
    };
    struct Parameter {
        float value = 0;
        bool isTrigger = false;
    };

    float valueOf(ParameterId id) const;
    bool holds(const AnimatorCondition& condition) const;
    double time() const;
    Layer* layer(const Node& element) const;  // none if it has no states
    Layer* layer(std::string_view name) const;
    void enter(Layer& layer, std::string_view state, Seconds duration = {}, Ease ease = Ease::linear);
    template <class F>
    void tell(const std::string& state, F call);
    void lean();

    std::unordered_map<ParameterId, Parameter> values;
    std::vector<std::unique_ptr<Layer>> layers;
    std::vector<Ref<AnimatorBehaviour>> behaviours;
    bool wasPlayed = false;
};

// Something that happens in a state of the animator on its own node: the one that `state` names, or every one.
class AnimatorBehaviour : public Component {
public:
    std::string state;
    virtual void stateEntered(Animator&) {}
    virtual void stateUpdated(Animator&) {}  // each frame, also the one in which it was entered
    virtual void stateLeft(Animator&) {}
    static void describe(auto& f) { f("state", &AnimatorBehaviour::state); }
};

}
