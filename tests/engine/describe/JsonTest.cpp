/*
 * Reads and writes described models as JSON and pins what happens at the edges: unknown names and
 * types, nulls, damaged letters, numbers out of range and texts that nest too deeply. Grant,
 * Message and Letter are three families of types, told apart by "type" in the text, and each
 * treats an unknown type in its own way. Player gathers one member of nearly each supported kind,
 * so that most tests can use it. The last tests cover times, members kept as text and writing
 * under a size limit.
 */
#include "engine/describe/Json.h"

#include <gtest/gtest.h>

#include "engine/describe/Fields.h"
#include "engine/log/Log.h"

using namespace engine;

namespace {

enum class Lie { Tee, Fairway, Green };

struct Grant {
    virtual ~Grant() = default;
    std::string id;
    static void describe(Fields<Grant>& f) { f("id", &Grant::id); }
};
struct CoinsGrant : Grant {
    int coins = 0;
    std::vector<std::shared_ptr<Grant>> inner;
    static void describe(Fields<CoinsGrant>& f) {
        f.inherit<Grant>(), f("coins", &CoinsGrant::coins), f("inner", &CoinsGrant::inner);
    }
};
// Ties the text under "type" to the class, for reading as well as for writing. The shared_ptr
// members of Player depend on it to make the right object.
const SubtypeOf<Grant, CoinsGrant> coinsGrant("CoinsGrant");

struct Message {
    // An unknown type in this family throws JsonError. Grant has no such constant, and its unknown
    // entries are logged and left out instead.
    static constexpr auto unknownType = UnknownType::Fails;
    virtual ~Message() = default;
    static void describe(Fields<Message>&) {}
};
struct Ping : Message {
    static void describe(Fields<Ping>&) {}
};
const SubtypeOf<Message, Ping> ping("Ping");

struct Player {
    std::string name = "nobody";
    Lie lie = Lie::Tee;
    std::optional<Instant> seen;
    std::optional<int> rank;
    OrderedMap<Lie, int> shots;
    std::map<int, std::string> notes;
    std::set<std::string> flags;
    std::vector<std::shared_ptr<Grant>> grants;
    std::shared_ptr<Grant> best;
    Vec3 place{0};
    std::array<float, 2> wind{};
    Json raw;
    std::uint64_t big = 0;
    // Not part of describe, so it never shows in the JSON. The reader sets it by calling afterRead
    // once the members are filled.
    bool wasRead = false;
    void afterRead() { wasRead = true; }
    int age() const { return years; }
    void setAge(int age) { years = age; }
    int years = 0;

    static void describe(Fields<Player>& f) {
        f("name", &Player::name), f("lie", &Player::lie), f("seen", &Player::seen), f("rank", &Player::rank);
        f("shots", &Player::shots), f("notes", &Player::notes), f("flags", &Player::flags),
            f("grants", &Player::grants);
        f("best", &Player::best), f("place", &Player::place), f("wind", &Player::wind), f("raw", &Player::raw),
            f("big", &Player::big);
        f.property("age", &Player::age, &Player::setAge);
    }
};

}

TEST(Json, AModelGoesOutAndComesBackTheSame) {
    // Written in just the form that the writer uses, so that the texts can be compared as a whole.
    // Members come in the order of describe, and shots keeps Green before Tee although the enum
    // has them the other way round. A rank of 0 is still a value and is written. The number in big
    // is 2^64 - 1, which a double could not hold exactly.
    const std::string text =
        R"({"name":"R\"o\u0001\\b","lie":"Green","seen":"2024-03-05T07:09:11.25Z","rank":0,"shots":{"Green":2,"Tee":1},)"
        R"("notes":{"-3":"a","12":""},"flags":["x","y"],"grants":[{"type":"CoinsGrant","id":"g","coins":5,"inner":[]}],)"
        R"("place":{"x":0.1,"y":-1e-07,"z":3},"wind":[1.5,0],"raw":{"b":[1,2.0,null,true],"a":"ü"},"big":18446744073709551615,"age":7})";
    Player player = readJson<Player>(text);
    EXPECT_EQ(writeJson(player), text);
    EXPECT_EQ(player.lie, Lie::Green);
    EXPECT_EQ(player.years, 7);
    EXPECT_TRUE(player.wasRead);
    EXPECT_EQ(player.shots.begin()->first, Lie::Green);
    EXPECT_EQ(readJson<Json>(text), readJson<Json>(writeJson(readJson<Json>(text))));
    Player copy = deepCopy(player);
    // The copy must own its grants. If it shared them with player, the 6 would appear in the text
    // compared next.
    static_cast<CoinsGrant&>(*copy.grants[0]).coins = 6;
    EXPECT_EQ(writeJson(player), text);
}

TEST(Json, WhatIsUnknownOrNullLeavesTheModelAsItWas) {
    Player player = readJson<Player>(
        R"({"new":{"deep":[{"a":[]}]},"name":null,"rank":null,"seen":null,"more":[1,[2]],"lie":"Fairway"})");
    EXPECT_EQ(player.name, "nobody");
    EXPECT_EQ(player.lie, Lie::Fairway);
    // An optional without a value is left out entirely, while empty maps and lists are written as
    // {} and [].
    EXPECT_EQ(writeJson(player).find("seen"), std::string::npos);
    EXPECT_NE(writeJson(player).find(R"("notes":{},"flags":[])"), std::string::npos);
}

TEST(Json, TheTypeOfAFamilyMayStandAnywhere) {
    LogCapture log;
    Player player = readJson<Player>(
        R"({"grants":[{"id":"type","inner":[{"coins":2,"type":"CoinsGrant"}],"coins":1,"type" : "CoinsGrant"},{"type":"NewGrant","x":{}},null,{"id":"no type"}],)"
        R"("best":{"type":"NewGrant"},"name":"after"})");
    // Only the first of the four entries stays: the unknown type, the null and the object without
    // a type are dropped. In the first, "type" comes last and is also the value of "id", so the
    // reader must look for the key and not for the word.
    ASSERT_EQ(player.grants.size(), 1u);
    EXPECT_EQ(static_cast<CoinsGrant&>(*player.grants[0]).inner.size(), 1u);
    EXPECT_EQ(player.best, nullptr);
    EXPECT_EQ(player.name, "after");
    EXPECT_EQ(log.count("unknown type"), 2);  // each once
    EXPECT_TRUE(readJson<std::shared_ptr<Message>>(R"({"type":"Ping"})"));
    EXPECT_THROW(readJson<std::shared_ptr<Message>>(R"({"type":"Pong"})"), JsonError);
}

TEST(Json, MistakesAreReportedWithTheirPlace) {
    struct Case {
        std::string text, place;
    };
    // Places count from 1. In the second line of the first case a blank is column 1, "rank" takes
    // 2 to 7 and the colon 8, so the wrong value stands at column 9. The text that ends too early
    // has 11 letters, and its error points just past them, at 12. The two deep texts take
    // different ways, since "new" is skipped as unknown and "raw" is kept as Json; both must stop
    // at a limit before the nesting uses up the stack.
    for (auto& [text, place] : {Case{"{\"name\":\"a\",\n \"rank\":\"b\"}", "line 2, column 9 (rank)"},
                                {R"({"grants":[{"type":"CoinsGrant","coins":1.5}]})", "(grants[0].coins)"},
                                {R"({"rank":3000000000})", "out of range"},
                                {R"({"rank":1e999})", "out of range"},
                                {R"({"place":{"x":-1e999}})", "(place.x)"},
                                {R"({"raw":[1e999]})", "(raw[0])"},
                                {R"({"place":{"x":1}} x)", "something after the end"},
                                {R"({"name":"a")", "line 1, column 12"},
                                {"", "line 1"},
                                {"{\"new\":" + std::string(100'000, '['), "too deep"},
                                {"{\"raw\":" + std::string(100'000, '['), "too deep"}}) {
        try {
            readJson<Player>(text);
            ADD_FAILURE() << "accepted: " << text.substr(0, 80);
        } catch (const JsonError& error) {
            EXPECT_NE(std::string(error.what()).find(place), std::string::npos)
                << error.what() << " for " << text.substr(0, 80);
        }
    }
}

TEST(Json, MapsAndFixedListsLeaveOutWhatIsUnknown) {
    LogCapture log;
    auto grants = readJson<OrderedMap<std::string, std::shared_ptr<Grant>>>(
        R"({"new":{"type":"NewGrant","coins":[1]},"old":{"coins":3,"type":"CoinsGrant"}})");
    // The entry with the unknown type goes together with its key, so no null is left in the map.
    ASSERT_EQ(grants.size(), 1u);
    EXPECT_EQ(static_cast<CoinsGrant&>(*grants.at("old")).coins, 3);
    // What is left out takes no place in a fixed list: the null and NewGrant are passed over,
    // CoinsGrant moves up to index 0, and index 1 keeps its empty pointer.
    auto pair = readJson<std::array<std::shared_ptr<Grant>, 2>>(R"([null,{"type":"NewGrant"},{"type":"CoinsGrant"}])");
    EXPECT_TRUE(pair[0]);
    EXPECT_FALSE(pair[1]);
}

// A newer server may send names that this build does not know.
TEST(Json, UnknownNamesAreLeftOut) {
    // The defaults of lie, next and bestLie differ from Tee, the enum's zero value, so a member
    // that was reset rather than left alone would be noticed.
    struct Round {
        Lie lie = Lie::Green;
        std::optional<Lie> next = Lie::Fairway, last;
        std::vector<Lie> way;
        std::set<Lie> seen;
        std::array<Lie, 2> ends{};
        OrderedMap<Lie, int> shots;
        OrderedMap<int, Lie> holes;
        OrderedMap<int, std::optional<Lie>> perhaps;
        Lie best() const { return bestLie; }
        void setBest(Lie best) { bestLie = best; }
        Lie bestLie = Lie::Fairway;
        static void describe(Fields<Round>& f) {
            f("lie", &Round::lie), f("next", &Round::next), f("last", &Round::last), f("way", &Round::way);
            f("seen", &Round::seen), f("ends", &Round::ends), f("shots", &Round::shots), f("holes", &Round::holes);
            f("perhaps", &Round::perhaps), f.property("best", &Round::best, &Round::setBest);
        }
    };
    LogCapture log;
    auto round = readJson<Round>(
        R"({"lie":"Moon","next":"Moon","last":"Moon","way":["Tee","Moon","Green"],"seen":["Moon",null,"Green"],)"
        R"("ends":["Moon","Green"],"shots":{"Moon":{"x":[1]},"Tee":1},"holes":{"1":"Moon","2":"Green"},)"
        R"("perhaps":{"1":"Mars","2":"Green"},"best":"Moon"})");
    // Single members keep their defaults, and containers lose the entry. In ends, Moon is dropped,
    // Green moves to the first place and the second keeps Tee. A map entry goes whether the
    // unknown name is its key, as in shots, or its value, as in holes. The member last was empty
    // before and so is not written.
    EXPECT_EQ(writeJson(round), R"({"lie":"Green","next":"Fairway","way":["Tee","Green"],"seen":["Green"],)"
                                R"("ends":["Green","Tee"],"shots":{"Tee":1},"holes":{"2":"Green"},)"
                                R"("perhaps":{"2":"Green"},"best":"Fairway"})");
    // Moon stands in many places but is logged once, with the place where it was met first. Mars
    // makes the second line.
    EXPECT_EQ(log.lines.size(), 2u);
    EXPECT_TRUE(log.contains("\"Moon\" (lie)"));
    EXPECT_TRUE(log.contains("\"Mars\" (perhaps.1)"));
}

TEST(Json, DamageInATextCostsALetterAndNotTheDocument) {
    for (auto& [text, read] :
         std::initializer_list<std::pair<std::string, std::string>>{{R"(a\ud83db)", "a\ufffdb"},
                                                                    {R"(a\ud83d\u0041)", "a\ufffdA"},
                                                                    {R"(\ud83d\ud83d\ude00)", "\ufffd\U0001f600"},
                                                                    {R"(\ude00)", "\ufffd"},
                                                                    {"caf\xc3", "caf\ufffd"},
                                                                    {"\xf0\x9f\x98\x80\xff!", "\U0001f600\ufffd!"},
                                                                    {"a\x07\x62", "a\ufffdb"},
                                                                    {R"(a\xb\n)", "a\ufffdxb\n"},
                                                                    {R"(\u00g1)", "\ufffdu00g1"}}) {
        // The same text goes through a typed member and through Json, which must agree. The rank
        // behind them shows that the reader found the end of both strings.
        auto player = readJson<Player>("{\"name\":\"" + text + "\",\"raw\":\"" + text + "\",\"rank\":3}");
        EXPECT_EQ(player.name, read);
        EXPECT_EQ(player.raw, Json(read));
        EXPECT_EQ(player.rank, 3) << text;
    }
    // Here the only closing quote is escaped, and in the next text the input ends right after the
    // backslash. Neither string has an end, which is an error and not mere damage.
    EXPECT_THROW(readJson<std::string>(R"("a\")"), JsonError);
    EXPECT_THROW(readJson<std::string>(R"("a\)"), JsonError);
}

TEST(Json, WhatIsWrittenCanBeRead) {
    EXPECT_EQ(readJson<std::string>(writeJson(std::string("caf\xc3"))), "caf\ufffd");
    // All but 2.5 are whole numbers held as doubles. They must come back equal to a Json made from
    // a double, however they are written.
    for (double value : {12345678.0, 1e7, -3e20, 1e300, -0.0, 2.5})
        EXPECT_EQ(readJson<Json>(writeJson(Json(value))), Json(value)) << value;
    // Its digits without the point are 9512644477592167, above 2^53 = 9007199254740992. Reading
    // them into a double first and then scaling would round twice and could miss the nearest
    // value.
    EXPECT_EQ(readJson<double>("951264447.7592167"),
              951264447.7592167);  // more digits than a double holds as a whole number
    // A number too small for a double becomes zero, unlike 1e999, which is refused as out of
    // range.
    EXPECT_EQ(readJson<double>("1e-999"), 0);
}

TEST(Json, FloatsComeBackToTheBit) {
    std::uint32_t bits = 1;
    for (int i = 0; i < 20'000; ++i) {
        // Unsigned arithmetic wraps at 2^32, so this gives the same spread of bit patterns on each
        // run, and a failure can be repeated.
        bits = bits * 1664525 + 1013904223;
        float value;
        std::memcpy(&value, &bits, sizeof value);
        // JSON has no number for infinity or NaN, and NaN would not even equal itself.
        if (!std::isfinite(value)) continue;
        ASSERT_EQ(readJson<float>(writeJson(value)), value) << writeJson(value);
    }
}

TEST(Time, TextsOfInstantsDurationsAndPeriods) {
    EXPECT_EQ(toText(Instant()), "1970-01-01T00:00:00Z");
    // The offset is taken away to reach UTC: 23:59 less 1:30 is 22:29. Seven digits of the
    // fraction must survive.
    EXPECT_EQ(toText(*readInstant("2024-02-29T23:59:59.1234567+01:30")), "2024-02-29T22:29:59.1234567Z");
    // Half a second before the epoch is a negative count. Rounding it toward zero would give the
    // wrong second and day.
    EXPECT_EQ(toText(*readInstant("1969-12-31T23:59:59.5Z")), "1969-12-31T23:59:59.5Z");
    for (std::string_view wrong : {"", "2024-02-30T00:00:00Z", "2024-02-03", "2024-02-03T25:00:00Z",
                                   "2024-02-03T00:00:00", "2024-02-03T00:00:00Zx"})
        EXPECT_FALSE(readInstant(wrong)) << wrong;
    // The parts are days, hours, minutes and seconds, and a leading minus applies to the whole.
    for (std::string_view text : {"0:00:00:00", "-1:02:03:04.5", "12:23:59:59.0000001"})
        EXPECT_EQ(toText(*readDuration(text)), text);
    EXPECT_FALSE(readDuration("99999999:00:00:00"));
    for (std::string_view text : {"P0D", "P1W2DT3H", "PT4M5.25S", "P1Y2M", "PT90S"})
        EXPECT_TRUE(readPeriod(text)) << text;
    // One week and two days make nine days, to which the three hours are added.
    EXPECT_EQ(readPeriod("P1W2DT3H")->duration(), std::chrono::hours(9 * 24 + 3));
    EXPECT_EQ(toText(*readPeriod("PT4M5.25S")), "PT4M5.25S");
    // A month has no fixed length, so the period can be read but not turned into a duration.
    EXPECT_THROW(readPeriod("P1M")->duration(), std::domain_error);
    // The last two are well formed and fail by their size alone. The others lack a number, a unit
    // or the P, or have a unit on the wrong side of the T.
    for (std::string_view wrong : {"P", "PT", "1D", "P1H", "PT1D", "P1DT", "PTT1H", "PT999999999H", "P999999999D"})
        EXPECT_FALSE(readPeriod(wrong)) << wrong;
}

namespace {
struct Letter {
    // The third way to treat an unknown type: the object is made as a plain Letter, with the
    // members that Letter describes.
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    virtual ~Letter() = default;
    std::string id;
    // Holds the JSON of the member as it was written, without turning it into values.
    JsonText body;
    static void describe(Fields<Letter>& f) { f("id", &Letter::id), f("body", &Letter::body); }
};
struct Invitation : Letter {
    static void describe(Fields<Invitation>& f) { f.inherit<Letter>(); }
};
const SubtypeOf<Letter, Invitation> invitation("Invitation");
}

TEST(Json, AnUnknownTypeMayServeAsItsBaseAndAMemberMayStayText) {
    auto letter = readJson<std::shared_ptr<Letter>>(R"({"type":"Later","id":"7","body": {"a":[1, 2.50]} })");
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->id, "7");
    // The blank after the comma and the last zero of 2.50 are kept. The blanks around the value
    // are not part of it.
    EXPECT_EQ(letter->body.text, R"({"a":[1, 2.50]})");
    // A null leaves the body empty, and an empty JsonText is not written at all.
    EXPECT_EQ(writeJson(readJson<std::shared_ptr<Letter>>(R"({"type":"Invitation","id":"8","body":null})")),
              R"({"type":"Invitation","id":"8"})");
    // A body that stays text is still checked while it is passed over, so broken JSON inside it
    // fails at once.
    EXPECT_THROW(readJson<std::shared_ptr<Letter>>(R"({"body":{"a":}})"), JsonError);
}

TEST(Json, WhatWouldBeLongIsNotWritten) {
    // The limit must hold for many small entries, here about 100,000 letters in all, and also for
    // a single long one, where counting between entries would come too late.
    const std::vector<std::string> few(3, "fairway"), many(10'000, "fairway"), large{std::string(100'000, 'x')};
    EXPECT_EQ(writeShortJson(few, 1000), writeJson(few));
    EXPECT_FALSE(writeShortJson(many, 1000));
    EXPECT_FALSE(writeShortJson(large, 1000));
}
