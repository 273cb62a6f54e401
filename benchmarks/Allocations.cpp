#include <cstdlib>
#include <new>

#include "Bench.h"

static thread_local int askedSoFar = 0;

int allocations() { return askedSoFar; }

void* operator new(std::size_t size) {
    ++askedSoFar;
    if (void* place = std::malloc(size)) return place;
    throw std::bad_alloc();
}
void operator delete(void* place) noexcept { std::free(place); }
void operator delete(void* place, std::size_t) noexcept { std::free(place); }
