#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "engine/describe/Json.h"
#include "core/text/Translation.h"
#include "engine/files/Folder.h"
#include "models/GolfUtils.h"

using namespace engine;

namespace {

using Texts = OrderedMap<std::string, std::string>;

Texts textsIn(const std::filesystem::path& folder, const std::string& language) {
    auto text = Folder(folder).read(language + ".lang");
    return text ? readJson<Texts>(*text) : Texts();
}

std::vector<std::string> filesBelow(const std::filesystem::path& folder, std::initializer_list<std::string_view> endings) {
    std::vector<std::string> files;
    for (auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (std::ranges::find(endings, file.path().extension().string()) != endings.end()) files.push_back(file.path().string());
    return files;
}

std::set<std::string> marksOf(const std::string& text) {
    static const std::regex mark(R"(\{[a-zA-Z0-9_]+\})");
    return {std::sregex_token_iterator(text.begin(), text.end(), mark), {}};
}

}

// A text that is missing, or that lost the place for a name or a number, shows in the game as a key or a gap.
TEST(Texts, AreThereInEveryLanguage) {
    const Texts english = textsIn("content/Data/Localization", "en");
    ASSERT_GT(english.size(), 50u);
    for (const char* language : {"de", "ja"}) {
        const Texts texts = textsIn("content/Data/Localization", language);
        for (auto& [key, text] : english) {
            const std::string* other = texts.get(key);
            EXPECT_TRUE(other && !other->empty()) << key << " in " << language;
            if (other) EXPECT_TRUE(std::ranges::includes(marksOf(text), marksOf(*other))) << key << " in " << language;
        }
        for (auto& [key, text] : texts) EXPECT_TRUE(english.contains(key)) << key << " is only in " << language;
    }
}

TEST(Texts, AreThereForAllThatCodeNames) {
    const Texts english = textsIn("content/Data/Localization", "en");
    static const std::regex call(R"re(\b(?:defaultTranslate|translate|Translate)\(\s*"([A-Za-z]+)",\s*"([^"]+)"\s*([,)]))re");
    int found = 0;
    for (const std::string& file : filesBelow("src", {".cpp", ".h"})) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        const std::string code = text.str();
        for (std::sregex_iterator at(code.begin(), code.end(), call), end; at != end; ++at, ++found)
            EXPECT_TRUE(english.contains((*at)[1].str() + "." + (*at)[2].str())) << (*at)[0] << " in " << file;
    }
    EXPECT_GT(found, 10);
}

// Keys that are put together out of values.
TEST(Texts, AreThereForAllValues) {
    const Texts english = textsIn("content/Data/Localization", "en");
    World world;
    World::Scope scope(world);
    auto expect = [&](const std::string& key) { EXPECT_TRUE(english.contains(key)) << key; };
    world.part<Qorvane::Translation>().translate = [&](std::string_view file, std::string_view key, const Qorvane::Replacements&) {
        expect(std::string(file) + "." + std::string(key));
        return std::string();
    };
    for (auto& each : enumTable<Game::BagType>()) expect("bagType." + std::string(each.name));
    for (auto& each : enumTable<Game::DivisionType>()) expect("leagues." + std::string(each.name));
    for (auto& each : enumTable<Game::ClubType>()) expect("inventory.clubtype-" + std::string(each.name));
    for (auto& each : enumTable<Game::HoleResult>()) Game::GolfUtils::getHoleResultText(Game::HoleResult(each.value));
    for (auto& each : enumTable<Game::ClubAttributes>()) {
        Game::GolfUtils::getLabelForClubAttribute(Game::ClubAttributes(each.value));
        Game::GolfUtils::getClubAttributeDefinition(Game::ClubAttributes(each.value));
    }
    for (auto& each : enumTable<Game::BallAttributes>()) {
        Game::GolfUtils::getLabelForBallAttribute(Game::BallAttributes(each.value), true);
        Game::GolfUtils::getBallAttributeDefinition(Game::BallAttributes(each.value));
    }
}
