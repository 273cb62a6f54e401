/*
 * Carries a file of steps through a running game, line by line. The constructor only reads the
 * lines; walk() makes the phone, prepares the player, hands each step to doStep, or to looks()
 * when it is a picture, and calls ends() after the last. Steps come back here through methods such
 * as tap() and strike(), which wait until the game is ready. begin() has to follow each start of a
 * process, since it makes the finger and brings the device online.
 */
#include "Visit.h"

#include <fstream>
#include <sstream>

#include "VisitSteps.h"
#include "core/text/Translation.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/round/TournamentHoleCompleteStateUI.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// A player who has played for months: their name is long, and they own much.
void makeRich(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        const GlobalGameData& gameData = gameDataOf(call.server);
        RewardedItem things;
        things.virtualCoins = 1234567, things.premium = 860, things.sponsorshipTicketsBattle = 3;
        // Runs on through all three loops, so that amounts vary and some things stay missing. The
        // first club has number 1 and gets 1 * 13 % 90 + 1 = 14 cards; the fifth gets none. After
        // 7 clubs the first ball would have number 8 and is left out.
        int number = 0;
        for (auto& [id, levels] : gameData.clubProgressionConfig)
            if (++number % 5) things.clubCardPacks.push_back({id, number * 13 % 90 + 1});
        for (auto& [id, ball] : gameData.ballProgressionConfig)
            if (++number % 4) things.ballCardPacks.push_back({id, number * 7 % 140 + 1});
        for (auto& [id, pin] : gameData.pinProgressionConfig)
            if (++number % 4) things.pinCardPacks.push_back({id, number * 5 % 30 + 1});
        things.specialPins[SpecialPin::PRACTICE_PIN] = 12;
        giveReward(call, things);
        for (BagType type : {BagType::gold, BagType::silver, BagType::diamond})
            if (!winBag(call, {type, 1})) throw std::runtime_error("a bag has no place");
    });
    phone.onServer().change<User>().username = "Maximiliane-Ute";
}

// What content/events calls by this English name, such as "The Heron Nine". Any other name stays as it is.
std::string nameIn(const std::string& language, const std::string& english) {
    static const auto names = [] {
        std::map<std::string, Json> all;
        const std::function<void(const Json&)> look = [&](const Json& value) {
            if (const auto* list = value.as<Json::List>())
                for (auto& inner : *list) look(inner);
            const auto* object = value.as<Json::Object>();
            if (!object) return;
            // The first object with an English name keeps it, as emplace ignores later ones. The
            // search goes on inside the object either way.
            if (const auto* name = value["en"].as<std::string>()) all.emplace(*name, value);
            for (auto& [key, inner] : *object) look(inner);
        };
        const Folder events("content/events");
        for (auto& file : events.files())
            if (file.ends_with(".json")) look(readJson(*events.read(file)));
        return all;
    }();
    const auto found = names.find(english);
    return found == names.end() ? english : found->second[std::string_view(language)].asText(english);
}

}

Visit::Visit(const std::filesystem::path& file, std::string language) {
    device->spoken = std::move(language);
    std::ifstream from(file);
    for (std::string line; std::getline(from, line);) lines.push_back(line);
    // A file that can't be opened ends here too, as it yields no lines.
    if (lines.empty()) throw std::runtime_error("there are no steps in " + file.string());
    isNew = lines.front().find("newcomer") != std::string::npos;
}

// Divides whole numbers: 1080 by 1920 with part 4 becomes 270 by 480.
void Visit::lookAs(int width, int height, int part) { device->width = width / part, device->height = height / part; }

void Visit::begin() {
    finger.emplace(phone->world, [this] { phone->frame(); });
    World::Scope inHand(phone->world);
    begins();
    device->isOnline = true;
    phone->startAnew();  // what the first scene shows was loaded without a screen
}

void Visit::killAndStart(Duration away) {
    ends();
    // Before the new process starts, so that it stops at its first frame until begin() has called
    // begins().
    device->isOnline = false;
    phone->killAndStart(away);
    begin();
}

void Visit::writeAsHost(const std::string& file, const std::string& text) {
    golf.content.write(file, text);
    phone->rest(62);
}

void Visit::walk() {
    lookAs(1080, 1920);
    phone.emplace(Phone::Options{.server = &golf.server,
                                 .device = device,
                                 .player = isNew ? Phone::Player::HasLearned : Phone::Player::KnowsTheGame});
    films.emplace(phone->shelf.part<DataFolder>().at("home"));
    begin();
    if (!isNew) {
        makeRich(*phone);
        // The gifts were made at the server, so the game starts anew to show them.
        phone->startAnew();
    }
    for (const std::string& line : lines) {
        std::istringstream from(line);
        std::string what, words;
        from >> what >> std::ws;
        std::getline(from, words);
        if (what.empty() || what.starts_with("//")) continue;
        SCOPED_TRACE(line);
        World::Scope inHand(phone->world);
        if (what == "picture") {
            looks(words);
            continue;
        }
        try {
            doStep(*this, what, words);
        } catch (const std::exception& error) {
            // Adds the step to the message, as the exception ends the whole walk.
            throw std::runtime_error("\"" + line + "\": " + error.what());
        }
    }
    ends();
}

// Tries the whole text first, as an event's name in the player's language, then its parts as they
// stand. "Hole 1 | Loch 1" has 15 characters: the parts begin at 0 and 9, then begin is 18 and the
// loop ends. The earliest that can be tapped wins.
void Visit::tap(const std::string& names) {
    constexpr std::string_view between = " | ";
    std::vector<std::string> all{nameIn(phone->world.part<Translation>().language, names)};
    for (std::size_t begin = 0, end; begin < names.size(); begin = end + between.size()) {
        end = std::min(names.find(between, begin), names.size());
        all.push_back(names.substr(begin, end - begin));
    }
    auto found = all.begin();
    const auto isThere = [&] {
        found = std::ranges::find_if(all, [&](auto& one) { return phone->canTap(one); });
        return found != all.end();
    };
    phone->runUntil(isThere, 10);
    phone->tap(found == all.end() ? names : *found);
}

void Visit::closeWindows() {
    constexpr int most = 30;
    // Closing one window may bring the next, so this looks again after each tap. The limit ends it
    // when windows keep coming.
    for (int i = 0; i < most; ++i) {
        const auto ways = {"closeButton", "next"};
        const auto way = std::ranges::find_if(ways, [this](const char* name) { return phone->canTap(name); });
        if (way == ways.end()) return;
        phone->tap(*way, 1.5);
    }
}

void Visit::strike() {
    ASSERT_TRUE(phone->runUntil([&] { return isTurn(); }, 90)) << "no stroke can be played";
    // A putt is a single move. Other strokes take two, and the swing has to wait until the shot
    // has made it possible.
    if (finger->canPutt()) return void(finger->putt());
    finger->shoot();
    ASSERT_TRUE(phone->runUntil([&] { return finger->canSwing(); }, 10))
        << "the ball can't be shot; there is:" << phone->whatIsThere();
    finger->swing();
}

void Visit::play(int strokes) {
    auto isOver = [&] {
        auto* card = phone->world.find<TournamentHoleCompleteStateUI>();
        return card && card->isShowing;
    };
    for (int stroke = 0; stroke < strokes; ++stroke) {
        phone->runUntil([&] { return isTurn() || isOver(); }, 90);
        // The card can come before all strokes are played: with 5 allowed and the hole done in 3,
        // the fourth round stops here.
        if (isOver()) break;
        strike();
        phone->rest(3);
        phone->runUntil([&] { return isTurn() || isOver(); }, 90);
    }
    phone->rest(1.5);
}

}
