/*
 * Turns typed phone numbers into the form that is sent to the server. wholePhoneNumber drops the
 * separators, puts the country code in front if the number lacks one, and then cuts the prefix
 * that is dialled only inside the country.
 */
#include "account/service/PhoneNumbers.h"

#include <algorithm>

#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"

namespace Game {

namespace {

constexpr std::string_view betweenDigits = " -/.()";

// Codes of countries have up to three digits, and none begins like another one.
std::size_t lengthOfCountryCode(std::string_view digits) {
    // The spaces around each entry let the search for " 49 " match whole codes only.
    constexpr std::string_view two =
        " 20 27 30 31 32 33 34 36 39 40 41 43 44 45 46 47 48 49 51 52 53 54 55 56 57 58 60 61 62 63 64 65 66 81 82 84 "
        "86 90 91 92 93 94 95 98 ";
    if (digits.starts_with('1') || digits.starts_with('7')) return 1;
    return two.find(" " + std::string(digits.substr(0, 2)) + " ") != two.npos ? 2 : 3;
}

// What is dialled before a number only within its country. Most countries have a 0 there.
std::string_view trunkPrefix(std::string_view country, std::string_view national) {
    constexpr std::string_view withoutAny[] = {"39", "225", "226", "229", "242", "378"};  // a first 0 belongs to it
    constexpr std::size_t usual = 10;  // digits of all numbers in the countries of +1 and +7
    if (std::ranges::count(withoutAny, country)) return "";
    if (country == "36") return "06";
    const std::string_view own = country == "1" ? "1" : country == "7" ? "8" : "0";
    // With +7, "89121234567" has eleven digits and loses its 8, while the ten digits of
    // "8121234567" stay whole.
    return national.size() > usual && national.starts_with(own) ? own : "0";
}

}

std::string phoneSignsOf(std::string_view typed) {
    std::string kept;
    for (const char32_t each : engine::decodeUtf8(typed)) {
        const char32_t sign = engine::narrow(each);
        // The test against 0x80 comes before the cast, which would otherwise turn U+0120 into a
        // space.
        if ((sign >= '0' && sign <= '9') || sign == '+' ||
            (sign < 0x80 && betweenDigits.find(char(sign)) != betweenDigits.npos))
            kept += char(sign);
    }
    return kept;
}

bool namesItsCountry(std::string_view typed) { return typed.starts_with('+') || typed.starts_with("00"); }

std::string wholePhoneNumber(std::string_view typed, const std::string& countryCode) {
    std::string number;
    for (const char each : typed)
        if (betweenDigits.find(each) == betweenDigits.npos) number += each;
    if (number.starts_with("00")) number.replace(0, 2, "+");
    if (!number.starts_with('+')) number = countryCode + number;
    // Nothing follows the sign here, and substr(1) would throw on an empty text.
    if (number.size() < 2) return number;
    const std::string_view digits = std::string_view(number).substr(1);
    // For "+35" the length would be 3 with only two digits there, and substr would throw.
    const std::size_t country = std::min(lengthOfCountryCode(digits), digits.size());
    const std::string_view prefix = trunkPrefix(digits.substr(0, country), digits.substr(country));
    // In "+490151..." the 0 is erased at index 3, behind the sign and "49".
    if (digits.substr(country).starts_with(prefix)) number.erase(1 + country, prefix.size());
    return number;
}

}
