/*
 * Shows the player what is due: messages of the day first, then store offers, and separately the
 * news of a lucky shot event. processAllMessages() waits for the messaging service and runs both
 * steps in turn, since whether a window was opened in the first decides how many offers the second
 * may show. Messages and offers are filtered by channel and by the times kept for each message,
 * then wait a limited time for their pictures. A rejected promise tells the caller that the player
 * has left or is being led elsewhere.
 */
#include "features/news/MessagingProcessor.h"

#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/LuckyShotMOTD.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/news/motd/MOTDModalController.h"
#include "features/news/motd/ShownMessages.h"
#include "features/news/service/MessagingCommands.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/Interstitial.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

// What the game itself has to offer. What the host has to say reaches newcomers, too.
bool isOpenToPlayer(QSchoolUnlock feature) { return GolfFTUEManager::knowsAll() && isUnlockedBySchool(feature); }

// Without a channel every message fits.
bool isFor(const MOTDMessageItem& motd, const MessagingProcessor::Channel& channel) {
    return !channel || std::ranges::count(motd.channels, *channel);
}

bool isDue(const MOTDMessageItem& motd, MessagingProcessor::Due due) {
    if (due == MessagingProcessor::Due::Always) return true;
    const auto* state = player().messagingUserStates.get(motd.id);
    // No record, or one without a next time, means nothing holds the message back.
    if (!state || !*state || !(*state)->nextDisplayTime) return true;
    // With neither unlimited views nor a cooldown, a message that has a next time does not come
    // again, however long ago that was.
    const bool comesAgain = motd.unlimitedViews || motd.cooldownInMin > 0;
    return comesAgain && TimeUtil::now() > *(*state)->nextDisplayTime;
}

// A player who comes home again and again has had this one today.
bool wasSeenToday(const MOTDMessageItem& motd) {
    constexpr Duration day = 20h;  // from one evening to the next
    const auto* state = player().messagingUserStates.get(motd.id);
    if (!state || !*state || !(*state)->nextDisplayTime) return false;
    // Taking the cooldown off the next time gives the time of the last showing. With a cooldown of
    // 60 minutes and a next time of 19:00 it was shown at 18:00, and counts as seen until 14:00
    // the next day.
    return TimeUtil::now() < *(*state)->nextDisplayTime - std::chrono::minutes(motd.cooldownInMin) + day;
}

}

// `hasScreen` remembers that a view was given. Later an empty `over` can thus mean that the view
// is gone, or, without `hasScreen`, that there was none from the start.
MessagingProcessor::MessagingProcessor(UIView* over) : over(over), hasScreen(over) {}
MessagingProcessor::~MessagingProcessor() = default;

Promise<> MessagingProcessor::processAllMessages(const std::string& channel) {
    if (!isUnlockedBySchool(QSchoolUnlock::MOTDs)) return Promise<>::resolved();
    auto& messages = getService<MessagingServiceApi>();
    auto wait = [&messages](const AutoPromiseTimer::TimeData& time) {
        // Goes on after `longestWait` even if the service is not ready, so that the caller is not
        // held up forever.
        return messages.isInitialized() || time.elapsedTime > longestWait;
    };
    const auto list = messages.isInitialized() ? Promise<>::resolved() : AutoPromiseTimer::instance()->WaitUntil(wait);
    return list.then(this, [this, channel] { return processMOTDs(channel, Due::OnlyNow); })
        .then(this,
              [this, channel] {
                  // Over a screen this gives 1 or 0: one offer, if no window was opened before and
                  // none was offered today. It must be set before the offers start and after the
                  // messages are through.
                  if (hasScreen) offersLeft = !hasOpened && !hasOffered();
                  return processContextualOffers(channel, Due::OnlyNow);
              })
        .then(this, [] { AssetManager::instance()->unloadUnusedStreamedAssetCache(); });
}

// --- messages of the day

bool MessagingProcessor::canShowMotd(const MOTDMessageItem& motd, const Channel& channel, Due due) const {
    // Messages with an offer are left to offersFor(), so the same one does not appear in both
    // steps.
    if (motd.contextualOffer || !isFor(motd, channel) || isSoldOut(motd.link, "no_show")) return false;
    // Tips wait until the player knows the basics; other messages reach newcomers too.
    if (dynamic_cast<const TipMessageItem*>(&motd) && !GolfFTUEManager::knowsAll()) return false;
    return isDue(motd, due);
}

Promise<> MessagingProcessor::processMOTDs(const Channel& channel, Due due) {
    if (!isUnlockedBySchool(QSchoolUnlock::MOTDs)) return Promise<>::resolved();
    Motds shown = getService<MessagingServiceApi>().getMotds();
    std::erase_if(shown, [&](auto& motd) { return !canShowMotd(*motd, channel, due); });
    return withPictures(shown).then(this, [this](const Motds& ready) {
        if (ready.empty()) return Promise<>::resolved();
        MOTDModalController::LoadData window{.motds = ready};
        // Taken before the window data is moved away on the next line.
        const Promise<> closed = window.dismissPromise;
        return open(motdModal, std::move(window), closed);
    });
}

// The messages whose pictures have come, in the order of their arrival. The window locks touches while it loads.
Promise<MessagingProcessor::Motds> MessagingProcessor::withPictures(const Motds& motds) {
    // Shared with the callbacks, which add to it after this method has returned.
    auto ready = std::make_shared<Motds>();
    std::vector<Promise<>> pictures;
    for (auto& motd : motds) {
        // These need no picture to wait for, so they come before all messages that do.
        if (!motd->webViewURL.empty() || motd->imageURL.empty())
            ready->push_back(motd);
        else
            pictures.push_back(AssetManager::instance()
                                   ->loadTexture(motd->imageURL)
                                   .then(this, [ready, motd](const Texture2D& picture) {
                                       if (picture) ready->push_back(motd);
                                   }));
    }
    if (pictures.empty()) return Promise<Motds>::resolved(*ready);
    // Copied when the wait is over; a picture that arrives later no longer changes the list of the
    // window.
    return inTime(allOf(pictures), longestWait).then(this, [ready] { return *ready; });
}

// --- offers

MessagingProcessor::Motds MessagingProcessor::offersFor(const Channel& channel, Due due) const {
    auto& store = getService<StoreServiceApi>();
    Motds offers = getService<MessagingServiceApi>().getMotds();
    std::erase_if(offers, [&](auto& motd) {
        // The store must know the item and the player must be eligible for it, besides channel and
        // time.
        return !motd->contextualOffer || !isFor(*motd, channel) || !isDue(*motd, due) ||
               !store.getItemDefn(motd->contextualOffer->storeItemId) ||
               !player().store->eligibleForContextualOffer(motd->contextualOffer->storeItemId);
    });
    // Stable, so offers of equal order keep the sequence of getMotds(): orders 2, 1, 1 become 1,
    // 1, 2 with the two ones as they were.
    std::ranges::stable_sort(offers, {}, &MOTDMessageItem::order);
    return offers;
}

bool MessagingProcessor::hasOffered() const {
    return std::ranges::any_of(getService<MessagingServiceApi>().getMotds(),
                               [](auto& motd) { return motd->contextualOffer && wasSeenToday(*motd); });
}

Promise<> MessagingProcessor::processContextualOffers(const Channel& channel, Due due) {
    if (!isOpenToPlayer(QSchoolUnlock::MOTDs)) return Promise<>::resolved();
    std::vector<std::function<Promise<>()>> steps;
    for (auto& motd : offersFor(channel, due))
        steps.push_back([this, motd, channel] { return showOffer(motd, channel); });
    return inSequence(std::move(steps));
}

// An offer that fails, or whose picture does not come, is skipped.
Promise<> MessagingProcessor::showOffer(std::shared_ptr<MOTDMessageItem> motd, const Channel& channel) {
    const auto& item = motd->contextualOffer->interstitialItem;
    // An empty `offersLeft` does not equal 0 and so sets no limit.
    if (!item || offersLeft == 0) return Promise<>::resolved();
    const auto picture = AssetManager::instance()->loadTexture(item->localizedImageUrl());
    return inTime(picture.then([](const Texture2D&) {}), longestWait).then(this, [this, motd, channel, picture] {
        // Still pending means that the time ran out before the picture came.
        return picture.isPending() ? Promise<>::resolved() : openOffer(*motd, channel);
    });
}

// The offer counts as seen when its window shows.
Promise<> MessagingProcessor::openOffer(const MOTDMessageItem& motd, const Channel& channel) {
    // Checked again here, as the player can leave while the picture loads.
    if (hasScreen && !over) return Promise<>::rejected(NonFatalException("The player has left"));
    const auto& item = motd.contextualOffer->interstitialItem;
    const OfferState* state = player().store->offers.get(motd.contextualOffer->storeItemId);
    // The offer ends a fixed time after it entered the store: a start at 10:00 and two hours give
    // 12:00. Without a start the time runs from now.
    if (state && state->durationInStore)
        item->expirationTime = state->storeStartTime.value_or(TimeUtil::now()) + state->durationInStore->duration();
    // Counted before the window opens, so an offer that then fails has used up its turn as well.
    if (offersLeft) --*offersLeft;
    // The id is copied, since `whenShown` may run when `motd` no longer exists.
    OfferOccasion occasion{.screen = over, .whenShown = [id = motd.id] {
                               getService<MessagingServiceApi>().updateMessagingState({id}).catchError(reportFailure);
                           }};
    if (channel) occasion.channel = *channel;
    return processInterstitialItem(item, occasion)
        .catchError(this,
                    [this](const Failure& failure) {
                        // If the view is gone or hidden, the failure is passed on. Otherwise it is
                        // reported and counts as "not redirected", so the chain can go on.
                        if (hasScreen && (!over || !over->isShowing)) return Promise<bool>::rejected(failure);
                        reportFailure(failure);
                        return Promise<bool>::resolved(false);
                    })
        .then(this, [](bool beingRedirected) {
            // Rejects the promise, so that what waits for it does not carry on as if the offer had
            // simply been closed.
            if (beingRedirected) throw NonFatalException("Being redirected");
        });
}

// --- the lucky shot

// Whether there is an event with free shots that the player has not heard of, on a day that has no other message.
bool MessagingProcessor::isLuckyShotNews() const {
    auto& luckyShot = getService<LuckyShotServiceApi>();
    const auto event = luckyShot.getCurrentLuckyShotEventData();
    if (!isOpenToPlayer(QSchoolUnlock::LuckyShot) || !event || !luckyShot.isLuckyShotActive()) return false;
    const User& user = player();
    // Without free shots there is nothing to announce, and the day of joining stays free of this
    // message.
    if (user.luckyShotUserData->freeShotsRemaining == 0 || daysSinceJoining(user, TimeUtil::now()) == 0) return false;
    // Each event is announced once, known by its sequence number.
    if (user.clientSettings->sequenceNumberOfLastLuckyShotMOTDShown == event->config.sequenceNumber) return false;
    return std::ranges::none_of(getService<MessagingServiceApi>().getMotds(), [this](auto& motd) {
        // The empty channel asks about messages of all channels. Offers do not stand in the way:
        // canShowMotd() refuses them and the second half leaves them out.
        return canShowMotd(*motd, {}, Due::OnlyNow) || (!motd->contextualOffer && wasSeenToday(*motd));
    });
}

Promise<> MessagingProcessor::processLuckyShotMOTD() {
    if (!isLuckyShotNews()) return Promise<>::resolved();
    // Kept from before the window opens, so the number stored at the end is that of the announced
    // event even if another is pushed meanwhile.
    const int event = getService<LuckyShotServiceApi>().getCurrentLuckyShotEventData()->config.sequenceNumber;
    LuckyShotMOTDLoadData window{.description = translate("luckyShot", "motd.desc"),
                                 .buttonText = translate("luckyShot", "motd.button")};
    const Promise<bool> plays = window.dismissPromise;
    // Stored when the window closes, whether the player wants to play or not.
    auto wasSeen = detached([event](bool) {
        player().clientSettings->sequenceNumberOfLastLuckyShotMOTDShown = event;
        getService<UserServiceApi>().updateClientSettings(player().clientSettings);
    });
    plays.then(std::move(wasSeen));
    // open() needs a promise without a value, so this one follows `plays`. It may already be
    // resolved by a failed load, hence resolveIfPending().
    const Promise<> closed("lucky shot message");
    plays.then(detached([closed](bool) { closed.resolveIfPending(); }));
    return open(luckyShotMotd, std::move(window), closed).then(this, [plays] {
        // After a failed load `closed` can be resolved without an answer in `plays`, so that is
        // checked before the value is read.
        if (plays.isResolved() && plays.value())
            throw NonFatalException("being redirected, will launch Lucky Shot Mode");
    });
}

// --- windows

// A window that cannot be opened counts as closed.
template <class Data>
Promise<> MessagingProcessor::open(const Window<Data>& window, Data data, const Promise<>& closed) {
    if (hasScreen && !over) return Promise<>::rejected(NonFatalException("The player has left"));
    // Set before loading, so even a window that fails to open keeps processAllMessages() from
    // adding an offer over a screen.
    hasOpened = true;
    if (over) return openOver(*over, window, std::move(data));
    // Without a view nothing else would end the wait if loading fails, as `closed` otherwise
    // depends on the window being dismissed.
    loadWindow(window, std::move(data)).catchError(detached([closed](const Failure&) { closed.resolveIfPending(); }));
    return closed;
}

}
