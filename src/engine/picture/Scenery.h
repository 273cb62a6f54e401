#pragma once
#include <functional>
#include <vector>

#include "engine/picture/DrawList.h"

namespace engine {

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
};

// Sun, air and sky. Distances in feet.
struct Atmosphere {
    Vec3 sun{0.6f, 0.4226f, 0.68f};  // from the ground towards it, of length 1
    float waterHeight = 0;           // ground mist lies on it
    bool hasHaze = true;
};

// Draws the world (`world.part<Scenery>()`): all that is there, from where a camera stands, into the window or a texture.
class Scenery {
public:
    explicit Scenery(World& world);
    ~Scenery();

    GraphicsDevice& device();
    World& world;

    void add(Drawable& drawable) { drawables.push_back(&drawable); }
    void remove(Drawable& drawable) { std::erase(drawables, &drawable); }

    Atmosphere atmosphere;
    Properties shared;                  // for every shader
    std::vector<std::string> keywords;  // for every material: see Material

    enum class Background { Sky, Color, Depth };  // Depth: only the depth is cleared, what was drawn stays behind
    // `target` none: the window.
    void draw(const View& view, RenderTarget* target, Background background = Background::Sky, const Color& color = {});

    const TexturePointer& noise();   // what shaders know under this name
    const Geometry& wholePicture();  // one triangle over all of it; its shader knows the corners as gl_VertexID 0 to 2
    double seconds = 0;             // that clouds, water and drops have been moving

    void writeFrame(const View& view);  // for drawings outside `draw`

private:
    std::vector<Drawable*> drawables;
    BufferPointer frameBlock;
    GeometryPointer corners;
    std::unique_ptr<class Sky> sky;
    TexturePointer noiseTile;
};

}
