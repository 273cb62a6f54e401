/*
 * Passes caught failures to the crash reporter, limited by a cooldown, and writes breadcrumbs to
 * the log. init starts the stored reporter and installs fatalException as the handler in
 * FailureReports, so failures given to reportFailure arrive here and go on to
 * logNonFatalHandledException. The shared state is a part of the world and is guarded by one
 * mutex. Until init has succeeded, and again after stoppingGame, no reporter is called, but
 * breadcrumbs and stack traces are still logged.
 */
#include "core/CrashManager.h"

#include <execinfo.h>

#include "core/Failures.h"
#include "core/text/PlayerText.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "engine/world/World.h"

namespace Game {

namespace {

constexpr Duration reportCooldown = 120s;
constexpr int longestBreadcrumb = 3584;  // characters; no parameter is added beyond this

struct CrashState {
    std::mutex mutex;
    CrashManager::LoadData loadData;
    std::shared_ptr<CrashReporter> reporter = std::make_shared<CrashReporter>();
    bool isStarted = false;
    Instant lastReport{};  // 1970, so that the first report always passes

    // Hands out a shared pointer, so the reporter stays alive after the lock is released even if
    // setReporter replaces it meanwhile.
    std::shared_ptr<CrashReporter> running() {
        std::lock_guard lock(mutex);
        return isStarted ? reporter : nullptr;
    }
    // If the clock was set back, reports must not wait until the old time is reached again.
    bool beginsNewWindow() {
        Instant now = TimeUtil::now();
        // The test and the update happen under one lock, so of two threads that fail together only
        // one gets a window.
        std::lock_guard lock(mutex);
        Duration passed = now - lastReport;
        // With a last report at 1000 s, one at 1119 s is refused and one at 1120 s passes. At 900
        // s the difference is negative, so it passes too.
        if (passed >= Duration(0) && passed < reportCooldown) return false;
        lastReport = now;
        return true;
    }
};

CrashState& crashState() { return World::current().part<CrashState>(); }

std::string stackTrace() {
    std::array<void*, 64> frames;
    int count = backtrace(frames.data(), int(frames.size()));
    // backtrace_symbols returns a single allocated block that holds all the strings, so one free
    // releases everything. It may return null, and then only the heading is left.
    std::unique_ptr<char*, void (*)(void*)> names(backtrace_symbols(frames.data(), count), &std::free);
    std::string text = "stack trace:";
    // Starts at 1 to leave out the frame of this function itself.
    for (int i = 1; names && i < count; ++i) text += std::string("\n    ") + names.get()[i];
    return text;
}

}

void CrashReporter::report(const Failure& handled, const Metadata& buildInfo) {
    std::string text = "crash report: " + handled.message();
    for (auto& [name, value] : buildInfo) text += ", " + name + " " + std::to_string(value);
    logError(text);
}

void CrashManager::setReporter(std::shared_ptr<CrashReporter> reporter) {
    CrashState& state = crashState();
    std::lock_guard lock(state.mutex);
    state.reporter = std::move(reporter);
}

void CrashManager::init(LoadData loadData) {
    CrashState& state = crashState();
    World::current().part<FailureReports>().fatalException = [](const Failure& failure) { fatalException(failure); };
    logInfo("CrashManager: initializing");
    std::lock_guard lock(state.mutex);
    state.loadData = std::move(loadData);
    // Cleared first, so that a repeated init whose start throws leaves reporting off.
    state.isStarted = false;
    try {
        // Runs with the mutex held, so a reporter's start must not call back into functions that
        // lock it, such as setUsername.
        state.reporter->start({state.loadData.platformInitString, state.loadData.crashManagerEnvironment});
        state.isStarted = true;
    } catch (...) {  // the game runs without reports
        logError("CrashManager: failed to start: " + Failure::current().message());
    }
}

void CrashManager::stoppingGame() {
    leaveBreadcrumb("CrashManager: Stopping");
    CrashState& state = crashState();
    std::lock_guard lock(state.mutex);
    state.isStarted = false;
}

void CrashManager::setUsername(const std::string& userId, const std::string& userName) {
    leaveBreadcrumb("CrashManager: Setting username");
    if (auto reporter = crashState().running()) reporter->setUser(userId, userName);
}

void CrashManager::leaveBreadcrumb(std::string_view breadcrumb, LogLevel level) {
    if (!breadcrumb.empty()) log(level, "BreadCrumb:" + std::string(breadcrumb));
}

void CrashManager::leaveBreadcrumb(std::string_view breadcrumb, CrashLogType type, const Parameters& parameters) {
    if (breadcrumb.empty()) breadcrumb = "EMPTY";
    std::string list;
    int length = lengthOf(breadcrumb);
    for (auto& [key, value] : parameters) {
        // Tested before each parameter is added, so the one that crosses the limit is still
        // written whole: at 3500 characters another 200 are added, and the next parameter is
        // dropped. Brackets and commas are not counted.
        if (length > longestBreadcrumb) break;
        list += "(" + key + "," + value + ")";
        length += lengthOf(key) + lengthOf(value);
    }
    logInfo("BreadCrumb:[" + std::string(enumText(type)) + "][" + std::string(breadcrumb) + "][" + list + "]");
}

void CrashManager::fatalException(const Failure& failure, Caller caller) {
    leaveBreadcrumb("fatalException. but not Force quitting app anymore, exception: '" +
                    (failure ? failure.message() : "") + "'");
    logNonFatalHandledException(failure, caller);
}

void CrashManager::logNonFatalHandledException(const Failure& failure, Caller caller) {
    CrashState& state = crashState();
    // The cooldown covers everything below, the breadcrumbs and the stack trace as well as the
    // report.
    if (!state.beginsNewWindow() || !failure) return;
    leaveBreadcrumb("sending a handled exception to the crash reporter");
    std::string_view file = caller.file_name();
    // Keeps only the file name. Without a slash rfind gives npos, and npos + 1 wraps to 0, which
    // keeps the whole name.
    leaveBreadcrumb("logNonFatalHandledException invoked from => " + std::string(file.substr(file.rfind('/') + 1)) +
                    ":" + std::to_string(caller.line()));
    if (auto reporter = state.running()) {
        CrashReporter::Metadata buildInfo;
        {
            // Locks only while copying the build numbers. The reporter is then called without the
            // lock, so a slow one does not hold up other threads.
            std::lock_guard lock(state.mutex);
            buildInfo = {{"buildNumber", state.loadData.buildNumber},
                         {"manifestNumber", state.loadData.loadedManifestID}};
        }
        try {
            // A reporter that throws must not turn a handled failure into a new one for the
            // caller.
            reporter->report(failure, buildInfo);
        } catch (...) {
            logError("CrashManager: failed to report: " + Failure::current().message());
        }
    }
    logInfo(stackTrace());
}

}
