/*
 * Counts the item ids that are not in a list kept in the preferences, and shows the count on a
 * label or hides the node at zero. A derived badge reports its ids, which are gathered in memory
 * and compared with that list; marking them as seen stores the gathered ids. The first report sets
 * the key, so marking does nothing before it. Screens and popups that show or hide reach the
 * derived class through two virtual handlers.
 */
#include "ui/widgets/BadgeController.h"

#include "account/UserServiceApi.h"
#include "core/text/NumberExtensions.h"
#include "engine/describe/Json.h"
#include "engine/files/Preferences.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BadgeController> badgeControllerClass("BadgeController");

void BadgeController::describe(Fields<BadgeController>&) {}

void BadgeController::created() {
    textField = node().findBelow<Label>(Inactive::Include);
    setAmount(0);
    const auto* interface = UIManager::instance();
    if (!interface) return;  // in a preview
    for (LayerType type : {LayerType::Screen, LayerType::Popups}) {
        UILayer* layer = interface->getUILayer(type);
        if (!layer) continue;
        layer->onViewDidShow.subscribe(this, [this](UIView* view) { handleOnViewDidShow(*view); });
        layer->onViewHide.subscribe(this, [this](UIView* view) { handleOnViewHide(*view); });
    }
}

void BadgeController::setAmount(int amount) {
    node().setActive(amount > 0);
    // 99 is written as it is, 100 becomes "99+". At zero the old text stays on the hidden node.
    if (textField && amount > 0) textField->setText(amount > 99 ? "99+" : std::to_string(amount));
}

void BadgeController::setNew() {
    node().setActive(true);
    if (textField) textField->setText("");
}

void BadgeController::setAmountIfNeeded(const std::string& key, const std::vector<std::string>& currentIds) {
    playerPrefKey = key + "." + player().id;  // each account of this device has its own news
    for (auto& id : currentIds)
        if (std::ranges::find(toldIds, id) == toldIds.end()) toldIds.push_back(id);
    using Ids = std::vector<std::string>;
    const Ids seen = world().part<Preferences>().record<Ids>(playerPrefKey).value_or(Ids());
    // For a badge whose items are never marked as seen, only the current ones count.
    if (seen.empty()) return setAmount(int(currentIds.size()));
    // With a, b and c reported and a and b stored, the badge shows 1.
    setAmount(int(std::ranges::count_if(toldIds, [&](auto& id) { return std::ranges::find(seen, id) == seen.end(); })));
}

void BadgeController::markSeen(bool setBadgeAmount) {
    if (playerPrefKey.empty()) return;  // no ids have been reported yet
    auto& preferences = world().part<Preferences>();
    // Replaces the stored list and does not add to it.
    preferences.set(playerPrefKey, writeJson(toldIds));
    preferences.save();
    if (setBadgeAmount) setAmount(0);
}

}
