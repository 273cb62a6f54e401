/*
 * Compares the engine's reading and writing of models with bare RapidJSON. Clubs are made until
 * their text has at least 5,000,000 characters. Then four things are timed: parsing the text into
 * a tree, writing the tree, reading the text into models and writing the models. The last report
 * sets the models' way there and back against the tree's.
 */
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "Bench.h"
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"

using namespace engine;

namespace {

struct Level {
    int cards = 0, coins = 0;
    float power = 0, accuracy = 0;
    static void describe(Fields<Level>& f) {
        f("cards", &Level::cards), f("coins", &Level::coins), f("power", &Level::power),
            f("accuracy", &Level::accuracy);
    }
};
struct Club {
    std::string id, name;
    bool isStarter = false;
    std::vector<Level> levels;
    static void describe(Fields<Club>& f) {
        f("id", &Club::id), f("name", &Club::name), f("isStarter", &Club::isStarter), f("levels", &Club::levels);
    }
};

Bench json("engine", [] {
    std::vector<Club> clubs;
    std::string text;
    for (int i = 0; text.size() < 5'000'000; ++i) {
        // Writing all clubs after each new one would take ever longer, so the size is brought up
        // to date only once in 1,000 clubs.
        if (i % 1000 == 0) text = writeJson(clubs);
        Club club{"club-" + std::to_string(i), "A club with a name", i % 3 == 0};
        // Level 3 of club 5, for example, has 21 cards, 3 * 1250 + 5 = 3,755 coins and a power of
        // 1.0975.
        for (int level = 0; level < 12; ++level)
            club.levels.push_back({level * 7, level * 1250 + i, 1.0f + level * 0.0325f, 0.75f});
        clubs.push_back(club);
    }
    double tree = secondsPerCall([&] {
        rapidjson::Document document;
        document.Parse(text.data(), text.size());
    });
    // Parsed once more outside the timing, because the trees of the measurement above end with
    // each call.
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    double treeWritten = secondsPerCall([&] {
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        document.Accept(writer);
    });
    double read = secondsPerCall([&] { readJson<std::vector<Club>>(text); });
    double write = secondsPerCall([&] { writeJson(clubs); });
    report("engine.json_5mb_bare_tree", tree * 1000, "ms");
    report("engine.json_5mb_bare_tree_written", treeWritten * 1000, "ms");
    report("engine.json_5mb_into_models", read * 1000, "ms");
    report("engine.json_5mb_from_models", write * 1000, "ms");
    // With 60 + 40 ms for the models and 20 + 20 ms for the tree, this reports 2.5.
    report("engine.json_5mb_there_and_back", (read + write) / (tree + treeWritten), "times_the_bare_tree");
});

}
