#pragma once
#include "core/AnalyticsServiceApi.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

struct User;
struct UserSummary;

// An event in the game that is reported to analytics. All providers get the same object, so a parameter that one of
// them adds is also sent by those after it.
struct AnalyticsEvent {
    using Player = std::shared_ptr<const User>;

    AnalyticsEvent(Player user, std::string eventName, const AnalyticsParameters& additionalParameters = {});
    virtual ~AnalyticsEvent() = default;

    std::string eventName;
    Player user;                     // may be set only when it is sent
    AnalyticsParameters parameters;  // an empty value is null
    Instant eventTime;               // by the server's clock

    // Keeps a value that is already there, because the code that posted the event knew more than what is added to all
    // events.
    void addIfMissing(const std::string& key, const AnalyticsValue& value);
    void addIfMissing(const AnalyticsParameters& addThis);
    // None if the value is missing or has another type. Possible types are bool, int32_t, int64_t, float, double and
    // string.
    template <class T>
    std::optional<T> getValue(const std::string& parameterKey) const {
        const AnalyticsValue* value = parameters.get(parameterKey);
        const T* held = value ? value->as<T>() : nullptr;
        return held ? std::optional(*held) : std::nullopt;
    }
    // Adds who played, on which device, and what they had. For a profile it also adds how far the player has come.
    virtual void updateUserInfo();

    std::string getSimpleString() const;  // "login @ 2026-03-05T07:09:11 --> [WHAT=boot][TROPHIES=12]"

protected:
    void addUser(const char* sessionKey);
};

struct GeneralAnalyticsEvent : AnalyticsEvent {
    using AnalyticsEvent::AnalyticsEvent;
};

struct SpendAnalyticsEvent : AnalyticsEvent {
    SpendAnalyticsEvent(Player user, float spendValue, const AnalyticsParameters& parameters);
    float spendValue;  // in dollars
};

struct AdAnalyticsEvent : AnalyticsEvent {
    AdAnalyticsEvent(Player user, std::string eventName, double amount, std::string currency);
    double amount;  // what the ad has earned
    std::string currency;
};

// Not a real event: the facts about a player, for providers that keep player profiles.
struct UserUpdateEvent : AnalyticsEvent {
    explicit UserUpdateEvent(Player user);
    void updateUserInfo() override;
    void updateUserSummaryInfo(const UserSummary& userSummary);
};

std::string parameterText(const AnalyticsParameters& parameters);  // "[WHAT=boot][TROPHIES=12]"

}
