#pragma once
#include "features/store/StoreWindows.h"

namespace Game {

// What a bag may hold, before it is opened. The draw uses the same numbers.
struct BagContents {
    std::string ballId;                     // empty if chance decides which ball
    std::string ball, coins, gems;          // "25% for 3", "100 - 250"; empty if there is none
    std::optional<int> common, rare, epic;  // cards; none if it is not known
    bool arePins = false;                   // the cards are pins, not clubs
};

// What the player sees of a store item, or of one part of an offer, before buying it.
struct PurchaseContents {
    std::string name;     // the thing's name; empty if it needs no words
    std::string title;    // replaces the window's own title
    std::string body;     // hidden if it is empty
    std::string parts;    // for an offer with several things: what they are and how many
    std::string picture;  // a built-in one, also shown until another has loaded from the web
    std::string pictureUrl;
    bool isOfParts = false;  // an offer without a picture of its own: the things in it stand there
    bool isGift = false;     // it costs nothing
    std::optional<BagContents> inside;
};
PurchaseContents contentsOf(const ConfirmPurchaseLoadData& purchase);

// How much a pack of coins or gems holds, of its own currency; 0 for anything else.
std::int64_t amountIn(const StoreItemDefn& item);

}
