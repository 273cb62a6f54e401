#include "../HolesOnly.h"
#include "../Phone.h"
#include "../Switches.h"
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

void expectToPlay(Phone& phone) {
    phone.reachMenu();
    const std::pair<const char*, const char*> tabs[] = {{"friends", BlueprintPaths::FriendsScreen},
                                                        {"store", BlueprintPaths::StoreScreen},
                                                        {"bag", BlueprintPaths::BagInventoryScreen},
                                                        {"clubs", "ClubHouseScreen"},
                                                        {"home", BlueprintPaths::MainMenuScreen}};
    for (auto& [tab, screen] : tabs) {
        while (!phone.canTap(tab) && phone.canTap("backButton")) phone.tap("backButton");
        phone.tap(tab);
        EXPECT_TRUE(phone.shows(screen)) << tab << "\n" << phone.whatIsThere();
        if (testing::Test::HasFailure()) return;
    }
    phone.play("TournamentWidget");
    EXPECT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    if (!switches::contentMistakes) return;  // a match takes minutes
    phone.press(Key::Back);
    phone.tap("headToHeadButton");
    phone.tap("playFlag", 0);
    Finger finger(phone.world, [&] { phone.frame(); });
    EXPECT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    if (testing::Test::HasFailure()) return;
    finger.play();
    EXPECT_TRUE(finger.until([&] { return finger.canPlay(); }, 90, [&] { phone.frame(); })) << phone.whatIsThere();
}

}

TEST(ContentMistakes, CostNobodyAnythingElse) {
    int first = 0, count = 2;
    switches::contentMistakes.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        World shelf;
        const Folder& disk = shelf.part<DataFolder>();
        const Mistake mistake(seed);
        SCOPED_TRACE(std::to_string(seed) + " " + mistake.what);
        LogCapture log;
        GameServer server({.content = contentWith(disk, mistake.file, mistake.text),
                           .made = holesOnly(disk),
                           .bundles = disk.at("bundles").string()});
        std::string told;
        for (auto& each : mistakesIn(server)) told += "\n    " + each.substr(each.find("content-"));
        if (switches::contentMistakes) std::printf("%d %s%s\n", seed, mistake.what.c_str(), told.c_str());
        Phone phone(server);
        expectToPlay(phone);
        if (HasFailure()) {
            for (auto& [level, line] : log.lines)
                if (level != LogLevel::Info) std::printf("%s\n", line.c_str());
            return;
        }
    }
}

TEST(ContentMistakes, TheGameHasNone) {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    GameServer server({.made = holesOnly(disk), .bundles = disk.at("bundles").string()});
    const auto mistakes = mistakesIn(server);
    EXPECT_TRUE(mistakes.empty()) << *mistakes.begin() << "\nand " << mistakes.size() - 1 << " more";
}
