#pragma once
#include <string>
#include <string_view>

namespace Game {

// A phone number as the whole world dials it, in which the country's own 0 is left out: "0151 234-5678" typed for "+49",
// and "+49 (0)151 2345678" typed for any country, are "+491512345678". What is no number stays one that nobody has.
std::string wholePhoneNumber(std::string_view typed, const std::string& countryCode = "");
std::string phoneSignsOf(std::string_view typed);  // its digits and what people write between them, without the rest
bool namesItsCountry(std::string_view typed);      // "+49 ..." or "0049 ...", whatever country was chosen

}
