/*
 * Tells by the first bytes of a photo what kind it is and decodes it to four bytes a point, with
 * libheif for HEIC, libwebp for WebP and `decodeImage` for the rest. Both decoders here ask for
 * the size first and get their image from `emptyImage`, which enforces the limit before the points
 * are decoded. Failures leave as exceptions, and `Owned` frees what the libraries handed out on
 * the way.
 */
#include <libheif/heif.h>
#include <webp/decode.h>
#include <webp/demux.h>

#include "engine/picture/Photo.h"

// What phones and browsers store, besides JPEG and PNG.
namespace engine {

namespace {

// Pairs a library's pointer with the function that frees it, also when something throws.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

Image emptyImage(int width, int height, int mostPixels) {
    // Multiplied in 64 bits: 70000 x 70000 would not fit into 32 and could slip under the limit.
    if (width < 1 || height < 1 || std::int64_t(width) * height > mostPixels)
        throw std::runtime_error("the photo is too large: " + std::to_string(width) + "x" + std::to_string(height));
    return Image(width, height);
}

void check(const heif_error& error) {
    if (error.code != heif_error_Ok) throw std::runtime_error(std::string("the photo is damaged: ") + error.message);
}

// It comes upright: the library turns it as the file says.
Image decodeHeic(std::string_view data, int mostPixels) {
    const Owned<heif_context> file(heif_context_alloc(), heif_context_free);
    // The library reads from `data` itself, which therefore has to outlive `file`.
    check(heif_context_read_from_memory_without_copy(file.get(), data.data(), data.size(), nullptr));
    heif_image_handle* found = nullptr;
    check(heif_context_get_primary_image_handle(file.get(), &found));
    const Owned<const heif_image_handle> photo(found, heif_image_handle_release);
    Image image = emptyImage(heif_image_handle_get_width(found), heif_image_handle_get_height(found), mostPixels);

    const Owned<heif_decoding_options> options(heif_decoding_options_alloc(), heif_decoding_options_free);
    // Pictures with more bits a channel are brought down to 8, as the copy below counts on four
    // bytes a point.
    options->convert_hdr_to_8bit = true;
    heif_image* decoded = nullptr;
    check(heif_decode_image(found, &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RGBA, options.get()));
    const Owned<const heif_image> points(decoded, heif_image_release);
    int rowSize = 0;
    const std::uint8_t* rows = heif_image_get_plane_readonly(decoded, heif_channel_interleaved, &rowSize);
    // The image was made with the size the handle told; the copy is only right if the decoded one
    // has the same.
    if (!rows || heif_image_get_width(decoded, heif_channel_interleaved) != image.width ||
        heif_image_get_height(decoded, heif_channel_interleaved) != image.height)
        throw std::runtime_error("the photo is damaged");
    // Row by row, since the library's rows may be longer than the points in them.
    for (int y = 0; y < image.height; ++y)
        std::copy_n(rows + std::ptrdiff_t(y) * rowSize, std::size_t(image.width) * 4, image.at(0, y));
    return image;
}

// The first picture, if it moves.
Image decodeWebp(std::string_view data, int mostPixels) {
    const WebPData bytes{reinterpret_cast<const std::uint8_t*>(data.data()), data.size()};
    const Owned<WebPDemuxer> file(WebPDemux(&bytes), WebPDemuxDelete);
    WebPIterator found{};
    // Declared after `file` so that it is released before the demuxer it belongs to.
    const Owned<WebPIterator> first(&found, WebPDemuxReleaseIterator);
    // Frames count from 1.
    if (!file || !WebPDemuxGetFrame(file.get(), 1, &found)) throw std::runtime_error("the photo is damaged");
    Image image = emptyImage(found.width, found.height, mostPixels);
    // Writes straight into the image; the last argument is the length of a row in bytes.
    if (!WebPDecodeRGBAInto(found.fragment.bytes, found.fragment.size, image.pixels.data(), image.pixels.size(),
                            image.width * 4))
        throw std::runtime_error("the photo is damaged");
    return image;
}

}

Image decodePhoto(std::string_view data, int mostPixels) {
    // Enough for both marks: "WEBP" ends at byte 12, after "RIFF" and a size, and "ftyp" stands at
    // byte 4. Shorter data matches neither unless "ftyp" is in it, and goes to `decodeImage`.
    const std::string_view start = data.substr(0, 12);
    if (start.starts_with("RIFF") && start.ends_with("WEBP")) return decodeWebp(data, mostPixels);
    if (start.find("ftyp") == 4) return decodeHeic(data, mostPixels);
    return decodeImage(data, mostPixels);
}

}
