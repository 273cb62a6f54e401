#pragma once
#include "core/AnalyticsParameters.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

struct User;
struct UserSummary;

// Something that a player did. All destinations get the same object: what one of them adds, the next ones send too.
struct AnalyticsEvent {
    using Player = std::shared_ptr<const User>;

    AnalyticsEvent(Player user, std::string eventName, const AnalyticsParameters& additionalParameters = {});
    virtual ~AnalyticsEvent() = default;

    std::string eventName;
    Player user;                     // may come only when it is sent
    AnalyticsParameters parameters;  // none is null
    Instant eventTime;               // by the server's clock

    // What is there already stays: who told the event knew more than what is added to all.
    void addIfMissing(const std::string& key, const AnalyticsValue& value);
    void addIfMissing(const AnalyticsParameters& addThis);
    // None when it is missing, and when it is of another kind: bool, int32_t, int64_t, float, double or string.
    template <class T>
    std::optional<T> getValue(const std::string& parameterKey) const {
        const AnalyticsValue* value = parameters.get(parameterKey);
        const T* held = value ? value->as<T>() : nullptr;
        return held ? std::optional(*held) : std::nullopt;
    }
    // Who played, on what, and what he had; in a profile also how far he has come.
    virtual void updateUserInfo();

    std::string getSimpleString() const;  // "login @ 2026-03-05T07:09:11 --> [WHAT=boot][TROPHIES=12]"
};

struct GeneralAnalyticsEvent : AnalyticsEvent {
    using AnalyticsEvent::AnalyticsEvent;
};

struct SpendAnalyticsEvent : AnalyticsEvent {
    SpendAnalyticsEvent(Player user, float spendValue, const AnalyticsParameters& parameters);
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

std::string parameterText(const AnalyticsParameters& parameters);  // "[WHAT=boot][TROPHIES=12]"

}
