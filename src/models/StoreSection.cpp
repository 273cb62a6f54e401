/*
 * Maps the names used for item types and for links to the sections of the store. The two sets of
 * names are separate.
 */
#include "models/StoreSection.h"

namespace Game {

StoreSection getStoreScreenSectionFromItemType(std::string_view type) {
    // Built once, on the first call. Both kinds of pin pack share a section.
    static const Map<std::string, StoreSection> sections{
        {"dailyClub", StoreSection::DAILY_CLUBS}, {"clubPack", StoreSection::BAGS},
        {"ballPack", StoreSection::BALLS},        {"premiumPack", StoreSection::PREMIUM},
        {"virtualPack", StoreSection::COINS},     {"pinPack", StoreSection::PINS},
        {"masteryPinPack", StoreSection::PINS}};
    // Unknown types, and those in different case, land among the special offers.
    return sections.valueOr(std::string(type), StoreSection::SPECIAL_OFFER);
}

// Builds a new map on each call.
Map<std::string, StoreSection> storeInternalLinks() {
    return {{"daily_clubs", StoreSection::DAILY_CLUBS},
            {"bags", StoreSection::BAGS},
            {"balls", StoreSection::BALLS},
            {"premium", StoreSection::PREMIUM},
            {"coins", StoreSection::COINS},
            {"special_offer", StoreSection::SPECIAL_OFFER},
            {"crestal_pass", StoreSection::CRESTAL_PASS},
            {"pins", StoreSection::PINS}};
}

}
