/*
 * Fills the translated "short-date" text with day, month and year as plain numbers without leading
 * zeros; an Instant is first turned into a system date.
 */
#include "core/text/ShortDate.h"

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"

namespace Game {

std::string shortDate(Instant when) { return shortDate(TimeUtil::instantToSystemDateTime(when).date); }

std::string shortDate(LocalDate date) {
    return translate("common", "short-date",
                     {{"day", std::to_string(unsigned(date.day()))},
                      {"month", std::to_string(unsigned(date.month()))},
                      {"year", std::to_string(int(date.year()))}});
}

}
