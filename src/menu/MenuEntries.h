#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/time/Time.h"
#include "ui/views/UIView.h"

namespace Game {

// The entries that features add to the menus (`world.part<MenuEntries>()`), each in its start function
// (FeatureStart.h):
//
//     menu.widgets.push_back({.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint =
//     "Components/ClubsButton"});
//
// GameStartupManager empties it first, also at a soft restart, so functions in here may hold services of that start.
// The menu works without any of these entries. All functions are called on the main thread. If one throws, or its
// promise is rejected, it is skipped and the others go on.
struct MenuEntries {
    // --- the bar

    // From left to right. Home is always there, the others as soon as a feature adds them.
    enum class TabPlace { Friends, Store, Home, Bag, Clubs };
    struct Tab {
        TabPlace place;
        std::string icon, text;  // "icons/bag", "menu.bag"
        std::string screen;  // its path. The place is lit while this is the screen of the menu, or the popup over it
        std::string menu;    // what analytics calls it: "GOLF_BAG"
        // The component class of the place's badge, derived from BadgeController (ui/widgets/BadgeController.h), or
        // none.
        std::string badge{};
        // What a tap does if it is more than going to `screen`. The promise is settled when the screen is there, or
        // when the player has been told why not; in that case the current place stays lit. Touches are kept away until
        // then.
        std::function<Promise<>()> open{};
    };

    // --- what happens when the player comes home

    // The order in which the steps run, one after the other. Two steps at the same moment run in the order in which
    // they were added.
    enum class Moment {
        BagGrants,    // rewards that were never fetched
        MatchGrants,  //
        BagLessons,
        TournamentResult,  // this and the next three belong to `results`
        CupResult,
        Unlock,
        RoundResult,
        Messages,
        LuckyShot,
        Challenges  // from friends, put off until now
    };
    // A step that runs each time home has been shown. The next step begins when the promise is settled. If a step has
    // opened no window after 3 s, the others no longer wait for it, and it joins when it can. Open windows only with
    // `openOver(home, ...)` (ui/views/WindowOver.h): it waits until nothing covers home, and is rejected when the
    // player has left. After that no further step begins.
    struct Arrival {
        Moment moment;
        std::string name;  // for the log, when it fails
        std::function<Promise<>(UIView& home)> run;
        // If true, a NonFatalException means that the player is on the way to another place, and no further step runs
        // this time.
        bool maySendElsewhere = false;
    };

    // Results that arrived while the player was elsewhere. They are shown at their moment when the player comes home.
    // They are also shown as soon as home is free again after a window has closed or a reward has arrived. The order
    // is: tournaments, cups, unlocks, rounds.
    struct Result {
        Moment moment;  // Unlock, TournamentResult, CupResult or RoundResult
        std::string name;
        // An id for each result that is waiting now, such as the id of its grant. Called again after each result. No id
        // is shown twice in one visit, whatever happens to it.
        std::function<std::vector<std::string>()> waiting;
        // Only called when home is there and nothing covers it. It may lead to other screens, and its promise must be
        // settled once the player is home again. Until then no other result begins.
        std::function<Promise<>(UIView& home, const std::string& id)> show;
    };

    // --- home and the mode selection

    enum class Place {
        Alert,    // at the top; only the first wanted one is shown
        Card,     // below it: school, missions; only the first two wanted ones are shown
        Buttons,  // round ones at the right edge: an IconButton; there is room for five
        Strip,    // a card of 984x132 that takes turns with the banners
        Modes     // a card of the mode selection, as wide as its column; at most one of all has the flag
    };
    struct Widget {
        Place place;
        int rank = 0;  // the lowest comes first; on the strip, banners are ranked together with the cards
        std::string blueprint;
        // Says whether the entry has something to show. Called each time the screen loads, and for the strip once a
        // second. Without it the entry is always shown.
        std::function<bool()> isWanted{};
    };

    // Something that is going on now. The strip above the flag shows each banner for some seconds.
    struct Banner {
        std::string id;  // two banners with the same id are one
        int rank = 0;    // the lowest first: 0 tournaments, 1 battles, 2 challenges, 3 all else
        Instant start;   // among equals, the earliest first
        std::string title, caption;
        std::string picture;      // its address, or its path if it comes with the game. It is fetched before the banner
                                  // shows, and a banner whose picture cannot be had does not show
        std::string countdown{};  // "1d 04h"; empty without one
        std::function<void()> open{};  // where a tap leads
    };
    struct Banners {
        std::string name;
        // Gives the banners that may be shown now. Called once a second while home is there, so it must not fetch
        // anything itself.
        std::function<std::vector<Banner>()> now;
    };

    // --- what comes from outside

    // A kind of notice during the game. The feature keeps the queue of notices; it is asked once a second.
    struct Notice {
        enum class Needs {
            Screen,  // any screen, also in a match
            Calm     // no window, no other notice, no swing, and the first bag has been opened
        };
        enum class WrongMoment { Waits, IsLost };
        std::string name;
        int rank = 0;  // among those that need calm only the lowest is shown: 0 missions, 1 challenges, 2 friends
        Needs needs = Needs::Calm;
        WrongMoment wrongMoment = WrongMoment::Waits;
        std::function<bool()> isWaiting;
        std::function<bool()> suits{};  // further conditions of its own; none: always
        std::function<Promise<>()>
            showNext;                      // takes it from the queue; settled when it has gone, or could not be shown
        std::function<void()> loseNext{};  // takes it from the queue unseen; only for notices that may get lost
    };

    // A reminder that the device shows while the game is in the background.
    struct Reminder {
        std::string type;  // a name of NotificationType: "MB_AVAILABLE"
        Instant when;      // times in the past are left out
        std::string text;  // in the player's language
    };
    struct Reminders {
        std::string name;
        int rank = 0;  // the lowest are numbered first
        // Is called when the game goes to the background.
        std::function<std::vector<Reminder>()> list;
    };

    std::vector<Tab> tabs;
    std::vector<Arrival> arrivals;
    std::vector<Result> results;
    bool hasNewResult = false;  // set when one has arrived that brings no reward to claim: then home asks for it soon
    std::vector<Widget> widgets;
    std::vector<Banners> banners;
    std::vector<Notice> notices;
    std::vector<Reminders> reminders;
};

std::vector<MenuEntries::Widget> widgetsOf(World& world, MenuEntries::Place place);  // the lowest rank first
bool isWanted(const MenuEntries::Widget& widget);
Node* build(const MenuEntries::Widget& widget, Node& into);  // if it cannot be built: none, and a report

// Builds all entries that are wanted now, or only the first ones where there is little room. Returns their number.
int buildWidgets(Node& into, MenuEntries::Place place);

std::vector<std::string> widgetBlueprints(World& world);  // for reading them ahead

}
