#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/Messages.h"
#include "ui/lists/QorGeneralScrollSnap.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

struct EventBannerData final : LazyGeneralItemModel {
    EventBannerData(std::string templateName, std::shared_ptr<const EventMessageItem> message)
        : LazyGeneralItemModel(std::move(templateName)), message(std::move(message)) {}
    std::shared_ptr<const EventMessageItem> message;
};

// A picture that leads to what its `linkedId` names, such as a tournament, or nowhere.
class EventBanner final : public LazyItemOf<EventBannerData> {
public:
    void onHeaderItemClick();
    static void describe(Fields<EventBanner>& f);

private:
    void show(EventBannerData& banner) override;
    std::shared_ptr<const EventMessageItem> message;
    Ref<WebImage> bannerWebImage;
    Ref<Label> titleLabel;
    Ref<Button> bannerButton;
};

// Whether an event is the one that is named, or one of the series with that name: "cup-12" is of "cup", "royale-12.1" of
// "royale".
bool isEventOf(std::string_view eventId, std::string_view name);

// Shows above a list of events what the server's messages announce, one after the other. Hidden when there is nothing.
//     Components/EventBanners banners  size=984,200
class EventBanners final : public Component {
public:
    std::function<void(const EventMessageItem&)> open;    // where a tap leads
    std::function<bool(const EventMessageItem&)> isLeft;  // whether what it names is still there; none: always
    void setChannel(std::string_view newChannel);         // the name of a channel, as in MessageItem
    void updateBannerItems();                             // also when `isLeft` may say something else

    void created() override;
    static void describe(Fields<EventBanners>& f);

private:
    std::vector<std::shared_ptr<EventMessageItem>> eventMessages;
    std::string channel;
    std::vector<std::string> shown;  // their ids
    Ref<QorGeneralScrollAdapter> list;
    Ref<QorGeneralScrollSnap> snap;
    BlueprintRef banner;
};

}
