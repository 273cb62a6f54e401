#pragma once
#include <filesystem>

#include "Phone.h"
#include "engine/device/Device.h"
#include "features/replay/FilmFolder.h"
#include "features/replay/GolfToWatch.h"
#include "play/Finger.h"

namespace Game {

// A walk through the game on a phone. Its steps stand in a file, one a line, below a comment that says who walks:
//     // A newcomer finds the shop.      somebody who has played for months, unless it names a newcomer
//     tap store
//     picture offers
// What a step can be stands in VisitSteps.cpp. A test looks whether each walk reaches its end; the renderer takes pictures
// on the way, and measures what is seen on them.
class Visit {
public:
    Visit(const std::filesystem::path& steps, std::string language);
    virtual ~Visit() = default;

    // A step that can't be done fails as an expectation of a test does. It throws when there is no such step.
    void walk();

    Phone& player() { return *phone; }
    void strike();           // once, wherever the ball lies: it is on its way afterwards
    void play(int strokes);  // until the card of the hole comes or so many are played
    void tap(const std::string& names);
    void closeWindows();  // whatever has come by itself, such as after some days
    void killAndStart(Duration away);
    void writeAsHost(const std::string& file, const std::string& text);  // until the server has read it

    static constexpr int sketch = 4;  // while nobody looks, the screen has only so many points fewer, each way

protected:
    virtual void begins() {}  // a process, before its first screen
    virtual void ends() {}    // it is about to be killed
    virtual void looks(const std::string& /*picture*/) {}
    virtual void lookAs(int width, int height, int part = sketch);  // the screen in pixels, and which part of them

private:
    struct VisitedDevice final : Device {
        std::string spoken;
        int width = 0, height = 0;
        bool isOnline = false;  // without a network a phone stops at the first frame: there its screen is given to it
        std::string language() const override { return spoken; }
        Device::Screen screen() const override { return {.width = width, .height = height}; }
        Network network() const override { return isOnline ? Network::Wifi : Network::None; }
    };
    void begin();
    bool isTurn() const { return finger->canAim() || finger->canPutt(); }

    std::vector<std::string> lines;
    bool isNew = false;  // most is still locked, and the player has nothing
    std::shared_ptr<VisitedDevice> device = std::make_shared<VisitedDevice>();
    GolfToWatch golf;
    std::optional<Phone> phone;
    std::optional<Finger> finger;
    std::optional<FilmFolder> films;
};

}
