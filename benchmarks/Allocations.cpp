#include <cstdlib>
#include <new>

#include "Bench.h"

static thread_local int askedSoFar = 0;

int allocations() { return askedSoFar; }

// Not inlined: the compiler would see only halves of the pairs, and warn.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++askedSoFar;
    if (void* place = std::malloc(size)) return place;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* place) noexcept { std::free(place); }
[[gnu::noinline]] void operator delete(void* place, std::size_t) noexcept { std::free(place); }
