/*
 * Shuffles a list in place, fixing one position per step from the end.
 */
#pragma once
#include "engine/random/Random.h"

namespace Game {

template <class L>
void Shuffle(engine::Random& random, L& list) {
    for (int n = int(std::size(list)); n > 1; --n)
        std::swap(list[std::size_t(n - 1)], list[std::size_t(random.between(0, n))]);
}

}
