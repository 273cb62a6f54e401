/*
 * Ties the members of courses and head-to-head tours to their names in JSON, and answers small
 * questions about them. Each `describe` hands pairs of name and member to a `Fields` object, which
 * does the work with them. The nested records, such as `MetaData` and `MatchConfig`, have
 * descriptions of their own that the outer ones build on. A tour keeps its colours as text, and
 * they are worked out again at each call.
 */
#include "models/CourseConfig.h"

#include "engine/describe/Fields.h"
#include "engine/math/Palette.h"

namespace Game {

// Searches by the hole's number, not by its place in the list, so the holes may stand in any order
// and need not start at 1. The first match wins. The pointer leads into `holeInfos` and must not
// outlive a change of that vector.
const CourseConfigItem::HoleInfo* CourseConfigItem::getHoleInfo(int hole) const {
    auto found = std::ranges::find(holeInfos, hole, &HoleInfo::hole);
    return found == holeInfos.end() ? nullptr : &*found;
}

// Names are compared exactly, so "navy" gives 0x000080 from the table, while "Navy" falls through
// to `readHexColor`. What that cannot read either comes back as an empty optional.
std::optional<Color> readHtmlColor(std::string_view text) {
    static constexpr std::pair<std::string_view, std::uint32_t> names[] = {
        {"red", 0xff0000},       {"cyan", 0x00ffff},   {"blue", 0x0000ff},   {"darkblue", 0x0000a0},
        {"lightblue", 0xadd8e6}, {"purple", 0x800080}, {"yellow", 0xffff00}, {"lime", 0x00ff00},
        {"fuchsia", 0xff00ff},   {"white", 0xffffff},  {"silver", 0xc0c0c0}, {"grey", 0x808080},
        {"black", 0x000000},     {"orange", 0xffa500}, {"brown", 0xa52a2a},  {"maroon", 0x800000},
        {"green", 0x008000},     {"olive", 0x808000},  {"navy", 0x000080},   {"teal", 0x008080},
        {"aqua", 0x00ffff},      {"magenta", 0xff00ff}};
    for (auto& [name, value] : names)
        if (text == name) return Color::rgb(value);
    return readHexColor(text);
}

Color H2HConfigItem::getColor1() const { return readHtmlColor(metadata.color1).value_or(Color()); }
Color H2HConfigItem::getColor2() const { return readHtmlColor(metadata.color2).value_or(Color()); }

void CourseConfigItem::MetaData::describe(Fields<MetaData>& f) { f("name", &MetaData::name); }
void CourseConfigItem::describe(Fields<CourseConfigItem>& f) {
    using T = CourseConfigItem;
    f("id", &T::id), f("asset", &T::asset), f("abbr", &T::abbr), f("holeInfo", &T::holeInfos),
        f("dateAdded", &T::dateAdded), f("metadata", &T::metadata);
}

void H2HConfigItem::MetaData::describe(Fields<MetaData>& f) {
    // The colours are read as plain text, so a bad one shows only when `getColor1` or `getColor2`
    // is called.
    f("name", &MetaData::name), f("region", &MetaData::region), f("color1", &MetaData::color1),
        f("color2", &MetaData::color2);
}
void H2HConfigItem::MatchConfig::describe(Fields<MatchConfig>& f) {
    using T = MatchConfig;
    f("id", &T::id), f("needleSpeed", &T::needleSpeed), f("displayTeeType", &T::displayTeeType),
        f("regulationCourseInfo", &T::regulationCourseInfo), f("tieBreakerCourseInfo", &T::tieBreakerCourseInfo),
        f("displayWindMin", &T::displayWindMin), f("displayWindMax", &T::displayWindMax), f("metadata", &T::metadata);
}
void H2HConfigItem::describe(Fields<H2HConfigItem>& f) {
    using T = H2HConfigItem;
    f("tour", &T::tour), f("maxTrophies", &T::maxTrophies), f("matchConfigId", &T::matchConfigId),
        f("trophiesRequiredToUnlock", &T::trophiesRequiredToUnlock), f("coinCost", &T::coinCost),
        f("sponsorshipCost", &T::sponsorshipCost), f("friendChallengeCoinCost", &T::friendChallengeCoinCost),
        f("trophiesEarned", &T::trophiesEarned), f("trophiesLost", &T::trophiesLost), f("matchConfig", &T::matchConfig),
        f("friendChallengeEnabled", &T::friendChallengeEnabled), f("metadata", &T::metadata);
}

}
