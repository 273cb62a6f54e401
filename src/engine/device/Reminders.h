#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/time/Time.h"

namespace engine {

class World;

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
