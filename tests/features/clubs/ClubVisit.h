#pragma once
#include "PassTime.h"
#include "account/UserServiceApi.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/service/ClubNotices.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

namespace Game {

// Somebody with the services of clubs and chats alone, on a clock driven by hand.
//     ClubVisit ada("Ada", monday), bob("Bob", ada);
//     const std::string club = ada.found("Quiet Putters");
struct ClubVisit : LocalGame {
    ClubVisit(const std::string& who, Instant when, GameServer* server = nullptr) : LocalGame({.server = server}) {
        passTimeUntil(*clock, when);
        begin(who);
    }
    ClubVisit(const std::string& who, LocalGame& with) : LocalGame({.with = &with}) { begin(who); }

    void begin(const std::string& who) {
        signInAs(who);
        speaks([] { getService<GameDataServiceApi>().getGlobalGameData(false); });
        speaks([] { getService<UserServiceApi>().loginUser({}); });
        run(1);
        speaks([] { getService<UserServiceApi>().finalizeLogin(); });
        run(0.2);
    }

    // What a service answers, after some seconds at most. A refusal is kept in `refusal`.
    template <class F>
    auto ask(F question) {
        auto answer = speaks([&] { return question(getService<GuildServiceApi>()); });
        runUntil([&] { return !answer.isPending(); }, 10);
        refusal.clear();
        if (answer.isRejected()) {
            const auto* said = answer.failure().template as<ServiceApiException>();
            refusal = said ? said->errorCode : answer.failure().message();
            answer
                .catchError(&listener,
                            [](const Failure&) -> typename decltype(answer)::Value { throw NonFatalException(""); })
                .ifPossible();
        }
        using Value = typename decltype(answer)::Value;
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
        asServer([](ServerCall& call) {
            Reward gems;
            gems.things.premium = 100;
            giveReward(call, gems);
        });
        GuildSettings settings{.name = name, .joinMode = joinMode, .minimumJoinDivisionId = 1};
        return ask([&](GuildServiceApi& clubs) { return clubs.createGuild(settings); });
    }
    GuildInfo club() {
        const auto info = ask([&](GuildServiceApi& clubs) { return clubs.getGuildInfo(data().activeGuild); });
        return info ? *info : GuildInfo();
    }
    GuildUserData data() {
        const auto his = speaks([] { return getService<UserServiceApi>().getUser()->guildUserData; });
        return his ? *his : GuildUserData();
    }
    std::int64_t gems() {
        return speaks([] { return getService<UserServiceApi>().getCurrency(CurrencyType::Premium); });
    }
    std::string id() { return player().id; }

    // "Ada:hello +Bob " with what is a notice in front.
    std::string heard;
    std::shared_ptr<ChatChannelSubscription> enterChat(const std::string& channel) {
        return speaks([&] {
            auto subscription = std::make_shared<ChatChannelSubscription>(channel);
            subscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& messages) {
                heard.clear();
                for (auto& message : messages) {
                    auto* text = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get());
                    const auto* item = message.inGameChatItem();
                    if (text)
                        heard += message.sender.name + ":" + text->text + " ";
                    else if (dynamic_cast<const GuildUserKickedChatItem*>(item))
                        heard += "-" + message.sender.name + " ";
                    else if (dynamic_cast<const ClubNotice*>(item))
                        heard += "+" + message.sender.name + " ";
                }
            };
            getService<ChatServiceApi>().registerSubscription(subscription);
            return subscription;
        });
    }
    void say(const std::shared_ptr<ChatChannelSubscription>& where, const std::string& text) {
        speaks([&] { getService<ChatServiceApi>().sendMessage(where, ChatMessage(text)).ifPossible(); });
        run(0.5);
    }

    std::string refusal;
};

}
