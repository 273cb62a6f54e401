#include "VisitSteps.h"

#include <sstream>

#include "PassTime.h"
#include "debug/DebugButtons.h"
#include "engine/device/PlayersFiles.h"
#include "engine/tween/MotionSetting.h"
#include "features/battles/BattleByTouches.h"
#include "features/battles/results/BattleRoundResultsScreen.h"
#include "features/battles/service/BattleCommands.h"
#include "features/h2h/EndedHole.h"
#include "features/leaderboards/EndedTournament.h"
#include "features/progression/Deeds.h"
#include "features/replay/server/KeptReplays.h"
#include "features/social/SocialUserData.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/round/RoundByTouches.h"
#include "models/User.h"
#include "play/modes/RemoteShotManager.h"
#include "server/GameDataPage.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

void giveThings(Phone& phone, const RewardedItem& things) {
    phone.asServer([&](ServerCall& call) { giveReward(call, things); });
    phone.rest();
}

void winMatches(Phone& phone, int matches) {
    phone.asServer([matches](ServerCall& call) {
        call.player.change<User>().h2hUserData->getTourEntry(1).wins += matches;
        for (int i = 0; i < matches; ++i)
            call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
    });
    phone.rest();
}

// So many friends, one of whom is always there, and two who ask to become one. One has come by the player's code long
// ago, and those with few trophies came so lately.
void meetFriends(Phone& phone, int number) {
    phone.asServer([number](ServerCall& call) {
        constexpr int few = 30;  // the player gets a bag for who has as many
        const auto& all = allResidents(call.server);
        auto& invitations = call.player.change<User>().referralUserData;
        invitations->invitedUserIds.push_back(all[3].id);
        for (int i = 0; i < number; ++i) {
            const Resident& each = all[std::size_t(i) * 3];
            makeFriends(call, each.id, Friend::Source::ingame, call.server.now());
            if (each.trophies(call.server.now()) < few) invitations->invitedUserIds.push_back(each.id);
        }
        call.sideband().referralUserData = invitations;
        call.server.tell(call, ResidentComesOnline{all[0].id});
        for (int i = 1; i < 3; ++i) call.server.tell(call, ResidentAsksToBeFriends{all[std::size_t(i)].id});
        askToBeFriends(call, all[4].id, Friend::Source::ingame);
    });
    phone.rest();
}

// So many kept shots in all, copied from the one that the player has kept: some with a star, some with a long name, one
// whose hole has changed.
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
    phone.rest();
}

void beInvited(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        call.server.tell(call, ResidentChallenges{call.player.get<FriendData>().friends.begin()->first});
    });
}

// By a star who has just become a friend.
void beInvitedByStar(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        const auto& all = allResidents(call.server);
        const auto star = std::ranges::find_if(all, [&](const Resident& each) { return isStar(call.server, each); });
        makeFriends(call, star->id, Friend::Source::ingame, call.server.now());
        call.server.tell(call, ResidentChallenges{star->id});
    });
}

// Another player has entered the next battle, and waits for others.
void letSomebodyEnterABattle(Phone& phone) {
    BattleUpdateLobbyMessage lobby;
    lobby.battleId = BattleByTouches(phone).open()->id;
    phone.asServer([&](ServerCall& call) {
        lobby.leadersCoins = {{.userId = allResidents(call.server).front().id}};
        call.player.push<BattleTopic>(lobby);
    });
}

// One stage of a battle, up to its table. A good shot lies in the cup.
constexpr int goodShot = 900;  // points, of a thousand
void playStage(Phone& phone, int points) {
    BattleByTouches battle(phone);
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 60)) << "no battle begins";
    ASSERT_TRUE(battle.waitForTurn(120)) << "no ball can be played";
    battle.hit(), phone.rest(12);
    battle.score(points);
    for (auto& shot : battle.atServer().find(phone.user()->id)->shots) shot.isHoled = points >= goodShot;
    phone.runUntil([&] { return !battle.mode() || phone.world.find<BattleRoundResultsScreen>(); }, 120);
}

// Two messages of the host at home that are longer than their strips.
void tellAtLength(Visit& visit) {
    Phone& phone = visit.player();
    const std::string tonight = R"({"first": ")" + toText(phone.server.now()) + R"(", "length": "PT9H", "entries": [)";
    visit.writeAsHost("events/messages.json", R"({"night": )" + tonight + R"({
        "type": "EventMessageItem", "channels": ["Main Menu"], "toasterImage": "/images/news/rings.png", "link": "clubs", "showPurgeTime": true,
        "header": {"en": "The longest night of golf at Heron Lake and in Whisper Vale",
                   "de": "Die längste Golfnacht des Jahres am Heron Lake und im Whisper Vale",
                   "fr": "La plus longue nuit de golf à Heron Lake et à Whisper Vale",
                   "ja": "ヘロンレイクとウィスパーベールで、一年で一番長いゴルフの夜"},
        "description": {"en": "Every match counts", "de": "Jedes Match zählt", "fr": "Chaque match compte", "ja": "一戦ごとにポイント"}}]},
        "rest": )" + tonight + R"({
        "type": "AlertMessageItem", "channels": ["Main Menu"],
        "header": {"en": "Tonight", "de": "Heute Nacht", "fr": "Cette nuit", "ja": "今夜"},
        "description": {"en": "The server rests from 2 to 3. Finish your tournament before, as nobody can play until it is back.",
                        "de": "Der Server ruht von 2 bis 3 Uhr. Spiel dein Turnier vorher zu Ende, denn bis dahin geht nichts.",
                        "fr": "Le serveur se repose de 2 h à 3 h. Termine ton tournoi avant, car rien ne marchera jusque-là.",
                        "ja": "2時から3時までサーバーはお休みです。トーナメントはその前に終えておきましょう。"}}]}})");
    phone.runUntil([&] { return !phone.textOf("longTitle").empty(); }, 90);  // several things take turns there
}

// Beside the player, who sees their first ball fly afterwards.
void letOtherPlay(Phone& phone, const std::string& challenge) {
    Phone other({.with = &phone});
    World::Scope inHand(other.world);
    RoundByTouches round(other);
    ASSERT_TRUE(round.enterChallenge(challenge) && round.waitForTurn()) << other.whatIsThere();
    round.hit();
    const std::string id = other.user()->id;
    const auto isSeen = [&] {
        World::Scope atPlayer(phone.world);
        const auto* ghost = RemoteShotManager::instance()->getRemotePlayer(id);
        return ghost && ghost->golfer->ball->isBallInMotion();
    };
    EXPECT_TRUE(phone.runUntil(isSeen, 15)) << "nobody sees the other one's ball";
}

struct VisitStep {
    Visit& visit;
    Phone& phone;
    std::string words;  // behind the first one
    double number;      // that these begin with
    // Such as "inputField" and "Hello there!".
    std::pair<std::string, std::string> halves(char between = ' ') const {
        const std::size_t at = words.find(between);
        return {words.substr(0, at), at == words.npos ? "" : words.substr(at + 1)};
    }
};

const std::map<std::string, void (*)(const VisitStep&), std::less<>> steps{
    // What the player does.
    // Names of events stand there in English. What code puts together has a name for each language: tap Hole 1 | Loch 1
    {"tap", [](const VisitStep& step) { step.visit.tap(step.words); }},
    {"touch",  // as a tap, but the next picture shows how the page comes
     [](const VisitStep& step) { step.phone.tap(step.words, 0); }},
    {"text", [](const VisitStep& step) { step.phone.tapText(step.halves('.').first, step.halves('.').second); }},
    {"drag",  // by so many units of the canvas, down and to the right: drag slider 0 300
     [](const VisitStep& step) {
         std::istringstream words(step.words);
         std::string name;
         Vec2 way{};
         words >> name >> way.y >> way.x;
         step.phone.drag(name, way / float(Visit::sketch));
     }},
    {"write",  // into a field, and Enter: write userNameInputField Marta
     [](const VisitStep& step) {
         step.phone.write(step.halves().first, step.halves().second), step.phone.press(Key::Enter);
     }},
    {"close", [](const VisitStep& step) { step.visit.closeWindows(); }},
    {"back", [](const VisitStep& step) { step.phone.press(Key::Back); }},
    {"rest", [](const VisitStep& step) { step.phone.rest(step.number); }},
    {"strike", [](const VisitStep& step) { step.visit.strike(); }},
    {"play", [](const VisitStep& step) { step.visit.play(int(step.number)); }},
    {"stage",  // with so many points for each ball; without a number it goes through
     [](const VisitStep& step) { playStage(step.phone, step.words.empty() ? goodShot : int(step.number)); }},
    {"away",
     [](const VisitStep& step) { step.visit.killAndStart(std::chrono::minutes(std::lround(step.number * 60))); }},
    {"later",  // by so many minutes, while the game lies open and still, as in a phone that sleeps
     [](const VisitStep& step) {
         World& world = step.phone.world;
         passTimeUntil(world, world.clock().utc() + std::chrono::minutes(std::lround(step.number)));
         step.phone.rest(3);
     }},
    // What happens to the player.
    {"silence",  // nothing comes from the server, until the next `answers`
     [](const VisitStep& step) { step.phone.link->weather().isHanging = true; }},
    {"answers", [](const VisitStep& step) { step.phone.link->weather().isHanging = false, step.phone.rest(2); }},
    {"open",  // a view that players reach some other way
     [](const VisitStep& step) {
         const ViewPromise view = ViewExample::open(step.words);
         step.phone.rest(1.5);
         EXPECT_TRUE(view.isResolved()) << (view.isRejected() ? view.failure().message() : "it is still loading");
     }},
    {"link",  // as from a message
     [](const VisitStep& step) { FlowManager::instance()->loadHyperlink(step.words), step.phone.rest(1); }},
    {"win", [](const VisitStep& step) { winMatches(step.phone, int(step.number)); }},
    {"trophies",  // in the first tour
     [](const VisitStep& step) {
         step.phone.asServer([trophies = int(step.number)](ServerCall& call) {
             TourEntry& entry = call.player.change<User>().h2hUserData->getTourEntry(1);
             entry.trophies = trophies;
             call.sideband().updatedTourEntries = std::vector{entry};
         });
     }},
    {"tour",  // that the player has reached before: tour 5
     [](const VisitStep& step) {
         step.phone.asServer([number = int(step.number)](ServerCall& call) {
             TourEntry& entry = call.player.change<User>().h2hUserData->getTourEntry(number);
             entry.maxTrophies = gameDataOf(call.server).h2hConfig.at(number)->trophiesRequiredToUnlock + 1;
             call.sideband().updatedTourEntries = std::vector{entry};
         });
     }},
    {"third", [](const VisitStep& step) { step.phone.asServer(endTournament); }},  // in a tournament that is over now
    {"pins",  // with some of them, windows ask whether to spend one on a round
     [](const VisitStep& step) {
         RewardedItem pins;
         pins.masteryPins = int(step.number);
         giveThings(step.phone, pins);
     }},
    {"points",
     [](const VisitStep& step) {
         RewardedItem points;
         points.rewardSeasonPoints = int(step.number);
         giveThings(step.phone, points);
     }},
    {"missions",  // that the player skips on their page and collects
     [](const VisitStep& step) {
         for (int left = int(step.number); left > 0; --left) {
             for (const char* button : {"skipButton", "priceButton", "claimNext"}) step.phone.tap(button, 2);
             step.visit.closeWindows();
         }
     }},
    {"host",  // writes a file, which the server reads soon: host events/offers.json {}
     [](const VisitStep& step) { step.visit.writeAsHost(step.halves().first, step.halves().second); }},
    {"friends", [](const VisitStep& step) { meetFriends(step.phone, int(step.number)); }},
    {"photo",  // that the player chooses on the device: photo tests/pictures/HeldUpright.jpg
     [](const VisitStep& step) {
         step.phone.world.part<PictureGallery>().choose = [photo = step.words] {
             return PictureGallery::Choice::resolved(photo);
         };
     }},
    {"shots", [](const VisitStep& step) { keepShots(step.phone, int(step.number)); }},
    {"other-plays",  // the challenge in which the player is
     [](const VisitStep& step) { letOtherPlay(step.phone, step.words); }},
    {"invited", [](const VisitStep& step) { beInvited(step.phone); }},
    {"star-invites", [](const VisitStep& step) { beInvitedByStar(step.phone); }},
    {"entered", [](const VisitStep& step) { letSomebodyEnterABattle(step.phone); }},
    {"hole-ends",  // of a match: the player has needed so many strokes more than the other one
     [](const VisitStep& step) { endHole(step.phone.server, step.phone.user()->id, int(step.number)); }},
    {"tie-breaker",  // that is played now, of four
     [](const VisitStep& step) {
         for (H2HSide& side : runningMatchOf(step.phone.server, step.phone.user()->id).sides)
             side.awaited.holeIndex = int(step.number);
     }},
    {"notices", [](const VisitStep& step) { tellAtLength(step.visit); }},
    {"less-motion",  // as the device says, from the next screen on
     [](const VisitStep& step) { step.phone.world.part<MotionSetting>().setReduced(true), step.phone.startAnew(); }},
    {"tester",  // as `./play --tester` begins
     [](const VisitStep& step) { step.phone.world.part<DebugButtons>().areOn = true, step.phone.startAnew(); }},
};
}

void doStep(Visit& visit, const std::string& what, const std::string& words) {
    const auto step = steps.find(what);
    if (step == steps.end()) throw std::runtime_error("there is no such step");
    step->second({visit, visit.player(), words, std::strtod(words.c_str(), nullptr)});
}

}
