#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIView.h"

namespace Game {

// The number on a button that tells how many new things there are. It stands on the Badge, which it shows and hides,
// and remembers on this device what the player has seen. Each kind of badge derives from it. It reports the ids of its
// items whenever they change, and when the player has seen them:
//
//     void StoreBadgeController::created() {
//         BadgeController::created();
//         hear<StoreUserItemsUpdatedEvent>(this, [this](auto&) { setAmountIfNeeded("StoreBadge", idsOfOffers()); });
//     }
//     void StoreBadgeController::handleOnViewDidShow(UIView& view) { if (is<StoreView>(view)) markSeen(true); }
class BadgeController : public Component {
public:
    void setAmount(int amount);  // hidden at 0
    // Shows how many of these ids, and of those reported before, the player has not seen. If the player has never seen
    // any, it shows how many there are now.
    void setAmountIfNeeded(const std::string& playerPrefKey, const std::vector<std::string>& currentIds);
    void markSeen(bool setBadgeAmount);  // marks all ids that were reported so far
    void setNew();                       // a dot, for things that cannot be counted

    void created() override;
    static void describe(Fields<BadgeController>& f);

protected:
    // Called for screens and popups.
    virtual void handleOnViewDidShow(UIView&) {}
    virtual void handleOnViewHide(UIView&) {}

private:
    std::string playerPrefKey;
    std::vector<std::string> toldIds;  // reported since it was created, each once
    Ref<Label> textField;
};

}
