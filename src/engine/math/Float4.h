#pragma once

namespace engine {

// Four floats in one register. Only plain IEEE operations, so that the results are the same on every processor.
typedef float Float4 __attribute__((vector_size(16)));
typedef std::int32_t Int4 __attribute__((vector_size(16)));

inline Float4 all(float value) { return Float4{value, value, value, value}; }
inline Int4 all(std::int32_t value) { return Int4{value, value, value, value}; }
inline Float4 smaller(Float4 a, Float4 b) { return a < b ? a : b; }  // b when one is not a number
inline Float4 larger(Float4 a, Float4 b) { return a > b ? a : b; }

// One bit for each element that is true, element 0 lowest.
inline int bits(Int4 truth) {
#ifdef __SSE2__
    return __builtin_ia32_movmskps((Float4)truth);
#else
    return (truth[0] & 1) | (truth[1] & 2) | (truth[2] & 4) | (truth[3] & 8);
#endif
}

}
