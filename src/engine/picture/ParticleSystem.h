#pragma once
#include "engine/math/Curve.h"
#include "engine/picture/Renderer.h"

namespace engine {

// Many small pictures or dots that fly out of a node: sand, drops, sparks, leaves. Times are those of the game.
class ParticleSystem final : public Renderer {
public:
    struct Range {
        float from = 0, to = 0;
        friend bool operator==(const Range&, const Range&) = default;
    };
    struct Burst {
        float time = 0;  // seconds after the start
        int count = 30;
        static void describe(auto& f) { f("time", &Burst::time), f("count", &Burst::count); }
    };
    // Another system whose particles come out of this one's: a shell that bursts, a spark that smokes.
    struct Follower {
        enum class When { born, flying, gone };
        Ref<ParticleSystem> system;
        When when = When::gone;
        float count = 10;  // for each particle; while it flies, a second
        static void describe(auto& f) {
            f("system", &Follower::system), f("when", &Follower::when), f("count", &Follower::count);
        }
    };
    ParticleSystem();

    float delay = 0;     // seconds before it begins
    float duration = 1;  // seconds in which it emits
    bool loops = false, playsAtStart = false;
    float rate = 0;  // particles a second, evenly along the way of a node that moves
    std::vector<Burst> bursts;
    std::vector<Follower> followers;
    int most = 500;  // alive at once
    Range life{0.6f, 1}, speed{6, 10}, size{0.2f, 0.4f},
        turning{0, 0};     // seconds, feet a second, feet, degrees a second
    float spread = 25;     // degrees around the node's z axis; 180: everywhere
    float radius = 0;      // feet around the node in which they begin
    Vec2 area{0};          // or within a rectangle across the node's z axis, feet
    Vec3 pull{0, -32, 0};  // feet a second, each second
    float drag = 0;        // share of the speed that is lost in a second
    Curve sizes;           // over a particle's life; empty: even
    Gradient colors;       // over a particle's life
    Color startColor{1, 1, 1, 1};
    Vec2 cells{1};          // the picture holds so many across and down, shown one after the other over a life
    bool isPlaced = false;  // particles move with the node
    float stretch = 0;      // seconds of its way that a particle is long
    float largest = 0;      // on the screen, in units of a canvas 1080 wide; 0: as large as it is
    float fadesNear = 0;    // feet from the eye within which particles fade, so that none hides the view

    // With all systems below the node, in which case they count as one. Playing again starts from the beginning.
    enum class Reach { one, all };
    void play() { play(Reach::all); }
    void play(Reach reach);
    void stop() { stop(Reach::all); }  // emits no more; what flies, flies on
    void stop(Reach reach);
    void clear() { clear(Reach::all); }
    void clear(Reach reach);
    void SetEmissionRate(int particlesPerSecond) { rate = float(particlesPerSecond); }  // for animations
    bool isEmitting() const { return emits; }
    bool isPlaying() const;  // emits, or something still flies, here or below
    Event<> onStopped;       // once everything has landed
    int count() const { return int(particles.size()); }

    void draw(Scenery& scenery, const View& view, DrawList& list) override;
    static void describe(Fields<ParticleSystem>& f);

private:
    struct Particle {
        Vec3 place, speed;
        float age, life, size, turn, turning;
    };
    struct Point {
        Vec4 middle, way;
        std::uint8_t color[4];
        float cell;
    };
    template <class F>
    void each(Reach reach, F&& call);
    void started() override;
    void lateUpdate() override;
    // `seconds`: evenly within those that have just passed; 0: all now.
    void emit(int count, float seconds);
    Particle make(const Mat4& place);
    void bear(Particle particle);
    void move(Particle& particle, float seconds) const;
    void moveAll(float seconds);
    void follow(Follower::When when, const Particle& particle, float share);

    std::vector<Particle> particles;
    bool emits = false, wasPlaying = false;
    float played = 0, debt = 0;
    Vec3 lastPlace{0};
    std::vector<Point> points;
    BufferPointer buffer;
    GeometryPointer geometry;
};

template <>
struct TextForm<ParticleSystem::Range> {  // "4" or "4..6"
    static std::string write(const ParticleSystem::Range& range);
    static std::optional<ParticleSystem::Range> read(std::string_view text);
};

}
