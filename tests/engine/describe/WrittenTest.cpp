/*
 * Checks the reader for JSON that people write by hand, which reports mistakes in a list and goes
 * on instead of throwing. One sound text serves as the model: each case spoils one spot, reads the
 * result and compares the first message, the spoiled club and all the others with what is
 * expected. Further tests cover a file in the wrong encoding and the form with columns and rows,
 * where names are given once and values follow by position.
 */
#include "engine/describe/Written.h"

#include <gtest/gtest.h>

#include "engine/describe/Fields.h"

using namespace engine;

namespace {

enum class Kind { Driver, Putter };

struct Club {
    std::string id;
    Kind kind{};
    int level = 0, price = 0;
    std::vector<std::string> marks;
    static void describe(Fields<Club>& f) {
        f("id", &Club::id), f("kind", &Club::kind), f("level", &Club::level), f("price", &Club::price);
        f("marks", &Club::marks);
    }
};
using Clubs = OrderedMap<std::string, Club>;

// The messages expected below count these lines from 1: oak is on 2, elm on 3, ash on 4, yew on 5
// to 7 and fir on 8. The brace that closes yew stands alone so that a case can remove or double
// it. Changing the layout breaks the cases.
constexpr std::string_view sound = R"({
  "oak": {"id": "oak", "kind": "Driver", "level": 1, "price": 10},
  "elm": {"id": "elm", "kind": "Driver", "level": 2, "price": 20},
  "ash": {"id": "ash", "kind": "Putter", "level": 3, "price": 30},
  "yew": {
    "id": "yew", "kind": "Putter", "level": 4, "price": 40
  },
  "fir": {"id": "fir", "kind": "Putter", "level": 5, "price": 50}
}
)";

// Puts a club into one line, so that a single comparison covers all but its marks. A club that was
// not read gives "none" rather than a crash.
std::string lineOf(const Clubs& clubs, const std::string& id) {
    const Club* club = clubs.get(id);
    return !club ? "none"
                 : club->id + " " + std::string(enumText(club->kind)) + " " + std::to_string(club->level) + " " +
                       std::to_string(club->price);
}

}

// Each mistake is named, and the club has what its neighbours make likely. All others stay as they are written.
TEST(Written, AMistakeCostsNothingElse) {
    struct Case {
        const char *what, *by, *told, *club, *line;
    };
    // The columns are the text to replace, its replacement, the start of the message after
    // "clubs:", the club concerned and how that club must read. A lost number is filled in from
    // the clubs around it: the price of elm becomes 20, half-way between 10 and 30, and the level
    // of ash becomes 3, between 2 and 4. A lost id comes from the key.
    const Case cases[] = {
        {R"("oak", "kind")", R"("oak, "kind")", "2: a quote is missing", "oak", "oak Driver 1 10"},
        {R"("price": 20)", R"("price": cheap)", "3: expected a number, or quotes around cheap", "elm",
         "elm Driver 2 10"},
        {R"("price": 20)", R"("price": 20,5)", "3: a number has a point", "elm", "elm Driver 2 10"},
        {R"("price": 20)", R"("price": "20")", "3: price: expected a number", "elm", "elm Driver 2 10"},
        {R"("price": 20)", R"("price": 1e999)", "3: a number out of range", "elm", "elm Driver 2 10"},
        {R"("id": "ash")", "\"id\": \"a\nsh\"", "4: a text has a letter that cannot be read", "ash",
         "a sh Putter 3 30"},
        {R"("id": "ash")", "\"id\": \"a\xffsh\"", "4: the file is not saved as UTF-8", "ash", "a sh Putter 3 30"},
        {R"("price": 20)", R"("pricce": 20)", "3: pricce: nothing is called this", "elm", "elm Driver 2 10"},
        {R"("level": 3, )", "", "4: level: is missing here", "ash", "ash Putter 3 30"},
        {R"("id": "ash")", R"("id": 5)", "4: id: expected a text", "ash", "ash Putter 3 30"},
        {R"("kind": "Putter")", R"("kind": "Puttr")", "4: kind: expected one of Driver", "ash", "ash Driver 3 30"},
        {"30},", "30}", "4: \",\" is missing", "ash", "ash Putter 3 30"},
        {"  },", "  ,", "7: \"}\" is missing", "yew", "yew Putter 4 40"},
        {"  },", "  }},", "7: \"}\" is too many", "yew", "yew Putter 4 40"},
        {"50}", "50},", "8: \",\" is too many", "fir", "fir Putter 5 50"},
        {R"({"id": "fir", "kind": "Putter", "level": 5, "price": 50})", "7", "8: fir: expected an object", "fir",
         "fir Putter 5 40"},
    };
    // The untouched text must give no mistakes, as its clubs are the measure for all cases.
    WrittenMistakes none;
    const Clubs all = readWritten<Clubs>(sound, "clubs", none);
    EXPECT_TRUE(none.all.empty()) << none.all.front();
    for (auto& each : cases) {
        std::string text(sound);
        // Only the first match is replaced, so each text must occur first in the club that is
        // meant. One that does not occur at all makes replace throw.
        text.replace(text.find(each.what), std::string_view(each.what).size(), each.by);
        WrittenMistakes mistakes;
        const Clubs clubs = readWritten<Clubs>(text, "clubs", mistakes);
        ASSERT_FALSE(mistakes.all.empty()) << text;
        // Only the first message is compared, and only its beginning, so a case may bring further
        // messages.
        EXPECT_TRUE(mistakes.all.front().starts_with(std::string("clubs:") + each.told)) << mistakes.all.front();
        EXPECT_EQ(lineOf(clubs, each.club), each.line) << text;
        for (auto& [id, club] : all)
            if (id != each.club) EXPECT_EQ(lineOf(clubs, id), lineOf(all, id)) << text;
    }
}

// As some editors save it.
TEST(Written, UTF16IsToldInOneLine) {
    std::string text;
    // A zero byte after each ASCII letter gives UTF-16 with the low byte first, without a mark at
    // the start.
    for (const char letter : sound) text += letter, text += '\0';
    WrittenMistakes mistakes;
    EXPECT_TRUE(readWritten<Clubs>(text, "clubs", mistakes).empty());
    EXPECT_EQ(mistakes.all, std::vector<std::string>{"clubs:1: the file is not saved as UTF-8"});
}

TEST(Written, AMistakeInATableCostsNoOtherRow) {
    constexpr std::string_view table = R"({
  "columns": ["id", "kind", "level", "price", "marks"],
  "rows": [["oak", "Driver", 1, 10, []], ["ash", "Putter", 3, 30, []]]
})";
    const struct {
        std::string_view what, by, told;
    } cases[] = {
        {R"(["oak", "Driver", 1, 10, []])", "7", "clubs:3: expected a row"},
        {R"("kind")", R"("kindd")", "clubs:3: kindd: nothing is called this here; kind is missing"},
    };
    for (auto& each : cases) {
        std::string text(table);
        text.replace(text.find(each.what), each.what.size(), each.by);
        WrittenMistakes mistakes;
        const auto clubs = readWritten<std::vector<Club>>(text, "clubs", mistakes);
        ASSERT_FALSE(clubs.empty() || mistakes.all.empty()) << text;
        EXPECT_TRUE(mistakes.all.front().starts_with(each.told)) << mistakes.all.front();
        EXPECT_EQ(clubs.back().id, "ash");
        // A Club starts as Driver, so Putter cannot be a mere default: the value of ash arrives
        // even when its column is misnamed.
        EXPECT_EQ(clubs.back().kind, Kind::Putter);
    }
}
