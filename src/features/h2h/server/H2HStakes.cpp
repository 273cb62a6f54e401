#include "features/h2h/server/H2HStakes.h"

#include "features/equipment/DefaultInventory.h"
#include "features/h2h/service/BagInstead.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/social/UserInfoManager.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"
#include "server/RecordedGolf.h"

namespace Game {

static constexpr int newcomersOpponentOverPar = 2;
static constexpr float nearlyAsFar = 0.85f, hardlyFarther = 1.15f;  // a resident's band on a tie-breaker
static constexpr float closest = 1.5f;                              // feet: nobody is asked to play nearer on purpose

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

std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents) {
    const int coins = opponents == Opponents::Found     ? tour.coinCost
                      : opponents == Opponents::Friends ? tour.friendChallengeCoinCost
                                                        : 0;
    if (currency == CurrencyType::Virtual) return CurrencyPrice{float(coins), currency};
    if (currency == CurrencyType::SponsorshipTicketsH2H) return CurrencyPrice{float(tour.sponsorshipCost), currency};
    return std::nullopt;
}

bool isFirstMatchOf(GameServer& server, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    return player && !player->get<User>().ftueStages.contains(FtueServiceApi::H2H_STAGE_COMPLETE);
}

// Players see familiar faces: now and then a resident whom they have met before, if that one is up and still plays
// about as well as they do. Players who have made no friend yet meet them as soon as possible.
static std::string knownResident(GameServer& server, ServerPlayer& player, float skill) {
    constexpr float metAgain = 0.2f;
    const auto met = residentsMet(player);
    if (hasResidentFriendWaiting(player) && server.random.unit() > metAgain) return "";
    for (auto& id : met) {
        const Resident* resident = findResident(server, id);
        if (resident && std::abs(resident->skill - skill) < 2 * H2HForm::alike && resident->isUp(server.now()))
            return id;
    }
    return "";
}

std::string residentFor(GameServer& server, const std::string& userId, int tour) {
    if (isFirstMatchOf(server, userId)) return UserInfoManager::ftueBotUserId;
    const Instant now = server.now();
    const std::string occasion = userId + toText(now);
    ServerPlayer* player = server.findPlayer(userId);
    const float skill = (player ? player->get<H2HForm>() : H2HForm()).holes.skill;
    auto isOfTour = [&](const Resident&, const Resident::Standing& standing) { return standing.tour == tour; };
    auto isUp = [&](const Resident& resident, const Resident::Standing& standing) {
        return isOfTour(resident, standing) && resident.isUp(now);
    };
    auto isLikeThem = [&](const Resident& resident, const Resident::Standing&) {
        return std::abs(resident.skill - skill) < H2HForm::alike && resident.isUp(now);
    };
    if (player)
        if (const std::string known = knownResident(server, *player, skill); !known.empty()) return known;
    for (const AmongResidents& among :
         {AmongResidents(isLikeThem), AmongResidents(isUp), AmongResidents(isOfTour), AmongResidents()})
        if (const auto found = residents(server, occasion, now, 1, among); !found.empty()) return found.front()->id;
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

MatchPlayerInfo residentPlayerOf(GameServer& server, const std::string& userId, const std::string& against,
                                 const MatchInfo& match, const std::array<CourseConfigItem::HoleInfo, 2>& holes) {
    MatchPlayerInfo info{.userId = userId};
    MatchBotConfig& plays = info.botConfig.emplace();
    const Resident* resident = findResident(server, userId);
    if (resident) takeStanding(info, resident->summary(server.now()).tourEntries);
    info.inventory = resident ? std::make_shared<Inventory>(resident->inventory()) : beginnersInventory();
    float feet = 40;
    if (!resident && isFirstMatchOf(server, against)) {
        plays.targetShotCount = holes[0].par + newcomersOpponentOverPar;
    } else {
        ServerPlayer* player = server.findPlayer(against);
        const H2HForm form = player ? player->get<H2HForm>() : H2HForm();
        Resident golfer;
        golfer.skill = form.holes.skill;
        if (resident) golfer = *resident;
        golfer.skill = std::clamp(golfer.skill, form.holes.skill - H2HForm::alike, form.holes.skill + H2HForm::alike);
        const auto& played = match.matchCourseInfo.holes;
        plays.targetShotCount = scoreOf(server, golfer, played[0], holes[0], match.id).strokes;
        golfer.skill += form.tieBreakers.skill - form.holes.skill;
        feet = scoreOf(server, golfer, played[1], holes[1], match.id + " tie").feet;
    }
    feet = std::max(feet, closest / nearlyAsFar);
    plays.targetTieBreakerDistanceMin = feet * nearlyAsFar;
    plays.targetTieBreakerDistanceMax = feet * hardlyFarther;
    return info;
}

// Most bags are plain ones.
static BagType bagOf(Random& chance) {
    const float draw = chance.unit();
    return draw < 0.7f    ? BagType::bronze
           : draw < 0.93f ? BagType::silver
           : draw < 0.99f ? BagType::gold
                          : BagType::platinum;
}

void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward) {
    defn.mysteryBagType = isFirstMatch ? BagType::bronze : bagOf(call.server.random);
    const bool hasSlot = freeBagSlots(call) > 0;
    defn.mysteryBagAwardType =
        hasSlot ? h2HRewardsDefn::MysteryBagAwardType::AWARDED : h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
    if (hasSlot)
        reward.wonBags.push_back({.type = defn.mysteryBagType, .tour = tour});
    else
        reward.things.virtualCoins += coinsInsteadOfBag(*gameDataOf(call.server).h2hConfig.at(tour));
    if (isFirstMatch) return;  // new players have not been told of the chest yet
    defn.pins = 1;
    const bool hasRoom = call.player.get<User>().numberOfPinsEarned < pinsForChest(call);
    defn.pinAwardType = hasRoom ? h2HRewardsDefn::PinAwardType::AWARDED : h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
    if (hasRoom) reward.pinsEarned = defn.pins;
}

}
