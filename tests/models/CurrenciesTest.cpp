/*
 * Walks through the currency types and the currency table, and names each entry that lacks a row,
 * an English text or a picture.
 */
#include "models/Currencies.h"

#include <gtest/gtest.h>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/interface/Pictures.h"
#include "features/store/RewardUtil.h"

using namespace Game;

// What a new row, or a new value of CurrencyType, can lack.
TEST(Currencies, EachHasItsRowItsTextsAndItsPictures) {
    World world;
    World::Scope scope(world);
    const auto texts = readJson<Map<std::string, std::string>>(*Folder(".").read("content/Data/Localization/en.lang"));
    const auto expectPicture = [&](const std::string& path) {
        EXPECT_TRUE(world.part<Pictures>().exists(path)) << path;
    };
    // RealMoney is the one value that may be without a row.
    for (auto& [name, value] : enumTable<CurrencyType>())
        EXPECT_TRUE(findCurrency(CurrencyType(value)) || name == "RealMoney") << name;
    for (const Currency& each : currencies()) {
        EXPECT_TRUE(texts.contains(std::string("base.") + each.name)) << each.name;
        if (each.missing) EXPECT_TRUE(texts.contains(std::string("common.") + each.missing)) << each.missing;
        // An empty name means that the currency has no such picture, so there is nothing to look
        // for.
        if (*each.picture) expectPicture(RewardUtil::pictureOf(each));
        // An inline icon needs two pictures, the plain one and one ending in "_disabled".
        for (const char* state : {"", "_disabled"})
            if (*each.icon) expectPicture(std::string("inline/") + each.icon + state);
    }
}
