#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <sstream>

namespace {

// The floors are the rows of the table in this file, from the ground up. A new folder needs a row there.
const std::string floorPlan = "docs/ARCHITECTURE.md";

// Interfaces, events and records that lower floors may include as well, as long as all that these bring along is open
// to them too. A line each, in any order.
const std::string listOfOpenHeaders = "tests/OpenHeaders.txt";

// This header lists the records that features keep in the player's document. It changes with each new feature, so
// nothing that belongs to others hangs on it.
const std::string featureRecords = "models/FeatureRecords.h";

// Features join the game through this header.
const std::string featureStart = "app/FeatureStart.h";

// Lists all managers and services, and may include everything of the client.
const std::string listOfAll = "app/GameStartupManager.cpp";

class Floors {
public:
    std::map<std::string, std::vector<std::string>> includes;  // of each file below src/

    Floors() {
        std::ifstream table(floorPlan);
        const std::regex row(R"(\| `([\w/]+/)` \|.*)");
        std::smatch found;
        for (std::string line; std::getline(table, line);)
            if (std::regex_match(line, found, row)) folders.push_back(found[1]);

        std::ifstream open(listOfOpenHeaders);
        for (std::string line; std::getline(open, line);) openToAll.insert(line);

        for (auto& file : std::filesystem::recursive_directory_iterator("src"))
            if (file.is_regular_file()) read(file.path());
    }

    // The rule that an include breaks; empty if it breaks none.
    std::string brokenRule(const std::string& file, const std::string& included) const {
        const std::size_t from = floorOf(file), to = floorOf(included);
        if (from == folders.size() || to == folders.size())
            return (from == folders.size() ? file : included) + " lies in none of the folders of " + floorPlan;
        if (isServers(included) && !isServers(file) && folders[from] != "programs/")
            return "the client does not contain the game server, which owns every folder called server/";
        if (included == featureRecords && !(file.starts_with("models/") && file.ends_with(".cpp")))
            return "only sources in models/ need the records of all features; include the one that is read";
        if (file == listOfAll || isServers(included)) return "";
        const std::string feature = innerFeature(included);
        if (!feature.empty() && !file.starts_with(feature))
            return "others may include only what lies directly in " + feature;
        if (to <= from) return "";
        const bool canJoin = file.starts_with("features/") || file.starts_with("debug/");
        if (included == featureStart && canJoin && file.ends_with("Start.cpp")) return "";
        const bool isPartOfDocument = file == featureRecords && included.starts_with("features/");
        if (!isPartOfDocument && openToAll.contains(included)) neededFromBelow.insert(included);
        if (!isPartOfDocument && !openToAll.contains(included))
            return folders[from] + " stands below " + folders[to] + " (" + floorPlan +
                   ") and may include only those of its headers that " + listOfOpenHeaders + " lists";
        if (auto header = includes.find(included); header != includes.end())
            for (auto& next : header->second)
                if (auto rule = brokenRule(file, next); !rule.empty()) return "it brings " + next + ", but " + rule;
        return "";
    }

    std::set<std::string> openToAll;
    mutable std::set<std::string> neededFromBelow;  // of those, by the includes that were asked about

    // Headers directly in a feature's folder that only the feature itself includes. Those that an open one brings along
    // are open as well, and so is the interface of a service.
    std::vector<std::string> loose() const {
        std::map<std::string, std::set<std::string>> users;
        for (auto& [file, included] : includes)
            for (auto& header : included) users[header].insert(file);
        std::set<std::string> isOpen;
        std::function<void(const std::string&)> open = [&](const std::string& header) {
            if (doorOf(header).empty() || !isOpen.insert(header).second) return;
            if (auto file = includes.find(header); file != includes.end()) std::ranges::for_each(file->second, open);
        };
        for (auto& [header, files] : users)
            for (auto& file : files)
                if (!file.starts_with(doorOf(header))) open(header);
        std::vector<std::string> found;
        for (auto& [file, included] : includes)
            if (!doorOf(file).empty() && file.ends_with(".h") && !file.ends_with("ServiceApi.h") &&
                !isOpen.contains(file))
                found.push_back(file);
        return found;
    }

private:
    std::vector<std::string> folders;

    void read(const std::filesystem::path& path) {
        auto& list = includes[path.lexically_relative("src").generic_string()];
        static constexpr std::string_view start = "#include \"";
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);)
            if (line.starts_with(start)) list.push_back(line.substr(start.size(), line.rfind('"') - start.size()));
    }

    std::size_t floorOf(const std::string& path) const {
        auto folder = std::ranges::find_if(folders, [&](auto& one) { return path.starts_with(one); });
        return std::size_t(folder - folders.begin());
    }

    static bool isServers(const std::string& path) {
        return path.starts_with("server/") || path.find("/server/") != std::string::npos;
    }

    // "features/store/" for what lies directly in it, else empty.
    static std::string doorOf(const std::string& path) {
        static const std::regex door("((features/[^/]+|account)/)[^/]+");
        std::smatch found;
        return std::regex_match(path, found, door) ? found[1].str() : "";
    }

    // "features/store/" or "account/" for what lies deeper in it, else empty.
    static std::string innerFeature(const std::string& path) {
        static const std::regex inner("((features/[^/]+|account)/)[^/]+/.*");
        std::smatch found;
        return std::regex_match(path, found, inner) ? found[1].str() : "";
    }
};

// Code that the game is meant to have, but that nothing uses yet, lies in folders of this name.
bool isSpare(const std::string& path) { return path.find("/repertoire/") != path.npos; }

std::string textOf(const std::filesystem::path& path) {
    std::string text(std::filesystem::file_size(path), ' ');
    std::ifstream(path).read(text.data(), std::streamsize(text.size()));
    return text;
}

// What stands in quotes behind each of these marks.
std::vector<std::string> quotedAfter(std::string_view mark, const std::string& text) {
    std::vector<std::string> found;
    for (auto at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
        const auto begin = text.find('"', at) + 1;
        found.push_back(text.substr(begin, text.find('"', begin) - begin));
    }
    return found;
}

// The headers that the game, a tool or a benchmark needs: one of them includes it, a blueprint names a component of it,
// or the server finds a page in it. Tests, samples and the repertoire itself don't count.
std::set<std::string> neededHeaders() {
    using Files = std::filesystem::recursive_directory_iterator;
    std::set<std::string> named, needed{"engine/Precompiled.h"};  // that one the build includes
    for (auto& file : Files("content/blueprints")) {
        if (file.path().extension() != ".blueprint" || file.path().parent_path().filename() == "Samples") continue;
        std::string text = textOf(file);
        std::ranges::replace_if(
            text, [](unsigned char c) { return !std::isalnum(c); }, ' ');
        std::istringstream words(text);
        named.insert(std::istream_iterator<std::string>(words), {});
    }
    for (const char* root : {"src", "tools", "benchmarks"})
        for (auto& file : Files(root)) {
            if (!file.is_regular_file() || isSpare(file.path().generic_string())) continue;
            const std::string text = textOf(file);
            const std::string own = file.path().lexically_relative("src").replace_extension(".h").generic_string();
            for (auto& header : quotedAfter("#include \"", text))
                if (header != own) needed.insert(header);
            for (auto& component : quotedAfter("ComponentClass<", text))
                if (named.contains(component)) needed.insert(own);
            if (text.find("const ServerPageClass<") != text.npos) needed.insert(own);
        }
    return needed;
}

}

TEST(Floors, KeepApartWhatNothingUses) {
    const auto needed = neededHeaders();
    for (auto& [file, included] : Floors().includes) {
        if (!file.ends_with(".h") || needed.contains(file) != isSpare(file)) continue;
        ADD_FAILURE() << "src/" << file
                      << (isSpare(file) ? " is used: it moves out of the repertoire, to its kin"
                                        : " is used by tests at most: it goes, or into the repertoire/ of its floor");
    }
}

TEST(Floors, CarryEveryInclude) {
    const Floors floors;
    ASSERT_GT(floors.includes.size(), 100u);
    for (auto& [file, includes] : floors.includes)
        for (auto& included : includes)
            if (auto rule = floors.brokenRule(file, included); !rule.empty())
                ADD_FAILURE() << "src/" << file << " includes " << included << ": " << rule;
    for (auto& header : floors.openToAll)
        EXPECT_TRUE(floors.neededFromBelow.contains(header))
            << "no lower floor needs " << header << ", which " << listOfOpenHeaders << " lists";
}

TEST(Floors, KeepAtAFeaturesDoorWhatOthersInclude) {
    for (auto& header : Floors().loose())
        ADD_FAILURE() << "src/" << header << " is included by its own feature alone: it belongs one folder down";
}

TEST(Floors, RefuseWhatGoesUpwards) {
    const Floors floors;
    const struct {
        const char *file, *included, *rule;  // a part of the rule; empty: may stand
    } cases[] = {
        {"assets/AssetManager.cpp", "app/StartupManager.h", "assets/ stands below app/"},
        {"assets/WebImage.cpp", "ui/widgets/UIUtil.h", "assets/ stands below ui/"},
        {"physics/course/LoadHoleManager.h", "assets/AssetSettings.h", "physics/course/ stands below assets/"},
        {"physics/simulation/SimulationManager.cpp", "physics/ball/Ball.h", "stands below physics/ball/"},
        {"physics/ball/Ball.cpp", "physics/simulation/SimulationManager.h", ""},
        {"net/services/ConnectionService.cpp", "account/UserServiceApi.h", ""},
        {"core/WebUtilManager.cpp", "account/UserServiceApi.h",
         "it brings models/UserSummary.h, but core/ stands below"},
        {"ui/localization/LocalizationService.cpp", "server/GameServer.h", "does not contain the game server"},
        {"net/services/server/ConnectionPage.cpp", "server/GameServer.h", ""},
        {"models/FeatureRecords.h", "features/clubs/ClubUserData.h", ""},
        {"models/User.cpp", "models/FeatureRecords.h", ""},
        {"features/clubs/service/ClubService.cpp", "models/FeatureRecords.h", "include the one that is read"},
        {"models/User.h", "features/clubs/ClubUserData.h", "models/ stands below features/"},
        {"features/store/shop/ShopScreen.cpp", "features/clubs/ClubServiceApi.h", ""},
        {"features/store/shop/ShopScreen.cpp", "features/store/service/StoreService.h", ""},
        {"menu/MenuScreen.cpp", "features/clubs/service/ClubService.h", "only what lies directly in features/clubs/"},
        {"menu/MenuScreen.cpp", "account/service/UserService.h", "only what lies directly in account/"},
        {"app/GameStartupManager.cpp", "features/clubs/service/ClubService.h", ""},
        {"features/clubs/service/ClubsStart.cpp", "app/FeatureStart.h", ""},
        {"features/clubs/service/ClubService.cpp", "app/FeatureStart.h", "features/ stands below app/"},
        {"app/FlowManager.cpp", "lobby/LobbyScreen.h", "lies in none of the folders"},
    };
    for (auto& [file, included, rule] : cases) {
        const std::string broken = floors.brokenRule(file, included);
        EXPECT_NE(broken.find(rule), std::string::npos) << file << " includes " << included << ": " << broken;
        EXPECT_EQ(broken.empty(), std::string(rule).empty()) << file << " includes " << included << ": " << broken;
    }
}
