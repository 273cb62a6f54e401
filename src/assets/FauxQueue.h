#pragma once
#include <algorithm>
#include <functional>
#include <stdexcept>
#include <vector>

namespace Game {

// A queue that can be searched. Urgent items can be moved to the front.
template <class T>
class FauxQueue {
public:
    int count() const { return int(_internalList.size()); }
    bool any() const { return !_internalList.empty(); }
    void enqueue(T item) { _internalList.push_back(std::move(item)); }
    void cutQueue(T item) { _internalList.insert(_internalList.begin(), std::move(item)); }
    T dequeue() {  // throws std::out_of_range if it is empty
        T front = _internalList.at(0);
        _internalList.erase(_internalList.begin());
        return front;
    }
    // Moves the first equal item to the front. Does nothing if there is none.
    void toFront(const T& item) {
        auto found = std::ranges::find(_internalList, item);
        if (found != _internalList.end()) std::rotate(_internalList.begin(), found, found + 1);
    }
    bool contains(const T& item) const { return std::ranges::find(_internalList, item) != _internalList.end(); }
    template <class Match>
    T find(Match match) const {  // returns an empty T if nothing matches
        auto found = std::ranges::find_if(_internalList, match);
        return found == _internalList.end() ? T() : *found;
    }
    void clear() { _internalList.clear(); }

    auto begin() const { return _internalList.begin(); }
    auto end() const { return _internalList.end(); }

private:
    std::vector<T> _internalList;
};

}
