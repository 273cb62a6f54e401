/*
 * Lets the residents of a club speak in its chat: they welcome members, answer players and bring
 * up topics of the season. heard() finds the occasion in a player's text, and answer() takes such
 * an occasion; chatter() picks one by itself. Facts for the lines come from valuesOf(), and all
 * speaking ends in sayFor(), which picks speaker and line and notes in the club's said who has
 * said what.
 */
#include "features/clubs/server/ClubTalk.h"

#include "engine/text/PlainText.h"
#include "server/Chances.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

static constexpr Duration saidOnce = std::chrono::days(7);  // until somebody may say the same again
static constexpr std::size_t longestHeard = 60;             // bytes: a longer text is about something else
static constexpr const char* file = "clubs/talk.json";
static constexpr const char* welcomes = "welcome";
// chatter() goes through these, and each needs its branch in valuesOf(), or it would not be said.
static constexpr const char* topics[] = {"result", "finals", "playoffs", "title", "next", "leader", "place"};

void ClubTalk::Lines::describe(Fields<Lines>& f) {
    f("lines", &Lines::lines), f("hears", &Lines::hears), f("divisions", &Lines::divisions);
    f("titles", &Lines::titles);
}

ClubTalk::ClubTalk(GameServer& server, Clubs& clubs, ClubMembers& members)
    : server(server), clubs(clubs), members(members), all(readContent<Lines>(server, file)) {
    for (auto& [occasion, lines] : all.lines)
        isOfUse(server, file, {"lines", occasion}, [&, &occasion = occasion] {
            // Lines are only reached through the welcome, a topic or a phrase that is heard, so
            // lines for anything else would lie idle.
            if (occasion != welcomes && !std::ranges::count(topics, occasion) && !all.hears.contains(occasion))
                throw std::runtime_error("nobody speaks of " + occasion + ", and \"hears\" has no words for it");
        });
    for (auto& [occasion, words] : all.hears)
        isOfUse(server, file, {"hears", occasion}, [&, &occasion = occasion] {
            if (!all.lines.contains(occasion)) throw std::runtime_error("\"lines\" has no answer for " + occasion);
        });
}

std::string ClubTalk::languageOf(const std::string& playerId, const StoredClub& club) {
    ServerPlayer* player = server.findPlayer(playerId);
    const std::string its = player ? player->get<PlayerLanguage>().language : "";
    return its.empty() ? club.language : its;
}

// The club's own language wins as soon as one member who is found uses it. Otherwise the first
// such member decides: in a club with "de" whose found members use "fr" and "es", it is "fr".
std::string ClubTalk::languageIn(const StoredClub& club) {
    std::string other;
    for (auto& member : club.members) {
        if (!server.findPlayer(member.userId)) continue;
        const std::string its = languageOf(member.userId, club);
        if (its == club.language) return its;
        if (other.empty()) other = its;
    }
    return other.empty() ? club.language : other;
}

bool ClubTalk::sayFor(const std::string& occasion, const std::string& clubId, const std::string& language,
                      const std::string& notBy, const Values& values, Instant when) {
    // Without lines in the wanted language the English ones are used; false means that nothing was
    // said.
    const auto* byLanguage = all.lines.get(occasion);
    const auto* lines = byLanguage ? byLanguage->get(language) : nullptr;
    if (byLanguage && !lines) lines = byLanguage->get("en");
    if (!lines || lines->empty()) return false;
    const StoredClub& club = *clubs.find(clubId);
    Random chance = chanceOf(clubId, occasion, when);
    std::vector<const Resident*> speakers, asleep;
    for (auto& member : club.members)
        if (const Resident* resident = findResident(server, member.userId); resident && member.userId != notBy)
            (resident->isUp(when) ? speakers : asleep).push_back(resident);
    if (speakers.empty() && !notBy.empty()) speakers = asleep;  // the player is there, so somebody looks in
    if (speakers.empty()) return false;
    const auto first = std::size_t(chance.between(0, int(speakers.size())));
    const auto line = std::size_t(chance.between(0, int(lines->size())));
    for (std::size_t tries = 0; tries < speakers.size() * lines->size(); ++tries) {
        const Resident& speaker = *speakers[(first + tries) % speakers.size()];
        const std::size_t its = (line + tries / speakers.size()) % lines->size();
        // The line is remembered by its index, so reordering the lines in the content ties the
        // noted times to other texts.
        const std::string key = speaker.id + " " + occasion + " " + std::to_string(its);
        if (const Instant* last = club.said.get(key); last && when < *last + saidOnce) continue;
        // A copy, so that the content keeps its placeholders. Only the first occurrence of each
        // name is filled in.
        std::string text = (*lines)[its];
        for (auto& [name, value] : values)
            if (const auto at = text.find("{" + name + "}"); at != text.npos) text.replace(at, name.size() + 2, value);
        StoredClub& changed = clubs.change(clubId);
        // Entries older than the limit no longer hold anybody back; dropping them keeps the list
        // from growing on and on.
        changed.said.eraseIf([when](auto& each) { return when >= each.second + saidOnce; });
        changed.said[key] = when;
        members.say(clubId, speaker.id, ChatMessage(text), when);
        return true;
    }
    return false;
}

void ClubTalk::welcome(const std::string& clubId, const std::string& userId, Instant when) {
    const StoredClub& club = *clubs.find(clubId);
    if (club.member(userId))
        sayFor(welcomes, clubId, languageOf(userId, club), userId, {{"name", members.nameOf(userId)}}, when);
}

// Marks become blanks and a blank is put at either end, so "Hi!" contains " hi " just as a word
// within a sentence does.
std::optional<std::string> ClubTalk::heard(const std::string& text) const {
    if (text.size() > longestHeard) return std::nullopt;
    // Compares whole words, so that "his" is no "hi". Japanese and Chinese have no blanks between words.
    std::u32string letters = decodeUtf8(" " + inLowerCase(text) + " ");
    for (char32_t& letter : letters) {
        if (std::u32string_view(U"!?.,:;()-¿¡").find(letter) != std::u32string_view::npos) letter = ' ';
        if (letter == U'İ') letter = 'i';
    }
    const std::string words = encodeUtf8(letters);
    // Phrases are compared as written in the content, so they must be in lower case and without
    // the marks replaced above. The first match decides, in the order in which hears is stored.
    for (auto& [occasion, byLanguage] : all.hears)
        for (auto& [language, phrases] : byLanguage)
            for (auto& phrase : phrases)
                if (words.find(language == "ja" || language.starts_with("zh") ? phrase : " " + phrase + " ") !=
                    words.npos)
                    return occasion;
    return std::nullopt;
}

void ClubTalk::answer(const std::string& clubId, const std::string& occasion, const std::string& playerId,
                      Instant when) {
    const StoredClub& club = *clubs.find(clubId);
    const std::string language = languageOf(playerId, club);
    // These two questions are answered with the facts of a topic. Other occasions go on without
    // values, so their lines can have no placeholders filled.
    const std::string known = occasion == "askPoints" ? "next" : occasion == "askPlace" ? "place" : "";
    Values values;
    if (!known.empty()) {
        const auto found = valuesOf(known, club, language, when);
        if (!found) return;  // there is no true answer
        values = *found;
    }
    sayFor(occasion, clubId, language, playerId, values, when);
}

// Passes no player to sayFor(), so only residents who are up speak here. A topic whose lines were
// all said lately gives way to the next one.
void ClubTalk::chatter(const std::string& clubId, Instant when) {
    const StoredClub& club = *clubs.find(clubId);
    Random chance = chanceOf(clubId, "topic", when);
    constexpr int count = std::size(topics);
    const std::string language = languageIn(club);
    // Begins anywhere in the list, and says the first thing for which there is something to tell.
    const int first = chance.between(0, count);
    for (int i = 0; i < count; ++i) {
        const std::string occasion = topics[(first + i) % count];
        if (const auto values = valuesOf(occasion, club, language, when))
            if (sayFor(occasion, clubId, language, "", *values, when)) return;
    }
}

// None when there is nothing of the kind to tell.
std::optional<ClubTalk::Values> ClubTalk::valuesOf(const std::string& occasion, const StoredClub& club,
                                                   const std::string& language, Instant when) {
    const ClubSeason* season = clubs.seasons.at(when);
    const ClubStanding* standing = season ? clubs.standing(*season, when, club.id) : nullptr;
    if (!standing) return std::nullopt;
    const GuildSeasonStage stage = season->stageOf(when);
    auto called = [&](const auto& names, auto which) {
        const auto* byLanguage = names.get(which);
        const auto* text = byLanguage ? byLanguage->get(language) : nullptr;
        return text ? *text : std::string(enumText(which));
    };
    auto division = [&](GuildSeasonDivision which) {
        return std::pair<std::string, std::string>("division", called(all.divisions, which));
    };
    if (occasion == "next") {
        // The empty braces make an optional without values, which callers take as nothing to tell.
        // Values without entries would instead let a line be said with its placeholders.
        if (standing->division == GuildSeasonDivision::DIAMOND || stage != GuildSeasonStage::REGULAR_SEASON) return {};
        const auto next = GuildSeasonDivision(int(standing->division) + 1);
        const auto* bracket = season->config->bracketConfigs.brackets.get(next);
        if (!bracket) return {};
        // What is still missing: a next division that begins at 500 and a total of 420 give 80.
        return Values{{"points", std::to_string(bracket->playoffScore - standing->total())}, division(next)};
    }
    if (occasion == "place") {
        const auto& rows = clubs.standings(*season, when);
        const auto place = std::ranges::find(rows, club.id, &ClubStanding::clubId) - rows.begin() + 1;
        return Values{{"place", std::to_string(place)}};
    }
    if (occasion == "playoffs" || occasion == "finals") {
        const auto its = occasion == "finals" ? GuildSeasonStage::FINALS : GuildSeasonStage::PLAYOFFS;
        // A rank of 0 means that the club is not in this stage. The division told is that of the
        // cohort, which can be higher than the club's own.
        if (stage != its || (occasion == "finals" ? !standing->finalsRank : !standing->playoffRank)) return {};
        return Values{division(standing->cohortDivision)};
    }
    if (occasion == "result") {
        // News only on the first day of a season. The last completed season must also end exactly
        // where this one starts, so an older result is not told as the latest.
        if (when - season->start() > std::chrono::days(1) || club.completedSeasons.empty()) return {};
        const auto& last = std::prev(club.completedSeasons.end())->second;
        const int* rank = last.cohortData ? last.cohortData->stageRanks.get(GuildSeasonStage::FINALS) : nullptr;
        if (!rank || last.seasonEnd != season->start()) return {};
        return Values{{"place", std::to_string(*rank)}};
    }
    // Only the two occasions below need the members' points and titles, so this is fetched after
    // the others have returned.
    const auto present = clubs.seasonOf(club, *season, when, Clubs::Detail::Short);
    if (occasion == "leader") {
        std::pair<int, std::string> most{0, ""};
        // Pairs compare points first and then the id, so of two members with equal points the one
        // with the greater id is named. If nobody has points, there is no leader.
        for (auto& member : club.members)
            most = std::max(most, std::pair(present.getClubPointsForUser(member.userId), member.userId));
        if (!most.first) return {};
        return Values{{"name", members.nameOf(most.second)}};
    }
    if (occasion == "title" && !present.titles.empty()) {
        // Takes the last title in the order of the container, and tells nothing when its holder
        // has no name.
        const auto& [title, award] = *std::prev(present.titles.end());
        const std::string name = members.nameOf(award.userId);
        if (name.empty()) return {};
        return Values{{"name", name}, {"title", called(all.titles, title)}};
    }
    return std::nullopt;
}

}
