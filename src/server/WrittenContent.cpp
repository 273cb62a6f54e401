#include "server/WrittenContent.h"

#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"
#include "server/NamedContent.h"

namespace Game {

static std::mutex mistakesMutex;
static std::map<std::string, std::set<std::string>> mistakesKnown;  // by the folder of the content

void tellMistakes(const GameServer& server, const std::vector<std::string>& found) {
    std::lock_guard lock(mistakesMutex);
    for (auto& mistake : found)
        if (mistakesKnown[server.settings().content].insert(mistake).second) logWarning(mistake);
}
std::set<std::string> mistakesIn(const GameServer& server) {
    std::lock_guard lock(mistakesMutex);
    return mistakesKnown[server.settings().content];
}

void forgetMistakes(const GameServer& server, const std::string& file, const std::string& text) {
    static std::map<std::string, std::string> texts;  // by the file, the last one
    std::lock_guard lock(mistakesMutex);
    const std::string name = contentFiles::nameOf(server, file), place = name + ":";
    if (std::exchange(texts[name], text) == text) return;
    std::erase_if(mistakesKnown[server.settings().content], [&](auto& each) { return each.starts_with(place); });
}

void whenWritten(GameServer& server, const std::string& file, std::function<void()> changed) {
    const auto read = [&server, file] { return Folder(server.settings().content).read(file); };
    server.every(std::chrono::minutes(1), [&server, file, read, changed = std::move(changed),
                                           known = std::make_shared<std::optional<std::string>>(read())] {
        const auto text = read();
        if (text == *known || text == "") return;  // an empty one is being written right now
        forgetMistakes(server, file, text.value_or(""));
        changed();
        *known = text;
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
WrittenReferences contentFiles::referencesIn(GameServer& server, WrittenReferences own) {
    own.merge(referencesTo(gameDataOf(server)));
    own.emplace(typeid(std::string), [&server](auto& text, Written&) { return missingPicture(server, text); });
    return own;
}

}
