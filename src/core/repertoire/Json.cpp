/*
 * Turns a Json value into text by a recursive walk that appends to one string, and leaves parsing
 * to the engine's reader. Member names and string values go through the same escaping.
 */
#include "core/repertoire/Json.h"

#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"

namespace Tarnwick {

namespace {

void writeUnit(std::string& out, unsigned unit) {  // a UTF-16 unit
    static constexpr char digits[] = "0123456789abcdef";
    out += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) out += digits[unit >> shift & 15];
}

void writeText(std::string& out, std::string_view text) {
    static constexpr std::string_view marks = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
    out += '"';
    for (char32_t c : Game::charactersOf(text)) {
        // Marks and letters correspond by index, so a newline, at index 4, is written as a
        // backslash and 'n'. Without the test for 128, the cast to char could turn U+0122 into a
        // quote.
        if (auto mark = c < 128 ? marks.find(char(c)) : marks.npos; mark != marks.npos)
            out += '\\', out += letters[mark];
        else if (c >= 32 && c <= 126)
            out += char(c);
        else if (c < 0x10000)
            writeUnit(out, c);
        else
            writeUnit(out, 0xd800 + ((c - 0x10000) >> 10)), writeUnit(out, 0xdc00 + (c & 0x3ff));
    }
    out += '"';
}

void writeValue(std::string& out, const engine::Json& value) {
    if (auto* flag = value.as<bool>())
        out += *flag ? "true" : "false";
    else if (auto* whole = value.as<std::int64_t>())
        out += std::to_string(*whole);
    else if (auto* real = value.as<double>()) {
        // JSON has no form for infinity or NaN.
        out += std::isfinite(*real) ? engine::numberText(*real) : "null";
    } else if (auto* text = value.as<std::string>())
        writeText(out, *text);
    else if (auto* list = value.as<engine::Json::List>()) {
        out += '[';
        for (auto& element : *list) {
            // Only the first element lies at the start of the list's data, so it alone gets no
            // comma.
            if (&element != list->data()) out += ',';
            writeValue(out, element);
        }
        out += ']';
    } else if (auto* object = value.as<engine::Json::Object>()) {
        out += '{';
        for (auto& member : *object) {
            if (&member != &*object->begin()) out += ',';
            writeText(out, member.first);
            out += ':';
            writeValue(out, member.second);
        }
        out += '}';
    } else
        out += "null";
}

}

std::string Serialize(const engine::Json& value) {
    std::string out;
    writeValue(out, value);
    return out;
}

engine::Json Deserialize(std::string_view json) { return json.empty() ? engine::Json() : engine::readJson(json); }

}
