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

std::string wordOf(const StoreException* error) { return error && error->cause ? error->cause.message() : ""; }

Texts textsOf(const Failure& failure) {
    using enum StoreException::ErrorCode;
    const auto* error = failure.as<StoreException>();
    if (wordOf(error) == enumText(UNABLE_TO_FULFILL))
        return {"transaction-cancelled-notfull-title", "transaction-cancelled-notfull-body"};
    if (isNoLongerSold(failure))
        return {"transaction-cancelled-not-avail-title", "transaction-cancelled-not-avail-body"};
    if (error && error->errorCode == PURCHASES_NOT_AVAILABLE)
        return {"transaction-error.title", "transaction-error.purchases-not-avail"};
    return {"transaction-error.title", "transaction-error.default"};
}

}

bool isNoLongerSold(const Failure& failure) {
    return wordOf(failure.as<StoreException>()) == enumText(StoreException::ErrorCode::INVALID_ITEM);
}

void showTransactionError(const Failure& failure) {
    const auto* fatal = FatalMessageManager::instance();
    if (wasCalledOff(failure) || (fatal && fatal->busy())) return;
    const Texts texts = textsOf(failure);
    (void)UIManager::instance()->openGenericPopup(translate("store", texts.title), translate("store", texts.body));
}

}
