#pragma once
#include "engine/math/Palette.h"
#include "engine/text/PlainText.h"

namespace engine {

// A text with its marks taken out and understood:
//     <b> <i> <u> <color=#FFC055> <color="white"> <alpha=#80> <size=60%> <size=30> <br>
//     <sup>, small letters as in 12th; they stand on the line
//     <uppercase> <lowercase>, and <uppercase=tr> for Turkish, whose i keeps its dot
//     <link="id">...</link> <sprite name="coins" color=#707070> <lt>, which is a plain "<"
// A mark that is not known stays in the text as it stands.
struct RichText {
    struct Style {
        bool isBold = false, isUnderlined = false;
        float size = 1;       // times that of the text
        float fixedSize = 0;  // in units, unless 0
        std::optional<Color> color;
        float alpha = 1;
        int link = -1;    // index into `links`
        int sprite = -1;  // index into `sprites`; its character is `spriteMark`
        friend bool operator==(const Style&, const Style&) = default;
    };
    static constexpr char32_t spriteMark = 0xFFFC;

    std::u32string text;
    std::vector<std::uint16_t> styleOf;  // for each character, an index into `styles`
    std::vector<Style> styles;
    std::vector<std::string> links;
    std::vector<std::string> sprites;
};

enum class Marks { Read, AsText };
RichText parseRichText(std::string_view text, Marks marks = Marks::Read);
// For what players have written, inside a text with marks: stands there letter by letter.
std::string escapeMarks(std::string_view written);

// "#RGB", "#RRGGBB", "#RRGGBBAA" or one of the usual names: white, red, grey ...
std::optional<Color> readTextColor(std::string_view text);

}
