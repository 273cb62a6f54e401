#pragma once

namespace Game {

// Lengths are counted in UTF-16 units, as the server does. A character is never cut in half.
int lengthOf(std::string_view text);
std::string firstUnits(std::string_view text, int units);
std::vector<char32_t> charactersOf(std::string_view text);

// Shortens names to fit their place. With a `maxLength` of 0 or less they stay whole.
namespace NameUtil {
std::string toAbbrFirstNameFormat(std::string_view name, int maxLength = 0);   // "A. Bbb Ccc"
std::string toAbbrSecondNameFormat(std::string_view name, int maxLength = 0);  // "Aaa B."
std::string toAbbrLastNameFormat(std::string_view name, int maxLength = 0);    // "Aaa C."
std::string toFirstNameOnlyFormat(std::string_view name, int maxLength = 0);   // empty if there is only one word
std::string toLastNameOnlyFormat(std::string_view name, int maxLength = 0);    // "Bbb Ccc"
std::string trimToLength(std::string_view name, int maxLength);                // "Abcde..."
}

std::string ToUpperCaseFirstChar(std::string_view text);

namespace EmailAddressValidator {
// The domain must be in lower case.
bool isValid(std::string_view text);
}

// Makes a player's text safe to show: a single line with a maximum length, which cannot cover other lines or change
// their direction. Empty if nothing of it can be seen. Both server and client call it, because a text may come from
// elsewhere.
std::string oneLine(std::string_view text, int longest);
std::string withoutBlanksAround(std::string_view text);  // of any kind, such as the wide ones of Japanese keyboards

}
