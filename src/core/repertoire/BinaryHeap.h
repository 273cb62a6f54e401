/*
 * Keeps a vector in heap order with the standard heap functions. Changes by index only set
 * `forceHeapify`, and the next `Push`, `Pop` or `Peek` rebuilds the order once for all of them.
 */
#pragma once
#include <algorithm>
#include <functional>
#include <vector>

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
    // The index is a place in the array, not a rank, and elements change places whenever the order
    // is restored.
    const T& operator[](int index) const { return array.at(std::size_t(index)); }
    void Replace(int index, T element) { array.at(std::size_t(index)) = std::move(element), forceHeapify = true; }
    void Insert(T element, int index) {
        if (index < 0 || index > Count()) throw std::out_of_range("index");
        array.insert(array.begin() + index, std::move(element));
        forceHeapify = true;
    }
    // The last element fills the gap, so nothing has to shift.
    void RemoveAt(int index) {
        array.at(std::size_t(index)) = array.back();
        array.pop_back();
        forceHeapify = true;
    }

    void Push(T element) {
        // `push_heap` requires that the elements before the new one already form a heap.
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
        // The standard heaps put the greatest in front, so the arguments are swapped: of 3 and 7,
        // 3 counts as the greater and comes first.
        return [this](const T& a, const T& b) { return less(b, a); };
    }
    void refuseEmpty() const {
        if (array.empty()) throw std::out_of_range("the heap is empty");
    }

    std::vector<T> array;
    Less less;
    bool forceHeapify = false;
};

}
