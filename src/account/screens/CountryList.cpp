/*
 * Loads the countries with their telephone prefixes and connects them with the rows of a list. The
 * selection is kept in the item data and not in the row, so it lasts while no row shows the
 * country. A click goes from the row to the callback in its data, and whoever supplied that
 * callback decides what becomes selected.
 */
#include "account/screens/CountryList.h"

#include "core/text/Translation.h"
#include "engine/files/WrittenFile.h"

namespace Game {

namespace {
const ComponentClass<CountryListItem> countryListItemClass("CountryListItem");
const ComponentClass<CountryList> countryListClass("CountryList");
}

void CountryCodes::describe(Fields<CountryCodes>& f) {
    f("country", &CountryCodes::country), f("code", &CountryCodes::code), f("name", &CountryCodes::name);
}

std::vector<CountryCodes> CountryCodes::load() {
    World& world = World::current();
    const std::string file = "Data/country_area_codes", language = world.part<Translation>().language;
    auto& content = world.part<Content>();
    const std::string own = file + "." + language + ".json";
    // For the language "de" this reads country_area_codes.de.json if it exists, and otherwise
    // country_area_codes.json.
    return readWrittenFile<std::vector<CountryCodes>>(content, content.exists(own) ? own : file + ".json");
}

void CountryListItemData::setSelected(bool isSelected) {
    selected = isSelected;
    // Without a row the cast gives null and only the flag changes; UpdateImmediateData applies it
    // when a row takes up this item.
    if (auto* row = dynamic_cast<CountryListItem*>(item())) row->setSelected(isSelected);
}

void CountryListItem::describe(Fields<CountryListItem>& f) {
    f("countryName", &CountryListItem::countryName);
    f("countryCode", &CountryListItem::countryCode);
    f("selectable", &CountryListItem::selectable);
    f.method("onSelected", &CountryListItem::onSelected);
}

void CountryListItem::onSelected() {
    if (auto shown = sharedData()) shown->onItemSelected(*shown);
}
void CountryListItem::setSelected(bool isSelected) { selectable->node().setActive(isSelected); }

void CountryListItem::UpdateImmediateData() {
    countryName->setText(data()->country.shownName());
    countryCode->setText(data()->country.code);
    setSelected(data()->isSelected());
}

}
