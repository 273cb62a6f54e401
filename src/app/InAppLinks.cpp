/*
 * Leads players to the place that a link names. InAppLinks keeps a table from the first part of a
 * link to a function that opens the place: open() sends web pages to the device and the rest to
 * openInside(), which looks up the table. DeepLinkGuide handles the link that opened the game,
 * polling each frame until the player can be led away, and opens its two targets directly without
 * the table.
 */
#include "app/InAppLinks.h"

#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/store/StoreWindows.h"
#include "menu/DeepLinkingServiceApi.h"
#include "models/GameDataVocabulary.h"
#include "models/StoreSection.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Opens "store", or one of its sections with "store/coins".
static Promise<> openStore(const InAppLinks::Parts& link) {
    if (link.size() < 2) return loadWindow(storeScreen).then([](const Ref<UIView>&) {});
    // Has to stay a named local, since section points into it.
    const auto sections = storeInternalLinks();
    // Null for a section that does not exist. The store then opens at the daily clubs instead of
    // refusing the link.
    const StoreSection* section = sections.get(link[1]);
    return loadWindow(storeScreen, {.startingSection = section ? *section : StoreSection::DAILY_CLUBS})
        .then([](const Ref<UIView>&) {});
}

static Promise<> emptyLink() { return Promise<>::rejected(NonFatalException("Link is null or empty.")); }

// For players who have no way yet to get their account back.
static Promise<> manageAccount() {
    // An account tied to Facebook or Apple can be recovered already, so the link is refused.
    // Players on other networks go on to the account management.
    const auto network = getService<AuthServiceApi>().getActiveNetworkId();
    if (network == SNID::FACEBOOK || network == SNID::APPLE)
        return Promise<>::rejected(NonFatalException("The account is secured"));
    AnalyticsUtils::post("enter-menu", {{"MENU", "motd-message"}, {"WHAT", "ACCOUNT_SECURITY"}});
    AccountManagementController().doAccountManagement();
    return Promise<>::resolved();
}

InAppLinks::InAppLinks() {
    add("nosocial", {"nosocial", [](const Parts&) { return manageAccount(); }});
    addScreen("modes", modeSelectScreen);
    add("store", {"store", openStore});
}

void InAppLinks::addScreen(const std::string& firstPart, const char* path, std::optional<QSchoolUnlock> feature) {
    // The lock is checked each time the link is followed, not when the place is added, so a
    // feature unlocked meanwhile opens. A locked one counts as handled and resolves. Only the
    // pointer to the path is kept, so the text must outlive the table, as a literal does.
    add(firstPart, {firstPart, [path, feature](const Parts&) {
                        if (feature && !passesSchool(*feature)) return Promise<>::resolved();
                        return FlowManager::instance()->loadFrontEndScreen({path});
                    }});
}

Promise<> InAppLinks::open(const std::string& link) const {
    if (link.empty()) return emptyLink();
    // The first part of a web link keeps its colon, hence the comparison with "https:" and not
    // "https".
    const std::string first = partsOfLink(link).front();
    if (first != "https:" && first != "http:") return openInside(link);
    Device::current().openLink(link);
    return Promise<>::resolved();
}

// Whoever is led to a page leaves the windows that lay over the old one. When a link has opened another window over them,
// they stay.
static void leaveWindows(const Ref<UIView>& last) {
    if (last && UIManager::viewOn(LayerType::Popups) == last.get())
        UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews().ifPossible();
}

Promise<> InAppLinks::openInside(const std::string& link) const {
    if (link.empty()) return emptyLink();
    const Parts parts = partsOfLink(link);
    const Place* place = places.get(parts.front());
    if (!place) return Promise<>::rejected(NoSuchLink());
    // Remembered before the place opens. Afterwards it could not be told whether the window on top
    // is the old one or one that the link has just opened.
    const Ref<UIView> window = UIManager::viewOn(LayerType::Popups);
    Promise<> opened = Promise<>::resolved();
    // A place may throw or reject its promise. Both end up as a rejection here, so that the
    // handler below deals with them alike.
    try {
        opened = place->open(parts);
    } catch (...) {
        opened = Promise<>::rejected(Failure::current());
    }
    return opened.then(detached([window] { leaveWindows(window); }))
        .catchError(detached([link, name = place->name](const Failure& failure) {
            // Passed on unchanged so that callers can still recognise it. Other failures are
            // wrapped: "store/coins" gives "Unable to load store screen with the following link
            // 'store/coins'.", with the cause attached.
            if (failure.as<NoSuchLink>()) return Promise<>::rejected(failure);
            const std::string text = "Unable to load " + name + " screen with the following link '" + link + "'.";
            return Promise<>::rejected(NonFatalException(text, failure));
        }));
}

static constexpr const char *toMainMenu = "mainmenu", *toStore = "store", *toRewards = "rewards";

bool DeepLinkGuide::rewardRequested() const {
    const auto* links = serviceIfAny<DeepLinkingServiceApi>();
    return links && links->deepLinkDescriptionIfMatch(toRewards);
}

void DeepLinkGuide::follow() {
    auto* links = serviceIfAny<DeepLinkingServiceApi>();
    const auto link = links ? links->getDeepLinkDescription() : nullptr;
    // A level above 0 means that the link has been followed already. Other commands are left
    // untouched for the screens that know them.
    if (!link || link->level > 0 || (link->command != toMainMenu && link->command != toStore)) return;
    const auto isThere = [](LayerType type) { return UIManager::instance()->getUILayer(type)->getCurrentView(true); };
    if (isThere(LayerType::Gameplay)) return links->clearDeepLink();  // a player is not taken out of a game
    // Unlike the case above, the link is kept, so a later frame tries again once the start is over
    // and the popups are closed.
    if (!isReady || isThere(LayerType::Popups)) return;
    // Raised before the screen starts to load. Loading takes several frames, and the next call
    // would otherwise open it again.
    link->incrementLevel();
    auto lock = std::make_shared<InputLock>(DEEP_LINK_LOCK);
    const Promise<> opened = link->command == toStore ? loadWindow(storeScreen).then([](const Ref<UIView>&) {})
                                                      : FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
    // The failure is told first and the release comes after it, so that input does not stay locked
    // when the screen cannot be opened. The lambda shares ownership of the lock until then.
    opened.catchError(tellFailure).then(this, [lock] { lock->release(); });
}

}
