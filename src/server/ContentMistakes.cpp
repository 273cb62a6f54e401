/*
 * Keeps two sets of mistakes for each content folder: those present now, and those already logged.
 * Whoever reads a file calls forgetMistakes with its text first and tellMistakes with what was
 * found afterwards; the other way round, mistakes just found in a changed text would be dropped.
 */
#include "engine/log/Log.h"
#include "server/WrittenContent.h"

// What is wrong in the content. All servers of this process that use the same folder share it.
namespace Game {

namespace {

struct KnownMistakes {
    struct FileState {
        std::string text, named;
    };
    std::set<std::string> present, logged;
    std::map<std::string, FileState> files;  // as they were when somebody last looked for mistakes
};

// To be held for as long as the reference from knownIn is used.
std::mutex mistakesMutex;
KnownMistakes& knownIn(const GameServer& server) {
    static std::map<std::string, KnownMistakes> byFolder;
    return byFolder[server.settings().content];
}

}

std::set<std::string> mistakesIn(const GameServer& server) {
    std::lock_guard lock(mistakesMutex);
    return knownIn(server).present;
}

void tellMistakes(const GameServer& server, const std::vector<std::string>& found) {
    std::lock_guard lock(mistakesMutex);
    KnownMistakes& known = knownIn(server);
    for (auto& mistake : found) {
        known.present.insert(mistake);
        if (known.logged.insert(mistake).second) logWarning(mistake);
    }
}

void forgetMistakes(const GameServer& server, const std::string& file, const std::string& text,
                    const std::string& named) {
    const auto isInFile = [place = contentFiles::nameOf(server, file) + ":"](auto& each) {
        return each.starts_with(place);
    };
    std::lock_guard lock(mistakesMutex);
    KnownMistakes& known = knownIn(server);
    auto& last = known.files[file];
    const bool isOther = last.text != text, namesOthers = !named.empty() && !last.named.empty() && last.named != named;
    if (isOther) std::erase_if(known.logged, isInFile);
    // If only `named` differs, `logged` stays, so tellMistakes fills `present` again without a
    // second warning.
    if (isOther || namesOthers) std::erase_if(known.present, isInFile);
    // A caller without `named` leaves the stored state while the text is the same, so the next
    // caller with one still notices a change.
    if (isOther || !named.empty()) last.named = named;
    last.text = text;
}

}
