/*
 * Loads the text table of one language, answers lookups from it and tells the rest of the game
 * when it changes. A switch takes the stored copy of the server's texts or else the built-in file;
 * a table from the server replaces either and is stored for the next start. Both ways end in
 * `tableChanged`, which brings number styles, replacements and visible texts into line. `language`
 * is the chosen language and `textsLanguage` that of the table; they differ while a language has
 * no texts of its own yet.
 */
#include "ui/localization/LocManager.h"

#include "assets/AssetManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/blueprint/KeyedTexts.h"
#include "engine/describe/Written.h"
#include "engine/files/Content.h"
#include "engine/files/Preferences.h"
#include "engine/log/ContentMistake.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

// Some of the texts are written for web pages.
const Replacements markupRewrites = {{"<span>", ""},   {"</span>", ""},  {"<p>", ""},    {"</p>", "\n"},
                                     {"<br />", "\n"}, {"<br/>", "\n"},  {"<br>", "\n"}, {"</br>", "\n"},
                                     {"<em>", "<b>"},  {"</em>", "</b>"}};
constexpr std::string_view basePrefix = "base.", singularEnding = "-singular";

static std::string builtInFile(const std::string& code) {
    return "Data/Localization/" + code + std::string(LocManager::locFileExtension);
}

static void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    // The search goes on behind the inserted text, so a value that contains its own mark cannot
    // cause an endless loop.
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}

void LocManager::created() {
    SceneBehaviourSingleton::created();
    if (auto* initializers = StartupInitializerManager::instance())
        initializers->addInitializer<ServiceLocator, AssetManager>(this, &LocManager::startupInitializer);
    world().part<Translation>().translate = [this](std::string_view file, std::string_view key,
                                                   const Replacements& replacements) {
        return translate(file, key, replacements);
    };
    // Always gives a text, because a screen must open even if the server's texts are older than the screen.
    world().part<TextSource>().find = [this](std::string_view file, std::string_view key) {
        return std::optional(defaultTranslate(file, key));
    };
}

void LocManager::destroyed() {
    // Both parts hold functions that use `this`, so they are emptied before this object goes.
    world().part<Translation>() = {};
    world().part<TextSource>() = {};
    SceneBehaviourSingleton::destroyed();
}

std::string LocManager::defaultTranslate(std::string_view file, std::string_view key) {
    std::string whole = getKey(file, key);
    const std::string* found = localizationFile.locData.get(whole);
    if (!found) {
        // Warns once for each key until the table changes, and not at all while there is no table.
        // The content mistake is told only if the built-in file lacks the key as well.
        if (!localizationFile.locData.empty() && missingKeys.insert(whole).second) {
            LOG_WARNING("no text \"" + whole + "\" in " + language);
            const std::string file = builtInFile(textsLanguage);
            const auto written = world().part<Content>().read(file);  // a new text is there before the server sends it
            if (!written || written->find("\"" + whole + "\"") == written->npos)
                tellContentMistake(file + ": there is no text \"" + whole + "\"");
        }
        return whole;
    }
    std::string text = *found;
    // The marks in `defaultReplacements` start with one of these two characters. A new kind of
    // mark that starts otherwise would have to be added here.
    if (text.find_first_of("<{") == text.npos) return text;  // it has nothing to replace
    for (auto& [from, to] : defaultReplacements) replaceAll(text, from, to);
    return text;
}

std::string LocManager::translate(std::string_view file, std::string_view key, const Replacements& replacements) {
    // "One day", not "one days". Japanese has few such texts, and French says "no day".
    const auto isOne = [this](std::string_view value) {
        // Goes by the language of the table, not the chosen one, because the grammar must fit the
        // text that is shown.
        return value == "1" || (value == "0" && textsLanguage == "fr");
    };
    // Only the first replacement decides, so the count has to come first. With the key "days" and
    // a first value of "1", this looks for "days-singular" and falls back to "days" if there is
    // none.
    if (!replacements.empty() && isOne(replacements.front().second))
        if (const std::string one = std::string(key).append(singularEnding); hasTranslation(file, one))
            return applyReplacements(defaultTranslate(file, one), replacements);
    return applyReplacements(defaultTranslate(file, key), replacements);
}

std::string LocManager::applyReplacements(std::string text, const Replacements& replacements) {
    if (replacements.empty()) return text;
    // Collected before anything is replaced, so a mark that comes in with a value counts only if
    // the text had it too. With a = "{b}" and b = "x", the text "{a} {b}" becomes "x x", but "{a}"
    // alone becomes "{b}".
    std::vector<std::string> marks;  // marks of the original text
    for (std::size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
        std::size_t close = open + 1;
        // The cast is needed because `isalnum` is undefined for negative values, which bytes of
        // non-Latin letters can have as plain `char`. A brace pair that is empty or holds other
        // characters, such as "{a b}", is no mark.
        while (close < text.size() && (std::isalnum(static_cast<unsigned char>(text[close])) || text[close] == '_'))
            ++close;
        if (close < text.size() && text[close] == '}' && close > open + 1)
            marks.push_back(text.substr(open, close - open + 1));
    }
    for (const std::string& mark : marks) {
        auto found = std::ranges::find(replacements, std::string_view(mark).substr(1, mark.size() - 2),
                                       [](auto& each) -> std::string_view { return each.first; });
        if (found != replacements.end()) replaceAll(text, mark, found->second);
    }
    return text;
}

Folder LocManager::folder() const { return world().part<DataFolder>().inside("Localization"); }

void LocManager::setLanguage(const std::string& code) {
    LOG_INFO("LocManager: Set Language '" + code + "'");
    bool isSupported = std::ranges::any_of(supportedLanguages(), [&](auto& each) { return each.second == code; });
    if (!isSupported) LOG_ERROR("Language " + code + " is not supported, setting to default " + defaultLanguage);
    // Has to be set before the copies are read or stored, because `fileName` is made from it.
    language = isSupported ? code : defaultLanguage;
    // A stored copy of the game's own texts is no newer than the built-in ones.
    if (!readStoredCopy() || localizationFile.hashCode == 0) {
        // If the language has no built-in texts, the table in use stays, and English steps in only
        // when there is none at all.
        if (readBuiltInCopy(language))
            store();
        else if (localizationFile.locData.empty())
            readBuiltInCopy("en");  // until the server sends the language
        // Also when the texts are still those of the language before, so that the server sends the new ones.
        localizationFile.hashCode = 0;
    }
    auto& preferences = world().part<Preferences>();
    preferences.set(std::string(languagePreference), language);
    preferences.save();
    tableChanged();
}

// Removes a damaged copy, which would otherwise spoil every start.
bool LocManager::readStoredCopy() {
    auto text = folder().read(fileName());
    if (!text) return false;
    try {
        auto read = readJson<LocFileData>(*text);
        // Lands in the handler below, so a copy without texts is removed like a damaged one. The
        // table in use is replaced only after this check and stays whole on failure.
        if (read.locData.empty()) throw std::runtime_error("no texts");
        localizationFile = std::move(read);
        textsLanguage = language;
        return true;
    } catch (const std::exception& error) {
        logWarning("the stored texts in " + language + " are damaged: " + error.what());
        folder().remove(fileName());
        return false;
    }
}

OrderedMap<std::string, std::string> builtInTexts(World& world, const std::string& code) {
    const std::string file = builtInFile(code);
    const auto text = world.part<Content>().read(file);
    if (!text) tellContentMistake(file + ": is missing");
    WrittenMistakes mistakes;  // the server tells them
    // A missing file is read as an empty object and gives an empty table, which `readBuiltInCopy`
    // reports as false.
    return readWritten<OrderedMap<std::string, std::string>>(text.value_or("{}"), file, mistakes);
}

bool LocManager::readBuiltInCopy(const std::string& code) {
    LocFileData read;
    read.locData = builtInTexts(world(), code);
    if (read.locData.empty()) return false;
    // `read` still has hash code 0, which marks the texts as built-in.
    localizationFile = std::move(read);
    textsLanguage = code;
    return true;
}

void LocManager::store() {
    try {
        folder().write(fileName(), writeJson(localizationFile));
    } catch (const std::exception& error) {
        logWarning(std::string("texts not stored: ") + error.what());  // then the next start uses the older ones
    }
}

// Order matters here: number styles and default replacements must fit the new table before texts
// are changed and listeners run, because lookups made then already use them.
void LocManager::tableChanged() {
    world().part<Translation>().language = textsLanguage;
    const auto its = std::ranges::find(allLanguages(), textsLanguage, &Language::code);
    const bool isKnown = its != allLanguages().end();
    numberStyle() = isKnown ? its->numbers : NumberStyle();
    numberHabits() = isKnown ? its->habits : NumberHabits();
    defaultReplacements = markupRewrites;
    // The text "base.coins" would add the mark "{coins}". The replacements run in this order,
    // after the markup, so a base text can use the mark of another only if that one comes later in
    // the table.
    for (auto& [key, text] : localizationFile.locData)
        if (key.starts_with(basePrefix))
            defaultReplacements.emplace_back("{" + key.substr(basePrefix.size()) + "}", text);
    // The new table may lack other texts, or the same ones in another language, so warnings start
    // afresh.
    missingKeys.clear();
    if (const auto* service = serviceIfAny<GameDataServiceApi>())
        if (const auto gameData = service->getCachedGlobalGameData()) nameCourses(*gameData);
    changeTexts(world());
    onLocalizationUpdated();
}

void LocManager::applyCurrentUpdatedLocData(const std::shared_ptr<LocFileData>& updatedLocData) {
    // Null or an empty table means that there is nothing to take over, and an equal hash code that
    // this version is in use already.
    if (!updatedLocData || updatedLocData->locData.empty() || updatedLocData->hashCode == currentLocState()) return;
    localizationFile = *updatedLocData;
    // The table does not name its language and is taken to be in the chosen one. The caller has to
    // make sure of that, as `takePushedLocData` does with its flag.
    textsLanguage = language;
    store();
    tableChanged();
}

Routine LocManager::startupInitializer() {
    // Comes first, because `setLanguage` falls back to this when the stored choice is not
    // supported.
    defaultLanguage = languageOfDevice();
    auto& preferences = world().part<Preferences>();
    const std::string key(languagePreference), chosen = preferences.text(key);
    setLanguage(chosen.empty() ? defaultLanguage : chosen);
    // `setLanguage` has just written the preference, so it is taken out again here.
    if (chosen.empty()) preferences.remove(key), preferences.save();  // until one is chosen, it follows the device
    onStartupComplete();
    co_return;
}

}
