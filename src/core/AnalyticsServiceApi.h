#pragma once
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// A value that is sent with an analytics event. Unlike JSON it keeps 32-bit and 64-bit numbers apart, because the
// receivers do so too. What touches the variant stands in the .cpp file: it is slow to compile.
class AnalyticsValue {
public:
    AnalyticsValue();  // no value: it is not sent
    AnalyticsValue(const AnalyticsValue&);
    AnalyticsValue(AnalyticsValue&&) noexcept;
    AnalyticsValue& operator=(const AnalyticsValue&);
    AnalyticsValue& operator=(AnalyticsValue&&) noexcept;
    ~AnalyticsValue();
    AnalyticsValue(std::nullptr_t) : AnalyticsValue() {}
    AnalyticsValue(bool value);
    AnalyticsValue(std::int32_t number);
    AnalyticsValue(std::int64_t number);
    // Only signed types of 64 bits make a 64-bit value. The size of a list counts as an ordinary number.
    template <std::integral T>
    AnalyticsValue(T number)
        : AnalyticsValue(std::conditional_t<std::is_same_v<T, long long>, std::int64_t, std::int32_t>(number)) {}
    AnalyticsValue(float number);
    AnalyticsValue(double number);
    AnalyticsValue(std::string text);
    AnalyticsValue(std::string_view text);
    AnalyticsValue(const char* text);
    AnalyticsValue(const Json& json);  // lists and objects are stored as text

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    // T is bool, int32_t, int64_t, float, double or string. None if the value has another type.
    template <class T>
    const T* as() const {
        return std::get_if<T>(&value);
    }
    std::string asText() const;  // for any type: "true", "12", "0.5"
    Json toJson() const;
    friend bool operator==(const AnalyticsValue& a, const AnalyticsValue& b);

private:
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string> value;
};

// The parameters of an event, in the order in which they were added.
struct AnalyticsParameters : OrderedMap<std::string, AnalyticsValue> {
    using OrderedMap::OrderedMap;
    AnalyticsParameters() = default;
    AnalyticsParameters(const Json::Object& parameters);
    Json::Object toJson() const;
};

struct AnalyticsEvent;
struct User;
struct UserSummary;

// Takes the analytics events of all features. None of these methods ever throws into the calling code.
class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;
    // These add the current player to the event.
    virtual void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& parameters) = 0;
    virtual void postSpendEventWithDefaultUser(float /*dollars*/, const AnalyticsParameters&) {}
    virtual void postAdEventWithDefaultUser(const std::string& /*name*/, double /*amount*/,
                                            const std::string& /*currency*/) {}

    virtual void postAnalyticsEvent(const std::shared_ptr<AnalyticsEvent>&) {}
    // Call these when facts about a player have changed.
    virtual void postUserProfileUpdate(const std::shared_ptr<const User>&) {}
    virtual void postUserSummaryUpdate(const std::shared_ptr<const User>&, const UserSummary&) {}
    virtual void flush() {}  // sends the events that still wait for their services
};

namespace AnalyticsUtils {

// None during start-up and soft restarts.
AnalyticsServiceApi* getAnalyticsService();

// The usual way to post an event. It does nothing if there is no service, and never throws:
//     AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
void post(const std::string& name, const AnalyticsParameters& parameters = {});
// Sends waiting events. Call it at a moment when a longer frame disturbs nobody.
void flushAnalytics();

}

}
