/*
 * Turns a failure into a general popup, or into silence if it was called off. The kind of failure
 * picks the text at once, but the popup is posted for later and gives way to a fatal message.
 */
#include "ui/modals/TellFailure.h"

#include "app/FatalMessageManager.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "net/commands/RequestException.h"
#include "ui/views/UIManager.h"

namespace Game {

bool wasCalledOff(const Failure& failure) {
    // Looks through nested wrappers: one without a cause counts as called off, otherwise its cause
    // decides.
    if (const auto* quiet = failure.as<NonFatalException>()) return !quiet->cause || wasCalledOff(quiet->cause);
    return failure.as<DownloadAbortedException>();
}

// As where a window lacks something in its blueprint: nothing is wrong with the connection.
static bool isOurFault(const Failure& failure) {
    const auto* quiet = failure.as<NonFatalException>();
    return quiet ? quiet->cause && isOurFault(quiet->cause) : failure.as<std::logic_error>() != nullptr;
}

void tellFailure(const Failure& failure) {
    if (wasCalledOff(failure)) return;
    // Points to a literal, so it is still valid when the posted call runs.
    const char* why = failure.as<ServiceApiException>() ? "we-sorry.refused"  // an answer
                      : isOurFault(failure)             ? "we-sorry.fault"
                                                        : "we-sorry.body";
    // Later listeners may have something worse to report.
    World::current().post([why] {
        auto* interface = UIManager::instance();
        const auto* fatal = FatalMessageManager::instance();
        if (!interface || (fatal && fatal->busy())) return;
        (void)interface->openGenericPopup(translate("common", "we-sorry"), translate("common", why));
    });
}

}
