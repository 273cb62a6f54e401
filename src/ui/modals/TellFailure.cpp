#include "ui/modals/TellFailure.h"

#include "app/FatalMessageManager.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "ui/views/UIManager.h"

namespace Game {

bool wasCalledOff(const Failure& failure) {
    if (const auto* quiet = failure.as<NonFatalException>()) return !quiet->cause || wasCalledOff(quiet->cause);
    return failure.as<DownloadAbortedException>();
}

void tellFailure(const Failure& failure) {
    if (wasCalledOff(failure)) return;
    World::current().post([] {  // later listeners may have something worse to report
        auto* interface = UIManager::instance();
        const auto* fatal = FatalMessageManager::instance();
        if (!interface || (fatal && fatal->busy())) return;
        (void)interface->openGenericPopup(translate("common", "we-sorry"), translate("common", "we-sorry.body"));
    });
}

}
