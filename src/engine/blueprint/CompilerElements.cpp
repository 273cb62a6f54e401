/*
 * Builds the plan of one margin element: nodes, their components, and the settings as actions on
 * fields. element() walks the tree from the root, choosing for each line between a piece, a
 * component class and another blueprint, and contents() goes on with what is written inside. Each
 * key passes through resolve(), which finds the field it means, and then setting(), which reads
 * the value or queues references and events. Exposures, samples and states are collected during
 * the walk and handled by build() once the tree stands, because they may name elements from
 * further down. All of it shares `plan`, where nodes and parts are known by index.
 */
#include "engine/blueprint/Compiler.h"
#include "engine/files/Content.h"

namespace engine {

using namespace blueprint;

namespace {
constexpr std::string_view placeKeys[] = {"at", "size", "margin", "offset"},
                           layoutKeys[] = {"layout", "gap", "pad", "align", "columns", "cell"};

bool isIn(std::span<const std::string_view> keys, std::string_view key) {
    return std::ranges::find(keys, key) != keys.end();
}

// The settings of a component line do not count, since a component may have a field of its own
// called `size`; lines inside it are still searched.
bool usesPlaces(const Line& line) {
    for (auto& setting : line.settings)
        if (line.kind != Line::Kind::Part && (isIn(placeKeys, setting.key) || isIn(layoutKeys, setting.key)))
            return true;
    return std::ranges::any_of(line.inside, [](auto& inner) { return usesPlaces(*inner); });
}
}

// Unwraps as often as needed, so an optional pointer to a record gives that record. Anything else
// at the end, a list among them, gives null.
const RecordType* blueprint::recordOf(const Type& type) {
    const Type* inner = &type;
    while (true) {
        if (inner->kind == Type::Kind::Optional)
            inner = &static_cast<const OptionalType*>(inner)->value();
        else if (inner->kind == Type::Kind::Pointer)
            inner = &static_cast<const PointerType*>(inner)->pointee();
        else
            return inner->kind == Type::Kind::Record ? static_cast<const RecordType*>(inner) : nullptr;
    }
}

// The map is allocated and never freed, so the references handed out stay valid to the end of the
// program. The lock is needed because readAhead() compiles on another thread. It is held during
// create() and is not recursive, so the constructor of a component must not come back here.
Component& blueprint::prototypeOf(const ComponentInfo& info) {
    static auto* prototypes = new std::map<std::type_index, std::unique_ptr<Component>>;
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    auto& made = (*prototypes)[info.type];
    if (made) return *made;
    made = info.create();
    static_cast<void>(Ref<Component>(*made));  // the first one makes what those of all threads share
    return *made;
}

Plan BlueprintCompiler::Body::build(const Line& line, const std::string& name) {
    // Has to be known before the first node, as addNode() gives nodes an "Element" component
    // according to it. All elements of the file are asked, not just this one, so a blueprint and
    // its pieces agree.
    plan.isInterface = std::ranges::any_of(outer.file->elements, [](auto& element) { return usesPlaces(*element); });
    element(line, -1, name);
    if (plan.nodes.empty()) return std::move(plan);
    // Order matters: a sample may go to an exposed `text`, so exposures come first, and the rows
    // that samples embed must be there before names are bound.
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
    if (auto* element = plan.isInterface ? findComponentClassByLastName("Element") : nullptr)
        addPart(node, *element, line);
    return node;
}

int BlueprintCompiler::Body::addPart(int node, const ComponentInfo& info, int line) {
    plan.parts.push_back({node, &info, line});
    return int(plan.parts.size()) - 1;
}

// Compares the last part of the class name only and gives the first match in the order of adding,
// or -1.
int BlueprintCompiler::Body::partOf(int node, std::string_view className) const {
    for (int i = 0; i < int(plan.parts.size()); ++i)
        if (plan.parts[i].node == node && lastName(plan.parts[i].info->name) == className) return i;
    return -1;
}

int BlueprintCompiler::Body::element(const Line& line, int parent, const std::string& rootName) {
    const std::string& kind = line.word;
    bool isRoot = parent < 0;
    std::string name = isRoot ? rootName : !line.name.empty() ? line.name : shortName(kind);
    int node = -1;
    std::shared_ptr<const Blueprint> used;
    Piece* piece = outer.piece(kind);
    bool isOwnClass = kind == outer.file->name;  // in the file of the blueprint itself it is the class
    // Inner elements come with an empty `rootName`, so for them a piece wins over everything else.
    // For a root the second test matters: a piece written as "Button Button" is not taken to
    // contain itself, but goes on to the Kit or the class of that name.
    if (piece && kind != rootName) {
        used = outer.pieceBlueprint(*piece);
        piece->isUsed = true;
    } else if (kind == "Node") {
        node = addNode(name, parent, line.number);
    } else if (!isOwnClass && kind.find('/') == kind.npos && outer.library.exists("Kit/" + kind)) {
        used = outer.load("Kit/" + kind);
    } else if (auto* info = findComponentClassByLastName(kind)) {
        node = addNode(name, parent, line.number);
        // In an interface addNode() has already added an "Element"; a second one would come from
        // this line.
        if (info->name != "Element" || !plan.isInterface) addPart(node, *info, line.number);
    } else if (outer.library.exists(kind)) {
        used = outer.load(kind);
    } else {
        std::vector<std::string> words;
        for (auto& info : allComponentClasses()) words.push_back(shortName(info.name));
        for (auto& [pieceName, each] : outer.pieces) words.push_back(pieceName);
        for (auto& file : outer.library.world.part<Content>().list("blueprints/Kit"))
            words.push_back(file.substr(0, file.rfind('.')));
        // Costs the whole blueprint, so a library that leaves out mistakes still refuses the file.
        mistake(line.number, "unknown kind \"" + kind + "\"" + suggestion(kind, words), Cost::Blueprint);
    }
    // A broken node stands in for what could not be made. The lines inside it are still compiled
    // and tell their own mistakes, while resolve() and contents() keep quiet about keys and fields
    // that nobody can know here.
    if (node < 0 && (!used || Blueprints::planOf(*used).nodes.empty())) {
        node = addNode(name, parent, line.number);
        plan.nodes[node].isBroken = true;
    } else if (used) {
        const Plan& inner = Blueprints::planOf(*used);
        // A root that is another blueprint becomes this blueprint's own root and passes on what
        // that one exposes. Those targets need no shift, because the plan was empty before and the
        // numbers stay the same.
        node = plan.embed(inner, parent, isRoot ? Plan::Scope::Shared : Plan::Scope::Own);
        NodePlan& placed = plan.nodes[node];
        placed.name = name, placed.line = line.number;
        if (isRoot) plan.exposures = inner.exposures;
    }
    // Only a name that was written can be looked for; two neighbours must not share one.
    if (line.name.empty() && !isRoot)
        plan.nodes[node].scope = -1;
    else if (!isRoot)
        for (int i = 0; i < node; ++i)
            if (plan.nodes[i].parent == parent && plan.nodes[i].scope == 0 && plan.nodes[i].name == name)
                mistake(line.number, "two neighbours are called \"" + name + "\"; the other stands in line " +
                                         std::to_string(plan.nodes[i].line));

    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + each.key;
        // Outside the preview the setting is dropped unread, so a wrong sample is no mistake
        // there.
        if (each.key == "sample") {
            if (outer.library.isPreview) samples.emplace_back(each, node);
            continue;
        }
        if (auto target = resolve(node, each.key, each.line, label)) setting(each, node, *target, label);
    }
    // Comes after the settings: a key like `face.color` on this line reaches elements that an
    // embedded blueprint brought along, but not those written inside this one, which do not exist
    // yet.
    contents(line, node);
    return node;
}

void BlueprintCompiler::Body::contents(const Line& line, int node) {
    // `into` is where elements written inside go: the node itself, or the child its blueprint
    // exposes for them, or -1 if that blueprint exposes none. The exposed number counts within the
    // embedded plan: child 2 of a blueprint placed at `nodeBase` 5 is node 7 here.
    int into = node;
    if (plan.nodes[node].exposures || (node == 0 && plan.exposures.childrenInto >= 0)) {
        const NodePlan& placed = plan.nodes[node];
        int exposedChild = placed.exposures ? placed.exposures->childrenInto : plan.exposures.childrenInto;
        into = exposedChild < 0 ? -1 : exposedChild + (placed.exposures ? placed.nodeBase : 0);
    }
    for (auto& inside : line.inside) {
        switch (inside->kind) {
            case Line::Kind::Element:
                if (into < 0) mistake(inside->number, "\"" + line.word + "\" takes no elements inside");
                // Code may count on it, so it stands beside that one.
                if (const int parent = into < 0 ? plan.nodes[node].parent : into; parent >= 0)
                    element(*inside, parent, "");
                break;
            case Line::Kind::Part: part(*inside, node); break;
            case Line::Kind::State:
            case Line::Kind::Tablet: states.emplace_back(inside.get(), node); break;
            case Line::Kind::Expose: exposures.emplace_back(inside.get(), node); break;
            case Line::Kind::Record: {
                bool isKnown = false;
                // Goes from the last component back, so one added later wins over an earlier one
                // with the same field. Only components already in the plan are asked, so a
                // component line has to stand above the record lines that belong to it.
                for (int i = int(plan.parts.size()) - 1; i >= 0 && !isKnown; --i) {
                    const PartPlan& each = plan.parts[i];
                    const RecordType* record = each.node == node ? each.info->record() : nullptr;
                    if (!record || !record->get().field(inside->word)) continue;
                    isKnown = true;
                    this->record(*inside, node, i, {}, *record);
                }
                if (!isKnown && !plan.nodes[node].isBroken)
                    mistake(inside->number,
                            "unknown field \"" + inside->word + "\"" + suggestion(inside->word, keysOf(node)));
                break;
            }
        }
    }
}

void BlueprintCompiler::Body::part(const Line& line, int node) {
    const ComponentInfo* info = findComponentClassByLastName(line.word);
    if (!info) {
        std::vector<std::string> words;
        for (auto& known : allComponentClasses()) words.push_back(shortName(known.name));
        return mistake(line.number, "unknown component \"" + line.word + "\"" + suggestion(line.word, words),
                       Cost::Blueprint);
    }
    int index = -1;
    // Decides whether the line adds a component or means one that is there. One of the same class
    // that is not `isOwn` is used again and gets these settings on top, while one that is `isOwn`
    // leaves room for a second. If the new class derives from the class of a present one, it
    // replaces that in place, so the index that actions and listeners hold stays right; away from
    // the root this happens to "Element" alone.
    for (int i = 0; i < int(plan.parts.size()); ++i) {  // one that derives from an inherited one takes its place
        PartPlan& each = plan.parts[i];
        if (each.node != node || each.line == line.number) continue;
        if (each.info == info && each.info->name != "Element")
            index = each.isOwn ? -1 : i;
        else if (each.info != info && each.info->isInstance(prototypeOf(*info)) &&
                 (node == 0 || shortName(each.info->name) == "Element")) {
            each.info = info, each.isOwn = true, each.line = line.number;
            // What was set on the old class points to the fields of that class. Each path gets the
            // field of the same name from the new class; if the new class does not list it, the
            // setting would be lost, so this ends the blueprint.
            auto renew = [&](Target& target) {
                if (target.part != i || target.path.steps.empty()) return;
                const Field* field =
                    info->record() ? info->record()->get().field(target.path.steps[0].field->name) : nullptr;
                if (field)
                    target.path.steps[0].field = field;
                else
                    mistake(line.number,
                            info->name + " does not list \"" + std::string(target.path.steps[0].field->name) +
                                "\", which " + labelOf(node) + " sets",
                            Cost::Blueprint);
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
        // Keys of a component line are looked up in this component alone, without the exposed keys
        // and inner elements that resolve() would try.
        std::optional<Path> path;
        if (record)
            path = fields(*record, splitOutside(each.key, '.'), 0, {}, problem);
        else
            problem = "unknown key \"" + each.key + "\"";
        if (path)
            setting(each, node, {node, index, *path}, label);
        else
            mistake(each.line, label + ": " + problem);
    }
    for (auto& inside : line.inside)
        if (record)
            this->record(*inside, node, index, {}, *record);
        else
            mistake(inside->number, "\"" + line.word + "\" has no fields");
}

// "holes[3].pins"
static std::string textOf(const Path& path) {
    std::string name;
    for (auto& step : path.steps) {
        if (!name.empty()) name += '.';
        name += step.field->name;
        if (step.index >= 0) name += "[" + std::to_string(step.index) + "]";
    }
    return name;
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
        // Counts the entries per list, with the indices of the lists around it in the key. Below
        // the second `holes` line the key is "holes[1].pins", so its first `pins` line becomes
        // entry 0 and the next entry 1, whatever the first `holes` line contains.
        path.steps.back().index = plan.parts[part].entries[textOf(path)]++;
    }
    if (!inner) return mistake(line.number, "\"" + line.word + "\" is no record: write " + line.word + "=value");
    plan.parts[part].bound.insert(line.word);
    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + line.word + "." + each.key, problem;
        if (auto end = fields(*inner, splitOutside(each.key, '.'), 0, path, problem))
            setting(each, node, {node, part, *end}, label);
        else
            mistake(each.line, label + ": " + problem);
    }
    // The path with its index goes along, so records further in land in this very entry.
    for (auto& inside : line.inside) record(*inside, node, part, path, *inner);
    bindFields(part, *inner, path, node, Owner::Record);
}

// --- keys

std::optional<Path> BlueprintCompiler::Body::fields(const RecordType& type, const std::vector<std::string>& words,
                                                    std::size_t from, Path path, std::string& problem) {
    // Follows the words from one record to the next and appends each field to the path given;
    // `from` skips words the caller has already used. After a field that is no record, `record` is
    // null, and a further word ends as an unknown key without suggestions.
    const RecordType* record = &type;
    for (std::size_t i = from; i < words.size(); ++i) {
        const Field* field = record ? record->get().field(words[i]) : nullptr;
        if (!field) {
            std::vector<std::string> known;
            if (record)
                for (auto& each : record->get().fields) known.emplace_back(each.name);
            problem = "unknown key \"" + words[i] + "\"" + suggestion(words[i], known);
            return {};
        }
        // A property may stand only at the end of the key: `a.b` is refused when `a` is one.
        if (i + 1 < words.size() && field->isProperty())
            return problem = "\"" + words[i] + "\" can only be set whole", std::nullopt;
        path.steps.push_back({field});
        record = recordOf(field->type());
    }
    return path;
}

std::optional<Target> BlueprintCompiler::Body::exposed(int node, const std::string& first,
                                                       const std::vector<std::string>& words) {
    const NodePlan& placed = plan.nodes[node];
    // An embedded blueprint's targets are numbered within its own plan and have to be moved by its
    // bases; those of the root are already in the numbers of this plan.
    const Exposures* exposures = placed.exposures ? placed.exposures.get() : node == 0 ? &plan.exposures : nullptr;
    if (!exposures) return {};
    auto found = exposures->keys.find(first);
    if (found == exposures->keys.end()) return {};
    Target target = placed.exposures ? found->second.moved(placed.nodeBase, placed.partBase) : found->second;
    if (words.size() == 1) return target;
    std::string problem;
    auto* record = recordOf(target.path.type());
    // With more words, as in `title.color`, the search goes on in the record behind the exposed
    // field. If that fails, nothing is noted and resolve() tries its other ways.
    auto path = record ? fields(*record, words, 1, target.path, problem) : std::nullopt;
    if (path) target.path = *path;
    return path ? std::optional(target) : std::nullopt;
}

std::optional<Target> BlueprintCompiler::Body::resolve(int node, std::string_view key, int line,
                                                       const std::string& label) {
    // No mistake here: the one that broke the node has been noted already.
    if (plan.nodes[node].isBroken) return {};
    auto words = splitOutside(key, '.');
    std::string problem;
    // The first way that fits wins: an exposed key, a field of the node, place and layout keys,
    // the components from last to first, an element inside by name, and at last a component by
    // name. Once a field fits the first word but not the rest, `problem` is set, and the
    // components and names are no longer searched, so the message tells about the field that was
    // meant.
    if (auto target = exposed(node, words[0], words)) return target;
    auto inPart = [&](int part) -> std::optional<Target> {
        const RecordType* record = part < 0 ? nullptr : plan.parts[part].info->record();
        const Field* field = record ? record->get().field(words[0]) : nullptr;
        if (!field || (words.size() > 1 && referenceOf(field->type())))
            return {};  // `face.color` means the element "face"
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
        if (const NodePlan& placed = plan.nodes[node]; placed.exposures && placed.exposures->childrenInto >= 0)
            into = placed.exposures->childrenInto + placed.nodeBase;
        // The component is added at the first layout key and found again by the next ones.
        // inPart() writes `node` into the target, but the component sits on `into`, so the node is
        // corrected afterwards.
        int part = partOf(into, "LayoutSettings");
        if (auto* info = part < 0 ? findComponentClassByLastName("LayoutSettings") : nullptr)
            part = addPart(into, *info, line);
        if (auto target = inPart(part)) return target->node = into, target;
    }
    for (int i = int(plan.parts.size()) - 1; i >= 0 && problem.empty(); --i)
        if (plan.parts[i].node == node)
            if (auto target = inPart(i)) return target;
    if (problem.empty() && words.size() > 1) {
        auto found = named(words[0], node);
        // For "face.color" the name takes 4 letters and the dot 1, so the search starts again in
        // that element with "color". Two elements of that name are as good as none: the key ends
        // as unknown.
        if (found.size() == 1) return resolve(found[0], key.substr(words[0].size() + 1), line, label);
        // A component, so that a state reaches its settings that are called like one of the element's own.
        const int part = found.empty() ? partOf(node, words[0]) : -1;
        if (const RecordType* record = part < 0 ? nullptr : plan.parts[part].info->record())
            if (auto path = fields(*record, words, 1, {}, problem)) return Target{node, part, *path};
    }
    if (problem.empty()) problem = "unknown key \"" + words[0] + "\"" + suggestion(words[0], keysOf(node));
    mistake(line, label + ": " + problem);
    return {};
}

// Words for the suggestions only. Names of elements and components are not among them; a new group
// of keys in resolve() has to be added here to be suggested.
std::vector<std::string> BlueprintCompiler::Body::keysOf(int node) const {
    std::vector<std::string> keys;
    const NodePlan& placed = plan.nodes[node];
    if (placed.exposures)
        for (auto& [key, target] : placed.exposures->keys) keys.push_back(key);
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
    const Field& first = *target.path.steps[0].field;
    // A setting such as `box.width` fills only a part of a record held by value, so `box` does not
    // count as bound. A path through a pointer or an optional does mark its first field.
    const bool isPartOfRecord = target.path.steps.size() > 1 && first.type().kind == Type::Kind::Record;
    if (target.part >= 0 && !isPartOfRecord) plan.parts[target.part].bound.insert(std::string(first.name));
    auto* list = listOf(type);
    if (referenceOf(type) || (list && referenceOf(list->element())))
        return references.push_back({target, each.value, label, node, each.line});
    if (type.kind == Type::Kind::Event) return events.push_back({target, each.value, label, node, each.line});
    if (*type.info == typeid(BlueprintRef)) {
        std::shared_ptr<const Blueprint> found;
        // A piece hides a blueprint file of the same name. The piece is not marked as used here,
        // so compile() still tells the calls it leaves open. If it could not be made, that has
        // been noted there and no action is added.
        if (Piece* piece = outer.piece(each.value))
            found = outer.pieceBlueprint(*piece);
        else if (outer.library.exists(each.value))
            found = outer.load(each.value);
        else
            mistake(each.line, label + ": no piece and no blueprint \"" + each.value + "\"", costOf(target));
        if (found) plan.actions.push_back({target, {}, {}, {}, found});
        return;
    }
    if (list && list->element().kind == Type::Kind::Text) {  // some of its texts may be named by their keys
        const auto texts = splitOutside(each.value, ',');
        // As soon as one text is a key, the list is set entry by entry: three texts become three
        // settings with the indices 0 to 2. Without any key the whole list goes through
        // readValue() below.
        if (std::ranges::any_of(texts, [](auto& text) { return readTextKey(text).has_value(); })) {
            for (std::size_t i = 0; i < texts.size(); ++i) {
                Target entry = target;
                entry.path.steps.back().index = int(i);
                setting({each.key, texts[i], each.line}, node, entry, label);
            }
            return;
        }
    }
    if (type.kind == Type::Kind::Text)
        if (auto key = readTextKey(each.value)) {
            const auto isMissing = [&](const TextSource& texts) {
                return texts.find && !texts.find(key->file, key->key);
            };
            // A missing text is noted, yet the action with its key is added all the same.
            if (!outer.library.isAhead && isMissing(outer.library.world.part<TextSource>()))
                mistake(each.line, label + ": there is no text \"" + each.value + "\"; in quotes it stands as it is");
            plan.actions.push_back({target, {}, key});
            return;
        }
    Value value(type);
    std::string expected;
    // A refusal by exception becomes a mistake of this line; otherwise it would end the
    // compilation and the mistakes after it would not be found.
    try {
        const ContentName* name = findContentName(type);
        if (name && !name->exists(outer.library.world, each.value))
            return mistake(each.line, label + ": there is no " + name->kind + " \"" + each.value + "\"");
        if (!readValue(type, value.place.get(), each.value, expected))
            return mistake(each.line, label + ": \"" + each.value + "\" does not fit; expected " + expected);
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
            // "self" is the root, number 0. Any other name has to fit exactly one element, because
            // children can go to one place only.
            auto found = each.value == "self" ? std::vector{0} : named(each.value, 0);
            if (found.size() == 1)
                plan.exposures.childrenInto = found[0];
            else
                mistake(each.line, label + ": there is " + (found.empty() ? "no element" : "more than one element") +
                                       " \"" + each.value + "\"");
        } else if (auto target = resolve(0, each.value, each.line, label)) {
            // The left side is the new name, the right side a key as the root itself would take
            // it. As resolve() asks the exposed keys first, a line may build on one exposed before
            // it or taken over from the root's blueprint; the same name again replaces the earlier
            // target.
            plan.exposures.keys[each.key] = *target;
        }
    }
}

void BlueprintCompiler::Body::state(const Line& line, int node) {
    std::string name = line.kind == Line::Kind::Tablet ? "tablet" : line.word;
    if (partOf(node, "States") < 0) addPart(node, *findComponentClass("States"), line.number);
    StatePlan state{node, name, {}};
    // Marks where the actions of this setting begin. One setting may add several, for instance a
    // list of texts, and all from `before` on are moved into the state. The cut back to `before`
    // keeps them from being applied as plain settings of the file.
    std::size_t before = plan.actions.size();
    for (const Setting& each : line.settings) {
        std::string label = labelOf(node) + "." + name + "." + each.key;
        auto target = resolve(node, each.key, each.line, label);
        if (!target) continue;
        setting(each, node, *target, label);  // as an action of the file, and then out of it again
        for (std::size_t i = before; i < plan.actions.size(); ++i) {
            Action& change = plan.actions[i];
            // A text given by its key has no value yet; an empty one of the right type lets it
            // pass the test below. What still has none, like a blueprint for a BlueprintRef,
            // cannot be changed by a state.
            if (change.text) change.value = Value(change.target.path.type());
            if (change.value)
                state.changes.push_back(std::move(change));
            else
                mistake(each.line, label + ": a state cannot change this");
        }
        plan.actions.resize(before);
    }
    plan.states.push_back(std::move(state));
}

// `sample=Row*6` shows six rows, `sample="Robin"` a text; only the preview asks for it.
void BlueprintCompiler::Body::sample(const Setting& each, int node) {
    // In "Row*6" the star is at 3: the first 3 letters name the piece, and the number is read from
    // position 4. If no piece has that name, the value is taken as a text, even with a star in it.
    std::size_t times = each.value.find('*');
    Piece* piece = times == each.value.npos ? nullptr : outer.piece(each.value.substr(0, times));
    if (!piece) {
        auto words = std::vector<std::string>{"text"};
        if (auto target = exposed(node, "text", words)) return setting(each, node, *target, "sample");
        // Takes the first component with a field `text`; an element without one ignores the sample
        // silently.
        for (int i = 0; i < int(plan.parts.size()); ++i)
            if (const RecordType* record = plan.parts[i].node == node ? plan.parts[i].info->record() : nullptr)
                if (const Field* field = record->get().field("text"))
                    return setting(each, node, {node, i, {{{field}}}}, "sample");
        return;
    }
    const NodePlan& placed = plan.nodes[node];
    int into = placed.exposures && placed.exposures->childrenInto >= 0
                   ? placed.exposures->childrenInto + placed.nodeBase
                   : node;
    auto blueprint = outer.pieceBlueprint(*piece);
    // embed() adds the calls and listeners of the rows behind those already there. The sizes from
    // before tell them apart, so only the rows lose their calls and the rest of the blueprint
    // keeps its own.
    const std::size_t listeners = plan.listeners.size(), openCalls = plan.openCalls.size();
    // Text that is no number gives 0 and so no rows. Each row gets the scope -1, like an element
    // without a written name, so that rows of the same name do not get in each other's way.
    for (int i = std::atoi(each.value.c_str() + times + 1); blueprint && i > 0; --i)
        plan.nodes[plan.embed(Blueprints::planOf(*blueprint), into, Plan::Scope::Own)].scope = -1;
    // Nobody gave these rows the data that their methods count on: a tap may change states and calls nothing.
    plan.openCalls.erase(plan.openCalls.begin() + std::ptrdiff_t(openCalls), plan.openCalls.end());
    for (Listener& listener : std::span(plan.listeners).subspan(listeners))
        std::erase_if(listener.calls, [](const Call& call) { return call.method != nullptr; });
}

}
