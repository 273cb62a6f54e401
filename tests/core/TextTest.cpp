/*
 * Feeds edge cases to the helpers for numbers, names, addresses, geometry, queries and loosely
 * typed data, and compares the results with fixed answers. Most cases stand in tables, one input
 * beside its expected output. These helpers are called directly and need no frames. Only the last
 * test steps the world, because a cleanup of assets is finished frames later than it is asked for.
 */
#include "core/AssetUtil.h"
#include "core/CoreFixture.h"
#include "core/collections/Shuffle.h"
#include "core/math/MathUtil.h"
#include "core/repertoire/CollectionExtensions.h"
#include "core/repertoire/ObjectToCSV.h"
#include "core/repertoire/WebUtilManager.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"

using namespace Game;

namespace {
struct TextTest : CoreFixture {};
}

TEST_F(TextTest, BigNumbersAreRoundedDownExactly) {
    struct Case {
        std::int64_t number;
        std::string text;
    };
    // Below 10,000 all digits are kept. Above, three digits remain and the rest is cut, not
    // rounded, so 999,999 stays 999K and doesn't turn into 1000K. Zeros at the end of the fraction
    // go too: 2.3M, 1M. Negative numbers and those from a million millions on are plain digits.
    for (auto& [number, text] : {Case{999, "999"},
                                 {9'999, "9,999"},
                                 {12'345, "12.3K"},
                                 {123'456, "123K"},
                                 {999'999, "999K"},
                                 {1'234'567, "1.23M"},
                                 {2'300'000, "2.3M"},
                                 {4'100'000, "4.1M"},
                                 {1'000'000, "1M"},
                                 {1'050'000, "1.05M"},
                                 {99'990'000, "99.9M"},
                                 {7'999'999'999, "7.99B"},
                                 {1'000'000'000'000, "1000000000000"},
                                 {-5'000'000, "-5000000"}})
        EXPECT_EQ(toBigRounded(number), text);
    EXPECT_EQ(toBigRoundedF(1234.5f), "1,234.5");
    EXPECT_EQ(toText(-1234567, NumberFormat::Thousands), "-1,234,567");
    // 11 and 113 take "th" in spite of their last digit, and 0 takes no ending.
    for (auto& [number, text] : {Case{0, "0"}, {1, "1st"}, {11, "11th"}, {22, "22nd"}, {113, "113th"}, {101, "101st"}})
        EXPECT_EQ(toOrdinal(int(number)), text);
    // A plain conversion of 0.1f to double gives about 0.1000000015, which is not equal to 0.1.
    EXPECT_EQ(toCulturalInvariantDouble(0.1f), 0.1);
    EXPECT_THROW(interpolate(5, 0, 1, 2, 0, 1, 2), std::domain_error);
}

TEST_F(TextTest, NamesAreCutByWholeCharacters) {
    EXPECT_EQ(NameUtil::toAbbrFirstNameFormat("Aaa Bbb Ccc"), "A. Bbb Ccc");
    // The middle name is dropped here, while the form above keeps it. The initial is a letter of
    // two bytes in UTF-8.
    EXPECT_EQ(NameUtil::toAbbrLastNameFormat("Ágnes Bbb Ömer"), "Ágnes Ö.");
    EXPECT_EQ(NameUtil::toFirstNameOnlyFormat("Aaa"), "");
    // Nine letters pass a limit of 8 uncut, so a name slightly too long is left whole.
    EXPECT_EQ(NameUtil::trimToLength("Abcdefghi", 8), "Abcdefghi");
    EXPECT_EQ(NameUtil::trimToLength("Abcdefghi", 5), "Abcde...");
    EXPECT_EQ(NameUtil::trimToLength("日本語の名前", 3), "日本語...");
    // The flag is one unit and the first golfer makes it three. A second golfer would need five,
    // over the limit of 4, so the cut comes before it.
    EXPECT_EQ(NameUtil::trimToLength("⛳🏌🏌🏌", 4), "⛳🏌...");  // a golfer takes two units, and stays whole
    for (auto [small, large] :
         {std::pair{"éa", "Éa"}, {"şi", "Şi"}, {"ılık", "Ilık"}, {"ia", "Ia"}, {"日", "日"}, {"", ""}})
        EXPECT_EQ(ToUpperCaseFirstChar(small), large);
}

TEST_F(TextTest, BlanksOfEveryKindGoFromBothEnds) {
    // The blank inside the name stays; the wide one used in East Asian text is removed like the
    // others.
    EXPECT_EQ(withoutBlanksAround("  Ann Lee　 "), "Ann Lee");
    EXPECT_EQ(withoutBlanksAround("\t太郎\r\n"), "太郎");
    EXPECT_EQ(withoutBlanksAround("　\u00A0 "), "");
}

TEST_F(TextTest, EmailAddresses) {
    // A quoted part may contain a blank, letters beyond ASCII are accepted, and so is one dot
    // after the domain.
    for (std::string_view good : {"a@b.cd", "first.last+tag@mail.example.org", "\"a b\"@b.cd", "ü@ü.de", "a@b.cd."})
        EXPECT_TRUE(EmailAddressValidator::isValid(good)) << good;
    // The domain must have a dot, small letters, no empty label, no label that begins with a
    // hyphen and no digit in this last one.
    for (std::string_view bad :
         {"", "a", "a@b", "@b.cd", "a..b@c.de", ".a@b.cd", "a@B.cd", "a@-b.cd", "a@b.c1", "a b@c.de", "a@b..cd"})
        EXPECT_FALSE(EmailAddressValidator::isValid(bad)) << bad;
}

TEST_F(TextTest, GeometryAtItsEdges) {
    using namespace MathUtil;
    Vec3 a(0), b(10, 5, 0);
    // Height is ignored, so the 99 doesn't matter. Seen from above, the line passes at distance 1
    // from the centre, and touching a circle of radius 1 counts.
    EXPECT_TRUE(isLineSegmentIntersectingWithCircleOnXZPlane({5, 99, 1}, 1, a, b));
    EXPECT_FALSE(
        isLineSegmentIntersectingWithCircleOnXZPlane({10.5f, 0, 0}, 1, a, b));  // ends inside, short of the centre
    // The point lies before the start of the line. The answer is then NaN and not the nearer end,
    // so callers have to test for it.
    EXPECT_TRUE(isVectorNaN(getNearestPointOnFiniteLine(a, b, {-1, 0, 0})));
    EXPECT_EQ(getNearestPointOnFiniteLine(b, b, a), b);
    // The start itself counts as before the segment, the end as inside it.
    EXPECT_EQ(PointOnWhichSideOfLineSegment(a, b, a), SegmentSide::BeforeFirst);
    EXPECT_EQ(PointOnWhichSideOfLineSegment(a, b, b), SegmentSide::Inside);
    // One component that is NaN isn't enough.
    EXPECT_FALSE(isVectorNaN(Vec3(NAN, 0, 0)));
    EXPECT_EQ(RomanNumeralUtil::intToRoman(3999), "MMMCMXCIX");
    EXPECT_EQ(RomanNumeralUtil::romanToInt("xiv"), 14);
    EXPECT_EQ(RomanNumeralUtil::romanToInt("ABC"), std::nullopt);
}

TEST_F(TextTest, QueriesKeepTheirOrderAndRepeatedKeys) {
    using Parameters = OrderedMap<std::string, std::string>;
    // Both & and ; separate pairs, empty pairs are skipped and the part from # on is ignored. Only
    // the first = divides a pair, and %20 is not decoded. The values of a repeated key are joined
    // with a comma.
    EXPECT_EQ(UrlHelper::decodeQueryParameters("https://golf/x?a=1&a=2;b&&c=d=e%20f#a=9"),
              (Parameters{{"a", "1,2"}, {"b", ""}, {"c", "d=e%20f"}}));
    for (std::string_view none : {"", "https://golf/x", "x?", "x?&;=="})
        EXPECT_TRUE(UrlHelper::decodeQueryParameters(none).empty()) << none;
}

TEST_F(TextTest, LooselyTypedObjects) {
    Json profile = readJson(R"({"friends": {"ann": 1}, "empty": [], "wrong": [1], "none": null})");
    EXPECT_EQ(getDictionary(profile, "friends")->at("ann").asInt(), 1);
    // An empty array is taken for an empty dictionary, but one with elements is an error. Null
    // gives no dictionary at all.
    EXPECT_TRUE(getDictionary(profile, "empty")->empty());
    EXPECT_EQ(getDictionary(profile, "none"), std::nullopt);
    EXPECT_THROW(getDictionary(profile, "wrong"), JsonError);

    std::vector<int> numbers{1, 2, 3, 4, 5, 6, 7, 8}, before = numbers;
    Random random(7);
    Shuffle(random, numbers);
    EXPECT_NE(numbers, before);
    EXPECT_TRUE(std::ranges::is_permutation(numbers, before));
    EXPECT_EQ(LastOrDefault(before, [](int n) { return n % 3 == 0; }), 6);
    EXPECT_EQ(ObjectToCSV::ToCsv(std::vector{Vec2(1, 2.5f)}, ";"), (std::vector<std::string>{"x;y", "1;2.5"}));
}

TEST_F(TextTest, MemoryIsCleanedUpAfterTheFrame) {
    using namespace AssetUtil;
    // Units go in steps of 1024: 1536 / 1024 = 1.50. A negative size chooses its unit by its
    // magnitude.
    for (auto [bytes, text] :
         {std::pair<int, const char*>{1023, "1023B"}, {1536, "1.50KB"}, {1048576, "1.00MB"}, {-2048, "-2.00KB"}})
        EXPECT_EQ(MemoryStats::getSizeString(bytes), text);
    bool isFreed = false;
    struct Hole : Component {
        explicit Hole(bool& isFreed) : isFreed(isFreed) {}
        ~Hole() override { isFreed = true; }
        bool& isFreed;
    };
    auto& hole = Node::create("hole").add<Hole>(isFreed);
    Promise<MemoryStats> cleaned;
    world.post([&] {
        // Runs inside the next frame. The hole must be gone before the cleanup counts as done, so
        // the promise is still pending after that frame and resolves in the second one, when the
        // callback finds isFreed set.
        hole.node().destroy();
        cleaned = cleanupAssets("Unloading hole", Unload::UnusedAssets, Collect::Garbage);
        cleaned.then(detached([&isFreed] { EXPECT_TRUE(isFreed); }));  // so that it counts as released
    });
    world.frame();
    EXPECT_TRUE(cleaned.isPending());
    world.frame();
    EXPECT_TRUE(cleaned.isResolved());
    // With nothing to unload or collect there is no frame to wait for.
    EXPECT_TRUE(cleanupAssets("", Unload::Nothing, Collect::Nothing).isResolved());
    Node* deep = &managers;
    // Each node becomes the parent of the next, 50 levels deep. The text begins with "0", without
    // the name of managers above it.
    for (int i = 0; i < 50; ++i) deep = &Node::create(std::to_string(i), deep);
    EXPECT_TRUE(getOwnerString(deep).starts_with("0::1::2"));
}
