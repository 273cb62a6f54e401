#pragma once

namespace engine {

// What stands around packed bytes: nothing in archives, a short mark and a check sum in files of our own, gzip's header
// where others read it.
enum class Wrapping { None, Short, Gzip };

std::string deflated(std::string_view bytes, Wrapping wrapping);
// Throws std::runtime_error for damaged or incomplete data, and for what gives more than `most` bytes: a small file can
// hold a huge one.
std::string inflated(std::string_view packed, Wrapping wrapping, std::size_t most);

}
