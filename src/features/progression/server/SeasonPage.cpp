/*
 * Leads players through the reward seasons of a calendar: points and given ranks unlock ranks, and
 * unlocked ranks hold rewards to claim, some of them only with the pass. Requests and events start
 * with follow, which compares the season in the player's data with the running one and ends,
 * resumes or starts a season; then they make their own change, and show puts the result into the
 * answer. PassPaid and RanksLeft belong to the active season; end moves them into SeasonLeft, from
 * where goOnWith can take them back.
 */
#include "account/server/AccountPage.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/news/server/Letters.h"
#include "features/progression/Deeds.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/server/Rewards.h"
#include "server/Calendar.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

using Entry = RewardSeasonUserData::Entry;
using Rank = RewardSeasonConfig::Stage;

using Run = Calendar<SeasonDay>::Run;

// What the player has paid for the pass of the present season. It comes back if that is called off.
struct PassPaid {
    // One price for each purchase of a pass in this season, except those in real money, which
    // takePass leaves out.
    std::vector<CurrencyPrice> prices;
    static void describe(Fields<PassPaid>& f) { f("prices", &PassPaid::prices); }
};

// Ranks that were given when the season had no more: the host may have forgotten some, and mend that.
struct RanksLeft {
    // If one locked rank is left and 3 are given, 2 are kept here. When the track gets more ranks,
    // takeMendedTrack has unlockRanks use them up.
    int count = 0;
    static void describe(Fields<RanksLeft>& f) { f("count", &RanksLeft::count); }
};

// By season, beside its entry in the player's document: what the player had when it ended. None if it was called off.
struct SeasonLeft {
    int points = 0;
    PassPaid passPaid;
    RanksLeft ranks;
    static void describe(Fields<SeasonLeft>& f) {
        f("points", &SeasonLeft::points), f("passPaid", &SeasonLeft::passPaid), f("ranks", &SeasonLeft::ranks);
    }
};

// Set while a season ends for a player: what the player is given meanwhile still counts for it.
struct SeasonsEnd {
    bool isNow = false;
    static void describe(Fields<SeasonsEnd>& f) { f("isNow", &SeasonsEnd::isNow); }
};

class SeasonPage : public ServerPage {
public:
    explicit SeasonPage(GameServer& gameServer)
        : server(gameServer), seasons(server, "seasons.json", noSeries, looksIn(server)) {
        (void)writtenTrack(server);  // mistakes in it are told now
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            follow(server.callOf(player));
            tell(player);
        });
        // Tells the player only if follow finds a change, unlike the login above, which tells in
        // either case.
        const auto keepUp = [this](ServerPlayer& player) {
            if (player.has<User>() && follow(server.callOf(player))) tell(player);
        };
        server.when(PlayerMoment::Returned, keepUp);
        const auto allKeepUp = [this, keepUp] { eachConnected(server, keepUp); };
        seasons.whenChanged([allKeepUp](const auto&) { allKeepUp(); });
        const auto mend = [this] {
            const auto run = running();
            return run && mendSeasonTrack(server, run->id());
        };
        // Also tells those for whom follow finds no change: a mended track can alter rates or
        // looks, which reach the client only through pushSeasons.
        const auto tellAll = [this] {
            eachConnected(server, [this](ServerPlayer& player) {
                if (player.has<User>()) follow(server.callOf(player)), tell(player);
            });
        };
        server.later({}, mend);
        seasons.follow(tellAll);
        whenWritten(server, seasonTrackFile, [this, mend, tellAll] {
            (void)writtenTrack(server);
            if (mend()) tellAll();
        });
        server.hear<SchoolStepDone>([this](ServerCall& call, const SchoolStepDone&) { show(call, follow(call)); });
        server.hear<ThingsWon>([this](ServerCall& call, const ThingsWon& won) {
            if (won.things.rewardSeasonPoints > 0 || won.seasonRanks > 0)
                advance(call, won.things.rewardSeasonPoints, won.seasonRanks);
        });
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
            if (bought.storeItemId == pass || bought.storeItemId == passWithRanks) takePass(call, bought.price);
        });
        server.on<ClaimRewardSeasonRewardCommand>([this](ServerCall& call, const auto& params) {
            return ClaimRewardSeasonRewardCommand::Result{claim(call, params)};
        });
        server.on<PurchaseRewardSeasonStageUnlockCommand>([this](ServerCall& call, const auto& params) {
            buyRank(call, params);
            return Empty();
        });
    }

private:
    // --- the calendar

    std::optional<Run> running() const {
        // If several runs are on at once, the last in the list counts.
        const auto runs = seasons.on(server.now());
        return runs.empty() ? std::nullopt : std::optional(runs.back());
    }
    std::optional<Run> runOf(const std::string& seasonId) const {
        const auto [series, number] = EventRun::partsOf(seasonId);
        return seasons.find(series, number);
    }
    // Rewards of a season can be claimed until the next one of its series is over, too. Without a next one, no client
    // would show them.
    bool isForgotten(const Entry& entry) const {
        // When season 5 is over, its rewards stay until season 6 has ended. If the calendar has no
        // 6, or no longer knows 5, the entry is forgotten at once.
        const auto run = runOf(entry.seasonId);
        const auto next = run ? seasons.find(run->series, run->number + 1) : std::nullopt;
        return !run || !next || next->end() <= server.now();
    }

    const SeasonTrack& trackOf(const Run& run) const { return seasonTrackOf(server, run.id()); }

    static RewardSeasonUserData& seasonOf(ServerCall& call) {
        auto& season = call.player.change<User>().rewardSeason;
        if (!season) season = std::make_shared<RewardSeasonUserData>();
        return *season;
    }

    // Updates the player's seasons by the calendar. True if the present season has changed.
    bool follow(ServerCall& call) {
        // end tells SeasonEnding, and rewards given for that can lead back here through advance.
        // The old season has to stay active until they are counted; without this stop it would be
        // ended a second time.
        if (call.player.get<SeasonsEnd>().isNow) return false;
        // Until the player's school has opened seasons, there is none for this player, whatever
        // the calendar says. SchoolStepDone makes follow look again.
        const auto run =
            hasSchoolOpened(server, call.player.get<User>(), QSchoolUnlock::Seasons) ? running() : std::nullopt;
        const auto& known = call.player.get<User>().rewardSeason;
        const std::string present = known && known->activeEntry ? known->activeEntry->seasonId : "";
        // Two empty ids mean no season before and none now, which is no change.
        if (present == (run ? run->id() : "")) return run && takeMendedTrack(call, *run);
        if (!present.empty()) end(call, present);
        if (!run) return true;
        if (goOnWith(call, *run)) return true;
        Entry entry{.seasonId = run->id()};
        for (const Rank& rank : trackOf(*run).ranks) entry.stages.push_back({.stage = rank.stage});
        seasonOf(call).activeEntry = std::move(entry);
        return true;
    }

    // A season comes again if the server had started with a wrong clock. False if this one is new to the player.
    bool goOnWith(ServerCall& call, const Run& run) {
        RewardSeasonUserData& season = seasonOf(call);
        const auto again = std::ranges::find(season.completedEntries, run.id(), &Entry::seasonId);
        // A season that was called off leaves no SeasonLeft, so if it comes again, the player
        // starts it anew.
        if (again == season.completedEntries.end() || !call.player.has<SeasonLeft>(run.id())) return false;
        season.activeEntry = std::move(*again);
        season.completedEntries.erase(again);
        const SeasonLeft left = call.player.get<SeasonLeft>(run.id());
        call.player.remove<SeasonLeft>(run.id());
        season.points = left.points;
        call.player.change<PassPaid>() = left.passPaid, call.player.change<RanksLeft>() = left.ranks;
        takeMendedTrack(call, run);
        return true;
    }

    // The host has mended the track of the player's season. What the player has reached or bought meanwhile counts.
    bool takeMendedTrack(ServerCall& call, const Run& run) {
        // Needs an active entry. Ranks are compared by their number alone: a change in the points
        // that a rank needs takes no step here, because pointsFor reads them from the track each
        // time.
        const SeasonTrack& track = trackOf(run);
        const User& user = call.player.get<User>();
        // Holds only while the boards are not yet hidden up to the end of the run, so the next
        // follow finds nothing more to do.
        const bool hidesBoards = user.rewardSeason->activeEntry->boughtSeasonPass && track.passHidesBoards &&
                                 user.bannerAdsDisabled.value_or(Instant()) < run.end(),
                   hasOtherRanks = user.rewardSeason->activeEntry->stages.size() != track.ranks.size();
        if (hidesBoards) hideBoards(call, run);
        if (!hasOtherRanks) return hidesBoards;
        auto& stages = seasonOf(call).activeEntry->stages;
        // Ranks that stay keep what the player has unlocked and collected. The call below then
        // lets saved points and RanksLeft open the new ones: with 150 points, no ranks left over
        // and a new rank for 100, it opens and 50 points remain.
        stages.resize(track.ranks.size());
        for (const Rank& rank : track.ranks) stages[std::size_t(rank.stage)].stage = rank.stage;
        unlockRanks(call, 0);
        return true;
    }
    static void hideBoards(ServerCall& call, const Run& run) {
        call.sideband().bannerAdsDisabled = call.player.change<User>().bannerAdsDisabled = run.end();
    }

    void end(ServerCall& call, const std::string& seasonId) {
        const auto run = runOf(seasonId);
        if (run) takeMendedTrack(call, *run);  // the player may have been away since then
        // The flag must be set before the event, and the entry must still be active: mission
        // rewards left unclaimed are given now, and their points and ranks go to this season, not
        // to the next.
        call.player.change<SeasonsEnd>().isNow = true;
        server.tell(call, SeasonEnding{run ? run->end() : server.now()});
        call.player.remove<SeasonsEnd>();
        const auto [series, number] = EventRun::partsOf(seasonId);
        const bool isCalledOff = seasons.isCalledOff(series, number);
        // Must come before PassPaid is removed below, as it gives back the prices noted there.
        if (isCalledOff) callOff(call, seasons.findCalledOff(series, number));
        RewardSeasonUserData& season = seasonOf(call);
        if (!isCalledOff)
            call.player.change<SeasonLeft>(seasonId) = {season.points, call.player.get<PassPaid>(),
                                                        call.player.get<RanksLeft>()};
        call.player.remove<PassPaid>(), call.player.remove<RanksLeft>();
        season.completedEntries.push_back(std::move(*season.activeEntry));
        // Moving out of activeEntry does not clear it, so it has to be reset, or follow would
        // still see a season there.
        season.activeEntry.reset(), season.points = 0;
        std::vector<Reward> unclaimed;
        // The entry that has just ended is in this list too, so it is paid out at once if the
        // calendar has no next season. Rewards are only collected here and given after the loop,
        // so that nothing set off by giveReward changes the list during the erase.
        std::erase_if(season.completedEntries, [&](const Entry& entry) {
            if (!isForgotten(entry)) return false;
            for (auto& stage : entry.stages)
                for (SeasonReward which : seasonRewards)
                    if (stage.canClaim(which, entry.boughtSeasonPass))
                        unclaimed.push_back(rewardOf(entry, stage.stage, which));
            call.player.remove<SeasonLeft>(entry.seasonId);
            return true;
        });
        if (!unclaimed.empty()) giveReward(call, unclaimed);
    }

    void callOff(ServerCall& call, const std::optional<Run>& run) {
        for (auto& price : call.player.get<PassPaid>().prices) giveBack(call, price);
        // Without a run or a look of that name, the player is told without a picture.
        const auto* look = run ? trackOf(*run).looks.get(run->entry->look) : nullptr;
        look ? tellCalledOff(call, look->picture) : tellCalledOff(call);
    }

    // --- what the player is told

    RewardSeasonConfig configOf(const ServerCall& call, const Run& run) const {
        const SeasonTrack& track = trackOf(run);
        RewardSeasonConfig config;
        config.id = run.id(), config.startTime = run.start(), config.length = Period{.time = run.end() - run.start()};
        config.passPriceStoreItemId = pass, config.passPriceBonusStoreItemId = passWithRanks;
        config.stages = track.ranks, config.vaultIndex = track.vaultIndex, config.pcPerPointRate = track.gemsPerPoint;
        // An unknown look leaves the metadata as it is. Otherwise the name goes out in all its
        // languages as JSON text, and one picture serves in four places.
        if (const auto* look = track.looks.get(run.entry->look)) {
            config.metadata.name = writeJson(look->name);
            config.metadata.headerImageUrl = config.metadata.buttonImageUrl = config.metadata.storeImageUrl =
                config.metadata.storeBundleImageUrl = pictureAddress(call, look->picture);
            config.metadata.logoImageUrl = config.metadata.headerLogoImageUrl = pictureAddress(call, look->logo);
            config.metadata.storeButtonColor1 = look->passColor;
            config.metadata.storeButtonColor2 = look->passWithRanksColor;
        }
        return config;
    }
    void pushSeasons(ServerCall& call) const {
        RewardSeasonDataUpdatedMessage push;
        RewardSeasonData& data = push.updatedRewardSeasonData;
        // The season before goes along because its rewards can still be claimed: while 6 runs,
        // prevConfig is 5. Between seasons, only the start of the next one is set, if there is
        // one.
        if (const auto run = running()) {
            const SeasonTrack& track = trackOf(*run);
            data.pinPerkMult = track.pinPerkMult, data.openBagPerkMult = track.openBagPerkMult;
            data.currentConfig = configOf(call, *run);
            if (const auto before = seasons.find(run->series, run->number - 1))
                data.prevConfig = configOf(call, *before);
        }
        if (const auto next = seasons.next(server.now())) data.nextSeasonStartTime = next->start();
        call.player.push<RewardSeasonTopic>(push);
    }
    // Works as in MissionPage.
    void show(ServerCall& call, bool isNewSeason) {
        // Makes the season data if there is none yet, so that the sideband does not get a null
        // pointer.
        seasonOf(call);
        if (isNewSeason) pushSeasons(call);
        call.sideband().rewardSeason = call.player.get<User>().rewardSeason;
    }
    void tell(ServerPlayer& player) {
        pushSeasons(server.callOf(player));
        // The seasons have been pushed already, so false keeps show from pushing them again.
        laterFor(server, player.id, [this](ServerPlayer& present) { show(server.callOf(present), false); });
    }

    // --- the player's way along the track

    static Entry::Stage* nextRank(RewardSeasonUserData& season) {
        if (!season.activeEntry) return nullptr;
        // Ranks open in order, so the first locked one is next. The pointer leads into stages and
        // must not be kept over a resize.
        const auto found = std::ranges::find(season.activeEntry->stages, false, &Entry::Stage::unlocked);
        return found == season.activeEntry->stages.end() ? nullptr : &*found;
    }
    int pointsFor(const RewardSeasonUserData& season, const Entry::Stage& rank) const {
        const auto& ranks = seasonTrackOf(server, season.activeEntry->seasonId).ranks;
        return rank.stage < int(ranks.size()) ? ranks[std::size_t(rank.stage)].pointsRequired : 0;
    }

    void advance(ServerCall& call, int points, int ranks) {
        const bool isNewSeason = follow(call);
        RewardSeasonUserData& season = seasonOf(call);
        if (season.activeEntry) season.points += points;
        unlockRanks(call, ranks);
        show(call, isNewSeason);
    }
    // Those that are given as a reward cost no points.
    void unlockRanks(ServerCall& call, int given) {
        RewardSeasonUserData& season = seasonOf(call);
        const int left = call.player.get<RanksLeft>().count;
        given += left;
        Entry::Stage* rank = nextRank(season);
        // Given ranks come first, and points are then held against the ranks after them. With 250
        // points, 1 given rank and ranks for 100, 200 and 300 ahead, the first opens free, the
        // second takes 200, and 50 points stay.
        for (; rank && given > 0; --given, rank = nextRank(season)) rank->unlocked = true;
        for (; rank && season.points >= pointsFor(season, *rank); rank = nextRank(season)) {
            season.points -= pointsFor(season, *rank);
            rank->unlocked = true;
        }
        // Given ranks that found no locked rank are kept for later, and written only if their
        // number has changed.
        if (season.activeEntry && given != left) call.player.change<RanksLeft>().count = given;
    }

    void takePass(ServerCall& call, const CurrencyPrice& price) {
        const bool isNewSeason = follow(call);
        if (price.currency != CurrencyType::RealMoney) call.player.change<PassPaid>().prices.push_back(price);
        if (auto& entry = seasonOf(call).activeEntry) entry->boughtSeasonPass = true;
        if (const auto run = running(); run && trackOf(*run).passHidesBoards) hideBoards(call, *run);
        show(call, isNewSeason);
    }

    // If the player has earned points meanwhile, the price has fallen. Only the next rank can be bought; a request for
    // another one comes too late.
    void buyRank(ServerCall& call, const PurchaseRewardSeasonStageUnlockCommand::Params& wish) {
        const bool isNewSeason = follow(call);
        RewardSeasonUserData& season = seasonOf(call);
        Entry::Stage* rank = nextRank(season);
        if (rank && season.activeEntry->seasonId == wish.seasonId && rank->stage == wish.stage &&
            wish.expectedPrice.currency == CurrencyType::Premium) {
            // Points already earned lower the price: for a rank of 100 points, with 40 earned and
            // 2 gems per point, it is (100 - 40) * 2 = 120. A client that still saw 30 points
            // expects 140 and pays 120; one that expects less than 120 is refused. The purchase
            // uses up the earned points.
            const int price =
                (pointsFor(season, *rank) - season.points) * seasonTrackOf(server, wish.seasonId).gemsPerPoint;
            if (float(price) <= wish.expectedPrice.price && pay(call, {float(price), CurrencyType::Premium}))
                rank->unlocked = true, season.points = 0;
        }
        show(call, isNewSeason);
    }

    // --- rewards

    Reward rewardOf(const Entry& entry, int stage, SeasonReward which) const {
        const Rank& rank = seasonTrackOf(server, entry.seasonId).ranks.at(std::size_t(stage));
        return rewardCalled(server, rank.rewardId(which));
    }

    RewardedItem claim(ServerCall& call, const ClaimRewardSeasonRewardCommand::Params& wish) {
        const bool isNewSeason = follow(call);
        RewardedItem given;
        Entry* entry = seasonOf(call).getEntry(wish.seasonId);
        Entry::Stage* stage = entry ? entry->getStage(wish.stage) : nullptr;
        const SeasonReward which = wish.standard ? SeasonReward::Standard : SeasonReward::Premium;
        if (stage && stage->canClaim(which, entry->boughtSeasonPass)) {
            (wish.standard ? stage->collectedStandardReward : stage->collectedPremiumReward) = true;
            // The stage is marked before this, and rewardOf reads the entry before giveReward
            // starts. Neither entry nor stage is used afterwards, because the reward may end the
            // season and move them.
            given = giveReward(call, rewardOf(*entry, wish.stage, which));
        }
        show(call, isNewSeason);
        return given;
    }

    // Ids of the two store items, used both to recognise a purchase and to offer them in configOf.
    static constexpr const char *pass = "store.rewardSeason.pass", *passWithRanks = "store.rewardSeason.ranks";
    GameServer& server;
    Calendar<SeasonDay> seasons;
};
const ServerPageClass<SeasonPage> seasonPage;

}

}
