/*
 * Turns a finished sound into an Ogg Vorbis file held in a string. The samples pass through the
 * encoder in small parts, the packets that come out are gathered into pages, and each page is
 * appended to the result. The headers go before the audio, and the encoder must be told where the
 * samples end, or its last blocks would stay inside.
 */
#include <vorbis/vorbisenc.h>

#include <stdexcept>

#include "Synth.h"

namespace Game::soundmaker {

static void append(std::string& out, const ogg_page& page) {
    out.append(reinterpret_cast<char*>(page.header), std::size_t(page.header_len));
    out.append(reinterpret_cast<char*>(page.body), std::size_t(page.body_len));
}

std::string encodeOgg(const Sound& sound, float quality) {
    std::string out;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 1, rate, quality) != 0) throw std::runtime_error("the Vorbis encoder refuses");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_packet packet, comments, books;
    ogg_page page;
    vorbis_analysis_headerout(&state, &comment, &packet, &comments, &books);
    // Vorbis decoders expect these three packets first and in this order. Flushing them right away
    // lets the audio start on a fresh page.
    for (auto* header : {&packet, &comments, &books}) ogg_stream_packetin(&stream, header);
    while (ogg_stream_flush(&stream, &page)) append(out, page);

    constexpr std::size_t part = 4096;
    // `<=` lets an empty sound in once, to report its end. 5000 samples go in as 4096 and 904, and
    // the end is told right after the second part.
    for (std::size_t place = 0, end = sound.samples.size(); place <= end; place += part) {
        std::size_t count = std::min(part, end - place);
        if (count) std::copy_n(sound.samples.data() + place, count, vorbis_analysis_buffer(&state, int(count))[0]);
        vorbis_analysis_wrote(&state, int(count));  // 0 says that this was all
        if (count && place + count == end) vorbis_analysis_wrote(&state, 0);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) append(out, page);
            }
        }
        if (!count || place + count == end) break;
    }
    while (ogg_stream_flush(&stream, &page)) append(out, page);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return out;
}

}
