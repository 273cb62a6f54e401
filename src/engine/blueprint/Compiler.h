#pragma once
#include "engine/blueprint/Blueprint.h"

namespace engine {

// Gives the lines of a file their meaning. Every mistake is noted and the rest goes on, so that all come at once.
class BlueprintCompiler {
public:
    BlueprintCompiler(Blueprints& library, std::shared_ptr<const blueprint::File> file,
                      std::vector<blueprint::Mistake>& mistakes);
    blueprint::Plan compile();

private:
    using Line = blueprint::Line;
    using Plan = blueprint::Plan;
    using Target = blueprint::Target;
    struct Piece {
        const Line* line;
        std::shared_ptr<const Blueprint> blueprint;
        bool isOpen = false, isUsed = false;
    };
    // A setting that names another element; looked up once all of them are there.
    struct Late {
        Target target;
        std::string text, label;
        int node, line;
    };
    class Body;

    std::shared_ptr<const Blueprint> load(const std::string& path);
    Piece* piece(const std::string& name);
    std::shared_ptr<const Blueprint> pieceBlueprint(Piece& piece);
    Plan compileElement(const Line& line, const std::string& name, bool isPiece);
    using Cost = blueprint::Mistake::Cost;
    void mistake(int line, std::string text, Cost cost = Cost::Setting) {
        mistakes.push_back({file->name + ".blueprint", line, std::move(text), cost});
    }

    Blueprints& library;
    std::shared_ptr<const blueprint::File> file;
    std::vector<blueprint::Mistake>& mistakes;
    std::map<std::string, Piece> pieces;
};

// For the compiler's own files: CompilerElements.cpp builds the elements with their settings, CompilerNames.cpp finds
// one by its name, CompilerEvents.cpp binds what is called.
namespace blueprint {

inline std::string_view lastName(std::string_view name) { return name.substr(name.find_last_of("./") + 1); }
inline std::string shortName(std::string_view name) { return std::string(lastName(name)); }

const RecordType* recordOf(const Type& type);  // also behind a pointer or an optional
inline const ListType* listOf(const Type& type) {
    return type.kind == Type::Kind::List ? static_cast<const ListType*>(&type) : nullptr;
}
inline const ReferenceType* referenceOf(const Type& type) {
    return type.kind == Type::Kind::Reference ? static_cast<const ReferenceType*>(&type) : nullptr;
}
// One object of each class that is never part of a game: it tells what the class can stand for.
Component& prototypeOf(const ComponentInfo& info);

}

// One element at the margin, with all inside it.
class BlueprintCompiler::Body {
public:
    using Setting = blueprint::Setting;
    using Path = blueprint::Path;
    using Call = blueprint::Call;
    Body(BlueprintCompiler& outer, bool isPiece) : outer(outer), isPiece(isPiece) {}
    Plan build(const Line& line, const std::string& name);

private:
    int element(const Line& line, int parent, const std::string& rootName);
    int addNode(const std::string& name, int parent, int line);
    int addPart(int node, const ComponentInfo& info, int line);
    int partOf(int node, std::string_view className) const;
    void contents(const Line& line, int node);
    void part(const Line& line, int node);
    void record(const Line& line, int node, int part, const Path& start, const RecordType& type);
    void setting(const Setting& setting, int node, const Target& target, const std::string& label);
    void expose(const Line& line, int node);
    void state(const Line& line, int node);
    void sample(const Setting& setting, int node);

    std::optional<Target> resolve(int node, std::string_view key, int line, const std::string& label);
    std::optional<Target> exposed(int node, const std::string& first, const std::vector<std::string>& words);
    std::optional<Path> fields(const RecordType& type, const std::vector<std::string>& words, std::size_t from,
                               Path start, std::string& problem);
    std::vector<std::string> keysOf(int node) const;

    // --- finding elements by name
    bool isInside(int node, int outer) const;
    std::vector<int> named(std::string_view name, int inside) const;
    int lookUp(const std::vector<std::string>& words, int from, std::size_t& used, std::string& problem) const;
    std::string labelOf(int node) const;

    // --- what waits for all elements to be there
    void bindLate();
    void bindReference(const Late& late);
    void bindEvent(const Late& late);
    std::optional<Call> call(std::string_view text, int node, const Type* carried, std::string& problem, bool& isOpen);
    std::optional<Call> method(int node, std::string_view name, std::string_view argument, const Type* carried,
                               std::string& problem);
    bool refer(const Target& target, const ReferenceType& wanted, int node, std::string& problem, bool withPart = true);
    void bindByName();
    // Whose fields: a component's, an element's that makes a record, a written record's.
    enum class Owner { Part, Child, Record };
    void bindFields(int part, const RecordType& type, const Path& start, int inside, Owner owner);
    void bindReferenceByName(int part, const Target& target, const Field& field, int inside, bool isRequired);
    Cost costOf(const Target& reference) const;  // of one that leads nowhere
    bool isWritten(const Target& target) const;  // the file says itself what this reference leads to
    int partCalledLikeItsClass(int part, std::string_view name, const ReferenceType& wanted) const;  // -1: none
    std::string missing(std::string_view name, const ReferenceType& wanted, int inside) const;
    void bindListByName(int part, const Target& target, const Field& field, int inside);
    void bindStates();

    void mistake(int line, std::string text, Cost cost = Cost::Setting) { outer.mistake(line, std::move(text), cost); }

    BlueprintCompiler& outer;
    bool isPiece;
    Plan plan;
    std::vector<Late> references, events;
    std::vector<std::pair<const Line*, int>> states, exposures;
    std::vector<std::pair<Setting, int>> samples;
};

}
