/*
 * Turns the store's items into rows of one scrolling list and moves that list to the section a
 * player asks for. Loading and the events just store data and set isOld. The next update then
 * rebuilds once through updateItems, which goes from offer states to shelves, to the rotation of
 * offers, to rows, and last exchanges the rows in place. Tabs, deep links and a requested starting
 * section all end in gotoSection, whose promise in scrolling keeps followScrolling quiet until the
 * movement is over. The stage allows rebuilding between afterLoad and dismiss only.
 */
#include "features/store/shop/StoreScreenController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "menu/DeepLinkingServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/localization/LocManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<StoreScreenController> storeScreenClass("StoreScreenController");

const ViewExample storeScreenExample(storeScreen);

// Seven items make three rows, of 3, 3 and 1.
constexpr std::size_t itemsInRow = 3;
constexpr float offerHeight = 664;  // units, if there is only one offer
constexpr float aboveHead = 12;     // units of turf above the section that a tab leads to: less than between two cards
constexpr float scrollTime = 0.5f;  // seconds
constexpr Seconds belowFadeTime = 0.2s;
constexpr int usualRotationPause = 24;  // hours until the rotation of special offers begins again
// A section counts as seen when it has come up this far in the window.
constexpr float seenFrom = 0.4f;

// The sections of each tab. It leads to the first of them that exists.
const std::vector<StoreSection> sectionsOfTab[] = {
    {StoreSection::SPECIAL_OFFER, StoreSection::CRESTAL_PASS},
    {StoreSection::DAILY_CLUBS, StoreSection::BAGS},
    {StoreSection::BALLS, StoreSection::PINS},
    {StoreSection::PREMIUM, StoreSection::COINS},
};
// A section that no tab lists counts for the first tab. BAGS, for example, is in the second list
// and gives 1.
int tabOf(StoreSection section) {
    for (int tab = 0; tab < int(std::size(sectionsOfTab)); ++tab)
        if (std::ranges::count(sectionsOfTab[tab], section)) return tab;
    return 0;
}

// An unknown word leads to the special offers, so a link with a misspelt parameter still opens
// somewhere.
StoreSection sectionOfDeepLink(const std::string& parameter) {
    static const Map<std::string, StoreSection> sections{{"clubs", StoreSection::DAILY_CLUBS},
                                                         {"bags", StoreSection::BAGS},
                                                         {"balls", StoreSection::BALLS},
                                                         {"cash", StoreSection::PREMIUM},
                                                         {"coins", StoreSection::COINS},
                                                         {"deals", StoreSection::SPECIAL_OFFER},
                                                         {"crestal_pass", StoreSection::CRESTAL_PASS},
                                                         {"pins", StoreSection::PINS}};
    const StoreSection* section = sections.get(parameter);
    return section ? *section : StoreSection::SPECIAL_OFFER;
}

// Without cached game data there is no pause at all, which differs from data that lack the
// setting: those give the usual 24 hours.
std::optional<Duration> rotationPause() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!gameData) return std::nullopt;
    return std::chrono::hours(numberSetting(gameData, "specialOfferPriorityResetCooldownInHours", usualRotationPause));
}

}

void StoreScreenController::describe(Fields<StoreScreenController>& f) {
    using S = StoreScreenController;
    f.inherit<UIScreen>();
    f("list", &S::list), f("top", &S::top), f("tabs", &S::tabs);
    f.method("showTab", &S::showTab);
}

// --- life

void StoreScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    loadData = data.shared<LoadData>();
    // An empty list is ignored, so the items already on show stay. The rows are not built here:
    // several events within a frame cost one rebuild.
    hear<StoreUserItemsUpdatedEvent>(this, [this](const StoreUserItemsUpdatedEvent& event) {
        if (event.storeItems.empty()) return;
        storeItems = event.storeItems;
        isOld = true;
    });
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { isOld = true; });
    hear<UserRewardSeasonDataUpdatedEvent>(this, [this](const UserRewardSeasonDataUpdatedEvent&) { isOld = true; });
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { isOld = true; });
    storeItems = getService<StoreServiceApi>().getStoreItems();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void StoreScreenController::afterLoad() {
    UIScreen::afterLoad();
    // The rotation has to begin before updateItems, which asks it to choose an offer. The stage
    // has to be Open by then too, or updateItems returns at once.
    rotation.begin(*player().clientSettings, TimeUtil::now(), rotationPause());
    stage = Stage::Open;
    updateItems();
}

// The screen below cannot be seen, so it is not drawn meanwhile.
void StoreScreenController::didShow() {
    UIScreen::didShow();
    screenBelow = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
    if (screenBelow && screenBelow->canvasGroup) screenBelow->canvasGroup->setAlpha(0);
    // Load data bring their own starting section, so a waiting deep link is left alone then.
    if (!loadData) processDeepLink();
}
void StoreScreenController::beginHide() {
    UIScreen::beginHide();
    // Taking the pointer out keeps destroyed from setting the full alpha at once, which would cut
    // this fade short.
    if (const auto below = std::exchange(screenBelow, nullptr); below && below->canvasGroup)
        below->canvasGroup->fadeTo(1, belowFadeTime);
}

void StoreScreenController::dismiss() {
    // Set first, so that no event that arrives during the closing rebuilds the list.
    stage = Stage::Leaving;
    UIScreen::dismiss();
}
void StoreScreenController::destroyed() {
    // Still set only if the screen goes away without beginHide. The screen below would stay
    // invisible otherwise.
    if (screenBelow && screenBelow->canvasGroup) screenBelow->canvasGroup->setAlpha(1);
    UIScreen::destroyed();
}

void StoreScreenController::closed() {
    // The promise is taken out of the load data, so it is answered once at most. One that is no
    // longer pending is left as it is.
    const auto promise = loadData ? std::exchange(loadData->purchasePromise, std::nullopt) : std::nullopt;
    if (!promise || !promise->isPending()) return;
    if (purchasedItem)
        promise->resolve(purchasedItem);
    else
        promise->reject(NonFatalException("we didn't buy the item needed."));
}

void StoreScreenController::update() {
    // The rebuild comes first, so that followScrolling looks at the new rows.
    if (isOld) updateItems();
    followScrolling();
}

// --- what it shows

void StoreScreenController::updateItems() {
    // isOld is not cleared on this way out, so a mark made too early is tried again in each frame
    // until the screen is open and has items.
    if (stage != Stage::Open || storeItems.empty()) return;
    isOld = false;
    const Instant now = TimeUtil::now();
    // Must come before shelvesOf, which reads the hidden flags and end times that this sets.
    applyOfferStates(storeItems, player(), now);
    auto shelves = shelvesOf(storeItems, getService<StoreServiceApi>().getForceShowHiddenListItems(), player(), now);
    if (!shelves.empty() && shelves[0].section == StoreSection::SPECIAL_OFFER) {
        const StoreItems& offers = shelves[0].items;
        turnOffers(offers);
        for (const StoreItem& offer : offers) offer->metadata->bagType = BagType::special;
        // Only the list of shelves loses the offers, and only for this rebuild. When another offer
        // comes first, the section is back. The reference offers is dead after the erase.
        if (offers[0]->storeItemId == offerWithoutPicture) shelves.erase(shelves.begin());
    }
    exchangeRows(rowsOf(shelves));
    // Counted after turnOffers, which takes 0 as the sign of this screen's first build.
    ++numberOfUpdates;
    // Tried after each rebuild until gotoSection finds the section and clears the wish. The
    // section may thus appear later than the screen.
    if (loadData && loadData->startingSection) goTo(*loadData->startingSection);
}

// Another offer comes first with each start of the game. The account remembers which one it was.
void StoreScreenController::turnOffers(const StoreItems& offers) {
    const auto& settings = player().clientSettings;
    // True just for the first build of the first store screen that was loaded. Later rebuilds and
    // later visits count as Later.
    const bool isFirst = numberOfUpdates == 0 && UIManager::instance()->getLayerLoadQuantity(path) <= 1;
    using enum OfferRotation::Opening;
    rotation.choose(*settings, offers, isFirst ? FirstOfThisStart : Later);
    // Settings are sent only when the rotation reports a change, not with every rebuild.
    if (rotation.takeChange(*settings)) getService<UserServiceApi>().updateClientSettings(settings);
}

// Each shelf gives its head first, then its content. headOf relies on this order. A shelf of seven
// balls becomes a head and three rows of items.
std::vector<std::shared_ptr<StoreRowData>> StoreScreenController::rowsOf(const std::vector<StoreShelf>& shelves) const {
    std::vector<std::shared_ptr<StoreRowData>> rows;
    for (const StoreShelf& shelf : shelves) {
        rows.push_back(std::make_shared<StoreRowData>("SectionHead", shelf));
        if (shelf.section == StoreSection::SPECIAL_OFFER) {
            rows.push_back(std::make_shared<StoreRowData>("OffersRow", shelf));
            if (shelf.items.size() == 1) rows.back()->setSize(offerHeight);
            continue;
        }
        if (shelf.section == StoreSection::CRESTAL_PASS) {
            rows.push_back(std::make_shared<StoreRowData>("SeasonRow", shelf));
            continue;
        }
        for (std::size_t i = 0; i < shelf.items.size(); i += itemsInRow) {
            // The copy keeps the section, so that a row in the middle of a shelf still tells which
            // tab it belongs to. Only its items are cut down.
            StoreShelf part = shelf;
            const auto first = shelf.items.begin() + std::ptrdiff_t(i);
            // The last row takes what is left: with 7 items and i at 6, min(3, 1) gives 1.
            part.items.assign(first, first + std::ptrdiff_t(std::min(itemsInRow, shelf.items.size() - i)));
            rows.push_back(std::make_shared<StoreRowData>("ItemsRow", part));
        }
    }
    return rows;
}

// The row that the player looks at keeps its place, whatever appears or disappears above it.
void StoreScreenController::exchangeRows(std::vector<std::shared_ptr<StoreRowData>> rows) {
    // The offset, the positions and the height of top are read below, so the layout has to be up
    // to date.
    Element::of(node())->layOutNow();
    const float offset = list->rectTransform().anchoredPosition().y;
    // At the very top no row is held, so a section that appears there comes into view instead of
    // pushing the list down.
    const StoreRowData* seen = offset > 0 ? rowAt(offset) : nullptr;
    // Copied now, because the old row may be gone after setData. For the same reason stays holds a
    // share of the new row before rows is moved away.
    const float place = seen ? seen->position : 0;
    const auto same = std::ranges::find_if(rows, [&](auto& row) { return seen && row->isSamePlace(*seen); });
    const auto stays = same == rows.end() ? nullptr : *same;
    list->listPadding.top = top->node().children().empty() ? 0 : top->height() + list->spacing;
    list->setData(std::move(rows));
    list->UpdateItems();
    // If the row stood at 1200 and now stands at 1500, the content shifts by 300 and the player
    // sees no jump.
    if (stays && stays->position != place) list->scrollRect()->shiftContent({0, stays->position - place});
}

// Finds the first row that ends below the offset, so a gap between rows counts for the row after
// it. With rows from 0 to 100 and from 112 to 400, an offset of 105 gives the second. Beyond the
// last row there is none. The pointer is good only until the rows are exchanged.
const StoreRowData* StoreScreenController::rowAt(float offset) const {
    const auto& rows = list->getData();
    const auto after = std::ranges::find_if(rows, [&](auto& row) { return row->position + row->size() > offset; });
    return after == rows.end() ? nullptr : after->get();
}

const StoreRowData* StoreScreenController::headOf(StoreSection section) const {
    for (auto& row : list->getData())
        if (row->shelf.section == section) return row.get();
    return nullptr;
}

// --- the way to a section

Promise<> StoreScreenController::gotoSection(StoreSection section, Scrolling how) {
    const StoreRowData* head = headOf(section);
    if (!head) return Promise<>::rejected(NonFatalException("Unable to find store section."));
    // Cleared only once the section is found. If it stayed, every rebuild would pull the player
    // back here.
    if (loadData) loadData->startingSection.reset();
    tabs->select(tabOf(section));
    // What stands above the list belongs to the first tab, which shows it as well.
    const bool isFirst = head == list->getData().front().get() && tabOf(section) == 0;
    // A head at 900 is scrolled to 888. The promise is kept so that the tabs passed on the way are
    // not marked.
    scrolling = list->verticalScrollTo(isFirst ? 0 : head->position - aboveHead, how, scrollTime);
    return scrolling;
}

// Expects an index into sectionsOfTab, 0 to 3. If a tab has no section now, nothing moves, except
// that the first tab still leads to the top.
void StoreScreenController::showTab(int tab) {
    for (StoreSection section : sectionsOfTab[tab])
        if (headOf(section)) return goTo(section);
    if (tab == 0) scrolling = list->verticalScrollTo(0, Scrolling::Smoothly, scrollTime);
}

// Marks the tab of the section that the player looks at. At the end of the list that is the last tab, even if its
// section cannot come up far enough.
void StoreScreenController::followScrolling() {
    const ScrollView* view = list->scrollRect();
    if (!view || scrolling.isPending() || list->getData().empty()) return;
    if (!view->isDragged() && view->velocity() == Vec2(0)) return;  // the tab that was pressed stays marked
    const float offset = list->rectTransform().anchoredPosition().y, window = view->window().height();
    // One unit of tolerance for rounding: with 3000 units of content and a window of 800, an
    // offset of 2199 is already the end.
    const bool isAtEnd = offset + window >= list->rectTransform().height() - 1;
    // With an offset of 1000 and a window of 800, the row at 1320 decides.
    const StoreRowData* seen = isAtEnd ? list->getData().back().get() : rowAt(offset + window * seenFrom);
    const int tab = seen ? tabOf(seen->shelf.section) : 0;
    if (tabs->selected() != tab) tabs->select(tab);
}

void StoreScreenController::processDeepLink() {
    auto* links = serviceIfAny<DeepLinkingServiceApi>();
    const auto link = links ? links->deepLinkDescriptionIfMatch("store") : nullptr;
    if (!link) return;
    if (!link->parameters.empty()) goTo(sectionOfDeepLink(link->parameters[0]));
    // Cleared even if it named no section, so that the next opening does not follow it again.
    links->clearDeepLink();
}

// --- special offers

int StoreScreenController::firstOffer(const StoreItems& offers) {
    // An offer that is no longer in the list gives the first place.
    const auto placeOf = [&](const std::string& id) {
        const auto found = std::ranges::find(offers, id, &StoreItemDefn::storeItemId);
        return found == offers.end() ? 0 : int(found - offers.begin());
    };
    // What the player turned to goes before what the caller asked for, and that before what the
    // account remembers. The index may be too large after a rebuild: 4 among three offers gives 0.
    if (seenOffer >= 0) return seenOffer < int(offers.size()) ? seenOffer : 0;
    if (loadData && !loadData->startingSpecialSection.empty()) return placeOf(loadData->startingSpecialSection);
    return placeOf(player().clientSettings->previousPrioritizedSpecialOfferId);
}

void StoreScreenController::offerPictureFailed(const StoreItem& offer) {
    const StoreRowData* offers = headOf(StoreSection::SPECIAL_OFFER);
    // Only a failure of the first offer hides the section. The offers may also have changed since
    // the picture was requested, hence the comparison by id.
    if (!offers || offers->shelf.items[0]->storeItemId != offer->storeItemId) return;
    offerWithoutPicture = offer->storeItemId;
    isOld = true;
}

}
