#pragma once
#include "engine/interface/Label.h"
#include "models/GlobalGameData.h"

namespace Game {

// A hole that anybody may play at any time.
struct HoleToPlay {
    std::string courseAsset, courseName;
    int hole = 0, par = 0;

    // Gives the next hole after the one that was last finished on this device. It goes through all holes of all courses
    // and then starts again. None without a course.
    static std::optional<HoleToPlay> next(World& world, const GlobalGameData& gameData);
    static std::string nameOfCourse(const GlobalGameData& gameData, const std::string& courseAsset);
    void choose() const;  // sets the hole for the mode that loads next
    // Saves the hole as finished.
    void remember(World& world) const;
};

// The hole that was chosen before its mode loads, such as "heron/4"; empty once the mode has come.
struct HoleAhead {
    std::string name;
};

// Stands on a loading screen. It shows the name of the hole in GolfGameSettings, and a tip for the player. Most modes set
// their hole only when they load. Until then the settings have the one that was played last, and nothing is shown.
class HoleCaption : public Component {
public:
    void started() override { show(); }
    void update() override { show(); }
    static void describe(Fields<HoleCaption>& f);

private:
    void show();
    std::string shown;  // "heron/4"
    Ref<Label> courseLabel, holeLabel, parLabel, tipLabel;
};

}
