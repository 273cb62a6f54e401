#include "models/GameDataVocabulary.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "models/Currencies.h"

namespace Game {

bool CurrencyPrice::isTypeOfTicket() const {
    const Currency* known = findCurrency(currency);
    return known && known->missing;
}

void CurrencyPrice::describe(Fields<CurrencyPrice>& f) {
    f("price", &CurrencyPrice::price), f("currency", &CurrencyPrice::currency);
}

std::string BagTypeUtil::getBagTypeDisplayName(BagType bagType) { return translate("bagType", enumText(bagType)); }

static DivisionTheme themeOf(DivisionType type) {
    auto& themes = World::current().part<DivisionThemes>().theme;
    return themes ? themes(type) : DivisionTheme();
}

std::string IDivisionConfig::getName() const { return translate("leagues", enumText(getDivisionType())); }
Color IDivisionConfig::getColor() const { return themeOf(getDivisionType()).color; }
Color IDivisionConfig::getBorderColor() const { return themeOf(getDivisionType()).borderColor; }

}
