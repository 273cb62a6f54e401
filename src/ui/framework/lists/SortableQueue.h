#pragma once
#include <algorithm>
#include <stdexcept>
#include <vector>

namespace Qorvane {

// First in, first out, and may be put into another order on the way. Taking the front costs time with the length.
template <class T>
class SortableQueue {
public:
    void Enqueue(T item) { list.push_back(std::move(item)); }
    void Add(T item) { Enqueue(std::move(item)); }
    T Dequeue() {
        if (list.empty()) throw std::out_of_range("an empty queue has no front");
        T first = std::move(list.front());
        list.erase(list.begin());
        return first;
    }
    T Peek() const { return list.empty() ? T() : list.front(); }
    bool Remove(const T& item) {
        auto found = std::ranges::find(list, item);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }

    // Equal ones may change places.
    void Sort() { std::ranges::sort(list); }
    template <class Less> void Sort(Less isBefore) { std::ranges::sort(list, isBefore); }
    template <class Less> void Sort(std::size_t index, std::size_t count, Less isBefore) {
        if (index > list.size() || count > list.size() - index) throw std::out_of_range("a range beyond the end of a queue");
        std::sort(list.begin() + std::ptrdiff_t(index), list.begin() + std::ptrdiff_t(index + count), isBefore);
    }

    void Clear() { list.clear(); }
    bool Contains(const T& item) const { return std::ranges::find(list, item) != list.end(); }
    std::size_t Count() const { return list.size(); }
    auto begin() const { return list.begin(); }  // from front to back
    auto end() const { return list.end(); }

private:
    std::vector<T> list;
};

}
