#pragma once
#include <cstddef>

namespace engine {

// What a reader takes for one letter may be several characters: one with its accents, a flag, a family.
bool isLetter(char32_t character);        // of any script, with the marks that belong to letters; no digit, no sign
bool isMark(char32_t character);          // belongs to the letter before it
bool isAccent(char32_t character);        // a mark that any letter may have, in any number
bool isInvisible(char32_t character);     // has no picture, though it may count as a letter
bool turnsDirection(char32_t character);  // of the text behind it, whatever its letters are

// Japanese keyboards also write digits and Latin letters as wide as their own ones. Whatever machines read, such as
// numbers, addresses and codes, has the narrow ones.
char32_t narrow(char32_t character);
std::string narrow(std::string_view text);

char32_t smallLetter(char32_t character);  // of every script that has small letters
// For searches: "ozil" finds "Özil", and "ital" finds "İtalya". Small and narrow letters, without accents.
std::string plainLetters(std::string_view text);

// Some editors don't save a file as UTF-8. This is the line of the first letter that is none, or 0. In UTF-16 that is
// the first line: it is full of zeros, which count as foreign.
int lineOfForeignLetter(std::string_view text);
constexpr const char* notUtf8 = "the file is not saved as UTF-8";

bool letterBeginsAt(std::u32string_view text, std::size_t at);       // true at both ends of the text
std::size_t letterBefore(std::u32string_view text, std::size_t at);  // where that one begins; 0 at the start
std::size_t letterAfter(std::u32string_view text, std::size_t at);   // where it ends

// Whether a line may end between two neighbouring characters: at spaces and hyphens, and between the characters of
// scripts without spaces, where punctuation stays with its word.
bool mayBreakBetween(char32_t before, char32_t after);
bool isLineSpace(char32_t character);  // takes no room at the end of a line

}
