#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"

namespace Game {

// What a notification is opened with; special ones derive from it.
struct NotificationLoadData {
    std::optional<std::string> title, message;
    float delaySeconds = 0;    // of real time, before it comes
    float showForSeconds = 0;  // of game time, once it is there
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

// A few words in passing. Opened with UIManager::showNotification, it leaves by itself.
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

}
