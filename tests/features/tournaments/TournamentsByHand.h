/*
 * Answers the questions of tournament windows from plain members and keeps a list of the commands
 * it gets. Lookups by id go through find for the schedule and through the player's entries for the
 * rest, so a test sets up a case by filling schedule, player, tables or grants. Commands change
 * none of these: they go through wrote into done, where a test reads them in the order in which
 * they came.
 */
#pragma once
#include "NoTournaments.h"
#include "account/OnePlayer.h"
#include "core/Failures.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// The tournament service in the hands of a test: it says what lies in its members, and writes down what it is asked to
// do.
struct TournamentsByHand : NoTournaments {
    std::vector<std::shared_ptr<TournamentInfo>> schedule;
    TournamentUserData player;
    // The empty key holds the table that is asked for without a stage.
    std::map<std::optional<int>, TournamentLeaderboard> tables;  // by stage
    // When set, requests for a table are rejected, but they are still written down.
    bool areTablesAway = false;
    // The answer to a forfeit: false plays a service that refuses it.
    bool givesUp = true;
    std::shared_ptr<StoreItemDefn> token;  // for whatever costs real money
    // One line for each command, such as "play open 0", "table 1" or "exit open".
    std::vector<std::string> done;
    std::map<std::int64_t, std::shared_ptr<TournamentRewardGrant>> grants;
    Published<TournamentUserDataUpdatedEvent> entriesChanged;
    // The function reads the schedule when it is called, so it tells what a test has added by
    // then.
    Published<TournamentScheduleUpdatedEvent> scheduleChanged{[this](auto& tell) {
        tell({.scheduledTournaments =
                  std::make_shared<TournamentScheduleUpdatedEvent::Schedule>(schedule.begin(), schedule.end())});
    }};

    // Gives null for an unknown id; getTournamentConfig turns that into a rejected promise.
    TournamentInfoPointer find(const std::string& id) const {
        for (const auto& info : schedule)
            if (info->id == id) return info;
        return nullptr;
    }
    Promise<Config> getTournamentConfig(const std::string& id) override {
        const auto info = find(id);
        return info ? Promise<Config>::resolved(info->config) : Promise<Config>::rejected(NonFatalException("None"));
    }
    // There are no rewards to fetch and nothing to update here, so the plain config does.
    Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& id) override {
        return getTournamentConfig(id);
    }
    bool doesTournamentExist(const std::string& id) const override { return find(id) != nullptr; }
    // Looks through the requirements of the whole schedule. Those of another kind than finished
    // tournaments fail the cast and are passed over.
    std::vector<TournamentInfoPointer> getTournamentsUnlockedBy(const std::string& id) const override {
        std::vector<TournamentInfoPointer> unlocked;
        for (const auto& info : schedule)
            for (const auto& each : info->config->entryRequirements)
                if (auto* rule = dynamic_cast<TournamentConfigItem::TournamentFinishesRule*>(each.get()))
                    if (std::ranges::count(rule->tournamentIds, id)) unlocked.push_back(info);
        return unlocked;
    }
    TournamentInfoPointer getTournamentFromUnfilteredSchedule(const std::string& id) const override { return find(id); }

    // Hands out a copy, so a caller can't change the player's entry through it.
    std::optional<Entry> getActiveUserTournamentEntry(const std::string& id) const override {
        const auto* entry = player.activeEntries.get(id);
        return entry ? std::optional(*entry) : std::nullopt;
    }
    std::optional<Entry> getCompletedUserTournamentEntry(const std::string& id) const override {
        for (const auto& entry : player.completedEntries)
            if (entry.tournamentId == id) return entry;
        return {};
    }
    // An active entry goes before a completed one of the same tournament.
    std::optional<Entry> getUserTournamentEntry(const std::string& id) const override {
        const auto active = getActiveUserTournamentEntry(id);
        return active ? active : getCompletedUserTournamentEntry(id);
    }
    // The price is ignored: whatever is asked for, the same token comes back, or null if the test
    // has set none.
    std::shared_ptr<StoreItemDefn> getStoreItem(float) const override { return token; }
    // A price of 0 is free in whatever currency. A real money price is also free once the player
    // holds a token for that very price; 100 virtual coins are not.
    bool isRoundFreeForUser(const CurrencyPrice& price) const override {
        return price.price == 0 || (price.currency == CurrencyType::RealMoney && player.hasRealMoneyToken(price.price));
    }

    // Replay 2 of "open" is written as "play open 2". The comma drops the promise of wrote and
    // returns a fresh one without a result.
    Promise<PlayTournamentResult> playEvent(const std::string& id, DivisionType, int replayNumber, CurrencyType, int,
                                            bool, bool, std::optional<float>) override {
        return wrote("play " + id + " " + std::to_string(replayNumber)), Promise<PlayTournamentResult>();
    }
    Promise<PlayTournamentResult> resumeEvent(const std::string& id, DivisionType, int) override {
        return wrote("resume " + id), Promise<PlayTournamentResult>();
    }
    Promise<> rejoinTournament(const std::string& id) override { return wrote("rejoin " + id); }
    using NoTournaments::exitEvent;
    // The using line above keeps the base's other overloads visible, which this override would
    // hide.
    void exitEvent(const std::string& id) override { wrote("exit " + id); }
    Promise<bool> forfeitTournamentMatch(const std::string& id) override {
        return wrote("forfeit " + id), Promise<bool>::resolved(givesUp);
    }

    Promise<std::shared_ptr<const TournamentLeaderboard>> getTournamentLeaderboard(const std::string&,
                                                                                   std::optional<int> stage) override {
        using Table = Promise<std::shared_ptr<const TournamentLeaderboard>>;
        // Written before the tables can be away, so a test can count failed requests too.
        wrote("table " + (stage ? std::to_string(*stage) : "all"));
        if (areTablesAway) return Table::rejected(NonFatalException("No table"));
        // A copy as of now: later changes in tables show when the window asks again. A stage
        // without a table gives an empty one.
        return Table::resolved(std::make_shared<const TournamentLeaderboard>(tables[stage]));
    }
    // An unknown id gives null, as if there were no reward waiting.
    std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t id, bool) const override {
        const auto found = grants.find(id);
        return found == grants.end() ? nullptr : found->second;
    }

private:
    // Returns a resolved promise so that a command without a result can be written and answered in
    // one expression.
    Promise<> wrote(std::string what) { return done.push_back(std::move(what)), Promise<>::resolved(); }
};

}
