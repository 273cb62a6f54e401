#include "engine/blueprint/Compiler.h"

#include "engine/blueprint/States.h"
#include "engine/files/Content.h"

namespace engine {

using namespace blueprint;

namespace {

constexpr std::string_view placeKeys[] = {"at", "size", "margin", "offset"}, layoutKeys[] = {"layout", "gap", "pad", "align", "columns", "cell"};

bool isIn(std::span<const std::string_view> keys, std::string_view key) { return std::ranges::find(keys, key) != keys.end(); }

std::string_view lastName(std::string_view name) { return name.substr(name.find_last_of("./") + 1); }
std::string shortName(std::string_view name) { return std::string(lastName(name)); }

std::string lowerFirst(std::string name) {
    if (!name.empty()) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
    return name;
}

// One object of each class that is never part of a game: it tells what the class can stand for.
Component& prototypeOf(const ComponentInfo& info) {
    static auto* prototypes = new std::map<std::type_index, std::unique_ptr<Component>>;
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    auto& made = (*prototypes)[info.type];
    if (!made) made = info.create();
    return *made;
}

bool fits(const ReferenceType& wanted, const ComponentInfo& info) {
    Value scratch(wanted);
    return wanted.assign(scratch.place.get(), &prototypeOf(info));
}

std::string nameOf(const std::type_info& type) {
    if (type == typeid(Node)) return "Node";
    auto* info = findComponentClass(type);
    return info ? shortName(info->name) : "another component";
}

const RecordType* recordOf(const Type& type) {
    const Type* inner = &type;
    while (true) {
        if (inner->kind == Type::Kind::Optional) inner = &static_cast<const OptionalType*>(inner)->value();
        else if (inner->kind == Type::Kind::Pointer) inner = &static_cast<const PointerType*>(inner)->pointee();
        else return inner->kind == Type::Kind::Record ? static_cast<const RecordType*>(inner) : nullptr;
    }
}

const ListType* listOf(const Type& type) { return type.kind == Type::Kind::List ? static_cast<const ListType*>(&type) : nullptr; }
const ReferenceType* referenceOf(const Type& type) { return type.kind == Type::Kind::Reference ? static_cast<const ReferenceType*>(&type) : nullptr; }

bool usesPlaces(const Line& line) {
    for (auto& setting : line.settings)
        if (line.kind != Line::Kind::Part && (isIn(placeKeys, setting.key) || isIn(layoutKeys, setting.key))) return true;
    return std::ranges::any_of(line.inside, [](auto& inner) { return usesPlaces(*inner); });
}

}

// One element at the margin, with all inside it.
class BlueprintCompiler::Body {
public:
    Body(BlueprintCompiler& outer, bool isPiece) : outer(outer), isPiece(isPiece) {}
    Plan build(const Line& line, const std::string& name);

private:
    int element(const Line& line, int parent, const std::string& rootName);
    int addNode(const std::string& name, int parent, int line);
    int addPart(int node, const ComponentInfo& info, int line);
    int partOf(int node, std::string_view className) const;
    void contents(const Line& line, int node, int ownPart);
    void part(const Line& line, int node);
    void record(const Line& line, int node, int part, const Path& start, const RecordType& type);
    void setting(const Setting& setting, int node, const Target& target, const std::string& label);
    void expose(const Line& line, int node);
    void state(const Line& line, int node);
    void sample(const Setting& setting, int node);

    std::optional<Target> resolve(int node, std::string_view key, int line, const std::string& label);
    std::optional<Target> exposed(int node, const std::string& first, const std::vector<std::string>& words);
    std::optional<Path> fields(const RecordType& type, const std::vector<std::string>& words, std::size_t from, Path start, std::string& problem);
    std::vector<std::string> keysOf(int node) const;

    // --- finding elements by name
    bool isInside(int node, int outer) const;
    int scopeInside(int node) const;
    std::vector<int> named(std::string_view name, int inside) const;
    int lookUp(const std::vector<std::string>& words, int from, std::size_t& used, std::string& problem) const;
    std::string labelOf(int node) const;

    // --- what waits for all elements to be there
    void bindLate();
    void bindReference(const Late& late);
    void bindEvent(const Late& late);
    std::optional<Call> call(std::string_view text, int node, const Type* carried, std::string& problem, bool& isOpen);
    std::optional<Call> method(int node, std::string_view name, std::string_view argument, const Type* carried, std::string& problem);
    bool refer(const Target& target, const ReferenceType& wanted, int node, std::string& problem, bool withPart = true);
    void bindByName();
    enum class Owner { Part, Child, Record };  // whose fields: a component's, an element's that makes a record, a written record's
    void bindFields(int part, const RecordType& type, const Path& start, int inside, Owner owner);
    void bindReferenceByName(int part, const Target& target, const Field& field, int inside, bool isRequired);
    void bindListByName(int part, const Target& target, const Field& field, int inside);
    void bindStates();

    void mistake(int line, std::string text) { outer.mistake(line, std::move(text)); }

    BlueprintCompiler& outer;
    bool isPiece;
    Plan plan;
    std::vector<Late> references, events;
    std::vector<std::pair<const Line*, int>> states, exposures;
    std::vector<std::pair<Setting, int>> samples;
};

// --- the file

BlueprintCompiler::BlueprintCompiler(Blueprints& library, std::shared_ptr<const File> file, std::vector<Mistake>& mistakes)
    : library(library), file(std::move(file)), mistakes(mistakes) {
    for (std::size_t i = 1; i < this->file->elements.size(); ++i) {
        const Line& line = *this->file->elements[i];
        if (line.name.empty()) mistake(line.number, "a piece needs a name: \"" + line.word + " MyPiece\"");
        else if (!pieces.emplace(line.name, Piece{&line}).second) mistake(line.number, "two pieces are called \"" + line.name + "\"");
    }
}

Plan BlueprintCompiler::compile() {
    if (file->elements.empty()) return {};
    Plan plan = compileElement(*file->elements[0], file->name, false);
    for (auto& [name, piece] : pieces) pieceBlueprint(piece);
    for (auto& [name, piece] : pieces)
        if (!piece.isUsed && piece.blueprint)
            for (const OpenCall& call : Blueprints::planOf(*piece.blueprint).openCalls)
                mistake(call.line, call.label + ": nothing above it has a method \"" + call.method + "\"");
    return plan;
}

// None when that file has mistakes, which are noted beside those of this one.
std::shared_ptr<const Blueprint> BlueprintCompiler::load(const std::string& path) {
    try {
        return library.load(path);
    } catch (const BlueprintError& error) {
        mistakes.insert(mistakes.end(), error.mistakes.begin(), error.mistakes.end());
        return nullptr;
    }
}

BlueprintCompiler::Piece* BlueprintCompiler::piece(const std::string& name) {
    auto found = pieces.find(name);
    return found == pieces.end() ? nullptr : &found->second;
}

std::shared_ptr<const Blueprint> BlueprintCompiler::pieceBlueprint(Piece& piece) {
    if (piece.blueprint) return piece.blueprint;
    if (std::exchange(piece.isOpen, true)) {
        mistake(piece.line->number, "\"" + piece.line->name + "\" contains itself");
        return nullptr;
    }
    Plan plan = compileElement(*piece.line, piece.line->name, true);
    piece.isOpen = false;
    return piece.blueprint = Blueprints::make(piece.line->name, std::move(plan));
}

Plan BlueprintCompiler::compileElement(const Line& line, const std::string& name, bool isPiece) { return Body(*this, isPiece).build(line, name); }

// --- building

Plan BlueprintCompiler::Body::build(const Line& line, const std::string& name) {
    plan.isInterface = std::ranges::any_of(outer.file->elements, [](auto& element) { return usesPlaces(*element); });
    element(line, -1, name);
    if (plan.nodes.empty()) return std::move(plan);
    for (auto& [exposing, node] : exposures) expose(*exposing, node);
    for (auto& [setting, node] : samples) sample(setting, node);
    for (auto& [state, node] : states) this->state(*state, node);
    bindLate();
    bindByName();
    bindStates();
    return std::move(plan);
}

int BlueprintCompiler::Body::addNode(const std::string& name, int parent, int line) {
    plan.nodes.push_back({name, parent, line});
    int node = int(plan.nodes.size()) - 1;
    if (auto* element = plan.isInterface ? findComponentClassByLastName("Element") : nullptr) addPart(node, *element, line);
    return node;
}

int BlueprintCompiler::Body::addPart(int node, const ComponentInfo& info, int line) {
    plan.parts.push_back({node, &info, line});
    return int(plan.parts.size()) - 1;
}

int BlueprintCompiler::Body::partOf(int node, std::string_view className) const {
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (plan.parts[std::size_t(i)].node == node && lastName(plan.parts[std::size_t(i)].info->name) == className) return i;
    return -1;
}

int BlueprintCompiler::Body::element(const Line& line, int parent, const std::string& rootName) {
    const std::string& kind = line.word;
    bool isRoot = parent < 0;
    std::string name = isRoot ? rootName : !line.name.empty() ? line.name : shortName(kind);
    int node = -1, ownPart = -1;
    std::shared_ptr<const Blueprint> used;
    Piece* piece = outer.piece(kind);
    bool isOwnClass = kind == outer.file->name;  // in the file of the blueprint itself it is the class
    if (piece && kind != rootName) {
        used = outer.pieceBlueprint(*piece);
        piece->isUsed = true;
    } else if (kind == "Node") {
        node = addNode(name, parent, line.number);
    } else if (!isOwnClass && kind.find('/') == kind.npos && outer.library.exists("Kit/" + kind)) {
        used = outer.load("Kit/" + kind);
    } else if (auto* info = findComponentClassByLastName(kind)) {
        node = addNode(name, parent, line.number);
        ownPart = shortName(info->name) == "Element" && plan.isInterface ? partOf(node, "Element") : addPart(node, *info, line.number);
    } else if (outer.library.exists(kind)) {
        used = outer.load(kind);
    } else {
        std::vector<std::string> words;
        for (auto& info : allComponentClasses()) words.push_back(shortName(info.name));
        for (auto& [pieceName, each] : outer.pieces) words.push_back(pieceName);
        for (auto& file : outer.library.world.part<Content>().list("blueprints/Kit")) words.push_back(file.substr(0, file.rfind('.')));
        mistake(line.number, "unknown kind \"" + kind + "\"" + suggestion(kind, words));
    }
    if (node < 0 && (!used || Blueprints::planOf(*used).nodes.empty())) {
        node = addNode(name, parent, line.number);
        plan.nodes[std::size_t(node)].isBroken = true;
    } else if (used) {
        const Plan& inner = Blueprints::planOf(*used);
        node = plan.embed(inner, parent, isRoot ? Plan::Scope::Shared : Plan::Scope::Own);
        NodePlan& placed = plan.nodes[std::size_t(node)];
        placed.name = name, placed.line = line.number;
        if (isRoot) plan.exposures = inner.exposures;
    }
    // Only a name that was written can be looked for; two neighbours must not share one.
    if (line.name.empty() && !isRoot) plan.nodes[std::size_t(node)].scope = -1;
    else if (!isRoot)
        for (int i = 0; i < node; ++i)
            if (plan.nodes[std::size_t(i)].parent == parent && plan.nodes[std::size_t(i)].scope == 0 && plan.nodes[std::size_t(i)].name == name)
                mistake(line.number, "two neighbours are called \"" + name + "\"; the other stands in line " + std::to_string(plan.nodes[std::size_t(i)].line));

    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + each.key;
        if (each.key == "sample") {
            if (outer.library.isPreview) samples.emplace_back(each, node);
            continue;
        }
        if (auto target = resolve(node, each.key, each.line, label)) setting(each, node, *target, label);
    }
    contents(line, node, ownPart);
    return node;
}

void BlueprintCompiler::Body::contents(const Line& line, int node, int ownPart) {
    int into = node;
    if (plan.nodes[std::size_t(node)].exposures || (node == 0 && plan.exposures.childrenInto >= 0)) {
        const NodePlan& placed = plan.nodes[std::size_t(node)];
        int exposedChild = placed.exposures ? placed.exposures->childrenInto : plan.exposures.childrenInto;
        into = exposedChild < 0 ? -1 : exposedChild + (placed.exposures ? placed.nodeBase : 0);
    }
    for (auto& inside : line.inside) {
        switch (inside->kind) {
            case Line::Kind::Element:
                if (into < 0) {
                    mistake(inside->number, "\"" + line.word + "\" takes no elements inside");
                    break;
                }
                element(*inside, into, "");
                break;
            case Line::Kind::Part: part(*inside, node); break;
            case Line::Kind::State:
            case Line::Kind::Tablet: states.emplace_back(inside.get(), node); break;
            case Line::Kind::Expose: exposures.emplace_back(inside.get(), node); break;
            case Line::Kind::Record: {
                bool isKnown = false;
                for (int i = int(plan.parts.size()) - 1; i >= 0 && !isKnown; --i) {
                    const PartPlan& each = plan.parts[std::size_t(i)];
                    const RecordType* record = each.node == node ? each.info->record() : nullptr;
                    if (!record || !record->get().field(inside->word)) continue;
                    isKnown = true;
                    this->record(*inside, node, i, {}, *record);
                }
                if (!isKnown && !plan.nodes[std::size_t(node)].isBroken) mistake(inside->number, "unknown field \"" + inside->word + "\"" + suggestion(inside->word, keysOf(node)));
                break;
            }
        }
    }
    (void)ownPart;
}

void BlueprintCompiler::Body::part(const Line& line, int node) {
    const ComponentInfo* info = findComponentClassByLastName(line.word);
    if (!info) {
        std::vector<std::string> words;
        for (auto& known : allComponentClasses()) words.push_back(shortName(known.name));
        return mistake(line.number, "unknown component \"" + line.word + "\"" + suggestion(line.word, words));
    }
    int index = -1;
    for (int i = 0; i < int(plan.parts.size()); ++i) {  // one that derives from an inherited one takes its place
        PartPlan& each = plan.parts[std::size_t(i)];
        if (each.node != node || each.line == line.number) continue;
        if (each.info == info && each.info->name != "Element") index = each.isOwn ? -1 : i;
        else if (each.info != info && each.info->isInstance(prototypeOf(*info)) && (node == 0 || shortName(each.info->name) == "Element")) {
            each.info = info, each.isOwn = true, each.line = line.number;
            auto renew = [&](Target& target) {
                if (target.part != i || target.path.steps.empty()) return;
                const Field* field = info->record() ? info->record()->get().field(target.path.steps[0].field->name) : nullptr;
                if (field) target.path.steps[0].field = field;
                else mistake(line.number, info->name + " does not list \"" + std::string(target.path.steps[0].field->name) + "\", which " + labelOf(node) + " sets");
            };
            for (Action& action : plan.actions) renew(action.target);
            for (Listener& listener : plan.listeners) renew(listener.event);
            index = i;
        }
    }
    if (index < 0) index = addPart(node, *info, line.number);
    const RecordType* record = info->record();
    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + shortName(info->name) + "." + each.key, problem;
        std::optional<Path> path;
        if (record) path = fields(*record, splitOutside(each.key, '.'), 0, {}, problem);
        else problem = "unknown key \"" + each.key + "\"";
        if (path) setting(each, node, {node, index, *path}, label);
        else mistake(each.line, label + ": " + problem);
    }
    for (auto& inside : line.inside)
        if (record) this->record(*inside, node, index, {}, *record);
        else mistake(inside->number, "\"" + line.word + "\" has no fields");
}

// `field key=value`: a record of the component above; a list gets one entry a line.
void BlueprintCompiler::Body::record(const Line& line, int node, int part, const Path& start, const RecordType& type) {
    const Field* field = type.get().field(line.word);
    if (!field) {
        std::vector<std::string> words;
        for (auto& known : type.get().fields) words.emplace_back(known.name);
        return mistake(line.number, "unknown field \"" + line.word + "\"" + suggestion(line.word, words));
    }
    Path path = start;
    path.steps.push_back({field});
    const RecordType* inner = recordOf(field->type());
    if (auto* list = listOf(field->type())) {
        inner = recordOf(list->element());
        int& index = path.steps.back().index;
        for (index = 0; plan.parts[std::size_t(part)].bound.contains(line.word + "[" + std::to_string(index) + "]"); ++index) {}
        plan.parts[std::size_t(part)].bound.insert(line.word + "[" + std::to_string(index) + "]");
    }
    if (!inner) return mistake(line.number, "\"" + line.word + "\" is no record: write " + line.word + "=value");
    plan.parts[std::size_t(part)].bound.insert(line.word);
    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + line.word + "." + each.key, problem;
        if (auto end = fields(*inner, splitOutside(each.key, '.'), 0, path, problem)) setting(each, node, {node, part, *end}, label);
        else mistake(each.line, label + ": " + problem);
    }
    for (auto& inside : line.inside) record(*inside, node, part, path, *inner);
    bindFields(part, *inner, path, node, Owner::Record);
}

// --- keys

std::optional<Path> BlueprintCompiler::Body::fields(const RecordType& type, const std::vector<std::string>& words, std::size_t from, Path path, std::string& problem) {
    const RecordType* record = &type;
    for (std::size_t i = from; i < words.size(); ++i) {
        const Field* field = record ? record->get().field(words[i]) : nullptr;
        if (!field) {
            std::vector<std::string> known;
            if (record) for (auto& each : record->get().fields) known.emplace_back(each.name);
            problem = "unknown key \"" + words[i] + "\"" + suggestion(words[i], known);
            return {};
        }
        if (i + 1 < words.size() && field->isProperty()) return problem = "\"" + words[i] + "\" can only be set whole", std::nullopt;
        path.steps.push_back({field});
        record = recordOf(field->type());
    }
    return path;
}

std::optional<Target> BlueprintCompiler::Body::exposed(int node, const std::string& first, const std::vector<std::string>& words) {
    const NodePlan& placed = plan.nodes[std::size_t(node)];
    const Exposures* exposures = placed.exposures ? placed.exposures.get() : node == 0 ? &plan.exposures : nullptr;
    if (!exposures) return {};
    auto found = exposures->keys.find(first);
    if (found == exposures->keys.end()) return {};
    Target target = placed.exposures ? found->second.moved(placed.nodeBase, placed.partBase) : found->second;
    if (words.size() == 1) return target;
    std::string problem;
    auto* record = recordOf(target.path.type());
    auto path = record ? fields(*record, words, 1, target.path, problem) : std::nullopt;
    if (path) target.path = *path;
    return path ? std::optional(target) : std::nullopt;
}

std::optional<Target> BlueprintCompiler::Body::resolve(int node, std::string_view key, int line, const std::string& label) {
    if (plan.nodes[std::size_t(node)].isBroken) return {};
    auto words = splitOutside(key, '.');
    std::string problem;
    if (auto target = exposed(node, words[0], words)) return target;
    auto inPart = [&](int part) -> std::optional<Target> {
        const RecordType* record = part < 0 ? nullptr : plan.parts[std::size_t(part)].info->record();
        const Field* field = record ? record->get().field(words[0]) : nullptr;
        if (!field || (words.size() > 1 && referenceOf(field->type()))) return {};  // `face.color` means the element "face"
        auto path = fields(*record, words, 0, {}, problem);
        return path ? std::optional(Target{node, part, *path}) : std::nullopt;
    };
    if (nodeRecord().get().field(words[0])) {
        auto path = fields(nodeRecord(), words, 0, {}, problem);
        if (path) return Target{node, -1, *path};
    }
    if (isIn(placeKeys, words[0]))
        if (auto target = inPart(partOf(node, "Element"))) return target;
    if (isIn(layoutKeys, words[0])) {  // orders what is written inside, wherever that goes
        int into = node;
        if (const NodePlan& placed = plan.nodes[std::size_t(node)]; placed.exposures && placed.exposures->childrenInto >= 0)
            into = placed.exposures->childrenInto + placed.nodeBase;
        int part = partOf(into, "LayoutSettings");
        if (auto* info = part < 0 ? findComponentClassByLastName("LayoutSettings") : nullptr) part = addPart(into, *info, line);
        if (auto target = inPart(part)) return target->node = into, target;
    }
    for (int i = int(plan.parts.size()) - 1; i >= 0 && problem.empty(); --i)
        if (plan.parts[std::size_t(i)].node == node)
            if (auto target = inPart(i)) return target;
    if (problem.empty() && words.size() > 1) {
        auto found = named(words[0], node);
        if (found.size() == 1) return resolve(found[0], key.substr(words[0].size() + 1), line, label);
    }
    if (problem.empty()) problem = "unknown key \"" + words[0] + "\"" + suggestion(words[0], keysOf(node));
    mistake(line, label + ": " + problem);
    return {};
}

std::vector<std::string> BlueprintCompiler::Body::keysOf(int node) const {
    std::vector<std::string> keys;
    const NodePlan& placed = plan.nodes[std::size_t(node)];
    if (placed.exposures) for (auto& [key, target] : placed.exposures->keys) keys.push_back(key);
    for (auto& field : nodeRecord().get().fields) keys.emplace_back(field.name);
    for (auto& key : placeKeys) keys.emplace_back(key);
    for (auto& key : layoutKeys) keys.emplace_back(key);
    for (const PartPlan& part : plan.parts)
        if (part.node == node && part.info->record())
            for (auto& field : part.info->record()->get().fields) keys.emplace_back(field.name);
    return keys;
}

void BlueprintCompiler::Body::setting(const Setting& each, int node, const Target& target, const std::string& label) {
    const Type& type = target.path.type();
    if (target.part >= 0) plan.parts[std::size_t(target.part)].bound.insert(std::string(target.path.steps[0].field->name));
    auto* list = listOf(type);
    if (referenceOf(type) || (list && referenceOf(list->element()))) return references.push_back({target, each.value, label, node, each.line});
    if (type.kind == Type::Kind::Event) return events.push_back({target, each.value, label, node, each.line});
    if (*type.info == typeid(BlueprintRef)) {
        std::shared_ptr<const Blueprint> found;
        if (Piece* piece = outer.piece(each.value)) found = outer.pieceBlueprint(*piece);
        else if (outer.library.exists(each.value)) found = outer.load(each.value);
        else mistake(each.line, label + ": no piece and no blueprint \"" + each.value + "\"");
        if (found) plan.actions.push_back({target, {}, {}, {}, found});
        return;
    }
    if (type.kind == Type::Kind::Text)
        if (auto key = readTextKey(each.value)) {
            auto& texts = outer.library.world.part<TextSource>().find;
            if (texts && !texts(key->file, key->key)) mistake(each.line, label + ": there is no text \"" + each.value + "\"; in quotes it stands as it is");
            plan.actions.push_back({target, {}, key});
            return;
        }
    Value value(type);
    std::string expected;
    try {
        const ContentName* name = findContentName(type);
        if (name && !name->exists(outer.library.world, each.value)) return mistake(each.line, label + ": there is no " + name->kind + " \"" + each.value + "\"");
        if (!readValue(type, value.place.get(), each.value, expected)) return mistake(each.line, label + ": \"" + each.value + "\" does not fit; expected " + expected);
    } catch (const std::exception& refusal) {
        return mistake(each.line, label + ": " + refusal.what());
    }
    plan.actions.push_back({target, std::move(value)});
}

void BlueprintCompiler::Body::expose(const Line& line, int node) {
    if (node != 0) return mistake(line.number, "only the first element of a blueprint exposes something");
    for (const Setting& each : line.settings) {
        std::string label = "expose " + each.key;
        if (each.key == "children") {
            auto found = each.value == "self" ? std::vector{0} : named(each.value, 0);
            if (found.size() == 1) plan.exposures.childrenInto = found[0];
            else mistake(each.line, label + ": there is " + (found.empty() ? "no element" : "more than one element") + " \"" + each.value + "\"");
        } else if (auto target = resolve(0, each.value, each.line, label)) {
            plan.exposures.keys[each.key] = *target;
        }
    }
}

void BlueprintCompiler::Body::state(const Line& line, int node) {
    std::string name = line.kind == Line::Kind::Tablet ? "tablet" : line.word;
    if (partOf(node, "States") < 0) addPart(node, *findComponentClass("States"), line.number);
    StatePlan state{node, name, {}};
    std::size_t before = plan.actions.size();
    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + name + "." + each.key;
        auto target = resolve(node, each.key, each.line, label);
        if (!target) continue;
        setting(each, node, *target, label);  // as an action of the file, and then out of it again
        for (std::size_t i = before; i < plan.actions.size(); ++i) {
            Action& change = plan.actions[i];
            if (change.text) change.value = Value(change.target.path.type());
            if (change.value) state.changes.push_back(std::move(change));
            else mistake(each.line, label + ": a state cannot change this");
        }
        plan.actions.resize(before);
    }
    plan.states.push_back(std::move(state));
}

// `sample=Row*6` shows six rows, `sample="Robin"` a text; only the preview asks for it.
void BlueprintCompiler::Body::sample(const Setting& each, int node) {
    std::size_t times = each.value.find('*');
    Piece* piece = times == each.value.npos ? nullptr : outer.piece(each.value.substr(0, times));
    if (!piece) {
        auto words = std::vector<std::string>{"text"};
        if (auto target = exposed(node, "text", words)) return setting(each, node, *target, "sample");
        for (int i = 0; i < int(plan.parts.size()); ++i)
            if (const RecordType* record = plan.parts[std::size_t(i)].node == node ? plan.parts[std::size_t(i)].info->record() : nullptr)
                if (const Field* field = record->get().field("text")) return setting(each, node, {node, i, {{{field}}}}, "sample");
        return;
    }
    const NodePlan& placed = plan.nodes[std::size_t(node)];
    int into = placed.exposures && placed.exposures->childrenInto >= 0 ? placed.exposures->childrenInto + placed.nodeBase : node;
    auto blueprint = outer.pieceBlueprint(*piece);
    for (int i = std::atoi(each.value.c_str() + times + 1); blueprint && i > 0; --i)
        plan.nodes[std::size_t(plan.embed(Blueprints::planOf(*blueprint), into, Plan::Scope::Own))].scope = -1;
}

// --- names

std::string BlueprintCompiler::Body::labelOf(int node) const { return plan.nodes[std::size_t(node)].name; }

bool BlueprintCompiler::Body::isInside(int node, int above) const {
    for (node = plan.nodes[std::size_t(node)].parent; node >= 0; node = plan.nodes[std::size_t(node)].parent)
        if (node == above) return true;
    return false;
}

// Whose names are meant inside this element: those of the blueprint used there, when it is one.
int BlueprintCompiler::Body::scopeInside(int node) const { return plan.nodes[std::size_t(node)].innerScope; }

std::vector<int> BlueprintCompiler::Body::named(std::string_view name, int inside) const {
    std::vector<int> found;
    int inner = scopeInside(inside);
    for (int i = inside + 1; i < int(plan.nodes.size()); ++i) {
        const NodePlan& node = plan.nodes[std::size_t(i)];
        bool isSeen = node.scope == 0 || node.alsoScope == 0 || (inner >= 0 && (node.scope == inner || node.alsoScope == inner));
        if (isSeen && node.name == name && isInside(i, inside)) found.push_back(i);
    }
    // An element of the file itself hides the opened place of a blueprint used there that has the same name.
    if (found.size() > 1) std::erase_if(found, [&](int i) { return plan.nodes[std::size_t(i)].alsoScope == 0 && plan.nodes[std::size_t(i)].scope != 0; });
    return found;
}

// Follows "card.face" from an element: the first name inside it, then further out up to the margin; dots lead inwards.
// `used` counts the words that are elements.
int BlueprintCompiler::Body::lookUp(const std::vector<std::string>& words, int from, std::size_t& used, std::string& problem) const {
    int node = -1;
    for (int around = from; around >= 0 && node < 0; around = plan.nodes[std::size_t(around)].parent) {
        auto found = named(words[0], around);
        if (found.size() > 1) return problem = "there is more than one element \"" + words[0] + "\"", -1;
        if (!found.empty()) node = found[0];
        else if (plan.nodes[std::size_t(around)].name == words[0] && plan.nodes[std::size_t(around)].scope == 0) node = around;
    }
    if (node < 0) {
        std::vector<std::string> known;
        for (auto& each : plan.nodes)
            if (each.scope == 0) known.push_back(each.name);
        return problem = "there is no element \"" + words[0] + "\"" + suggestion(words[0], known), -1;
    }
    for (used = 1; used < words.size(); ++used) {
        auto found = named(words[used], node);
        if (found.size() != 1) break;
        node = found[0];
    }
    return node;
}

// --- references

bool BlueprintCompiler::Body::refer(const Target& target, const ReferenceType& wanted, int node, std::string& problem, bool withPart) {
    auto take = [&](int at, int part) { plan.actions.push_back({target, {}, {}, Target{at, part, {}}}); return true; };
    if (wanted.target() == typeid(Node) || plan.nodes[std::size_t(node)].isBroken) return take(node, -1);
    std::vector<int> fitting;
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (plan.parts[std::size_t(i)].node == node && fits(wanted, *plan.parts[std::size_t(i)].info)) return take(node, i);
    if (withPart)
        for (int i = 0; i < int(plan.parts.size()); ++i)
            if (isInside(plan.parts[std::size_t(i)].node, node) && fits(wanted, *plan.parts[std::size_t(i)].info)) fitting.push_back(i);
    if (fitting.size() == 1) return take(plan.parts[std::size_t(fitting[0])].node, fitting[0]);
    problem = "\"" + labelOf(node) + "\" " + (fitting.empty() ? "has no " : "has more than one ") + nameOf(wanted.target());
    return false;
}

void BlueprintCompiler::Body::bindReference(const Late& late) {
    const Type& type = late.target.path.type();
    auto* list = listOf(type);
    auto& wanted = *referenceOf(list ? list->element() : type);
    int index = 0;
    for (const std::string& text : splitOutside(late.text, ',')) {
        Target target = late.target;
        if (list) target.path.steps.back().index = index++;
        auto words = splitOutside(text, '.');
        std::size_t used = 0;
        std::string problem;
        int node = lookUp(words, late.node, used, problem);
        bool isBroken = node >= 0 && plan.nodes[std::size_t(node)].isBroken;
        if (node >= 0 && used < words.size() && !isBroken) problem = "\"" + labelOf(node) + "\" has no element \"" + words[used] + "\"";
        if (!problem.empty() || !refer(target, wanted, node, problem)) mistake(late.line, late.label + ": " + problem);
    }
}

// --- events

std::optional<Call> BlueprintCompiler::Body::method(int node, std::string_view name, std::string_view argument, const Type* carried, std::string& problem) {
    std::optional<Call> found;
    if (plan.nodes[std::size_t(node)].isBroken) return Call{node};  // what its kind would have, nobody knows
    for (int i = 0; i < int(plan.parts.size()); ++i) {
        const PartPlan& part = plan.parts[std::size_t(i)];
        const Method* method = part.node == node && part.info->record() ? part.info->record()->get().method(name) : nullptr;
        if (!method) continue;
        if (found) {
            std::string first = shortName(plan.parts[std::size_t(found->part)].info->name), second = shortName(part.info->name);
            return problem = "both " + first + " and " + second + " of \"" + labelOf(node) + "\" have a method \"" + std::string(name) +
                             "\": write " + labelOf(node) + "." + first + "." + std::string(name) + " or the other", std::nullopt;
        }
        Call call{node, i, method};
        if (!argument.empty()) {
            if (!method->argument) return problem = "\"" + std::string(name) + "\" takes no argument", std::nullopt;
            call.argument = Value(method->argument());
            std::string expected;
            if (!readValue(method->argument(), call.argument.place.get(), argument, expected))
                return problem = "\"" + std::string(argument) + "\" does not fit; expected " + expected, std::nullopt;
        } else if (method->argument && carried && *carried->info != *method->argument().info) {
            return problem = "\"" + std::string(name) + "\" takes another argument than the event carries", std::nullopt;
        }
        found = std::move(call);
    }
    return found;
}

std::optional<Call> BlueprintCompiler::Body::call(std::string_view text, int node, const Type* carried, std::string& problem, bool& isOpen) {
    std::size_t bracket = text.find('(');
    std::string_view argument;
    if (bracket != text.npos) {
        if (!text.ends_with(')')) return problem = "a bracket is missing", std::nullopt;
        argument = text.substr(bracket + 1, text.size() - bracket - 2);
    }
    auto words = splitOutside(text.substr(0, bracket), '.');
    std::string name = words.back();
    words.pop_back();
    if (words.empty() && name != "state") {
        std::vector<std::string> known;
        for (int at = node; at >= 0; at = plan.nodes[std::size_t(at)].parent) {
            if (auto found = method(at, name, argument, carried, problem)) return found;
            if (!problem.empty()) return {};
            for (const PartPlan& part : plan.parts)
                if (part.node == at && part.info->record())
                    for (auto& each : part.info->record()->get().methods) known.emplace_back(each.name);
        }
        isOpen = isPiece;
        return problem = "nothing above it has a method \"" + name + "\"" + suggestion(name, known), std::nullopt;
    }
    std::size_t used = 0;
    int at = words.empty() ? node : lookUp(words, node, used, problem);
    if (at < 0) return {};
    if (name == "state") {
        Call call{at, partOf(at, "States"), nullptr, {}, std::string(argument)};
        bool isKnown = std::ranges::any_of(plan.states, [&](auto& state) { return state.node == at && state.name == argument; });
        std::vector<std::string> known;
        for (const StatePlan& state : plan.states)
            if (state.node == at) known.push_back(state.name);
        if (!isKnown && !plan.nodes[std::size_t(at)].isBroken)
            return problem = "\"" + labelOf(at) + "\" has no state \"" + std::string(argument) + "\"" + suggestion(argument, known), std::nullopt;
        return call;
    }
    if (used < words.size()) {  // the rest names one of its components
        if (plan.nodes[std::size_t(at)].isBroken) return Call{at};
        int part = partOf(at, words[used]);
        if (part < 0 || used + 1 < words.size()) return problem = "\"" + labelOf(at) + "\" has no \"" + words[used] + "\"", std::nullopt;
        const RecordType* record = plan.parts[std::size_t(part)].info->record();
        if (const Method* found = record ? record->get().method(name) : nullptr) {
            Call call{at, part, found};
            std::string expected;
            if (!argument.empty() && found->argument) {
                call.argument = Value(found->argument());
                if (!readValue(found->argument(), call.argument.place.get(), argument, expected))
                    return problem = "\"" + std::string(argument) + "\" does not fit; expected " + expected, std::nullopt;
            }
            return call;
        }
    } else if (auto found = method(at, name, argument, carried, problem)) {
        return found;
    }
    if (!problem.empty()) return {};
    std::vector<std::string> known;
    for (const PartPlan& part : plan.parts)
        if (part.node == at && part.info->record())
            for (auto& each : part.info->record()->get().methods) known.emplace_back(each.name);
    return problem = "\"" + labelOf(at) + "\" has no method \"" + name + "\"" + suggestion(name, known), std::nullopt;
}

void BlueprintCompiler::Body::bindEvent(const Late& late) {
    auto& type = static_cast<const EventType&>(late.target.path.type());
    const Type* carried = type.argument ? &type.argument() : nullptr;
    Listener listener{late.target, {}};
    for (const std::string& text : splitOutside(late.text, ',')) {
        std::string problem;
        bool isOpen = false;
        if (auto found = call(text, late.node, carried, problem, isOpen)) listener.calls.push_back(std::move(*found));
        else if (isOpen) plan.openCalls.push_back({late.target, text, "", late.label, late.node, late.line});
        else mistake(late.line, late.label + ": " + problem);
    }
    if (!listener.calls.empty()) plan.listeners.push_back(std::move(listener));
}

void BlueprintCompiler::Body::bindLate() {
    for (const Late& late : references) bindReference(late);
    for (const Late& late : events) bindEvent(late);
    auto open = std::move(plan.openCalls);  // of pieces used here; those of this piece itself wait on
    plan.openCalls.clear();
    for (OpenCall& call : open) {
        bool isOwn = std::ranges::any_of(events, [&](auto& late) { return late.line == call.line && late.node == call.node; });
        if (isOwn) plan.openCalls.push_back(call);
        else bindEvent({call.event, call.method, call.label, call.node, call.line});
    }
}

// --- what has the same name finds itself

void BlueprintCompiler::Body::bindByName() {
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (const RecordType* record = plan.parts[std::size_t(i)].isOwn ? plan.parts[std::size_t(i)].info->record() : nullptr)
            bindFields(i, *record, {}, plan.parts[std::size_t(i)].node, Owner::Part);
}

void BlueprintCompiler::Body::bindFields(int part, const RecordType& type, const Path& start, int inside, Owner owner) {
    bool isOuter = owner == Owner::Part;
    for (const Field& field : type.get().fields) {
        std::string name(field.name);
        if (isOuter && plan.parts[std::size_t(part)].bound.contains(name)) continue;
        if (!isOuter && std::ranges::any_of(references, [&](auto& late) {
                return late.target.part == part && late.target.path.steps.size() > start.steps.size() && late.target.path.steps[start.steps.size()].field == &field &&
                       late.target.path.steps[start.steps.size() - 1].index == start.steps.back().index;
            })) continue;
        Target target{plan.parts[std::size_t(part)].node, part, start};
        target.path.steps.push_back({&field});
        const Type& fieldType = field.type();
        if (referenceOf(fieldType)) bindReferenceByName(part, target, field, inside, owner != Owner::Record);
        else if (listOf(fieldType)) bindListByName(part, target, field, inside);
        else if (*fieldType.info == typeid(BlueprintRef)) {
            if (Piece* piece = outer.piece(name); piece && isOuter)
                if (auto blueprint = outer.pieceBlueprint(*piece)) plan.actions.push_back({target, {}, {}, {}, blueprint});
            bool isThere = outer.piece(name) || std::ranges::any_of(plan.actions, [&](const Action& action) {  // of the file that this one extends
                return action.blueprint && action.target.part == part && action.target.path.steps[0].field->name == field.name;
            });
            if (!isThere && isOuter && field.need == Field::Need::Required)
                mistake(plan.parts[std::size_t(part)].line, shortName(plan.parts[std::size_t(part)].info->name) + " needs a piece \"" + name + "\"");
        } else if (fieldType.kind == Type::Kind::Record && !field.isProperty()) {
            bindFields(part, static_cast<const RecordType&>(fieldType), target.path, inside, Owner::Record);
        }
    }
}

void BlueprintCompiler::Body::bindReferenceByName(int part, const Target& target, const Field& field, int inside, bool isRequired) {
    auto& wanted = *referenceOf(field.type());
    std::string name(field.name), problem;
    auto found = named(name, inside);
    if (found.size() == 1 && refer(target, wanted, found[0], problem)) return;
    int own = plan.parts[std::size_t(part)].node;
    if (found.empty())  // called like its class: that component of the own element
        for (int i = 0; i < int(plan.parts.size()); ++i) {
            const PartPlan& each = plan.parts[std::size_t(i)];
            if (each.node != own || i == part || !fits(wanted, *each.info)) continue;
            if (name != lowerFirst(shortName(each.info->name)) && name != lowerFirst(nameOf(wanted.target()))) continue;
            plan.actions.push_back({target, {}, {}, Target{own, i, {}}});
            return;
        }
    if (field.need == Field::Need::Optional && problem.empty() && found.size() < 2) return;
    if (!isRequired && found.empty()) return;
    int line = plan.parts[std::size_t(part)].line ? plan.parts[std::size_t(part)].line : plan.nodes[std::size_t(own)].line;
    std::string owner = shortName(plan.parts[std::size_t(part)].info->name);
    if (inside != own) {  // a child that makes a record
        line = plan.nodes[std::size_t(inside)].line;
        owner += "." + std::string(target.path.steps[0].field->name);
    }
    if (!problem.empty()) return mistake(line, owner + "." + name + ": " + problem);
    if (found.size() > 1) return mistake(line, owner + " finds \"" + name + "\" twice, in line " + std::to_string(plan.nodes[std::size_t(found[1])].line) + " too");
    std::string text = owner + " needs an element \"" + name + "\" (" + nameOf(wanted.target()) + ")";
    std::vector<std::string> known;
    for (int i = inside + 1; i < int(plan.nodes.size()); ++i)
        if (plan.nodes[std::size_t(i)].scope == 0 && isInside(i, inside)) known.push_back(plan.nodes[std::size_t(i)].name);
    if (std::string near = suggestion(name, known); !near.empty()) {
        near.pop_back();  // the line comes before the question mark
        std::string word = near.substr(near.find('"') + 1, near.rfind('"') - near.find('"') - 1);
        for (auto& node : plan.nodes)
            if (node.scope == 0 && node.name == word) text += near + " in line " + std::to_string(node.line) + "?";
    }
    mistake(line, text);
}

// A list of references takes the children of the element of its name, in order; a list of records makes one of each.
void BlueprintCompiler::Body::bindListByName(int part, const Target& target, const Field& field, int inside) {
    auto& list = *listOf(field.type());
    const ReferenceType* wanted = referenceOf(list.element());
    const RecordType* record = recordOf(list.element());
    if ((!wanted && !record) || field.isProperty() || list.insert) return;
    auto found = named(field.name, inside);
    Target entry = target;
    int& index = entry.path.steps.back().index = 0;
    if (found.size() == 1) {
        const NodePlan& group = plan.nodes[std::size_t(found[0])];
        int into = found[0], first = found[0] + 1;
        if (group.exposures && group.exposures->childrenInto >= 0)  // those written inside it, and not the parts that it is made of
            into = group.exposures->childrenInto + group.nodeBase, first = found[0] + group.innerCount;
        for (int i = first; i < int(plan.nodes.size()); ++i) {
            if (plan.nodes[std::size_t(i)].parent != into) continue;
            std::string problem;
            if (wanted && !refer(entry, *wanted, i, problem)) {
                mistake(plan.nodes[std::size_t(i)].line, shortName(plan.parts[std::size_t(part)].info->name) + "." + std::string(field.name) + ": " + problem);
                continue;
            }
            if (record) bindFields(part, *record, entry.path, i, Owner::Child);
            ++index;
        }
    } else if (wanted && found.empty()) {  // all that fit on the own element
        for (int i = 0; i < int(plan.parts.size()); ++i) {
            const PartPlan& each = plan.parts[std::size_t(i)];
            if (each.node != plan.parts[std::size_t(part)].node || i == part || !fits(*wanted, *each.info)) continue;
            plan.actions.push_back({entry, {}, {}, Target{each.node, i, {}}});
            ++index;
        }
    }
}

// An event without a listener switches every element in its reach that has a state of its name.
void BlueprintCompiler::Body::bindStates() {
    for (int i = 0; i < int(plan.parts.size()); ++i) {
        const PartPlan& part = plan.parts[std::size_t(i)];
        if (!part.isOwn || !part.info->record()) continue;
        for (const Field& field : part.info->record()->get().fields) {
            if (field.type().kind != Type::Kind::Event || part.bound.contains(std::string(field.name))) continue;
            Listener listener{{part.node, i, {{{&field}}}}, {}};
            for (const StatePlan& state : plan.states)
                if (state.name == field.name && (state.node == part.node || isInside(state.node, part.node)))
                    listener.calls.push_back({state.node, partOf(state.node, "States"), nullptr, {}, state.name});
            if (!listener.calls.empty()) plan.listeners.push_back(std::move(listener));
        }
    }
}

// --- the library

std::string Blueprints::fileOf(const std::string& path) {
    std::string_view below = path;
    if (below.starts_with("Blueprints/")) below.remove_prefix(11);
    std::string folder = below.starts_with("Kit/") ? "blueprints/" : "blueprints/Blueprints/";
    return folder + std::string(below) + ".blueprint";
}

bool Blueprints::exists(const std::string& path) const {
    auto [found, isNew] = existing.try_emplace(path);
    if (isNew) found->second = world.part<Content>().exists(fileOf(path));
    return found->second;
}

std::shared_ptr<const Blueprint> Blueprints::load(const std::string& path) {
    if (auto found = known.find(path); found != known.end()) return found->second;
    std::string fileName = fileOf(path), name = shortName(path);
    auto text = world.part<Content>().read(fileName);
    if (!text) throw std::runtime_error("there is no blueprint \"" + path + "\"");
    if (std::ranges::find(reading, fileName) != reading.end()) throw BlueprintError({{name + ".blueprint", 1, "the blueprint contains itself"}});
    reading.push_back(fileName);
    std::vector<Mistake> mistakes;
    Plan plan;
    try {
        plan = BlueprintCompiler(*this, parse(name, *text, mistakes), mistakes).compile();
    } catch (const BlueprintError& inner) {
        mistakes.insert(mistakes.end(), inner.mistakes.begin(), inner.mistakes.end());
    }
    reading.pop_back();
    if (!mistakes.empty()) {
        std::ranges::sort(mistakes);
        mistakes.erase(std::ranges::unique(mistakes).begin(), mistakes.end());
        throw BlueprintError(std::move(mistakes));
    }
    return known[path] = make(name, std::move(plan));
}

}
