#include <openssl/evp.h>

#include "engine/text/PlainText.h"

namespace engine {

static const unsigned char* bytesOf(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
static unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string toBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');  // the library also writes the zero behind it
    EVP_EncodeBlock(bytesOf(text), bytesOf(bytes), int(bytes.size()));
    return text;
}

// The library reads an "=" as a letter, wherever it stands, and leaves its bytes in the result.
std::string fromBase64(std::string_view text) {
    const std::size_t letters = std::min(text.find('='), text.size()), padding = text.size() - letters;
    std::string bytes(text.size() / 4 * 3, '\0');
    const bool isPadded = padding <= 2 && text.substr(letters) == std::string_view("==").substr(0, padding);
    if (text.size() % 4 || !isPadded || EVP_DecodeBlock(bytesOf(bytes), bytesOf(text), int(text.size())) < 0)
        throw std::runtime_error("this is no base64");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}
