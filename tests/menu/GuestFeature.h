/*
 * Plants a made-up feature in the running game's menu, so that tests can see how home treats
 * whatever a feature may bring. The constructor writes the blueprints to the data folder, and
 * joins() then puts the feature's entries into the world's MenuEntries. From there on the menu
 * calls back into lambdas: they read due and results, which a test may change at any time, and
 * note in the diary what the player has seen or tapped. The lambdas hold this, so the object must
 * stay where it is for as long as the menu may call them.
 */
#pragma once
#include <fstream>

#include "Phone.h"
#include "app/ReloadManager.h"
#include "menu/MenuEntries.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

// A feature that only tests know. It brings one entry of each kind to the menus, and keeps a diary.
struct GuestFeature {
    Phone& phone;
    std::vector<std::string> due;      // windows that wait: "message", "offer", "challenge"
    std::vector<std::string> results;  // that have arrived meanwhile: "unlock", "tournament 7"
    std::vector<std::string> diary;
    // Makes open() ask for a blueprint that the constructor did not write. Only the windows in due
    // are concerned; results open theirs as usual.
    bool windowsFail = false;

    explicit GuestFeature(Phone& phone) : phone(phone) {
        write("Window", R"(UIScreen  at=fill showAnimation=GROW hideAnimation=SHRINK
  Modal  veil.onClick=dismiss closeButton.onClick=dismiss
    Heading  text="News"
    Body  text="Something has happened."
)");
        write("House", "MenuScreen  at=fill\n  + HudProfileShouldShow\n  Turf\n");
        write("Button", "IconButton  icon=icons/news\n");
        write("Season", "Card  size=984,132\n  Heading  text=\"Spring season\"\n");
        write("Alert", "Card\n  Body  text=\"The server rests at noon.\"\n");
        write("Mode", "Card  size=984,132\n  Heading  text=\"Something else to play\"\n");
    }

    // Adds the feature to the game: all that it brings is there after the start.
    void joins() {
        World::Scope inHand(phone.world);
        auto& menu = phone.world.part<MenuEntries>();
        // The emptied tabs serve as the signal: once there are some again, the reload has filled
        // the menu. If bring() came first, its own tab would end the wait at once.
        menu.tabs.clear();
        ReloadManager::reloadNextFrame("a new feature");
        ASSERT_TRUE(phone.runUntil([&] { return !menu.tabs.empty(); }));
        bring(menu);
        phone.reachMenu();
    }

    std::string seen() const {
        std::string all;
        for (auto& entry : diary) all += entry + ", ";
        return all;
    }

private:
    using Moment = MenuEntries::Moment;
    using Place = MenuEntries::Place;

    void write(const std::string& name, const std::string& text) {
        const auto folder = phone.shelf.part<DataFolder>().at("sounds") / "blueprints" / "Blueprints" / "Guest";
        std::filesystem::create_directories(folder);
        std::ofstream(folder / (name + ".blueprint")) << text;
    }
    // What was not seen is still due.
    Promise<> open(UIView& home, const std::string& what) {
        // What is not due answers at once and without a window, so the entry can stay in the menu
        // for good.
        if (std::ranges::find(due, what) == due.end()) return Promise<>::resolved();
        return openOver(home, Window<std::string>{windowsFail ? "Guest/Nothing" : "Guest/Window"}, what)
            .then(detached([this, what] { std::erase(due, what), diary.push_back(what); }));
    }
    void bring(MenuEntries& menu) {
        // The guest's tab takes the place of the one the reload has put there; otherwise there
        // would be two for Friends.
        std::erase_if(menu.tabs, [](auto& tab) { return tab.place == MenuEntries::TabPlace::Friends; });
        menu.tabs.push_back({MenuEntries::TabPlace::Friends, "icons/friends", "menu.tours", "Guest/House", "GUEST"});
        const std::pair<Moment, const char*> windows[] = {
            {Moment::Messages, "message"}, {Moment::Messages, "offer"}, {Moment::Challenges, "challenge"}};
        // Each lambda copies the pointer, since the loop's binding is gone by the time the menu
        // calls. The literals behind it last as long as the program.
        for (auto& [moment, what] : windows)
            menu.arrivals.push_back({moment, what, [this, what = what](UIView& home) { return open(home, what); }});
        for (auto moment : {Moment::Unlock, Moment::TournamentResult})
            menu.results.push_back(
                {moment, moment == Moment::Unlock ? "unlocks" : "tournaments",
                 [this, moment] {
                     std::vector<std::string> waiting;
                     // Both sides must agree: "unlock" gives true and goes with Moment::Unlock,
                     // "tournament 7" gives false and goes with the other moment. Whatever is not
                     // exactly "unlock" counts as a tournament.
                     for (auto& result : results)
                         if ((result == "unlock") == (moment == Moment::Unlock)) waiting.push_back(result);
                     return waiting;
                 },
                 [this](UIView& home, const std::string& id) {
                     return openOver(home, Window<std::string>{"Guest/Window"}, id).then(detached([this, id] {
                         diary.push_back(id);  // and its claim fails: it waits on
                     }));
                 }});
        menu.widgets.push_back({Place::Alert, 0, "Guest/Alert"});
        menu.widgets.push_back({Place::Card, 0, "Guest/Season"});
        menu.widgets.push_back({Place::Buttons, 5, "Guest/Button"});
        menu.widgets.push_back({Place::Modes, 0, "Guest/Mode"});
        menu.banners.push_back({"cup", [this] {
                                    return std::vector<MenuEntries::Banner>{
                                        {.id = "cup",
                                         .title = "Larkmoor Dawn Open",
                                         .caption = "Round 2 of 3",
                                         .countdown = "1d 04h",
                                         .open = [this] { diary.push_back("banner"); }}};
                                }});
    }
};

}
