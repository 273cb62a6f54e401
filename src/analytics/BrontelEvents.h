/*
 * Describes telemetry events as structs whose fields register themselves with the event that
 * contains them. Assigning to a field stores the value and sets its bit in the event's wasSet;
 * Serialize later walks the registered fields and writes those whose bit is set. Create an event
 * as a shared pointer, assign its fields and pass it to Queue, which fills, checks and sends it.
 */
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// The events of the publisher's telemetry, with their fields and types.
namespace Tarnwick::BrontelEvents {

class TelemetryEvent;

// Decides only what is logged. An event that lacks a required field is sent without it.
enum class Need { Required, Optional };

// A field of an event, with what the service expects of it. A value that does not fit is logged and sent all the same.
class FieldBase {
public:
    FieldBase(TelemetryEvent& event, int bit, std::string name, std::string member, Need need, std::size_t longest);
    // This also rules out copying. The event keeps the field's address and the field a reference
    // to its event, so neither may be replaced by another object.
    FieldBase& operator=(FieldBase&&) = delete;
    virtual ~FieldBase() = default;
    bool isSet() const;
    std::string json() const;  // "member":value
    // Logs a missing required value or one that is too long, and changes nothing.
    void check() const;

protected:
    using Value = std::variant<std::string, bool, std::int32_t, std::int64_t, double>;
    void set(Value value);
    // Holds an empty string until the first set, whatever the field's type, so ask isSet() before
    // reading it.
    Value value;

private:
    TelemetryEvent& event;
    const int bit;  // its bit in the event's `wasSet`
    // The name appears in log messages, the member is the key in the JSON.
    const std::string name, member;
    const Need need;
    const std::size_t longest;  // letters; 0: any
};

// T has to be one of the types in Value. Only this class's assignment stores a value, so the type
// held by a set field is T.
template <class T>
class Field final : public FieldBase {
public:
    using FieldBase::FieldBase;
    void operator=(T newValue) { set(std::move(newValue)); }
    // An unset number reads as 0 and an unset text as empty. Use isSet() to tell that from a 0
    // that was assigned.
    operator T() const { return isSet() ? std::get<T>(value) : T(); }
};

class TelemetryEvent {
public:
    explicit TelemetryEvent(std::string type) : type(std::move(type)) {}
    // Rules out copies as well, whose list would point to the fields of the first event.
    TelemetryEvent& operator=(TelemetryEvent&&) = delete;
    virtual ~TelemetryEvent() = default;

    std::string Serialize() const;                  // the fields that are set, without braces
    virtual void Fill(std::function<void()> then);  // checks that nothing is missing; `then` may be called later
    // Takes shared ownership because Fill may finish after the caller has let go of the event.
    static void Queue(const std::shared_ptr<TelemetryEvent>& event);
    static bool MaybeQueue(const std::shared_ptr<TelemetryEvent>& event, unsigned queuePercentage);

    const std::string type;
    std::uint64_t wasSet = 0;  // bits of the fields that are set, in the order of their names: `Bits` of each event

private:
    // Lets the constructor of a field enter itself in the list.
    friend class FieldBase;
    // Not owned: these are members of the derived event. Their order is the order in the JSON.
    std::vector<FieldBase*> fields;
};

// Needs an enum Bits in the struct with the same name in it. For GiftAmount it makes a
// Field<std::int32_t> with bit 2, the log name "GiftAmount" and the key "gift_amount", and the
// method IsGiftAmountSet().
#define FIELD(Type, Name, member, need, longest)                                  \
    Field<Type> Name{*this, int(Bits::Name), #Name, member, Need::need, longest}; \
    bool Is##Name##Set() const { return Name.isSet(); }

// Has no fields, so the event type alone carries the message.
struct Tutorial : TelemetryEvent {
    Tutorial() : TelemetryEvent("tutorial") {}
};
struct FacebookLogin : TelemetryEvent {
    enum class Bits { Placement };
    FacebookLogin() : TelemetryEvent("facebook_login") {}
    FIELD(std::string, Placement, "placement", Required, 50)
};
struct InviteFriend : TelemetryEvent {
    enum class Bits { Channel };
    InviteFriend() : TelemetryEvent("invite_friend") {}
    FIELD(std::string, Channel, "channel", Required, 50)
};
struct GiftInteraction : TelemetryEvent {
    // A name's position is its bit: with Action and GiftAmount set, wasSet is 1 + 4 = 5.
    enum class Bits { Action, FriendsCount, GiftAmount, GiftType };
    GiftInteraction() : TelemetryEvent("gift_interaction") {}
    FIELD(std::string, Action, "action", Required, 50)
    FIELD(std::int32_t, FriendsCount, "friends_count", Required, 0)
    FIELD(std::int32_t, GiftAmount, "gift_amount", Required, 0)
    FIELD(std::string, GiftType, "gift_type", Required, 50)
};

// Reports who plays on which device. It fills in the facts about the device itself.
struct ClientInit : TelemetryEvent {
    // These 23 names take the bits 0 to 22 of the 64 in wasSet. A new name in the middle moves the
    // bits after it, which matters to code that reads wasSet by number.
    enum class Bits {
        AdvertisingTrackingEnabled,
        BundleId,
        ClientGameVersion,
        ClientModuleVersion,
        DeviceArchitecture,
        DeviceCompromised,
        DeviceDisplayHeight,
        DeviceDisplayWidth,
        DeviceId,
        DeviceLanguage,
        DeviceName,
        DeviceNrCores,
        DeviceRam,
        DeviceType,
        DisplayName,
        FacebookId,
        FacebookIdForBusiness,
        NotificationId,
        NotificationsEnabled,
        OsVersion,
        PushToken,
        Timezone,
        VendorId
    };
    ClientInit() : TelemetryEvent("client_init") {}
    // Fills only fields that are still unset, so a caller can set a device fact itself beforehand.
    void Fill(std::function<void()> then) override;

    // Declared in the order of the JSON keys, not of Bits: DeviceCompromised has bit 5 but stands
    // near the end, as its key is "user_var".
    FIELD(bool, AdvertisingTrackingEnabled, "advertising_tracking_enabled", Optional, 0)
    FIELD(std::string, BundleId, "bundle_id", Optional, 0)
    FIELD(std::string, ClientGameVersion, "client_game_version", Optional, 0)
    FIELD(std::string, ClientModuleVersion, "client_module_version", Optional, 0)
    FIELD(std::string, DeviceArchitecture, "device_architecture", Optional, 0)
    FIELD(double, DeviceDisplayHeight, "device_display_height", Optional, 0)
    FIELD(double, DeviceDisplayWidth, "device_display_width", Optional, 0)
    FIELD(std::string, DeviceId, "device_id", Optional, 0)
    FIELD(std::string, DeviceLanguage, "device_language", Optional, 0)
    FIELD(std::string, DeviceName, "device_name", Optional, 0)
    FIELD(std::int32_t, DeviceNrCores, "device_nr_cores", Optional, 0)
    FIELD(std::int64_t, DeviceRam, "device_ram", Optional, 0)
    FIELD(std::string, DeviceType, "device_type", Optional, 0)
    FIELD(std::string, DisplayName, "display_name", Optional, 256)
    FIELD(std::string, FacebookId, "facebook_id", Optional, 256)
    FIELD(std::string, FacebookIdForBusiness, "facebook_id_for_business", Optional, 256)
    FIELD(std::string, NotificationId, "notification_id", Optional, 256)
    FIELD(bool, NotificationsEnabled, "notifications_enabled", Optional, 0)
    FIELD(std::string, OsVersion, "os_version", Optional, 0)
    FIELD(std::string, PushToken, "push_token", Optional, 256)
    FIELD(std::string, Timezone, "timezone", Optional, 0)
    FIELD(bool, DeviceCompromised, "user_var", Optional, 0)
    FIELD(std::string, VendorId, "vendor_id", Optional, 0)
};
#undef FIELD

}
