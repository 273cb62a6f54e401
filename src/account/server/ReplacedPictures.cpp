#include <filesystem>

#include "account/server/AccountPage.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

// In the shared state.
struct KnownPictures {
    Map<std::string, std::string> marks;  // by their files
    Instant replacedAt{};                 // when one of them was seen to be another one
    static void describe(Fields<KnownPictures>& f) {
        f("marks", &KnownPictures::marks), f("replacedAt", &KnownPictures::replacedAt);
    }
};

std::string markOf(const fs::path& file) {
    const auto written = fs::last_write_time(file).time_since_epoch();
    return std::to_string(fs::file_size(file)) + "-" + std::to_string(written.count());
}

}

bool werePicturesReplaced(GameServer& server, Instant since) {
    const fs::path folder = Folder(server.settings().content).at("images");
    const KnownPictures& known = server.shared().get<KnownPictures>();
    Map<std::string, std::string> now;
    bool isAnyReplaced = false, isAnyNew = false;
    std::error_code isMissing;
    for (auto& file : fs::recursive_directory_iterator(folder, isMissing)) {
        if (!file.is_regular_file()) continue;
        const std::string name = file.path().lexically_relative(folder).generic_string(), mark = markOf(file.path());
        const std::string* before = known.marks.get(name);
        isAnyReplaced |= before && *before != mark, isAnyNew |= !before;
        now[name] = mark;
    }
    if (isAnyReplaced || isAnyNew || now.size() != known.marks.size())
        server.shared().change<KnownPictures>().marks = std::move(now);
    if (isAnyReplaced) server.shared().change<KnownPictures>().replacedAt = server.now();
    return server.shared().get<KnownPictures>().replacedAt > since;
}

std::string addressOfPresentPicture(const GameServer& server, const std::string& path) {
    const fs::path file = Folder(server.settings().content).at(path);
    return fs::exists(file) ? "/" + path + "?" + markOf(file) : "";
}

}
