#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// The data that a notification is opened with; special notifications derive from it.
struct NotificationLoadData {
    std::optional<std::string> title, message;
    float delaySeconds = 0;    // seconds of real time before it comes
    float showForSeconds = 0;  // seconds of game time that it stays
    std::optional<Promise<>> hidePromise;

    NotificationLoadData() = default;
    NotificationLoadData(std::optional<std::string> title, std::optional<std::string> message, float delaySeconds,
                         float showForSeconds)
        : title(std::move(title)),
          message(std::move(message)),
          delaySeconds(delaySeconds),
          showForSeconds(showForSeconds) {}
    virtual ~NotificationLoadData() = default;
};

// A short message that leaves by itself. Opened with UIManager::showNotification.
class NotificationController : public UIScreen {
public:
    using LoadData = NotificationLoadData;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void dismiss() override;  // only while it is shown
    void afterUnload() override;
    void closed() override;
    static void describe(Fields<NotificationController>& f);

protected:
    std::shared_ptr<LoadData> modalData;

private:
    Routine beginLoadLater(ViewPromise loadPromise, ViewData data, ViewData restoreState);
    Routine dismissAfterTimeout();
    void cleanup();

    Ref<Label> titleText, messageText;
    RoutineId showForStepper = 0;
};
inline constexpr Window<NotificationLoadData> notificationModal{"Blueprints/Modals/Notification",
                                                                LayerType::Notification};

// Shows a short message, which leaves by itself after two seconds. Resolves when it has hidden.
Promise<> showNotice(const std::string& message, std::optional<std::string> title = {});

}
