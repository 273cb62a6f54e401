/*
 * Reports to the server, through the connection service, the push token of this device and the
 * kind of notification that was tapped. Both commands have an empty result, so each method makes
 * up the value that its promise resolves with. Neither handles a failure; that is left to the
 * caller.
 */
#pragma once
#include <string>

#include "core/services/ServiceLocator.h"
#include "engine/async/Promise.h"
#include "models/GameNotification.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// The server's side of push messages for this device.
class NotificationServiceApi {
public:
    virtual ~NotificationServiceApi() = default;
    virtual Promise<NotificationType> clickedNotification(NotificationType type) = 0;  // resolves with the same type
    virtual Promise<bool> registerForNotifications(const std::string& id) = 0;         // the device's push token
};

struct RegisterForNotificationsCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string id, platform = "android";  // the same for every device
        static void describe(auto& f) { f("id", &Params::id), f("platform", &Params::platform); }
    };
    using Result = Empty;
};

struct ClickedNotificationCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        NotificationType clickedType{};
        static void describe(auto& f) { f("clickedType", &Params::clickedType); }
    };
    using Result = Empty;
};

class NotificationService final : public NotificationServiceApi {
public:
    Promise<NotificationType> clickedNotification(NotificationType type) override {
        // `type` is captured by value, because the answer comes after this call has returned and
        // brings nothing that could be passed on.
        return getService<ConnectionServiceApi>().runCommand<ClickedNotificationCommand>({type}).then(
            detached([type] { return type; }));
    }
    Promise<bool> registerForNotifications(const std::string& id) override {
        // The braces fill only `id`, so `platform` keeps its default. The promise resolves with
        // nothing but true: a failure does not arrive as false.
        return getService<ConnectionServiceApi>().runCommand<RegisterForNotificationsCommand>({id}).then(
            [] { return true; });
    }
};

}
