// Plays the holes ahead of time, for where somebody watches a resident: shotmaker [list] [folder of what is made]
// Runs in the source folder. Only holes whose ground, place in the list, or swings have changed are played again. What
// the list says, stands in content/shots/README.md; server/RecordedGolf.h reads the records. While there are mistakes in
// the game data, which the server tells, what was played before stays.
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <thread>

#include "ErringGolfer.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "physics/course/Hole.h"
#include "server/GameDataDocument.h"
#include "server/RecordedGolf.h"

using namespace Game;
using namespace Game::shotmaker;

namespace {

struct WantedHole {
    struct Round {
        int tee = 0, pin = 0;
        static void describe(Fields<Round>& f) { f("tee", &Round::tee), f("pin", &Round::pin); }
    };
    struct Place {
        int pin = 0;
        std::optional<int> tee;
        std::optional<Vec3> from;
        static void describe(Fields<Place>& f) {
            f("pin", &Place::pin), f("tee", &Place::tee), f("from", &Place::from);
        }
    };
    std::string course;
    int hole = 0;
    std::vector<Round> rounds;
    std::vector<Place> shots;
    static void describe(Fields<WantedHole>& f) {
        f("course", &WantedHole::course), f("hole", &WantedHole::hole);
        f("rounds", &WantedHole::rounds), f("shots", &WantedHole::shots);
    }
};

struct Field {  // of a tournament
    int tee = 0;
    std::set<float> winds;  // mph
    static void describe(Fields<Field>& f) { f("tee", &Field::tee), f("winds", &Field::winds); }
};

struct Wanted {
    std::vector<float> skills;
    std::vector<float> feet;  // from the cup, at which shots shall end
    std::vector<Field> fields;
    std::vector<WantedHole> holes;
    static void describe(Fields<Wanted>& f) {
        f("skills", &Wanted::skills), f("feet", &Wanted::feet), f("fields", &Wanted::fields);
        f("holes", &Wanted::holes);
    }
};

// Where matches and tournaments lead on a hole: what its residents are drawn from.
struct MatchPlace {
    int tee = 0, pin = 0;
    bool decidesTies = false;
    std::set<float> winds;  // mph
    static void describe(Fields<MatchPlace>& f) {
        f("tee", &MatchPlace::tee), f("pin", &MatchPlace::pin);
        f("decidesTies", &MatchPlace::decidesTies), f("winds", &MatchPlace::winds);
    }
};

std::vector<MatchPlace> matchPlacesOn(const WantedHole& hole, const GlobalGameData& data) {
    std::vector<MatchPlace> places;
    auto add = [&](const H2HConfigItem::MatchConfig::CourseDefn& played, bool decidesTies) {
        const auto* course = data.courseConfig.get(played.course);
        if (!course || (*course)->asset != hole.course || played.hole != hole.hole) return;
        for (int pin = 0; pin < int(PinType::random); ++pin) {
            if (played.pin != PinType::random && int(played.pin) != pin) continue;
            auto known = std::ranges::find_if(places, [&](auto& each) {
                return each.tee == int(played.tee) && each.pin == pin && each.decidesTies == decidesTies;
            });
            if (known == places.end()) known = places.insert(known, {int(played.tee), pin, decidesTies, {}});
            known->winds.insert({float(played.windMin), float(played.windMax)});
        }
    };
    for (auto& [number, tour] : data.h2hConfig) {
        for (auto& own : tour->matchConfig.regulationCourseInfo) add(own, false);
        for (auto& tieBreaker : tour->matchConfig.tieBreakerCourseInfo) add(tieBreaker, true);
    }
    return places;
}

std::string readFile(const Folder& folder, const std::string& name) {
    if (auto text = folder.read(name)) return *text;
    throw std::runtime_error("cannot read " + folder.at(name).string());
}

// A record is played back, not simulated: it stays right when the physics change. Of these only the tuning and
// the clubs count, which designers turn until balls fly otherwise.
ContentHash hashOfSwings(const GlobalGameData& data) {
    ContentHash all;
    const Folder maker("tools/shotmaker");
    for (auto& name : maker.files()) all.add(readFile(maker, name));
    for (auto& [id, levels] : data.clubProgressionConfig)
        for (auto& club : levels)
            all.add(formatted("%s %g %d %d", id.c_str(), double(club->initialSpeed), int(club->carryDistance),
                              int(club->minCarry)));
    return all.add(readFile(Folder("content/gamedata"), "physics.json"));
}

std::string stateOf(const WantedHole& hole, const Wanted& wanted, const GlobalGameData& data, ContentHash state,
                    const Folder& made) {
    const std::string number = formatted("%02d", hole.hole);
    for (const std::string& file : {"courses/" + hole.course + "/hole-" + number + ".json",
                                    "meshes/courses/" + hole.course + "/hole-" + number + ".glb",
                                    "meshes/courses/" + hole.course + "/hole-" + number + "-solid.glb",
                                    "blueprints/Blueprints/Courses/" + hole.course + "/Hole" + number + ".blueprint"})
        state.add(readFile(made, file));
    state.add(writeJson(matchPlacesOn(hole, data)));
    return state.add(writeJson(hole))
        .add(writeJson(wanted.skills))
        .add(writeJson(wanted.feet))
        .add(writeJson(wanted.fields))
        .text();
}

class Recorder {
public:
    Recorder(const WantedHole& hole, const Wanted& wanted, const GlobalGameData& data)
        : hole(hole), wanted(wanted), data(data), place(hole.course, hole.hole, data) {
        auto found =
            std::ranges::find_if(data.courseConfig, [&](auto& row) { return row.second->asset == hole.course; });
        const auto* info = found == data.courseConfig.end() ? nullptr : found->second->getHoleInfo(hole.hole);
        if (!info) throw std::runtime_error("the game data know no such hole");
        course = {hole.course, found->second->getName(), hole.hole, info->par, -1, -1, -1};
        GolfGameSettings::instance()->currentHolePar = info->par;
    }

    RecordedGolf::Content play() {
        for (auto& round : hole.rounds) playRounds(round);
        for (auto& from : hole.shots) playShots(from);
        for (auto& match : matchPlacesOn(hole, data)) playTries(match, triesInMatches);
        for (auto& round : hole.rounds)
            for (auto& field : wanted.fields)
                if (field.tee == round.tee) playTries({round.tee, round.pin, false, field.winds}, triesInFields);
        return std::move(content);
    }

private:
    // In a field a hundred golfers make up for each other; in a match there is one.
    static constexpr int triesInMatches = 32, triesInFields = 16;
    const WantedHole& hole;
    const Wanted& wanted;
    const GlobalGameData& data;
    HoleWorld place;
    const World::Scope scope{place.world};
    ReplayCourseConfig course;
    RecordedGolf::Content content;

    // From each golfer one round of each length that they happen to need. What nobody has needed, and residents may, the
    // computer golfer plays to order.
    void playRounds(const WantedHole::Round& round) {
        constexpr int attempts = 12, mostOverPar = 4, mostUnderPar = 2;
        std::set<int> lengths;
        for (const float skill : wanted.skills) {
            place.begin(round.tee, round.pin, skill);
            std::set<int> own;
            for (int attempt = 1; attempt <= attempts; ++attempt) {
                const auto shots =
                    ErringGolfer(place, skill, std::uint64_t(attempt)).playHole(course.par + mostOverPar);
                if (shots.empty() || !shots.back().ballSimulation->isSunk()) continue;
                if (own.insert(int(shots.size())).second) keep(round, skill, shots);
            }
            lengths.merge(own);
        }
        for (int strokes = std::max(course.par - mostUnderPar, 1); strokes <= course.par + mostOverPar; ++strokes) {
            if (lengths.contains(strokes)) continue;
            const float skill = strokes < course.par ? wanted.skills.back() : wanted.skills.front();
            place.begin(round.tee, round.pin, skill);
            const auto shots = place.playToOrder(course.par, strokes);
            if (int(shots.size()) == strokes) keep(round, skill, shots);
        }
    }

    void keep(const WantedHole::Round& round, float skill, const ErringGolfer::Shots& shots) {
        const int number = int(content.rounds.size());
        content.list.rounds.push_back({number, round.tee, round.pin, int(shots.size()), skill});
        auto& records = content.rounds.emplace_back();
        for (auto& shot : shots) records.push_back(recordOf(shot, int(records.size()), round.pin, round.tee));
    }

    // Errors grow until all distances have a shot, or it is clear that some will not.
    void playShots(const WantedHole::Place& from) {
        constexpr int attempts = 60;
        constexpr float skill = 0.5f, mostError = 3;
        if (from.from)
            place.begin(*from.from, from.pin, skill);
        else
            place.begin(from.tee.value_or(0), from.pin, skill);
        const Vec3 start = place.golfer->ball->position();
        ErringGolfer golfer(place, skill, 1);
        std::map<float, std::pair<float, BallSimulationShotData>> nearest;  // by what is wished: how far off, the shot
        for (int attempt = 0; attempt < attempts; ++attempt) {
            const float part = float(attempt) / attempts;
            const auto shot = golfer.tryShot(mostError * part * part);
            if (!shot || shot->shotResultsData->isNonPlayable()) continue;
            const float feet = feetOf(*shot);
            for (const float wish : wanted.feet) {
                auto& [off, best] = nearest.try_emplace(wish, 1e9f, BallSimulationShotData{}).first->second;
                if (const float now = std::abs(feet - wish); now < off) off = now, best = *shot;
            }
        }
        std::set<const BallSimulation*> taken;
        for (auto& [wish, found] : nearest) {
            const BallSimulationShotData& shot = found.second;
            if (!taken.insert(shot.ballSimulation.get()).second) continue;
            content.list.shots.push_back({int(content.shots.size()), from.pin, start, feetOf(shot)});
            content.shots.push_back(recordOf(shot, 0, from.pin, from.tee.value_or(-1)));
        }
    }

    void playTries(const MatchPlace& match, int attempts) {
        constexpr float skills[] = {0, 0.25f, 0.5f, 0.75f, 1};
        constexpr int mostOverPar = 4;
        // Players trust the ring, which lies a little off the cup; the computer reads a single shot into it.
        constexpr float errorOfSingleShot = 1.25f;
        constexpr float circle = 360, lost = 150;  // degrees; feet, for a ball that nobody may play on from
        for (const float skill : skills)
            for (const float wind : match.winds) {
                RecordedGolf::Tries tries{.tee = match.tee, .pin = match.pin, .skill = skill, .wind = wind};
                for (int attempt = 0; attempt < attempts; ++attempt) {
                    place.begin(match.tee, match.pin, skill);
                    place.setWind(wind, circle * float(attempt) / attempts);
                    ErringGolfer golfer(place, skill, std::uint64_t(attempt) + 1);
                    if (match.decidesTies) {
                        const auto shot = golfer.tryShot(errorOfSingleShot);
                        if (shot) tries.feet.push_back(shot->shotResultsData->isNonPlayable() ? lost : feetOf(*shot));
                    } else if (const auto shots = golfer.playHole(course.par + mostOverPar); !shots.empty()) {
                        tries.strokes.push_back(int(shots.size()));
                    }
                }
                content.list.tries.push_back(std::move(tries));
            }
    }

    static float feetOf(const BallSimulationShotData& shot) {
        return shot.ballSimulation->isSunk() ? 0 : shot.shotResultsData->distanceToHole;
    }

    ReplayShotData recordOf(const BallSimulationShotData& shot, int index, int pin, int tee) const {
        constexpr int serviceVersion = 10;  // as the client's recordings have it
        ReplayShotData record;
        record.serviceVersion = serviceVersion;
        record.shotIndex = index;
        record.courseConfig = course;
        record.courseConfig->pin = pin;
        record.courseConfig->tee = tee;
        record.shotSetupData = shot.shotSetupData;
        record.shotReplayData = shot.shotRecorder->replay;
        record.startingBallId = place.golfer->inventoryBall->ballId;
        return record;
    }
};

// A running server releases changed holes once nothing beside them has changed for a minute. This changes something until
// their shots are there, too: otherwise residents would aim at flags that have moved.
class HoldsRelease {
public:
    explicit HoldsRelease(const Folder& made) : made(made), works([this](const std::stop_token& end) { work(end); }) {}
    ~HoldsRelease() {
        works.request_stop(), works.join();
        made.remove(file);
    }

private:
    void work(const std::stop_token& end) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any pause;
        do made.write(file, "The shots of changed holes are being played.\n");
        while (!pause.wait_for(lock, end, std::chrono::seconds(20), [&] { return end.stop_requested(); }));
    }

    static constexpr const char* file = "shots/under-way.txt";
    const Folder made;
    std::jthread works;
};

}

int main(int count, char** arguments) {
    const std::filesystem::path list = count > 1 ? arguments[1] : "content/shots/holes.json";
    const std::string made = count > 2 ? arguments[2] : "build/content";
    std::atomic<std::size_t> next = 0;
    std::atomic<bool> hasFailed = false;
    try {
        WrittenMistakes inList;
        const auto wanted =
            readWritten<Wanted>(readFile(Folder(list.parent_path()), list.filename().string()), list.string(), inList);
        for (auto& mistake : inList.all) std::fprintf(stderr, "%s\n", mistake.c_str());
        WrittenMistakes mistakes;
        const auto data =
            fromJson<GlobalGameData>(readGameData(Folder("content/gamedata"), "content/gamedata", mistakes));
        const ContentHash swings = hashOfSwings(data);
        std::vector<std::pair<const WantedHole*, std::string>> changed;
        for (const WantedHole& hole : wanted.holes) {
            const std::string state = stateOf(hole, wanted, data, swings, Folder(made)),
                              before = RecordedGolf(made, hole.course, hole.hole).state();
            const bool isSound = mistakes.all.empty() && inList.all.empty();
            if (!before.empty() && !isSound) continue;  // once all is mended, that may still be right
            if (before != state) changed.emplace_back(&hole, state);
        }
        if (changed.empty()) return 0;
        const HoldsRelease untilAllArePlayed{Folder(made)};
        auto work = [&] {
            for (std::size_t i; (i = next++) < changed.size();) {
                const auto& [hole, state] = changed[i];
                try {
                    auto content = Recorder(*hole, wanted, data).play();
                    content.list.state = state;
                    RecordedGolf::write(made, hole->course, hole->hole, content);
                    std::printf("Played %s %d: %zu rounds, %zu shots, %zu times for residents\n", hole->course.c_str(),
                                hole->hole, content.rounds.size(), content.shots.size(), content.list.tries.size());
                } catch (const std::exception& error) {
                    std::fprintf(stderr, "%s %d: %s\n", hole->course.c_str(), hole->hole, error.what());
                    hasFailed = true;
                }
            }
        };
        std::vector<std::jthread> workers;
        for (unsigned i = 1; i < std::min<std::size_t>(std::thread::hardware_concurrency(), changed.size()); ++i)
            workers.emplace_back(work);
        work();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return hasFailed;
}
