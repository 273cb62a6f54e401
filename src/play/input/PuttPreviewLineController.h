#pragma once
#include "engine/picture/LineRenderer.h"
#include "engine/tween/Tween.h"
#include "play/input/Golfer.h"

namespace Game {

class GenericPSEffect;
class PuttEndMarker;

// Helps with a putt: shows the slopes of the green, and the way that the ball would roll.
class PuttPreviewLineController : public Component {
public:
    enum class PuttPreviewSimResults { MISS, OVERSHOOT, WILL_SINK };

    static PuttPreviewLineController* current();  // the one on the course; none before the first hole

    Ref<PuttEndMarker> puttEndMarker;
    Ref<GenericPSEffect> puttBeamEffect;  // at the cup, while the ball would drop
    // A putt that is too hard has a dark line: so everybody tells it from the light one, whatever colours they see.
    Color normalColor = Palette::cream, overShotPuttColor = Palette::hazard;
    float offsetTrailFeet = 0.5f;      // free around the ball
    float beginEndFadePercent = 0.8f;  // the line fades from this share of its length on
    Ref<Golfer> golfer;

    // Simulates the putt before it returns, and tells whether it would drop. An error is thrown once after each reset.
    void renderPuttPreviewLine(const std::function<void(PuttPreviewSimResults)>& onSimComplete);
    void reset();  // hides the line
    bool isVisible() const { return visible; }

    void showSlopes(bool isShown);  // fades in and out over the whole green

    void created() override;
    static void describe(Fields<PuttPreviewLineController>& f);

private:
    void lateUpdate() override;
    void disabled() override;
    void draw(const ShotReplayDataModel& replay, const Vec3& hole);
    void showBeam(bool isShown, const Vec3& hole);
    void changeColor(const Color& color);
    void applyColor(const Color& color);

    Ref<LineRenderer> lineRenderer;
    Color shownColor = Palette::cream, targetColor = Palette::cream;
    Tween colorChange;
    bool visible = false, willSink = false, bubbleUpSimExceptions = true;
    bool slopesShown = false;
    float slopeOpacity = 0;
};

// Stands near the end of a long putt's line, so that the end can be seen over a rise. Feet.
class PuttEndMarker : public Component {
public:
    static constexpr float MIN_LINE_DIST_FROM_BALL = 14, MIN_DIST_BETWEEN_BALL_AND_FLAG = 25;
    static constexpr float MARKER_DIST_FROM_END_OF_LINE = 1, MIN_ELEVATION = 3;

    void onDrawingPuttPreviewLine(const Vec3& flagPosition, const std::vector<Vec3>& linePositions);
    void setActive(bool isActive);

    void created() override;

private:
    void setAlpha(float alpha);
    Ref<Renderer> marker;
    float alpha = 0, targetAlpha = 0;
    Tween fade;
};

}
