#include <openssl/evp.h>

#include <stdexcept>

#include "engine/text/Digest.h"

namespace engine {

std::string sha256(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr))
        throw std::runtime_error("no digest could be made");
    std::string digits;
    for (unsigned i = 0; i < size; ++i)
        for (int shift : {4, 0}) digits += "0123456789abcdef"[digest[i] >> shift & 15];
    return digits;
}

}
