#pragma once
#include "engine/blueprint/Syntax.h"
#include "engine/describe/Fields.h"
#include "engine/world/World.h"

namespace engine {
class Blueprint;
}

namespace engine::blueprint {

// "stage.title" outside quotes: the key "title" of the language file "stage".
struct TextKey {
    std::string file, key;
};
std::optional<TextKey> readTextKey(std::string_view text);
std::string readQuoted(std::string_view text);  // without quotes it stands as it is

// A value of a described type, read once and copied into each object that is built.
class Value {
public:
    Value() = default;
    explicit Value(const Type& type)
        : type(&type), place(::operator new(type.size), [&type](void* value) {
              type.destroy(value);
              ::operator delete(value);
          }) {
        type.construct(place.get());
    }

    explicit operator bool() const { return type != nullptr; }
    const Type* type = nullptr;
    std::shared_ptr<void> place;
};

// Reads the written value into an object of this type. False, with what was expected, when it does not fit.
bool readValue(const Type& type, void* value, std::string_view text, std::string& expected);

// From an object through its described fields; an index is the entry of a list.
struct Path {
    struct Step {
        const Field* field;
        int index = -1;
    };
    std::vector<Step> steps;
    const Type& type() const;  // of what it leads to
};

// A field of a component, or of the node itself.
struct Target {
    int node = -1, part = -1;
    Path path;
    Target moved(int nodes, int parts) const { return {node + nodes, part < 0 ? -1 : part + parts, path}; }
};

struct Action {
    Target target;
    Value value;                      // one of these
    std::optional<TextKey> text;      // looked up for each object that is built
    std::optional<Target> reference;  // its node and part
    std::shared_ptr<const Blueprint> blueprint;
};

struct Call {
    int node = -1, part = -1;
    const Method* method = nullptr;
    Value argument;     // none: what the event carries
    std::string state;  // entered instead of a method called
};
struct Listener {
    Target event;
    std::vector<Call> calls;
};
// A call whose method stands above the piece; bound where the piece is used.
struct OpenCall {
    Target event;
    std::string method, label;
    int node, line;
};

struct StatePlan {
    int node;
    std::string name;  // "tablet": on wide screens, beside the others
    std::vector<Action> changes;
};

struct Exposures {
    std::map<std::string, Target> keys;
    int childrenInto = -1;  // the node that takes elements written inside; none: it takes none
};

struct NodePlan {
    std::string name;
    int parent = -1, line = 0;
    int scope = 0;        // of the file or piece that wrote its name; -1: unnamed from outside
    int alsoScope = -1;   // where it can be found besides
    int innerScope = -1;  // of a blueprint used here: that of the names inside
    std::shared_ptr<const Exposures> exposures;
    int nodeBase = 0, partBase = 0;  // what the exposures count from
    int innerCount = 0;  // nodes of the blueprint used here, this one included; what is written inside comes after
    // Of an unknown kind: all that hangs on it is taken as right, so that one mistake is one message.
    bool isBroken = false;
};
struct PartPlan {
    int node;
    const ComponentInfo* info;
    int line = 0;
    bool isOwn = true;                   // of this file, and not of a blueprint used in it
    std::set<std::string> bound;         // fields that have their value
    std::map<std::string, int> entries;  // how many records each of its lists has
};

// A blueprint made flat: nodes, their components, and what is done to them, in order. Blueprints inside it are copied
// in, so that building one looks nothing up.
struct Plan {
    std::vector<NodePlan> nodes;
    std::vector<PartPlan> parts;
    std::vector<Action> actions;
    std::vector<Listener> listeners;
    std::vector<StatePlan> states;
    std::vector<OpenCall> openCalls;
    Exposures exposures;
    int scopes = 1;
    bool isInterface = false;

    // Copies another one in and gives the place of its root. A shared scope joins its names to those of this one.
    enum class Scope { Own, Shared };
    int embed(const Plan& inner, int parent, Scope scope);
};

// Walks a path; every optional, pointer and list entry on the way is filled. Gives the object that has the last field.
void* follow(void* object, const Path& path);
void setAt(void* object, const Path& path, const void* value);
void getAt(void* object, const Path& path, void* value);
void* placeAt(void* object, const Path& path);  // of a plain member

// A field of something that was built.
struct BuiltField {
    Ref<Object> owner;
    void* object;  // as the path sees it; good while the owner lives
    Path path;
    bool is(const BuiltField& other) const;
    void write(const Value& value) const;
    Value read() const;
};

const RecordType& nodeRecord();  // the keys that every element has: active, layer, position, rotation, scale

}

namespace engine {

// Where texts of blueprints come from. Without it a key is shown as it is, and none is missed.
struct TextSource {
    std::function<std::optional<std::string>(std::string_view file, std::string_view key)> find;
    std::string textOf(const blueprint::TextKey& key) const;  // the key itself when there is none
};

}
