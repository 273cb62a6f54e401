#pragma once
#include <list>

#include "ui/lists/Queue.h"

namespace Game {

// A queue whose last element can be read too. Reading or taking from an empty one throws std::out_of_range.
template <class T>
class SpecialQueue : public Queue<std::list<T>> {
public:
    const T& Peek() const { return this->mustHaveOne(), this->list.front(); }
    const T& PeekLast() const { return this->mustHaveOne(), this->list.back(); }
};

}
