#include "engine/object/OrderedMap.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace engine;

namespace {
struct Key {
    int number = 0;
    friend bool operator==(const Key&, const Key&) = default;
};
int hashes = 0;
}
template <>
struct std::hash<Key> {
    std::size_t operator()(const Key& key) const { return ++hashes, std::size_t(key.number); }
};

TEST(OrderedMap, ErasingLeavesTheIndexInPlace) {
    OrderedMap<Key, int> map;
    for (int i = 0; i < 1024; ++i) map[{i}] = i;
    hashes = 0;
    for (int i = 0; i < 256; ++i) map.erase(map.begin()->first);
    EXPECT_LT(hashes, 256 * 8);
}

TEST(OrderedMap, KeepsItsOrderAndFindsAllAfterAnyChanges) {
    std::mt19937 random(3);
    for (int round = 0; round < 200; ++round) {
        OrderedMap<int, int> map;
        std::vector<std::pair<int, int>> expected;
        for (int change = 0; change < 60; ++change) {
            int key = int(random() % 24), chance = int(random() % 20);
            if (chance == 0) {
                auto isGone = [key](auto& each) { return each.first % 3 == key % 3; };
                EXPECT_EQ(map.eraseIf(isGone), std::erase_if(expected, isGone));
            } else if (chance < 8) {
                EXPECT_EQ(map.erase(key), std::erase_if(expected, [key](auto& each) { return each.first == key; }));
            } else if (!map.contains(key)) {
                map[key] = change, expected.emplace_back(key, change);
            }
            ASSERT_TRUE(std::ranges::equal(map, expected));
            for (auto& [each, value] : expected) ASSERT_EQ(map.at(each), value);
        }
    }
}
