#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/Messages.h"
#include "ui/lists/LazyGeneralItem.h"
#include "ui/lists/QorGeneralScrollSnap.h"

namespace Game {

struct TournamentHubHeaderItemData final : LazyGeneralItemModel {
    TournamentHubHeaderItemData(std::string templateName, std::shared_ptr<const EventMessageItem> message)
        : LazyGeneralItemModel(std::move(templateName)), message(std::move(message)) {}
    std::shared_ptr<const EventMessageItem> message;
};

// A picture that leads to the tournament or challenge of its `linkedId`, or nowhere.
class TournamentHubHeaderItem final : public LazyItemOf<TournamentHubHeaderItemData> {
public:
    void onHeaderItemClick();
    static void describe(Fields<TournamentHubHeaderItem>& f);

private:
    void show(TournamentHubHeaderItemData& banner) override;
    std::shared_ptr<const EventMessageItem> message;
    Ref<WebImage> bannerWebImage;
    Ref<Label> titleLabel;
    Ref<Button> bannerButton;
};

// What the server's messages announce above the lists of the hub, one after the other. Not there without any.
class TournamentHubBanners final : public Component {
public:
    void setChannel(std::string_view newChannel);  // as MessageItem names them

    void created() override;
    static void describe(Fields<TournamentHubBanners>& f);

private:
    void updateBannerItems();
    std::vector<std::shared_ptr<EventMessageItem>> eventMessages;
    std::string channel;
    std::vector<std::string> shown;  // their ids
    Ref<QorGeneralScrollAdapter> list;
    Ref<QorGeneralScrollSnap> snap;
    BlueprintRef banner;
};

}
