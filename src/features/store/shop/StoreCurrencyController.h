#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/StoreItemDefn.h"

namespace Game {

// A pack of coins or gems: its name and its picture. The card around it shows what it holds and costs.
class StoreCurrencyController : public Component {
public:
    void setItemDefn(const StoreItemDefn& item);
    static void describe(Fields<StoreCurrencyController>& f);

private:
    Ref<Label> itemName;  // hidden for a pack without a name
    Ref<WebImage> itemImage;
};

}
