#pragma once
#include "Phone.h"
#include "app/StartupManager.h"
#include "core/text/Translation.h"
#include "engine/input/Input.h"
#include "engine/picture/Scenery.h"

namespace Game {

// The way home of a player who goes by what the screen shows, so no key is pressed that is not there. They try a button
// twice before they take another one.
class WayHome {
public:
    static constexpr double longest = 10;  // seconds, from wherever the player is

    explicit WayHome(Phone& phone) : phone(phone) {}

    // When the game starts anew on the way, because it has given up the connection or another device has the game, the
    // link is there again, and the player begins on another screen.
    void go() {
        const double end = phone.world.time.real + 5 * longest;
        begin = phone.world.time.real;
        std::map<std::string, int> taken;
        while (!phone.canTap("playButton") && phone.world.time.real < end) {
            if (phone.runUntil([] { return !StartupManager::gameReady(); }, 0))
                taken.clear(), phone.link->weather() = {}, begin = phone.world.time.real;
            std::string there = phone.whatIsThere() + " ";
            const std::string quit = quitText();
            if (phone.canTap(quit)) there += "quitText ";
            const std::string* way = nullptr;
            for (auto& each : ways())
                if (there.find(" " + each + " ") != there.npos &&
                    (!way || taken[there + each] / 2 < taken[there + *way] / 2))
                    way = &each;
            if (!way) {
                touchTheEdge();
                continue;
            }
            ++taken[there + *way];
            story += *way + " " + text(passed()) + ", ";
            phone.tap(*way == "quitText" ? quit : *way, 0.3);
        }
        story += text(passed()) + " s; ";
    }
    double passed() const { return phone.world.time.real - begin; }
    std::string story;

private:
    static const std::vector<std::string>& ways() {
        static const std::vector<std::string> all{"goOnButton",  "quitText",        "leaveButton",    "quietButton",
                                                  "plainButton", "saveExitButton",  "cancelButton",   "exitButton",
                                                  "backButton",  "closeButton",     "home",           "next",
                                                  "goOn",        "flagButton",      "continueButton", "refuse",
                                                  "QuietButton", "SecondaryButton", "PrimaryButton",  "settingsButton"};
        return all;
    }
    static std::string text(double seconds) { return std::to_string(seconds).substr(0, 4); }
    std::string quitText() {
        World::Scope inHand(phone.world);
        return translate("common", "quit");
    }
    // This closes windows without a cross, and hurries what only has to be looked at.
    void touchTheEdge() {
        const Vec2 place{2, phone.world.part<Scenery>().screenSize().y / 2};
        for (const InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
            phone.world.part<Input>().push({.kind = kind, .pointer = 1, .position = place});
            phone.frame();
        }
        phone.rest(0.2);
    }

    Phone& phone;
    double begin = 0;
};

}
