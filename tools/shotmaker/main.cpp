// Plays the holes ahead of time, for where somebody watches a resident: shotmaker [list] [folder of what is made]
// Runs in the source folder. Only holes whose ground, place in the list, or swings have changed are played again. What
// the list says, stands in content/shots/README.md; server/RecordedGolf.h reads the records. While there are mistakes in
// the game data, which the server tells, what was played before stays. A hole that can't be played is told and left out.
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <thread>

#include "ChangedHoles.h"
#include "Recorder.h"
#include "server/GameDataDocument.h"

using namespace Game;
using namespace Game::shotmaker;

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

// With all processors.
static void play(const std::vector<ChangedHole>& holes, const Wanted& wanted, const GlobalGameData& data,
                 const std::string& made, const TellMistake& tell) {
    std::atomic<std::size_t> next = 0;
    auto work = [&] {
        for (std::size_t i; (i = next++) < holes.size();) {
            const WantedHole& hole = *holes[i].hole;
            try {
                auto content = Recorder(hole, wanted, data).play();
                content.list.state = holes[i].state;
                RecordedGolf::write(made, hole.course, hole.hole, content);
                std::printf("Played %s %d: %zu rounds, %zu shots, %zu times for residents\n", hole.course.c_str(),
                            hole.hole, content.rounds.size(), content.shots.size(), content.list.tries.size());
            } catch (const std::exception& error) {
                tell(hole, error.what());
            }
        }
    };
    std::vector<std::jthread> workers;
    for (unsigned i = 1; i < std::min<std::size_t>(std::thread::hardware_concurrency(), holes.size()); ++i)
        workers.emplace_back(work);
    work();
}

int main(int count, char** arguments) {
    const std::filesystem::path list = count > 1 ? arguments[1] : "content/shots/holes.json";
    const std::string made = count > 2 ? arguments[2] : "build/content";
    try {
        WrittenMistakes inList, inData;
        Written written =
            parseWritten(Folder(list.parent_path()).read(list.filename().string()).value_or(""), list.string(), inList);
        const bool isOfUse = engine::detail::mendWritten(written, typeOf<Wanted>(), inList, {});
        const auto wanted = isOfUse ? fromJson<Wanted>(written.json()) : Wanted();
        if (wanted.skills.empty()) inList.add(written, "skills", "nobody can play without one");
        const auto tell = [&](const WantedHole& hole, const std::string& why) {
            const auto number = std::size_t(&hole - wanted.holes.data());
            const std::string place = written.member("holes")->elements[number].place();
            std::fprintf(stderr, "%s: %s %d: %s\n", place.c_str(), hole.course.c_str(), hole.hole, why.c_str());
        };
        for (auto& mistake : inList.all) std::fprintf(stderr, "%s\n", mistake.c_str());
        const auto data =
            fromJson<GlobalGameData>(readGameData(Folder("content/gamedata"), "content/gamedata", inData));
        std::vector<ChangedHole> holes = changedHoles(wanted, data, Folder(made), tell);
        const bool isSound = inList.all.empty() && inData.all.empty();
        if (!isSound)  // once all is mended, what was played may still be right
            std::erase_if(holes, [](const ChangedHole& hole) { return hole.wasPlayed; });
        if (holes.empty() || wanted.skills.empty()) return 0;
        const HoldsRelease untilAllArePlayed{Folder(made)};
        play(holes, wanted, data, made, tell);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
