/*
 * Shows message banners above the hub's lists and handles taps on them. Each MessagingUpdatedEvent
 * replaces the stored messages, and setChannel chooses which of them apply; both lead to
 * updateBannerItems, which refills the scroll list only when the banners have changed. Each item
 * shows one message, and a tap on it leads to a challenge or, through the hub screen above the
 * item, to a tournament.
 */
#include "features/tournaments/hub/TournamentHubBanners.h"

#include <algorithm>

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/news/MessagingServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/challenge/OpenChallenge.h"
#include "features/tournaments/hub/TournamentHubScreenController.h"
#include "models/GameDataServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentHubHeaderItem> tournamentHubHeaderItemClass("TournamentHubHeaderItem");
static const ComponentClass<TournamentHubBanners> tournamentHubBannersClass("TournamentHubBanners");

static constexpr const char* leadsNowhere = "NONE";

// --- one of them

void TournamentHubHeaderItem::describe(Fields<TournamentHubHeaderItem>& f) {
    f("bannerWebImage", &TournamentHubHeaderItem::bannerWebImage);
    f("titleLabel", &TournamentHubHeaderItem::titleLabel);
    f("bannerButton", &TournamentHubHeaderItem::bannerButton);
    f.method("onHeaderItemClick", &TournamentHubHeaderItem::onHeaderItemClick);
}

void TournamentHubHeaderItem::show(TournamentHubHeaderItemData& data) {
    message = data.message;
    titleLabel->setText(message->localizedHeader());
    // Clears the picture of any message shown before, since the new one is still to be loaded.
    bannerWebImage->setToDefaultImage();
    bannerWebImage->setImageUrl(message->imageURL).ifPossible();
    bannerButton->setInteractable(message->linkedId != leadsNowhere);
}

void TournamentHubHeaderItem::onHeaderItemClick() {
    const auto alert = [](const char* key) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("tournaments", key));
    };
    // On the VIP channel, linkedId is looked up among the unlocked challenges; otherwise the hub
    // screen tries it as a tournament. An id that leads to neither ends in an alert.
    if (std::ranges::count(message->channels, MessageItem::channel_tournament_hub_vip)) {
        // The id is copied, as the item may show another message by the time the challenges
        // arrive.
        getService<ChallengeServiceApi>().getUnlockedChallenges().then(
            this, [id = message->linkedId, alert](const auto& all) {
                const auto* challenge = all->get(id);
                if (!challenge) return alert("hub-inactive-challenge-body");
                openChallenge(*challenge).catchError(tellFailure);
            });
        return;
    }
    if (!node().findAbove<TournamentHubScreenController>()->openTournamentOf(message->linkedId))
        alert("hub-inactive-body");
}

// --- all of them

void TournamentHubBanners::describe(Fields<TournamentHubBanners>& f) {
    f("list", &TournamentHubBanners::list), f("snap", &TournamentHubBanners::snap);
    f("banner", &TournamentHubBanners::banner);
}

void TournamentHubBanners::created() {
    hear<MessagingUpdatedEvent>(this, [this](const MessagingUpdatedEvent& event) {
        eventMessages = event.all<EventMessageItem>();
        updateBannerItems();
    });
}

void TournamentHubBanners::setChannel(std::string_view newChannel) {
    channel = newChannel;
    updateBannerItems();
}

void TournamentHubBanners::updateBannerItems() {
    std::vector<std::shared_ptr<SimpleBaseModel>> banners;
    std::vector<std::string> ids;
    for (const auto& message : eventMessages) {
        if (message->imageURL.empty() || !std::ranges::count(message->channels, channel)) continue;
        banners.push_back(std::make_shared<TournamentHubHeaderItemData>(banner->name(), message));
        // The version is part of the key, so a message that changes under the same id still
        // refreshes the list: id "a" at version 2 gives "a2".
        ids.push_back(message->id + std::to_string(message->updateVersion));
    }
    node().setActive(!banners.empty());
    // The same banners in the same order leave both the list and its auto-scroll untouched.
    if (ids == shown) return;
    shown = ids;
    list->data.ResetItems(std::move(banners));
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto setting = gameData ? gameData->getSetting("bannerAutoScrollDuration") : std::nullopt;
    // Without the setting the interval is 10 seconds. The cast drops fractions, so "0.5" becomes 0
    // and stops the auto-scroll, as does text that is not a number.
    const int seconds = int(readNumber<float>(setting.value_or("10")).value_or(0));  // 0: only by hand
    if (seconds > 0 && ids.size() > 1)
        snap->StartAutoScroll(AutoScrollType::INCREMENT, seconds);
    else
        snap->PauseAutoScroll();
}

}
