#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/time/Time.h"
#include "ui/views/UIView.h"

namespace Game {

// What features bring to the menus (`world.part<MenuEntries>()`), each in its function for the start (FeatureStart.h):
//
//     menu.widgets.push_back({.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint =
//     "Components/ClubsButton"});
//
// GameStartupManager empties it first, also at a soft restart, so functions in here may hold services of that start.
// What a feature does not bring is not there, and nothing in the menu is missed. All functions are called on the main
// thread. One that throws, or whose promise is rejected, counts as having nothing to say, and the others go on.
struct MenuEntries {
    // --- the bar

    // From left to right. Home is always there, the others as soon as somebody brings them.
    enum class TabPlace { Friends, Store, Home, Bag, Clubs };
    struct Tab {
        TabPlace place;
        std::string icon, text;  // "icons/bag", "menu.bag"
        std::string screen;  // its path. The place is lit while this is the screen of the menu, or the popup over it
        std::string menu;    // what analytics calls it: "GOLF_BAG"
        // The component class of its badge, derived from BadgeController (ui/widgets/BadgeController.h), or none.
        std::string badge{};
        // What a tap does, when it is more than to go to `screen`. Settled when that is there, or when the player has
        // been told why not: then the place where he is stays lit. Touches are kept away until then.
        std::function<Promise<>()> open{};
    };

    // --- what happens when the player comes home

    // In this order, one after the other; two at the same place in the order in which they were brought.
    enum class Moment {
        BagGrants,    // rewards that were never fetched
        MatchGrants,  //
        BagLessons,
        TournamentResult,  // belongs to `results`, as the next three
        CupResult,
        Unlock,
        RoundResult,
        Messages,
        LuckyShot,
        Challenges  // of friends, put off until now
    };
    // Each time that home has been shown. The next step begins when the promise is settled; one that has opened no
    // window after 3 s is no longer waited for, and joins when it can. Windows are opened with `openOver(home, ...)`
    // (ui/views/WindowOver.h) and with nothing else: that waits until nothing lies over home, and is rejected when the
    // player has left. Once he has, no further step begins.
    struct Arrival {
        Moment moment;
        std::string name;  // for the log, when it fails
        std::function<Promise<>(UIView& home)> run;
        // Then a NonFatalException says that the player is on his way to another place, and nothing more comes this
        // time.
        bool maySendElsewhere = false;
    };

    // Results that arrived while the player was elsewhere. Shown when he comes home, at their moment, and as soon as
    // home is free again when a window over it has closed or a reward has arrived: first tournaments, then cups, unlocks
    // and rounds.
    struct Result {
        Moment moment;  // Unlock, TournamentResult, CupResult or RoundResult
        std::string name;
        // An id for each result that waits now, such as that of its grant. Asked again after each one; no id is shown
        // twice in one visit, whatever becomes of it.
        std::function<std::vector<std::string>()> waiting;
        // Only called when home is there and nothing lies over it. May lead to other screens; settled once the player
        // is home again. Until then no other result begins.
        std::function<Promise<>(UIView& home, const std::string& id)> show;
    };

    // --- home and the mode selection

    enum class Place {
        Alert,    // at the top; only the first one that is wanted
        Card,     // below it: school, missions; only the first two that are wanted
        Buttons,  // round ones at the right edge: an IconButton; there is room for five
        Strip,    // a card of 984x132 that takes turns with the banners
        Modes     // a card of the mode selection, as wide as its column; at most one of all has the flag
    };
    struct Widget {
        Place place;
        int rank = 0;  // the lowest stands first; among banners it counts as theirs does
        std::string blueprint;
        // Whether it has something to show: asked each time that the screen loads, for the strip once a second. None:
        // yes.
        std::function<bool()> isWanted{};
    };

    // What runs now, each shown for some seconds on the strip above the flag.
    struct Banner {
        std::string id;  // two of the same id are one
        int rank = 0;    // the lowest first: 0 tournaments, 1 battles, 2 challenges, 3 all else
        Instant start;   // among equals, the earliest first
        std::string title, caption;
        std::string picture;  // the address of one, or the path of one that comes with the game. It is fetched before
                              // the banner shows, and a banner whose picture cannot be had does not show
        std::string countdown{};       // "1d 04h"; empty without one
        std::function<void()> open{};  // where a tap leads
    };
    struct Banners {
        std::string name;
        // Those that may be shown now; asked once a second while home is there, so it fetches nothing itself.
        std::function<std::vector<Banner>()> now;
    };

    // --- what comes from outside

    // A kind of notice during the game. The feature keeps its queue; it is asked once a second.
    struct Notice {
        enum class Needs {
            Screen,  // some screen that is there, also in a match
            Calm     // no window, no other notice, no swing, and the first bag has been opened
        };
        enum class WrongMoment { Waits, IsLost };
        std::string name;
        int rank = 0;  // of those that need calm only the lowest shows: 0 missions, 1 challenges, 2 friends
        Needs needs = Needs::Calm;
        WrongMoment wrongMoment = WrongMoment::Waits;
        std::function<bool()> isWaiting;
        std::function<bool()> suits{};  // further conditions of its own; none: always
        std::function<Promise<>()>
            showNext;                      // takes it from the queue; settled when it has gone, or could not be shown
        std::function<void()> loseNext{};  // takes it from the queue; only for those that are lost
    };

    // What the device reminds the player of while the game rests.
    struct Reminder {
        std::string type;  // as NotificationType names it: "MB_AVAILABLE"
        Instant when;      // what lies in the past is left out
        std::string text;  // in the player's language
    };
    struct Reminders {
        std::string name;
        int rank = 0;                                 // the lowest are numbered first
        std::function<std::vector<Reminder>()> list;  // asked when the game goes to the background
    };

    std::vector<Tab> tabs;
    std::vector<Arrival> arrivals;
    std::vector<Result> results;
    std::vector<Widget> widgets;
    std::vector<Banners> banners;
    std::vector<Notice> notices;
    std::vector<Reminders> reminders;
};

}
