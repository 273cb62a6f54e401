#pragma once
#include <concepts>
#include <cstddef>

#include "engine/math/ContentHash.h"
#include "engine/math/Vector.h"
#include "engine/picture/Image.h"

struct SDL_Window;

// A thin layer over OpenGL ES 3.0: what is drawn with, and where to. Everything here belongs to the thread that draws.
// Resources may outlive their device; the context goes with the last of them.
namespace engine {

class GraphicsContext;

// Rgba16F can be read, but drawn to only where the device allows.
enum class PixelFormat { Rgba8, R8, Rg8, Rgba16F, Depth };
enum class Filter { Nearest, Linear, Mipmaps };  // Mipmaps: linear in between, too
enum class Wrap { Clamp, Repeat };

class Texture {
public:
    struct Settings {
        int width = 1, height = 1;
        PixelFormat format = PixelFormat::Rgba8;
        Filter filter = Filter::Linear;
        Wrap wrap = Wrap::Clamp;
        bool comparesDepth = false;  // read by sampler2DShadow
        friend bool operator==(const Settings&, const Settings&) = default;
    };
    Texture(std::shared_ptr<GraphicsContext> context, const Settings& settings);
    ~Texture();
    Texture& operator=(Texture&&) = delete;

    int width() const { return setup.width; }
    int height() const { return setup.height; }
    const Settings& settings() const { return setup; }
    // What was drawn to has its bottom row first: v = 0 is the bottom, where pictures that were written have their top.
    bool isDrawnTo() const { return drawnTo; }

    // Rows follow each other without gaps, in the texture's format. The first row is v = 0. With mipmaps, finish with
    // buildMipmaps. Takes this thread some 0.3 ms for each MB: write large pictures over several frames.
    void write(int x, int y, int width, int height, const void* pixels);
    void write(const void* pixels) { write(0, 0, setup.width, setup.height, pixels); }
    void buildMipmaps();

private:
    friend class GraphicsDevice;
    friend class RenderTarget;
    friend class ShaderProgram;
    std::shared_ptr<GraphicsContext> context;
    Settings setup;
    bool drawnTo = false;
    unsigned id = 0;
};
using TexturePointer = std::shared_ptr<Texture>;

// Something to draw to: one colour texture, a depth texture, or both.
class RenderTarget {
public:
    RenderTarget(std::shared_ptr<GraphicsContext> context, TexturePointer color, TexturePointer depth);
    // Smooth edges: four points are drawn for each one of the picture, and become one when drawing goes on elsewhere.
    RenderTarget(std::shared_ptr<GraphicsContext> context, TexturePointer smoothed);
    ~RenderTarget();
    RenderTarget& operator=(RenderTarget&&) = delete;

    int width() const { return (colorTexture ? colorTexture : depthTexture)->width(); }
    int height() const { return (colorTexture ? colorTexture : depthTexture)->height(); }
    const TexturePointer& color() const { return colorTexture; }
    const TexturePointer& depth() const { return depthTexture; }
    Image read() const;  // waits until everything is drawn; for Rgba8 only

private:
    friend class GraphicsDevice;
    void smooth() const;
    std::shared_ptr<GraphicsContext> context;
    TexturePointer colorTexture, depthTexture;
    unsigned id = 0;
    unsigned manyPoints = 0, buffers[2] = {};  // what is drawn to instead, with its colours and depths
};
using RenderTargetPointer = std::shared_ptr<RenderTarget>;

class GpuBuffer {
public:
    enum class Use { Vertices, Indices, Block };
    GpuBuffer(std::shared_ptr<GraphicsContext> context, Use use);
    ~GpuBuffer();
    GpuBuffer& operator=(GpuBuffer&&) = delete;

    // Replaces all. Fine each frame: what is still being drawn keeps the old content.
    void write(const void* data, std::size_t size);
    void writePart(std::size_t offset, const void* data, std::size_t size);  // within what was written before
    template <class T>
    void write(std::span<const T> values) {
        write(values.data(), values.size_bytes());
    }
    template <class T>
    void write(const std::vector<T>& values) {
        write(values.data(), values.size() * sizeof(T));
    }
    std::size_t size() const { return length; }

private:
    friend class GraphicsDevice;
    friend class Geometry;
    std::shared_ptr<GraphicsContext> context;
    Use use;
    unsigned id = 0;
    std::size_t length = 0;
};
using BufferPointer = std::shared_ptr<GpuBuffer>;

// How a buffer's bytes become the inputs of a vertex shader.
struct VertexInput {
    // Whole numbers arrive as 0..1 or -1..1 unless `asIs`.
    enum Kind { Float, Byte, UnsignedByte, Short, UnsignedShort };
    int location = 0;
    int parts = 3;  // 1 to 4
    int offset = 0;
    Kind kind = Float;
    bool asIs = false;  // whole numbers arrive as floats of their value
};
struct VertexStream {
    BufferPointer buffer;
    int stride = 0;
    std::vector<VertexInput> inputs;
    bool perInstance = false;
};

// Buffers and how they are read. Indices are 16 or 32 bit whole numbers, or there are none.
class Geometry {
public:
    enum class Index { None, Short, Long };
    Geometry(std::shared_ptr<GraphicsContext> context, std::vector<VertexStream> streams, BufferPointer indices,
             Index kind);
    ~Geometry();
    Geometry& operator=(Geometry&&) = delete;

    const std::vector<VertexStream>& streams() const { return inputs; }
    const BufferPointer& indices() const { return indexBuffer; }
    // Lets per-instance streams begin at this instance of their buffer.
    void beginInstancesAt(int first);

private:
    friend class GraphicsDevice;
    void point(const VertexStream& stream, int firstInstance);
    std::shared_ptr<GraphicsContext> context;
    std::vector<VertexStream> inputs;
    BufferPointer indexBuffer;
    Index kind;
    unsigned id = 0;
    int firstInstance = 0;
};
using GeometryPointer = std::shared_ptr<Geometry>;

// The name of a shader's value as a number, made while compiling where the name is written out.
struct ValueName {
    std::uint32_t id;
    explicit constexpr ValueName(std::uint32_t id) : id(id) {}
    template <std::convertible_to<std::string_view> T>
    constexpr ValueName(const T& name) : id(nameHash(name)) {}
    friend constexpr auto operator<=>(const ValueName&, const ValueName&) = default;
};

class Properties;

// Sources begin after "#version 300 es" and the precision lines; keywords stand before them as #define lines.
// Uniform blocks are bound by name: "Frame" to 0, "Object" to 1, "Extra" to 2.
class ShaderProgram {
public:
    // Throws with the compiler's words.
    ShaderProgram(std::shared_ptr<GraphicsContext> context, std::string_view name, std::string_view vertex,
                  std::string_view fragment, std::span<const std::string> keywords);
    ~ShaderProgram();
    ShaderProgram& operator=(ShaderProgram&&) = delete;

    // Values stay until they are set again, and are 0 before. Names that the program has no use for are skipped; so are
    // parts that the shader does not ask for, and those that are missing are 0.
    template <class T>
    void set(ValueName name, const T& value) {
        if (Uniform* uniform = find(name)) set(*uniform, value);
    }

    // Every value from the last of these that has it. What an earlier call found and this one does not is 0 again.
    void take(std::span<const Properties* const> sources);

    unsigned number() const { return id; }  // its own; later programs have higher ones

private:
    friend class GraphicsDevice;
    struct Uniform {
        ValueName name;
        unsigned type;
        int location;
        int unit;                 // of a sampler, or -1
        std::size_t parts;        // numbers in one of it
        std::vector<float> sent;  // what the graphics system has
        bool isTaken = false;
    };
    Uniform* find(ValueName name);
    void set(Uniform& uniform, float value) { write(uniform, {&value, 1}); }
    void set(Uniform& uniform, const Vec2& value) { write(uniform, {&value.x, 2}); }
    void set(Uniform& uniform, const Vec3& value) { write(uniform, {&value.x, 3}); }
    void set(Uniform& uniform, const Vec4& value) { write(uniform, {&value.x, 4}); }
    void set(Uniform& uniform, const Mat4& value) { write(uniform, {&value[0].x, 16}); }
    void set(Uniform& uniform, std::span<const Vec4> values) {  // an array
        if (!values.empty()) write(uniform, {&values[0].x, values.size() * 4});
    }
    void set(Uniform& sampler, const TexturePointer& texture);
    void write(Uniform& uniform, std::span<const float> numbers);
    void forget(Uniform& uniform);
    void send(const Uniform& uniform, std::size_t numbers);
    std::shared_ptr<GraphicsContext> context;
    std::vector<Uniform> uniforms;         // by name
    std::vector<TexturePointer> textures;  // by unit
    unsigned id = 0;
};
using ProgramPointer = std::shared_ptr<ShaderProgram>;

enum class Blend {
    None,
    Normal,         // by alpha
    Premultiplied,  // colours are multiplied by alpha already
    Add,
    Multiply,
};
enum class Cull { None, Back, Front };
enum class Primitive { Triangles, TriangleStrip, Lines };

struct ScissorBox {
    int x = 0, y = 0, width = 0, height = 0;  // pixels from the top left
    friend bool operator==(const ScissorBox&, const ScissorBox&) = default;
};

struct DrawState {
    Blend blend = Blend::None;
    bool testsDepth = false, writesDepth = false, writesColor = true;
    Cull cull = Cull::None;  // front faces turn clockwise, as seen in our left-handed world
    float depthOffset = 0;   // pushes away from the eye: shadow maps
    std::optional<ScissorBox> scissor;
    friend bool operator==(const DrawState&, const DrawState&) = default;
};

class GraphicsDevice {
public:
    struct Settings {
        int width = 720, height = 1280;
        std::string title;
        enum class Window { Hidden, Shown } window = Window::Hidden;  // Hidden needs no display
        bool isResizable = true;
    };
    explicit GraphicsDevice(const Settings& settings);  // throws std::runtime_error, saying what the system lacks
    ~GraphicsDevice();
    GraphicsDevice& operator=(GraphicsDevice&&) = delete;

    static bool hasDisplay();

    TexturePointer texture(const Texture::Settings& settings, const void* pixels = nullptr);
    TexturePointer texture(const Image& image, Filter filter = Filter::Mipmaps, Wrap wrap = Wrap::Clamp);
    RenderTargetPointer target(int width, int height, bool withDepth = true);
    RenderTargetPointer target(TexturePointer color, TexturePointer depth = nullptr);
    // For a step in between: free again for the next borrower once nobody holds it. Its content is whatever was left in
    // it.
    enum class With { nothing, depth, smoothEdges };
    RenderTargetPointer borrow(const Texture::Settings& color, With with = With::depth);
    bool canDrawTo(PixelFormat format);
    RenderTargetPointer smoothTarget(int width, int height);
    BufferPointer buffer(GpuBuffer::Use use);
    template <class T>
    BufferPointer buffer(GpuBuffer::Use use, const std::vector<T>& values) {
        auto made = buffer(use);
        made->write(values);
        return made;
    }
    GeometryPointer geometry(std::vector<VertexStream> streams, BufferPointer indices = nullptr,
                             Geometry::Index kind = Geometry::Index::Short);
    // Made once for each name and set of keywords.
    ProgramPointer program(std::string_view name, std::string_view vertex, std::string_view fragment,
                           std::vector<std::string> keywords = {});

    // The window's size in pixels; it changes with the window.
    int width() const;
    int height() const;
    SDL_Window* window() const;

    // Everything after this goes there; none is the window. The whole target is the viewport.
    void drawTo(RenderTarget* target);
    RenderTarget* target() const;
    // Of the part that the next draws cover, in pixels from the top left. drawTo sets it back to the whole target.
    void setViewport(const ScissorBox& box);
    void clear(const Color& color, const std::optional<ScissorBox>& part = {});  // depth, too
    void clearDepth();
    void bindBlock(int binding, const GpuBuffer& buffer);

    // `first` and `count` are corners: indices, or vertices where there are none.
    void draw(const Geometry& geometry, ShaderProgram& program, const DrawState& state, int first, int count,
              int instances = 1, Primitive primitive = Primitive::Triangles);

    Image read();  // the window's content, as it will be shown
    void show();   // ends the frame

    // Since the last call of resetCounts.
    struct Counts {
        int draws = 0;
        std::int64_t triangles = 0;
    };
    const Counts& counts() const { return drawn; }
    void resetCounts() { drawn = {}; }

private:
    void apply(const DrawState& state);
    std::shared_ptr<GraphicsContext> context;
    std::vector<std::pair<std::string, ProgramPointer>> programs;
    struct Lent {
        RenderTargetPointer target;
        With with;
        int unusedFrames;
    };
    std::vector<Lent> lent;
    int targetHeight = 0;
    Counts drawn;
};

class World;

// The device that a world draws with: `world.part<Graphics>().device()`. Made without a window at first use, unless the
// program gave one before. Two worlds may share it.
class Graphics {
public:
    GraphicsDevice& device();
    bool hasDevice() const { return used != nullptr; }
    void use(std::shared_ptr<GraphicsDevice> device) { used = std::move(device); }

private:
    std::shared_ptr<GraphicsDevice> used;
};

}
