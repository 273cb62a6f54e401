#pragma once
#include <set>

#include "core/services/SceneBehaviourSingleton.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/async/Routine.h"
#include "engine/describe/Fields.h"
#include "engine/files/Folder.h"
#include "ui/localization/Languages.h"

namespace Game {

// The texts of one language, by "file.key".
struct LocFileData {
    OrderedMap<std::string, std::string> locData;
    std::int64_t hashCode = 0;  // the server's version; 0 for the texts that came with the game
    static void describe(auto& f) {
        f("locData", &LocFileData::locData);
        f("hashCode", &LocFileData::hashCode);
    }
};

// The one place that user-facing texts come from. It keeps the whole table of one language: the newest one that the
// server sent, or else the one that came with the game. For a missing text it shows the key. When the table changes,
// texts in blueprints follow by themselves; code that has put a text together listens to `onLocalizationUpdated`.
class LocManager : public SceneBehaviourSingleton<LocManager> {
public:
    // Each language with its code, English included.
    using SupportedLanguages = std::vector<std::pair<SystemLanguage, std::string>>;

    void created() override;
    void destroyed() override;

    std::string defaultTranslate(std::string_view file, std::string_view key);
    std::string translate(std::string_view file, std::string_view key, const Replacements& replacements = {});
    bool hasTranslation(std::string_view file, std::string_view key) const {
        return localizationFile.locData.contains(getKey(file, key));
    }
    static std::string getKey(std::string_view file, std::string_view key) {
        return std::string(file) + "." + std::string(key);
    }
    // Puts the values in place of {name}, also inside values that were put in before. A {name} without a value stays as
    // it is.
    static std::string applyReplacements(std::string text, const Replacements& replacements);
    std::string getStringFromJson(const std::string& potentialJson) const { return localizedText(potentialJson); }
    std::string localizeNumber(std::int32_t number) const { return toText(number, NumberFormat::Thousands); }

    void setLanguage(const std::string& code);
    // Replaces the whole table by one from the server, unless that is already in use.
    void applyCurrentUpdatedLocData(const std::shared_ptr<LocFileData>& updatedLocData);
    std::int64_t currentLocState() const { return localizationFile.hashCode; }
    const std::string& currentLanguage() const { return language; }

    virtual const SupportedLanguages& supportedLanguages() const = 0;
    virtual void onStartupComplete() {}
    Routine startupInitializer();

    Event<> onLocalizationUpdated;
    LocFileData localizationFile;
    std::string defaultLanguage = "en";

    static constexpr std::string_view locFileExtension = ".lang", languagePreference = "user.language";

private:
    Folder folder() const;
    std::string fileName() const { return language + std::string(locFileExtension); }
    bool readStoredCopy();
    bool readBuiltInCopy(const std::string& code);
    void store();
    void tableChanged();

    std::string language = "en";
    std::string textsLanguage = "en";  // another one until the server sends the texts of a language that lacks them
    Replacements defaultReplacements;  // marks of old texts, then {name} for each text "base.name"
    std::set<std::string> missingKeys;
};

// The texts that came with the game, by their keys; none in a language that it does not have. A mistake in the file costs
// one text, and the server tells it.
OrderedMap<std::string, std::string> builtInTexts(World& world, const std::string& language);

// The text for that key if there is one, else `otherwise`.
inline std::string textOr(std::string_view file, const std::string& key, const std::string& otherwise) {
    const auto* texts = LocManager::instance();
    return texts && texts->hasTranslation(file, key) ? translate(file, key) : otherwise;
}

}
