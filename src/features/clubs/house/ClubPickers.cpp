/*
 * Fills the rows and fields from which a player picks a place, a logo or search terms. Rows for
 * places and logos only report a click, with an index or an id; what follows is up to whoever gave
 * them the function or subscribed to the event. The search form works differently: it shares the
 * search terms with its caller and changes them directly. The stock logos come from the cached
 * game data, which can still be absent.
 */
#include "features/clubs/house/ClubPickers.h"

#include "core/services/ServiceLocator.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "models/GameDataServiceApi.h"

namespace Game {

namespace {
const ComponentClass<ClubsLocationRowItem> locationRowClass("ClubsLocationRowItem");
const ComponentClass<ClubLocationList> locationListClass("ClubLocationList");
const ComponentClass<ClubLogoItem> logoItemClass("ClubLogoItem");
const ComponentClass<ClubLogoDesignList> logoListClass("ClubLogoDesignList");
const ComponentClass<ClubCustomSearchController> customSearchClass("ClubCustomSearchController");
}

// --- places

void ClubsLocationRowItem::describe(Fields<ClubsLocationRowItem>& f) {
    using C = ClubsLocationRowItem;
    f("countryName", &C::countryName), f("flagImage", &C::flagImage), f("selectOutline", &C::selectOutline);
    f.method("onRowClicked", &C::onRowClicked);
}
void ClubsLocationRowItem::UpdateImmediateData() {
    countryName->setText(data()->translatedLocation);
    selectOutline->setActive(data()->isSelected);
    // The index is used unchecked, so it has to lie within ClubLocations::codes, from 0 to 38.
    // Index 21, for example, gives CHE.
    showClubFlag(*flagImage, ClubLocations::codes[std::size_t(data()->locationIndex)]);
}
void ClubsLocationRowItem::onRowClicked() {
    // A click on a row that holds no data is ignored.
    if (data()) data()->select(data()->locationIndex);
}

// --- logos

void ClubLogoItem::describe(Fields<ClubLogoItem>& f) {
    using C = ClubLogoItem;
    f("logoImage", &C::logoImage), f("selected", &C::selected);
    f.method("onLogoClicked", &C::onLogoClicked);
}
void ClubLogoItem::show(const StockClubLogo& logo, const std::string& id) {
    logoId = id;
    logoImage->setImageUrl(logo.getLogoUrl()).ifPossible();
}

const Map<std::string, StockClubLogo>& stockClubLogos() {
    // The function returns a reference, so the empty case needs a map that outlives the call. The
    // static one does.
    static const Map<std::string, StockClubLogo> none;
    const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return data ? data->stockClubLogos : none;
}
void showClubLogo(ClubPicController& shown, const Texture2D& own, const std::string& stockLogoId,
                  const std::string& address) {
    // An id that the game does not know gives null, and then the address is used. The same happens
    // before the game data has arrived.
    const auto* stock = stockClubLogos().get(stockLogoId);
    if (own) return shown.setTexture(own);
    shown.setImageUrl(stock ? stock->getLogoUrl() : address).ifPossible();
}

void ClubLogoDesignList::describe(Fields<ClubLogoDesignList>& f) { f("item", &ClubLogoDesignList::item); }
void ClubLogoDesignList::show(const Map<std::string, StockClubLogo>& logos, const std::string& selectedId) {
    // The items are built once and then kept. Later calls only move the selection, even if they
    // bring other logos; after a first call with an empty map nothing was built, so the next call
    // tries again.
    if (items.empty()) {
        std::vector<std::pair<std::string, const StockClubLogo*>> ordered;
        for (auto& [id, logo] : logos) ordered.emplace_back(id, &logo);
        // Sorts by logoIndex, as the map has its own order: logos with the indices 2, 0, 1 are
        // shown as 0, 1, 2. Those with equal indices stay in the order of the map.
        std::ranges::stable_sort(ordered, {}, [](auto& each) { return each.second->logoIndex; });
        for (auto& [id, logo] : ordered) {
            auto& shown = *items.emplace_back(item.instantiate(&node()).get<ClubLogoItem>());
            shown.show(*logo, id);
            // Only passes the id on. The frame around the chosen logo moves when select() is
            // called.
            shown.onClicked.subscribe(this, [this](const std::string& chosen) { onChosen(chosen); });
        }
    }
    select(selectedId);
}
void ClubLogoDesignList::select(const std::string& logoId) {
    for (auto& each : items) each->setSelectedStatus(each->logoId == logoId);
}

// --- search terms

void ClubCustomSearchController::describe(Fields<ClubCustomSearchController>& f) {
    using C = ClubCustomSearchController;
    f("searchNameField", &C::searchNameField), f("searchingLocationText", &C::searchingLocationText);
    f("minDivisionDropdown", &C::minDivisionDropdown), f("fullClubToggle", &C::fullClubToggle);
    f("inviteOnlyToggle", &C::inviteOnlyToggle), f("qualifyToggle", &C::qualifyToggle);
    f.method("setSearchName", &C::setSearchName);
    f.method("onMinDivisionDropdownChanged", &C::onMinDivisionDropdownChanged);
    f.method("onFullClubToggle", &C::onFullClubToggle), f.method("onInviteOnlyToggle", &C::onInviteOnlyToggle);
    f.method("onQualifyToggle", &C::onQualifyToggle);
}
void ClubCustomSearchController::setSearchParams(std::shared_ptr<GuildSearchParams> params,
                                                 const std::string& translatedLocation) {
    // The terms are shared and not copied: the handlers in the header write into the caller's
    // object, so the caller sees each choice without asking for it. They must not be null, since
    // the lines below read them.
    searchParams = std::move(params);
    std::vector<std::string> divisions;
    // The dropdown's index is converted directly to a division and back, so the options have to
    // follow the enum's values in order and without gaps.
    for (auto division = GuildSeasonDivision::TIN; division <= GuildSeasonDivision::DIAMOND;
         division = GuildSeasonDivision(int(division) + 1))
        divisions.push_back(divisionName(division));
    minDivisionDropdown->setOptions(divisions, int(searchParams->minimumLastSeasonDivision));
    // The silent setters fill the form without reporting a change, which would otherwise write the
    // values back into the terms while they are being read.
    fullClubToggle->setOnSilently(searchParams->includeFull);
    inviteOnlyToggle->setOnSilently(searchParams->inviteOnly);
    qualifyToggle->setOnSilently(searchParams->checkQualifications);
    searchingLocationText->setText(translatedLocation);
    searchNameField->setTextSilently(searchParams->name);
}

}
