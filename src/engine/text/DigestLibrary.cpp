/*
 * Computes digests with OpenSSL and writes them as lower-case hexadecimal digits. When the library
 * fails, a std::runtime_error is thrown, so no caller gets an empty digest.
 */
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/text/Digest.h"

namespace engine {

// Two digits for each byte, the upper half first: 0xa7 shifted by 4 gives 10, an "a", and
// unshifted, cut to its lower four bits, 7.
static std::string digitsOf(const unsigned char* digest, unsigned size) {
    std::string digits;
    for (unsigned i = 0; i < size; ++i)
        for (int shift : {4, 0}) digits += "0123456789abcdef"[digest[i] >> shift & 15];
    return digits;
}

static std::string digestOf(std::string_view text, const EVP_MD* kind) {
    // Has room for the longest digest; `size` says how much was filled, 32 bytes for SHA-256.
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &size, kind, nullptr))
        throw std::runtime_error("no digest could be made");
    return digitsOf(digest, size);
}

std::string md5(std::string_view text) { return digestOf(text, EVP_md5()); }
std::string sha256(std::string_view text) { return digestOf(text, EVP_sha256()); }

std::string hmacSha256(std::string_view key, std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    if (!HMAC(EVP_sha256(), key.data(), int(key.size()), bytes, text.size(), digest, &size))
        throw std::runtime_error("no digest could be made");
    return digitsOf(digest, size);
}

}
