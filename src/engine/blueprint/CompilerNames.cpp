/*
 * Resolves names to the nodes and parts of the plan. named searches below one element, lookUp adds
 * the way outwards and the dotted steps inwards, and refer records an action that fills a
 * reference with the element found or a fitting component. bindReference uses them for references
 * that are written out. bindByName covers fields left unwritten in the own parts, with bindFields
 * descending into records and bindListByName into lists. The searches rely on plan.nodes holding
 * an element before everything inside it.
 */
#include "engine/blueprint/Compiler.h"

namespace engine {

using namespace blueprint;

namespace {
// What a member of this class is called: stageScreen for StageScreen, uiScreen for UIScreen.
std::string memberNameOf(std::string name) {
    // The letter is taken as unsigned char because std::isupper is undefined for negative values.
    auto isCapital = [](unsigned char letter) { return std::isupper(letter); };
    std::size_t first = std::size_t(std::ranges::find_if_not(name, isCapital) - name.begin());
    // In "UIScreen" the first small letter is at 3, so the S at 2 is given back and two letters
    // are lowered. "UI" has no next word and becomes "ui"; "StageScreen" stops at 1 and lowers
    // just that letter.
    if (first > 1 && first < name.size() && std::isalpha(static_cast<unsigned char>(name[first])))
        --first;  // it begins the next word
    std::transform(name.begin(), name.begin() + std::ptrdiff_t(first), name.begin(),
                   [](unsigned char letter) { return char(std::tolower(letter)); });
    return name;
}

// Asks the reference type itself by assigning the class's prototype to a scratch value, which is
// then thrown away. No element has to be built for this.
bool fits(const ReferenceType& wanted, const ComponentInfo& info) {
    Value scratch(wanted);
    return wanted.assign(scratch.place.get(), &prototypeOf(info));
}

std::string nameOf(const std::type_info& type) {
    if (type == typeid(Node)) return "Node";
    auto* info = findComponentClass(type);
    return info ? shortName(info->name) : "another component";
}
}

std::string BlueprintCompiler::Body::labelOf(int node) const { return plan.nodes[node].name; }

// Starts at the parent, so an element is not inside itself. Callers that want to include it must
// compare it separately, as bindStates does.
bool BlueprintCompiler::Body::isInside(int node, int above) const {
    for (node = plan.nodes[node].parent; node >= 0; node = plan.nodes[node].parent)
        if (node == above) return true;
    return false;
}

// Finds elements of this name at any depth below `inside`, but not `inside` itself. Names within a
// used blueprint stay hidden unless they also belong to scope 0 or the search starts at the
// element where that blueprint is used.
std::vector<int> BlueprintCompiler::Body::named(std::string_view name, int inside) const {
    std::vector<int> found;
    int inner = plan.nodes[inside].innerScope;  // the names of the blueprint used there, when it is one
    for (int i = inside + 1; i < int(plan.nodes.size()); ++i) {
        const NodePlan& node = plan.nodes[i];
        bool isSeen =
            node.scope == 0 || node.alsoScope == 0 || (inner >= 0 && (node.scope == inner || node.alsoScope == inner));
        if (isSeen && node.name == name && isInside(i, inside)) found.push_back(i);
    }
    // An element of the file itself hides the opened place of a blueprint used there that has the same name.
    if (found.size() > 1)
        std::erase_if(found, [&](int i) { return plan.nodes[i].alsoScope == 0 && plan.nodes[i].scope != 0; });
    return found;
}

// Follows "card.face" from an element: the first name inside it, then further out up to the margin; dots lead inwards.
// `used` counts the words that are elements.
int BlueprintCompiler::Body::lookUp(const std::vector<std::string>& words, int from, std::size_t& used,
                                    std::string& problem) const {
    int node = -1;
    for (int around = from; around >= 0 && node < 0; around = plan.nodes[around].parent) {
        auto found = named(words[0], around);
        // Two hits at one level end the search at once, since going further out could silently
        // pick another element.
        if (found.size() > 1) return problem = "there is more than one element \"" + words[0] + "\"", -1;
        // From a button in "card", the name "card" isn't found below the button or below "card";
        // it then matches the surrounding element itself, provided that one is in scope 0.
        if (!found.empty())
            node = found[0];
        else if (plan.nodes[around].name == words[0] && plan.nodes[around].scope == 0)
            node = around;
    }
    if (node < 0) {
        std::vector<std::string> known;
        for (auto& each : plan.nodes)
            if (each.scope == 0) known.push_back(each.name);
        return problem = "there is no element \"" + words[0] + "\"" + suggestion(words[0], known), -1;
    }
    for (used = 1; used < words.size(); ++used) {
        auto found = named(words[used], node);
        // Not an error here: the word may name a component, as in "card.Label.show". The caller
        // compares `used` with the number of words and decides.
        if (found.size() != 1) break;
        node = found[0];
    }
    // For "card.face" with both elements found, this is the node of "face" and `used` is 2.
    return node;
}

// --- references

bool BlueprintCompiler::Body::refer(const Target& target, const ReferenceType& wanted, int node, std::string& problem,
                                    bool withPart) {
    // Part -1 stands for the element itself and not one of its components. Returning true lets
    // each caller pass success straight on.
    auto take = [&](int at, int part) {
        plan.actions.push_back({target, {}, {}, Target{at, part, {}}});
        return true;
    };
    // A broken element is accepted for any reference, so that its own mistake doesn't bring
    // further ones with it.
    if (wanted.target() == typeid(Node) || plan.nodes[node].isBroken) return take(node, -1);
    std::vector<int> fitting;
    // A component on the element itself goes before those inside it, and the first that fits is
    // taken even if others fit too.
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (plan.parts[i].node == node && fits(wanted, *plan.parts[i].info)) return take(node, i);
    // Components further inside count only if exactly one fits; with several, the choice would be
    // a guess and is reported.
    if (withPart)
        for (int i = 0; i < int(plan.parts.size()); ++i)
            if (isInside(plan.parts[i].node, node) && fits(wanted, *plan.parts[i].info)) fitting.push_back(i);
    if (fitting.size() == 1) return take(plan.parts[fitting[0]].node, fitting[0]);
    problem =
        "\"" + labelOf(node) + "\" " + (fitting.empty() ? "has no " : "has more than one ") + nameOf(wanted.target());
    return false;
}

void BlueprintCompiler::Body::bindReference(const Late& late) {
    const Type& type = late.target.path.type();
    auto* list = listOf(type);
    auto& wanted = *referenceOf(list ? list->element() : type);
    int index = 0;
    for (const std::string& text : splitOutside(late.text, ',')) {
        Target target = late.target;
        // The index advances for a failing entry too, so the third text written stays entry 2 of
        // the list.
        if (list) target.path.steps.back().index = index++;
        auto words = splitOutside(text, '.');
        std::size_t used = 0;
        std::string problem;
        int node = lookUp(words, late.node, used, problem);
        bool isBroken = node >= 0 && plan.nodes[node].isBroken;
        if (node >= 0 && used < words.size() && !isBroken)
            problem = "\"" + labelOf(node) + "\" has no element \"" + words[used] + "\"";
        // The order matters: when lookUp fails, node is -1 and problem is set, which keeps refer
        // from using -1 as an index.
        if (!problem.empty() || !refer(target, wanted, node, problem))
            mistake(late.line, late.label + ": " + problem, costOf(target));
    }
}

BlueprintCompiler::Cost BlueprintCompiler::Body::costOf(const Target& reference) const {
    // The last step of the path is the reference field, and its need decides how much a mistake
    // costs: an optional one loses only the setting.
    const bool isOptional = reference.path.steps.back().field->need == Field::Need::Optional;
    return isOptional ? Cost::Setting : Cost::Blueprint;
}

// --- what has the same name finds itself

void BlueprintCompiler::Body::bindByName() {
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (const RecordType* record = plan.parts[i].isOwn ? plan.parts[i].info->record() : nullptr)
            bindFields(i, *record, {}, plan.parts[i].node, Owner::Part);
}

// `start` is the path to the record whose fields are visited: empty for a component, at least one
// step for a nested record. `inside` is the element below which names are sought; for a record
// made from a child, it is that child.
void BlueprintCompiler::Body::bindFields(int part, const RecordType& type, const Path& start, int inside, Owner owner) {
    bool isOuter = owner == Owner::Part;
    for (const Field& field : type.get().fields) {
        std::string name(field.name);
        if (isOuter && plan.parts[part].bound.contains(name)) continue;
        Target target{plan.parts[part].node, part, start};
        target.path.steps.push_back({&field});
        // What the blueprint wrote itself goes before a match by name. Fields of the component are
        // checked through `bound` above, nested ones by their path.
        if (!isOuter && isWritten(target)) continue;
        const Type& fieldType = field.type();
        if (referenceOf(fieldType))
            bindReferenceByName(part, target, field, inside, owner != Owner::Record);
        else if (listOf(fieldType))
            bindListByName(part, target, field, inside);
        else if (*fieldType.info == typeid(BlueprintRef)) {
            // A piece that exists but yields no blueprint gets no action, yet counts as there
            // below, so it isn't also reported as missing.
            if (Piece* piece = outer.piece(name); piece && isOuter)
                if (auto blueprint = outer.pieceBlueprint(*piece))
                    plan.actions.push_back({target, {}, {}, {}, blueprint});
            bool isThere =
                outer.piece(name) ||
                std::ranges::any_of(plan.actions, [&](const Action& action) {  // of the file that this one extends
                    return action.blueprint && action.target.part == part &&
                           action.target.path.steps[0].field->name == field.name;
                });
            if (!isThere && isOuter && field.need == Field::Need::Required)
                mistake(plan.parts[part].line,
                        shortName(plan.parts[part].info->name) + " needs a piece \"" + name + "\"", Cost::Blueprint);
        } else if (fieldType.kind == Type::Kind::Record && !field.isProperty()) {
            bindFields(part, static_cast<const RecordType&>(fieldType), target.path, inside, Owner::Record);
        }
    }
}

// Needs a path of at least two steps, which holds because bindFields asks only about nested
// fields. For cards[1].face, a written path must have `face` at the same depth and index 1 in the
// step before it; longer paths into that field count as well.
bool BlueprintCompiler::Body::isWritten(const Target& target) const {
    const auto& steps = target.path.steps;
    return std::ranges::any_of(references, [&](const Late& late) {
        const auto& written = late.target.path.steps;
        return late.target.part == target.part && written.size() >= steps.size() &&
               written[steps.size() - 1].field == steps.back().field &&
               written[steps.size() - 2].index == steps[steps.size() - 2].index;
    });
}

// A component beside `part` that a member of this name can only mean: "label" is the element's own Label.
int BlueprintCompiler::Body::partCalledLikeItsClass(int part, std::string_view name,
                                                    const ReferenceType& wanted) const {
    for (int i = 0; i < int(plan.parts.size()); ++i) {
        const PartPlan& each = plan.parts[i];
        if (each.node != plan.parts[part].node || i == part || !fits(wanted, *each.info)) continue;
        // Either name will do: that of the component's own class or that of the class the
        // reference asks for, which may be more general.
        if (name == memberNameOf(shortName(each.info->name)) || name == memberNameOf(nameOf(wanted.target()))) return i;
    }
    return -1;
}

// Says that an element is missing, and names the line of one with nearly the same name.
std::string BlueprintCompiler::Body::missing(std::string_view name, const ReferenceType& wanted, int inside) const {
    std::vector<std::string> known;
    std::vector<int> lines;
    for (int i = inside + 1; i < int(plan.nodes.size()); ++i)
        if (plan.nodes[i].scope == 0 && isInside(i, inside))
            known.push_back(plan.nodes[i].name), lines.push_back(plan.nodes[i].line);
    std::string near = suggestion(name, known);
    for (std::size_t i = 0; i < known.size() && !near.empty(); ++i)
        if (near.ends_with("\"" + known[i] + "\"?")) {
            near.insert(near.size() - 1, " in line " + std::to_string(lines[i]));
            break;
        }
    return " needs an element \"" + std::string(name) + "\" (" + nameOf(wanted.target()) + ")" + near;
}

// Tries the one element of this name first, then a component beside the part. What remains is
// reported or passed over, depending on the need of the field and on isRequired.
void BlueprintCompiler::Body::bindReferenceByName(int part, const Target& target, const Field& field, int inside,
                                                  bool isRequired) {
    auto& wanted = *referenceOf(field.type());
    std::string name(field.name), problem;
    auto found = named(name, inside);
    if (found.size() == 1 && refer(target, wanted, found[0], problem)) return;
    int own = plan.parts[part].node;
    // Only when no element has the name; one that exists but doesn't fit is reported, not replaced
    // by a neighbour.
    if (const int beside = found.empty() ? partCalledLikeItsClass(part, name, wanted) : -1; beside >= 0) {
        plan.actions.push_back({target, {}, {}, Target{own, beside, {}}});
        return;
    }
    // Optional fields may stay empty, but a name that exists twice or has the wrong kind of
    // element is still reported.
    if (field.need == Field::Need::Optional && problem.empty() && found.size() < 2) return;
    // Fields of a plain nested record come with isRequired false, so a missing element is no
    // mistake there.
    if (!isRequired && found.empty()) return;
    // A part without a line of its own is reported at the line of its element.
    int line = plan.parts[part].line ? plan.parts[part].line : plan.nodes[own].line;
    std::string owner = shortName(plan.parts[part].info->name);
    if (inside != own) {  // a child that makes a record
        // The mistake belongs to the child that lacks something, so its line is given and the
        // owner reads like "Deck.cards".
        line = plan.nodes[inside].line;
        owner += "." + std::string(target.path.steps[0].field->name);
    }
    if (!problem.empty()) return mistake(line, owner + "." + name + ": " + problem, Cost::Blueprint);
    if (found.size() > 1)
        return mistake(
            line,
            owner + " finds \"" + name + "\" twice, in line " + std::to_string(plan.nodes[found[1]].line) + " too",
            Cost::Blueprint);
    mistake(line, owner + missing(name, wanted, inside), Cost::Blueprint);
}

// A list of references takes the children of the element of its name, in order; a list of records makes one of each.
void BlueprintCompiler::Body::bindListByName(int part, const Target& target, const Field& field, int inside) {
    auto& list = *listOf(field.type());
    const ReferenceType* wanted = referenceOf(list.element());
    const RecordType* record = recordOf(list.element());
    if ((!wanted && !record) || field.isProperty() || list.insert) return;
    auto found = named(field.name, inside);
    Target entry = target;
    // A reference into entry's path: each ++index moves entry on to the next place in the list. No
    // step may be added to entry while it is in use.
    int& index = entry.path.steps.back().index = 0;
    if (found.size() == 1) {
        const NodePlan& group = plan.nodes[found[0]];
        int into = found[0], first = found[0] + 1;
        if (group.exposures && group.exposures->childrenInto >= 0) {
            // Those written inside it, and not the parts that it is made of.
            into = group.exposures->childrenInto + group.nodeBase;
            first = found[0] + group.innerCount;
        }
        for (int i = first; i < int(plan.nodes.size()); ++i) {
            // Direct children only; deeper elements belong to the child they are in.
            if (plan.nodes[i].parent != into) continue;
            std::string problem;
            if (wanted && !refer(entry, *wanted, i, problem)) {
                mistake(plan.nodes[i].line,
                        shortName(plan.parts[part].info->name) + "." + std::string(field.name) + ": " + problem,
                        Cost::Blueprint);
                // Skips ++index, so a child that doesn't fit leaves no gap in the list.
                continue;
            }
            // The names of the record's fields are sought inside this child, so each child fills
            // its own entry.
            if (record) bindFields(part, *record, entry.path, i, Owner::Child);
            ++index;
        }
    } else if (wanted && found.empty()) {  // all that fit on the own element
        for (int i = 0; i < int(plan.parts.size()); ++i) {
            const PartPlan& each = plan.parts[i];
            if (each.node != plan.parts[part].node || i == part || !fits(*wanted, *each.info)) continue;
            plan.actions.push_back({entry, {}, {}, Target{each.node, i, {}}});
            ++index;
        }
    }
}

}
