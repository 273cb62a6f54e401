#include "ui/widgets/OwnCurrency.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Group.h"
#include "features/store/StoreView.h"
#include "models/StoreSection.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<OwnCurrency> ownCurrencyClass("OwnCurrency");

// The window that shows a gain opens some frames after the gain.
static constexpr double windowOpensWithin = 0.3;  // seconds
static constexpr Seconds countTime = 0.5s, gainStays = 3s;

void OwnCurrency::describe(Fields<OwnCurrency>& f) {
    f.optional("currency", &OwnCurrency::currency), f.optional("longest", &OwnCurrency::longest);
    f.optional("label", &OwnCurrency::label);
    f.method("getMore", &OwnCurrency::getMore);
}

// On the store's own screen this only scrolls to the currency.
void OwnCurrency::getMore() {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    const StoreSection section = currency == CurrencyType::Premium ? StoreSection::PREMIUM : StoreSection::COINS;
    flow->openStore(section, {}, {}, node().findAbove<StoreView>());
}

void OwnCurrency::created() {
    if (!label) label = node().findBelow<Label>(Inactive::Include);
    if (const Node* gain = node().child("face/gain")) gainLabel = gain->get<Label>();
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] {
            endGain();
            if (shown) show(*shown);
        });
    showIfKnown();
}

// A pill whose amount is unknown is hidden, and the others take its place.
void OwnCurrency::showIfKnown() {
    const bool isKnown = label && !label->text().empty();
    auto& group = node().getOrAdd<CanvasGroup>();
    group.setAlpha(isKnown ? 1 : 0);
    group.blocksRaycasts = isKnown;
    Element& element = Element::on(node());
    element.ignoresLayout = !isKnown;
    element.contentChanged();
}

std::optional<std::int64_t> OwnCurrency::balance() const {
    const auto* users = serviceIfAny<UserServiceApi>();
    const auto user = users ? users->getUser() : nullptr;
    return user ? std::optional(balanceOf(*user, currency)) : std::nullopt;
}

// Looks at the balance itself in each frame, so it does not matter who changes it.
void OwnCurrency::update() {
    const auto amount = label ? balance() : std::nullopt;
    if (!amount || amount == shown) return gainSince.reset();
    if (!shown || *amount < *shown) {
        endGain();
        show(*amount - (shown ? 0 : FlyingGain::of(currency)));
        return showIfKnown();
    }
    const double now = world().time.real;
    if (!gainSince) gainSince = now;
    if (HeldGains::areThere())
        gainSince = now - windowOpensWithin;  // so that the gain shows as soon as the window closes
    else if (now - *gainSince >= windowOpensWithin)
        tellGain(*amount);
}

std::string OwnCurrency::told(std::int64_t amount) const { return formatCurrenyAmount(amount, longest); }

void OwnCurrency::show(std::int64_t amount) {
    shown = amount;
    label->setText(told(amount));
}

// Coins and gems that come at the same time make one sound.
void OwnCurrency::soundCount() {
    struct Heard {
        std::optional<double> at;
    };
    constexpr double atOnce = 0.1;  // seconds in which gains count as simultaneous
    auto& heard = world().part<Heard>().at;
    const double now = world().time.real;
    if (heard && now - *heard < atOnce) return;
    heard = now;
    UISounds::playSfx(currency == CurrencyType::Premium ? "Golf_UI_Cash_Rollup" : "UI_CoinRollUp");
}

void OwnCurrency::tellGain(std::int64_t amount) {
    endGain();
    soundCount();
    const std::int64_t before = *shown, gain = amount - before;
    shown = amount;
    if (gainLabel) gainLabel->setText("+" + told(gain));
    setState(node(), "earned");
    counting = tween(this, 0.0f, 1.0f, countTime,
                     [this, before, gain](float share) {
                         label->setText(told(before + std::int64_t(double(gain) * double(share))));
                     })
                   .ease(Ease::inOutCubic)
                   .onRealTime();
    ending = callLater(this, gainStays, [this] { setState(node(), ""); });
    ending.onRealTime();
}

void OwnCurrency::endGain() {
    gainSince.reset();
    counting.finish();
    ending.finish();
}

}
