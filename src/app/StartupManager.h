#pragma once
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/describe/Enumeration.h"

namespace Game {

// Boots the client: it creates the managers on nodes inside its own, registers the services, then follows the
// initializers. The game keeps the engine's usual timing: 60 frames a second, fixed steps of 1/60 s, no frame longer
// than 5 of them.
class StartupManager : public SceneBehaviourSingleton<StartupManager> {
public:
    // True once the core has loaded; false again after a soft restart.
    static bool coreLoaded() { return instance() && instance()->reached.core; }
    static bool loadingComplete() { return instance() && instance()->reached.loading; }
    static bool gameReady() { return instance() && instance()->reached.game; }
    Event<> onCoreLoaded, onLoadingComplete, onGameReady;

    // Creates a manager on a node of its own that has the full name of the class. Each call makes another one.
    template <class T>
    T& addSceneBehaviour() {
        return Node::create(objectName(typeid(T)), &node()).template add<T>();
    }
    // Names a service for the start. The services are created when all have been named, in any order: see Announced.
    template <class T>
    void addManager() {
        announced().add(Announced::Kind::Manager, typeid(T), typeName<T>(), [this] { addSceneBehaviour<T>(); });
    }
    template <class T, class Service>
    void addService() {
        addService<T>([] { return std::make_shared<Service>(); });
    }
    template <class T>
    void addService(std::function<std::shared_ptr<T>()> make) {
        announced().add(Announced::Kind::Service, typeid(T), typeName<T>(),
                        [make = std::move(make)] { ServiceLocator::instance()->registerService<T>(make()); });
    }
    template <class T>
    void destroySceneBehaviour() {
        if (Node* found = findObject(objectName(typeid(T)))) found->destroy();
    }
    std::vector<Node*> getAllManagers() const { return {node().children().begin(), node().children().end()}; }

    void created() override;
    void started() override;
    void destroyed() override;
    void applicationQuits() override;
    void applicationFocused(bool hasFocus) override;
    void applicationPaused(bool isPaused) override;

protected:
    // Sets the handlers for failures that no code has caught. They stay for the whole process; a soft restart only
    // resets the one for promises.
    virtual void installUnhandledExceptionHandler();
    virtual CrashManager::LoadData getCrashManagerLoadData() = 0;
    virtual void preInitialize() = 0;
    // Both only name what is needed. Everything is created when both are done.
    virtual void addManagers() = 0;
    virtual void registerServices() = 0;
    virtual void handleLoadingComplete() {}  // runs before all other handlers of onLoadingComplete
    virtual void showFatalOutOfSpaceMessage(const Failure& failure) = 0;  // called on the main thread
    void raiseOnGameReady();

private:
    Announced& announced() { return world().part<Announced>(); }
    void addBaseManagers();
    void handleInitializerComplete(const std::string& initializerName);
    void handleInitializationComplete();
    static const std::string& objectName(const std::type_info& type);
    Node* findObject(std::string_view name) const;

    struct {
        bool core = false, loading = false, game = false;
    } reached;
};

}
