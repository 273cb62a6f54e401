/*
 * Finds out from the Exif data of a JPEG or WebP file how a photo was held, and turns its points
 * upright. The walkers for the two formats only cut out the Exif block, which `orientationIn` then
 * reads in the same way for both. Whatever is missing or odd ends as orientation 1, which leaves
 * the photo as it is.
 */
#include "engine/picture/Image.h"

namespace engine {

namespace {

// Numbers in a file; 0 beyond its end.
struct Bytes {
    std::string_view data;
    bool lowFirst = false;
    // Puts the highest byte first into the value: 01 12 gives 0x0112, and with `lowFirst` 12 01
    // gives the same.
    std::size_t number(std::size_t at, int size) const {
        std::size_t value = 0;
        for (int i = 0; i < size; ++i) {
            const std::size_t place = at + std::size_t(lowFirst ? size - 1 - i : i);
            value = value << 8 | (place < data.size() ? std::uint8_t(data[place]) : 0u);
        }
        return value;
    }
};

constexpr std::size_t application1 = 0xFFE1, scan = 0xFFDA;  // marks of parts: Exif lies in the first kind
constexpr std::size_t orientationTag = 0x0112, entrySize = 12;

// The block says itself in which order its bytes lie; "II" means lowest first. Offsets count from
// the start of the block, so the mark before it must be cut off already.
int orientationIn(std::string_view exif) {
    const Bytes bytes{exif, exif.starts_with("II")};
    const std::size_t list = bytes.number(4, 4), entries = bytes.number(list, 2);
    // An entry is read only if it lies wholly within the block, whatever number of entries the
    // file claims.
    for (std::size_t i = 0; i < entries && list + 2 + (i + 1) * entrySize <= exif.size(); ++i) {
        const std::size_t entry = list + 2 + i * entrySize;
        if (bytes.number(entry, 2) == orientationTag) return int(bytes.number(entry + 8, 2));
    }
    return 1;
}

// The length is given because the text would otherwise end at its first zero.
constexpr std::string_view exifMark("Exif\0\0", 6);

std::string_view exifOfJpeg(std::string_view file) {
    const Bytes bytes{file};
    if (!file.starts_with("\xFF\xD8")) return "";
    // Starts behind the two bytes that open the file and goes from part to part until the picture
    // data begins.
    for (std::size_t part = 2; part + 4 < file.size();) {
        const std::size_t mark = bytes.number(part, 2), length = bytes.number(part + 2, 2);
        if (mark < 0xFF00 || mark == scan || length < 2) break;
        const std::string_view inside = file.substr(part + 4, length - 2);
        if (mark == application1 && inside.starts_with(exifMark)) return inside.substr(exifMark.size());
        // The length counts its own two bytes but not the mark: 16 leads 18 bytes on.
        part += 2 + length;
    }
    return "";
}

std::string_view exifOfWebp(std::string_view file) {
    const Bytes bytes{file, true};
    // The first 12 bytes are "RIFF", a size and "WEBP".
    for (std::size_t part = 12; part + 8 < file.size();) {
        const std::size_t length = bytes.number(part + 4, 4);
        if (file.substr(part, 4) == "EXIF") {
            const std::string_view inside = file.substr(part + 8, length);
            return inside.substr(inside.starts_with(exifMark) ? exifMark.size() : 0);  // some programs add the mark
        }
        // Parts are filled up to an even length: one of 5 bytes takes 8 + 5 + 1 = 14.
        part += 8 + length + length % 2;
    }
    return "";
}

}

int photoOrientation(std::string_view file) {
    const int orientation = orientationIn(file.starts_with("RIFF") ? exifOfWebp(file) : exifOfJpeg(file));
    return orientation >= 1 && orientation <= 8 ? orientation : 1;
}

Image turnedUpright(Image photo, int orientation) {
    if (orientation == 1 || photo.isEmpty()) return photo;
    const int right = photo.width - 1, bottom = photo.height - 1;
    // From 5 on the photo lies on its side, so width and height change places.
    Image upright = orientation < 5 ? Image(photo.width, photo.height) : Image(photo.height, photo.width);
    // Tells for a point of the upright image where it lies in the stored one. With orientation 6,
    // a photo of 4 x 3 becomes 3 x 4, and its top left point comes from (0, 2), the bottom left.
    const auto from = [&](int x, int y) {
        switch (orientation) {
            case 2: return photo.at(right - x, y);
            case 3: return photo.at(right - x, bottom - y);
            case 4: return photo.at(x, bottom - y);
            case 5: return photo.at(y, x);
            case 6: return photo.at(y, bottom - x);
            case 7: return photo.at(right - y, bottom - x);
            default: return photo.at(right - y, x);
        }
    };
    for (int y = 0; y < upright.height; ++y)
        for (int x = 0; x < upright.width; ++x) std::copy_n(from(x, y), 4, upright.at(x, y));
    return upright;
}

}
