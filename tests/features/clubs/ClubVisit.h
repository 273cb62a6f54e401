/*
 * Gives tests a player who talks to the club services and waits for the answers. `ask` sends a
 * question, runs time until it is answered, and leaves the reason of a refusal in `refusal`;
 * `found`, `club` and `refusalOf` are built on it. `data` and `gems` read the player's own user
 * instead and leave `refusal` alone.
 */
#pragma once
#include "ChatVisit.h"
#include "Gems.h"
#include "PassTime.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/progression/Deeds.h"

namespace Game {

// Somebody with the services of clubs and chats alone, on a clock driven by hand.
//     ClubVisit ada("Ada", monday), bob("Bob", ada);
//     const std::string club = ada.found("Quiet Putters");
struct ClubVisit : ChatVisit {
    ClubVisit(const std::string& who, Instant when, GameServer* server = nullptr)
        : ChatVisit(Options{.server = server}) {
        passTimeUntil(*clock, when);
        begin(who);
    }
    ClubVisit(const std::string& who, LocalGame& with) : ChatVisit(Options{.with = &with}) { begin(who); }

    // What a service answers, after some seconds at most. A refusal is kept in `refusal`.
    template <class F>
    auto ask(F question) {
        auto answer = speaks([&] { return question(getService<GuildServiceApi>()); });
        // If ten seconds bring no answer, the caller gets an empty value and `refusal` stays empty
        // too.
        runUntil([&] { return !answer.isPending(); }, 10);
        refusal.clear();
        if (answer.isRejected()) {
            const auto* said = answer.failure().template as<ServiceApiException>();
            refusal = said ? said->errorCode : answer.failure().message();
            // The handler must return a `Value` or throw, and throwing works for whatever type
            // that is.
            answer
                .catchError(&listener,
                            [](const Failure&) -> typename decltype(answer)::Value { throw NonFatalException(""); })
                .ifPossible();
        }
        using Value = typename decltype(answer)::Value;
        // A question without a value answers whether it succeeded; others give a default on
        // failure, such as an empty id or a null pointer.
        if constexpr (std::is_void_v<Value>)
            return answer.isResolved();
        else
            return answer.isResolved() ? answer.value() : Value();
    }
    template <class F>
    std::string refusalOf(F question) {
        ask(question);
        return refusal;
    }

    std::string found(const std::string& name, GuildJoinMode joinMode = GuildJoinMode::PUBLIC) {
        giveGems(*this);
        GuildSettings settings{.name = name, .joinMode = joinMode, .minimumJoinDivisionId = 1};
        return ask([&](GuildServiceApi& clubs) { return clubs.createGuild(settings); });
    }
    // Asks anew each time, so it overwrites `refusal`: read that first.
    GuildInfo club() {
        const auto info = ask([&](GuildServiceApi& clubs) { return clubs.getGuildInfo(data().activeGuild); });
        return info ? *info : GuildInfo();
    }
    GuildUserData data() {
        const auto membership = speaks([] { return getService<UserServiceApi>().getUser()->guildUserData; });
        return membership ? *membership : GuildUserData();
    }
    std::int64_t gems() {
        return speaks([] { return getService<UserServiceApi>().getCurrency(CurrencyType::Premium); });
    }
    std::string id() { return player().id; }

    std::string refusal;
};

}
