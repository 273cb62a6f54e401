#pragma once
#include "engine/describe/Json.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

struct User;
struct UserSummary;

// Something that a player did. All destinations get the same object: what one of them adds, the next ones send too.
struct AnalyticsEvent {
    using Player = std::shared_ptr<const User>;

    AnalyticsEvent(Player user, std::string eventName, const Json::Object& additionalParameters = {});
    virtual ~AnalyticsEvent() = default;

    std::string eventName;
    Player user;              // may come only when it is sent
    Json::Object parameters;  // in the order in which they came, and none is null
    Instant eventTime;        // by the server's clock

    // What is there already stays: who told the event knew more than what is added to all.
    void addIfMissing(const std::string& key, const Json& value);
    void addIfMissing(const Json::Object& addThis);
    // Who played, on what, and what he had; in a profile also how far he has come.
    virtual void updateUserInfo();

    std::string getSimpleString() const;  // "login @ 2026-03-05T07:09:11 --> [WHAT=boot][TROPHIES=12]"
};

struct GeneralAnalyticsEvent : AnalyticsEvent {
    using AnalyticsEvent::AnalyticsEvent;
};

struct SpendAnalyticsEvent : AnalyticsEvent {
    SpendAnalyticsEvent(Player user, float spendValue, const Json::Object& parameters);
    float spendValue;  // dollars
};

struct AdAnalyticsEvent : AnalyticsEvent {
    AdAnalyticsEvent(Player user, std::string eventName, double amount, std::string currency);
    double amount;  // that a film has earned
    std::string currency;
};

// Not an event that anybody posts: what is known of a player, for those who keep a profile of him.
struct UserUpdateEvent : AnalyticsEvent {
    explicit UserUpdateEvent(Player user);
    void updateUserInfo() override;
    void updateUserSummaryInfo(const UserSummary& userSummary);
};

std::string parameterText(const Json::Object& parameters);  // "[WHAT=boot][TROPHIES=12]"

}
