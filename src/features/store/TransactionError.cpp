/*
 * Turns a failed purchase into a popup with translated words, and picks out the failure that
 * another try cannot cure. The words depend on the error code of a StoreException; other failures
 * get a general text.
 */
#include "features/store/TransactionError.h"

#include "app/FatalMessageManager.h"
#include "core/text/Translation.h"
#include "features/store/StoreServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

struct Texts {
    const char *title, *body;
};

Texts textsOf(const Failure& failure) {
    if (const auto* error = failure.as<StoreException>()) switch (error->errorCode) {
            using enum StoreException::ErrorCode;
            case UNABLE_TO_FULFILL:
                return {"transaction-cancelled-notfull-title", "transaction-cancelled-notfull-body"};
            case INVALID_ITEM: return {"transaction-cancelled-not-avail-title", "transaction-cancelled-not-avail-body"};
            case PURCHASES_NOT_AVAILABLE: return {"transaction-error.title", "transaction-error.purchases-not-avail"};
        }
    // Reached by a failure that is no StoreException, and by an error code that has no case above.
    return {"transaction-error.title", "transaction-error.default"};
}

}

bool isNoLongerSold(const Failure& failure) {
    const auto* error = failure.as<StoreException>();
    return error && error->errorCode == StoreException::ErrorCode::INVALID_ITEM;
}

void showTransactionError(const Failure& failure) {
    const auto* fatal = FatalMessageManager::instance();
    // There may be no FatalMessageManager; then only a cancelled purchase keeps the popup away.
    if (wasCalledOff(failure) || (fatal && fatal->busy())) return;
    const Texts texts = textsOf(failure);
    (void)UIManager::instance()->openGenericPopup(translate("store", texts.title), translate("store", texts.body));
}

}
