#pragma once
#include "assets/WebImage.h"
#include "models/StoreItemDefn.h"

namespace Game {

// One thing in a special offer, as its card shows it.
struct OfferPart {
    enum class Ground { Plain, Coins, Gems, Rare, Epic, Gold, Platinum, Diamond };  // what it is painted on
    std::string name;
    std::string amount;      // "x12", or the tour of a bag; empty where the game does not know the thing
    std::string picture;     // a built-in one
    std::string pictureUrl;  // in its place
    std::string ballId;      // its picture comes with the ball
    Ground ground = Ground::Plain;
};
OfferPart partOf(const StoreItemDefn::ItemInfo& item);
void showPicture(const OfferPart& part, WebImage& image);
std::string partsText(const StoreItemDefn& offer);  // "2 Silver bag, 12 Dewdrop, 5,000 Coins"

// "store.virtualPack.2" has its texts and its picture under "store-virtualPack-2".
std::string dashed(std::string storeItemId);
std::string titleOf(const StoreItemDefn& item);  // its own one, or the text of its id; empty without either

// The text of that key when there is one.
std::string textOr(std::string_view file, const std::string& key, const std::string& otherwise);

std::string bagPicture(BagType type);
std::string pinBagPicture(BagType type);
std::string masteryPinPicture(const std::string& lockedMastery);  // the name of a tier; bronze without one
OfferPart::Ground groundOf(BagType type);
Color colorOf(OfferPart::Ground ground);  // fades into the card's own

}
