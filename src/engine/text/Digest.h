#pragma once

namespace engine {

// 32 hexadecimal digits, for names of files; anybody can find another text with the same ones.
std::string md5(std::string_view text);
// 64 hexadecimal digits that tell the text from every other, and from which nobody finds it.
std::string sha256(std::string_view text);
// 64 digits, too. Only somebody with the key can make them for this text.
std::string hmacSha256(std::string_view key, std::string_view text);

}
