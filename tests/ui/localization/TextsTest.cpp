/*
 * Compares the text tables, content files and pages with each other and with the keys that code
 * asks for. The English table is the reference: other languages are held against it, and so are
 * keys found in the sources. Literal keys are found by searching src with a pattern, while keys
 * built from values are caught by running the code that builds them with a replaced translate
 * function. The paths are relative, so the tests have to run in the folder that holds content and
 * src.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "models/Equipment.h"
#include "models/GearAttributes.h"
#include "models/HoleResult.h"
#include "models/Pins.h"
#include "models/TournamentConfig.h"
#include "ui/localization/Languages.h"

using namespace engine;
using namespace Game;

namespace {

using Texts = OrderedMap<std::string, std::string>;

// A missing file gives an empty table, so the comparison reports each key as missing instead of
// stopping at the file.
Texts textsIn(const std::filesystem::path& folder, const std::string& language) {
    auto text = Folder(folder).read(language + ".lang");
    return text ? readJson<Texts>(*text) : Texts();
}

// A file that cannot be opened gives an empty string and no error, so a caller that depends on the
// content has to check for it.
std::string contentOf(const std::filesystem::path& file) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

constexpr std::string_view singular = "-singular";

std::vector<std::string> codes() {
    std::vector<std::string> all;
    for (const Language& each : allLanguages()) all.push_back(each.code);
    return all;
}
// These languages may leave out the keys that end in -singular.
bool hasOneForm(const std::string& language) {  // "1 day" is written like "2 days"
    return std::set<std::string>{"ja", "zh", "zh-tw", "tr"}.contains(language);
}

// "Win {coins}, {name}" gives {coins} and {name}; braces with a space or a quote inside are no
// mark. The set keeps the marks sorted, which std::ranges::includes requires.
std::set<std::string> marksOf(const std::string& text) {
    static const std::regex mark(R"(\{[a-zA-Z0-9_]+\})");
    return {std::sregex_token_iterator(text.begin(), text.end(), mark), {}};
}

}

// A text that is missing, or that lost the place for a name or a number, shows in the game as a key or a gap.
TEST(Texts, AreThereInEveryLanguage) {
    const Texts english = textsIn("content/Data/Localization", "en");
    // Stops here if the English file was not read, since the loops below would then have nothing
    // to compare.
    ASSERT_GT(english.size(), 50u);
    for (const std::string& language : codes()) {
        const Texts texts = textsIn("content/Data/Localization", language);
        for (auto& [key, text] : english) {
            if (key.ends_with(singular) && hasOneForm(language)) continue;
            const std::string* other = texts.get(key);
            EXPECT_TRUE(other && !other->empty()) << key << " in " << language;
            if (other) EXPECT_TRUE(std::ranges::includes(marksOf(text), marksOf(*other))) << key << " in " << language;
        }
        for (auto& [key, text] : texts) EXPECT_TRUE(english.contains(key)) << key << " is only in " << language;
    }
    // A key for one needs the general key beside it: a.day-singular passes only if a.day exists
    // too.
    for (auto& [key, text] : english)
        if (key.ends_with(singular))
            EXPECT_TRUE(english.contains(key.substr(0, key.size() - singular.size()))) << key << " is for one of what?";
}

// Names, rules and news stand in each language beside the other, and each page has a file of its own.
TEST(Texts, OfContentAndPagesAreThereInEveryLanguage) {
    // This is a std::function because it has to call itself. An object whose "en" is a text counts
    // as a set of translations and must have a text for each language. The search then goes on
    // into its members, and ends at values that are neither list nor object.
    const std::function<void(const Json&, const std::string&)> look = [&](const Json& value, const std::string& where) {
        if (const auto* list = value.as<Json::List>())
            for (auto& inner : *list) look(inner, where);
        const auto* object = value.as<Json::Object>();
        if (!object) return;
        if (value["en"].as<std::string>())
            for (const std::string& language : codes())
                EXPECT_TRUE(value[std::string_view(language)].as<std::string>())
                    << where << ": " << value["en"].asText() << " in " << language;
        for (auto& [key, inner] : *object) look(inner, where);
    };
    for (const char* folder : {"content/events", "content/films", "content/clubs"})
        for (auto& file : std::filesystem::directory_iterator(folder))
            if (file.path().extension() == ".json") look(readJson(contentOf(file)), file.path());
    for (const std::string& language : codes())
        for (const char* page : {"help", "news", "privacy", "terms"})
            EXPECT_TRUE(std::filesystem::exists("content/pages/" + std::string(page) + "." + language + ".html"))
                << page << " in " << language;
}

// {coins} becomes the text "base.coins" wherever it stands, before a caller's own value could come there.
TEST(Texts, NamesOfPlacesAreFreeForTheirValues) {
    // Cutting off the braces turns the 7 characters of {coins} into the 5 of coins, and the check
    // fails if base.coins is a text.
    for (const std::string& language : codes()) {
        const Texts texts = textsIn("content/Data/Localization", language);
        for (auto& [key, text] : texts)
            for (const std::string& mark : marksOf(text))
                EXPECT_FALSE(texts.contains("base." + mark.substr(1, mark.size() - 2)))
                    << key << " has " << mark << " in " << language;
    }
}

// Git keeps the lines of both sides where two people change the same text (.gitattributes).
TEST(Texts, StandThereOnce) {
    for (const std::string& language : codes()) {
        std::set<std::string> known;
        std::ifstream file("content/Data/Localization/" + language + ".lang");
        // Raw lines are read because a parsed table need not show that a key came twice. The part
        // before the first quote, colon and space is compared, so each key needs a line of its
        // own; otherwise the two counts below would differ.
        for (std::string line; std::getline(file, line);)
            if (const auto end = line.find("\": "); end != line.npos)
                EXPECT_TRUE(known.insert(line.substr(0, end)).second) << line << " in " << language;
        EXPECT_EQ(known.size(), textsIn("content/Data/Localization", language).size());
    }
}

// A file and a key side by side, wherever code has them: in a call of `translate`, in a filter, in a table. "reward."
// or "clubtype-" is the beginning of keys.
TEST(Texts, AreThereForAllThatCodeNames) {
    const Texts english = textsIn("content/Data/Localization", "en");
    auto hasKeyFrom = [&](const std::string& beginning) {
        return std::ranges::any_of(english, [&](auto& text) { return text.first.starts_with(beginning); });
    };
    // Group 2 is the file and group 3 the key. The optional part between them skips a condition,
    // and group 4 is then its other branch: translate("game", won ? "a" : "b") is checked as
    // game.a and game.b.
    static const std::regex pair(
        R"re((ranslate\(\s*)?"([A-Za-z]+)",\s*(?:[^"();]*\?\s*)?"([^"\n]+)"(?:\s*:\s*"([^"\n]+)")?)re");
    int found = 0;
    for (auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (!file.is_regular_file()) continue;
        const std::string code = contentOf(file);
        for (std::sregex_iterator at(code.begin(), code.end(), pair), end; at != end; ++at) {
            const std::string folder = (*at)[2].str() + ".";
            // Outside a translate call, two strings side by side count only if English has keys
            // under the first one. Inside a call, an unknown file is a failure.
            if (!(*at)[1].matched && !hasKeyFrom(folder)) continue;
            for (int group : {3, 4}) {
                if (!(*at)[group].matched) continue;
                const std::string key = folder + (*at)[group].str();
                bool isBeginning = key.ends_with('.') || key.ends_with('-') || key.ends_with('_');
                EXPECT_TRUE(isBeginning ? hasKeyFrom(key) : english.contains(key)) << (*at)[0] << " in " << file.path();
                ++found;
            }
        }
    }
    // If the pattern no longer matched anything, no key would be checked and the loop would pass
    // in silence.
    EXPECT_GT(found, 30);
}

// Keys that are put together out of values.
TEST(Texts, AreThereForAllValues) {
    const Texts english = textsIn("content/Data/Localization", "en");
    World world;
    World::Scope scope(world);
    auto expect = [&](const std::string& key) { EXPECT_TRUE(english.contains(key)) << key; };
    // Replaces the lookup, so that each key the called code puts together is checked against
    // English. The results of the calls below are ignored.
    world.part<Game::Translation>().translate = [&](std::string_view file, std::string_view key,
                                                    const Game::Replacements&) {
        expect(std::string(file) + "." + std::string(key));
        return std::string();
    };
    // Single minutes cover the short times. From 200 on, steps of 55 minutes stay below an hour,
    // so no hour is skipped on the way to 40 days.
    for (int minutes = 0; minutes < 60 * 24 * 40; minutes += minutes < 200 ? 1 : 55)
        for (auto format : {TimeUtilFormatter::timeElapsedFormat, TimeUtilFormatter::timeElapsedFormatFriends})
            format(std::chrono::minutes(minutes));
    for (int seconds = 0; seconds < 3600 * 24 * 3; seconds += seconds < 200 ? 1 : 1800)
        for (auto format : {TimeUtilFormatter::timeRemainingFormat, TimeUtilFormatter::timeRemainingFormatShort,
                            TimeUtilFormatter::timeRemainingFormatApproximation})
            format(std::chrono::seconds(seconds), TimeUtilFormatter::Negative::AsItIs);
    for (auto& each : enumTable<Game::PinType>()) Game::TournamentConfigItem::getPinTypeName(Game::PinType(each.value));
    for (auto& each : enumTable<Game::PropPinReward::PropTypes>()) {
        Game::PropPinReward reward;
        reward.propType = Game::PropPinReward::PropTypes(each.value);
        reward.getRewardTitle();
    }
    const std::string balls = contentOf("content/gamedata/balls.json");
    static const std::regex category(R"re(\{"ballId": "([^"]+)"\})re");
    // Without a match the loop below would run zero times and check nothing.
    ASSERT_TRUE(std::regex_search(balls, category));
    for (std::sregex_token_iterator at(balls.begin(), balls.end(), category, 1), end; at != end; ++at)
        Game::BallProgressionItem::CategoryInfo{*at}.localizedBallName();
    // For these three the key is put together here, from a prefix and the name of the enum value.
    for (auto& each : enumTable<Game::BagType>()) expect("bagType." + std::string(each.name));
    for (auto& each : enumTable<Game::DivisionType>()) expect("leagues." + std::string(each.name));
    for (auto& each : enumTable<Game::ClubType>()) expect("inventory.clubtype-" + std::string(each.name));
    for (auto& each : enumTable<Game::HoleResult>()) Game::getHoleResultText(Game::HoleResult(each.value));
    for (auto& each : enumTable<Game::ClubAttributes>()) {
        Game::getLabelForClubAttribute(Game::ClubAttributes(each.value));
        Game::getClubAttributeDefinition(Game::ClubAttributes(each.value));
    }
    for (auto& each : enumTable<Game::BallAttributes>()) {
        // Both values of isPin are tried, as each may lead to a different key.
        for (bool isPin : {true, false}) Game::getLabelForBallAttribute(Game::BallAttributes(each.value), isPin);
        Game::getBallAttributeDefinition(Game::BallAttributes(each.value));
    }
}
