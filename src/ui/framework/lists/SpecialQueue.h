/*
 * Keeps its elements in a linked list, so taking the front or one from the middle shifts no
 * others. Access to either end goes through filled(), which throws on an empty queue.
 */
#pragma once
#include <algorithm>
#include <list>
#include <stdexcept>

namespace Qorvane {

// First in, first out; its last element can be seen too, and any one taken out.
template <class T>
class SpecialQueue {
public:
    void Enqueue(T item) { list.push_back(std::move(item)); }
    void Add(T item) { Enqueue(std::move(item)); }
    T Dequeue() {
        T first = std::move(filled().front());
        list.pop_front();
        return first;
    }
    // The reference holds only until that element leaves the queue.
    const T& Peek() const { return filled().front(); }
    const T& PeekLast() const { return filled().back(); }
    // Takes out the first equal element; later duplicates stay.
    bool Remove(const T& item) {
        auto found = std::ranges::find(list, item);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }

    void Clear() { list.clear(); }
    bool Contains(const T& item) const { return std::ranges::find(list, item) != list.end(); }
    std::size_t Count() const { return list.size(); }
    auto begin() const { return list.begin(); }  // from front to back
    auto end() const { return list.end(); }

private:
    const std::list<T>& filled() const {
        if (list.empty()) throw std::out_of_range("an empty queue has no elements");
        return list;
    }
    // as_const picks the const overload; without it this one would call itself forever.
    std::list<T>& filled() { return const_cast<std::list<T>&>(std::as_const(*this).filled()); }
    std::list<T> list;
};

}
