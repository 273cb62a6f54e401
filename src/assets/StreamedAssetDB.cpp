#include "assets/StreamedAssetDB.h"

#include <bit>
#include <cmath>

#include "core/Log.h"
#include "core/time/TimeUtil.h"
#include "engine/files/LittleEndian.h"

namespace Game {

namespace {

std::array<std::uint8_t, 16> md5(std::string_view input) {
    static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    static const auto sines = [] {
        std::array<std::uint32_t, 64> table;
        for (int i = 0; i < 64; ++i)
            table[std::size_t(i)] = std::uint32_t(std::floor(std::abs(std::sin(double(i + 1))) * 4294967296.0));
        return table;
    }();
    std::string message(input);
    message += char(0x80);
    while (message.size() % 64 != 56) message += '\0';
    for (int i = 0; i < 8; ++i) message += char(std::uint64_t(input.size()) * 8 >> (8 * i) & 0xff);

    std::array<std::uint32_t, 4> state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (std::size_t block = 0; block < message.size(); block += 64) {
        auto word = [&](std::size_t i) {
            std::uint32_t value = 0;
            for (std::size_t byte = 0; byte < 4; ++byte)
                value |= std::uint32_t(std::uint8_t(message[block + i * 4 + byte])) << (8 * byte);
            return value;
        };
        auto [a, b, c, d] = state;
        for (std::size_t i = 0; i < 64; ++i) {
            std::uint32_t mixed = i < 16   ? (b & c) | (~b & d)
                                  : i < 32 ? (d & b) | (~d & c)
                                  : i < 48 ? b ^ c ^ d
                                           : c ^ (b | ~d);
            std::size_t from = i < 16 ? i : i < 32 ? (5 * i + 1) % 16 : i < 48 ? (3 * i + 5) % 16 : 7 * i % 16;
            std::uint32_t turned = std::rotl(a + mixed + sines[i] + word(from), turns[i / 16][i % 4]);
            a = d, d = c, c = b, b += turned;
        }
        state[0] += a, state[1] += b, state[2] += c, state[3] += d;
    }
    std::array<std::uint8_t, 16> digest;
    for (std::size_t i = 0; i < 16; ++i) digest[i] = std::uint8_t(state[i / 4] >> (8 * (i % 4)));
    return digest;
}

struct Reader {
    std::string_view bytes;
    template <class N>
    N number() {
        if (bytes.size() < sizeof(N)) throw std::runtime_error("it ends too early");
        const N value = readLittle<N>(bytes);
        bytes.remove_prefix(sizeof(N));
        return value;
    }
    std::string text() {  // the length comes first, with 7 bits in each byte
        std::size_t length = 0;
        for (int shift = 0;; shift += 7) {
            auto byte = number<std::uint8_t>();
            length |= std::size_t(byte & 0x7f) << shift;
            if (!(byte & 0x80)) break;
            if (shift > 21) throw std::runtime_error("a name without an end");
        }
        if (bytes.size() < length) throw std::runtime_error("it ends too early");
        std::string text(bytes.substr(0, length));
        bytes.remove_prefix(length);
        return text;
    }
    Instant instant() { return Instant(Duration(number<std::int64_t>())); }
};

// Written in units of 100 ns, which our instants have too.
void put(std::string& out, Instant instant) { putLittle(out, std::int64_t(instant.time_since_epoch().count())); }

}

std::string computeGuidHashFor(std::string_view input) {
    static constexpr int order[] = {3, 2, 1, 0, -1, 5, 4, -1, 7, 6, -1, 8, 9, -1, 10, 11, 12, 13, 14, 15};
    auto digest = md5(input);
    std::string text;
    for (int place : order) {
        if (place < 0)
            text += '-';
        else
            text += {"0123456789abcdef"[digest[std::size_t(place)] >> 4],
                     "0123456789abcdef"[digest[std::size_t(place)] & 15]};
    }
    return text;
}

StreamedAssetDB::StreamedAssetDB(Folder folder) : folder(std::move(folder)) { loadDB(); }

void StreamedAssetDB::update(const std::string& assetFile) {
    db[assetFile] = TimeUtil::now();
    saveDB();
}

void StreamedAssetDB::prune(Duration unusedFor) {
    Instant limit = TimeUtil::now() - unusedFor;
    auto files = folder.files();
    bool isChanged = false;
    for (auto& file : files) {
        if (file == filename) continue;
        auto* used = db.get(file);
        if (used && *used >= limit) continue;
        isChanged = true;
        if (!folder.remove(file)) LOG_ERROR("StreamedAssetDB: cannot delete " + file);
        db.erase(file);
    }
    for (auto& [name, used] : OrderedMap(db))
        if (!std::ranges::binary_search(files, name)) isChanged |= db.erase(name);
    lastPruned = TimeUtil::now();
    if (isChanged) saveDB();
}

void StreamedAssetDB::clear() {
    db.clear();
    prune({});
}

void StreamedAssetDB::loadDB() {
    auto bytes = folder.read(filename);
    if (!bytes) return;
    try {
        Reader reader{*bytes};
        for (int count = reader.number<std::int32_t>(); count > 0; --count) {
            std::string name = reader.text();
            db[name] = reader.instant();
        }
        lastPruned = reader.instant();
    } catch (const std::exception& error) {
        LOG_ERROR("StreamedAssetDB: failed to load StreamedAssetCache from " + std::string(filename) +
                  " ex:" + error.what());
    }
}

void StreamedAssetDB::saveDB() const {
    std::string bytes;
    putLittle<std::int32_t>(bytes, std::int32_t(db.size()));
    for (auto& [name, used] : db) {
        std::size_t length = name.size();
        for (; length >= 0x80; length >>= 7) bytes += char(length | 0x80);
        bytes += char(length);
        bytes += name;
        put(bytes, used);
    }
    put(bytes, lastPruned);
    try {
        folder.write(filename, bytes);
    } catch (const std::exception& error) {
        LOG_ERROR("StreamedAssetDB: " + std::string(error.what()));
    }
}

}
