/*
 * Follows a text from marked-up UTF-8 to placed glyphs. Marks are parsed into plain letters with a
 * style for each, the letters are shaped once with fonts of a World, and the shaped block can then
 * be set again and again with other widths and limits. Setting decides on line ends, scale and
 * cutting, so the tests look at its lines and glyphs. Search letters and distance fields are tried
 * on their own, without a world.
 */
#include <gtest/gtest.h>

#include "engine/text/FontFile.h"
#include "engine/text/Letters.h"
#include "engine/text/TextBlock.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

struct TextTest : testing::Test {
    World world;
    World::Scope scope{world};
    Fonts& fonts = world.part<Fonts>();
    // Both fonts are dereferenced unchecked, so their names must exist: find() answers an unknown
    // name with null.
    TextBlock block(std::string_view text, const char* font = "regular") {
        TextBlock made;
        made.shape(fonts, *fonts.find(font), *fonts.find("body-bold"), parseRichText(text), false);
        return made;
    }
    // first and end count code points of the block's own text, end excluded, so text must have
    // been set from this very block.
    std::vector<std::string> lines(const TextBlock& block, const SetText& text) {
        std::vector<std::string> all;
        for (auto& line : text.lines)
            all.push_back(encodeUtf8(std::u32string_view(block.rich().text).substr(line.first, line.end - line.first)));
        return all;
    }
};

}

TEST_F(TextTest, MarksAreTakenOutAndUnderstood) {
    // The b closes inside the colour, so d stays coloured without being bold. The < of 3<4 begins
    // no mark and stays, and the sprite leaves one U+FFFC in the text.
    RichText rich = parseRichText(
        "a<b>b<color=#FFC055>c</b>d</color>e <sprite name=\"coins\" color=#707070> 3<4 "
        "<link=\"Terms\">x</link><size=60%>s");
    std::string text = encodeUtf8(rich.text);
    EXPECT_EQ(text, "abcde \uFFFC 3<4 xs");
    // Looks at the first place of the letter, so it suits only letters that occur once.
    auto style = [&](char c) { return rich.styles[rich.styleOf[rich.text.find(char32_t(c))]]; };
    EXPECT_TRUE(style('c').isBold && style('c').color == Color::rgb(0xFFC055));
    EXPECT_TRUE(!style('d').isBold && style('d').color == Color::rgb(0xFFC055));
    EXPECT_EQ(style('e').color, std::nullopt);
    EXPECT_EQ(rich.links[std::size_t(style('x').link)], "Terms");
    EXPECT_EQ(rich.sprites, std::vector<std::string>{"coins"});
    EXPECT_FLOAT_EQ(style('s').size, 0.6f);
    EXPECT_EQ(parseRichText("<b>x", Marks::AsText).text, U"<b>x");
    RichText name = parseRichText("<b>" + escapeMarks("</b><link=\"x\">Jo<lt>") + "</b> <uppercase>fußt</uppercase>");
    EXPECT_EQ(encodeUtf8(name.text), "</b><link=\"x\">Jo<lt> FUSST");
    // Index 8 is the k of the escaped link mark. It is still bold, so the escaped closing b before
    // it has closed nothing.
    EXPECT_TRUE(name.links.empty() && name.styles[name.styleOf[8]].isBold);
    EXPECT_EQ(decodeUtf8("a\xFF\xC3"), U"a\uFFFD\uFFFD");
}

TEST_F(TextTest, LinesEndWhereTheScriptAllowsIt) {
    TextSetting setting{.size = 40};
    auto english = block("one two three four");
    EXPECT_EQ(lines(english, english.set(setting, 160)), (std::vector<std::string>{"one two ", "three ", "four"}));
    auto japanese = block("風は穏やかです。旗をねらう");
    // Seven signs of full width fit into 7.6 times the size, and the eighth is the full stop.
    // Broken by width alone, the second line would begin with it.
    for (auto& line : lines(japanese, japanese.set(setting, 7.6f * 40))) EXPECT_FALSE(line.starts_with("。")) << line;
    auto lonely = block("風は右から吹いています。");  // the last sign gets company
    EXPECT_EQ(lines(lonely, lonely.set(setting, 10.5f * 40)),
              (std::vector<std::string>{"風は右から吹いて", "います。"}));
    auto word = block("Turnierteilnahmebedingungen");
    EXPECT_GT(word.set(setting, 200).lines.size(), 2u);
}

TEST_F(TextTest, ATooLongTextShrinksThenWrapsThenIsCut) {
    auto text = block("Turnierteilnahme heute", "bold");
    TextSetting setting{.size = 56, .lineHeight = 68, .mostLines = 2, .leastScale = 0.8f};
    float natural = text.widthOnOneLine(setting);
    EXPECT_EQ(text.set(setting, natural + 1).scale, 1);
    // 0.85 lies above leastScale 0.8, so shrinking is enough. At 0.7 it is not, and the text takes
    // its second line.
    SetText smaller = text.set(setting, natural * 0.85f);
    EXPECT_EQ(smaller.lines.size(), 1u);
    EXPECT_NEAR(smaller.scale, 0.85f, 0.01f);
    EXPECT_EQ(text.set(setting, natural * 0.7f).lines.size(), 2u);
    auto word = block("Turnierteilnahme", "bold");  // is torn apart only when it could not be read otherwise
    EXPECT_EQ(word.set(setting, word.widthOnOneLine(setting) * 0.85f).lines.size(), 1u);
    EXPECT_EQ(word.set(setting, word.widthOnOneLine(setting) * 0.7f).lines.size(), 2u);
    // The scale stops at 0.8 where 0.4 would be needed, and without wrapping the rest has to be
    // cut.
    SetText oneLine = text.set({.size = 56, .wraps = false, .leastScale = 0.8f}, natural * 0.4f);
    EXPECT_NEAR(oneLine.scale, 0.8f, 0.001f);
    EXPECT_TRUE(oneLine.isCut);
    setting.mostLines = 1, setting.endsInEllipsis = true;
    SetText cut = text.set(setting, natural * 0.5f);
    EXPECT_TRUE(cut.isCut);
    EXPECT_LE(cut.width, natural * 0.5f + 0.1f);
}

TEST_F(TextTest, MissingLettersComeFromTheFallbacksAndRunTheirOwnWay) {
    auto mixed = block("Hole 大会", "title");
    SetText set = mixed.set({.size = 100});
    EXPECT_NE(set.glyphs.front().file, set.glyphs.back().file);
    EXPECT_FLOAT_EQ(set.glyphs.back().size, 84);
    auto hebrew = block("שלום");
    SetText right = hebrew.set({.size = 40}, 400);
    // Glyphs come from left to right while character counts along the text, so in Hebrew the
    // leftmost glyph has the highest character. The line ends at the right edge, 400.
    EXPECT_GT(right.glyphs.front().character, right.glyphs.back().character);
    EXPECT_NEAR(right.glyphs.back().x + right.glyphs.back().advance, 400, 0.1f);
}

TEST_F(TextTest, PicturesOfChatsAreLettersToo) {
    for (const char* one : {"⛳", "👍", "👩‍👩‍👧", "🏌️‍♀️", "🇩🇪"}) {
        auto text = block(std::string(one) + " x");
        SetText set = text.set({.size = 40});
        EXPECT_NE(set.glyphs.front().glyph, 0u) << one;
        // The x stands after the picture and the space, so this difference is the space alone. A
        // sequence that fell apart into several glyphs would push the x further away.
        EXPECT_LT(set.glyphs.back().x - set.glyphs.front().advance, 15) << one << ": a space as wide as elsewhere";
    }
}

TEST_F(TextTest, ACutTextEndsInItsDotsAlsoFromRightToLeft) {
    TextSetting setting{.size = 40, .mostLines = 1, .endsInEllipsis = true};
    const SetText english = block("Welcome to the game").set(setting, 200),
                  hebrew = block("ברוכים הבאים למשחק").set(setting, 200);
    EXPECT_GT(english.glyphs.back().character, english.glyphs.front().character);
    EXPECT_GT(hebrew.glyphs.front().character, hebrew.glyphs.back().character);
    EXPECT_LT(hebrew.glyphs.front().x, hebrew.glyphs[1].x);
}

TEST_F(TextTest, CapitalsOfTurkishKeepTheDotOfTheirI) {
    auto shown = [](std::string_view text) { return encodeUtf8(parseRichText(text).text); };
    EXPECT_EQ(shown("<uppercase=tr>Kapalı giriş</uppercase> i"), "KAPALI GİRİŞ i");
    EXPECT_EQ(shown("<uppercase>Kapalı giriş"), "KAPALI GIRIŞ");
    EXPECT_EQ(shown("<lowercase=tr>KAPALI GİRİŞ"), "kapalı giriş");
}

TEST(PlainLetters, AreWhatASearchCompares) {
    const std::pair<const char*, const char*> same[] = {{"Bobby Ölx", "bobby olx"}, {"İtalya", "italya"},
                                                        {"IRAK", "ırak"},           {"Ąž", "A\u0328Z\u030C"},
                                                        {"ＧＯＬＦ", "golf"},       {"ЙОД", "йод"}};
    for (auto& [one, other] : same) EXPECT_EQ(plainLetters(one), plainLetters(other));
    // The two differ only by a voicing mark, so not every mark may be dropped like the dots of Ö.
    EXPECT_NE(plainLetters("か"), plainLetters("が"));
}

TEST_F(TextTest, AccentsPiledUponALetterAreClamped) {
    std::string pile = "e";
    for (int i = 0; i < 40; ++i) pile += "\u0301";
    auto highest = [](const SetText& set) {
        return std::ranges::max(set.glyphs, {}, [&](const SetGlyph& g) { return set.lines[0].baseline - g.y; }).y;
    };
    EXPECT_NEAR(highest(block(pile).set({.size = 40})), highest(block("e\u0301\u0301\u0301").set({.size = 40})), 0.01f);
}

TEST_F(TextTest, AMissingTypefaceStaysMissing) {
    EXPECT_EQ(fonts.find("no such"), nullptr);
    EXPECT_EQ(fonts.find("no such"), nullptr);
}

TEST(DistanceField, GrowsInwardsAndFallsOutwards) {
    std::vector<std::uint8_t> grey(20 * 20, 0);
    for (int y = 4; y < 16; ++y)
        for (int x = 4; x < 16; ++x) grey[std::size_t(y * 20 + x)] = 255;
    DistanceField field = distanceField(grey.data(), 20, 20, 20, 6);
    auto at = [&](int x, int y) { return int(field.values[std::size_t((y + 6) * field.width + x + 6)]); };
    // Six points of distance span 127 steps, with 128 at the edge. The middle of point 4 lies half
    // a point inside, hence 127 / 12; that of point 0 lies 3.5 outside, which gives about 54.
    EXPECT_NEAR(at(4, 10), 128 + 127 / 12.0, 12);  // half a point inside
    EXPECT_NEAR(at(0, 10), 128 - 127 * 3.5 / 6, 12);
    EXPECT_GT(at(10, 10), at(6, 10));
    // The corner lies about 13 points from the square, beyond the six, and is held at 0.
    EXPECT_EQ(at(-6, -6), 0);
}
