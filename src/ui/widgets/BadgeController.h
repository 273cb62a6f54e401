#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIView.h"

namespace Game {

// The count on a button that tells how many things are new there. It stands on the Badge itself, which it shows and
// hides, and remembers on this device what the player has seen. Each kind derives from it, says what there is whenever
// that changes, and when the player has been there:
//
//     void StoreBadgeController::created() {
//         BadgeController::created();
//         hear<StoreUserItemsUpdatedEvent>(this, [this](auto&) { setAmountIfNeeded("StoreBadge", idsOfOffers()); });
//     }
//     void StoreBadgeController::handleOnViewDidShow(UIView& view) { if (is<StoreView>(view)) markSeen(true); }
class BadgeController : public Component {
public:
    void setAmount(int amount);  // hidden at 0
    // Shows how many of these, and of those told before, the player has not seen. Before he has ever seen any, how many
    // there are now.
    void setAmountIfNeeded(const std::string& playerPrefKey, const std::vector<std::string>& currentIds);
    void markSeen(bool setBadgeAmount);  // all that was told so far
    void setNew();                       // a dot, where there is nothing to count

    void created() override;
    static void describe(Fields<BadgeController>& f);

protected:
    // Of screens and popups.
    virtual void handleOnViewDidShow(UIView&) {}
    virtual void handleOnViewHide(UIView&) {}

private:
    std::string playerPrefKey;
    std::vector<std::string> toldIds;  // since it was created, each once
    Ref<Label> textField;
};

}
