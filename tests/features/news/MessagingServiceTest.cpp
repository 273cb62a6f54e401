/*
 * Tests the news and letters of a player against a game server in the same process, without any
 * windows. Calls return promises and pushes arrive later, so `run` has to pass time before an
 * answer or an event can be checked. `Reader` is a player past the first day who counts the list
 * updates. Some tests use the server's own answers, others push messages by hand to see how the
 * client merges them, and the last one walks through the calendar.
 */
#include "../store/Shopper.h"
#include "OwnNews.h"
#include "assets/AssetManager.h"
#include "core/time/TimeUtil.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/server/Letters.h"
#include "features/news/server/MessageList.h"
#include "features/news/service/MessagingCommands.h"
#include "ui/localization/Languages.h"

using namespace Game;

namespace {

// A player who has known the game for a while.
struct Reader : Shopper {
    // The day passes first because the first day has no messages of the day. The listener
    // subscribes after that, so updates during the wait are not counted as they happen.
    explicit Reader(GameServer& server) : Shopper({.server = &server}) {
        wait(std::chrono::days(1));
        listener.subscribe(*this);
    }
    MessagingServiceApi& news() { return getService<MessagingServiceApi>(); }
    // Keeps the order of the list and any duplicates, since tests compare both.
    std::vector<std::string> ids() {
        std::vector<std::string> ids;
        for (auto& message : news().getMessages()) ids.push_back(message->id);
        return ids;
    }
    int heard() const { return listener.lists; }

private:
    struct Listener : Object {
        int lists = 0;
        void subscribe(Reader&) {
            EventHub::instance()->subscribe<MessagingUpdatedEvent>(this,
                                                                   [this](const MessagingUpdatedEvent&) { ++lists; });
        }
    } listener;
};

}

TEST(Messaging, WhatWasSeenWaitsAndGiftsAreGivenOnce) {
    OwnNews content(oneOfEach);
    {
        // The block ends this player before the next one joins the same server.
        Shopper newcomer({.server = &*content});
        EXPECT_TRUE(getService<MessagingServiceApi>().isInitialized());
        EXPECT_TRUE(getService<MessagingServiceApi>().getMotds().empty()) << "on the first day";
        EXPECT_FALSE(getService<MessagingServiceApi>().getMessages().empty());
    }
    Reader ada(*content);
    const auto motds = ada.news().getMotds();
    ASSERT_EQ(motds.size(), 2u) << "from the second day on, without asking";
    EXPECT_TRUE(motds[0]->imageURL.starts_with("http")) << motds[0]->imageURL;

    // The server has no message "of-yesterday". It must be passed over without a state of its own
    // and without failing the call for the other two.
    const auto seen = ada.news().updateMessagingState({"tip-0", "story-0", "of-yesterday"});
    ada.run(0.5);
    ASSERT_TRUE(seen.isResolved());
    const auto& states = ada.user()->messagingUserStates;
    ASSERT_TRUE(states.contains("tip-0") && states.contains("story-0"));
    EXPECT_EQ(states.size(), 2u);
    EXPECT_EQ(states.at("tip-0")->timesSeen, 1);
    // The tip has a cooldown of 2880 minutes, so it is due again in two days; the two minutes of
    // tolerance cover the time that the test itself runs. The story has no cooldown and therefore
    // no next time.
    EXPECT_NEAR(float((*states.at("tip-0")->nextDisplayTime - TimeUtil::now()) / 1min), 2880, 2);
    EXPECT_FALSE(states.at("story-0")->nextDisplayTime);

    const auto coins = ada.user()->globalProgress->virtualCoins;
    // Both claims leave before either is answered, so the client cannot hold the second one back.
    // It is answered without an error but with no items, and the 250 coins are added once.
    const auto first = ada.news().claimNewsRewardItem("gift-0"), second = ada.news().claimNewsRewardItem("gift-0");
    ada.run(0.5);
    ASSERT_TRUE(first.isResolved() && second.isResolved());
    EXPECT_EQ(first.value().rewardedItems.size(), 1u);
    EXPECT_TRUE(second.value().rewardedItems.empty());
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins + 250);
    EXPECT_EQ(std::ranges::count(ada.ids(), "gift-0"), 0);
    EXPECT_EQ(ada.ids().size(), 5u) << "the others are still there, though the push held changes only";
}

TEST(Messaging, LettersAreReadAndDeleted) {
    Shopper ada;
    std::vector<std::size_t> heard;
    Object ears;
    EventHub::instance()->subscribe<UserMessagingUpdatedEvent>(
        &ears, [&](const UserMessagingUpdatedEvent& event) { heard.push_back(event.messages.size()); });
    ada.run(0.1);
    // Both letters are written in one call, so they arrive together: the events below count 2 at
    // once and not 1 and then 2.
    ada.asServer([](ServerCall& call) {
        writeLetter(call, {.header = "Hello", .isPlainText = true});
        writeLetter(call, {.header = "Again", .isPlainText = true});
    });
    ASSERT_EQ(ada.user()->userMessageData->messages.size(), 2u);
    // Nothing is removed ahead of the answer, so right after the call the client still holds both
    // letters.
    const auto cleared =
        getService<UserMessageServiceApi>().clearUserMessage(ada.user()->userMessageData->messages[0].id);
    EXPECT_EQ(ada.user()->userMessageData->messages.size(), 2u) << "until the server has said so";
    ada.run(0.5);
    EXPECT_TRUE(cleared.isResolved());
    EXPECT_EQ(ada.document().userMessageData->messages.at(0).header, "Again");
    // No letters at first, both after the server's call, and one after the deletion.
    EXPECT_EQ(heard, (std::vector<std::size_t>{0, 2, 1}));
}

// Pushes as other servers may send them.
TEST(Messaging, AListTakesOverWhatIsKnownAndLeavesOutWhatIsNot) {
    OwnNews content("{}");
    Reader ada(*content);
    // `ordered` is the whole list as it should be, and `sent` names the messages whose content
    // comes along. The offer is made from the first letter of the id, so "b1" and "b2" share
    // "store.of-b".
    auto push = [&](std::vector<std::string> ordered, std::vector<std::string> sent) {
        MessagesUpdatedMessage message;
        message.orderedIds = std::move(ordered);
        for (auto& id : sent) {
            auto item = std::make_shared<MOTDMessageItem>();
            item->id = id;
            item->contextualOffer = {.storeItemId = "store.of-" + id.substr(0, 1)};
            message.updatedMessages[id] = item;
        }
        ada.player().push<MessagingTopic>(message);
        ada.run(0.2);
        return ada.ids();
    };
    using Ids = std::vector<std::string>;
    EXPECT_EQ(push({"a", "b1", "b2"}, {"a", "b1", "b2"}), (Ids{"a", "b1", "b2"}));
    // Only "c" is sent, so "b2" and "b1" must come from what the client already holds. "nobody" is
    // known to neither side and is dropped, the repeated "b1" stays twice, and "a" leaves because
    // the order no longer names it.
    EXPECT_EQ(push({"b2", "nobody", "b1", "b1", "c"}, {"c"}), (Ids{"b2", "b1", "b1", "c"}));
    const int heard = ada.heard();
    // A push without content still changes the list, and is told exactly once.
    EXPECT_EQ(push({"b2", "b1"}, {}), (Ids{"b2", "b1"}));
    EXPECT_EQ(ada.heard(), heard + 1);

    User user;
    user.makeMissingRecords();
    // The last push left "b2" before "b1", and both carry this offer, so the order of the list
    // decides. The new user has no state for the offer, yet the message is found.
    EXPECT_EQ(ada.news().getContextualOfferState(user, "store.of-b").motd->id, "b2") << "the first in the list";
    EXPECT_FALSE(ada.news().getContextualOfferState(user, "store.of-b").state);
    EXPECT_FALSE(ada.news().getContextualOfferState(user, "").motd);
    // "a" left the list with the second push, and its offer went with it.
    EXPECT_FALSE(ada.news().getContextualOfferState(user, "store.of-a").motd);
}

TEST(Messaging, OtherContentIsTold) {
    Shopper ada;
    int early = 0, late = 0;
    Object ears, others;
    EventHub::instance()->subscribe<DLCManifestUpdatedEvent>(&ears, [&](const DLCManifestUpdatedEvent&) { ++early; });
    for (int i = 0; i < 2; ++i) ada.player().push<MessagingTopic>(DLCManifestUpdatedMessage());
    ada.run(0.2);
    // This subscriber comes after both pushes. It is still told that there is other content, but
    // once and not once for each push.
    EventHub::instance()->subscribe<DLCManifestUpdatedEvent>(&others, [&](const DLCManifestUpdatedEvent&) { ++late; });
    ada.run(0.2);
    EXPECT_EQ(early, 2);
    EXPECT_EQ(late, 1);
}

// Whatever day it is: each offer that is told of is sold, and each message can be read in all languages.
TEST(Messaging, EveryDayOfTheCalendarHolds) {
    Shopper ada;
    const MessageList list(ada.server);
    // A set, because an offer may come back within the 29 days.
    std::set<std::string> offered;
    for (int day = 0; day < 29; ++day) {
        ada.wait(std::chrono::days(1));
        int tips = 0;
        for (auto& message : list.on(ada.server.now())) {
            SCOPED_TRACE(message->id);
            const auto* motd = dynamic_cast<const MOTDMessageItem*>(message.get());
            // Counts messages of the day that sell nothing; the rest of the list adds 0.
            tips += motd && !motd->contextualOffer;
            for (auto* text : {&message->header, &message->description, &message->body, &message->modalButtonText})
                if (!text->empty()) EXPECT_EQ(readJson(*text).size(), allLanguages().size()) << *text;
            // The hyphen of "offer-" is at index 5. If it is also the last one, the id has a
            // single part after it, as in "offer-3"; an id like "offer-x-3" has its last hyphen at
            // 7 and is left out.
            const bool isOfCalendar = message->id.starts_with("offer-") && message->id.rfind('-') == 5;
            if (!isOfCalendar) continue;  // those of one player have conditions of their own
            // Relies on each offer of the calendar being a message of the day; for another type
            // `motd` would be null here.
            const std::string& id = motd->contextualOffer->storeItemId;
            EXPECT_TRUE(ada.store().getItemDefn(id)) << id;
            EXPECT_TRUE(ada.user()->store->eligibleForContextualOffer(id)) << id;
            offered.insert(id);
        }
        EXPECT_LE(tips, 1) << "one a day";
    }
    EXPECT_EQ(offered.size(), 7u);
}
