#pragma once
#include "core/CrashManager.h"
#include "core/services/Announced.h"
#include "core/services/ServiceLocator.h"
#include "engine/describe/TypeName.h"

namespace Game {

// Boots the client: creates the managers on nodes inside its own, registers the services, then follows the
// initializers. The engine's own rhythm serves: 60 frames a second, fixed steps of 1/60 s, no frame longer than 5 of
// them.
class StartupManager : public SceneBehaviourSingleton<StartupManager> {
public:
    // How far the start has come; false again after a soft restart.
    static bool coreLoaded() { return instance() && instance()->reached.core; }
    static bool loadingComplete() { return instance() && instance()->reached.loading; }
    static bool gameReady() { return instance() && instance()->reached.game; }
    Event<> onCoreLoaded, onLoadingComplete, onGameReady;

    // A manager on a node of its own that bears the full name of its class. Each call makes another one.
    template <class T>
    T& addSceneBehaviour() {
        return Node::create(objectName(typeid(T)), &node()).template add<T>();
    }
    // What the start makes when all has been named, in any order: see Announced.h.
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
    // Where failures go that nobody caught. They stay for the process; a soft restart takes only the promises' back.
    virtual void installUnhandledExceptionHandler();
    virtual CrashManager::LoadData getCrashManagerLoadData() = 0;
    virtual void preInitialize() = 0;
    // Both name what there is; it is made when both are done.
    virtual void addManagers() = 0;
    virtual void registerServices() = 0;
    virtual void handleLoadingComplete() {}  // before all other handlers of onLoadingComplete
    virtual void showFatalOutOfSpaceMessage(const Failure& failure) = 0;  // on the main thread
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
