#include "server/WrittenContent.h"

#include "engine/log/Log.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"
#include "server/NamedContent.h"

namespace Game {

namespace {

struct WrittenState {
    std::optional<std::string> text;
    std::string named{};  // only known for a file with mistakes, or when it was written anew
};

}

static std::mutex mistakesMutex;
// By the folder of the content: those that are there, and those that were logged.
static std::map<std::string, std::set<std::string>> mistakesKnown, mistakesTold;

void tellMistakes(const GameServer& server, const std::vector<std::string>& found) {
    std::lock_guard lock(mistakesMutex);
    for (auto& mistake : found) {
        mistakesKnown[server.settings().content].insert(mistake);
        if (mistakesTold[server.settings().content].insert(mistake).second) logWarning(mistake);
    }
}
std::set<std::string> mistakesIn(const GameServer& server) {
    std::lock_guard lock(mistakesMutex);
    return mistakesKnown[server.settings().content];
}

static bool hasMistakes(const GameServer& server, const std::string& file) {
    const std::string place = contentFiles::nameOf(server, file) + ":";
    return std::ranges::any_of(mistakesIn(server), [&](auto& each) { return each.starts_with(place); });
}

void forgetMistakes(const GameServer& server, const std::string& file, const std::string& text,
                    const std::string& named) {
    struct Last {
        std::string text, named;
    };
    static std::map<std::string, Last> states;  // by the file
    std::lock_guard lock(mistakesMutex);
    const std::string name = contentFiles::nameOf(server, file), place = name + ":";
    const auto isInFile = [&](auto& each) { return each.starts_with(place); };
    Last& last = states[name];
    const bool isOther = last.text != text;
    if (isOther) std::erase_if(mistakesTold[server.settings().content], isInFile);
    if (isOther || (!named.empty() && !last.named.empty() && last.named != named))
        std::erase_if(mistakesKnown[server.settings().content], isInFile);
    last.text = text;
    if (isOther || !named.empty()) last.named = named;
}

void whenWritten(GameServer& server, const std::string& file, std::function<void()> changed) {
    const auto read = [&server, file] { return Folder(server.settings().content).read(file); };
    server.every(std::chrono::minutes(1),
                 [&server, file, read, changed = std::move(changed), known = std::make_shared<WrittenState>(read())] {
                     WrittenState now{read()};
                     const bool isSame = now.text == known->text;
                     if (now.text == "") return;  // it is being written right now
                     if (isSame && !hasMistakes(server, file)) return;
                     now.named = contentFiles::stateOfNamed(server);
                     if (isSame && now.named == known->named) return;
                     forgetMistakes(server, file, now.text.value_or(""), now.named);
                     changed();
                     *known = now;
                 });
}

bool isWhole(const GameServer& server, const std::string& file) {
    const auto text = Folder(server.settings().content).read(file);
    WrittenMistakes mistakes;
    if (text) (void)parseWritten(*text, file, mistakes);
    return text && mistakes.all.empty();
}

static std::string placeOf(const GameServer& server, const std::string& file, const std::vector<std::string>& way) {
    WrittenMistakes known;
    const std::string name = contentFiles::nameOf(server, file);
    const Written whole = parseWritten(Folder(server.settings().content).read(file).value_or(""), name, known);
    const Written* place = &whole;
    for (auto& step : way) {
        const auto index = readNumber<std::size_t>(step);
        const Written* next = place->kind != Written::Kind::List         ? place->member(step)
                              : index && *index < place->elements.size() ? &place->elements[*index]
                                                                         : nullptr;
        if (!next) break;
        place = next;
    }
    return place->file ? place->place() : name;
}

bool isOfUse(GameServer& server, const std::string& file, const std::vector<std::string>& way,
             const std::function<void()>& use) {
    try {
        use();
        return true;
    } catch (const std::exception& error) {
        tellMistakes(server, {placeOf(server, file, way) + ": " + error.what()});
        return dynamic_cast<const SmallMistake*>(&error) != nullptr;
    }
}

std::string contentFiles::nameOf(const GameServer& server, const std::string& file) {
    return server.settings().content + "/" + file;
}
std::string contentFiles::stateOfNamed(const GameServer& server) {
    const Folder content(server.settings().content);
    ContentHash all;
    for (const char* folder : {"events", "images", "Data/Localization"}) {
        std::map<std::string, std::filesystem::file_time_type> files;
        std::error_code isMissing;
        for (auto& file : std::filesystem::recursive_directory_iterator(content.at(folder), isMissing))
            if (file.is_regular_file()) files[file.path().string()] = file.last_write_time();
        for (auto& [path, written] : files) all.add(path).add(std::to_string(written.time_since_epoch().count()));
    }
    return all.text();
}
WrittenReferences contentFiles::referencesIn(GameServer& server, WrittenReferences own) {
    own.merge(referencesTo(gameDataOf(server)));
    own.emplace(typeid(std::string), [&server](auto& text, Written&) { return missingPicture(server, text); });
    return own;
}

}
