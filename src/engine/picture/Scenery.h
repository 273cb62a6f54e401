#pragma once
#include "engine/object/Object.h"
#include "engine/picture/DrawList.h"

namespace engine {

class Camera;
class Material;
class Scenery;
class World;

// Something in the world that can be seen. It belongs to the picture from `Scenery::add` to `remove`.
class Drawable {
public:
    virtual ~Drawable() = default;
    // Pictures of its own that this one needs, such as a mirror's. Called before anything of the view is drawn.
    virtual void prepare(Scenery&, const View&) {}
    virtual void draw(Scenery& scenery, const View& view, DrawList& list) = 0;
    virtual LayerMask layers() const { return 1; }
    virtual bool isSeenBy(const View& view) { return (layers() & view.layers) && !view.root; }
    // Draws its triangles again where they touch the box, with everything else as `decal` says: shades, rings and lines
    // that lie on it. Its vertex shader must place "point" (input 0) at toClip * place * point. Only ground does that.
    virtual void receive(const View&, const Vec3& low, const Vec3& high, const DrawItem& decal, DrawList&) {
        (void)low, (void)high, (void)decal;
    }
};

// Sun, air and sky. Distances in feet.
struct Atmosphere {
    Vec3 sun{0.6f, 0.4226f, 0.68f};  // from the ground towards it, of length 1
    float waterHeight = 0;           // ground mist lies on it
    bool hasHaze = true;
    float haze = 1;  // how soon the distance pales, and how much mist lies over the ground
    struct Sky {
        float clouds = 0.5f;  // 0: a few streaks; 1: half of the sky
        float ridges = 1;     // their height
        float turn = 0;       // 0 to 1: which part of both is seen
    } sky;
};

// How much of a device's time the world's picture may take. Points of the screen that are drawn: 49 %, 64 %, all. With
// the lowest one, what is drawn may also leave out what nobody needs to play.
enum class PictureQuality { low, medium, high };

// What becomes of the steps along slanted edges. `softened` finds them in the finished picture. `smooth` draws four
// samples of each point: the finest, for graphics cards.
enum class PictureEdges { asDrawn, softened, smooth };

// Draws the world (`world.part<Scenery>()`): all that is there, from where a camera stands, into the window or a
// texture. In each frame its cameras draw by themselves, unless the world has no graphics device.
class Scenery final : public Object {
public:
    explicit Scenery(World& world);
    ~Scenery() override;

    GraphicsDevice& device();
    World& world;

    void add(Drawable& drawable) { drawables.push_back(&drawable); }
    void remove(Drawable& drawable) { std::erase(drawables, &drawable); }
    const std::vector<Drawable*>& all() const { return drawables; }

    std::vector<Camera*> cameras;  // the active ones
    void drawCamera(const Camera& camera);
    Vec2 screenSize();  // pixels; without a device, what the game's Device says
    PictureQuality quality = PictureQuality::high;
    // Share of the screen's points that the world is drawn with, each way; less quality takes more away.
    float resolution = 1;
    PictureEdges edges = PictureEdges::asDrawn;  // of the world; the lowest quality has no time for any of it
    // What cameras draw to instead of the window, such as a picture to be written into a file.
    RenderTargetPointer screen;

    Atmosphere atmosphere;
    // For every shader. "_GlobalDim" darkens all of the world's picture: 0 not at all, 1 to black.
    Properties shared;
    bool hasUsualDay() const { return daylight() == Vec2(1, 0); }

    // For every material, besides its own.
    void enable(const std::string& keyword);
    void disable(const std::string& keyword);
    const std::vector<std::string>& keywords() const { return keywordList; }
    int keywordRevision() const { return revision; }  // changes with them; no other scenery has the same

    enum class Background { Sky, Color, Depth };  // Depth: only the depth is cleared, what was drawn stays behind
    // `target` none: the window. `part` none: all of it.
    void draw(const View& view, RenderTarget* target, Background background = Background::Sky, const Color& color = {},
              const std::optional<ScissorBox>& part = {});

    // Lays a picture over the target, or over a part of it, through a material's shader when there is one; `pass` is a
    // keyword for a shader that does several things. `to` none: the window.
    void copy(const TexturePointer& from, RenderTarget* to, const std::optional<ScissorBox>& part = {},
              const Material* through = nullptr, std::string_view pass = {});

    // Compiles the material's shader now, and not when it is first seen. `way`: as its renderer draws, see
    // Renderer::way.
    void makeReady(const Material& material, std::string_view way = {});

    const TexturePointer& noise();   // what shaders know under this name
    const Geometry& wholePicture();  // one triangle over all of it; its shader knows the corners as gl_VertexID 0 to 2
    double seconds = 0;              // that clouds, water and drops have been moving: the game's time

    void writeFrame(const View& view);  // for drawings outside `draw`

private:
    std::vector<Drawable*> drawables;
    std::vector<Camera*> inTurn;  // of one frame, the lowest depth first
    Properties standard;          // what holds where nobody says anything
    DrawList list;
    float brightness = 1;
    // What a place says as "_DayLight": the sun's share that comes through, and how golden all is.
    Vec2 daylight() const { return shared.get("_DayLight", Vec2(1, 0)); }
    std::vector<std::string> keywordList;
    int revision;
    std::shared_ptr<const Material> unchanged;  // copies as it is
    BufferPointer frameBlock;
    GeometryPointer corners;
    std::unique_ptr<class Sky> sky;
    TexturePointer noiseTile;
};

// Morning sky with long flat clouds, and three rings of hills in the haze, behind everything else.
class Sky {
public:
    void draw(Scenery& scenery, const View& view, DrawList& list);

private:
    void build(Scenery& scenery);
    std::array<std::pair<ProgramPointer, ProgramPointer>, 2> programs;  // of sky and hills; [1]: for a usual day
    GeometryPointer hills;
    int hillCorners = 0;
    Properties values;  // of its shaders
};

}
