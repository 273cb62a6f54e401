/*
 * Turns the text a blueprint writes for an event, such as "card.flip(2)", into resolved calls in
 * the plan. bindLate handles references, then events; bindEvent splits an event's text at commas,
 * and call finds the element, component and method that one entry means. A call that fails is
 * reported with its line or kept in plan.openCalls, to be tried again by a blueprint that uses
 * this one. bindStates serves events left without a listener by matching their names to states.
 * Failures come back as an empty optional with the reason in problem.
 */
#include "engine/blueprint/Compiler.h"

namespace engine {

using namespace blueprint;

// Completed with what the blueprint writes into the brackets; without it, the method takes what the event carries.
static std::optional<Call> withArgument(Call call, std::string_view argument, const Type* carried,
                                        std::string& problem) {
    const Method& method = *call.method;
    if (!argument.empty()) {
        if (!method.argument) return problem = "\"" + std::string(method.name) + "\" takes no argument", std::nullopt;
        // The text is read into a value of the method's own argument type, so one that doesn't fit
        // is reported here and not when the event fires.
        call.argument = Value(method.argument());
        std::string expected;
        if (!readValue(method.argument(), call.argument.place.get(), argument, expected))
            return problem = "\"" + std::string(argument) + "\" does not fit; expected " + expected, std::nullopt;
    } else if (method.argument && carried && *carried->info != *method.argument().info) {
        // Types are compared only when both sides have one; a method without an argument may
        // therefore listen to an event that carries something.
        return problem = "\"" + std::string(method.name) + "\" takes another argument than the event carries",
               std::nullopt;
    }
    return call;
}

// Looks at the components of this one element only. An empty result with an empty problem means no
// such method, so the caller may search further; with a problem set, the method is there but can't
// be used, and the search must stop.
std::optional<Call> BlueprintCompiler::Body::method(int node, std::string_view name, std::string_view argument,
                                                    const Type* carried, std::string& problem) {
    std::optional<Call> found;
    if (plan.nodes[node].isBroken) return Call{node};  // what its kind would have, nobody knows
    for (int i = 0; i < int(plan.parts.size()); ++i) {
        const PartPlan& part = plan.parts[i];
        const Method* method =
            part.node == node && part.info->record() ? part.info->record()->get().method(name) : nullptr;
        if (!method) continue;
        // The loop goes on after a hit for the sake of this check: two components with the method
        // make the short form ambiguous, and taking the first would depend on the order of the
        // parts.
        if (found) {
            std::string first = shortName(plan.parts[found->part].info->name), second = shortName(part.info->name);
            return problem = "both " + first + " and " + second + " of \"" + labelOf(node) + "\" have a method \"" +
                             std::string(name) + "\": write " + labelOf(node) + "." + first + "." + std::string(name) +
                             " or the other",
                   std::nullopt;
        }
        found = withArgument({node, i, method}, argument, carried, problem);
        if (!found) return found;
    }
    return found;
}

// Accepts "method", "element.method", "element.Component.method" and "state" with an optional
// element before it, each with or without brackets. carried is the type that the event passes on,
// or null.
std::optional<Call> BlueprintCompiler::Body::call(std::string_view text, int node, const Type* carried,
                                                  std::string& problem, bool& isOpen) {
    std::size_t bracket = text.find('(');
    std::string_view argument;
    if (bracket != text.npos) {
        if (!text.ends_with(')')) return problem = "a bracket is missing", std::nullopt;
        // For "card.flip(2)" the bracket is at 9 and the size is 12, so one character from 10 is
        // taken: "2". Without a bracket, the substr below takes the whole text.
        argument = text.substr(bracket + 1, text.size() - bracket - 2);
    }
    auto words = splitOutside(text.substr(0, bracket), '.');
    std::string name = words.back();
    words.pop_back();
    if (words.empty() && name != "state") {
        std::vector<std::string> known;
        // A bare method name climbs from the element through its parents, and the nearest one that
        // has the method wins. The names passed on the way are kept for the suggestion.
        for (int at = node; at >= 0; at = plan.nodes[at].parent) {
            if (auto found = method(at, name, argument, carried, problem)) return found;
            // A method that was found but doesn't fit ends the climb; otherwise one of the same
            // name further out could take the call unnoticed.
            if (!problem.empty()) return {};
            for (const PartPlan& part : plan.parts)
                if (part.node == at && part.info->record())
                    for (auto& each : part.info->record()->get().methods) known.emplace_back(each.name);
        }
        // Only this failure can be left open: the blueprint that uses a piece adds elements above
        // it, and one of those may have the method.
        isOpen = isPiece;
        return problem = "nothing above it has a method \"" + name + "\"" + suggestion(name, known), std::nullopt;
    }
    std::size_t used = 0;
    // A bare "state" means the element itself and doesn't climb.
    int at = words.empty() ? node : lookUp(words, node, used, problem);
    if (at < 0) return {};
    if (name == "state") {
        // A null method marks a call that switches a state; the bracket's text is then the state's
        // name, not an argument.
        Call call{at, partOf(at, "States"), nullptr, {}, std::string(argument)};
        bool isKnown =
            std::ranges::any_of(plan.states, [&](auto& state) { return state.node == at && state.name == argument; });
        std::vector<std::string> known;
        for (const StatePlan& state : plan.states)
            if (state.node == at) known.push_back(state.name);
        if (!isKnown && !plan.nodes[at].isBroken)
            return problem = "\"" + labelOf(at) + "\" has no state \"" + std::string(argument) + "\"" +
                             suggestion(argument, known),
                   std::nullopt;
        return call;
    }
    // In "card.Label.show", lookUp uses up "card" and leaves "Label", which has to be a component.
    // A second word left over is an error.
    if (used < words.size()) {  // the rest names one of its components
        if (plan.nodes[at].isBroken) return Call{at};
        int part = partOf(at, words[used]);
        if (part < 0 || used + 1 < words.size())
            return problem = "\"" + labelOf(at) + "\" has no \"" + words[used] + "\"", std::nullopt;
        const RecordType* record = plan.parts[part].info->record();
        if (const Method* found = record ? record->get().method(name) : nullptr)
            return withArgument({at, part, found}, argument, carried, problem);
    } else if (auto found = method(at, name, argument, carried, problem)) {
        return found;
    }
    // Keeps the more exact message, such as a wrong argument, from being replaced by "has no
    // method" below.
    if (!problem.empty()) return {};
    std::vector<std::string> known;
    for (const PartPlan& part : plan.parts)
        if (part.node == at && part.info->record())
            for (auto& each : part.info->record()->get().methods) known.emplace_back(each.name);
    return problem = "\"" + labelOf(at) + "\" has no method \"" + name + "\"" + suggestion(name, known), std::nullopt;
}

void BlueprintCompiler::Body::bindEvent(const Late& late) {
    // The cast holds only if the path of the target ends at a field of an event type.
    auto& type = static_cast<const EventType&>(late.target.path.type());
    const Type* carried = type.argument ? &type.argument() : nullptr;
    Listener listener{late.target, {}};
    for (const std::string& text : splitOutside(late.text, ',')) {
        std::string problem;
        bool isOpen = false;
        if (auto found = call(text, late.node, carried, problem, isOpen))
            listener.calls.push_back(std::move(*found));
        else if (isOpen)
            plan.openCalls.push_back({late.target, text, late.label, late.node, late.line});
        else
            mistake(late.line, late.label + ": " + problem);
    }
    // Calls that were understood are kept even when others in the same text failed, but a listener
    // without calls isn't added.
    if (!listener.calls.empty()) plan.listeners.push_back(std::move(listener));
}

void BlueprintCompiler::Body::bindLate() {
    for (const Late& late : references) bindReference(late);
    for (const Late& late : events) bindEvent(late);
    auto open = std::move(plan.openCalls);  // of pieces used here; those of this piece itself wait on
    // Emptied before the loop because both branches below can add to it again: bindEvent leaves a
    // call open once more if this blueprint is a piece too.
    plan.openCalls.clear();
    for (OpenCall& call : open) {
        // An open call is this blueprint's own if one of its events has the same line and node.
        // Trying it again would fail the same way, as nothing above has changed.
        bool isOwn =
            std::ranges::any_of(events, [&](auto& late) { return late.line == call.line && late.node == call.node; });
        if (isOwn)
            plan.openCalls.push_back(call);
        else
            bindEvent({call.event, call.method, call.label, call.node, call.line});
    }
}

// An event without a listener switches every element in its reach that has a state of its name.
void BlueprintCompiler::Body::bindStates() {
    for (int i = 0; i < int(plan.parts.size()); ++i) {
        const PartPlan& part = plan.parts[i];
        if (!part.isOwn || !part.info->record()) continue;
        for (const Field& field : part.info->record()->get().fields) {
            // An event that the blueprint has bound itself is left alone, so written listeners
            // replace this automatic switching.
            if (field.type().kind != Type::Kind::Event || part.bound.contains(std::string(field.name))) continue;
            Listener listener{{part.node, i, {{{&field}}}}, {}};
            // With an event "open" on "card", the states named "open" of "card" and of the
            // elements inside it are all switched by one listener.
            for (const StatePlan& state : plan.states)
                if (state.name == field.name && (state.node == part.node || isInside(state.node, part.node)))
                    listener.calls.push_back({state.node, partOf(state.node, "States"), nullptr, {}, state.name});
            if (!listener.calls.empty()) plan.listeners.push_back(std::move(listener));
        }
    }
}

}
