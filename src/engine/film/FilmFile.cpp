/*
 * Writes a WebM film with one VP8 track. The constructor writes the head of the file with gaps for
 * what is known only at the end: the size of the whole, the place of the index and the length.
 * `add` gathers pictures into a cluster in memory, and the next whole picture sends it to the
 * file. `finish` writes the last cluster and the index, fills the gaps and closes the file, so it
 * comes last and once. The first picture must be a whole one, as it sets the time that others are
 * counted from.
 */
#include "engine/film/FilmWriter.h"

#include <bit>

// Elements lie one inside the other: an id, a size, the content. https://www.webmproject.org/docs/container
namespace engine {

namespace {

// Each with those that lie inside it.
using Id = std::uint32_t;
constexpr Id Header = 0x1A45DFA3, HeaderVersion = 0x4286, ReadVersion = 0x42F7, LongestId = 0x42F2,
             LongestSize = 0x42F3, Kind = 0x4282, KindVersion = 0x4287, KindReadVersion = 0x4285;
constexpr Id Segment = 0x18538067;
constexpr Id Contents = 0x114D9B74, Entry = 0x4DBB, EntryId = 0x53AB, EntryPlace = 0x53AC;
constexpr Id About = 0x1549A966, NanosecondsEach = 0x2AD7B1, Length = 0x4489, Muxer = 0x4D80, Writer = 0x5741;
constexpr Id Tracks = 0x1654AE6B, Track = 0xAE, TrackNumber = 0xD7, TrackId = 0x73C5, IsLaced = 0x9C, TrackKind = 0x83,
             Codec = 0x86, UsualTime = 0x23E383;
constexpr Id Video = 0xE0, Width = 0xB0, Height = 0xBA;
constexpr Id Cluster = 0x1F43B675, ClusterTime = 0xE7, Block = 0xA3;
constexpr Id Marks = 0x1C53BB6B, Point = 0xBB, PointTime = 0xB3, PointPlaces = 0xB7, PointTrack = 0xF7,
             PointCluster = 0xF1;

std::string bigEndian(std::uint64_t value, int bytes) {
    std::string text;
    for (int i = bytes - 1; i >= 0; --i) text += char(value >> (8 * i));
    return text;
}
// The top byte 0x01 says that the size takes eight bytes: 5 becomes 01 00 00 00 00 00 00 05. The
// fixed width lets `finish` overwrite a size without moving what follows.
std::string sizeOf(std::uint64_t size) { return bigEndian(size | std::uint64_t(1) << 56, 8); }
// All 56 bits set means "not known" to a reader, which then reads on to the end.
constexpr std::uint64_t unknownSize = (std::uint64_t(1) << 56) - 1;

std::string idOf(Id id) {
    // Ids carry their own length in their first bits and are written as they are, without leading
    // zeros: 0xA3 takes one byte, 0x4286 two.
    const int bytes = id > 0xFFFFFF ? 4 : id > 0xFFFF ? 3 : id > 0xFF ? 2 : 1;
    return bigEndian(id, bytes);
}
std::string element(Id id, std::string_view content) {
    return idOf(id) + sizeOf(content.size()) + std::string(content);
}
std::string number(Id id, std::uint64_t value) { return element(id, bigEndian(value, 8)); }
std::string lengthText(std::int64_t milliseconds) {
    // The length is a floating point number in this format, here with eight bytes.
    return bigEndian(std::bit_cast<std::uint64_t>(double(milliseconds)), 8);
}

}

FilmFile::FilmFile(const std::filesystem::path& file, int width, int height) : out(file, std::ios::binary) {
    if (!out) throw std::runtime_error("the film cannot be written to " + file.string());
    write(element(Header, number(HeaderVersion, 1) + number(ReadVersion, 1) + number(LongestId, 4) +
                              number(LongestSize, 8) + element(Kind, "webm") + number(KindVersion, 2) +
                              number(KindReadVersion, 2)));
    write(idOf(Segment) + sizeOf(unknownSize));
    // Places stored in the file count from here, not from its beginning.
    segment = out.tellp();
    const std::string entry = element(EntryId, idOf(Marks)) + idOf(EntryPlace) + sizeOf(8);
    // `entry` ends with the head of a number whose eight bytes follow below, hence the 8. The 10
    // are the id and size of `Entry` itself: 24 + 8 + 10 = 42.
    write(idOf(Contents) + sizeOf(entry.size() + 8 + 10) + idOf(Entry) + sizeOf(entry.size() + 8) + entry);
    marksPlace = out.tellp();
    write(bigEndian(0, 8));
    // One unit of time is a million nanoseconds, a millisecond. The length comes last, so that its
    // eight bytes can be written separately and their place kept.
    const std::string about = number(NanosecondsEach, 1'000'000) + element(Muxer, "golf") + element(Writer, "golf") +
                              idOf(Length) + sizeOf(8);
    write(idOf(About) + sizeOf(about.size() + 8) + about);
    length = out.tellp();
    write(lengthText(0));
    const std::string video =
        element(Video, number(Width, std::uint64_t(width)) + number(Height, std::uint64_t(height)));
    write(element(
        Tracks, element(Track, number(TrackNumber, 1) + number(TrackId, 1) + number(IsLaced, 0) + number(TrackKind, 1) +
                                   element(Codec, "V_VP8") + number(UsualTime, 1'000'000'000 / 30) + video)));
}

void FilmFile::add(std::string_view encoded, std::int64_t milliseconds, Picture picture) {
    if (picture == Picture::Whole) {
        // The old cluster must go out before `clusterStart` changes, since it is written with its
        // own start.
        endCluster();
        clusterStart = milliseconds;
    }
    // The highest bit marks a picture that can be decoded without others.
    const char flags = picture == Picture::Whole ? char(0x80) : char(0);
    // Track 1 in the short form of a size, where the top bit means one byte.
    const std::string track = "\x81";
    // Time since the start of the cluster: 4033 in a cluster from 4000 is 33. Readers take the two
    // bytes as signed, so a whole picture must come before 32767 milliseconds are over.
    cluster +=
        element(Block, track + bigEndian(std::uint64_t(milliseconds - clusterStart), 2) + flags + std::string(encoded));
}

void FilmFile::endCluster() {
    if (cluster.empty()) return;
    // Noted before the write, while the position is still the start of the cluster. The index
    // leads there when a player seeks.
    marks.push_back({clusterStart, std::int64_t(out.tellp()) - segment});
    write(element(Cluster, number(ClusterTime, std::uint64_t(clusterStart)) + cluster));
    cluster.clear();
}

void FilmFile::finish(std::int64_t milliseconds) {
    endCluster();
    const std::int64_t place = out.tellp();
    std::string points;
    for (const Mark& mark : marks)
        points += element(
            Point, number(PointTime, std::uint64_t(mark.milliseconds)) +
                       element(PointPlaces, number(PointTrack, 1) + number(PointCluster, std::uint64_t(mark.place))));
    write(element(Marks, points));
    // Taken before `writeAt` moves the position back into the file.
    const std::int64_t end = out.tellp();
    // The size field is the eight bytes right before the content of the segment.
    writeAt(segment - 8, sizeOf(std::uint64_t(end - segment)));
    writeAt(marksPlace, bigEndian(std::uint64_t(place - segment), 8));
    writeAt(length, lengthText(milliseconds));
    out.close();
    // A stream that failed once stays failed, so this one check covers the earlier writes and the
    // closing.
    if (!out) throw std::runtime_error("not all of the film could be written");
}

void FilmFile::write(std::string_view bytes) { out.write(bytes.data(), std::streamsize(bytes.size())); }
void FilmFile::writeAt(std::int64_t place, std::string_view bytes) {
    out.seekp(place);
    write(bytes);
}

}
