/*
 * Reads and writes the recordings of one hole, kept in a single zip: list.json says what there is,
 * and every shot has a JSON entry of its own. The constructor parses the list alone; finding and
 * drawing work on it in memory, while the shots themselves are read when shotsOf or recordOf asks.
 * Entry names are built from the numbers in the list, by the same functions for writing and
 * reading, so a change to them makes existing archives unreadable.
 */
#include "server/RecordedGolf.h"

#include "engine/describe/Json.h"
#include "engine/text/PlainText.h"

namespace Game {

namespace {

constexpr const char* nameOfList = "list.json";
// Stands for "no pin given" in the Tries that draw is asked for; the pins are then not compared.
// No recorded pin may have this number.
constexpr int anyPin = -1;

// Hole 3 of "heron" is in shots/heron/hole-03.zip.
std::string nameOfFile(const std::string& course, int hole) {
    return "shots/" + course + formatted("/hole-%02d.zip", hole);
}
std::string nameOf(const RecordedGolf::Round& round, int shot) {
    return "rounds/" + std::to_string(round.number) + "/" + std::to_string(shot) + ".json";
}
std::string nameOf(const RecordedGolf::Shot& shot) { return "shots/" + std::to_string(shot.number) + ".json"; }

// Returns the element with the smallest distance. Among equal ones it is the first.
template <class T, class Distance>
const T* nearest(const std::vector<T>& all, Distance distance) {
    const T* best = nullptr;
    // Stays empty until an element counts. A distance of nullopt leaves an element out, so the
    // result is null if none fits.
    std::optional<float> least;
    for (const T& one : all)
        if (const std::optional<float> now = distance(one); now && (!least || *now < *least)) best = &one, least = now;
    return best;
}

// Picks one of the two neighbours by chance. The nearer one is more likely.
float neighbourOf(float wanted, const std::set<float>& known, Random& chance) {
    // `known` must not be empty. A wanted value outside its range gets the value at that end.
    // Between 0.4 and 0.8, a wanted 0.5 gives 0.8 when unit() * 0.4 is below 0.1, which is a
    // quarter of the time if unit() is even between 0 and 1.
    const auto above = known.lower_bound(wanted);
    if (above == known.end()) return *known.rbegin();
    if (above == known.begin()) return *above;
    const float upper = *above, lower = *std::prev(above);
    return chance.unit() * (upper - lower) < wanted - lower ? upper : lower;
}
}

RecordedGolf::RecordedGolf(const std::string& made, const std::string& course, int hole) {
    const Folder folder(made);
    const std::string name = nameOfFile(course, hole);
    // `file` stays null and the list empty, so finding gives null and drawing gives nothing,
    // without further checks.
    if (!folder.exists(name)) return;
    file = std::make_unique<ZipFile>(folder.at(name));
    list = readJson<List>(file->read(nameOfList).value_or("{}"));
}

const RecordedGolf::Round* RecordedGolf::findRound(int tee, int strokes, float skill) const {
    return nearest(list.rounds, [&](const Round& round) {
        const bool fits = round.tee == tee && round.strokes == strokes;
        return fits ? std::optional(std::abs(round.skill - skill)) : std::nullopt;
    });
}

const RecordedGolf::Shot* RecordedGolf::findShot(const Vec3& from, int pin, float feet) const {
    constexpr float samePlace = 1;  // feet within which two places count as the same
    return nearest(list.shots, [&](const Shot& shot) {
        // The limit itself is outside: a shot recorded exactly one foot away does not fit.
        const bool fits = shot.pin == pin && glm::distance(shot.from, from) < samePlace;
        return fits ? std::optional(std::abs(shot.feet - feet)) : std::nullopt;
    });
}

template <class T>
std::optional<T> RecordedGolf::draw(std::vector<T> Tries::*results, const Tries& like, Random& chance) const {
    // `results` selects strokes or feet. Groups without such results are dropped here, so that a
    // skill or wind with nothing to draw is never chosen below.
    std::vector<const Tries*> fitting;
    for (const Tries& each : list.tries)
        if (each.tee == like.tee && (like.pin == anyPin || each.pin == like.pin) && !(each.*results).empty())
            fitting.push_back(&each);
    // Skill is settled first, then wind among the groups that have the chosen skill. Choosing both
    // at once could give a pair that was never recorded.
    for (auto what : {&Tries::skill, &Tries::wind}) {
        std::set<float> known;
        for (auto* each : fitting) known.insert(each->*what);
        if (known.empty()) return {};
        const float chosen = neighbourOf(like.*what, known, chance);
        // Comparing floats exactly works because `chosen` is one of the values just collected. For
        // the same reason at least one group remains after each pass.
        std::erase_if(fitting, [&](auto* each) { return each->*what != chosen; });
    }
    const auto& all = fitting.front()->*results;
    return all[std::size_t(chance.between(0, int(all.size())))];
}

std::optional<int> RecordedGolf::drawStrokes(int tee, std::optional<int> pin, float skill, float wind,
                                             Random& chance) const {
    return draw(&Tries::strokes, {.tee = tee, .pin = pin.value_or(anyPin), .skill = skill, .wind = wind}, chance);
}
std::optional<float> RecordedGolf::drawFeet(int tee, int pin, float skill, float wind, Random& chance) const {
    return draw(&Tries::feet, {.tee = tee, .pin = pin, .skill = skill, .wind = wind}, chance);
}

std::vector<ReplayShotData> RecordedGolf::shotsOf(const Round& round) const {
    std::vector<ReplayShotData> shots;
    // The entries of a round are counted from 0: round 7 with 3 strokes is read from
    // rounds/7/0.json to rounds/7/2.json.
    for (int i = 0; i < round.strokes; ++i) shots.push_back(read(nameOf(round, i)));
    return shots;
}

ReplayShotData RecordedGolf::recordOf(const Shot& shot) const { return read(nameOf(shot)); }

ReplayShotData RecordedGolf::read(const std::string& name) const {
    // A missing archive and a missing entry end in the same exception.
    auto text = file ? file->read(name) : std::nullopt;
    if (!text) throw std::runtime_error("no such shot was recorded: " + name);
    return readJson<ReplayShotData>(*text);
}

void RecordedGolf::write(const std::string& made, const std::string& course, int hole, const Content& content) {
    std::vector<std::pair<std::string, std::string>> files{{nameOfList, writeJson(content.list)}};
    // The records are matched to the list by position but named by its numbers. The list therefore
    // needs an entry for each of them, and numbers that do not repeat.
    for (std::size_t i = 0; i < content.rounds.size(); ++i)
        for (std::size_t shot = 0; shot < content.rounds[i].size(); ++shot)
            files.emplace_back(nameOf(content.list.rounds[i], int(shot)), writeJson(content.rounds[i][shot]));
    for (std::size_t i = 0; i < content.shots.size(); ++i)
        files.emplace_back(nameOf(content.list.shots[i]), writeJson(content.shots[i]));
    Folder(made).write(nameOfFile(course, hole), makeZip(files));
}

// These names are the keys in list.json. Renaming one here cuts it off from archives that are
// already written.
void RecordedGolf::Round::describe(Fields<Round>& f) {
    f("number", &Round::number), f("tee", &Round::tee), f("pin", &Round::pin);
    f("strokes", &Round::strokes), f("skill", &Round::skill);
}

void RecordedGolf::Shot::describe(Fields<Shot>& f) {
    f("number", &Shot::number), f("pin", &Shot::pin), f("from", &Shot::from), f("feet", &Shot::feet);
}

void RecordedGolf::Tries::describe(Fields<Tries>& f) {
    f("tee", &Tries::tee), f("pin", &Tries::pin), f("skill", &Tries::skill), f("wind", &Tries::wind);
    f("strokes", &Tries::strokes), f("feet", &Tries::feet);
}

void RecordedGolf::List::describe(Fields<List>& f) {
    f("state", &List::state), f("rounds", &List::rounds), f("shots", &List::shots);
    f("tries", &List::tries);
}

}
