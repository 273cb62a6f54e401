#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/LineRenderer.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

// Shows recorded strokes on their hole as a film: one after the other, and then again. It is the root of a small scene,
// whose camera follows the ball. While its node is switched off, the film waits where it is.
class StrokeFilm : public Component {
public:
    using Strokes = std::vector<std::shared_ptr<const ShotReplayDataModel>>;
    void show(const std::string& course, int hole, Strokes strokes);
    bool isShowing() const { return !strokes.empty(); }
    Event<int> onStroke;  // one begins: its number, from 0
    Event<> onShown;      // the hole is there
    Event<> onFailed;     // it cannot be shown

    void update() override;
    void enabled() override;
    void disabled() override;
    static void describe(auto& f) {
        f("scenery", &StrokeFilm::scenery), f("eye", &StrokeFilm::eye);
        f("ball", &StrokeFilm::ball), f("line", &StrokeFilm::line);
    }

private:
    void begin(std::size_t stroke);
    Routine bringHole(std::string course, int hole);
    void placeFlag(const std::vector<Vec3>& pins);
    void follow(const Vec3& ballPlace, float share);

    Strokes strokes;
    std::size_t present = 0;
    float time = 0;  // of the present stroke; below 0 before the ball is hit
    std::vector<Vec3> way;
    Ref<Camera> below;  // the game's own, which nobody sees meanwhile

    Ref<HoleScenery> scenery;
    Ref<Camera> eye;
    Ref<Node> ball;
    Ref<LineRenderer> line;
};

}
