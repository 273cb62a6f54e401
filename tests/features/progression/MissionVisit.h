/*
 * Lets a test live through missions and seasons without touching a screen. The constructor sets
 * the clock, signs a player in and loads the game data, so the user can be read right away. Deeds
 * are told to the server, while claims go through the client's services and run the game until
 * their promise is settled. Time moves either within the session or with a new start.
 */
#pragma once
#include "../../account/SkipTutorial.h"
#include "../../server/InCall.h"
#include "PassTime.h"
#include "account/UserServiceApi.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/Deeds.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/season/SeasonRewardsList.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"

namespace Game {

inline const Instant seasonStart = *readInstant("2026-05-25T00:00:00Z");  // a Monday, as each of them

// Does once what a task wants.
inline void does(ServerCall& call, std::string_view action) {
    GameServer& server = call.server;
    // On a par 4, three strokes are a birdie and five are a finished hole that is none. Zero
    // strokes mean that the ball was not holed, so a green can be hit without finishing.
    auto hole = [&](int strokes, bool isOnGreen) {
        server.tell(call, HolePlayed{.on = {.mode = PlayedIn::Match, .par = 4},
                                     .strokes = strokes,
                                     .isHoled = strokes > 0,
                                     .isGreenInRegulation = isOnGreen});
    };
    // An action that has no line here tells the server nothing, and its task stays where it is. A
    // new kind of task needs a line of its own.
    if (action == "CasesOpened") server.tell(call, BagOpened{BagType::free, 1});
    if (action == "DailyFinds") server.tell(call, ThingBought{"store.virtualPack.daily", {0, CurrencyType::Virtual}});
    if (action == "LuckyShots") server.tell(call, ShotPlayed{.on = {.mode = PlayedIn::LuckyShot}});
    if (action == "LuckyShotRings") server.tell(call, RingHit{{.mode = PlayedIn::LuckyShot}});
    if (action == "MiniGolfRings") server.tell(call, RingHit{{.mode = PlayedIn::MiniGolf}});
    if (action == "TournamentRounds") server.tell(call, RoundPlayed{{.mode = PlayedIn::Tournament}});
    if (action == "BattlesPlayed") server.tell(call, EventEnded{.on = {.mode = PlayedIn::Battle}});
    // A lost match is played, too, and does not count as a win.
    if (action == "H2HMatchesPlayed") server.tell(call, MatchPlayed{.end = MatchPlayed::End::Lost});
    if (action == "H2HWins" || action == "H2HConsecutiveWins")
        server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won});
    if (action == "HolesFinished") hole(5, false);
    if (action == "GreensHit") hole(0, true);
    if (action == "Birdies") hole(3, false);
    if (action == "DriveDistanceBall")
        server.tell(call, ShotPlayed{.on = {.mode = PlayedIn::Match, .par = 4},
                                     .kind = ShotPlayed::Kind::Drive,
                                     .ballId = "basic",
                                     .yards = 280,
                                     .isForTheRecord = true});
}

// A player with all of the game open, who follows the missions with the services alone.
struct MissionVisit : LocalGame {
    // The clock is set before the sign-in, so the session begins at the wanted time: by default
    // 18:00 UTC on the Monday, six hours before the day changes.
    explicit MissionVisit(Instant when = seasonStart + 18h, Options options = {}) : LocalGame(std::move(options)) {
        skipTutorial(server);
        passTimeUntil(*clock, when);
        signInAs("Ada");
        comesIn();
    }
    // The login is finished in a second step, after the game has run for a second with the two
    // requests on their way.
    void comesIn() {
        getService<GameDataServiceApi>().getGlobalGameData(false);
        getService<UserServiceApi>().loginUser({});
        run(1);
        getService<UserServiceApi>().finalizeLogin();
        run(0.5);
    }
    // Comes back with a new run of the game.
    void comesBack(Instant when) {
        passTimeUntil(*clock, when);
        start();
        comesIn();
    }
    // The session stays open over the change of time, unlike in comesBack, and then gets three
    // seconds to take in what has changed.
    void staysUntil(Instant when) {
        passTimeUntil(*clock, when);
        run(3);
    }

    User& user() { return *getService<UserServiceApi>().getUser(); }
    const RewardSeasonUserData& seasons() { return *user().rewardSeason; }
    // Needs an active season; seasons() can be asked without one.
    const RewardSeasonUserData::Entry& season() { return *seasons().activeEntry; }
    int rank() { return season().getCurrentStageIndex(); }
    int unlocked() {
        return int(std::ranges::count(season().stages, true, &RewardSeasonUserData::Entry::Stage::unlocked));
    }
    // The player's latest group of tasks of this series, or none.
    const UserAchievement* group(const std::string& series) {
        const UserAchievement* latest = nullptr;
        // The last match in the container's order wins, so this is the latest group as far as the
        // ids of a series are in order of time.
        for (auto& [id, each] : user().achievements->activeAchievements)
            if (id.starts_with(series)) latest = &each;
        return latest;
    }
    // There must be a daily group, as the pointer is not checked.
    const UserAchievement& today() { return *group("daily-missions"); }

    void plays(const std::string& action, int times = 1) {
        asServer([&](ServerCall& call) {
            for (int i = 0; i < times; ++i) does(call, action);
        });
    }
    template <class T>
    T answer(const Promise<T>& asked) {
        // When time runs out the test is marked as failed but goes on, and the caller gets an
        // empty T, just as for a promise that was rejected.
        EXPECT_TRUE(runUntil([&] { return !asked.isPending(); })) << report();
        run(0.1);
        return asked.isResolved() ? asked.value() : T();
    }
    AchievementReward claims(const std::string& group, int task) {
        return answer(getService<AchievementServiceApi>().claimAchievementItemReward(group, task));
    }
    RewardedItem claimsRank(int rank, bool standard = true, std::string seasonId = {}) {
        // The active season is read when no id is given, so an ended one can be claimed by its id
        // even while none is active.
        if (seasonId.empty()) seasonId = season().seasonId;
        return answer(getService<RewardSeasonServiceApi>().claimRewardSeasonItemReward(seasonId, rank, standard));
    }
    void finishes(const UserAchievement group) {  // by value: each deed brings another one
        const std::string& id = group.id;
        for (std::size_t i = 0; i < group.items.size(); ++i) {
            // Looked up anew for each task, since the deeds before may have replaced the group.
            // The pointer is copied, as it is still needed after the next deeds.
            const auto config = user().achievements->activeAchievements.at(id).items[i].config;
            plays(config->action, config->maxProgress());
            EXPECT_TRUE(user().achievements->activeAchievements.at(id).items[i].isAchieved())
                << id << " " << config->action;
            // Claimed after its progress is full, and before the next task begins.
            claims(id, int(i));
        }
    }
};

}
