/*
 * Runs the start-up routines of managers in the order of their dependencies. Inserting builds a
 * graph without circles under a root node; process() completes the root, and each completed node
 * then starts the children whose parents are all done. The manager is the graph's helper: it runs
 * the routines and passes progress on as events. A failed node never becomes done, so the nodes
 * below it never begin and the whole cannot resolve. All nodes must be inserted before processing
 * starts.
 */
#include "core/startup/StartupInitializerManager.h"

#include "core/Failures.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Game {

struct StartupDAG::Node {
    enum class State { Waiting, Started, Done };

    const StartupType* type;  // null for the root
    InitializerStepper initializer;
    // The root keeps every node among its children, even those that no longer have it as a parent.
    std::vector<Node*> children, parents;
    State state = State::Waiting;
    double seconds = 0;  // while it runs: the time when it began

    std::string name() const { return type ? std::string(type->name()) : "Root"; }

    // Gives the names on the first path down to the other node, as "B->C->A". Empty if there is no path.
    std::string pathTo(const Node& other) const {
        // The search comes to an end because addChild refuses a circle before it links anything.
        if (this == &other) return name();
        for (Node* child : children)
            if (std::string path = child->pathTo(other); !path.empty()) return name() + "->" + path;
        return "";
    }
    void collectBelow(std::vector<const Node*>& found) const {
        for (Node* child : children) {
            // A node that can be reached by two paths is listed once.
            if (std::ranges::find(found, child) != found.end()) continue;
            found.push_back(child);
            child->collectBelow(found);
        }
    }
};

StartupDAG::StartupDAG(IStartupGraphHelper& helper) : startupGraphHelper(helper) {
    // The root must stay at the front, where the other methods look for it.
    nodes.push_back(std::make_unique<Node>(Node{nullptr}));
}
// Defined here because destroying the nodes needs the complete Node type.
StartupDAG::~StartupDAG() = default;

StartupDAG::Node& StartupDAG::getOrCreateNode(const StartupType& type) {
    // The first related class wins, and the node keeps the type and name it was created with, be
    // that the base or the derived class.
    for (auto& node : nodes)
        if (node->type && node->type->isOfType(type)) return *node;
    Node& node = *nodes.emplace_back(std::make_unique<Node>(Node{&type}));
    addChild(*nodes.front(), node);
    return node;
}

void StartupDAG::addChild(Node& parent, Node& child) {
    // If B waits for A, making A wait for B finds the path "A->B" and reports "B -> A->B". A class
    // that waits for itself is caught too.
    if (std::string path = child.pathTo(parent); !path.empty())
        throw StartupError("Adding " + child.name() + " to " + parent.name() +
                           " forms a cycle in the graph: " + parent.name() + " -> " + path);
    parent.children.push_back(&child);
    std::erase(child.parents, nodes.front().get());
    child.parents.push_back(&parent);
}

void StartupDAG::insert(const StartupType& type, InitializerStepper initializer,
                        const std::vector<const StartupType*>& dependencies) {
    // This reference stays valid while dependencies add nodes, because the vector holds pointers
    // to them.
    Node& node = getOrCreateNode(type);
    if (node.initializer) throw StartupError("Callback already added for Type: " + node.name());
    node.initializer = std::move(initializer);
    for (const StartupType* dependency : dependencies) addChild(getOrCreateNode(*dependency), node);
}

Promise<> StartupDAG::process() {
    if (processOperation) throw StartupError("Processing has already started on this graph");
    // Counts the root as well. With three managers, progress is 25 when the first begins and 50
    // when one is done.
    nodesUnderProcessing = nodes.size();
    Promise<> whole = processOperation.emplace("start-up");
    nodes.front()->seconds = World::current().clock().monotonic();
    complete(*nodes.front());
    return whole;
}

void StartupDAG::start(Node& node) {
    auto isDone = [](Node* parent) { return parent->state == Node::State::Done; };
    // The state check prevents a second start. If B waits for A and A ends at once, A starts B,
    // and then the root's own loop reaches B again.
    if (node.state == Node::State::Waiting && std::ranges::all_of(node.parents, isDone))
        startupGraphHelper.StartStepper(runInitializer(&node));
}

Routine StartupDAG::runInitializer(Node* node) {
    node->state = Node::State::Started;
    // Holds the starting time until complete() turns it into a duration.
    node->seconds = World::current().clock().monotonic();
    startupGraphHelper.onStartingInitializer(node->name(), progressPct());
    Failure failure;
    try {
        if (!node->initializer) throw StartupError("others wait for it, but it never added an initializer");
        Routine initializer = node->initializer();
        co_await initializer;
    } catch (...) {
        failure = Failure::current();
    }
    // Outside the try block, so that an exception from complete(), which also starts children, is
    // not taken for a failure of this node.
    if (failure)
        fail(*node, failure);
    else
        complete(*node);
}

void StartupDAG::complete(Node& node) {
    node.state = Node::State::Done;
    node.seconds = World::current().clock().monotonic() - node.seconds;
    // Lowered before the report, so that the percentage includes this node.
    --nodesUnderProcessing;
    if (node.type) startupGraphHelper.onFinishingInitializer(node.name(), progressPct());
    if (nodesUnderProcessing == 0) processOperation->resolveIfPending();
    for (Node* child : node.children) start(*child);  // depth first, because an initializer may end at once
}

void StartupDAG::fail(Node& node, const Failure& failure) {
    std::vector<const Node*> waiting;
    node.collectBelow(waiting);
    std::string text = "Start-up: " + node.name() + " failed: " + failure.message();
    for (const Node* each : waiting) text += (each == waiting.front() ? "; this keeps waiting: " : ", ") + each->name();
    logError(text);
    // The node stays Started and is still counted, so routines that finish later cannot bring the
    // count to zero.
    processOperation->rejectIfPending(StartupError(text));
}

float StartupDAG::progressPct() const { return (1 - float(nodesUnderProcessing) / float(nodes.size())) * 100; }

std::string StartupDAG::getDiagnosticInfo() const {
    if (!processOperation) throw StartupError("Trying to gather processing info before it started.");
    std::string info = "\nDiagnostic Info:";
    // Unfinished nodes show 0, since their field may hold a starting time.
    for (auto& node : nodes)
        info += "\n" + node->name() + ": " + std::to_string(node->state == Node::State::Done ? node->seconds : 0);
    return info;
}

static const ComponentClass<StartupInitializerManager> startupInitializerManagerClass(
    "Qorvane.Core.CoreGame.StartupInitializerManager");

void StartupInitializerManager::started() {
    graph()
        .process()
        .catchError(this,
                    [this](const Failure& failure) {
                        reportFailure(failure);
                        initializationFailed(failure);
                        return Promise<>();  // stays pending, so that nothing below happens
                    })
        .then(this, [this] { initializationComplete(); });
}

// Late additions would upset the node count, which process() takes once, and the lists of children
// being walked.
void StartupInitializerManager::refuseLate() const {
    if (startupDAG && startupDAG->startedProcessing())
        throw StartupError(
            "StartupInitializerManager has already begun PerformStartupSequence.  Consider using an InitializerGraph "
            "instance if you need it.");
}

void StartupInitializerManager::report(Event<std::string, int>& event, std::string_view typeName, float progressPct) {
    // Stored before the event, so listeners that read percentProgress() see the same number. With
    // seven managers, 12.5 becomes 12 and 37.5 becomes 38.
    percent = int(std::nearbyint(progressPct));  // a half is rounded to the even number
    event(std::string(typeName), percent);
}

}
