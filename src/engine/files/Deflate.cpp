/*
 * Packs and unpacks bytes in memory with zlib, in one of three wrappings that both directions have
 * to agree on. deflated does it in one go, since the size has an upper bound; inflated can't know
 * the size, so it grows its output step by step up to a limit and throws on damaged input.
 */
#include "engine/files/Deflate.h"

#include <zlib.h>

#include <new>

namespace engine {

// As zlib tells them apart, each with the largest window.
static int windowOf(Wrapping wrapping) {
    // 15 stands for a window of 2^15 = 32768 bytes. Negative means bare data without header or
    // checksum, and 16 more asks for gzip instead of zlib's own header.
    return wrapping == Wrapping::None ? -15 : wrapping == Wrapping::Short ? 15 : 15 + 16;
}

std::string deflated(std::string_view bytes, Wrapping wrapping) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, windowOf(wrapping), 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // Room for the worst case, so that a single call with Z_FINISH gets to the end. The bound
    // depends on the wrapping, so it is asked after the initialisation.
    std::string out(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

std::string inflated(std::string_view packed, Wrapping wrapping, std::size_t most) {
    constexpr std::size_t firstRoom = 1 << 16;
    z_stream stream{};
    if (inflateInit2(&stream, windowOf(wrapping)) != Z_OK) throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::string out;
    int state = Z_OK;
    while (state == Z_OK && out.size() <= most) {  // a byte more than allowed tells that there is more
        // Starts with 65536 bytes and then doubles. With most = 100000 the second round gets
        // 34465, up to 100001: if that last byte is filled, the data are too large.
        const std::size_t before = out.size(), room = std::min(std::max(before, firstRoom), most + 1 - before);
        out.resize(before + room);
        stream.next_out = reinterpret_cast<Bytef*>(out.data() + before);
        stream.avail_out = uInt(room);
        // When the input ends too early, a call without progress gives Z_BUF_ERROR, which ends the
        // loop and is reported below.
        state = inflate(&stream, Z_NO_FLUSH);
        out.resize(before + room - stream.avail_out);
    }
    inflateEnd(&stream);
    // Asked first, because stopping at the limit can also leave the state short of Z_STREAM_END,
    // which would look like damage.
    if (out.size() > most) throw std::runtime_error("too large when unpacked");
    if (state != Z_STREAM_END) throw std::runtime_error("packed data are damaged or cut off");
    return out;
}

}
