#pragma once
#include "engine/async/Promise.h"
#include "engine/object/Event.h"
#include "engine/time/Time.h"

namespace engine {

class World;

// What the game asks of the machine that it runs on. This class answers as a plain computer without a screen, which is
// what tests need; DesktopDevice does it for real.
class Device {
public:
    struct Screen {
        int width = 1080, height = 1920;                               // pixels
        int safeLeft = 0, safeTop = 0, safeRight = 0, safeBottom = 0;  // not covered by a notch or a bar
        float dotsPerInch = 400;
    };
    enum class Network { None, Wifi, Mobile };
    struct Shared {
        std::string text, picturePath;
    };

    virtual ~Device() = default;
    static Device& current();  // of the current world

    virtual std::string identifier() const;  // the same for the life of the installation
    virtual std::string model() const { return "computer"; }
    virtual std::string operatingSystem() const { return "none"; }
    virtual std::string language() const { return "en"; }  // "de", "pt-BR"
    virtual float batteryLevel() const { return -1; }      // 0 to 1; below 0 when it cannot be told
    virtual Network network() const { return Network::Wifi; }
    virtual Screen screen() const { return {}; }

    // The screen stays on until all who asked for it let it sleep again.
    void keepAwake(const void* who) {
        awake.insert(who);
        setAwake(true);
    }
    void letSleep(const void* who) {
        if (awake.erase(who) && awake.empty()) setAwake(false);
    }

    virtual std::string clipboard() const { return copied; }
    virtual void setClipboard(std::string text) { copied = std::move(text); }

    // The player writes: a phone shows its keyboard, and keeps this part of the screen in sight above it. Pixels from
    // the top left.
    struct WritingPlace {
        int x = 0, y = 0, width = 0, height = 0;
    };
    virtual void startWriting(const WritingPlace& place) { (void)place; }
    virtual void stopWriting() {}

    // Players who get dizzy say so in the device's settings: then things fade instead of moving.
    virtual bool wantsLessMotion() const { return false; }

    // Opens a link outside the game. Only http, https, mailto and the store's own links; false for others.
    bool openLink(const std::string& link);
    Event<const std::string&> linkFailed;  // nothing on this device opens it
    // Computers share by hand: the text, or the picture's path, is copied, and the game says so. True when there was
    // something to share.
    Promise<bool> share(const Shared& shared);
    // A message of the system, over everything; gives the index of the button. The game stands still until then: this is
    // for when it can't show a window of its own.
    virtual Promise<int> alert(const std::string& title, const std::string& text, std::vector<std::string> buttons);
    virtual void quit() { isQuitting = true; }
    bool wantsToQuit() const { return isQuitting; }

    static constexpr std::string_view storeScheme = "market";

protected:
    virtual void open(const std::string& link) { (void)link; }
    virtual void setAwake(bool isAwake) { (void)isAwake; }

private:
    std::set<const void*> awake;
    std::string copied;
    bool isQuitting = false;
};

// What the device tells the player later, while the game rests (`world.part<Reminders>()`). What lies in the past is
// dropped; a game that has ended reminds nobody.
class Reminders {
public:
    struct Reminder {
        Instant when;  // by this device's clock
        std::string type, text;
        int id = 0;
    };
    explicit Reminders(World& world) : world(world) {}

    void add(Reminder reminder);
    void clear() { waiting.clear(); }
    const std::vector<Reminder>& all() const { return waiting; }
    std::vector<Reminder> takeDue();  // for the loop that steps the game, now and then while it is put aside
    // What others say to the player meanwhile; asked at each of those moments, and answers at once.
    std::function<std::vector<std::string>()> fromOutside;

private:
    World& world;
    std::vector<Reminder> waiting;
};

// Shows a few words by the desktop's own notifications, under the title of the window.
void tellOnDesktop(const std::string& text);

}
