/*
 * Keeps a list of the mistakes known in each content folder and watches files for changes. What
 * isOfUse and other readers find goes to tellMistakes, which logs it once for each text of the
 * file; forgetMistakes takes it off again when the text, or what the file names, has changed.
 * whenWritten compares a file each minute, forgets its mistakes and then lets the page read it
 * anew. A mistake belongs to a file by its beginning, the file's full name and a colon, so a
 * message without that is neither counted nor forgotten.
 */
#include "server/WrittenContent.h"

#include "engine/files/ZipFile.h"
#include "engine/log/Log.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

struct WrittenState {
    // Nothing if there is no file, which is not the same as an empty text.
    std::optional<std::string> text;
    std::string named{};  // only known for a file with mistakes, or when it was written anew
};

}

int mistakesInFile(const GameServer& server, const std::string& file) {
    const std::string place = contentFiles::nameOf(server, file) + ":";
    const auto all = mistakesIn(server);
    const auto count = std::ranges::count_if(all, [&](auto& each) { return each.starts_with(place); });
    // One known mistake in a file that doesn't parse gives 1'000'000 instead of 1, as that one may
    // hide others.
    return count > 0 && !isWhole(server, file) ? allOfIt : int(count);
}

void whenWritten(GameServer& server, const std::string& file, std::function<void()> changed) {
    const auto read = [&server, file] { return Folder(server.settings().content).read(file); };
    server.every(std::chrono::minutes(1),
                 [&server, file, read, changed = std::move(changed), known = std::make_shared<WrittenState>(read())] {
                     WrittenState now{read()};
                     const bool isSame = now.text == known->text;
                     // A file that is gone has no text at all and passes here, so its going counts
                     // as a change. `known` stays as it was, and the next look compares with the
                     // last full text.
                     if (now.text == "") return;  // it is being written right now
                     if (isSame && mistakesInFile(server, file) == 0) return;
                     // This walks through three folders, so it comes after the cheaper checks.
                     now.named = contentFiles::stateOfNamed(server);
                     if (isSame && now.named == known->named) return;
                     // Before `changed`, so that what the page finds while it reads is kept and
                     // not forgotten again.
                     forgetMistakes(server, file, now.text.value_or(""), now.named);
                     changed();
                     *known = now;
                 });
}

bool isWhole(const GameServer& server, const std::string& file) {
    const auto text = Folder(server.settings().content).read(file);
    WrittenMistakes mistakes;
    // No type is given here, so only the signs are checked, not whether the values fit.
    if (text) (void)parseWritten(*text, file, mistakes);
    return text && mistakes.all.empty();
}

static const Written* partOf(const Written& whole, const std::string& step) {
    if (whole.kind != Written::Kind::List) return whole.member(step);
    // Elements count from 0: "3" leads to the fourth. With three elements, or a step that is no
    // number, it leads nowhere.
    const auto index = readNumber<std::size_t>(step);
    return index && *index < whole.elements.size() ? &whole.elements[*index] : nullptr;
}

// As far as the way leads.
static std::string placeOf(const GameServer& server, const std::string& file, const std::vector<std::string>& way) {
    // Filled by the parser and then dropped, since only the place is wanted.
    WrittenMistakes known;
    const std::string name = contentFiles::nameOf(server, file);
    const Written whole = parseWritten(Folder(server.settings().content).read(file).value_or(""), name, known);
    const Written* place = &whole;
    for (auto& step : way) {
        const Written* part = partOf(*place, step);
        if (!part) break;
        place = part;
    }
    // Without a place in the file its bare name is given, which still fits the beginning that
    // mistakes are found by.
    return place->file ? place->place() : name;
}

bool isOfUse(GameServer& server, const std::string& file, const std::vector<std::string>& way,
             const std::function<void()>& use) {
    try {
        use();
        return true;
    } catch (const std::exception& error) {
        // The file is read and parsed again for the line, but only after something has failed.
        tellMistakes(server, {placeOf(server, file, way) + ": " + error.what()});
        return dynamic_cast<const SmallMistake*>(&error) != nullptr;
    }
}

std::string contentFiles::nameOf(const GameServer& server, const std::string& file) {
    return server.settings().content + "/" + file;
}
std::string contentFiles::markOf(const fs::path& file) {
    std::error_code isMissing;
    const auto size = fs::file_size(file, isMissing);  // a folder has none
    // Both calls are checked, because the file can go between them. A size of 120 and a time of 5
    // give "120-5".
    if (isMissing) return "";
    const auto written = fs::last_write_time(file, isMissing).time_since_epoch().count();
    return isMissing ? "" : std::to_string(size) + "-" + std::to_string(written);
}
std::map<std::string, std::string> contentFiles::marksBelow(const fs::path& folder) {
    // Sorted by path, so the order in which the disk lists the files doesn't change what
    // stateOfNamed makes of them.
    std::map<std::string, std::string> marks;
    std::error_code error;
    for (fs::recursive_directory_iterator file(folder, error), end; !error && file != end; file.increment(error))
        if (const std::string mark = markOf(file->path()); !mark.empty())
            marks[file->path().lexically_relative(folder).generic_string()] = mark;
    return marks;
}
std::string contentFiles::stateOfNamed(const GameServer& server) {
    const Folder content(server.settings().content);
    ContentHash all;
    for (const char* folder : {"events", "images", "Data/Localization"})
        for (auto& [path, mark] : marksBelow(content.at(folder))) all.add(folder).add(path).add(mark);
    return all.text();
}
WrittenReferences contentFiles::referencesIn(GameServer& server, WrittenReferences own) {
    own.merge(referencesTo(gameDataOf(server)));
    // Stands for all plain strings; those that don't begin with /images/ pass as no picture. It
    // holds a reference to the server, which has to outlive the result.
    own.emplace(typeid(std::string), [&server](auto& text, Written&) { return missingPicture(server, text); });
    return own;
}

std::string missingPicture(const GameServer& server, const std::string& path) {
    if (!path.starts_with("/images/")) return "";  // on another server
    // "/images/news/wind.png" is looked up as "images/news/wind.png" in the content folder. A path
    // that isPathInside refuses is told as absent without a look at the disk.
    const std::string file = path.substr(1);
    const bool isThere = isPathInside(file) && Folder(server.settings().content).exists(file);
    return isThere ? "" : "there is no picture " + path;
}

void expectPlayers(GameServer& server, const std::vector<std::string>& ids, const std::string& member) {
    // Stops at the first unknown id. As a SmallMistake it is told by isOfUse, which still returns
    // true.
    for (auto& id : ids)
        if (!server.findPlayer(id)) throw SmallMistake(member + ": there is no player " + id);
}

std::string missingText(const GameServer& server, const std::string& key) {
    const auto texts = Folder(server.settings().content).read("Data/Localization/en.lang");
    const bool isReadable = texts && texts->find('\0') == texts->npos;  // else that alone is told
    // A plain search for the quoted key with the colon right behind it, not a parse, and in the
    // English texts only.
    return !isReadable || texts->find("\"" + key + "\":") != texts->npos ? "" : "there is no text " + key;
}

// What is wrong in the content. All servers of this process that use the same folder share it.
namespace {

struct KnownMistakes {
    struct FileState {
        std::string text, named;
    };
    // `present` is what is wrong now, `logged` what the log has already. They differ after a
    // change in named files, which empties only the first for that file.
    std::set<std::string> present, logged;
    std::map<std::string, FileState> files;  // as they were when somebody last looked for mistakes
};

std::mutex mistakesMutex;
// Call it with mistakesMutex held, and keep it held while using the result: the map and what is in
// it are shared.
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
    // A named state counts as changed only if both the old and the new one are known; the first is
    // just noted. From "x" to "y" with the same text, `present` is emptied for the file but
    // `logged` is not.
    const bool isOther = last.text != text, namesOthers = !named.empty() && !last.named.empty() && last.named != named;
    if (isOther) std::erase_if(known.logged, isInFile);
    if (isOther || namesOthers) std::erase_if(known.present, isInFile);
    // A caller that knows no named state leaves the noted one alone, unless the text is new and
    // the old state no longer belongs to it.
    if (isOther || !named.empty()) last.named = named;
    last.text = text;
}

}
