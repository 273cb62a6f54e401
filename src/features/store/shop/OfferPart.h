#pragma once
#include "assets/WebImage.h"
#include "models/StoreItemDefn.h"

namespace Game {

// One thing in a special offer, as its card shows it.
struct OfferPart {
    enum class Ground { Plain, Coins, Gems, Rare, Epic, Gold, Platinum, Diamond };  // how its card is painted
    std::string name;
    std::string amount;      // "x12", or the tour of a bag; empty if the game does not know the thing
    std::string picture;     // a built-in one
    std::string pictureUrl;  // used instead, if there is one
    std::string ballId;      // the ball's own picture is used
    Ground ground = Ground::Plain;
};
const Currency* currencyOf(StoreItemDefn::ItemType type);  // null for other things
OfferPart partOf(const StoreItemDefn::ItemInfo& item);
void showPicture(const OfferPart& part, WebImage& image);
std::string partsText(const StoreItemDefn& offer);  // "2 Silver bag, 12 Dewdrop, 5,000 Coins"

// Texts and picture of "store.virtualPack.2" are found under "store-virtualPack-2".
std::string dashed(std::string storeItemId);
std::string titleOf(const StoreItemDefn& item);  // its own title, or the text for its id; empty without either

std::string masteryPinPicture(const std::string& lockedMastery);  // the name of a tier; without one, the player's own
OfferPart::Ground groundOf(BagType type);
OfferPart::Ground groundOf(CardType rarity);
Color colorOf(OfferPart::Ground ground);  // it fades into the card's own colour

}
