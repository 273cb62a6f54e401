#pragma once
#include <source_location>

#include "engine/async/Failure.h"
#include "engine/log/Log.h"
#include "engine/object/OrderedMap.h"

namespace Game {

using namespace engine;

// The base for a platform's crash-reporting service. A build that has one sets it with `CrashManager::setReporter`.
// This base class only writes reports to the console log.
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

// Reports caught failures to the crash-reporting service, at most one in 120 s, and writes breadcrumbs to the console
// log of every build. It never ends the application, never throws, and may be called from any thread.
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

    static void setReporter(std::shared_ptr<CrashReporter> reporter);  // call it before `init`
    static void init(LoadData loadData);
    static void stoppingGame();
    static void setUsername(const std::string& userId, const std::string& userName);

    static void leaveBreadcrumb(std::string_view breadcrumb, LogLevel level = LogLevel::Info);
    // Writes "BreadCrumb:[State][SetGameState][(from,Aim)(to,Flight)]". Parameters that would make the line too long
    // are left out.
    static void leaveBreadcrumb(std::string_view breadcrumb, CrashLogType type, const Parameters& parameters = {});

    // For failures that no code has handled. The application goes on.
    static void fatalException(const Failure& failure, Caller caller = Caller::current());
    static void logNonFatalHandledException(const Failure& failure, Caller caller = Caller::current());
};

}
