#include "features/h2h/server/ResidentOpponents.h"

#include "features/equipment/PlayersGear.h"
#include "features/matches/server/MatchPage.h"
#include "features/progression/FtueServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"
#include "server/RecordedGolf.h"

namespace Game {

static constexpr int newcomersOpponentOverPar = 2;
static constexpr int choice = 60;  // residents who fit; the one with the most similar number of trophies comes
static constexpr float newcomersOpponentsFeet = 40;
static constexpr float nearlyAsFar = 0.85f, hardlyFarther = 1.15f;  // a resident's band on a tie-breaker
static constexpr float closest = 1.5f;                              // feet: nobody is asked to play nearer on purpose

// A resident who needs more seems to let the player win: on a par 3 they would miss one short putt after the other.
static int mostStrokes(int par) { return par + (par > 3 ? 3 : 2); }

namespace {

// How well a player plays, on the scale of residents' skill. Each match moves it by a step, so that the player wins
// about every second one; the first steps are longer, until the player's skill is roughly known. Tie-breakers, with
// their single shots to the pin, are learned separately: a player who ignores the wind there may be good at everything
// else.
struct H2HForm {
    static constexpr float alike = 0.05f;
    struct Part {
        float skill = 0;
        int decided = 0;
        void learn(bool hasWon) {
            constexpr float step = 0.03f, firstStep = 0.07f;
            constexpr int first = 12;
            const float by = ++decided <= first ? firstStep : step;
            skill = std::clamp(skill + (hasWon ? by : -by), 0.0f, 1.0f);
        }
        static void describe(Fields<Part>& f) { f("skill", &Part::skill), f("decided", &Part::decided); }
    };
    Part holes{0.1f}, tieBreakers{0.5f};
    static void describe(Fields<H2HForm>& f) { f("holes", &H2HForm::holes), f("tieBreakers", &H2HForm::tieBreakers); }
};

}

void learnForm(ServerPlayer& player, bool hasWon, DecidedOn what) {
    H2HForm& form = player.change<H2HForm>();
    (what == DecidedOn::TieBreaker ? form.tieBreakers : form.holes).learn(hasWon);
}

float skillInMatches(ServerPlayer& player) { return player.get<H2HForm>().holes.skill; }

bool isFirstMatchOf(GameServer& server, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    return player && !player->get<User>().ftueStages.contains(FtueServiceApi::H2H_STAGE_COMPLETE);
}

std::string residentFor(GameServer& server, const std::string& userId, int tour) {
    if (isFirstMatchOf(server, userId)) return UserInfoManager::ftueBotUserId;
    constexpr float metAgain = 0.1f;
    constexpr std::size_t lately = 30;  // opponents; none of them comes again so soon
    const Instant now = server.now();
    const std::string occasion = userId + toText(now);
    ServerPlayer* player = server.findPlayer(userId);
    const auto met = player ? residentsMet(*player) : std::vector<std::string>();
    const auto metBefore = met.begin() + std::ptrdiff_t(std::min(lately, met.size()));
    auto isOfTour = [&](const Resident&, const Resident::Standing& standing) { return standing.tour >= tour; };
    auto isNew = [&](const Resident& resident, const Resident::Standing& standing) {
        return isOfTour(resident, standing) && !std::ranges::count(met, resident.id) &&
               !(player && hasRefusedResident(*player, resident.id));
    };
    auto isNewAndUp = [&](const Resident& resident, const Resident::Standing& standing) {
        return isNew(resident, standing) && resident.isUp(now);
    };
    auto isFamiliar = [&](const Resident& resident, const Resident::Standing& standing) {
        return isOfTour(resident, standing) && std::count(metBefore, met.end(), resident.id) && resident.isUp(now);
    };
    std::vector<AmongResidents> wanted{isNewAndUp, isNew, {}};
    if (metBefore != met.end() && server.random.unit() < metAgain) wanted.insert(wanted.begin(), isFamiliar);
    const auto standing = player ? player->get<User>().h2hUserData : nullptr;
    auto trophiesApart = [&, own = standing ? standing->getTotalTrophies() : 0](const Resident* resident) {
        return std::abs(resident->trophies(now) - own);
    };
    for (const AmongResidents& among : wanted)
        if (const auto found = residents(server, occasion, now, choice, among); !found.empty())
            return std::ranges::min(found, {}, trophiesApart)->id;
    return UserInfoManager::ftueBotUserId;
}

// Drawn from the golf that was recorded on this hole ahead of time. Without a record, the resident scores as anywhere.
static Resident::Score scoreOf(GameServer& server, const Resident& resident, const MatchHoleInfo& played,
                               const CourseConfigItem::HoleInfo& hole, const std::string& occasion) {
    const std::string& course = (*gameDataOf(server).courseConfig.get(played.course))->asset;
    const RecordedGolf golf(groundOf(server).made, course, played.hole);
    float wind = 0;
    for (auto& blows : played.wind) wind += blows.speed / float(played.wind.size());
    Random chance = resident.chance(occasion);
    Resident::Score score = resident.strokes(hole, occasion);
    score.strokes = golf.drawStrokes(played.tee, played.pin, resident.skill, wind, chance).value_or(score.strokes);
    score.feet = golf.drawFeet(played.tee, played.pin, resident.skill, wind, chance).value_or(score.feet);
    return score;
}

// How the resident is to play the match's own hole and the tie-breaker, against this player.
static Resident::Score targetOf(GameServer& server, const Resident* resident, const std::string& against,
                                const MatchInfo& match, const std::array<CourseConfigItem::HoleInfo, 2>& holes) {
    ServerPlayer* player = server.findPlayer(against);
    const H2HForm form = player ? player->get<H2HForm>() : H2HForm();
    Resident golfer;
    golfer.skill = form.holes.skill;
    if (resident) golfer = *resident;
    golfer.skill = std::clamp(golfer.skill, form.holes.skill - H2HForm::alike, form.holes.skill + H2HForm::alike);
    const auto& played = match.matchCourseInfo.holes;
    Resident::Score target;
    target.strokes =
        std::min(scoreOf(server, golfer, played[0], holes[0], match.id).strokes, mostStrokes(holes[0].par));
    golfer.skill += form.tieBreakers.skill - form.holes.skill;
    target.feet = scoreOf(server, golfer, played[1], holes[1], match.id + " tie").feet;
    return target;
}

MatchPlayerInfo residentPlayerOf(GameServer& server, const std::string& userId, const std::string& against,
                                 const MatchInfo& match, const std::array<CourseConfigItem::HoleInfo, 2>& holes) {
    MatchPlayerInfo info{.userId = userId};
    const Resident* resident = findResident(server, userId);
    if (resident) takeStanding(info, resident->summary(server, server.now()).tourEntries);
    info.inventory = resident ? std::make_shared<Inventory>(resident->inventory()) : beginnersInventory();
    Resident::Score target;
    if (!resident && isFirstMatchOf(server, against)) {
        target.strokes = holes[0].par + newcomersOpponentOverPar;
        target.feet = newcomersOpponentsFeet;
    } else {
        target = targetOf(server, resident, against, match, holes);
    }
    const float feet = std::max(target.feet, closest / nearlyAsFar);
    info.botConfig = MatchBotConfig{.targetShotCount = target.strokes,
                                    .targetTieBreakerDistanceMin = feet * nearlyAsFar,
                                    .targetTieBreakerDistanceMax = feet * hardlyFarther};
    return info;
}

}
