/*
 * Turns the server's event messages into a row of banners for one channel. MessagingUpdatedEvent
 * or a new channel leads to updateBannerItems(), which filters the messages, hides the node if
 * none remain and refills the list when the selection has changed. A tapped banner finds the
 * EventBanners above it and passes its message to `open`.
 */
#include "features/news/EventBanners.h"

#include <algorithm>

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/PlainText.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/service/MessagingCommands.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

static const ComponentClass<EventBanner> eventBannerClass("EventBanner");
static const ComponentClass<EventBanners> eventBannersClass("EventBanners");

void EventBanner::describe(Fields<EventBanner>& f) {
    f("bannerWebImage", &EventBanner::bannerWebImage);
    f("titleLabel", &EventBanner::titleLabel);
    f("bannerButton", &EventBanner::bannerButton);
    f.method("onHeaderItemClick", &EventBanner::onHeaderItemClick);
}

void EventBanner::show(EventBannerData& data) {
    message = data.message;
    titleLabel->setText(message->localizedHeader());
    // The default image covers the time until the picture from the address is there.
    bannerWebImage->setToDefaultImage();
    bannerWebImage->setImageUrl(message->imageURL).ifPossible();
    bannerButton->setInteractable(message->linkedId != leadsNowhere);
}

void EventBanner::onHeaderItemClick() {
    const auto* all = node().findAbove<EventBanners>();
    if (all && all->open) all->open(*message);
}

bool isEventOf(std::string_view eventId, std::string_view name) {
    if (!eventId.starts_with(name)) return false;
    const std::string_view rest = eventId.substr(name.size());
    // Reads the number between the dash and a dot, if there is one: "royale-12.1" leaves "-12.1",
    // the dot is at 3, so two characters are read, "12". "cupid" is not of "cup", as its rest has
    // no dash.
    return rest.empty() || (rest.starts_with('-') && readNumber<int>(rest.substr(1, rest.find('.') - 1)));
}

void EventBanners::describe(Fields<EventBanners>& f) {
    f("list", &EventBanners::list), f("snap", &EventBanners::snap), f("banner", &EventBanners::banner);
}

void EventBanners::created() {
    hear<MessagingUpdatedEvent>(this, [this](const MessagingUpdatedEvent& event) {
        eventMessages = event.all<EventMessageItem>();
        updateBannerItems();
    });
}

void EventBanners::setChannel(std::string_view newChannel) {
    channel = newChannel;
    updateBannerItems();
}

void EventBanners::updateBannerItems() {
    std::vector<std::shared_ptr<SimpleBaseModel>> banners;
    std::vector<std::string> ids;
    for (const auto& message : eventMessages) {
        if (message->imageURL.empty() || !std::ranges::count(message->channels, channel)) continue;
        // Messages that lead nowhere have nothing that could be over, so `isLeft` is not asked.
        if (message->linkedId != leadsNowhere && isLeft && !isLeft(*message)) continue;
        banners.push_back(std::make_shared<EventBannerData>(banner->name(), message));
        // With the version in it, a changed message counts as new: "a" goes from "a1" to "a2" and
        // the list is refilled.
        ids.push_back(message->id + std::to_string(message->updateVersion));
    }
    node().setActive(!banners.empty());
    // The same banners in the same order leave the list and its scrolling undisturbed.
    if (ids == shown) return;
    shown = ids;
    list->data.ResetItems(std::move(banners));
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // 0: players turn them by hand
    const int seconds = int(numberSetting(gameData, "bannerAutoScrollDuration", 10.0f, 0.0f));
    // A single banner has no next one to turn to.
    if (seconds > 0 && ids.size() > 1)
        snap->StartAutoScroll(AutoScrollType::INCREMENT, seconds);
    else
        snap->PauseAutoScroll();
}

}
