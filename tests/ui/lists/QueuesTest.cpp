/*
 * Pins the order two queues keep when items leave from the middle, and what they do when empty.
 */
#include <gtest/gtest.h>

#include "ui/lists/Queue.h"
#include "ui/repertoire/SortableQueue.h"

using namespace Game;

TEST(Queues, KeepTheirOrder) {
    SortableQueue<int> sortable;
    // Empty, this queue gives a default value on Peek and throws on Dequeue; SpecialQueue below
    // throws on Peek as well.
    EXPECT_EQ(sortable.Peek(), 0);
    EXPECT_THROW(sortable.Dequeue(), std::out_of_range);
    for (int number : {3, 1, 3, 2}) sortable.Enqueue(number);
    EXPECT_TRUE(sortable.Remove(3));
    EXPECT_EQ(std::vector(sortable.begin(), sortable.end()), (std::vector{1, 3, 2}));
    sortable.Sort(std::greater());
    // The order is not kept up after Sort: 9 goes behind 3, 2, 1 although it is the greatest.
    sortable.Enqueue(9);
    EXPECT_EQ(sortable.Dequeue(), 3);
    EXPECT_EQ(std::vector(sortable.begin(), sortable.end()), (std::vector{2, 1, 9}));
    EXPECT_THROW(sortable.Sort(2, 5, std::less()), std::out_of_range);

    SpecialQueue<std::string> special;
    EXPECT_THROW(special.Peek(), std::out_of_range);
    EXPECT_THROW(special.PeekLast(), std::out_of_range);
    for (auto name : {"a", "b", "a", "c"}) special.Enqueue(name);
    EXPECT_TRUE(special.Remove("c"));
    // The first a goes, leaving b, a; taking the last would have left a, b.
    EXPECT_TRUE(special.Remove("a"));
    EXPECT_FALSE(special.Remove("x"));
    EXPECT_EQ(special.PeekLast(), "a");
    EXPECT_EQ(special.Dequeue(), "b");
    EXPECT_EQ(special.Count(), 1u);
}
