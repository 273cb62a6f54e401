#include "ui/modals/TellFailure.h"

#include "app/FatalMessageManager.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "net/commands/RequestException.h"
#include "ui/views/UIManager.h"

namespace Game {

bool wasCalledOff(const Failure& failure) {
    if (const auto* quiet = failure.as<NonFatalException>()) return !quiet->cause || wasCalledOff(quiet->cause);
    return failure.as<DownloadAbortedException>();
}

void tellFailure(const Failure& failure) {
    if (wasCalledOff(failure)) return;
    const bool isRefusal = failure.as<ServiceApiException>();  // an answer: nothing is wrong with the connection
    // Later listeners may have something worse to report.
    World::current().post([isRefusal] {
        auto* interface = UIManager::instance();
        const auto* fatal = FatalMessageManager::instance();
        if (!interface || (fatal && fatal->busy())) return;
        (void)interface->openGenericPopup(translate("common", "we-sorry"),
                                          translate("common", isRefusal ? "we-sorry.refused" : "we-sorry.body"));
    });
}

}
