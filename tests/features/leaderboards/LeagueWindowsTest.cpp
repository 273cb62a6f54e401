/*
 * Opens the windows of a fixed list under five kinds of conditions and checks that the player gets
 * back home. A Visitor is a phone set up for one kind: it opens a window, collects what can be
 * tapped and finds the way back. The first test leaves a window once by the back key and once more
 * for each button, with one Visitor for a whole kind, so a window has to end at home before the
 * next begins. The second test checks that waiting code is released when a window fails to load.
 */
#include "../../Phone.h"
#include "../../Switches.h"
#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "features/leaderboards/cup/CrestalCupEnd.h"
#include "features/leaderboards/cup/CrestalCupLeadersModalController.h"
#include "features/leaderboards/cup/CrestalCupScreenController.h"
#include "features/leaderboards/league/FriendStandings.h"
#include "features/leaderboards/league/LeagueEndResults.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/store/BagOpening.h"
#include "server/GameServer.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/ViewExample.h"

// Each window of school, leagues and cup, however it has fared: the back key and every button lead on, and no lock
// stays. LEAGUE_WINDOWS="QSchoolScreen" ./test LeagueWindows tries only those whose path has this in it.
using namespace Game;

namespace {

struct Visited {
    const char* path;
    std::function<ViewData()> withNothing;  // to show; as somebody may open it who has none of it
    LayerType layer = LayerType::Popups;
};

ViewData none() { return {}; }
// The player is looked up when this is called, so a world has to be in hand by then, as it is in
// open().
ViewData ownCups() { return CrestalCupScreenLoadData{player().id}; }

const std::vector<Visited> windows{
    {leagueLeaderboardsModal, none},
    {standingsModal,
     [] {
         return ViewData(StandingsModalLoadData{{}, {.leagueId = "forgotten"}});
     }},
    {friendsModal, [] { return ViewData(FriendsModalLoadData()); }},
    {leagueEndResultsModal, [] { return ViewData(LeagueEndResultsLoadData()); }},
    {qSchoolScreen, none},
    {qSchoolLockedPopup, [] { return ViewData(QSchoolLockedLoadData{QSchoolUnlock::Battles}); }},
    {qSchoolUnlockModal, [] { return ViewData(QSchoolUnlockLoadData()); }},
    {crestalCupTrophyScreen, ownCups, crestalCupTrophyScreen.layer},
    {crestalCupRulesRewardsModal, none},
    {crestalCupLeaderboardModal, [] { return ViewData(CrestalCupLeadersLoadData()); }},
    {crestalCupEndingModal, [] { return ViewData(CrestalCupEndingLoadData()); }},
    {crestalCupStandingsModal, [] { return ViewData(CrestalCupStandingsLoadData()); }}};

// How a run fares. The first opens the window's example; the second clears the player's school,
// cup and current league and passes empty data. The next two reject the load of the window itself
// or of the pages inside it, and in the last the link breaks after a message.
enum class Fare { MuchToShow, NothingToShow, DoesNotLoad, ItsPagesDoNotLoad, TheLinkIsCut };

struct Visitor : Phone {
    explicit Visitor(Fare fare) : fare(fare) {
        World::Scope inHand(world);
        user()->clientSettings->hasViewedCrestalCup = true;  // the rules have a line of their own
        if (fare == Fare::NothingToShow) {
            *user()->qSchool = {}, *user()->crestalCupUserData = {};
            user()->leagueUserData->currentLeague.reset();
        }
        if (fare != Fare::DoesNotLoad && fare != Fare::ItsPagesDoNotLoad) return;
        for (LayerType type : {LayerType::Screen, LayerType::Popups})
            UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(&owner, [this](UIView* view) {
                // Nothing is wanted until a window is opened, so the home screen and other views
                // load as usual.
                if (!wanted || view->path != wanted->path) return;
                // The bare name would be the constructor's parameter, which this lambda does not
                // capture.
                if (this->fare == Fare::DoesNotLoad) return fail(*view);
                // The pages load into layers inside the window, so these get subscriptions of
                // their own as the window begins to load.
                for (UILayer* pages : view->node().findAllBelow<UILayer>())
                    pages->onViewBeginLoad.subscribe(&owner, [](UIView* page) { fail(*page); });
            });
    }
    // The view begins to load as usual and then fails through a dependency that is already
    // rejected.
    static void fail(UIView& view) {
        view.addLoadDependency(Promise<>::rejected(NonFatalException(view.name() + " fails")));
    }
    // What the window brings; empty when it could not open. Some show the way on only once the player has seen it all.
    std::vector<std::string> buttons() {
        std::vector<std::string> all;
        // The condition fills the list while it waits, for up to eight seconds, until there is
        // something to tap or the player is back home.
        runUntil([&] { return isHome() || !(all = choices()).empty(); }, 8);
        World::Scope inHand(world);
        std::erase(all, translate("common", "retrieving"));  // a row whose name comes a little later
        return isHome() ? std::vector<std::string>() : all;
    }
    void trouble() {
        if (fare == Fare::TheLinkIsCut) link->weather().messagesUntilCut = 1;
    }
    void open(const Visited& window) {
        World::Scope inHand(world);
        // Set before the load begins, since the subscriptions compare each view with it.
        wanted = &window;
        trouble();
        const auto opened = fare == Fare::NothingToShow ? UIManager::instance()->loadViewIntoLayer(
                                                              window.path, window.layer, window.withNothing())
                                                        : ViewExample::open(window.path);
        // A failed load is part of some runs. The wait below asks that the load comes to an end,
        // not that it succeeds.
        opened.catchError([](const Failure&) { return Ref<UIView>(); });
        EXPECT_TRUE(runUntil([&] { return !opened.isPending(); }, 20)) << "it loads for ever";
        rest();
    }
    // Home takes three things: no popup left, a play button that can be tapped and no input lock.
    bool isHome() {
        World::Scope inHand(world);
        const auto* popup = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView(true);
        return !popup && canTap("playButton") && !InputLockManager::instance()->isLocked();
    }
    void expectWayHome() {
        // More than one view may lie above home, so back is pressed up to twelve times, but no
        // more once home is reached.
        for (int i = 0; i < 12 && !isHome(); ++i) {
            if (canTap("next")) tap("next");  // a bag is seen to its end
            press(Key::Back);
        }
        EXPECT_TRUE(runUntil([this] { return isHome(); }, 5)) << whatIsThere();
        link->weather().messagesUntilCut = 0;
        if (fare == Fare::TheLinkIsCut) rest(5);  // one that never stands again ends the game, as it should
    }

    const Fare fare;
    const Visited* wanted = nullptr;
    Object owner;
};

}

TEST(LeagueWindows, EveryWayOutOfEachIsOpen) {
    const char* only = switches::leagueWindows.text();
    for (Fare fare :
         {Fare::MuchToShow, Fare::NothingToShow, Fare::DoesNotLoad, Fare::ItsPagesDoNotLoad, Fare::TheLinkIsCut}) {
        SCOPED_TRACE("fare " + std::to_string(int(fare)));
        Visitor visitor(fare);
        for (const Visited& window : windows) {
            if (only && std::string_view(window.path).find(only) == std::string_view::npos) continue;
            SCOPED_TRACE(window.path);
            visitor.open(window);
            // This first visit finds out the buttons and leaves by the back key. Each button then
            // gets a visit of its own, as the tap may close the window.
            const auto buttons = visitor.buttons();
            // In these two runs the window may not open, and then there are no buttons to ask for.
            const bool mayStayAway = fare == Fare::NothingToShow || fare == Fare::DoesNotLoad;
            EXPECT_TRUE(!buttons.empty() || mayStayAway) << "no button leads out";
            visitor.expectWayHome();
            for (auto& button : buttons) {
                SCOPED_TRACE(button);
                visitor.open(window);
                const bool isThere = visitor.runUntil([&] { return visitor.canTap(button); }, 8);
                EXPECT_TRUE(isThere);
                // Opening the window may have used up the cut, so it is set again for the tap.
                visitor.trouble();
                if (isThere) visitor.tap(button);
                visitor.expectWayHome();
                // After a failure the phone may not be at home, and what follows would fail for
                // that reason alone.
                if (testing::Test::HasFailure()) return;
            }
        }
    }
}

// Code that waits for the end of such a window goes on when it cannot be shown.
TEST(LeagueWindows, OneThatDoesNotLoadCountsAsClosed) {
    Visitor visitor(Fare::DoesNotLoad);
    World::Scope inHand(visitor.world);
    for (const Visited& window : windows)
        for (LayerType layer : {LayerType::Popups, LayerType::Screen}) {
            SCOPED_TRACE(window.path);
            visitor.wanted = &window;
            // A path is tried in both layers, whichever it belongs to, and the promise has to
            // resolve although the load is rejected.
            const auto closed = openAwaited(Game::Window<AwaitedLoadData>{window.path, layer}, {});
            visitor.rest(2);
            EXPECT_TRUE(closed.isResolved());
            visitor.expectWayHome();
        }
    // The bag's window is not in the list above. Just its path is compared, so the data function
    // is not called.
    const Visited bag{openMysteryRewardsModal, none};
    visitor.wanted = &bag;
    const auto closed = showBag({.rewardedItems = {RewardedItem()}});
    visitor.rest(2);
    EXPECT_TRUE(closed.isResolved());
}
