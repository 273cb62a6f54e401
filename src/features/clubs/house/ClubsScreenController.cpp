/*
 * Runs the pages on which a player finds, views, joins or founds a club, and the pickers for a
 * club's place and logo. A page change goes through changeScreenState, which also gives the club
 * house the title, the footer's state and the way back. The pickers serve two callers: the
 * founding form here and, while isChangingGuildSetting is set, the clubs' menu, which is told when
 * the player confirms. The founding path gathers settings from the form, takes the payment and
 * then asks the server for the club. setup must run before any page is opened, as it supplies the
 * club house and the search records.
 */
#include "features/clubs/house/ClubsScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/text/Letters.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/house/ClubPickers.h"
#include "features/clubs/house/ClubProfileController.h"
#include "features/clubs/house/ClubsMenuController.h"
#include "features/clubs/house/CreateClubSettingsController.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/store/Spending.h"
#include "net/commands/RequestException.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ClubsScreenController> clubsScreenClass("ClubsScreenController");

// Makes a new record on each call, so a reset replaces the form's record instead of changing one
// that the list may still be using.
static std::shared_ptr<GuildSearchParams> usualSearch() {
    auto params = std::make_shared<GuildSearchParams>();
    params->checkQualifications = true;
    return params;
}

// The names are plain strings that the compiler can't compare with the members, so a renamed or
// added field or handler has to be carried through here by hand.
void ClubsScreenController::describe(Fields<ClubsScreenController>& f) {
    using C = ClubsScreenController;
    f.inherit<UIView>();
    f("pages", &C::pages), f("headerText", &C::headerText), f("noClubsFoundText", &C::noClubsFoundText);
    f("graClubName", &C::graClubName), f("graEstDate", &C::graEstDate);
    f("acceptBtnText", &C::acceptBtnText), f("createBtnText", &C::createBtnText);
    f("searchingLocationImage", &C::searchingLocationImage), f("retrievingClubs", &C::retrievingClubs);
    f("graClubLogo", &C::graClubLogo), f("logoPreview", &C::logoPreview), f("openClubsList", &C::openClubsList);
    f("locationList", &C::locationList), f("locationSearchInputField", &C::locationSearchInputField);
    f("presetLogosList", &C::presetLogosList), f("clubCustomImagePicker", &C::clubCustomImagePicker);
    f("createBtn", &C::createBtn), f("clubProfileMainBtn", &C::clubProfileMainBtn);
    f("createClubSettingsController", &C::createClubSettingsController);
    f("clubCustomSearchController", &C::clubCustomSearchController);
    f("clubProfileController", &C::clubProfileController);
    f.method("onJoinAClubClicked", &C::onJoinAClubClicked), f.method("onCreateAClubClicked", &C::onCreateAClubClicked);
    f.method("onCustomSearchBtn", &C::onCustomSearchBtn), f.method("onRestartBtn", &C::onRestartBtn);
    f.method("onSearchBtn", &C::onSearchBtn), f.method("onResetBtn", &C::onResetBtn);
    f.method("onAcceptBtn", &C::onAcceptBtn), f.method("onCreateBtn", &C::onCreateBtn);
    f.method("onSaveBtn", &C::onSaveBtn), f.method("onGetStartedBtn", &C::onGetStartedBtn);
    f.method("onSelectLocationBtn", &C::onSelectLocationBtn), f.method("onLogoDesignBtn", &C::onLogoDesignBtn);
    f.method("onCustomClubLogoBtn", &C::onCustomClubLogoBtn);
    f.method("onLocationSearchChanged", &C::onLocationSearchChanged);
}

// Both search records start as the same object, and searchClubs dereferences currentSearchParams
// without a test, so this has to come before the join page. Choosing a preset logo also works only
// once this subscription exists.
void ClubsScreenController::setup(ClubHouseScreenController* clubHouse) {
    clubHouseController = clubHouse;
    currentSearchParams = customSearchParams = usualSearch();
    presetLogosList->onChosen.subscribe(this, [this](const std::string& logoId) { selectLogo(logoId); });
}

// A null header leaves the header text empty. An empty back action replaces the one of the
// previous page, so no page inherits a way back that belonged to another.
void ClubsScreenController::changeScreenState(ScreenState state, const char* title, const char* header,
                                              std::function<void()> back) {
    currentScreen = state;
    // The page is found by the number of its state, so pages must hold the nodes in the order of
    // ScreenState. For join, which is 1, pages[1] is shown and the others are turned off.
    for (std::size_t i = 0; i < pages.size(); ++i) pages[i]->setActive(i == std::size_t(state));
    headerText->setText(header ? translate("guilds", header) : "");
    clubHouseController->setMenuTitle(translate("guilds", title));
    clubHouseController->setShowFooter(state == ScreenState::welcome);
    clubHouseController->clubsScreenBackAction = std::move(back);
}

// --- to find a club

void ClubsScreenController::gotoWelcomeScreen() {
    // A choice begun for the clubs' menu ends here; if the flag stayed set, the next accepted
    // place or logo would be sent to the menu instead of the founding form.
    stopPicking();
    changeScreenState(ScreenState::welcome, "title", nullptr, {});
}
void ClubsScreenController::onJoinAClubClicked() {
    selectedLocation = ClubLocations::any;
    gotoJoinClub();
}
// This is also the way back from a club's profile and from the custom search, so each return asks
// the server again with currentSearchParams. The place list opened from the search pages then
// includes the entry for any place.
void ClubsScreenController::gotoJoinClub() {
    showFirstLocation = true;
    changeScreenState(ScreenState::join, "join-club", "join-club-desc", [this] { gotoWelcomeScreen(); });
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "join"}});
    searchClubs();
}

void ClubsScreenController::searchClubs() {
    const int number = ++search;
    noClubsFoundText->setActive(false);
    // The waiting sign shows only when there are no rows yet; during a repeated search the old
    // rows stay in view until the new answer replaces them.
    retrievingClubs->setActive(openClubsList->getData().empty());
    getService<GuildServiceApi>()
        .getOpenGuilds(*currentSearchParams)
        .then(this,
              [this, number](const std::vector<GuildSummary>& clubs) {
                  // With searches 4 and 5 both under way, search is 5, so the answer to 4 is
                  // dropped even if it comes last and can't overwrite the newer rows.
                  if (number != search) return;
                  ClubOverviewList::Data rows;
                  for (auto& club : clubs) {
                      auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
                      row.guildId = club.id, row.guildSummary = club;
                      // The size is read after the row was added: the first row sees 1 and gets
                      // false, the second sees 2 and gets true.
                      row.isOddRow = rows.size() % 2 == 0;
                      row.onClickAction = [this](auto& chosen, auto sortType, auto& seasonId) {
                          clubHouseController->onOpenClub(chosen, sortType, seasonId);
                      };
                  }
                  retrievingClubs->setActive(false);
                  noClubsFoundText->setActive(rows.empty());
                  openClubsList->setData(std::move(rows));
              })
        .catchError(this, [this, number](const Failure& failure) {
            // An older search that fails must not hide the waiting sign of the newer one, though
            // its failure is still told to the player.
            if (number == search) retrievingClubs->setActive(false);
            tellFailure(failure);
        });
}
void ClubsScreenController::gotoClubProfile(GuildInfoPointer info, ClubPointSortTypes sortType,
                                            const std::string& seasonId) {
    changeScreenState(ScreenState::clubProfile, "club-profile", "club-profile-desc", [this] { gotoJoinClub(); });
    clubProfileController->setupClubProfile(std::move(info), clubProfileMainBtn.get(), clubHouseController.get(),
                                            sortType, seasonId);
}

void ClubsScreenController::gotoCustomSearch() {
    isChangingGuildSetting = false;
    changeScreenState(ScreenState::customSearch, "custom-search", "custom-search-desc", [this] { gotoJoinClub(); });
    clubCustomSearchController->setSearchParams(customSearchParams, ClubLocations::nameOf(selectedLocationCode()));
    updateLocationImage();
}
// The list gets its own copy, so later changes in the form don't touch it until the next search.
// The place is kept in selectedLocation rather than in the form's record and is added to the copy
// here, as an empty text when any place will do.
void ClubsScreenController::onSearchBtn() {
    currentSearchParams = std::make_shared<GuildSearchParams>(*customSearchParams);
    currentSearchParams->location = selectedLocation == ClubLocations::any ? "" : selectedLocationCode();
    gotoJoinClub();
}
// Only the form starts afresh. currentSearchParams keeps its record, so leaving the page without
// searching shows the list by the earlier terms.
void ClubsScreenController::onResetBtn() {
    selectedLocation = ClubLocations::any;
    customSearchParams = usualSearch();
    gotoCustomSearch();
}

// --- the club's place

std::string ClubsScreenController::selectedLocationCode() const {
    // selectedLocation is an index into ClubLocations::codes, the same numbering that the rows of
    // the place list use.
    return ClubLocations::codes[std::size_t(selectedLocation)];
}
void ClubsScreenController::updateLocationImage() { showClubFlag(*searchingLocationImage, selectedLocationCode()); }
void ClubsScreenController::onSelectLocationBtn() {
    // The state is read now and captured by value, because by the time the player goes back
    // currentScreen will be the location page.
    const bool isSearch = currentScreen == ScreenState::customSearch;
    // gotoCreateClub fills the form again from guildSettings, so a name or description entered so
    // far would be lost if it weren't taken over before leaving.
    if (!isSearch) guildSettings = createClubSettingsController->settings();
    gotoLocationSelect(translate("guilds", "create.accept"),
                       [this, isSearch] { isSearch ? gotoCustomSearch() : gotoCreateClub(); });
}
// The entry for any place is left out, since a club's own place is being chosen. A code that isn't
// in the list falls back to the global entry.
void ClubsScreenController::pickLocation(const std::string& code) {
    isChangingGuildSetting = true;
    showFirstLocation = false;
    selectedLocation = ClubLocations::indexOf(code, ClubLocations::global);
    gotoLocationSelect(translate("common", "save"), {});
}
void ClubsScreenController::gotoLocationSelect(const std::string& confirmText, std::function<void()> back) {
    changeScreenState(ScreenState::location, "club-location", "club-location-desc", std::move(back));
    // The picker can be asked for from the clubs' menu, so changing the page alone isn't enough;
    // the screen that holds the page must be brought up too.
    clubHouseController->showClubsScreen();
    // Rows change only the temporary index. Leaving without accepting therefore keeps
    // selectedLocation as it was.
    tempSelectedLocation = selectedLocation;
    acceptBtnText->setText(confirmText);
    locationSearchInputField->setTextSilently("");
    updateLocationRows();
}
// Rebuilds all rows for each change of the search text or of the choice. Name and search text both
// go through plainLetters before they are compared, and an empty search text is found in every
// name, so it lists all places.
void ClubsScreenController::updateLocationRows() {
    const std::string wanted = plainLetters(locationSearchInputField->text());
    ClubLocationList::Data rows;
    for (int i = showFirstLocation ? ClubLocations::any : ClubLocations::global; i < int(ClubLocations::codes.size());
         ++i) {
        const std::string name = ClubLocations::nameOf(ClubLocations::codes[std::size_t(i)]);
        if (plainLetters(name).find(wanted) == std::string::npos) continue;
        auto& row = *rows.emplace_back(std::make_shared<ClubsLocationRowItemData>());
        row.locationIndex = i, row.translatedLocation = name;
        row.isSelected = i == tempSelectedLocation;
        row.select = [this](int index) {
            tempSelectedLocation = index;
            updateLocationRows();
        };
    }
    locationList->setData(std::move(rows));
}
void ClubsScreenController::onAcceptBtn() {
    selectedLocation = tempSelectedLocation;
    // The flag is cleared before the menu is called, so the choice counts as finished by then. The
    // menu can read the result from selectedLocationCode.
    if (std::exchange(isChangingGuildSetting, false)) return clubHouseController->menu().onClubScreenLocationSave();
    clubHouseController->back();  // to the page that asked
}

// --- to found a club

void ClubsScreenController::onCreateAClubClicked() {
    // Each new start drops the earlier draft: the first stock logo, if there is one, no picture of
    // the player's own, and a place guessed from the device's language, with the global entry as
    // fallback.
    auto& logos = stockClubLogos();
    selectedClubLogo = logos.empty() ? "" : logos.begin()->first;
    customClubLogoTexture = nullptr;
    guildSettings = {.minimumJoinDivisionId = 1, .stockLogoId = selectedClubLogo};
    selectedLocation = ClubLocations::indexOfLanguage(Device::current().language(), ClubLocations::global);
    gotoCreateClub();
}
void ClubsScreenController::gotoCreateClub() {
    isChangingGuildSetting = showFirstLocation = false;
    changeScreenState(ScreenState::create, "create-club", "create-club-desc", [this] { gotoWelcomeScreen(); });
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "create"}});
    const int cost = getService<GuildServiceApi>().getGuildCreateCost();
    const bool canComplete = getService<UserServiceApi>().getCurrency(CurrencyType::Premium) > cost;
    // The chosen place lives in selectedLocation and reaches the settings only here, which is why
    // accepting a place must lead back through this method.
    guildSettings.location = selectedLocationCode();
    createClubSettingsController->setCreateParams(guildSettings, createBtn.get(), std::nullopt, canComplete,
                                                  ClubLocations::nameOf(guildSettings.location), customClubLogoTexture,
                                                  "");
    createBtnText->setText(std::to_string(cost));
    updateLocationImage();
}

void ClubsScreenController::onCreateBtn() {
    // The check may first put warnings to the player and continue much later, so the settings are
    // read inside the continuation, and the screen is tested because it may be gone by then.
    createClubSettingsController->checkIfClubSettingsValid([self = Ref<ClubsScreenController>(this)] {
        if (!self) return;
        self->guildSettings = self->createClubSettingsController->settings();
        // Only a picture of the player's own has bytes; with a stock logo the club is created
        // without the extra notice.
        if (self->guildSettings.logoBytes.empty()) return self->createClub();
        openWindow(clubsPopupModal, {.titleText = translate("common", "alert"),
                                     .bodyText = translate("guilds", "change-image.review"),
                                     .positiveButtonText = translate("common", "ok"),
                                     .resolutionAction = [self](const CountryClubsPopupModal::Result&) {
                                         if (self) self->createClub();
                                     }});
    });
}
// The server is asked only after the spending has succeeded. isCreating covers just the request to
// the server, not the payment, and is cleared on success and on failure alike.
void ClubsScreenController::createClub() {
    const CurrencyPrice price{float(getService<GuildServiceApi>().getGuildCreateCost()), CurrencyType::Premium};
    spend(this, price, {.on = "club_creation", .type = "club_creation", .where = "clubs"})
        .then(this,
              [this] {
                  isCreating = true;
                  lockedWhile("CREATE_GUILD_LOCK", getService<GuildServiceApi>().createGuild(guildSettings))
                      .then(this,
                            [this](const std::string& id) {
                                selectedClubLogo.clear(), customClubLogoTexture = nullptr;
                                clubHouseController->gotoCongratsScreen(true, nullptr, id);
                            })
                      .catchError(this, [this](const Failure& failure) { dealWithCreateFailed(failure); })
                      .finally(this, [this] { isCreating = false; });
              })
        .orTold();
}

// The player may be in a club all the same: the answer was lost, or another club has let the player in meanwhile.
void ClubsScreenController::dealWithCreateFailed(const Failure& failure) {
    const std::string active = player().guildUserData->activeGuild;
    if (!active.empty())
        return clubHouseController->gotoCongratsScreen(!failure.as<ServiceApiException>(), nullptr, active);
    UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("guilds", "create-error.generic"));
}

void ClubsScreenController::gotoCongratsScreen(bool wasCreated, const GuildInfo& info) {
    changeScreenState(ScreenState::congrats, wasCreated ? "congrats-founded" : "congrats-joined", nullptr, {});
    graClubName->setText(info.name);
    graClubLogo->setImageUrl(info.logo).ifPossible();
    graEstDate->setText(shortDate(info.createdTime));
}
void ClubsScreenController::onGetStartedBtn() { clubHouseController->gotoClubHubScreen(); }

// --- the club's logo

void ClubsScreenController::onLogoDesignBtn() {
    guildSettings = createClubSettingsController->settings();
    // Picking a logo changes the members at once, before it is saved, so the way back carries the
    // earlier id and picture by value and restores them.
    gotoClubLogoSelect("", [this, logo = selectedClubLogo, picture = customClubLogoTexture] {
        selectedClubLogo = logo, customClubLogoTexture = picture;
        gotoCreateClub();
    });
}
// Starts from the choice the menu passes in, not from one left over here, and the flag makes
// saveClubSetting report to the menu instead of returning to the founding form.
void ClubsScreenController::pickLogo(const std::string& stockLogoId, const Texture2D& ownPicture,
                                     const std::string& currentUrl) {
    isChangingGuildSetting = true;
    selectedClubLogo = stockLogoId, customClubLogoTexture = ownPicture;
    gotoClubLogoSelect(currentUrl, {});
}
void ClubsScreenController::gotoClubLogoSelect(const std::string& currentUrl, std::function<void()> back) {
    changeScreenState(ScreenState::logoDesigner, "club-logo", "club-logo-desc", std::move(back));
    clubHouseController->showClubsScreen();
    // With a picture of the player's own, an empty id is passed, so the stock logo isn't offered
    // as the current choice.
    presetLogosList->show(stockClubLogos(), customClubLogoTexture ? "" : selectedClubLogo);
    showLogoPreview(currentUrl);
}
void ClubsScreenController::showLogoPreview(const std::string& currentUrl) {
    showClubLogo(*logoPreview, customClubLogoTexture, selectedClubLogo, currentUrl);
}
// The stock id and the player's own picture exclude each other: setting one clears the other here
// and in onCustomClubLogoBtn. The URL is empty because the new choice takes the place of the logo
// in use.
void ClubsScreenController::selectLogo(const std::string& logoId) {
    selectedClubLogo = logoId, customClubLogoTexture = nullptr;
    presetLogosList->select(logoId);
    showLogoPreview("");
}
void ClubsScreenController::onCustomClubLogoBtn() {
    clubCustomImagePicker->pickClubImage()
        .then(this,
              [this](const Texture2D& picture) {
                  customClubLogoTexture = picture;
                  selectedClubLogo.clear();
                  presetLogosList->select("");
                  showLogoPreview("");
              })
        .ifPossible();
}

void ClubsScreenController::onSaveBtn() {
    const auto& own = clubHouseController->guild();
    // The question matters only when the player's club already has a logo pending, which saving
    // would override. Someone founding a club has none and goes straight on.
    if (!own || own->pendingLogo.empty()) return saveClubSetting();
    askInClubs(this,
               {.titleText = translate("common", "alert"),
                .bodyText = translate("guilds", "override-pending-logo-body"),
                .positiveButtonText = translate("common", "ok"),
                .neutralButtonText = translate("common", "cancel")},
               CountryClubsPopupModal::Resolution::Positive, &ClubsScreenController::saveClubSetting);
}
void ClubsScreenController::saveClubSetting() {
    if (currentScreen != ScreenState::logoDesigner) return;  // sent away while a question was open
    if (std::exchange(isChangingGuildSetting, false)) return clubHouseController->menu().onClubScreenLogoSave();
    // Until this point the founding settings still hold the earlier logo. A stock choice gives an
    // id and no bytes; an own picture gives PNG bytes and an empty id.
    guildSettings.stockLogoId = selectedClubLogo;
    guildSettings.logoBytes = customClubLogoTexture ? encodePng(*customClubLogoTexture) : "";
    gotoCreateClub();
}

}
