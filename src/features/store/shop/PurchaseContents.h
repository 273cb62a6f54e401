#pragma once
#include "features/store/ConfirmPurchase.h"

namespace Game {

// What is in a bag before it is opened. The draw goes by the same numbers.
struct BagContents {
    std::string ballId;                     // empty where chance decides, too
    std::string ball, coins, gems;          // "25% for 3", "100 - 250"; "---" where there is none
    std::optional<int> common, rare, epic;  // cards; none where nobody can say
    bool hasCards = true;
    bool arePins = false;  // the cards, which are clubs otherwise
};

// What the player sees of a store item, or of one part of an offer, before he buys it.
struct PurchaseContents {
    std::string name;     // what the thing is called; empty for what needs no words
    std::string title;    // in place of the window's own
    std::string body;     // hidden when it is empty
    std::string parts;    // of an offer with several things: what and how many
    std::string picture;  // a built-in one; also until another comes from the web
    std::string pictureUrl;
    std::optional<BagContents> inside;
};
PurchaseContents contentsOf(const ConfirmPurchaseLoadData& purchase);

// What a pack of coins or gems holds; 0 for all else.
std::int64_t amountIn(const StoreItemDefn& item);

}
