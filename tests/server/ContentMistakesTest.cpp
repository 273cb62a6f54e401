#include <gtest/gtest-spi.h>

#include <ranges>

#include "../Phone.h"
#include "../Switches.h"
#include "../features/h2h/EndedHole.h"
#include "../play/Finger.h"
#include "OwnServer.h"
#include "engine/describe/JsonScanner.h"
#include "engine/log/Log.h"
#include "features/equipment/ClubWindows.h"
#include "features/h2h/MatchScreens.h"
#include "features/social/FriendWindows.h"
#include "features/store/StoreWindows.h"
#include "features/tournaments/TournamentWindows.h"
#include "server/WrittenContent.h"
#include "ui/views/FlowManager.h"

// Somebody has made a mistake in the content. The server names it, and players don't notice much.
// All values are once missing, once wrong and once absurd, some 200 of them on each server. CONTENT_MISTAKES="0 211" ./test
// ContentMistakes plays on all these servers, "47 1" on that one again, and names the mistakes that bring trouble.
using namespace Game;

namespace {

// A value of a file that somebody has left out, or written wrong.
struct Mistake {
    std::string what;              // "gamedata/balls.json:12: dewdrop price is missing"
    std::size_t from = 0, to = 0;  // the text that `by` replaces; no line comes or goes
    std::string by;
    bool isOfAnotherKind = false;  // which nobody can overlook

    std::string place() const { return what.substr(0, what.find(": ")); }
    std::string file() const { return what.substr(0, what.find(':')); }
};

// Of the same kind as a value, as it stands in the file, and yet nothing that a host can have meant.
std::vector<std::string> absurdValues(const std::string& value) {
    if (value.starts_with("\"P") && readPeriod(readJson<std::string>(value)))
        return {R"("PT1S")", R"("PT1M")", R"("P100000D")", R"("P9999999D")"};
    if (value.starts_with('"') && readInstant(readJson<std::string>(value)))
        return {R"("0001-01-01T00:00:00Z")", R"("2999-01-01T00:00:00Z")"};
    const bool isNumber = value.find_first_not_of("-.0123456789") == value.npos;
    return isNumber ? std::vector<std::string>{"0", "-1", "1000000000"} : std::vector<std::string>();
}

// Finds all that may happen to each value of a file.
class MistakesOf : engine::detail::JsonScanner {
public:
    MistakesOf(const std::string& file, const std::string& text) : JsonScanner(text), file(file), text(text) {
        blanks();
        look("");
    }
    std::vector<Mistake> all;

private:
    std::size_t now() const { return std::size_t(at - begin); }
    void look(const std::string& way) {
        if (at != end && *at == '{') {
            members([&](std::string_view name) {
                const std::string named = "\"" + std::string(name) + "\"";
                add(way + " " + std::string(name), std::string_view(begin, now()).rfind(named));
            });
        } else if (at != end && *at == '[') {
            int index = 0;
            elements([&] { add(way + " " + std::to_string(index++), now()); });
        } else {
            skip();
        }
    }
    // Nothing can stand in for all clubs, or for one of their columns.
    bool isWholeTable(const std::string& way) const {
        const std::size_t inner = way.find(' ', 1);
        return file.starts_with("gamedata/") &&
               (inner == way.npos || way.substr(inner) == " rows" || way.substr(inner).starts_with(" columns"));
    }
    void add(const std::string& way, std::size_t from) {
        const std::size_t value = now();
        look(way);
        if (isWholeTable(way)) return;
        const std::size_t to = now(), next = text.find_first_not_of(" \n", to);
        const std::size_t before = text.find_last_not_of(" \n", from - 1);
        const auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(value), '\n');
        const std::string what = file + ":" + std::to_string(line) + ":" + way;
        const bool isText = text[value] == '"', hasParts = text[value] == '{' || text[value] == '[';
        all.push_back({what + " is wrong", value, to, isText ? "\"nonsense\"" : hasParts ? "7" : "\"some\"", !isText});
        all.push_back({what + " is missing", text[next] != ',' && text[before] == ',' ? before : from,
                       text[next] == ',' ? next + 1 : to, ""});
        for (Mistake* each : {&all.back(), &all.back() - 1})
            each->by.append(std::size_t(std::count(&text[each->from], &text[each->to], '\n')), '\n');
        for (auto& absurd : absurdValues(text.substr(value, to - value)))
            all.push_back({what + " is " + absurd, value, to, absurd});
    }

    const std::string &file, &text;
};

using Mistakes = std::vector<Mistake>;

// Everything that may happen to any value, spread over some servers. On each of them, no two mistakes meet.
std::vector<Mistakes> allMistakes() {
    constexpr std::size_t servers = 211;  // a prime number, so that the columns of a table take turns
    std::vector<Mistakes> all(servers);
    std::size_t first = 0;  // has the largest one of this file
    for (const char* folder :
         {"gamedata", "events", "store", "clubs", "mastery", "films", "people", "Data/Localization"})
        for (auto& name : Folder("content").inside(folder).files()) {
            const std::string file = folder + ("/" + name);
            if (!(name.ends_with(".json") || name.ends_with(".lang")) || name == "remote.json") continue;
            Mistakes its = MistakesOf(file, Folder("content").read(file).value()).all;
            std::ranges::stable_sort(its, std::greater(), [](auto& each) { return each.to - each.from; });
            std::vector<Mistakes> spread(servers);
            std::size_t next = first++;
            for (Mistake& mistake : its) {
                const auto meets = [&](auto& other) { return other.from < mistake.to && mistake.from < other.to; };
                while (std::ranges::any_of(spread[next % servers], meets)) ++next;
                spread[next++ % servers].push_back(std::move(mistake));
            }
            for (std::size_t i = 0; i < servers; ++i) std::ranges::move(spread[i], std::back_inserter(all[i]));
        }
    return all;
}

using Files = std::map<std::string, std::string>;

Files filesWith(Mistakes mistakes) {
    std::ranges::sort(mistakes, std::greater(), &Mistake::from);
    Files files;
    for (auto& each : mistakes)
        files.try_emplace(each.file(), Folder("content").read(each.file()).value())
            .first->second.replace(each.from, each.to - each.from, each.by);
    return files;
}

std::string mistakesToldBy(const GameServer& server) {
    std::string all;
    for (auto& each : mistakesIn(server)) all += "\n    " + each.substr(each.find("own-content"));
    return all;
}

// Opens each tab and the tournaments, and plays a match.
void expectToPlay(GameServer& server) {
    Phone phone(server);
    phone.reachMenu();
    if (phone.canTap("closeButton")) phone.tap("closeButton");  // of a message that has lost whom it is for
    const std::pair<const char*, const char*> tabs[] = {{"friends", friendsScreen},
                                                        {"store", storeScreen},
                                                        {"bag", bagInventoryScreen},
                                                        {"clubs", "ClubHouseScreen"},
                                                        {"home", mainMenuScreen}};
    for (auto& [tab, screen] : tabs) {
        while (!phone.canTap(tab) && phone.canTap("backButton")) phone.tap("backButton");
        phone.tap(tab);
        ASSERT_TRUE(phone.shows(screen)) << tab << "\n" << phone.whatIsThere();
    }
    phone.play("TournamentWidget");
    ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    phone.tap("headToHeadButton");
    phone.tap("playFlag", 0);
    Finger finger(phone.world, [&] { phone.frame(); });
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    finger.play();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }, 10)) << phone.whatIsThere();
    finger.play();
    phone.rest(6);
    // The rest of it would take minutes. With a wrong figure of a club, the other golfer may have given up by now.
    if (matchPlayedBy(server, phone.user()->id)) endHole(server, phone.user()->id, -1);
    // With a wrong figure of a club or a ground, the ball may roll for half a minute.
    ASSERT_TRUE(phone.runUntil([&] { return phone.shows(matchResultsScreen); }, 60)) << phone.whatIsThere();
    phone.tap("closeButton");
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("playFlag"); }, 10)) << phone.whatIsThere();
}

// What a player meets who comes to a server with these mistakes; nothing if all is well.
std::string troubleWith(const Mistakes& mistakes) {
    testing::TestPartResultArray failures;
    std::string trouble;
    {
        const testing::ScopedFakeTestPartResultReporter reporter(
            testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD, &failures);
        LogCapture log;
        try {
            OwnServer server(filesWith(mistakes));
            const std::string told = mistakesToldBy(*server);
            for (auto& each : mistakes)
                if (each.isOfAnotherKind) EXPECT_NE(told.find(each.file() + ":"), told.npos) << each.what;
            expectToPlay(*server);
        } catch (const std::exception& error) {
            trouble = error.what();
        }
        for (auto& [level, line] : log.lines)
            if (failures.size() && level == LogLevel::Error) trouble += "\n" + line;
    }
    for (int i = 0; i < failures.size(); ++i) trouble += std::string("\n") + failures.GetTestPartResult(i).message();
    return trouble;
}

// The first one that brings trouble together with those before it. `trouble` is what all bring, and then what these do.
Mistakes::iterator culpritIn(Mistakes& mistakes, std::string& trouble) {
    const auto counts = std::views::iota(std::size_t(0), mistakes.size() - 1);
    const auto last = std::ranges::partition_point(counts, [&](std::size_t last) {
        const std::string its = troubleWith({mistakes.begin(), mistakes.begin() + std::ptrdiff_t(last) + 1});
        if (!its.empty()) trouble = its;
        return its.empty();
    });
    return mistakes.begin() + (last - counts.begin());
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
        {offers, "{", offerOf("premiumPack.1"), "store.premiumPack.1 has no price in gems"},
        {offers, "{", offerOf("ballPack.dewdrop.10"), "the offer has no title"},
        {tournaments, R"(["heron", 1,)", R"(["heron", 31,)", "heron has no hole 31"},
        {tournaments, R"("type": "CrestalPassRule")", R"("type": "UserListRule")", "nobody can meet"},
        {tournaments, R"("series": "cup")", R"("series": "cups")", "there is no series cups to follow"},
        {tournaments, R"("openDuration": "PT4H")", R"("openDuration": "P300D")", "100 times the interval"},
        {"events/tasks.json", R"("DailyFinds")", R"("DailyFind")", "nothing counts DailyFind"},
        {"events/seasons.json", R"("look": ")", R"("look": "old-)", "track.json has no look old-"},
        {"events/cups.json", R"("crestal")", R"("crystal")", "the only series of cups is crestal"},
        {"events/minigolf.json", R"("tees": [0, 1])", R"("tees": [0, 1, 2])", "tees: expected 3"},
        {"events/luckyshot.json", R"("daily")", R"("dayly")", "expected daily, or a name that begins with pause"},
        {"events/clubs.json", R"("dawn")", R"("dwan")", "there is no text guilds.season.dwan-title"},
        {"events/messages.json", R"("coins_medium")", R"("coin_medium")", "there is no reward coin_medium"},
        {"events/messages.json", R"("length": "P28D")", R"("length": "four weeks")", "cannot read \"four weeks\""},
        {"events/messages.json", R"("heron-nine")", R"("heron-ten")", "no tournament, battle or challenge heron-ten"},
        {"gamedata/qschool.json", R"("modes")", R"("mode")", "no link leads to mode"},
        {"gamedata/challenges.json", R"(["whisper", 1,)", R"(["whisper", 31,)", "whisper has no hole 31"},
        {"gamedata/courses.json", R"("hole", "par")", R"("hole", "pars")", "par: expected 3 or more"},
        {"gamedata/courses.json", "[4, 3]]", "[4, 3], [5, 4]]", "courses/whisper/hole-5.txt"},
        {"gamedata/courses.json", "[9, 5]]", "[9, 5], [10, 4]]", "nobody can play it before its text is mended"},
        {"gamedata/tours.json", R"(["whisper", 3,)", R"(["heron", 10,)", "heron has no hole 10"},
        {"gamedata/tours.json", R"("tour": 2, "matchConfigId": "tour-2")", R"("tour": 1, "matchConfigId": "tour-1")",
         "this is tour 2"},
        {"gamedata/tours.json", R"("coinCost": 100,)", R"("coinCost": 1000000000,)", "the first tour is open to all"},
        {"gamedata/tours.json", R"("coinCost": 200,)", R"("coinCost": -1,)", "coinCost: expected 0 or more"},
        {"gamedata/settings.json", R"("pinsEarnedRequired": 10)", R"("pinsEarnedRequired": 1000000000)",
         "expected something like 10"},
        {"gamedata/looks.json", R"("frames")", R"("frame")", "frames: is missing"},
        {"clubs/talk.json", R"("leader": {)", R"("leeder": {)", "nobody speaks of leeder"},
        {"films/films.json", R"("whisper 1")", R"("whisper")", "there is no such hole"},
        {"gamedata/balls.json", R"("powerMult": 1,)", R"("powerMult": "far",)", "powerMult: expected a number"},
        {"Data/Localization/en.lang", "\",\n", ",\n", "a quote is missing"},
    };
    Files files{{"courses/heron/hole-10.txt", "hole\n"}};  // never made
    for (auto& each : mistakes) {
        std::string& text = files.try_emplace(each.file, Folder("content").read(each.file).value()).first->second;
        text.replace(text.find(each.what), std::string_view(each.what).size(), each.by);
    }
    // Saved in the letters of one country, it has hardly a Japanese name.
    std::string& names = files["people/names.json"] = Folder("content").read("people/names.json").value();
    std::ranges::replace_if(
        names, [](char letter) { return letter < 0; }, '\xff');
    OwnServer server(files);
    const std::string told = mistakesToldBy(*server);
    EXPECT_NE(told.find("the file is not saved as UTF-8"), told.npos) << told;
    for (auto& each : mistakes) EXPECT_NE(told.find(each.told), told.npos) << each.told << " is not in" << told;
    EXPECT_EQ(told.find("more than 100 times"), told.npos) << "by the length that stands in for another one:" << told;
    expectToPlay(*server);
}

TEST(ContentMistakes, AnyValueMayBeMissingOrWrong) {
    std::vector<Mistakes> all = allMistakes();
    std::size_t first = 0, count = 1;
    switches::contentMistakes.read(first, count);
    for (std::size_t i = first; i < std::min(first + count, all.size()); ++i) {
        Mistakes& mistakes = all[i];
        if (switches::contentMistakes) std::cout << i << ": " << mistakes.size() << " mistakes" << std::endl;
        for (std::string trouble; !mistakes.empty() && !(trouble = troubleWith(mistakes)).empty();) {
            if (switches::contentMistakes) std::cout << "One of them brings trouble:\n" << trouble << std::endl;
            const auto culprit = culpritIn(mistakes, trouble);
            ADD_FAILURE() << culprit->what << "\n" << trouble;
            mistakes.erase(culprit);
        }
    }
}

TEST(ContentMistakes, TheGameHasNone) {
    OwnServer server({});
    const auto mistakes = mistakesIn(*server);
    EXPECT_TRUE(mistakes.empty()) << *mistakes.begin() << "\nand " << mistakes.size() - 1 << " more";
}
