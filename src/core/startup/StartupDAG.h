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

// What runs the graph's routines and hears of its progress, 0 to 100.
class IStartupGraphHelper {
public:
    virtual ~IStartupGraphHelper() = default;
    virtual void onStartingInitializer(std::string_view initializerNodeName, float progressPct) = 0;
    virtual void onFinishingInitializer(std::string_view initializerNodeName, float progressPct) = 0;
    virtual void StartStepper(Routine routine) = 0;  // up to its first wait within the call
};

// The work of start-up: one routine for each manager that takes part, begun when those that it waits for are done.
class StartupDAG {
public:
    using InitializerStepper = std::function<Routine()>;

    explicit StartupDAG(IStartupGraphHelper& helper);
    ~StartupDAG();

    // A dependency may come before its own initializer. Throws StartupError on a second initializer of a class, its
    // base or its derived classes, and where managers would wait for each other in a circle.
    void insert(const StartupType& type, InitializerStepper initializer,
                const std::vector<const StartupType*>& dependencies);

    // Resolves when all are done. Rejects at the first one that fails, naming who waits for it; the others still run.
    Promise<> process();
    bool startedProcessing() const { return processOperation.has_value(); }
    bool finishedProcessing() const { return processOperation && processOperation->isResolved(); }
    float progressPct() const;
    std::string getDiagnosticInfo() const;  // the seconds that each one took

private:
    struct Node;
    Node& getOrCreateNode(const StartupType& type);
    void addChild(Node& parent, Node& child);
    void start(Node& node);
    Routine runInitializer(Node* node);
    void complete(Node& node);
    void fail(Node& node, const Failure& failure);

    IStartupGraphHelper& startupGraphHelper;
    std::vector<std::unique_ptr<Node>> nodes;  // the root first
    std::size_t nodesUnderProcessing = 0;
    std::optional<Promise<>> processOperation;
};

}
