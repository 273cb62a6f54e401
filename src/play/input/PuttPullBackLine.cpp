/*
 * Fades a line between two points in and out by tweening its opacity, while its points are set
 * separately and can move during a fade.
 */
#include "play/input/PuttPullBackLine.h"

namespace Game {

static const ComponentClass<PuttPullBackLine> puttPullBackLineClass("PuttPullBackLine");

static constexpr Seconds fadeInTime{0.2}, fadeOutTime{0.1};

void PuttPullBackLine::describe(Fields<PuttPullBackLine>& f) { f("ballLine", &PuttPullBackLine::ballLine); }

void PuttPullBackLine::created() {
    ballLine->opacity = 0;
    ballLine->ownMaterial().testsDepth = false;
}

void PuttPullBackLine::displayPullBackLine(bool isShown) {
    // A repeated request ends here, so a fade under way isn't started again.
    if (std::exchange(isShowing, isShown) == isShown) return;
    lineTween.kill();
    lineTween = tween(this, ballLine->opacity, isShown ? 1.0f : 0.0f, isShown ? fadeInTime : fadeOutTime,
                      [this](float opacity) { ballLine->opacity = opacity; });
}

void PuttPullBackLine::setPositions(const Vec3& start, const Vec3& end) { ballLine->setPoints({start, end}); }

}
