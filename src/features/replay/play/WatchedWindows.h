#pragma once
#include "features/replay/record/ReplayUserActions.h"
#include "ui/views/UIView.h"

namespace Game {

// The windows that somebody opens beside that of his ball, opened again for who watches him: his bag, and the one about
// practice pins; and what he is told when a practice is over.
class WatchedWindows final : public Object {
public:
    void perform(const ReplayUserAction& action, const std::shared_ptr<Inventory>& his, bool isPractice);
    void tellPracticeIsOver();
    void close();

private:
    using Window = std::optional<ViewPromise>;
    void open(Window& window, const char* path, const ViewData& data);
    void close(Window& window);

    Window bag, practicePins, practiceIsOver;
};

}
