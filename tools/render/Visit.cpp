#include <cstdio>
#include <fstream>
#include <sstream>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"
#include "WindowShape.h"

#include "../../tests/Phone.h"
#include "../../tests/features/battles/BattleByTouches.h"
#include "../../tests/features/replay/FilmFolder.h"
#include "../../tests/features/replay/GolfToWatch.h"
#include "../../tests/play/Finger.h"
#include "debug/DebugButtons.h"
#include "engine/interface/Pictures.h"
#include "engine/interface/TapPlace.h"
#include "features/battles/service/BattleCommands.h"
#include "features/progression/Deeds.h"
#include "features/replay/server/KeptReplays.h"
#include "features/social/server/FriendDeeds.h"
#include "features/social/server/Friends.h"
#include "features/social/server/Residents.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/round/TournamentHoleCompleteStateUI.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "ui/views/ViewExample.h"

using namespace engine;
using namespace Game;

namespace {

constexpr int sketch = 4;  // while nobody looks, only so many points are drawn of each, each way

// Without a network a phone stops at the first frame: there its screen is given to it.
struct VisitDevice final : Device {
    std::string spoken;
    Shape shape = usualShapes[0];
    bool isOnline = false;
    std::string language() const override { return spoken; }
    Device::Screen screen() const override { return {.width = shape.width, .height = shape.height}; }
    Network network() const override { return isOnline ? Network::Wifi : Network::None; }
};

// Somebody who has played for months: his name is long, and he owns much.
void makeRich(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        const GlobalGameData& gameData = gameDataOf(call.server);
        RewardedItem things;
        things.virtualCoins = 1234567, things.premium = 860, things.sponsorshipTicketsBattle = 3;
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

void win(Phone& phone, int matches) {
    phone.asServer([matches](ServerCall& call) {
        for (int i = 0; i < matches; ++i)
            call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
    });
}

void giveSeasonPoints(Phone& phone, int number) {
    RewardedItem points;
    points.rewardSeasonPoints = number;
    phone.asServer([&](ServerCall& call) { giveReward(call, points); });
}

// So many friends, of whom one is always there, and two who ask.
void meetFriends(Phone& phone, int number) {
    phone.asServer([number](ServerCall& call) {
        const auto& all = allResidents(call.server);
        for (int i = 0; i < number; ++i) {
            const std::string& id = all[std::size_t(i) * 3].id;
            makeFriends(call, id, Friend::Source::ingame, call.server.now());
        }
        call.server.tell(call, ResidentComesOnline{all[0].id});
        for (int i = 1; i < 3; ++i) call.server.tell(call, ResidentAsksToBeFriends{all[std::size_t(i)].id});
        askToBeFriends(call, all[4].id, Friend::Source::ingame);
    });
}

// So many in all, made of the one that he has kept: some with a star, some with a long name, one whose hole has changed.
void keepShots(Phone& phone, int number) {
    phone.asServer([number](ServerCall& call) {
        ServerPlayer& player = call.player;
        const std::string first = player.names<KeptReplay>().front();
        const KeptReplay kept = player.get<KeptReplay>(first);
        const ReplayRecord record = player.get<ReplayRecord>(first);
        for (int i = 1; i < number; ++i) {
            const std::string id = "replay-" + std::to_string(100 + i);
            player.change<ReplayRecord>(id) = record;
            KeptReplay& copy = player.change<KeptReplay>(id);
            copy = kept;
            if (i == 2) copy.ground = "another";
            copy.summary.replayId = id;
            copy.summary.isFavorite = i % 4 == 1;
            copy.summary.createdDate = call.server.now() - i * std::chrono::hours(7);
            if (i % 3 == 0) copy.summary.replayShotName = "Over the lake and onto the green";
        }
    });
}

// Somebody has entered the next battle, and waits for others.
void letSomebodyEnterABattle(Phone& phone) {
    BattleUpdateLobbyMessage lobby;
    lobby.battleId = BattleByTouches(phone).open()->id;
    phone.asServer([&](ServerCall& call) {
        lobby.leadersCoins = {{.userId = allResidents(call.server).front().id}};
        call.player.push<BattleTopic>(lobby);
    });
}

// With some of them, windows ask whether he spends one on a round.
void giveMasteryPins(Phone& phone, int number) {
    RewardedItem pins;
    pins.masteryPins = number;
    phone.asServer([&](ServerCall& call) { giveReward(call, pins); });
}

// One stroke, wherever the ball lies: it is on its way afterwards.
void strike(Phone& phone, Finger& finger) {
    if (!phone.runUntil([&] { return finger.canAim() || finger.canPutt(); }, 90))
        throw std::runtime_error("no stroke can be played");
    if (finger.canPutt()) return void(finger.putt());
    finger.shoot();
    if (!phone.runUntil([&] { return finger.canSwing(); }, 10))
        throw std::runtime_error("the ball can't be shot; there is: " + phone.whatIsThere());
    finger.swing();
}

// Strokes by touches until the card of the hole comes or so many are played.
void play(Phone& phone, Finger& finger, int strokes) {
    auto isTurn = [&] { return finger.canAim() || finger.canPutt(); };
    auto isOver = [&] {
        auto* card = phone.world.find<TournamentHoleCompleteStateUI>();
        return card && card->isShowing;
    };
    for (int stroke = 0; stroke < strokes && !isOver(); ++stroke) {
        phone.runUntil([&] { return isTurn() || isOver(); }, 90);
        if (isOver()) break;
        strike(phone, finger);
        phone.rest(3);
        phone.runUntil([&] { return isTurn() || isOver(); }, 90);
    }
    phone.rest(1.5);
}

}

// A walk through the game with pictures in three shapes, or only in the one that is asked for. Its steps stand in a
// file, one a line, below a comment that says who walks.
int renderVisit(const std::vector<std::string>& words) {
    const auto order = readOrder(words);
    std::ifstream steps(order ? order->blueprint : "");
    if (!order || order->isWindow() || !steps)
        return std::fprintf(stderr, "usage: render visit STEPS.txt FILE.png [--size 1080x1920] [--language en]\n"), 2;
    const std::vector<Shape> shapes = order->shapes();
    auto graphics =
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = largestShape.width,
                                                                  .height = largestShape.height,
                                                                  .window = GraphicsDevice::Settings::Window::Hidden});
    auto device = std::make_shared<VisitDevice>();
    device->spoken = order->language;
    auto lookAs = [&](Shape shape, int part = 1) {
        device->shape = {shape.width / part, shape.height / part};
        setWindowShape(*graphics, device->shape.width, device->shape.height);
    };
    lookAs(shapes[0], sketch);
    std::string line;
    std::getline(steps, line);
    const bool isNew = line.find("newcomer") != line.npos;  // most is still locked, and he has nothing
    GolfToWatch golf;
    Phone phone({.server = &golf.server, .device = device, .player = isNew ? Phone::Player::HasLearned : Phone::Player::KnowsTheGame});
    Finger finger(phone.world, [&] { phone.frame(); });
    const FilmFolder films(phone.shelf.part<DataFolder>().at("home"));
    std::optional<PictureAlbum> album;
    auto begin = [&] {
        phone.world.part<Graphics>().use(graphics);
        album.emplace(phone.world, order->picture);
        device->isOnline = true;
        phone.world.part<Pictures>().forget();
        phone.startAnew();  // what the first scene shows was loaded without a screen
    };
    begin();
    if (!isNew) makeRich(phone);
    phone.startAnew();
    while (std::getline(steps, line)) {
        std::istringstream from(line);
        std::string what, name;
        from >> what >> std::ws;
        std::getline(from, name);
        const double number = std::strtod(name.c_str(), nullptr);
        if (what.empty() || what.starts_with("//")) continue;
        std::fprintf(stderr, "%s\n", line.c_str());
        if (what == "picture") {
            for (Shape shape : shapes) {
                lookAs(shape, sketch);
                phone.rest(0.3);
                lookAs(shape);
                album->take(name + "-" + std::to_string(shape.width) + "x" + std::to_string(shape.height));
            }
            lookAs(shapes[0], sketch);
            phone.rest(0.2);
            std::fprintf(stderr, "  can be tapped:%s\n",
                         allToTap(phone.world).c_str());  // for who writes the next step
        } else if (what == "tap") {                       // what has another name in each language: tap One | Eins
            std::vector<std::string> names{name};
            for (std::size_t at; (at = names.back().find(" | ")) != name.npos;) {
                names.push_back(names.back().substr(at + 3));
                names[names.size() - 2].resize(at);
            }
            auto isThere = [&] {
                const auto found = std::ranges::find_if(
                    names, [&](const std::string& one) { return placeToTap(phone.world, one).has_value(); });
                return found != names.end() && (name = *found, true);
            };
            if (phone.runUntil(isThere, 10))
                phone.tap(name);
            else
                std::fprintf(stderr, "  can't be tapped; there is:%s\n", allToTap(phone.world).c_str());
        } else if (what == "tester") {  // as `./play --tester` begins
            phone.world.part<DebugButtons>().areOn = true;
            phone.startAnew();
        } else if (what == "text")
            phone.tapText(name.substr(0, name.find('.')), name.substr(name.find('.') + 1));
        else if (what == "drag")
            phone.drag(name.substr(0, name.find(' ')), {0, std::atof(name.c_str() + name.find(' ')) / sketch});
        else if (what == "write")  // into a field: write userNameInputField Marta
            phone.write(name.substr(0, name.find(' ')), name.substr(name.find(' ') + 1)), phone.press(Key::Enter);
        else if (what == "back")
            phone.press(Key::Back);
        else if (what == "open")
            (void)ViewExample::open(name), phone.rest(1.5);
        else if (what == "rest")
            phone.rest(number);
        else if (what == "win")
            win(phone, int(number)), phone.rest();
        else if (what == "pins")
            giveMasteryPins(phone, int(number)), phone.rest();
        else if (what == "points")
            giveSeasonPoints(phone, int(number)), phone.rest();
        else if (what == "friends")
            meetFriends(phone, int(number)), phone.rest();
        else if (what == "shots")
            keepShots(phone, int(number)), phone.rest();
        else if (what == "invited")
            phone.asServer([](ServerCall& call) {
                call.server.tell(call, ResidentChallenges{call.player.get<FriendData>().friends.begin()->first});
            });
        else if (what == "entered")
            letSomebodyEnterABattle(phone);
        else if (what == "strike")
            strike(phone, finger);
        else if (what == "play")
            play(phone, finger, int(number));
        else if (what == "away") {
            album.reset();
            device->isOnline = false;
            phone.killAndStart(std::chrono::minutes(std::lround(number * 60)));  // hours
            begin();
        } else
            throw std::runtime_error("there is no step \"" + what + "\"");
    }
    return 0;
}
