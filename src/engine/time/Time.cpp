/*
 * Writes dates, instants, durations and calendar periods as text, reads them back, and asks the
 * system's clocks. Every read function runs one Reader from left to right: a mismatch only clears
 * isGood, and the final atEnd() refuses the text if that happened or characters are left over.
 * Durations and periods are tested for size before they become 100 ns steps, because 64 bits of
 * those hold only some 29,000 years.
 */
#include "engine/time/Time.h"

#include <ctime>

#include "engine/text/PlainText.h"

namespace engine {

namespace {

using std::chrono::days, std::chrono::hours, std::chrono::minutes;
constexpr std::int64_t ticks = Duration::period::den;  // in a second
constexpr double longest = 9e11;                       // seconds that a Duration holds: some 28,000 years

// ".25" for a quarter of a second, nothing for none.
std::string fraction(std::int64_t part) {
    if (part == 0) return {};
    // Filled from the right, so leading zeros of the fraction stay: 2,500,000 ticks give
    // ".2500000" and then ".25", while 5 ticks give ".0000005". The part must lie between 0 and
    // ticks - 1 to fit the seven places.
    std::string text = ".0000000";
    for (auto place = text.rbegin(); part > 0; part /= 10) *place++ = char('0' + part % 10);
    return text.erase(text.find_last_not_of('0') + 1);
}

// Reads a text from left to right; once something does not fit, everything after it fails too.
struct Reader {
    std::string_view rest;
    bool isGood = true;

    bool takes(char c) {
        if (rest.empty() || rest[0] != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    void expect(char c) {
        if (!takes(c)) isGood = false;
    }
    std::int64_t number(std::size_t leastDigits, std::size_t mostDigits) {
        std::int64_t value = 0;
        std::size_t digits = 0;
        while (digits < mostDigits && digits < rest.size() && rest[digits] >= '0' && rest[digits] <= '9')
            value = value * 10 + (rest[digits++] - '0');
        // Digits beyond mostDigits stay for the next read, so a third digit in a month fails at
        // the '-' expected there.
        rest.remove_prefix(digits);
        if (digits < leastDigits) isGood = false;
        return value;
    }
    std::int64_t fractionTicks() {  // after the point; digits beyond 100 ns are dropped
        std::int64_t value = 0, unit = ticks;
        std::size_t digits = 0;
        // The unit falls to a tenth with each digit: "25" gives 2 * 1,000,000 + 5 * 100,000 ticks.
        // After seven digits it is 0, so further ones are read but add nothing.
        for (; digits < rest.size() && rest[digits] >= '0' && rest[digits] <= '9'; ++digits)
            value += (rest[digits] - '0') * (unit /= 10);
        rest.remove_prefix(digits);
        if (digits == 0) isGood = false;
        return value;
    }
    bool atEnd() const { return isGood && rest.empty(); }
};

LocalDate takeDate(Reader& reader) {
    int year = int(reader.number(4, 4));
    reader.expect('-');
    unsigned month = unsigned(reader.number(2, 2));
    reader.expect('-');
    unsigned day = unsigned(reader.number(2, 2));
    LocalDate date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!date.ok()) reader.isGood = false;
    return date;
}

}

std::string toText(LocalDate date) {
    return formatted("%04d-%02u-%02u", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

std::optional<LocalDate> readLocalDate(std::string_view text) {
    Reader reader{text};
    LocalDate date = takeDate(reader);
    return reader.atEnd() ? std::optional(date) : std::nullopt;
}

// Without `formatted`, which takes longer than all else that is done for a short message to the server.
std::string toText(Instant instant) {
    // Rounds down, not toward zero, so the rest of the day is never negative: one tick before 1970
    // is 1969-12-31 with 863,999,999,999 ticks, written as 23:59:59.9999999.
    auto day = std::chrono::floor<days>(instant);
    std::int64_t rest = (instant - day).count(), whole = rest / ticks;
    std::string text = toText(LocalDate(day)) + "T";
    for (std::int64_t part : {whole / 3600, whole / 60 % 60, whole % 60})
        text += char('0' + part / 10), text += char('0' + part % 10), text += ':';
    // The loop leaves a colon behind the seconds, which becomes the Z; a fraction then goes in
    // before it.
    text.back() = 'Z';
    if (std::int64_t part = rest % ticks) text.insert(text.size() - 1, fraction(part));
    return text;
}

std::optional<Instant> readInstant(std::string_view text) {
    Reader reader{text};
    Instant instant = std::chrono::sys_days(takeDate(reader));
    reader.expect('T');
    std::int64_t hour = reader.number(2, 2);
    reader.expect(':');
    std::int64_t minute = reader.number(2, 2), second = 0;
    if (reader.takes(':')) second = reader.number(2, 2);
    // Second 60 is let in for leap seconds and runs over into the next minute: 23:59:60 becomes
    // 00:00:00 of the next day.
    if (hour > 23 || minute > 59 || second > 60) return std::nullopt;
    instant += hours(hour) + minutes(minute) + std::chrono::seconds(second);
    if (reader.takes('.')) instant += Duration(reader.fractionTicks());
    if (!reader.takes('Z')) {
        int sign = reader.takes('-') ? -1 : 1;
        if (sign > 0) reader.expect('+');
        // "+02:00", "+0200" and "+02" all fit: minutes are read when a colon or more text follows,
        // and are 0 otherwise.
        std::int64_t offsetHours = reader.number(2, 2),
                     offsetMinutes = reader.takes(':') || !reader.rest.empty() ? reader.number(2, 2) : 0;
        // Local time is ahead of UTC by a positive offset, so 09:00+02:00 is 07:00Z.
        instant -= sign * (hours(offsetHours) + minutes(offsetMinutes));
    }
    return reader.atEnd() ? std::optional(instant) : std::nullopt;
}

std::string toText(Duration duration) {
    // Negated as unsigned, because the lowest count has no positive counterpart in 64 signed bits.
    std::uint64_t count = duration.count() < 0 ? -std::uint64_t(duration.count()) : std::uint64_t(duration.count());
    auto whole = static_cast<unsigned long long>(count / ticks);
    return formatted("%s%llu:%02d:%02d:%02d", duration.count() < 0 ? "-" : "", whole / 86'400, int(whole / 3600 % 24),
                     int(whole / 60 % 60), int(whole % 60)) +
           fraction(std::int64_t(count % ticks));
}

std::optional<Duration> readDuration(std::string_view text) {
    Reader reader{text};
    int sign = reader.takes('-') ? -1 : 1;
    std::int64_t parts[3];
    std::int64_t dayCount = reader.number(1, 8);
    for (std::int64_t& part : parts) reader.expect(':'), part = reader.number(2, 2);
    // Tested as a double before the multiplication into ticks: 10,416,666 days still pass. The
    // room left up to 2^63 ticks holds the hours, minutes and seconds, at most 99 each.
    if (double(dayCount) * 86'400 > longest) return std::nullopt;
    Duration duration = days(dayCount) + hours(parts[0]) + minutes(parts[1]) + std::chrono::seconds(parts[2]);
    if (reader.takes('.')) duration += Duration(reader.fractionTicks());
    // The sign waits until here to cover the fraction too: "-0:00:00:01.5" is -15,000,000 ticks.
    return reader.atEnd() ? std::optional(sign * duration) : std::nullopt;
}

Duration Period::duration() const {
    if (years || months) throw std::domain_error("a period with months or years has no fixed length: " + toText(*this));
    return days * std::chrono::days(1) + weeks * std::chrono::weeks(1) + time;
}

std::string toText(const Period& period) {
    std::string text = "P";
    auto add = [&text](std::int64_t count, char unit) {
        if (count) text += std::to_string(count) + unit;
    };
    add(period.years, 'Y'), add(period.months, 'M'), add(period.weeks, 'W'), add(period.days, 'D');
    // Division cuts toward zero, so all parts of a negative time carry its sign: -90 minutes
    // become "PT-1H-30M".
    std::int64_t count = period.time.count(), whole = count / ticks, part = count % ticks;
    if (count) {
        text += 'T';
        add(whole / 3600, 'H'), add(whole / 60 % 60, 'M');
        // A zero has no sign of its own, so -0.5 s needs its minus by hand to become "PT-0.5S";
        // for -1.5 s the whole seconds bring it.
        if (part)
            text +=
                (part < 0 && whole % 60 == 0 ? "-" : "") + std::to_string(whole % 60) + fraction(std::abs(part)) + 'S';
        else
            add(whole % 60, 'S');
    }
    return text == "P" ? "P0D" : text;
}

std::optional<Period> readPeriod(std::string_view text) {
    Reader reader{text};
    Period period;
    reader.expect('P');
    if (reader.rest.empty()) return std::nullopt;
    bool isTime = false;
    double length = 0;  // seconds at most
    while (reader.isGood && !reader.rest.empty()) {
        if (reader.takes('T')) {
            if (std::exchange(isTime, true) || reader.rest.empty()) return std::nullopt;
            continue;
        }
        int sign = reader.takes('-') ? -1 : 1;
        std::int64_t count = sign * reader.number(1, 9);
        char unit = reader.rest.empty() ? ' ' : reader.rest[0];
        double days = unit == 'Y' ? 366 : unit == 'M' ? 31 : unit == 'W' ? 7 : 1;
        double unitSeconds = !isTime ? days * 86'400 : unit == 'H' ? 3600 : unit == 'M' ? 60 : 1;
        // Adds up the size of each part whatever its sign, with years of 366 and months of 31
        // days, and stops before the count is stored. This bounds the int fields as well as the
        // ticks, even when units repeat.
        if ((length += double(std::abs(count)) * unitSeconds) > longest) return std::nullopt;
        if (isTime && reader.takes('H'))
            period.time += hours(count);
        else if (isTime && reader.takes('M'))
            period.time += minutes(count);
        else if (isTime && reader.takes('.')) {
            // The sign belongs to the seconds and their fraction alike: "-1.5S" takes away
            // 10,000,000 and then 5,000,000 ticks.
            period.time += std::chrono::seconds(count) + Duration(sign * reader.fractionTicks());
            reader.expect('S');
        } else if (isTime && reader.takes('S'))
            period.time += std::chrono::seconds(count);
        else if (!isTime && reader.takes('Y'))
            period.years += int(count);
        else if (!isTime && reader.takes('M'))
            period.months += int(count);
        else if (!isTime && reader.takes('W'))
            period.weeks += int(count);
        else if (!isTime && reader.takes('D'))
            period.days += int(count);
        else
            return std::nullopt;
    }
    return reader.atEnd() ? std::optional(period) : std::nullopt;
}

Instant SystemClock::utc() const { return std::chrono::time_point_cast<Duration>(std::chrono::system_clock::now()); }
double SystemClock::monotonic() const {
#ifdef CLOCK_BOOTTIME  // where the steady clock stands still while the machine sleeps
    timespec sinceBoot{};
    if (clock_gettime(CLOCK_BOOTTIME, &sinceBoot) == 0)
        return double(sinceBoot.tv_sec) + double(sinceBoot.tv_nsec) / 1e9;
#endif
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}
