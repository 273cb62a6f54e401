#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/startup/StartupType.h"

namespace Game {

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

}
