#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/describe/Enumeration.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Identifies the class of a manager in the start-up graph.
class StartupType {
public:
    template <class T>
    static const StartupType& of() {
        static_assert(std::is_base_of_v<Component, T> && !std::is_same_v<Component, T>,
                      "a base of all managers would match each of them");
        static const StartupType type(
            typeName<T>(), typeid(T), [] { throw static_cast<T*>(nullptr); }, &catches<T>);
        return type;
    }

    std::string_view name() const { return title; }  // without its namespace
    // True for the same class, a base of it, or a class derived from it.
    bool isOfType(const StartupType& other) const {
        return id == other.id || catchesOf(other.throwOwn) || other.catchesOf(throwOwn);
    }

private:
    using Throw = void (*)();
    StartupType(std::string_view title, std::type_index id, Throw throwOwn, bool (*catchesOf)(Throw))
        : title(title), id(id), throwOwn(throwOwn), catchesOf(catchesOf) {}

    // Finds out at run time whether a class derives from another. The language can only do this when it catches
    // exceptions.
    template <class T>
    static bool catches(Throw throwOther) {
        try {
            throwOther();
        } catch (T*) {
            return true;
        } catch (...) {
        }
        return false;
    }
    std::string_view title;
    std::type_index id;
    Throw throwOwn;
    bool (*catchesOf)(Throw);
};

struct StartupError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Runs the graph's routines, and is told their progress from 0 to 100.
class IStartupGraphHelper {
public:
    virtual ~IStartupGraphHelper() = default;
    virtual void onStartingInitializer(std::string_view initializerNodeName, float progressPct) = 0;
    virtual void onFinishingInitializer(std::string_view initializerNodeName, float progressPct) = 0;
    virtual void StartStepper(Routine routine) = 0;  // must run it up to its first wait within the call
};

// The work of the start-up: each manager that takes part has one routine. A routine begins when those that it waits for
// are done.
class StartupDAG {
public:
    using InitializerStepper = std::function<Routine()>;

    explicit StartupDAG(IStartupGraphHelper& helper);
    ~StartupDAG();

    // A class may be named as a dependency before its own initializer is added. Throws StartupError for a second
    // initializer of the same class, its base or a derived class, and if managers would wait for each other in a
    // circle.
    void insert(const StartupType& type, InitializerStepper initializer,
                const std::vector<const StartupType*>& dependencies);

    // Resolves when all routines are done. Rejects when the first one fails, and names those that wait for it; the
    // others still run.
    Promise<> process();
    bool startedProcessing() const { return processOperation.has_value(); }
    bool finishedProcessing() const { return processOperation && processOperation->isResolved(); }
    float progressPct() const;
    std::string getDiagnosticInfo() const;  // how many seconds each routine took

private:
    struct Node;
    Node& getOrCreateNode(const StartupType& type);
    void addChild(Node& parent, Node& child);
    void start(Node& node);
    Routine runInitializer(Node* node);
    void complete(Node& node);
    void fail(Node& node, const Failure& failure);

    IStartupGraphHelper& startupGraphHelper;
    std::vector<std::unique_ptr<Node>> nodes;  // the first one is the root
    std::size_t nodesUnderProcessing = 0;
    std::optional<Promise<>> processOperation;
};

// Runs the initializers of all managers once all managers exist. A manager adds its own in `created`:
//
//     void LoginManager::created() {
//         SceneBehaviourSingleton::created();
//         auto& initializers = *StartupInitializerManager::instance();
//         initializers.addInitializer<GameSceneManager>(this, &LoginManager::startupInitializer);
//     }
//
// The graph has no time-out: an initializer that cannot finish must tell the player itself.
class StartupInitializerManager : public SceneBehaviourSingleton<StartupInitializerManager>,
                                  public IStartupGraphHelper {
public:
    // The node in the graph is named after the class that declares the routine. It waits for the classes in <>, each of
    // which needs an initializer too; a base class stands for the class derived from it. Throws StartupError: see
    // StartupDAG::insert.
    template <class... Dependencies, class T, class C>
    void addInitializer(T* owner, Routine (C::*initializer)()) {
        refuseLate();
        graph().insert(StartupType::of<C>(),
                       [owner = Ref<C>(owner), initializer] {
                           if (!owner) throw StartupError("it was destroyed before its turn");
                           return ((*owner).*initializer)();
                       },
                       {&StartupType::of<Dependencies>()...});
    }

    int percentProgress() const { return percent; }
    bool finished() const { return startupDAG && startupDAG->finishedProcessing(); }
    StartupDAG& graph() { return startupDAG ? *startupDAG : *(startupDAG = std::make_unique<StartupDAG>(*this)); }

    Event<std::string, int> onInitializerStart, onInitializerComplete;  // the node's name, whole percent
    Event<> initializationComplete;
    Event<Failure> initializationFailed;  // fired instead if one has thrown; those that wait for it never begin

    void started() override;

private:
    void onStartingInitializer(std::string_view typeName, float progressPct) override {
        report(onInitializerStart, typeName, progressPct);
    }
    void onFinishingInitializer(std::string_view typeName, float progressPct) override {
        report(onInitializerComplete, typeName, progressPct);
    }
    void StartStepper(Routine routine) override { startRoutine(std::move(routine)); }
    void report(Event<std::string, int>& event, std::string_view typeName, float progressPct);
    void refuseLate() const;

    std::unique_ptr<StartupDAG> startupDAG;
    int percent = 0;
};

}
