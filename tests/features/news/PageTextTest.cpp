/*
 * Checks how readPage turns the HTML of a page into a flat list of parts. The first test compares
 * chosen pages with the exact parts they must give; the second throws random scraps of markup at
 * it, to show that reading ends and leaves no empty text behind.
 */
#include "features/news/pages/PageText.h"

#include <gtest/gtest.h>

#include "engine/random/Random.h"

using namespace Game;
using Kind = PagePart::Kind;
using Parts = std::vector<PagePart>;

// Each part is written as kind, text, picture address and sign. The text carries tags of its own
// for links, so a less-than sign that is mere text comes out escaped, while an unknown entity
// stays as it was written. A list item ends where the next one begins, even without its closing
// tag.
TEST(PageText, TakesOurPagesApart) {
    const struct {
        const char* html;
        Parts parts;
    } cases[] = {
        {"<head><title>No</title></head><h1>Terms</h1>\n<p>Play  \n fair.</p>",
         {{Kind::Title, "Terms", "", ""}, {Kind::Paragraph, "Play fair.", "", ""}}},
        {"<title>No</title><h2>List</h2><ol><li>One<li>Two</ol><ul><li>Dot</li></ul>after",
         {{Kind::Heading, "List", "", ""},
          {Kind::Item, "One", "", "1."},
          {Kind::Item, "Two", "", "2."},
          {Kind::Item, "Dot", "", "\u2022"},
          {Kind::Paragraph, "after", "", ""}}},
        {"<p>See <a href=\"/pages/privacy\">what <b>we</b> keep</a>, &amp; &lt;more&gt;</p>",
         {{Kind::Paragraph, "See <link=\"/pages/privacy\"><u>what <b>we</b> keep</u></link>, & <lt>more>", "", ""}}},
        {"<img src='/images/news/wind.png' alt=\"Wind\"><p>one<br>two</p>",
         {{Kind::Picture, "Wind", "/images/news/wind.png", ""}, {Kind::Paragraph, "one\ntwo", "", ""}}},
        {"<!-- a comment --><script>if (a < b) x();</script><p></p><p>1 < 2 &unknown;</p>",
         {{Kind::Paragraph, "1 <lt> 2 &unknown;", "", ""}}},
        {"<p unclosed", {}},
    };
    // The sizes are asserted first, because the inner loop uses one index for both lists.
    for (auto& each : cases) {
        const Parts parts = readPage(each.html);
        ASSERT_EQ(parts.size(), each.parts.size()) << each.html;
        for (std::size_t i = 0; i < parts.size(); ++i)
            EXPECT_EQ(parts[i], each.parts[i]) << each.html << "\n" << parts[i].text << "|" << parts[i].sign;
    }
}

TEST(PageText, EndsWithAnyText) {
    engine::Random random(7);
    const char* pieces[] = {"<",   ">",    "<p>",  "</p>", "<a href=\"", "\"", "&",       ";", "<!--",
                            "-->", "<ol>", "<li>", " ",    "a",          "/",  "<script", "='"};
    for (int run = 0; run < 5000; ++run) {
        std::string html;
        // The bound is the number of pieces, so this relies on between leaving out its upper end.
        for (int i = random.between(0, 12); i > 0; --i) html += pieces[random.between(0, int(std::size(pieces)))];
        for (auto& part : readPage(html)) EXPECT_FALSE(part.text.empty() && part.kind != Kind::Picture) << html;
    }
}
