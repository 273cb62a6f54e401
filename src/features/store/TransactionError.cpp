#include "features/store/TransactionError.h"

#include "app/FatalMessageManager.h"
#include "core/text/Translation.h"
#include "ui/views/UIManager.h"

namespace Game {

void showTransactionError() {
    const auto* fatal = FatalMessageManager::instance();
    if (fatal && fatal->busy()) return;
    (void)UIManager::instance()->openGenericPopup(translate("store", "transaction-error.title"),
                                                  translate("store", "transaction-error.default"));
}

}
