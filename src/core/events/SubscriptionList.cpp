#include "core/events/SubscriptionList.h"

namespace Game {

static const ComponentClass<SubscriptionNotifier> subscriptionNotifierClass(
    "Qorvane.Core.CorePubSub.SubscriptionNotifier");

// One that throws leaves the frame; those behind it stay queued for the next.
void SubscriptionNotifier::update() {
    while (!pendingNotificationActions.empty()) {
        auto notification = std::move(pendingNotificationActions.front());
        pendingNotificationActions.pop_front();
        notification();
    }
}

}
