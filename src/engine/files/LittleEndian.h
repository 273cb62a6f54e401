#pragma once

// Whole numbers in files: the lowest byte first, whatever the machine does.
namespace engine {

template <class N>
void putLittle(std::string& out, N number) {
    for (std::size_t i = 0; i < sizeof(N); ++i) out += char(std::uint64_t(number) >> (8 * i) & 0xff);
}

template <class N>
N readLittle(std::string_view bytes, std::size_t at = 0) {  // all of its bytes must be there
    std::uint64_t number = 0;
    for (std::size_t i = 0; i < sizeof(N); ++i) number |= std::uint64_t(std::uint8_t(bytes[at + i])) << (8 * i);
    return N(number);
}

}
