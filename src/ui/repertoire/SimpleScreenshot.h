#pragma once
#include <filesystem>

#include "engine/async/Routine.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// For a tester's button: numbered pictures of the screen, in "Screenshots" on the desktop.
class SimpleScreenshot : public Component {
public:
    std::string screenshotName = "screenshot";
    int screenshotNumber = 1;       // of the next one
    std::filesystem::path desktop;  // the player's own unless code names another
    void CaptureScreenshot();       // as the screen is at the end of this frame
    void created() override;
    static void describe(Fields<SimpleScreenshot>& f);

private:
    Routine capture(std::string file);
};

}
