#pragma once
#include <list>

#include "ui/lists/Queue.h"

namespace Game {

// A queue whose last element can be seen too. Both throw std::out_of_range when it is empty.
template <class T>
class SpecialQueue : public Queue<std::list<T>> {
public:
    const T& Peek() const { return this->mustHaveOne(), this->list.front(); }
    const T& PeekLast() const { return this->mustHaveOne(), this->list.back(); }
};

}
