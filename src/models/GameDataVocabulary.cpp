/*
 * Gives the shared words of the game data their behaviour: it splits links, tells tickets from
 * other currencies, and finds the translated names and the colours of bags and divisions.
 */
#include "models/GameDataVocabulary.h"

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "models/Currencies.h"

namespace Game {

// "Store/coins" gives "store" and "coins". There is at least one part: an empty link gives one
// empty text, and "store/" ends with one.
std::vector<std::string> partsOfLink(const std::string& link) {
    std::vector<std::string> parts{""};
    for (const char letter : inLowerCase(link))
        if (letter == '/')
            parts.emplace_back();
        else
            parts.back() += letter;
    return parts;
}

bool CurrencyPrice::isTypeOfTicket() const {
    const Currency* known = findCurrency(currency);
    return known && known->missing;
}

std::string BagTypeUtil::getBagTypeDisplayName(BagType bagType) { return translate("bagType", enumText(bagType)); }

static DivisionTheme themeOf(DivisionType type) {
    auto& themes = World::current().part<DivisionThemes>().theme;
    // Before a theme has put its function here, the default colours apply.
    return themes ? themes(type) : DivisionTheme();
}

std::string IDivisionConfig::getName() const { return translate("leagues", enumText(getDivisionType())); }
Color IDivisionConfig::getColor() const { return themeOf(getDivisionType()).color; }
Color IDivisionConfig::getBorderColor() const { return themeOf(getDivisionType()).borderColor; }

}
