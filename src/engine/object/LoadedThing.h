#pragma once

namespace engine {

// Something that takes memory and is neither node nor component. Textures, meshes, sounds, typefaces and shaders say
// when they come and when they go, which changes a list and costs a frame nothing. For tools that show what fills the
// memory.
class LoadedThing {
public:
    enum class Kind { Texture, Mesh, Sound, Typeface, Shader };
    using Bytes = std::int64_t (*)(const void* thing);

    // Said by the thing itself: when it is made, and first of all when it ends. From any thread.
    static void begins(const void* thing, Kind kind, Bytes bytes, std::string name = {});
    static void ends(const void* thing);
    // Names it; called by the code that knows what it is for.
    static void isCalled(const void* thing, std::string name);

    // All of them in the whole process, the oldest first. Keeping one of these keeps nothing else alive.
    static std::vector<std::shared_ptr<const LoadedThing>> all();

    Kind kind() const { return sort; }
    std::string name() const;  // may be empty
    bool exists() const;
    // What it takes, on the graphics card if it is there; 0 when it is gone. On the thread that draws.
    std::int64_t bytes() const;

private:
    LoadedThing(const void* thing, Kind kind, Bytes measure, std::string name, std::uint64_t age)
        : thing(thing), sort(kind), measure(measure), title(std::move(name)), age(age) {}

    const void* thing;  // none when it is gone
    const Kind sort;
    const Bytes measure;
    std::string title;
    const std::uint64_t age;
};

}
