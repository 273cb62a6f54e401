#pragma once
#include "models/Inventory.h"
#include "models/ReplayAction.h"
#include "ui/views/UIView.h"

namespace Game {

// Opens for a watcher the windows that the player opens beside the one for the ball: the bag, and the one about
// practice pins. It also shows what the player is told when a practice is over.
class WatchedWindows final : public Object {
public:
    void perform(const ReplayUserAction& action, const std::shared_ptr<Inventory>& inventory, bool isPractice);
    void tellPracticeIsOver();
    void close();

private:
    using Shown = std::optional<ViewPromise>;
    void open(Shown& window, const ViewPromise& loading);
    void close(Shown& window);

    Shown bag, practicePins, practiceIsOver;
};

}
