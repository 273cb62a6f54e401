/*
 * Makes the game data document usable once it is read, and answers questions about it. afterRead()
 * merges the lucky shot's equipment into the rest and links the levels of each club; nameCourses()
 * later puts in translated names. Settings arrive as texts and are parsed when they are asked for,
 * with the lists kept afterwards. The describe() functions at the end tie the members to the names
 * in the JSON.
 */
#include "models/GlobalGameData.h"

#include "core/ContentHost.h"
#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"
#include "features/tournaments/Challenge.h"

namespace Game {

// "logo.club.12" gives 12, and an end that is no number gives 0. Without a dot, rfind() gives
// npos, and npos + 1 wraps round to 0, the start of the id.
void StockLogo::afterRead() {
    // If the id has no dot, the whole id is the number.
    logoIndex = readNumber<int>(std::string_view(logoId).substr(logoId.rfind('.') + 1)).value_or(0);
}

std::string StockLogo::urlWith(std::string_view prefix) const {
    // Nothing is put between the prefix and baseUrl, so a prefix has to bring its own separator.
    return imageHost() + "/" + std::string(prefix) + baseUrl + ".png";
}

const LeagueDivisionDefn& GlobalGameData::getLeagueDivision(DivisionType divisionType) const {
    // Divisions may share a type, as "Veteran 2" suggests; the first one in the list is given.
    auto found = std::ranges::find(leagueDivisions, divisionType, &LeagueDivisionDefn::divisionType);
    if (found == leagueDivisions.end())
        throw std::out_of_range("no league division " + std::string(enumText(divisionType)));
    return *found;
}

// Points into wtoePlacements, so it is valid only as long as that list is unchanged. Null if there
// is no such placement.
const GlobalGameData::PlacementData* GlobalGameData::getProgressiveRewardsPlacement() const {
    auto found = std::ranges::find(wtoePlacements, "progressiveRewards", &PlacementData::placement);
    return found == wtoePlacements.end() ? nullptr : &*found;
}

std::optional<std::string> GlobalGameData::getSetting(const std::string& key) const {
    auto* value = settings.get(key);
    return value ? std::optional(*value) : std::nullopt;
}

// For settings that the game cannot do without: a missing one throws and names its key, where
// getSetting() gives none.
const std::string& GlobalGameData::requiredSetting(const std::string& key) const {
    auto* value = settings.get(key);
    if (!value) throw std::out_of_range("a setting is missing: " + key);
    return *value;
}

static int wholeNumber(const std::string& text) {
    auto value = readNumber<int>(text);
    // A text that is no number must not pass as 0, which would look like a real limit.
    if (!value) throw std::invalid_argument("no whole number: \"" + text + "\"");
    return *value;
}

int GlobalGameData::pinsEarnedRequired() const { return wholeNumber(requiredSetting("pinsEarnedRequired")); }
int GlobalGameData::minNumberOfH2HWinsRequiredToShowRateUsModal() const {
    return wholeNumber(requiredSetting("rateUsH2HWinsRequired"));
}

// Parses a setting once and keeps the result. If the text cannot be read, the next call tries again.
template <class T>
static const T& readOnce(std::optional<T>& kept, const std::string& text) {
    // The result is kept only after parsing has succeeded. Later changes to the setting have no
    // effect on it.
    if (!kept) kept = readJson<T>(text);
    return *kept;
}

const std::vector<VIPCategorySort>& GlobalGameData::vipCategorySort() const {
    // This setting may be missing; "[]" then gives an empty list. The two lists below throw
    // without theirs.
    return readOnce(vipCategorySortRead, getSetting("vipTournamentCategorySortOrder").value_or("[]"));
}
const std::vector<AntiSpamParams>& GlobalGameData::chatAntiSpamSettings() const {
    return readOnce(chatAntiSpamRead, requiredSetting("chatAntiSpamSettings"));
}
const std::vector<std::string>& GlobalGameData::inGameChatEmojis() const {
    return readOnce(emojisRead, requiredSetting("inGameChatEmojis"));
}

// Connects each level with the next one and with the highest one. A level without a name gets that of the first level.
static void link(const GlobalGameData::ClubLevels& levels) {
    // For levels A, B and C, A leads to B and B to C, while all three have C as their highest. C
    // gets no next level here. An empty list skips the loop, so front() and back() are not called
    // on it.
    for (std::size_t i = 0; i < levels.size(); ++i) {
        if (i + 1 < levels.size()) levels[i]->nextLevelClubProgressionItem = levels[i + 1];
        levels[i]->highestLevelClubProgressionItem = levels.back();
        // The whole metadata is taken over, not only the name.
        if (levels[i]->metadata.name.empty()) levels[i]->metadata = levels.front()->metadata;
    }
}

void GlobalGameData::afterRead() {
    // Adds the lucky shot's equipment to the other equipment. An entry that is already there stays.
    for (auto& [id, ball] : luckyShotBallProgressionConfig) ballProgressionConfig.insert(id, ball);
    // Has to come before the loop below, so that the added clubs are linked as well. The equipment
    // of mini golf is not merged.
    for (auto& [id, levels] : luckyShotClubProgressionConfig) clubProgressionConfig.insert(id, levels);
    for (auto& [id, levels] : clubProgressionConfig) {
        // link() uses every entry and its neighbour, so gaps must go first. From A, null, C it
        // then links A to C.
        std::erase(levels, nullptr);
        link(levels);
    }
}

// Searches by the match's id, as the map has another key. Null if no tour has it.
std::shared_ptr<const H2HConfigItem> tourOfMatch(const GlobalGameData& gameData, const std::string& matchConfigId) {
    for (auto& [number, tour] : gameData.h2hConfig)
        if (tour->matchConfigId == matchConfigId) return tour;
    return nullptr;
}

std::shared_ptr<const CourseConfigItem> courseOfAsset(const GlobalGameData& gameData, const std::string& asset) {
    for (auto& [id, course] : gameData.courseConfig)
        if (course->asset == asset) return course;
    return nullptr;
}

// The document is const, but its courses and tours are held by pointers, so they change for
// everyone who shares them. Calling it again with the same language changes nothing, because the
// old and the new name are then equal.
void nameCourses(const GlobalGameData& gameData) {
    for (auto& [id, course] : gameData.courseConfig) {
        const std::string name = translate("courseName", id), before = std::exchange(course->metadata.name, name);
        // A missing translation comes back as its own key, such as "courseName.c1". The name from
        // the document is then restored, and the next line leaves the tours alone.
        if (name == "courseName." + id) course->metadata.name = before;
        // An empty old name would be found at the start of every region and put the new name in
        // front of it.
        if (before.empty() || course->metadata.name == before) continue;
        // With "Oak" translated as "Eiche", the region "Oak Tour" becomes "Eiche Tour". Only the
        // first occurrence in each region is replaced.
        for (auto& [number, tour] : gameData.h2hConfig)  // their regions contain the courses' names
            if (const std::size_t at = tour->metadata.region.find(before); at != before.npos)
                tour->metadata.region.replace(at, before.size(), name);
    }
}

void MysteryBagConfig::describe(Fields<MysteryBagConfig>& f) {
    using M = MysteryBagConfig;
    f("bagType", &M::bagType), f("durationToOpen", &M::durationToOpen),
        f("speedupStartingCost", &M::speedupStartingCost);
}
void GlobalGameData::AnalyticsClientConfig::describe(Fields<AnalyticsClientConfig>& f) {
    using A = AnalyticsClientConfig;
    // The last two names in the JSON lack the "Threshold" that their members have.
    f("mixpanelDisabled", &A::mixpanelDisabled), f("mixpanelFlushIntervalSeconds", &A::mixpanelFlushIntervalSeconds),
        f("adjustDisabled", &A::adjustDisabled), f("appsFlyerDisabled", &A::appsFlyerDisabled),
        f("googleAnalyticsDisabled", &A::googleAnalyticsDisabled),
        f("upgradeClubAdjust", &A::upgradeClubAdjustThreshold),
        f("luckyShotUpdateAdjust", &A::luckyShotUpdateAdjustThreshold);
}
void GlobalGameData::FriendConfig::describe(Fields<FriendConfig>& f) {
    using C = FriendConfig;
    f("maxFriends", &C::maxFriends), f("maxFriendRequests", &C::maxFriendRequests),
        f("numTrophiesUntilReferrerReward", &C::numTrophiesUntilReferrerReward),
        f("inviteRewardLimit", &C::inviteRewardLimit), f("friendInviteRewardBagType", &C::friendInviteRewardBagType);
}

void GlobalGameData::describe(Fields<GlobalGameData>& f) {
    using G = GlobalGameData;
    // "frames" fills frameItems; the other names are the same as their members. The lucky shot's
    // maps are read separately here and merged in afterRead().
    f("shaHash", &G::shaHash), f("rewards", &G::rewards), f("frames", &G::frameItems),
        f("stockClubLogos", &G::stockClubLogos), f("stockUserLogos", &G::stockUserLogos), f("settings", &G::settings),
        f("physicsTuningsData", &G::physicsTuningsData), f("mysteryBagConfig", &G::mysteryBagConfig),
        f("mysteryBagDistribution", &G::mysteryBagDistribution), f("clubProgressionConfig", &G::clubProgressionConfig),
        f("ballProgressionConfig", &G::ballProgressionConfig), f("pinProgressionConfig", &G::pinProgressionConfig),
        f("h2hConfig", &G::h2hConfig), f("courseConfig", &G::courseConfig), f("leagueDivisions", &G::leagueDivisions),
        f("analyticsClientConfig", &G::analyticsClientConfig), f("realMoneyStoreItemIds", &G::realMoneyStoreItemIds),
        f("luckyShotRewards", &G::luckyShotRewards), f("miniGamesRewards", &G::miniGamesRewards),
        f("luckyShotClubProgressionConfig", &G::luckyShotClubProgressionConfig),
        f("luckyShotBallProgressionConfig", &G::luckyShotBallProgressionConfig),
        f("miniGolfClubProgressionConfig", &G::miniGolfClubProgressionConfig),
        f("miniGolfBallProgressionConfig", &G::miniGolfBallProgressionConfig), f("clubBags", &G::clubBags),
        f("friendConfig", &G::friendConfig), f("replayConfig", &G::replayConfig),
        f("achievementActionLocReplacementData", &G::achievementActionLocReplacementData),
        f("courseMasteryPins", &G::courseMasteryPins), f("wtoePlacements", &G::wtoePlacements),
        f("progressiveRewardTracks", &G::progressiveRewardTracks), f("challenges", &G::challenges),
        f("qSchoolGroups", &G::qSchoolGroups);
}

}
