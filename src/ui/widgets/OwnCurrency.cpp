#include "ui/widgets/OwnCurrency.h"

#include "account/UserServiceApi.h"
#include "app/FlowManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Group.h"
#include "features/store/StoreView.h"
#include "models/GolfUtils.h"

namespace Game {

static const ComponentClass<OwnCurrency> ownCurrencyClass("OwnCurrency");

void OwnCurrency::describe(Fields<OwnCurrency>& f) {
    f.optional("currency", &OwnCurrency::currency);
    f.optional("label", &OwnCurrency::label);
    f.method("getMore", &OwnCurrency::getMore);
}

// On the store's own screen it only scrolls there.
void OwnCurrency::getMore() {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    const StoreSection section = currency == CurrencyType::Premium ? StoreSection::PREMIUM : StoreSection::COINS;
    flow->openStore(section, {}, {}, node().findAbove<StoreView>());
}

void OwnCurrency::created() {
    if (!label) label = node().findBelow<Label>(Inactive::Include);
    showIfKnown();
}

// A pill without an amount has nothing to say, and leaves its place to the others.
void OwnCurrency::showIfKnown() {
    const bool isKnown = label && !label->text().empty();
    auto& group = node().getOrAdd<CanvasGroup>();
    group.setAlpha(isKnown ? 1 : 0);
    group.blocksRaycasts = isKnown;
    Element& element = Element::on(node());
    element.ignoresLayout = !isKnown;
    element.contentChanged();
}

// The wallet changes where it lies, whoever brings the news.
void OwnCurrency::update() {
    const auto* services = ServiceLocator::instance();
    if (!label || !services || !services->hasService<UserServiceApi>()) return;
    const auto user = services->getService<UserServiceApi>().getUser();
    if (!user || !user->globalProgress) return;
    const GlobalProgress& wallet = *user->globalProgress;
    const std::int64_t amount = currency == CurrencyType::Premium ? wallet.premium : wallet.virtualCoins;
    if (std::exchange(shown, amount) == amount) return;
    label->setText(GolfUtils::formatCurrenyAmount(amount));
    showIfKnown();
}

}
