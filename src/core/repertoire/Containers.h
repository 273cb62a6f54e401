#pragma once
#include <sstream>

namespace Tarnwick {

// A heap that gives the lowest element first. Elements may be read and changed by their index; the order is restored at
// the next use.
template <class T, class Less = std::less<T>>
class BinaryHeap {
public:
    explicit BinaryHeap(int capacity = 1, Less less = {}) : less(std::move(less)) {
        array.reserve(std::size_t(capacity));
    }

    int Count() const { return int(array.size()); }
    const T& operator[](int index) const { return array.at(std::size_t(index)); }
    void Replace(int index, T element) { array.at(std::size_t(index)) = std::move(element), forceHeapify = true; }
    void Insert(T element, int index) {
        if (index < 0 || index > Count()) throw std::out_of_range("index");
        array.insert(array.begin() + index, std::move(element));
        forceHeapify = true;
    }
    void RemoveAt(int index) {
        array.at(std::size_t(index)) = array.back();
        array.pop_back();
        forceHeapify = true;
    }

    void Push(T element) {
        Heapify();
        array.push_back(std::move(element));
        std::ranges::push_heap(array, above());
    }
    T Pop() {
        refuseEmpty();
        Heapify();
        std::ranges::pop_heap(array, above());
        T top = std::move(array.back());
        array.pop_back();
        return top;
    }
    const T& Peek() {
        refuseEmpty();
        Heapify();
        return array.front();
    }
    void Heapify() {
        if (std::exchange(forceHeapify, false)) std::ranges::make_heap(array, above());
    }

private:
    auto above() const {
        return [this](const T& a, const T& b) { return less(b, a); };
    }
    void refuseEmpty() const {
        if (array.empty()) throw std::out_of_range("the heap is empty");
    }

    std::vector<T> array;
    Less less;
    bool forceHeapify = false;
};

// A range from its start to its end; the end itself is not part of it. Without a start or an end it is open on that
// side.
template <class T>
struct Interval {
    std::optional<T> Start, End;

    static Interval Create(T start, T end) { return {std::move(start), std::move(end)}; }
    static Interval CreateLowerBound(T start) { return {std::move(start), std::nullopt}; }
    static Interval CreateUpperBound(T end) { return {std::nullopt, std::move(end)}; }
    static Interval CreateNoBounds() { return {}; }

    bool IsInRange(const T& item) const { return !(Start && item < *Start) && (!End || item < *End); }
    T Clamp(T value) const {  // may return the end itself
        if (Start && value < *Start) value = *Start;
        if (End && *End < value) value = *End;
        return value;
    }
    // True if a bound of one interval lies in the other. So it is true for two that touch, and false for two without
    // any bounds.
    bool Overlaps(const Interval& other) const {
        auto hasBoundOf = [](const Interval& a, const Interval& b) {
            return (b.Start && a.IsInRange(*b.Start)) || (b.End && a.IsInRange(*b.End));
        };
        return hasBoundOf(other, *this) || hasBoundOf(*this, other);
    }
    static Interval Merge(const Interval& int1, const Interval& int2) {
        if (!int1.Overlaps(int2)) throw std::invalid_argument("Interval ranges do not overlap.");
        Interval whole;
        if (int1.Start && int2.Start) whole.Start = std::min(*int1.Start, *int2.Start);
        if (int1.End && int2.End) whole.End = std::max(*int1.End, *int2.End);
        return whole;
    }
    std::string ToString() const {  // "[1, 5]", "[-Inf, +Inf]"
        std::ostringstream text;
        Start ? text << '[' << *Start : text << "[-Inf";
        End ? text << ", " << *End : text << ", +Inf";
        text << ']';
        return text.str();
    }
};

}

namespace Game {

// An array that is filled anew again and again, such as the points of a trail. It grows by doubling.
template <class AllocatedType>
class BlockArrayAllocator {
public:
    static constexpr int INITIAL_SIZE = 256;
    enum class Content { Dropped, Copied };

    explicit BlockArrayAllocator(int initialSize = INITIAL_SIZE) : initialSize(initialSize) {}

    void clear() { positions = {}, numUsedPositions = 0; }
    // Makes room for the new size. If there is enough room already, it only starts anew, with a used count of 0.
    void resize(int newSize, Content content) {
        int size = int(positions.size());
        if (size >= newSize) return void(numUsedPositions = 0);
        while (size < newSize) size = size ? 2 * size : std::max(initialSize, 1);
        if (content == Content::Dropped) positions.clear();
        positions.resize(std::size_t(size));
    }
    int getNumUsedPositions() const { return numUsedPositions; }  // the highest index that was set, plus one
    std::vector<AllocatedType>& getPositions() {                  // the whole array, which is longer than its used part
        if (positions.empty()) resize(initialSize, Content::Dropped), numUsedPositions = 0;
        return positions;
    }
    const AllocatedType& operator[](int index) { return getPositions().at(std::size_t(index)); }
    void set(int index, AllocatedType value) {
        getPositions().at(std::size_t(index)) = std::move(value);
        numUsedPositions = std::max(numUsedPositions, index + 1);
    }

private:
    int initialSize, numUsedPositions = 0;
    std::vector<AllocatedType> positions;
};

}
