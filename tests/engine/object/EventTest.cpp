#include <gtest/gtest.h>

#include "engine/object/Event.h"

using namespace engine;

TEST(Event, OneThatNeverComesKeepsNoListenersThatHaveGone) {
    Event<> never;
    Object screen;
    auto picture = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i) {
        never.subscribe(&screen, [picture] {});
        never.unsubscribe(&screen);
    }
    EXPECT_LE(picture.use_count(), 2);
}
