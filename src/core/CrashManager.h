#pragma once
#include <memory>
#include <source_location>
#include <string>

#include "engine/async/Failure.h"
#include "engine/log/Log.h"
#include "engine/object/OrderedMap.h"

namespace Game {

using namespace engine;

// The crash-reporting service of the platform. A build for one sets its own in `CrashManager::setReporter`; this one
// has no service behind it and writes reports to the console log.
class CrashReporter {
public:
    struct Configuration {
        std::string apiKey, releaseStage;
    };
    using Metadata = OrderedMap<std::string, int>;

    virtual ~CrashReporter() = default;
    virtual void start(const Configuration&) {}
    virtual void setUser(const std::string&, const std::string&) {}
    virtual void report(const Failure& handled, const Metadata& buildInfo);  // from any thread
};

// Tells the crash-reporting service about failures that were caught, at most one in 120 s, and leaves breadcrumbs in
// the console log of every build. It never ends the application and never fails its caller. From any thread of a game.
class CrashManager {
public:
    struct LoadData {
        std::string platformInitString;  // the service's key; never logged
        std::string crashManagerEnvironment;
        int buildNumber = 0, loadedManifestID = -1;
    };
    enum class CrashLogType { Navigation, Request, Process, Log, User, State, Error, Manual };
    using Parameters = OrderedMap<std::string, std::string>;
    using Caller = std::source_location;

    static void setReporter(std::shared_ptr<CrashReporter> reporter);  // before `init`
    static void init(LoadData loadData);
    static void stoppingGame();
    static void setUsername(const std::string& userId, const std::string& userName);

    static void leaveBreadcrumb(std::string_view breadcrumb, LogLevel level = LogLevel::Info);
    // "BreadCrumb:[State][SetGameState][(from,Aim)(to,Flight)]"; parameters end where the line grows too long.
    static void leaveBreadcrumb(std::string_view breadcrumb, CrashLogType type, const Parameters& parameters = {});

    // For what nobody handled; the application goes on.
    static void fatalException(const Failure& failure, Caller caller = Caller::current());
    static void logNonFatalHandledException(const Failure& failure, Caller caller = Caller::current());
};

}
