#pragma once
#include "engine/async/Promise.h"

// Gzip and base64. The versions that return a promise work on another thread and reject with a NonFatalException.
namespace Game::ZipUtils {

std::string zipStringToBytes(std::string_view text);
// Throws std::runtime_error if the text is no gzip stream, or if the result is larger than the limit. The limit is
// needed because a small file can hold a huge one.
constexpr std::size_t largestUnzipped = 256 << 20;
std::string unzipBytesToString(std::string_view bytes, std::size_t limit = largestUnzipped);
std::string encodeBytesToString(std::string_view bytes);
std::string decodeStringToBytes(std::string_view text);  // throws std::runtime_error if the text is no base64

engine::Promise<std::string> zipStringToBytesAsync(std::string text);
engine::Promise<std::string> unzipBytesToStringAsync(std::string bytes);
engine::Promise<std::string> encodeBytesToStringAsync(std::string bytes);
engine::Promise<std::string> decodeStringToBytesAsync(std::string text);

}
