#pragma once
#include "engine/blueprint/Plan.h"

namespace engine {

// All mistakes of a file, each with its line.
struct BlueprintError : std::runtime_error {
    explicit BlueprintError(std::vector<blueprint::Mistake> mistakes);
    std::vector<blueprint::Mistake> mistakes;
};

// A screen, a row, a widget or a piece of scenery, read from its file and ready to be built any number of times.
class Blueprint {
public:
    // "Screens/StageScreen" is content/blueprints/Blueprints/Screens/StageScreen.blueprint; a leading "Blueprints/" may
    // stand before it. Kept once read. Throws BlueprintError, or std::runtime_error when there is no such file.
    static std::shared_ptr<const Blueprint> load(World& world, const std::string& path);

    const std::string& name() const { return title; }
    // Builds it below the parent, or as a root of the current world. All fields are set before the first `created`.
    Node& instantiate(Node* parent = nullptr) const;

private:
    friend class Blueprints;
    Blueprint(std::string title, blueprint::Plan plan) : title(std::move(title)), plan(std::move(plan)) {}
    std::string title;
    blueprint::Plan plan;
};

// A member that takes a piece of the file, or another blueprint: the template of a row, of a card.
class BlueprintRef {
public:
    BlueprintRef() = default;
    BlueprintRef(std::shared_ptr<const Blueprint> blueprint) : blueprint(std::move(blueprint)) {}
    explicit operator bool() const { return blueprint != nullptr; }
    const Blueprint& operator*() const { return *blueprint; }
    const Blueprint* operator->() const { return blueprint.get(); }
    Node& instantiate(Node* parent) const { return blueprint->instantiate(parent); }

private:
    std::shared_ptr<const Blueprint> blueprint;
};

// All blueprints of a world that were read.
class Blueprints {
public:
    explicit Blueprints(World& world) : world(world) {}

    bool exists(const std::string& path) const;
    std::shared_ptr<const Blueprint> load(const std::string& path);
    // Reads them beside the frames, with all that they use. Once it is resolved, loading them costs nothing; what could
    // not be read tells its mistakes when it is loaded.
    Promise<> readAhead(std::vector<std::string> paths);
    void forget() { ++timesForgotten, known.clear(), existing.clear(); }  // after files have changed

    bool isPreview = false;  // whether `sample=` counts; set before the first load
    // Whether a mistake is told, and costs its own setting only. What code counts on still ends the blueprint. For games:
    // who builds pages wants to hear of all mistakes at once. Set before the first load, too.
    bool leavesOutMistakes = false;

private:
    friend class BlueprintCompiler;
    static std::string fileOf(const std::string& path);
    static std::shared_ptr<const Blueprint> make(std::string title, blueprint::Plan plan) {
        return std::shared_ptr<const Blueprint>(new Blueprint(std::move(title), std::move(plan)));
    }
    static const blueprint::Plan& planOf(const Blueprint& blueprint) { return blueprint.plan; }

    World& world;
    std::map<std::string, std::shared_ptr<const Blueprint>> known;  // by their files
    mutable std::unordered_map<std::string, bool> existing;         // each kind in a file asks
    std::vector<std::string> reading;
    int timesForgotten = 0;
    bool isAhead = false;  // on a worker thread: the texts belong to the main one, and no screen fails for want of one
};

}
