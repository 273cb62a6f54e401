/*
 * Forms clubs out of the residents once for each content folder and answers lookups from that list
 * afterwards. The constructor of the list goes through the names file language by language, deals
 * the golfers of that language out to the club names by skill, and lets each share found a club.
 * Choices come from chances asked of residents under fixed words, so the same residents and
 * content give the same clubs again. listOf() keeps the finished lists under a lock, and they are
 * not changed after that, which is why references into them stay good.
 */
#include "features/clubs/server/ResidentClubs.h"

#include <mutex>

#include "features/social/server/SocialPage.h"
#include "models/GlobalGameData.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

// The lower bound holds for the size that is drawn, not for the club: with a share of 3 golfers, a
// club has 3 members.
constexpr int fewestMembers = 5, mostMembers = 20;
constexpr int oneFullIn = 25;        // one club in so many has as many members as there may be
constexpr float mixedSkills = 0.3f;  // how far apart the members of a club play, from 0 to 1
// The game began on 2025-03-01.
constexpr Instant opening = Instant() + std::chrono::days(20'148);
constexpr int latestFounding = 200;  // days after that
constexpr GuildRole firstRoles[] = {GuildRole::PRESIDENT, GuildRole::CAPTAIN, GuildRole::VICE_CAPTAIN,
                                    GuildRole::VICE_CAPTAIN};  // all others are members

struct ClubNames {
    std::string language;
    std::vector<std::string> names, descriptions;
    static void describe(Fields<ClubNames>& f) {
        f("language", &ClubNames::language), f("names", &ClubNames::names);
        f("descriptions", &ClubNames::descriptions);
    }
};

// What the clubs call the place of a golfer from this country.
std::string locationOf(const std::string& country) {
    static const std::map<std::string, std::string> known = {
        {"GB", "GBR"}, {"IE", "IRL"}, {"US", "USA"}, {"CA", "CAN"},    {"AU", "AUS"}, {"NZ", "NZL"},
        {"ZA", "ZAF"}, {"DE", "DEU"}, {"CH", "CHE"}, {"AT", "Europe"}, {"JP", "JPN"}};
    const auto found = known.find(country);
    return found == known.end() ? "Global" : found->second;
}

// Of ten clubs, six are open to all, and one to nobody.
GuildJoinMode joinModeOf(int number) {
    // Numbers run from 0 to 9: 0 to 5 are open, 6 to 8 are private and 9 is closed.
    if (number < 6) return GuildJoinMode::PUBLIC;
    return number < 9 ? GuildJoinMode::PRIVATE : GuildJoinMode::CLOSED;
}

// The order of work matters: clubOf gets its size before any club is formed, and byId is filled
// when all clubs stand in their final places.
struct ResidentClubList {
    std::vector<StoredClub> clubs;
    std::unordered_map<std::string, std::size_t> byId;
    std::vector<std::string> clubOf;                               // by the number of the resident
    std::map<std::string, std::vector<std::string>> descriptions;  // by language

    explicit ResidentClubList(GameServer& server) : data(gameDataOf(server)), residents(allResidents(server)) {
        clubOf.resize(residents.size());
        if (residents.empty()) return;
        auto lists = readContent<std::vector<ClubNames>>(server, "clubs/names.json");
        for (std::size_t i = 0; i < lists.size(); ++i) {
            int place = 0;
            // The count goes up for refused names too, so the path given to isOfUse is the place
            // in the file and not in the shortened list. It is captured by reference because the
            // algorithm may copy the predicate.
            std::erase_if(lists[i].names, [&](const std::string& name) {
                return !isOfUse(server, "clubs/names.json", {std::to_string(i), "names", std::to_string(place++)}, [&] {
                    if (const char* why = refusalOfName(name)) throw std::runtime_error(name + " is refused: " + why);
                });
            });
            // A language without descriptions gets no clubs: found() has to pick one of them, and
            // descriptionFor() divides by their number.
            if (lists[i].descriptions.empty()) continue;
            form(lists[i]);
            // Moved only now, since form() still reads them.
            descriptions[lists[i].language] = std::move(lists[i].descriptions);
        }
        for (std::size_t i = 0; i < clubs.size(); ++i) byId[clubs[i].id] = i;
    }

private:
    using Golfers = std::vector<std::pair<float, const Resident*>>;  // with their skill, more or less

    // About half of the golfers of one language form clubs, together with others who play about equally well.
    void form(const ClubNames& list) {
        Golfers golfers;
        for (const Resident& each : residents) {
            Random chance = each.chance("his club");
            // The shift is at most half of mixedSkills either way. With 0.9 from unit(), a skill
            // of 0.5 is sorted as 0.62.
            if (each.language == list.language)
                golfers.emplace_back(each.skill + mixedSkills * (chance.unit() - 0.5f), &each);
        }
        std::ranges::sort(golfers);
        std::size_t next = 0;
        for (std::size_t i = 0; i < list.names.size(); ++i) {
            const std::size_t left = list.names.size() - i;
            // Dividing what is left by the names that are left spreads the remainder: 10 golfers
            // and 4 names give shares of 2, 2, 3 and 3. With fewer golfers than names some shares
            // are 0, and those names found no club.
            const std::size_t share = (golfers.size() - next) / left;  // of whom some stay without a club
            found(list, i, {golfers.begin() + std::ptrdiff_t(next), golfers.begin() + std::ptrdiff_t(next + share)});
            next += share;
        }
    }

    void found(const ClubNames& list, std::size_t index, Golfers golfers) {
        if (golfers.empty()) return;
        // The share arrives sorted by skill. This puts it into another, repeatable order, so that
        // the offices do not go by skill. It is a copy, so the list in form() keeps its order.
        std::ranges::sort(golfers, {}, [](auto& each) { return each.second->chance("his place").state(); });
        const Resident& founder = *golfers.front().second;
        Random chance = founder.chance("founds a club");
        StoredClub club;
        // The number is the club's place in the list, so it may only be taken before the club is
        // added. Names without golfers use up no number.
        club.id = "club-0" + std::to_string(clubs.size());
        club.name = list.names[index];
        club.description = list.descriptions.at(std::size_t(chance.between(0, int(list.descriptions.size()))));
        club.language = list.language;
        // Draws follow each other from one chance, so a draw added or moved here changes what
        // comes after it for existing clubs. A 0 out of 0 to 3 means "Global", whatever the
        // country.
        club.location = chance.between(0, 4) ? locationOf(founder.country) : "Global";
        club.founded = club.lastActivity = opening + std::chrono::days(chance.between(0, latestFounding));
        const auto& logos = data.stockClubLogos;
        if (!logos.empty()) club.logo = pathOf((logos.begin() + chance.between(0, int(logos.size())))->second);
        club.joinMode = joinModeOf(chance.between(0, 10));
        // One club in three asks for a division, a little below its founder's level: skill 0.5 and
        // 10 divisions give 5 - 2 = 3. It never goes below 1.
        if (chance.between(0, 3) == 0)
            club.minimumDivisionId = std::max(1, int(founder.skill * float(data.leagueDivisions.size())) - 2);
        const int size = chance.between(fewestMembers, mostMembers + 1);
        addMembers(club, golfers, size);
        clubs.push_back(std::move(club));
    }

    void addMembers(StoredClub& club, const Golfers& golfers, int size) {
        const int most = numberSetting(data, "guildMaxMembers", mostMembers);
        // The club is not in the list yet, so this is its own number: 12, 37, 62 and so on are
        // full, if their share has enough golfers.
        const bool isFull = clubs.size() % oneFullIn == oneFullIn / 2;
        const int wanted = isFull ? most : std::min(size, most);
        for (auto& [skill, golfer] : golfers) {
            const std::size_t place = club.members.size();
            if (int(place) == wanted) break;
            const GuildRole role = place < std::size(firstRoles) ? firstRoles[place] : GuildRole::MEMBER;
            club.members.push_back({golfer->id, role, club.founded});
            // Golfers after the break keep an empty entry here, which means no club. The
            // resident's number has to be an index into the list of residents.
            clubOf[std::size_t(golfer->number)] = club.id;
        }
    }

    const GlobalGameData& data;
    const std::vector<Resident>& residents;
};

const ResidentClubList& listOf(GameServer& server) {
    static std::mutex mutex;
    static std::map<std::string, std::unique_ptr<ResidentClubList>> known;  // files change only between two starts
    // Held while a list is built, so two threads cannot build the same one. If building throws,
    // the entry stays null and the next call tries again.
    std::lock_guard lock(mutex);
    auto& list = known[server.settings().content];
    if (!list) list = std::make_unique<ResidentClubList>(server);
    return *list;
}

}

const std::vector<StoredClub>& residentClubs(GameServer& server) { return listOf(server).clubs; }
const StoredClub* findResidentClub(GameServer& server, const std::string& clubId) {
    const ResidentClubList& list = listOf(server);
    const auto found = list.byId.find(clubId);
    return found == list.byId.end() ? nullptr : &list.clubs[found->second];
}
const StoredClub* findClub(GameServer& server, const std::string& clubId) {
    // The stored club comes first, because a resident club that was changed is stored under the
    // same id and the list still has its first form.
    if (server.shared().has<StoredClub>(clubId)) return &server.shared().get<StoredClub>(clubId);
    return findResidentClub(server, clubId);
}
const std::string& descriptionFor(GameServer& server, const StoredClub& club, const std::string& language) {
    const auto& descriptions = listOf(server).descriptions;
    const auto own = descriptions.find(club.language), wanted = descriptions.find(language);
    if (own == descriptions.end() || wanted == descriptions.end() || own == wanted) return club.description;
    // Descriptions correspond by their place in the lists. Place 7 with only 5 in the wanted
    // language gives 7 % 5 = 2. Words that are not in the club's own list were changed since, and
    // are returned as they are.
    const auto place = std::size_t(std::ranges::find(own->second, club.description) - own->second.begin());
    return place < own->second.size() ? wanted->second[place % wanted->second.size()] : club.description;
}
const std::string& firstClubOf(GameServer& server, const Resident& resident) {
    return listOf(server).clubOf[std::size_t(resident.number)];
}

}
