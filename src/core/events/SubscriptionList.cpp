#include "core/events/SubscriptionList.h"

namespace Game {

static const ComponentClass<SubscriptionNotifier> subscriptionNotifierClass(
    "Qorvane.Core.CorePubSub.SubscriptionNotifier");

// A notification that throws ends this frame's turn. Those behind it stay queued for the next frame.
void SubscriptionNotifier::update() {
    while (!pendingNotificationActions.empty()) {
        auto notification = std::move(pendingNotificationActions.front());
        pendingNotificationActions.pop_front();
        notification();
    }
}

}
