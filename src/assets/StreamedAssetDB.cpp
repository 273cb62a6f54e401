/*
 * Keeps a list of cached files with the time of their last use, and deletes those that were not
 * used for long. The list is read once when the object is made, and written back as a whole after
 * a change. Reader and saveDB must agree on the layout: a count, then a name and a time for each
 * file, and at the end the time of the last pruning.
 */
#include "assets/StreamedAssetDB.h"

#include "core/Log.h"
#include "core/time/TimeUtil.h"
#include "engine/files/LittleEndian.h"
#include "engine/text/Digest.h"

namespace Game {

namespace {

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
        // The lowest 7 bits come first, and a set top bit says that another byte follows: AC 02
        // gives 0x2C + (2 << 7) = 300. A fifth byte that still asks for more is refused.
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

// Each entry of the order picks one byte of the digest, which is two hex digits, and -1 puts a
// hyphen. A digest that begins with 0011223344556677 becomes 33221100-5544-7766-. Another order
// would give other names, and files that are already stored would not be found.
std::string computeGuidHashFor(std::string_view input) {
    // The first three parts are numbers, whose lowest byte the digest has first.
    static constexpr int order[] = {3, 2, 1, 0, -1, 5, 4, -1, 7, 6, -1, 8, 9, -1, 10, 11, 12, 13, 14, 15};
    const std::string digest = md5(input);
    std::string text;
    for (int byte : order) text += byte < 0 ? "-" : digest.substr(std::size_t(byte) * 2, 2);
    return text;
}

StreamedAssetDB::StreamedAssetDB(Folder folder) : folder(std::move(folder)) { loadDB(); }

void StreamedAssetDB::update(const std::string& assetFile) {
    constexpr Duration exact = 1h;  // files are kept for weeks: a list full of pictures writes nothing
    const Instant now = TimeUtil::now();
    // A time in the future, as after the clock was set back, does not count as recent and is
    // replaced. Otherwise the file would seem fresh until the clock caught up.
    if (const Instant* used = db.get(assetFile); used && *used <= now && now - *used < exact) return;
    db[assetFile] = now;
    saveDB();
}

void StreamedAssetDB::prune(Duration unusedFor) {
    Instant limit = TimeUtil::now() - unusedFor;
    auto files = folder.files();
    bool isChanged = false;
    for (auto& file : files) {
        // The list lies in the same folder and has no entry of its own, so it would be deleted as
        // an unknown file.
        if (file == filename) continue;
        auto* used = db.get(file);
        if (used && *used >= limit) continue;
        isChanged = true;
        if (!folder.remove(file)) LOG_ERROR("StreamedAssetDB: cannot delete " + file);
        // The entry goes even if the file could not be deleted. The next pruning then finds a file
        // without an entry and tries again.
        db.erase(file);
    }
    // Drops entries whose file is gone. The loop runs over a copy because erasing changes the
    // list, and the binary search needs the folder to give its names in sorted order.
    for (auto& [name, used] : OrderedMap(db))
        if (!std::ranges::binary_search(files, name)) isChanged |= db.erase(name);
    lastPruned = TimeUtil::now();
    if (isChanged) saveDB();
}

void StreamedAssetDB::clear() {
    db.clear();
    // With an empty list each file counts as unknown, so the duration does not matter.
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
        // If the data end early, the entries read up to there stay in the list.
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
        // The cast keeps the low byte only: a length of 300 is written as AC, then 02.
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
