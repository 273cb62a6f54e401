/*
 * Tests the small building blocks: intervals, a heap, a growing array of positions and two kinds
 * of state machine. FSM asks a subclass for the next state and keeps the state in a separate
 * Stateful object, while FSMObject looks up callbacks in a table and passes them a shared context.
 * Both machines are checked through a log of what they enter and leave.
 */
#include <gtest/gtest.h>

#include "core/repertoire/Containers.h"
#include "core/repertoire/FSM.h"
#include "core/repertoire/FSMObject.h"

using namespace Tarnwick;

TEST(Interval, BoundsAndTheirEdges) {
    using Range = Interval<int>;
    Range ten = Range::Create(0, 10), open = Range::CreateNoBounds(), later = Range::CreateLowerBound(5);
    // The lower bound belongs to the range and the upper one does not.
    EXPECT_TRUE(ten.IsInRange(0) && !ten.IsInRange(10) && open.IsInRange(99));
    // Clamp, however, may return the upper bound itself: 12 becomes 10 and -3 becomes 0.
    EXPECT_EQ(ten.Clamp(12) + ten.Clamp(-3), 10);
    struct Case {
        Range a, b;
        std::string merged;
    };
    // Ranges that only touch, such as [0, 10] and [10, 20], can be merged, and an empty one inside
    // changes nothing. Each pair is tried both ways round.
    for (auto& [a, b, merged] : {Case{ten, Range::Create(10, 20), "[0, 20]"},
                                 {ten, later, "[0, +Inf]"},
                                 {ten, Range::Create(5, 5), "[0, 10]"},
                                 {Range::CreateUpperBound(7), ten, "[-Inf, 10]"}}) {
        EXPECT_EQ(Range::Merge(a, b).ToString(), merged);
        EXPECT_EQ(Range::Merge(b, a).ToString(), merged);
    }
    // Between 10 and 11 there is a gap, which one range could not express.
    EXPECT_THROW(Range::Merge(ten, Range::Create(11, 12)), std::invalid_argument);
    EXPECT_THROW(Range::Merge(open, open), std::invalid_argument);
}

TEST(BinaryHeap, GivesTheLowestAfterAnyChange) {
    BinaryHeap<int> heap;
    EXPECT_THROW(heap.Pop(), std::out_of_range);
    for (int each : {5, 3, 8, 1, 9}) heap.Push(each);
    // The lowest value sits at index 0. Raising it to 7 must let 3 move up in its place.
    heap.Replace(0, 7);  // was 1
    EXPECT_EQ(heap.Peek(), 3);
    heap.Insert(2, 1);
    // Six values less the lowest leave the five that are counted below.
    heap.RemoveAt(0);
    std::vector<int> rest;
    while (heap.Count()) rest.push_back(heap.Pop());
    EXPECT_EQ(rest.size(), 5u);
    EXPECT_TRUE(std::ranges::is_sorted(rest));
}

TEST(BlockArrayAllocator, GrowsUntilItFits) {
    Game::BlockArrayAllocator<int> points;
    // Writing at index 9 makes all positions up to it count as used, hence 10.
    points.set(9, 4);
    EXPECT_EQ(points.getNumUsedPositions(), 10);
    using enum Game::BlockArrayAllocator<int>::Content;
    // The room grows to a power of two that fits: 300 gives 512 and 5000 gives 8192.
    points.resize(300, Copied);
    EXPECT_EQ(points.getPositions().size(), 512u);
    EXPECT_EQ(points[9], 4);
    points.resize(5000, Copied);  // more than double
    EXPECT_EQ(points.getPositions().size(), 8192u);
    EXPECT_EQ(points.getNumUsedPositions(), 10);
    // Asking for less than there is drops the used positions, even with Copied.
    points.resize(100, Copied);
    EXPECT_EQ(points.getNumUsedPositions(), 0);
}

namespace {

struct Door : Game::Stateful<char> {
    std::optional<char> state;
    std::optional<char> getState() const override { return state; }
    void setState(const char& next) override { state = next; }
};

// "AB" goes from A to B; '*' at the end works for ever.
struct Path : Game::FSM<char> {
    Path(Door& door, std::string way) : FSM(door), way(std::move(way)) {}
    // With "A*" the last character is '*', which is never a state, so that path has no final
    // state.
    bool isFinal(const char& state) const override { return state == way.back(); }
    char getInitialState() override { return way[0]; }
    void onEnter(const char& state) override { log += {'+', state}; }
    void onExit(const char& state) override { log += {'-', state}; }
    // The second value is the next state, and the first asks for another update although the state
    // stays. From A, "ABC" gives {false, B} and "A*" gives {true, A}. Since find() takes the first
    // match, a letter may occur only once in the way.
    Game::Pair<bool, char> updateState(const char& state) override {
        ++steps;
        std::size_t next = way.find(state) + 1;
        return next < way.size() && way[next] != '*' ? Game::Pair{false, way[next]}
                                                     : Game::Pair{next < way.size(), state};
    }
    std::string way, log;
    int steps = 0;
};
}

TEST(FSM, GoesOnUntilNothingChanges) {
    Door a, b;
    Path path(a, "ABC"), busy(b, "A*");
    EXPECT_TRUE(path.process());
    EXPECT_EQ(path.log, "+A-A+B-B+C");
    // In its final state the machine has nothing left to change, and reports that.
    EXPECT_FALSE(path.process());
    EXPECT_TRUE(busy.start());
    EXPECT_TRUE(busy.process());
    // A state that keeps asking for more is cut off after 100 updates, so process() returns.
    EXPECT_EQ(busy.steps, 100);
}

TEST(FSM, ATableOfStates) {
    std::string log;
    FSMObject<std::string, int> machine(log);
    auto note = [](std::string text) { return [text](std::string& log) { log += text; }; };
    machine.AddState({1, note("in1 "), note("do1 "), nullptr, note("out1 ")});
    machine.AddState({2, note("in2 "), nullptr, nullptr, note("out2 ")});
    // A state can be added only once.
    EXPECT_THROW(machine.AddState({2}), std::invalid_argument);
    machine.SetState(1);
    machine.Update();
    machine.SetState(2);
    EXPECT_EQ(machine.PrevState(), 1);
    machine.Update();
    machine.SetState(machine.PrevState());
    EXPECT_EQ(machine.State(), 1);
    // Nobody added state 3: the machine still leaves state 1 and then stands at 0.
    machine.SetState(3);
    EXPECT_EQ(machine.State(), 0);
    EXPECT_EQ(log, "in1 do1 out1 in2 out2 in1 out1 ");
    // The way out of state 4 asks for state 2 while the change to 1 is under way. The outer change
    // has the last word.
    machine.AddState({4, nullptr, nullptr, nullptr, [&machine](std::string&) { machine.SetState(2); }});
    machine.SetState(4);
    machine.SetState(1);
    EXPECT_EQ(machine.State(), 1);
}
