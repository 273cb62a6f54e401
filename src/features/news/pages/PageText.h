#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Game {

// A part of a page from our server, in a form that the interface kit can show. Only the HTML that these pages use is
// understood. Other tags are left out, but their text stays.
struct PagePart {
    enum class Kind { Title, Heading, Paragraph, Item, Picture };
    Kind kind{};
    // With marks (RichText): <b>, <u> and <link="address">. For a picture it says what the picture shows.
    std::string text;
    std::string address;  // of a picture
    std::string sign;     // before an item: "1." or a dot
    friend bool operator==(const PagePart&, const PagePart&) = default;
};
std::vector<PagePart> readPage(std::string_view html);

}
