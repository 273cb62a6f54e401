#pragma once
#include "engine/world/Node.h"
#include "presentation/course/HolePicture.h"

namespace engine {
class Camera;
class LineRenderer;
}

namespace Game {

class Flag;

// A hole with a ball, a flag and a camera, to be looked at without anybody playing: for pictures, figures and tests.
class HoleShowcase {
public:
    // From drive on: a moment after something has happened.
    enum class Look { tee, flight, descent, landing, bunker, putt, aim, shore, drive, sand, splash, mark, celebration };

    // Of the current world. Throws std::runtime_error when the hole's files are missing or damaged.
    explicit HoleShowcase(const std::string& path, int groundPoints = 1024);  // "courses/whisper/hole-03"
    ~HoleShowcase();

    void look(Look from);  // moves ball, camera and marks
    engine::Camera& camera() { return *view; }
    HolePicture& picture() { return *shown; }
    bool isParThree() const;
    // The world as the camera sees it now. Waits until it is drawn.
    engine::Image render(int width, int height);
    void run(float seconds);  // time passes unseen

private:
    Vec3 on(Vec2 place, float above = 0) const;
    Vec2 along(float feet, float side = 0) const;  // on the way from the back tee to the cup, and to the right of it
    Vec2 direction(float feet) const;
    Vec2 toCup(Vec2 from) const;
    void placeBall(const Vec3& ground);
    void placeCamera(const Vec3& eye, const Vec3& target, float field);
    void placeBehindTee(float behind, float above, float overTarget, float field);
    void addLife();
    void play(const char* effect, const Vec3& place, const Vec3& ahead, float seconds);
    void showTrail(float share, float height);
    void clearTraces();

    // One look each: the ball lies or flies, and the camera stands where there is something to see.
    void followDescent();
    void layWhereDrivesLand();
    void layInBunker();
    void layForPutt();
    void showAim();
    void lookAtShore();
    void playDrive();
    void playFromSand();
    void playIntoWater();
    void layBehindDent();
    void celebrate();

    std::shared_ptr<HoleScene> scene;
    std::unique_ptr<HolePicture> shown;
    engine::Node* root;
    engine::Node* ball;
    engine::Node* effects;
    Flag* flag;
    BallTraces traces;
    engine::Camera* view;
    engine::LineRenderer* trail;
    Vec3 tee, cup;
    std::vector<Vec2> way;
    float length = 0;
};

}
