/*
 * Moves layers of elements between their states as parameters change. created() gathers the
 * behaviours and builds a layer for each element with states that is the animator's own or is
 * named by a move or a weight; enabled() puts the layers into their first states. From then on
 * lateUpdate() sets the weights, takes at most one move in each layer and tells the behaviours.
 * Changes of state go through enter(), which notes the time that a move's `after` is measured
 * from. The parameters are shared by all layers, so a trigger taken by one is gone for those after
 * it.
 */
#include "engine/animation/Animator.h"

#include "engine/log/ContentMistake.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<Animator> animator("Animator");

using Sign = AnimatorCondition::Sign;
// "!=" must stand before "=", because read() takes the first sign that it finds: "power!=2" would
// otherwise split into "power!" and 2.
static constexpr std::pair<std::string_view, Sign> signs[] = {
    {"!=", Sign::Differs}, {"=", Sign::Equals}, {">", Sign::Above}, {"<", Sign::Below}};

std::string TextForm<AnimatorCondition>::write(const AnimatorCondition& condition) {
    for (auto& [text, sign] : signs)
        if (sign == condition.sign) return condition.parameter + std::string(text) + numberText(condition.value);
    // IsOn and IsOff have no entry in the table and are written with the name alone.
    return (condition.sign == Sign::IsOff ? "!" : "") + condition.parameter;
}

std::optional<AnimatorCondition> TextForm<AnimatorCondition>::read(std::string_view text) {
    for (auto& [written, sign] : signs) {
        std::size_t at = text.find(written);
        if (at == text.npos) continue;
        auto value = readNumber<float>(text.substr(at + written.size()));
        // "power=2" has its sign at 5, so the name is the first five characters and the number
        // starts at 6. A sign without a name before it or a number after it makes the whole text
        // invalid; it is not taken for a plain name.
        if (at == 0 || !value) return {};
        return AnimatorCondition{.parameter = std::string(text.substr(0, at)), .sign = sign, .value = *value};
    }
    bool isOff = text.starts_with('!');
    if (isOff) text.remove_prefix(1);
    if (text.empty()) return {};
    return AnimatorCondition{.parameter = std::string(text), .sign = isOff ? Sign::IsOff : Sign::IsOn};
}

void Animator::Move::describe(Fields<Move>& f) {
    f.optional("element", &Move::element), f("from", &Move::from), f("to", &Move::to), f("when", &Move::when);
    f("after", &Move::after), f("over", &Move::over), f("ease", &Move::ease);
}
void Animator::describe(Fields<Animator>& f) {
    f("keepsState", &Animator::keepsState), f("isOnRealTime", &Animator::isOnRealTime), f("start", &Animator::start);
    f("moves", &Animator::moves), f("weights", &Animator::weights);
}

// A parameter that was never set counts as 0, so "!on" holds from the beginning.
float Animator::valueOf(ParameterId id) const {
    auto found = values.find(id);
    return found == values.end() ? 0 : found->second.value;
}

bool Animator::holds(const AnimatorCondition& condition) const {
    float value = valueOf(condition.id);
    switch (condition.sign) {
        case Sign::IsOn: return value != 0;
        case Sign::IsOff: return value == 0;
        case Sign::Equals: return value == condition.value;
        case Sign::Differs: return value != condition.value;
        case Sign::Above: return value > condition.value;
        case Sign::Below: return value < condition.value;
    }
    return false;
}

std::vector<std::string> Animator::parameters() const {
    std::vector<std::string> names;
    auto add = [&](const std::string& name) {
        if (std::ranges::find(names, name) == names.end()) names.push_back(name);
    };
    for (auto& move : moves)
        for (auto& condition : move.when) add(condition.parameter);
    for (auto& weight : weights) add(weight.by);
    return names;
}

double Animator::time() const { return isOnRealTime ? world().time.real : world().time.game; }

// Compares the nodes themselves, not their names, so elements of the same name stay apart. A layer
// whose states are gone is passed over.
Animator::Layer* Animator::layer(const Node& element) const {
    for (auto& each : layers)
        if (each->states && &each->states->node() == &element) return each.get();
    return nullptr;
}

Animator::Layer* Animator::layer(std::string_view name) const {
    if (name.empty()) return layer(node());
    for (auto& each : layers)
        if (each->states && each->states->node().name() == name) return each.get();
    return nullptr;
}

const std::string& Animator::state(std::string_view name) const {
    // The caller gets a reference, so the empty answer has to outlive the call.
    static const std::string none;
    const Layer* found = layer(name);
    return found ? found->states->current() : none;
}

// Ignores an unknown layer or state. The present state is left first, so that the one asked for
// starts anew even if it is the present one.
void Animator::play(std::string_view state, std::string_view name) {
    Layer* found = layer(name);
    if (!found || !found->states->has(state)) return;
    found->states->leave();
    enter(*found, state);
}

void Animator::setLayerWeight(std::string_view name, float weight) {
    if (Layer* found = layer(name)) found->states->setWeight(weight);
}

void Animator::created() {
    for (auto& part : node().components())
        if (auto* behaviour = dynamic_cast<AnimatorBehaviour*>(part.get())) behaviours.push_back(behaviour);
    // Finds the element's layer or makes one; null if the element has no States. Layers are held
    // by pointer, so those already handed out stay valid while the list grows.
    auto add = [this](const Node& element) {
        Layer* found = layer(element);
        States* states = element.get<States>();
        return found || !states ? found : layers.emplace_back(new Layer{states, {}, 0}).get();
    };
    add(node());
    for (const Move& move : moves) {
        Layer* found = add(move.element ? *move.element : node());
        if (found && found->states->has(move.to))
            found->moves.push_back(&move);
        else
            tellContentMistake("blueprints: " + node().path() + ": Animator: there is no state \"" + move.to + "\"");
    }
    for (auto& weight : weights)
        if (weight.element) add(*weight.element);
}

void Animator::enabled() {
    // With keepsState this runs only the first time. The own element begins in `start`, other
    // layers with the empty name.
    if (!keepsState || !wasPlayed)
        for (auto& each : layers)
            if (each->states) enter(*each, each.get() == layer(node()) ? start : "");
    wasPlayed = true;
    // Weighted states are entered each time, also with keepsState, and after the first states,
    // which they replace in their layer. lean() then sets their shares at once instead of at the
    // next lateUpdate().
    for (auto& weight : weights)
        if (Layer* found = weight.element ? layer(*weight.element) : nullptr) enter(*found, weight.state);
    lean();
}

void Animator::disabled() {
    if (!keepsState) values.clear();
}

template <class F>
void Animator::tell(const std::string& state, F call) {
    // The empty state is never reported, not even to behaviours that listen to every state.
    if (state.empty()) return;
    for (std::size_t i = 0; i < behaviours.size(); ++i)
        if (AnimatorBehaviour* each = behaviours[i].get();
            each && each->isActive() && (each->state.empty() || each->state == state))
            call(*each);
}

// Both names are copied before moveTo(), since current() gives a reference that changes with the
// move. The behaviours are told only after it, first those of the state left, then those of the
// state entered.
void Animator::enter(Layer& layer, std::string_view state, Seconds duration, Ease ease) {
    std::string left = layer.states->current(), entered(state);
    layer.since = time();
    Tween passage = layer.states->moveTo(state, duration, ease);
    if (isOnRealTime && passage.isActive()) passage.onRealTime();
    tell(left, [this](auto& behaviour) { behaviour.stateLeft(*this); });
    tell(entered, [this](auto& behaviour) { behaviour.stateEntered(*this); });
}

// Weights count before the moves, so that a state comes up with the share that it has to show.
void Animator::lean() {
    for (auto& weight : weights)
        if (Layer* found = weight.element ? layer(*weight.element) : nullptr)
            found->states->setWeight(std::clamp(valueOf(parameterId(weight.by)), 0.0f, 1.0f));
}

void Animator::lateUpdate() {
    lean();
    // Asks isActive() again for each layer, because a behaviour told by the layer before may have
    // switched the animator off.
    for (std::size_t i = 0; i < layers.size() && isActive(); ++i) {
        Layer& layer = *layers[i];
        if (!layer.states) continue;
        const std::string& now = layer.states->current();
        // A move to the present state never fits, so it cannot restart itself each frame. With
        // since = 10 and after = 0.5 a move has to wait until 10.5.
        auto fits = [&](const Move* move) {
            return now != move->to && (move->from.empty() || move->from == now) &&
                   time() - layer.since >= move->after &&
                   std::ranges::all_of(move->when, [this](auto& condition) { return holds(condition); });
        };
        if (auto found = std::ranges::find_if(layer.moves, fits); found != layer.moves.end()) {
            const Move& move = **found;
            // Uses up the triggers that the move asked for. This comes before enter(), so that a
            // trigger set again by a behaviour there is not wiped out.
            for (auto& condition : move.when)
                if (auto used = values.find(condition.id); used != values.end() && used->second.isTrigger)
                    used->second.value = 0;
            enter(layer, move.to, Seconds(move.over), move.ease);
        }
        // Asks for the states again, since a behaviour told by enter() may have removed them.
        if (layer.states) tell(layer.states->current(), [this](auto& behaviour) { behaviour.stateUpdated(*this); });
    }
}

}
