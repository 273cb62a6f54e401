#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A country with its telephone prefix.
struct CountryCodes {
    std::string country, code;  // "United States", "+1"
    std::string name;           // in the player's language; empty if it is the same
    const std::string& shownName() const { return name.empty() ? country : name; }
    static void describe(Fields<CountryCodes>& f);

    // All countries, sorted by their names in the player's language.
    static std::vector<CountryCodes> load();
};

class CountryListItemData : public ListViewItemData {
public:
    CountryListItemData(const CountryCodes& country, std::function<void(CountryListItemData&)> onItemSelected)
        : ListViewItemData("CountryListItem"), country(country), onItemSelected(std::move(onItemSelected)) {}
    CountryCodes country;
    std::function<void(CountryListItemData&)> onItemSelected;

    bool isSelected() const { return selected; }
    void setSelected(bool isSelected);  // also updates the row that shows the country now

private:
    bool selected = false;
};

class CountryListItem : public ListViewItem<CountryListItemData> {
public:
    void onSelected();  // called by its button
    void setSelected(bool isSelected);

    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    static void describe(Fields<CountryListItem>& f);

private:
    Ref<Label> countryName, countryCode;
    Ref<Element> selectable;  // shown on the chosen country
};

using CountryList = ListViewController<CountryListItemData, CountryListItem>;

}
