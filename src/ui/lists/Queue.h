#pragma once
#include <algorithm>
#include <list>
#include <stdexcept>
#include <utility>

namespace Game {

// A first-in, first-out queue from which any element can be taken out. This is the part that the two queues share.
template <class List>
class Queue {
public:
    using T = typename List::value_type;

    void Enqueue(T item) { list.push_back(std::move(item)); }
    void Add(T item) { Enqueue(std::move(item)); }
    T Dequeue() {  // throws std::out_of_range when it is empty
        mustHaveOne();
        T first = std::move(list.front());
        list.erase(list.begin());
        return first;
    }
    bool Remove(const T& item) {  // the first that is equal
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

protected:
    void mustHaveOne() const {
        if (list.empty()) throw std::out_of_range("an empty queue has no elements");
    }
    List list;
};

// A queue whose last element can be read too. Reading or taking from an empty one throws std::out_of_range.
template <class T>
class SpecialQueue : public Queue<std::list<T>> {
public:
    const T& Peek() const { return this->mustHaveOne(), this->list.front(); }
    const T& PeekLast() const { return this->mustHaveOne(), this->list.back(); }
};

}
