#pragma once
#include <mutex>

#include "engine/describe/Written.h"
#include "server/GameServer.h"

// Reads what designers write. A mistake is told once when the server starts, with its file and line, and costs nobody
// anything else (engine/describe/Written.h).
//     const auto films = readContent<std::vector<ShownFilm>>(server, "films/films.json");
// What reads well may still be of no use, such as an offer with something that nobody sells. So a page that reads a
// file also uses all of it once: with Calendar::tryAll, or with `isOfUse`.
namespace Game {

// Whether a piece of content is of use: `use` does with it what players will cause. If that throws, the mistake is told,
// and the caller leaves the piece out. Names and numbers lead to its place in the file: {"sunday", "entries", "3"}.
bool isOfUse(GameServer& server, const std::string& file, const std::vector<std::string>& way,
             const std::function<void()>& use);

// Thrown by `use` for a mistake that is told, and leaves the rest of the piece of use.
struct SmallMistake : std::runtime_error {
    using runtime_error::runtime_error;
};

// How many mistakes are known of the file. With a sign missing, all of it may be one.
inline constexpr int allOfIt = 1'000'000;  // more than any other number
int mistakesInFile(const GameServer& server, const std::string& file);

// Looks at a file each minute, and calls this once its text is another one or it has come or gone. For what a host
// changes while people play. The page reads the file again and tells its players. Where something was wrong in the file,
// it may only have named what comes later, such as a picture: then this is also called when other files have changed.
void whenWritten(GameServer& server, const std::string& file, std::function<void()> changed);

// False if there is no such file, or signs are missing in it. Then it can hide what nobody has taken out.
bool isWhole(const GameServer& server, const std::string& file);

// Reads what players get only once, such as a gift: throws the first mistake that is in it, so that it waits until all of it
// is mended. With a sign missing anywhere in the file, nobody knows what belongs to it.
template <class T>
T readWithoutMistake(GameServer& server, const std::string& file, const Json& written,
                     const engine::WrittenReferences& own = {});

// Logs those that are new.
void tellMistakes(const GameServer& server, const std::vector<std::string>& found);
// To be called with the text that is read: those of another one are told anew if they are found again. Once for each
// text, however many pages read the file, and whenever they do. `named` is the state of what the file may name: after a
// change there they are looked for again, and those that are still there aren't logged once more.
void forgetMistakes(const GameServer& server, const std::string& file, const std::string& text,
                    const std::string& named = {});
// All that are known in this server's content, also those that another server of this process has found.
std::set<std::string> mistakesIn(const GameServer& server);

namespace contentFiles {
std::string nameOf(const GameServer& server, const std::string& file);
// A text that changes when somebody writes the file; empty if there is none.
std::string markOf(const std::filesystem::path& file);
// Of the files below a folder, by their paths there. Hosts write at any moment: a file that goes meanwhile is left out.
std::map<std::string, std::string> marksBelow(const std::filesystem::path& folder);
std::string stateOfNamed(const GameServer& server);  // another text once anything has changed that a file may name
engine::WrittenReferences referencesIn(GameServer& server, engine::WrittenReferences own);
}

// An empty T if there is no such file. `own` checks names of types that only this page knows; those of
// models/GameDataVocabulary.h and pictures are checked anyway. What is shared needs no copy, and is never changed.
template <class T>
std::shared_ptr<const T> shareContent(GameServer& server, const std::string& file,
                                      const engine::WrittenReferences& own = {}) {
    struct Known {
        std::string text, named;
        std::shared_ptr<const T> content;
        engine::WrittenMistakes mistakes;
    };
    static std::mutex mutex;  // tests start many servers, with the same files
    static std::map<std::string, Known> known;
    const auto text = engine::Folder(server.settings().content).read(file);
    if (!text) return std::make_shared<T>();
    forgetMistakes(server, file, *text);
    const std::string name = contentFiles::nameOf(server, file);
    std::lock_guard lock(mutex);
    Known& read = known[name];
    const bool hadMistakes = !read.mistakes.all.empty();
    if (!read.content || read.text != *text || (hadMistakes && read.named != contentFiles::stateOfNamed(server))) {
        read.text = *text;
        read.mistakes = {};
        read.content = std::make_shared<T>(
            engine::readWritten<T>(*text, name, read.mistakes, contentFiles::referencesIn(server, own)));
        if (!read.mistakes.all.empty()) read.named = contentFiles::stateOfNamed(server);
    }
    tellMistakes(server, read.mistakes.all);
    return read.content;
}
template <class T>
T readContent(GameServer& server, const std::string& file, const engine::WrittenReferences& own = {}) {
    return *shareContent<T>(server, file, own);
}

template <class T>
T readWithoutMistake(GameServer& server, const std::string& file, const Json& written,
                     const engine::WrittenReferences& own) {
    if (!isWhole(server, file)) throw std::runtime_error("this waits until no sign is missing in the file");
    engine::WrittenMistakes mistakes;
    T content = engine::readWritten<T>(writeJson(written), "", mistakes, contentFiles::referencesIn(server, own));
    if (!mistakes.all.empty()) throw std::runtime_error(mistakes.all.front());
    return content;
}

// For content that names other content. Each of these says what is missing, or nothing if the name leads to something.
std::string missingPicture(const GameServer& server, const std::string& path);  // "/images/news/wind.png"
std::string missingText(const GameServer& server, const std::string& key);      // "guilds.season.dawn-title"
void expectPlayers(GameServer& server, const std::vector<std::string>& ids,
                   const std::string& member = "players");  // throws a SmallMistake

// Throws it as a mistake in the content, if something is missing.
inline void expectNamed(const std::string& missing) {
    if (!missing.empty()) throw std::runtime_error(missing);
}

}
