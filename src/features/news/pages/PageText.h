#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Game {

// A page of our server, taken apart into what the kit can set: the part of HTML that such a page is written in.
// Anything else in it is left out, its text stays.
struct PagePart {
    enum class Kind { Title, Heading, Paragraph, Item, Picture };
    Kind kind{};
    // With marks (RichText): <b>, <u> and <link="address">. Of a picture, what it shows.
    std::string text;
    std::string address;  // of a picture
    std::string sign;     // before an item: "1." or a dot
    friend bool operator==(const PagePart&, const PagePart&) = default;
};
std::vector<PagePart> readPage(std::string_view html);

}
