#pragma once
#include "engine/picture/LineRenderer.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// The line between a ball and the finger that pulls it back.
class PuttPullBackLine : public Component {
public:
    void displayPullBackLine(bool isShown);
    bool pullBackLineShowing() const { return isShowing; }
    void reset() { displayPullBackLine(false); }
    void setPositions(const Vec3& start, const Vec3& end);  // places on the course

    void created() override;
    static void describe(Fields<PuttPullBackLine>& f);

private:
    Ref<LineRenderer> ballLine;
    bool isShowing = false;
    Tween lineTween;
};

}
