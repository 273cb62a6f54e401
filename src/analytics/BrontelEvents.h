#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// The events that the publisher's telemetry knows, each with its fields and their types.
namespace Tarnwick::BrontelEvents {

class TelemetryEvent;

enum class Need { Required, Optional };

// What the service expects of a field stands here; what it gets all the same is told to the log, and sent.
class FieldBase {
public:
    FieldBase(TelemetryEvent& event, std::string name, std::string member, Need need, std::size_t longest);
    FieldBase(const FieldBase&) = delete;
    virtual ~FieldBase() = default;
    bool isSet() const { return wasSet; }
    std::string json() const;  // "member":value
    void check() const;

protected:
    void set(std::variant<std::string, bool, std::int32_t, std::int64_t, double> value);

private:
    const std::string name, member;
    const Need need;
    const std::size_t longest;  // letters; 0: any
    bool wasSet = false;
    std::variant<std::string, bool, std::int32_t, std::int64_t, double> value;
};

template <class T>
class Field final : public FieldBase {
public:
    using FieldBase::FieldBase;
    void operator=(T newValue) { set(std::move(newValue)); }
};

class TelemetryEvent {
public:
    explicit TelemetryEvent(std::string type) : type(std::move(type)) {}
    TelemetryEvent(const TelemetryEvent&) = delete;
    virtual ~TelemetryEvent() = default;

    std::string Serialize() const;  // the fields that are set, without braces
    virtual void Fill(std::function<void()> then);  // looks whether all is there; `then` may come later
    static void Queue(const std::shared_ptr<TelemetryEvent>& event);
    static bool MaybeQueue(const std::shared_ptr<TelemetryEvent>& event, unsigned queuePercentage);

    const std::string type;

private:
    friend class FieldBase;
    std::vector<FieldBase*> fields;
};

struct Tutorial : TelemetryEvent {
    Tutorial() : TelemetryEvent("tutorial") {}
};
struct FacebookLogin : TelemetryEvent {
    FacebookLogin() : TelemetryEvent("facebook_login") {}
    Field<std::string> Placement{*this, "Placement", "placement", Need::Required, 50};
};
struct InviteFriend : TelemetryEvent {
    InviteFriend() : TelemetryEvent("invite_friend") {}
    Field<std::string> Channel{*this, "Channel", "channel", Need::Required, 50};
};
struct GiftInteraction : TelemetryEvent {
    GiftInteraction() : TelemetryEvent("gift_interaction") {}
    Field<std::string> Action{*this, "Action", "action", Need::Required, 50};
    Field<std::int32_t> FriendsCount{*this, "FriendsCount", "friends_count", Need::Required, 0};
    Field<std::int32_t> GiftAmount{*this, "GiftAmount", "gift_amount", Need::Required, 0};
    Field<std::string> GiftType{*this, "GiftType", "gift_type", Need::Required, 50};
};

// Who plays, and on what. It fills in the device itself.
struct ClientInit : TelemetryEvent {
    ClientInit() : TelemetryEvent("client_init") {}
    void Fill(std::function<void()> then) override;

#define FIELD(Type, Name, member, longest) Field<Type> Name{*this, #Name, member, Need::Optional, longest}
    FIELD(bool, AdvertisingTrackingEnabled, "advertising_tracking_enabled", 0);
    FIELD(std::string, BundleId, "bundle_id", 0);
    FIELD(std::string, ClientGameVersion, "client_game_version", 0);
    FIELD(std::string, ClientModuleVersion, "client_module_version", 0);
    FIELD(std::string, DeviceArchitecture, "device_architecture", 0);
    FIELD(double, DeviceDisplayHeight, "device_display_height", 0);
    FIELD(double, DeviceDisplayWidth, "device_display_width", 0);
    FIELD(std::string, DeviceId, "device_id", 0);
    FIELD(std::string, DeviceLanguage, "device_language", 0);
    FIELD(std::string, DeviceName, "device_name", 0);
    FIELD(std::int32_t, DeviceNrCores, "device_nr_cores", 0);
    FIELD(std::int64_t, DeviceRam, "device_ram", 0);
    FIELD(std::string, DeviceType, "device_type", 0);
    FIELD(std::string, DisplayName, "display_name", 256);
    FIELD(std::string, FacebookId, "facebook_id", 256);
    FIELD(std::string, FacebookIdForBusiness, "facebook_id_for_business", 256);
    FIELD(std::string, NotificationId, "notification_id", 256);
    FIELD(bool, NotificationsEnabled, "notifications_enabled", 0);
    FIELD(std::string, OsVersion, "os_version", 0);
    FIELD(std::string, PushToken, "push_token", 256);
    FIELD(std::string, Timezone, "timezone", 0);
    FIELD(bool, DeviceCompromised, "user_var", 0);
    FIELD(std::string, VendorId, "vendor_id", 0);
#undef FIELD
};

}
