#include "../HolesOnly.h"
#include "../Phone.h"
#include "../Switches.h"
#include "../features/h2h/EndedHole.h"
#include "../play/Finger.h"
#include "OwnContent.h"
#include "assets/BlueprintPaths.h"
#include "engine/describe/JsonScanner.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "server/WrittenContent.h"

// Somebody has made a mistake in the content. The server names it, and players don't notice much.
// CONTENT_MISTAKES="0 1000" ./test ContentMistakes makes a thousand, one at a time; "4711 1" makes that one again.
using namespace Game;

namespace {

// A value in a file, and the way to it: "heron-nine entries 0 config".
struct WrittenValue {
    std::string way;
    std::size_t from, value, to;  // `from` is where its name begins
};

class Values : engine::detail::JsonScanner {
public:
    explicit Values(const std::string& text) : JsonScanner(text) { look(""); }
    std::vector<WrittenValue> all;

private:
    std::size_t now() const { return std::size_t(at - begin); }
    void look(std::string way) {
        blanks();
        const auto add = [&](const std::string& step, std::size_t from) {
            const std::size_t value = now(), place = all.size();
            all.push_back({way + (way.empty() ? "" : " ") + step, from, value, 0});
            look(all.back().way);
            all[place].to = now();
        };
        if (at != end && *at == '{') {
            members([&](std::string_view name) {
                const std::string named = "\"" + std::string(name) + "\"";
                add(std::string(name), std::string_view(begin, now()).rfind(named));
            });
        } else if (at != end && *at == '[') {
            int index = 0;
            elements([&] { add(std::to_string(index++), now()); });
        } else {
            skip();
        }
    }
};

struct Mistake {
    std::string file, text, what;

    explicit Mistake(int seed) {
        Random random(std::uint64_t(seed) * 2654435761u + 1);
        std::vector<std::string> files;
        for (const char* folder : {"gamedata", "events", "store", "clubs", "mastery", "films", "people"})
            for (auto& name : Folder("content").inside(folder).files())
                if (name.ends_with(".json") && name != "remote.json") files.push_back(folder + ("/" + name));
        file = files[std::size_t(random.between(0, int(files.size())))];
        text = Folder("content").read(file).value();
        const auto values = Values(text).all;
        const WrittenValue value = values[std::size_t(random.between(0, int(values.size())))];
        if (random.between(0, 2)) {
            what = " is wrong";
            text.replace(value.value, value.to - value.value, text[value.value] == '"' ? "\"nonsense\"" : "\"some\"");
        } else {
            what = " is missing";
            const std::size_t next = text.find_first_not_of(" \n", value.to);
            const std::size_t before = text.find_last_not_of(" \n", value.from - 1);
            if (text[next] == ',')
                text.erase(value.from, next + 1 - value.from);
            else if (text[before] == ',')
                text.erase(before, value.to - before);
            else
                text.erase(value.from, value.to - value.from);
        }
        what = file + ": " + value.way + what;
    }
};

struct Tested {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    GameServer server;

    explicit Tested(const std::map<std::string, std::string>& files)
        : server({.content = files.empty() ? "content" : contentWith(disk, files),
                  .made = holesOnly(disk),
                  .bundles = disk.at("bundles").string()}) {}
    std::string told() const {
        std::string all;
        for (auto& each : mistakesIn(server)) all += "\n    " + each.substr(each.find("own-content"));
        return all;
    }
};

// Opens each tab and the tournaments, and plays a match.
void expectToPlay(GameServer& server) {
    Phone phone(server);
    phone.reachMenu();
    const std::pair<const char*, const char*> tabs[] = {{"friends", BlueprintPaths::FriendsScreen},
                                                        {"store", BlueprintPaths::StoreScreen},
                                                        {"bag", BlueprintPaths::BagInventoryScreen},
                                                        {"clubs", "ClubHouseScreen"},
                                                        {"home", BlueprintPaths::MainMenuScreen}};
    for (auto& [tab, screen] : tabs) {
        while (!phone.canTap(tab) && phone.canTap("backButton")) phone.tap("backButton");
        phone.tap(tab);
        ASSERT_TRUE(phone.shows(screen)) << tab << "\n" << phone.whatIsThere();
    }
    phone.play("TournamentWidget");
    ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    phone.tap("headToHeadButton");
    phone.tap("playFlag", 0);
    Finger finger(phone.world, [&] { phone.frame(); });
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    finger.play();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }, 10)) << phone.whatIsThere();
    finger.play();
    phone.rest(6);
    endHole(server, phone.user()->id, -1);  // the rest of it would take minutes
    ASSERT_TRUE(phone.shows(BlueprintPaths::MatchResultsScreen)) << phone.whatIsThere();
    phone.tap("quietButton");
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("playFlag"); }, 10)) << phone.whatIsThere();
}

}

TEST(ContentMistakes, AreToldAndCostNobodyAnythingElse) {
    constexpr const char *offers = "events/offers.json", *tournaments = "events/tournaments.json";
    const auto offerOf = [](const std::string& good) {
        return "{\n\"of-" + good + R"(": {"first": "2026-01-01T00:00:00Z", "interval": "P1D", "length": "P1D",
            "entries": [{"goods": ["store.)" +
               good + R"("], "saves": 10}]},)";
    };
    const struct {
        const char *file, *what;
        std::string by;
        const char* told;
    } mistakes[] = {
        {offers, "{", offerOf("ballPack.dewdrop.7"), "the store does not sell store.ballPack.dewdrop.7"},
        {offers, "{", offerOf("masteryPinPack.5"), "no offer can have a masteryPinPack"},
        {tournaments, R"(["heron", 1,)", R"(["heron", 31,)", "heron has no hole 31"},
        {tournaments, R"("type": "CrestalPassRule")", R"("type": "UserListRule")", "nobody can meet"},
        {"gamedata/challenges.json", R"(["whisper", 1,)", R"(["whisper", 31,)", "whisper has no hole 31"},
        {"gamedata/balls.json", R"("powerMult": 1,)", R"("powerMult": "far",)", "powerMult: expected a number"},
        {"Data/Localization/en.lang", "\",\n", ",\n", "a quote is missing"},
    };
    std::map<std::string, std::string> files;
    for (auto& each : mistakes) {
        std::string& text = files.try_emplace(each.file, Folder("content").read(each.file).value()).first->second;
        text.replace(text.find(each.what), std::string_view(each.what).size(), each.by);
    }
    Tested tested(files);
    const std::string told = tested.told();
    for (auto& each : mistakes) EXPECT_NE(told.find(each.told), told.npos) << each.told << " is not in" << told;
    expectToPlay(tested.server);
}

TEST(ContentMistakes, AnyValueMayBeMissingOrWrong) {
    int first = 0, count = 1;
    switches::contentMistakes.read(first, count);
    for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
        const Mistake mistake(seed);
        SCOPED_TRACE(std::to_string(seed) + " " + mistake.what);
        LogCapture log;
        const std::map<std::string, std::string> files{{mistake.file, mistake.text}};
        Tested tested(files);
        if (switches::contentMistakes) std::printf("%d %s%s\n", seed, mistake.what.c_str(), tested.told().c_str());
        expectToPlay(tested.server);
        if (!HasFailure()) continue;
        for (auto& [level, line] : log.lines)
            if (level != LogLevel::Info) std::printf("%s\n", line.c_str());
    }
}

TEST(ContentMistakes, TheGameHasNone) {
    const Tested tested({});
    const auto mistakes = mistakesIn(tested.server);
    EXPECT_TRUE(mistakes.empty()) << *mistakes.begin() << "\nand " << mistakes.size() - 1 << " more";
}
