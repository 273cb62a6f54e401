#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "core/startup/StartupDAG.h"

namespace Game {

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
