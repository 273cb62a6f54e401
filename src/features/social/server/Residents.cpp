#include "features/social/server/Residents.h"

#include <mutex>

#include "core/text/PlayerText.h"
#include "engine/math/ContentHash.h"
#include "engine/math/Functions.h"
#include "engine/text/PlainText.h"
#include "features/social/server/ResidentNames.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr const char* namesFile = "people/names.json";
constexpr int howManyResidents = 3000;
// Players are numbered from 1 without a zero in front, so none ever has a resident's id.
constexpr std::string_view idBegins = "player-0";
// Units that fit into every row; the second one for Japanese.
constexpr int longestShownName = 14, longestWideName = 8;
constexpr int mostTries = 1000;  // for a name that nobody has
constexpr Duration day = std::chrono::days(1);
constexpr Instant firstMonday = Instant() + std::chrono::days(4) + 4h;  // when leagues end, each week
constexpr Instant opening = Instant() + std::chrono::days(20'148);      // 2025-03-01: nobody has played for longer

// Each resident's level rises for some weeks, then sinks for as long, at an even pace. So many residents change their
// division every week, but none by two at once. Like skill, a level goes from 0 to 1.
constexpr float climb = 0.1f;  // above and below the resident's skill
// Days for one rise and fall.
constexpr int shortestClimb = 50, longestClimb = 70;
constexpr float formOfWeek = 0.03f, formOfDay = 0.012f;  // what matches add to that

constexpr std::uint64_t mixed(std::uint64_t number) {
    number = (number ^ number >> 30) * 0xbf58476d1ce4e5b9u;
    number = (number ^ number >> 27) * 0x94d049bb133111ebu;
    return number ^ number >> 31;
}
constexpr std::uint64_t mixed(std::uint64_t a, std::uint64_t b) { return mixed(mixed(a + 0x9e3779b97f4a7c15u) ^ b); }

// A bell curve around 0: most values lie within 1 of it, all within 3.5.
constexpr float bellOf(std::uint64_t number) {
    const auto sum = (number & 0xffff) + (number >> 16 & 0xffff) + (number >> 32 & 0xffff) + (number >> 48);
    return (float(sum) / 65536 - 2) * 1.7320508f;
}
float bellOf(Random& chance) {
    const std::uint64_t low = chance.next();
    return bellOf(std::uint64_t(chance.next()) << 32 | low);
}

// A line through random heights, one for each whole number. Between those numbers it is as often high or low as at
// them, so that all residents together neither rise nor sink.
float swayAt(std::uint64_t seed, double place) {
    const double whole = std::floor(place);
    const float along = float(place - whole);
    const auto at = std::uint64_t(std::int64_t(whole));
    return bellOf(mixed(seed, at)) * (1 - along) * std::sqrt(1 + 2 * along) +
           bellOf(mixed(seed, at + 1)) * along * std::sqrt(3 - 2 * along);
}

// Turns a value of the bell curve into a level from 0 to 1. The fewest residents are at the ends, but still enough of
// them for a league or a tournament there.
float levelOf(float bell) {
    const float centred = 2 / (1 + exponential(-1.702f * bell)) - 1;
    return 0.5f + centred * (1 + 0.5f * centred * centred) / 3;
}
float within(float level) { return level < 0 ? -level : level > 1 ? 2 - level : level; }
int placeOf(float level, std::size_t places) {
    return std::clamp(int(level * float(places)), 0, std::max(0, int(places) - 1));
}

// content/people/faces.json: the portraits that "render faces" draws.
struct ResidentFace {
    Portrait who{};
    std::string drawn;  // all else is for the picture alone
    bool hasCollar = false;
    static void describe(Fields<ResidentFace>& f) {
        f("who", &ResidentFace::who), f("hasCollar", &ResidentFace::hasCollar);
        for (const char* name :
             {"skin", "hair", "hairColour", "hat", "hatColour", "beard", "glasses", "shirt", "ground"})
            f(name, &ResidentFace::drawn);
    }
};

}

struct ResidentRanks {
    const GlobalGameData* data = nullptr;
    std::vector<int> tours;  // trophies that open each tour
    explicit ResidentRanks(const GlobalGameData& data) : data(&data) {
        for (auto& [number, tour] : data.h2hConfig) tours.push_back(tour->trophiesRequiredToUnlock);
        if (tours.empty()) tours.push_back(0);
        std::ranges::sort(tours);
    }
    int tourOf(int trophies) const {
        return std::max(1, int(std::ranges::upper_bound(tours, trophies) - tours.begin()));
    }
    int trophiesAt(float level) const {
        const int tour = placeOf(level, tours.size());
        const float along = level * float(tours.size()) - float(tour);
        const auto from = float(tours[std::size_t(tour)]);
        if (tour + 1 < int(tours.size())) return int(from + (float(tours[std::size_t(tour) + 1]) - from) * along);
        return int(from + std::max(from, 100.0f) * along * (0.5f + 3.5f * along * along));  // few are far ahead
    }
    // Hardly anybody ever has more.
    int mostTrophies(float skill) const { return trophiesAt(std::min(skill + climb + 2 * formOfWeek, 1.0f)); }
};

struct ResidentList {
    ResidentRanks ranks;
    std::vector<Resident> all;

    explicit ResidentList(GameServer& server) : ranks(gameDataOf(server)) {
        const auto lists = usefulNames(server);
        const auto faces = readContent<std::vector<ResidentFace>>(server, "people/faces.json");
        if (lists.empty() || faces.empty()) return;  // the content of a test, without people
        std::set<std::string> taken;
        all.resize(howManyResidents);
        for (int number = 0; number < howManyResidents; ++number) {
            Resident& resident = all[std::size_t(number)];
            resident.number = number;
            resident.ranks = &ranks;
            resident.id = std::string(idBegins) + std::to_string(number);
            fill(server, resident, lists, faces, taken);
        }
    }

private:
    static std::vector<NameList> usefulNames(GameServer& server) {
        auto lists = readContent<std::vector<NameList>>(server, namesFile);
        std::erase_if(lists, [&, place = 0](const NameList& list) mutable {
            return !isOfUse(server, namesFile, {std::to_string(place++)}, [&] {
                if (list.countries.empty()) throw std::runtime_error("its golfers come from no country");
                for (auto* words : {&list.women, &list.men, &list.families, &list.begins, &list.ends})
                    if (words->empty()) throw std::runtime_error("it lacks one of its lists of names");
            });
        });
        return lists;
    }
    void fill(GameServer& server, Resident& resident, const std::vector<NameList>& lists,
              const std::vector<ResidentFace>& faces, std::set<std::string>& taken) const {
        Random chance = resident.chance("who");
        resident.skill = levelOf(bellOf(chance));
        int total = 0;
        for (auto& list : lists) total += list.share;
        int drawn = chance.between(0, total);
        const NameList* names = &lists.front();
        for (auto& list : lists)
            if ((drawn -= list.share) < 0) {
                names = &list;
                break;
            }
        const auto& country = names->countries.at(std::size_t(chance.between(0, int(names->countries.size()))));
        resident.language = names->language;
        resident.country = country.code;
        resident.hours = chance.between(3, 9);
        resident.firstHour = (chance.between(9, 22) - country.hoursFromUtc + 24) % 24;
        resident.joined = opening + day * chance.between(0, 500);
        // On the first tour a defeat costs no trophy, so who is there at times has hardly played.
        const float career = std::clamp((resident.skill - 0.3f) / 0.1f, 0.01f, 1.0f);
        resident.matchesADay = resident.chance("career").between(0.5f, 4.0f) * career;

        const int face = chance.between(0, int(faces.size()));
        NameList::Name name;
        for (int tries = 0; tries < mostTries && !isFree(name.text, taken); ++tries)
            name = names->draw(chance, faces[std::size_t(face)].who);
        if (!isFree(name.text, taken)) {
            name.text = "Golfer " + std::to_string(resident.number);
            if (!mistakesInFile(server, namesFile))  // else its mistake is the reason
                tellMistakes(server, {contentFiles::nameOf(server, namesFile) + ": too few names: " + names->language});
        }
        taken.insert(inLowerCase(name.text));
        resident.name = name.text;
        resident.picture = formatted("/images/people/face-%02d.png", face + 1);
        auto& stock = ranks.data->stockUserLogos;  // some have kept the picture that they began with
        if (name.isFancy && chance.between(0, 3) == 0 && !stock.empty())
            resident.picture =
                "/images/STOCK_USER_" + (stock.begin() + chance.between(0, int(stock.size())))->second.baseUrl + ".png";
    }
    static bool isFree(const std::string& name, const std::set<std::string>& taken) {
        const bool isWide = std::ranges::any_of(name, [](char letter) { return std::uint8_t(letter) >= 0xe0; });
        return !name.empty() && lengthOf(name) <= (isWide ? longestWideName : longestShownName) &&
               !refusalOfName(name) && !taken.contains(inLowerCase(name));
    }
};

static const ResidentList& residentsOf(GameServer& server) {
    static std::mutex mutex;
    static std::map<std::string, std::unique_ptr<ResidentList>> known;  // content files change only between two starts
    std::lock_guard lock(mutex);
    auto& list = known[server.settings().content];
    if (!list) list = std::make_unique<ResidentList>(server);
    return *list;
}

const std::vector<Resident>& allResidents(GameServer& server) { return residentsOf(server).all; }

const Resident* findResident(GameServer& server, std::string_view id) {
    if (!id.starts_with(idBegins)) return nullptr;
    const auto number = readNumber<int>(id.substr(idBegins.size()));
    auto& all = allResidents(server);
    if (!number || *number < 0 || *number >= int(all.size())) return nullptr;
    const Resident& found = all[std::size_t(*number)];
    return found.id == id ? &found : nullptr;
}

std::vector<const Resident*> residents(GameServer& server, std::string_view occasion, Instant when, int howMany,
                                       const AmongResidents& among) {
    const std::uint64_t seed = ContentHash().add(occasion).value();
    std::vector<std::pair<std::uint64_t, const Resident*>> drawn;
    for (const Resident& each : allResidents(server))
        if (!among || among(each, each.standing(when)))
            drawn.emplace_back(mixed(seed, std::uint64_t(each.number)), &each);
    std::ranges::sort(drawn);
    std::vector<const Resident*> chosen;
    for (auto& [chance, resident] : drawn) {
        if (int(chosen.size()) >= howMany) break;
        chosen.push_back(resident);
    }
    return chosen;
}

bool Resident::isUp(Instant when) const {
    const auto hour = int(std::chrono::floor<std::chrono::hours>(when).time_since_epoch().count() % 24);
    return (hour - firstHour + 24) % 24 < hours;
}

float Resident::levelOn(double day) const {
    const std::uint64_t own = mixed(std::uint64_t(number) + 1);
    const int length = shortestClimb + int(own % (longestClimb - shortestClimb));
    const double turns = day / length + double(own >> 32) * 0x1p-32;
    const double along = turns - std::floor(turns);
    return skill + climb * float(4 * std::abs(along - 0.5) - 1);
}

int Resident::trophies(Instant when) const {
    // A resident's day begins with their hours, and each match in these hours takes them a step further.
    const Duration since = when - Instant() - std::chrono::hours(firstHour);
    const auto today = std::chrono::floor<std::chrono::days>(since);
    const auto seed = std::uint64_t(number) * 2;
    const int matches = 2 + int(mixed(seed, std::uint64_t(today.count())) % 6);
    const int played = std::min(matches, int((since - today) * matches / std::chrono::hours(hours)));
    const double days = double(today.count()) + double(played) / matches;
    const float level =
        within(levelOn(days) + formOfWeek * swayAt(seed, days / 7) + formOfDay * swayAt(seed + 1, days));
    return ranks->trophiesAt(level);
}

Resident::Standing Resident::standing(Instant when) const {
    Standing standing{.trophies = trophies(when)};
    standing.tour = ranks->tourOf(standing.trophies);
    const auto monday = std::chrono::floor<std::chrono::weeks>(when - firstMonday);
    const double days = toSeconds(firstMonday + monday - Instant()) / toSeconds(day);
    standing.division = 1 + placeOf(within(levelOn(days)), ranks->data->leagueDivisions.size());
    return standing;
}

Random Resident::chance(std::string_view occasion) const {
    return Random(mixed(ContentHash().add(occasion).value(), std::uint64_t(number)));
}

// For nine holes this gives from 8 over par in the lowest division to 7 under par in the highest.
Resident::Score Resident::strokes(const CourseConfigItem::HoleInfo& hole, std::string_view occasion) const {
    Random itsDay = chance(occasion);
    const float form = 0.2f * bellOf(itsDay);
    Random luck(mixed(itsDay.state(), std::uint64_t(hole.hole)));
    const float usual = (9.8f - 18.7f * skill) / 9 + (hole.par == 3 ? 0.12f : hole.par == 5 ? -0.24f : 0);
    int over = int(std::floor(usual + form + (0.9f - 0.35f * skill) * bellOf(luck) + 0.5f));
    over = std::clamp(over, hole.par == 3 ? -1 : -2, 4);
    const float miracle = luck.unit();
    if (over == -2 && hole.par == 4 && miracle < 0.5f) over = -1;
    if (over == -1 && hole.par == 3 && miracle < 0.008f) over = -2;
    return {hole.par + over, (6 + 22 * (1 - skill)) * exponential(0.55f * bellOf(luck))};
}

// --- what others see, and the equipment

// Whether this belongs to the lucky shot, whose own equipment is listed among all other.
static bool isLent(const auto& lent, const std::string& id, const auto& found) {
    const auto* its = lent.get(id);
    return its && *its == found;
}

Inventory Resident::inventory() const {
    Random chance = this->chance("bag");
    const GlobalGameData& data = *ranks->data;
    const int tour = 1 + placeOf(skill, ranks->tours.size());
    // A higher skill brings better equipment, but not always the best.
    auto reach = [&](int most) { return std::clamp(int((skill + 0.2f * bellOf(chance)) * float(most)), 0, most - 1); };

    Inventory inventory;
    InventoryBag& bag = inventory.bags.emplace_back();
    std::map<ClubType, std::vector<const GlobalGameData::ClubLevels*>> clubs;
    for (auto& [id, levels] : data.clubProgressionConfig)
        if (!levels.empty() && !levels.front()->hidden && levels.front()->metadata.foundInTour <= tour &&
            !isLent(data.luckyShotClubProgressionConfig, id, levels))
            clubs[levels.front()->clubType].push_back(&levels);
    for (auto& [type, known] : clubs) {
        const auto& levels = *known[std::size_t(reach(int(known.size())))];
        const auto& club = levels[std::size_t(reach(int(levels.size())))];
        bag.selectedClubIds.insert(club->clubId);
        inventory.clubs[club->clubId] =
            std::make_shared<InventoryClub>(InventoryClub{.clubId = club->clubId, .level = club->level});
    }

    std::vector<std::string> balls;
    for (auto& [id, ball] : data.ballProgressionConfig)
        if (!ball->metadata.hidden && ball->refillType != RefillType::temporary &&
            !isLent(data.luckyShotBallProgressionConfig, id, ball))
            balls.push_back(id);
    for (std::size_t i = 0; i < balls.size(); ++i)
        if (i == 0 || chance.unit() < skill)
            inventory.balls[balls[i]] =
                std::make_shared<InventoryBall>(InventoryBall{.ballId = balls[i], .quantity = chance.between(3, 60)});
    if (!balls.empty())
        bag.selectedBallId = (inventory.balls.begin() + chance.between(0, int(inventory.balls.size())))->first;

    std::map<std::string, std::vector<std::string>> pins;  // by group, from the plainest on
    for (auto& [id, pin] : data.pinProgressionConfig)
        if (!pin->metadata.hidden && pin->refillType == RefillType::refillable) pins[pin->pinGroup].push_back(id);
    constexpr int pinPlaces = 3;
    for (int place = 0; place < pinPlaces; ++place) {
        std::string& chosen = bag.selectedPinIds.emplace_back();
        if (pins.empty() || chance.unit() > skill) continue;
        const auto group = std::next(pins.begin(), chance.between(0, int(pins.size())));
        chosen = group->second[std::size_t(reach(int(group->second.size())))];
        inventory.pins[chosen] =
            std::make_shared<InventoryPin>(InventoryPin{.pinId = chosen, .quantity = chance.between(1, 20)});
        pins.erase(group);
    }
    return inventory;
}

namespace {

// What matches against players have changed, by the resident's id.
struct ResidentsAgainstPlayers {
    Map<std::string, Resident::Record> changes;
    static void describe(Fields<ResidentsAgainstPlayers>& f) { f("changes", &ResidentsAgainstPlayers::changes); }
};

}

void noteMatch(GameServer& server, const Resident& resident, const Resident::Record& match) {
    const int before = resident.record(server, server.now()).trophies;
    Resident::Record& change = server.shared().change<ResidentsAgainstPlayers>().changes[resident.id];
    change.trophies += match.trophies - before;
    change.played += match.played, change.won += match.won;
}

static double daysOf(const Resident& resident, Instant when) {
    return std::max(0.0, toSeconds(when - resident.joined) / toSeconds(day));
}

// Trophies come and go, but nobody's matches become fewer. So these follow from the most trophies that the resident has
// at any time.
Resident::Record Resident::record(GameServer& server, Instant when) const {
    // Everybody is met in tournaments, clubs and battles, and so has played the matches that open these: 22.
    constexpr int leastPlayed = 22, trophiesOfAWin = 6, winsOfFirstTour = 10;
    const int played =
        std::max(ranks->mostTrophies(skill) / 3, leastPlayed) + int(daysOf(*this, when) * double(matchesADay));
    Record all{trophies(when), played, std::max(winsOfFirstTour, int(float(played) * (0.42f + 0.16f * skill)))};
    if (ranks->tourOf(all.trophies) == 1) all.won = (all.trophies + trophiesOfAWin - 1) / trophiesOfAWin;
    if (const Record* change = server.shared().get<ResidentsAgainstPlayers>().changes.get(id)) {
        all.trophies = std::max(all.trophies + change->trophies, 0);
        all.played += change->played, all.won += change->won;
    }
    return all;
}

UserSummary Resident::summary(GameServer& server, Instant when) const {
    Random chance = this->chance("career drives");
    Standing now = standing(when);
    const Record all = record(server, when);
    now.trophies = all.trophies, now.tour = ranks->tourOf(all.trophies);

    UserSummary summary;
    summary.userId = id;
    summary.dateJoined = joined;
    summary.division = now.division;
    summary.maxDivisionReached = now.division;
    for (Instant then = joined; then < when; then += std::chrono::weeks(1))
        summary.maxDivisionReached = std::max(summary.maxDivisionReached, standing(then).division);
    const auto& tours = ranks->tours;
    const int highestTour = std::max(now.tour, ranks->tourOf(ranks->mostTrophies(skill)));
    for (int tour = 1; tour <= highestTour; ++tour) {
        const int from = tours[std::size_t(tour) - 1];
        const int trophies = std::max((tour < now.tour ? tours[std::size_t(tour)] : now.trophies) - from, 0);
        const auto shareOf = [&](int matches) {  // they are spread evenly over the tours
            return matches / highestTour + (tour <= matches % highestTour);
        };
        const int won = shareOf(all.won), lost = shareOf(all.played - all.won);
        summary.tourEntries[tour] = {tour, trophies, trophies, won, lost};
        summary.h2hGamesWon += won, summary.h2hGamePlayed += won + lost;
        if (auto config = ranks->data->h2hConfig.get(tour))
            summary.coinsWon += std::int64_t(won) * (*config)->getPurse(false);
    }
    constexpr double holesOfEvents = 2;  // a day: tournaments and battles
    const float holes = float(summary.h2hGamePlayed) + float(int(daysOf(*this, when) * holesOfEvents));
    summary.birdies = int(holes * (0.1f + 0.5f * skill)), summary.eagles = int(holes * (0.004f + 0.06f * skill));
    summary.holesInOne = int(holes * 0.002f * skill);
    // Feet, like the putt. The first driver carries 250 yards, the best one 278.
    summary.longestDrive = 3 * (270 + 30 * skill + chance.between(0.0f, 15.0f));
    summary.longestPutt = 20 + 30 * skill + chance.between(0.0f, 20.0f);
    for (auto& [ball, owned] : inventory().balls) summary.ballCollection.ballsAcquired[ball] = owned->quantity;
    summary.allowGuildInvitations = true;
    const float saved = this->chance("savings").between(0.05f, 0.4f);
    summary.globalProgress = GlobalProgress{.virtualCoins = 500 + std::int64_t(double(summary.coinsWon) * saved)};
    summary.achievementBadges = {AchievementBadgeType::completeQSchool};
    return summary;
}

}
