/*
 * Plays whole evenings of the month player through the game's service calls, without any screen,
 * and keeps account of what each pastime brings. play() opens a new day, brings the player back
 * and runs the list from sources() in the order of the day. Each source acts on the same Evenings,
 * and the change in coins, gems, cards and minutes goes into the ledger. Clubs are improved
 * between sources and after each match, and their cost is summed up apart in paidForClubs. note()
 * gathers what is met for the first time, and Day::text() makes a line of a day.
 */
#include "Evenings.h"

#include "../../features/minigames/MiniGameDays.h"
#include "engine/text/PlainText.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"

namespace Game {

namespace {

constexpr Instant firstEvening = Instant() + std::chrono::days(20'577) + 19h;  // Monday, 2026-05-04
// Rounds and battles use the same number as a divisor: with 900 coins they get 300 as the most to
// spend.
constexpr int feesKept = 3;                  // of the highest open tour, when the player pays for a club
constexpr int matchesOfALongEvening = 6;     // from there on there is time for a round of nine holes
constexpr double aSmallShot = 20.0 / 60;     // minutes
constexpr float puttsAreNearer = 1 / 12.0f;  // than shots from afar

// The flight is computed on one fixed hole, whichever game is played. Only its start and its end
// are then moved to the real place, and the end is set both in the results and in the last
// snapshot so that the two agree.
ReplayShotData smallShot(MonthPlayer& player, const Vec3& from, const Vec3& cup, float feet) {
    // Counts on through all games and players of the process, so no two records get the same
    // number.
    static int shots = 0;
    ReplayShotData record(player.user().id, ++shots, -1);
    static const HoleInPlay anyHole("build/content", "heron", 3, 0, 0);
    StrokePlayUserShotTakenAction sent;
    fly(sent, anyHole, {.feet = feet}, nullptr);
    record.shotSetupData = sent.shotSetupData;
    record.shotReplayData = sent.shotReplayData;
    record.shotReplayData->snapshots.front()->position = from;
    record.shotReplayData->results.stopPosition = cup + Vec3(0, 0, feet);
    record.shotReplayData->snapshots.back()->position = record.shotReplayData->results.stopPosition;
    return record;
}

// The free shots of the day. Each comes to rest as far from the cup as that of a resident who plays equally well.
void playLuckyShots(Evenings& evening) {
    MonthPlayer& player = evening.player;
    const auto& state = player.user().luckyShotUserData;
    if (!isUnlockedBySchool(QSchoolUnlock::LuckyShot) || !state) return;
    const auto days = smallGameDays<LuckyShotDay>("luckyshot.json");
    // The sequence number goes round the list: with 5 days, number 12 takes the day at index 2.
    const auto& day = days.at(std::size_t(state->sequenceNumber) % days.size());
    const Vec3 cup = cupOf(day), tee = day.event.config.ballPos;
    // The number of free shots is read once at the start, so what the answers do to the user's
    // data doesn't change how many are tried. A shot without an answer ends the game for today.
    for (int left = state->freeShotsRemaining; left > 0; --left) {
        player.minutes += aSmallShot;
        const auto shot = smallShot(player, tee, cup, player.restsAt());
        if (!player.answerTo(getService<LuckyShotServiceApi>().sendTakeShot({}, shot))) return;
    }
}
void playMiniGolf(Evenings& evening) {
    MonthPlayer& player = evening.player;
    const auto& state = player.user().miniGamesUserData;
    if (!isUnlockedBySchool(QSchoolUnlock::MiniGolf) || !state || !state->miniGolf) return;
    const auto days = smallGameDays<MiniGolfDay>("minigolf.json");
    const auto& day = days.at(std::size_t(state->miniGolf->sequenceNumber) % days.size());
    const Vec3 cup = day.cups.at(std::size_t(state->miniGolf->assignedPin)),
               tee = day.tees.at(std::size_t(state->miniGolf->assignedTee));
    for (int left = state->miniGolf->freeShotsRemaining; left > 0; --left) {
        player.minutes += aSmallShot;
        // A player whose shot would rest 6 feet from the cup putts to half a foot.
        const auto shot = smallShot(player, tee, cup, player.restsAt() * puttsAreNearer);
        if (!player.answerTo(
                getService<MiniGamesServiceApi>().sendTakeShot(MiniGames::MINI_GOLF, {}, shot, MiniGameShotType::free)))
            return;
    }
}

// The first club of the list that takes in whoever comes.
void joinClub(Evenings& evening) {
    auto& clubs = getService<GuildServiceApi>();
    if (!isUnlockedBySchool(QSchoolUnlock::CountryClubs) || clubs.isUserInGuild()) return;
    const auto open = evening.player.answerTo(clubs.getOpenGuilds({.checkQualifications = true}));
    if (!open) return;
    // If no such club is listed, nothing is joined and the next evening asks again.
    const auto club = std::ranges::find(*open, GuildJoinMode::PUBLIC, &GuildSummary::joinMode);
    if (club != open->end()) evening.player.answerTo(clubs.joinGuild(club->id));
}

// The running season's pass, while the player lacks it.
StoreItem passForSale(const User& user) {
    // The conditional yields a copy of the entry, which this reference keeps alive until the end
    // of the function.
    const auto& season = user.rewardSeason ? user.rewardSeason->activeEntry : std::nullopt;
    // Null means there is nothing to buy or to save for: no season, no config, or a pass already
    // bought. openBags() relies on this too.
    if (!season || !season->config || season->boughtSeasonPass) return nullptr;
    return getService<StoreServiceApi>().getItemDefn(season->config->passPriceStoreItemId);
}
void buyPass(Evenings& evening) {
    const StoreItem pass = passForSale(evening.player.user());
    if (!pass) return;
    const CurrencyPrice price = pass->costs.front();
    // The pass is bought once the gems reach the full price, the same amount that openBags() keeps
    // back until then.
    if (price.price <= float(evening.player.gems()))
        evening.player.answerTo(getService<StoreServiceApi>().purchaseItem(*pass, price.currency, price.price));
}

void takeDailyFind(Evenings& evening) {
    if (!isUnlockedBySchool(QSchoolUnlock::StoreDailyClubs)) return;
    // The loop owns its list, so a purchase that changes the store's items can't disturb it.
    for (auto& item : StoreItems(getService<StoreServiceApi>().getStoreItems()))
        if (!item->costs.empty() && item->costs.front().price == 0)
            evening.player.answerTo(getService<StoreServiceApi>().purchaseItem(*item, item->costs.front().currency, 0));
}

// A player who could pay for a better club but lacks its cards finds some of them in the store.
void buyCards(Evenings& evening) {
    if (!isUnlockedBySchool(QSchoolUnlock::StoreDailyClubs)) return;
    MonthPlayer& player = evening.player;
    auto& inventory = getService<InventoryServiceApi>();
    for (auto& item : StoreItems(getService<StoreServiceApi>().getStoreItems())) {
        const auto* cards = dynamic_cast<const DailyClubStoreItemDefn*>(item.get());
        // The club is looked up again for each purchase, because its cards have grown. Items that
        // aren't clubs of the day give a null pointer and skip the loop.
        for (int bought = 0; cards && bought < item->purchaseLimit; ++bought) {
            const auto club = inventory.getUserInventoryClub(player.user(), cards->clubId);
            const auto next = club ? inventory.getClubProgressionItem(club->clubId, club->level + 1) : nullptr;
            const auto price = std::int64_t(item->costs.front().price);
            // At the last level, or for a club not owned, next is null and the check ends before
            // club is used. Otherwise buying stops as soon as the cards suffice for the next
            // level.
            if (!next || club->upgradePoints >= next->instances) break;
            // The cards are worth their price only if the level can be paid as well: with 300
            // coins to keep, a price of 50 and a level for 200, the player needs 550.
            if (player.coins() - price - next->cost < evening.coinsKept()) break;
            if (!player.answerTo(
                    getService<StoreServiceApi>().purchaseItem(*item, item->costs.front().currency, float(price))))
                break;
        }
    }
}

void playRounds(Evenings& evening) {
    if (!isUnlockedBySchool(QSchoolUnlock::Tournaments)) return;
    MonthPlayer& player = evening.player;
    // Taken before either round, so it is a third of what the player has now.
    const std::int64_t mostCoins = player.coins() / feesKept;
    // The shorter round below is also the fallback when the long one is not played.
    if (evening.matches >= matchesOfALongEvening && player.playRound("heron-nine", 0)) return;
    player.playRound("vale-four", mostCoins);
}

void playBattle(Evenings& evening, const char* series, std::int64_t mostCoins) {
    if (!isUnlockedBySchool(QSchoolUnlock::Battles)) return;
    const auto end = evening.player.playBattle(series, mostCoins);
    if (!end) return;
    constexpr int week = 7;
    const int day = evening.today().number;
    const auto first = std::ranges::find(evening.battles, end->division, &Evenings::Battle::division);
    // Battles are stored in the order of days, so the one found is the first ever in that
    // division. If it was on day 3, days 3 to 9 count as the first week and day 10 does not.
    // Coming back to a division later starts no new week. This must be settled before the
    // push_back below, which can invalidate the iterator.
    const bool isNewThere = first == evening.battles.end() || day < first->day + week;
    evening.battles.push_back({end->division, evening.today().order, day, end->place, isNewThere});
}
void playBattles(Evenings& evening) { playBattle(evening, "royale", evening.player.coins() / feesKept); }
void playStarBattle(Evenings& evening) { playBattle(evening, "stars", 0); }  // a ticket is won in the last stage of any

void collectMissions(Evenings& evening) {
    MonthPlayer& player = evening.player;
    if (!player.user().achievements) return;
    // Runs over a copy, since claims may change the map that belongs to the user.
    for (auto& [id, group] : Map(player.user().achievements->activeAchievements))
        for (auto& task : group.items)
            if (task.hasRewardsToClaim())
                player.answerTo(getService<AchievementServiceApi>().claimAchievementItemReward(id, task.itemIndex));
    if (!player.user().rewardSeason || !player.user().rewardSeason->activeEntry) return;
    // Copied after the missions are claimed, so that what they add to the season is already in it,
    // and so that claiming ranks can't change the list under the loop.
    const RewardSeasonUserData::Entry season = *player.user().rewardSeason->activeEntry;
    for (auto& rank : season.stages)
        for (const SeasonReward which : seasonRewards)
            if (rank.canClaim(which, season.boughtSeasonPass))
                player.answerTo(getService<RewardSeasonServiceApi>().claimRewardSeasonItemReward(
                    season.seasonId, rank.stage, which == SeasonReward::Standard));
}

}

// The order of this list is the order of the evening, except for the entries with an Order, which
// inOrder() moves. Those stand together in the middle; what has none stays before or after them.
// The names are the keys of the ledger.
const std::vector<Source>& sources() {
    static const std::vector<Source> all = {
        {"waiting", [](Evenings& evening) { evening.player.claimAll(); }},  // leagues, tournaments, cups, school
        {"club", joinClub},                                                 // its prizes wait in the next evening
        {"pass", buyPass},                                                  // what it brings comes with the missions
        {"bags", [](Evenings& evening) { evening.openBags(); }},
        {"daily find", takeDailyFind},
        {"clubs of the day", buyCards},
        {"lucky shot", playLuckyShots, Order::Missions},
        {"mini golf", playMiniGolf, Order::Missions},
        {"rounds", playRounds, Order::Missions},
        {"battles", playBattles, Order::Battles},
        {"star battle", playStarBattle, Order::Battles},
        {"matches", [](Evenings& evening) { evening.playMatches(); }, Order::Matches},
        {"missions", collectMissions},
        {"bags again", [](Evenings& evening) { evening.openBags(); }},
    };
    return all;
}

static std::vector<Source> inOrder(Order order) {
    std::vector<Source> all = sources();
    const auto play = std::ranges::find_if(all, [](auto& source) { return source.first.has_value(); });
    // Whatever belongs to the order moves to the front of the part that starts with the first such
    // entry. With Order::Battles this gives battles, star battle, lucky shot, mini golf, rounds,
    // matches, missions, bags again. An empty first equals no order, and the stable partition
    // keeps the last two at the end.
    std::stable_partition(play, all.end(), [&](auto& source) { return source.first == order; });
    return all;
}

const Evenings::Day& Evenings::play() {
    const Order today = order ? *order : Order(player.chance.between(0, int(std::size(allOrders))));
    // The day is added before anything is played, because the sources and note() write into it.
    // From here on, a size of 1 means the first evening.
    days.push_back({.number = int(days.size()) + 1, .order = today});
    // On the first evening nothing is read before comeBack(), and what the player starts with is
    // not counted as earned.
    const std::int64_t coinsBefore = days.size() > 1 ? player.coins() : 0,
                       gemsBefore = days.size() > 1 ? player.gems() : 0;
    const int cardsBefore = days.size() > 1 ? cards() : 0;
    player.comeBack(firstEvening + std::chrono::days(day().number - 1));
    // What merely coming back brings goes into the same entry as the source of this name.
    auto& waited = ledger["waiting"];
    if (days.size() > 1)
        waited.coins += player.coins() - coinsBefore, waited.gems += player.gems() - gemsBefore,
            waited.cards += cards() - cardsBefore;
    for (auto& source : inOrder(today)) {
        // Adding paidForClubs keeps the price of clubs out of what a source earns: from 1000
        // coins, 500 won and 300 paid for a club leave 1200, and 1200 + 300 - 1000 is 500. This
        // matters for matches, which improve clubs on the way.
        const std::int64_t coins = player.coins() + paidForClubs, gems = player.gems();
        const int had = cards();
        const double minutes = player.minutes;
        source.play(*this);
        Earned& its = ledger[source.name];
        its.coins += player.coins() + paidForClubs - coins, its.gems += player.gems() - gems,
            its.cards += cards() - had;
        its.minutes += player.minutes - minutes;
        // Comes after the accounts of this source are closed, so that the next one is played with
        // the better clubs.
        improveClubs();
    }
    day().coins = player.coins(), day().gems = player.gems();
    day().highestTour = player.highestTour();
    day().trophies = player.user().h2hUserData ? player.user().h2hUserData->getTotalMaxTrophies() : 0;
    noteWhatIsNew();
    return days.back();
}

void Evenings::playMatches() {
    for (int i = 0; i < matches; ++i) {
        // The flag leads to a lower tour after a loss, "Rematch" does not. Nobody stakes their last coins on it.
        const bool isRematch = i > 0 && player.chance.unit() < rematches &&
                               player.data().h2hConfig.at(day().tour)->coinCost * 2 <= player.coins();
        const int tour = isRematch ? day().tour : player.offeredTour();
        // Tour 0 means that none is offered. The evening's matches end here, and the line of the
        // day says so.
        if (!tour) {
            day().couldPay = false;
            return;
        }
        day().tour = tour;
        note("tour " + std::to_string(tour));
        ++day().played;
        const auto end =
            player.playMatch(tour, isRematch ? MonthPlayer::Against::TheSameAgain : MonthPlayer::Against::Anybody);
        // A rematch is against the same opponent, who is noted already.
        if (!isRematch) opponents.push_back(end.opponentId);
        // A match without a result counts as played but not as won.
        day().won += end.hasWon.value_or(false);
        auto& [won, played] = day().byTour[tour];
        won += end.hasWon.value_or(false), ++played;
        if (end.isAfterTieBreaker) ++day().tieBreakers, day().tieBreakersWon += end.hasWon.value_or(false);
        improveClubs();
    }
}

// The player opens what is ready, pays gems for one more if they don't save them for the pass, and lets the next one
// wait.
void Evenings::openBags() {
    auto& boxes = getService<MysteryBoxServiceApi>();
    const auto user = getService<UserServiceApi>().getUser();
    if (!user->mysteryBoxUserData) return;
    // Without any entry for the free bag, opening it is tried as well.
    if (const auto& free = user->mysteryBoxUserData->bronzeBag; !free || free->canBeOpened())
        player.answerTo(boxes.openFreeBronzeMysteryBox(user));
    // A copy, because opening a bag may take it out of the user's list. The loops below copy the
    // list afresh for the same reason.
    const auto bags = user->mysteryBoxUserData->entries;
    for (auto& bag : bags)
        if (bag->canBeOpened()) player.answerTo(boxes.openMysteryBox(user, bag));
    const StoreItem pass = passForSale(*user);
    // With 100 gems and a pass for 80, a bag may cost up to 20. Once the pass is bought, or when
    // there is none, all gems can go into bags.
    const int saved = pass ? int(pass->costs.front().price) : 0;
    for (auto& bag : std::vector(user->mysteryBoxUserData->entries)) {
        // The gems are read again for each bag, so several are opened as long as what is left
        // above the savings covers the next.
        const int price = int(boxes.getSpeedUpCost(*bag).price);
        if (price <= player.gems() - saved) player.answerTo(boxes.speedUpMysteryBox(user, bag, price));
    }
    for (auto& bag : std::vector(user->mysteryBoxUserData->entries))
        if (bag->locked) {
            // The break lets one call unlock a single bag, the first locked one in the list.
            player.answerTo(boxes.unlockMysteryBox(user, bag));
            break;
        }
    if (user->numberOfPinsEarned >= getService<UserServiceApi>().getPinsRequired())
        player.answerTo(getService<RewardServiceApi>().claimPinsEarned());
}

// The best club of each kind goes into the bag. The player pays for those that they play with, or that will be better
// one day.
void Evenings::improveClubs() {
    auto& inventory = getService<InventoryServiceApi>();
    const auto user = getService<UserServiceApi>().getUser();
    // Puts both qualities into one number: an accuracy of 60 and a carry distance of 250 make 85.
    auto worth = [](const ClubProgressionItem& club) { return float(club.accuracy) + club.carryDistance / 10; };
    auto mostWorth = [&](const std::string& id) { return worth(*player.data().clubProgressionConfig.at(id).back()); };
    auto inBag = [&](ClubType type) { return inventory.getSelectedClub(*user, type); };
    const std::int64_t kept = coinsKept();
    // The ids are copied first, because choosing and upgrading clubs can change the inventory that
    // they come from.
    std::vector<std::string> owned;
    for (auto& [id, club] : user->inventory->clubs) owned.push_back(id);
    auto playWith = [&](const OwnedClub& club) {
        player.answerTo(inventory.selectClub(*user, club->clubId));
        note(club->config->metadata.name);
    };
    for (auto& id : owned) {
        const auto club = inventory.getUserInventoryClub(*user, id);
        const auto present = club && club->config ? inBag(club->config->clubType) : nullptr;
        // Must be strictly better, so equal clubs don't take turns in the bag.
        if (present && worth(*present->config) < worth(*club->config)) playWith(club);
    }
    for (auto& id : owned)
        while (const auto club = inventory.getUserInventoryClub(*user, id)) {  // another one after each level
            if (!club->config || !inventory.isInventoryClubUpgradeableAndAffordable(*club)) break;
            const auto next = inventory.getClubProgressionItem(id, club->level + 1);
            const auto present = inBag(club->config->clubType);
            // Paying has to leave the coins for the fees untouched, even for a club in the bag.
            if (!next || !present || player.coins() - next->cost < kept) break;
            const bool isAnother = present->clubId != id;
            const bool isBetter = worth(*next) > worth(*present->config);
            // A club outside the bag is paid for if its next level beats the present one, or its
            // last level beats the last of the present one. Against a club with 80 now and 90 at
            // the end, one with 70 next and 95 at the end is improved; with 90 at the end it is
            // not.
            if (isAnother && !isBetter && mostWorth(id) <= mostWorth(present->clubId)) break;
            const std::int64_t before = player.coins();
            // Kept as a number, since the upgrade may change the very object that club points to.
            const int level = club->level;
            const auto better = player.answerTo(inventory.upgradeClub(*user, id, level + 1));
            // Without an answer or a higher level the loop would try the same step for ever.
            if (!better || (*better)->level == level) break;
            paidForClubs += before - player.coins();
            // Levels of a club that still waits outside the bag are paid for but not counted here.
            day().clubsImproved += !isAnother || isBetter;
            if (isAnother && isBetter) playWith(*better);
        }
}

std::int64_t Evenings::coinsKept() {
    return std::int64_t(player.data().h2hConfig.at(player.highestTour())->coinCost) * feesKept;
}

// Counts the cards spent on levels too, so an upgrade doesn't look like a loss. A club at level 3
// with 4 points, whose levels took 2 and 5 cards, makes 4 + 1 + 2 + 5 = 12; the 1 is for the club
// itself.
int Evenings::cards() {
    int all = 0;
    for (auto& [id, club] : player.user().inventory->clubs) {
        all += club->upgradePoints + 1;
        for (int level = 2; level <= club->level; ++level)
            if (const auto item = getService<InventoryServiceApi>().getClubProgressionItem(id, level))
                all += item->instances;
    }
    return all;
}

void Evenings::note(const std::string& what) {
    // Each text becomes news once in all the days, so callers can note the same thing every
    // evening.
    if (known.insert(what).second) day().news.push_back(what);
}
void Evenings::noteWhatIsNew() {
    const auto& user = player.user();
    if (user.rewardSeason && user.rewardSeason->activeEntry)
        day().seasonRanks = int(std::ranges::count(user.rewardSeason->activeEntry->stages, true,
                                                   &RewardSeasonUserData::Entry::Stage::unlocked));
    const auto& bag = user.inventory->selectedBag().selectedClubIds;
    auto isComplete = [&](const std::string& id) {
        return user.inventory->clubs.contains(id) &&
               user.inventory->clubs.at(id)->level >= player.data().clubProgressionConfig.at(id).back()->level;
    };
    // A club is complete at the last level of its config. One that isn't owned makes the bag
    // incomplete.
    if (std::ranges::all_of(bag, isComplete)) note("EVERY CLUB IN THE BAG IS COMPLETE");
    if (user.qSchool)
        for (auto& step : user.qSchool->completedItemIds) note("school: " + step);
    if (user.leagueUserData && user.leagueUserData->currentLeague) {
        day().division = user.leagueUserData->currentLeague->divisionId;
        note("league " + std::to_string(day().division));
    }
}

std::string Evenings::Day::text() const {
    // The casts match %lld on platforms where a 64-bit integer is not a long long.
    std::string line = formatted(
        "%3d %8lld coins %4lld gems  tour %d of %d %5d trophies  won %d of %d  clubs +%d  rank %d ", number,
        (long long)coins, (long long)gems, tour, highestTour, trophies, won, played, clubsImproved, seasonRanks);
    if (!couldPay) line += " NOTHING TO PAY";
    // Comparing addresses finds the first entry: news of a and b ends the line with " a, b".
    for (auto& what : news) line += (&what == &news.front() ? " " : ", ") + what;
    return line;
}

}
