#pragma once
#include <vector>

#include "ui/lists/Queue.h"

namespace Game {

// A queue that can be sorted at any time. Taking the front element takes longer the longer the queue is.
template <class T>
class SortableQueue : public Queue<std::vector<T>> {
public:
    T Peek() const { return list.empty() ? T() : list.front(); }

    // Equal elements may change places.
    void Sort() { std::ranges::sort(list); }
    template <class Less>
    void Sort(Less isBefore) {
        std::ranges::sort(list, isBefore);
    }
    template <class Less>
    void Sort(std::size_t index, std::size_t count, Less isBefore) {
        if (index > list.size() || count > list.size() - index)
            throw std::out_of_range("a range beyond the end of a queue");
        std::sort(list.begin() + std::ptrdiff_t(index), list.begin() + std::ptrdiff_t(index + count), isBefore);
    }

private:
    using Queue<std::vector<T>>::list;
};

}
