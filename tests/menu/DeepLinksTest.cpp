/*
 * Checks how a link is split into a command, parameters and a referrer, and what becomes of a link
 * that arrives from outside. The parsing tests compare one line of text made from the description.
 * The others hand links to setDeepLinkMaybeWayTooEarly, first before a service exists and then
 * with a whole phone running, and ask the service what it kept.
 */
#include "Phone.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/store/StoreWindows.h"
#include "menu/DeepLinkingService.h"

using namespace Game;

// Flattens a description so that one row of a table can hold it. A refused link gives "none",
// while one that is accepted without a command gives an empty text.
static std::string told(const std::string& link) {
    const auto read = DeepLinkDescription::fromDeepLinkString(link);
    if (!read) return "none";
    std::string text = read->command;
    for (auto& part : read->parameters) text += "/" + part;
    return read->referrerId ? text + " from " + *read->referrerId : text;
}

TEST(DeepLinks, SayWhereToAndWhoSentThem) {
    // With deep_link and rid in one query their order decides: a rid behind deep_link goes along
    // with the inner link, one before it leaves the outer mainmenu in place. A referrer is decoded
    // twice: %2541 becomes %41, then A.
    for (auto& [link, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"https://golf.example/store/balls?rid=abc", "store/balls from abc"},
             {"golf://store/balls/", "store/balls"},
             {"golf://Store:80//balls", "store//balls"},
             {"golf://mainmenu", "mainmenu"},
             {"https://golf.example", ""},
             {"store/balls", "none"},
             {"", "none"},
             {"://", "none"},
             {" golf://st\n ore/b\u00e4lle", "store/b"},
             {"golf://store/a+b%20c?rid=%2541", "store/a b c from A"},
             {"golf://mainmenu?x=1&deep_link=golf://store/coins&rid=abc", "store/coins from abc"},
             {"golf://mainmenu?rid=abc&deep_link=golf://store/coins", "mainmenu from abc"},
             {"golf://mainmenu?adj_deep_link=coins", "none"},
             {"golf://mainmenu?rid=a&rid=b;qor_rid=c", "mainmenu from a,b"},
             {"golf://mainmenu?RID=abc", "mainmenu"},
             {"golf://mainmenu?rid=%", "mainmenu from %"},
         })
        EXPECT_EQ(told(link), expected) << link;
}

TEST(DeepLinks, OneInsideTheOtherEndsSomewhere) {
    std::string link = "golf://store";
    for (int i = 0; i < 7; ++i) link = "golf://mainmenu?deep_link=" + link;
    EXPECT_EQ(told(link), "store");
    // An eighth wrapping: seven are followed down to the innermost link, one more and the whole
    // link is refused.
    EXPECT_EQ(told("golf://mainmenu?deep_link=" + link), "none");
}

// The game was opened by a link, before there is anything that could keep it.
TEST(DeepLinks, TheLastOfThoseThatCameTooEarlyIsKept) {
    World world;
    World::Scope scope(world);
    for (const char* link : {"golf://mainmenu", "golf://store/coins?rid=abc"})
        DeepLinkingService::setDeepLinkMaybeWayTooEarly(link);
    Node::create("managers").add<EventHub>();
    // Each of these lines builds a service of its own. The referrer of the second link is still
    // there for it, the place to go to is not.
    EXPECT_EQ(DeepLinkingService().getReferrerCode(), "abc");
    EXPECT_FALSE(DeepLinkingService().getDeepLinkDescription()) << "a new start has nothing to do with it";
}

TEST(DeepLinks, LeadFromOutsideIntoTheStore) {
    Phone phone;
    struct Listener : Component {
        std::vector<std::string> heard;
    };
    auto& listener = Node::create("listener").add<Listener>();
    // Listening begins before the link is set, so the event it causes cannot be missed.
    hear<ReferrerCodeUpdatedEvent>(&listener, [&](const ReferrerCodeUpdatedEvent& event) {
        listener.heard.push_back(event.reffererCode.value_or("none"));
    });
    phone.rest(0.1);
    DeepLinkingService::setDeepLinkMaybeWayTooEarly("https://golf.example/store/coins?rid=abc");
    EXPECT_TRUE(phone.shows(storeScreen)) << phone.whatIsThere();
    EXPECT_EQ(listener.heard, std::vector<std::string>{"abc"});
    EXPECT_FALSE(getService<DeepLinkingServiceApi>().getDeepLinkDescription()) << "the store has taken it";
}
