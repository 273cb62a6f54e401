/*
 * Turns prices, or a word in their place, into the text and picture of a tag, and keeps its
 * "tooDear" state. `setEntry` ends in `setCosts` or `setWord`; both replace the stored costs and
 * finish with `showWhetherPayable`. That check runs again at each GlobalProgressUpdatedEvent,
 * against the costs stored last.
 */
#include "features/store/PriceLabel.h"

#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "engine/blueprint/States.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "models/UserEvents.h"

namespace Game {

static const ComponentClass<PriceLabel> priceLabelClass("PriceLabel");

void PriceLabel::describe(Fields<PriceLabel>& f) {
    f("label", &PriceLabel::label);
    f("icon", &PriceLabel::icon);
}

void PriceLabel::created() {
    hear<GlobalProgressUpdatedEvent>(this, [this](const GlobalProgressUpdatedEvent&) { showWhetherPayable(); });
}

// A single price has its picture before the number, as all tags do. Several prices stand in one line, each with
// its picture behind it.
void PriceLabel::setCosts(std::vector<CurrencyPrice> prices) {
    costs = std::move(prices);
    // A lone price of 0 takes the other branch and gets its words from `getPriceText`, as does a
    // currency without a sprite.
    const bool isOne = costs.size() == 1 && costs[0].price > 0;
    const std::string sprite = isOne ? StoreUIUtil::getSpriteByCurrencyType(costs[0].currency) : "";
    icon->setSprite(sprite.empty() ? "" : "inline/" + sprite);
    if (!sprite.empty()) {
        label->setText(toText(std::llround(costs[0].price), NumberFormat::Thousands));
    } else {
        std::string text;
        for (const CurrencyPrice& cost : costs) text += StoreUIUtil::getPriceText(cost);
        label->setText(text, Marks::Read);
    }
    showWhetherPayable();
}

void PriceLabel::setWord(const std::string& word) {
    // The old costs must go, or the next progress event would still judge the word by them.
    costs.clear();
    icon->setSprite("");
    label->setText(word);
    showWhetherPayable();
}

void PriceLabel::setEntry(const CurrencyPrice& price, const StoreItemDefn* token) {
    if (price.currency != CurrencyType::RealMoney || price.price <= 0) return setCosts({price});
    const std::string text = token ? StoreUIUtil::getStoreItemButtonText(*token) : "";
    setWord(text.empty() ? "?" : text);
}

void PriceLabel::showWhetherPayable() {
    const bool isNowTooDear = !tooDear(costs).empty();
    // The state is set only when the answer changes. `isTooDear` starts as false, so a tag that
    // was payable from the start is left alone.
    if (std::exchange(isTooDear, isNowTooDear) != isNowTooDear) setState(node(), isNowTooDear ? "tooDear" : "");
}

}
