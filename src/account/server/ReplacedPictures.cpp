#include "account/server/AccountPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

// In the shared state.
struct KnownPictures {
    Map<std::string, std::string> marks;  // by their files
    Instant replacedAt{};                 // when one of them was seen to be another one
    static void describe(Fields<KnownPictures>& f) {
        f("marks", &KnownPictures::marks), f("replacedAt", &KnownPictures::replacedAt);
    }
};

}

// A picture that is away for a while keeps its mark: devices may still have the old one when another one comes.
bool werePicturesReplaced(GameServer& server, Instant since) {
    for (auto& [name, mark] : contentFiles::marksBelow(Folder(server.settings().content).at("images"))) {
        const std::string* before = server.shared().get<KnownPictures>().marks.get(name);
        if (before && *before == mark) continue;
        auto& known = server.shared().change<KnownPictures>();
        if (before) known.replacedAt = server.now();
        known.marks[name] = mark;
    }
    return server.shared().get<KnownPictures>().replacedAt > since;
}

std::string addressOfPresentPicture(const GameServer& server, const std::string& path) {
    const std::string mark = contentFiles::markOf(Folder(server.settings().content).at(path));
    return mark.empty() ? "" : "/" + path + "?" + mark;
}

}
