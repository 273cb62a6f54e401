#pragma once
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/View.h"

namespace engine {

// Values for a shader by name: of a material, of one renderer, or of all. What a shader does not know it skips.
class Properties {
public:
    using Value = std::variant<float, Vec2, Vec3, Vec4, Mat4, std::vector<Vec4>, TexturePointer>;

    void set(ValueName name, Value value) { at(name) = std::move(value); }
    // An array that is filled anew each frame, without asking for memory each time.
    std::vector<Vec4>& array(ValueName name) {
        Value& value = at(name);
        if (!std::holds_alternative<std::vector<Vec4>>(value)) value = std::vector<Vec4>();
        return std::get<std::vector<Vec4>>(value);
    }
    void remove(ValueName name) {
        std::erase_if(values, [name](auto& entry) { return entry.first == name; });
    }

    template <class T>
    T get(ValueName name, T fallback = {}) const {  // the fallback for another kind, too
        const Value* value = find(name);
        const T* found = value ? std::get_if<T>(value) : nullptr;
        return found ? *found : fallback;
    }
    const Value* find(ValueName name) const;
    bool isEmpty() const { return values.empty(); }
    void clear() { values.clear(); }
    void apply(ShaderProgram& program) const;

private:
    Value& at(ValueName name);                        // made when missing
    std::vector<std::pair<ValueName, Value>> values;  // by name
};

// Where in a picture something is drawn. Numbers between these are fine.
struct Queue {
    static constexpr int background = 1000, solid = 2000, sky = 2400, lastSolid = 2500, transparent = 3000,
                         overlay = 4000;
};

struct DrawItem {
    int queue = Queue::solid;
    int order = 0;       // among what is transparent: higher is drawn later, whatever the distance
    float distance = 0;  // solid things are drawn from near to far, others from far to near
    const Geometry* geometry = nullptr;
    ShaderProgram* program = nullptr;
    DrawState state{.testsDepth = true, .writesDepth = true, .cull = Cull::Back};
    int first = 0, count = 0, instances = 1;
    int firstInstance = 0;
    Primitive primitive = Primitive::Triangles;
    const Mat4* place = nullptr;                // "place" in the shader
    std::array<const Properties*, 3> values{};  // each holds over those before it
};

// What one view draws. Everything that an item points to must last until the list is drawn.
class DrawList {
public:
    void add(const DrawItem& item) { items.push_back(item); }
    void clear() { items.clear(); }
    // `everywhere` holds for all programs, below what each item says. In a mirror, what turned to the right turns to
    // the left: faces are culled the other way round.
    void draw(GraphicsDevice& device, View::Purpose purpose, std::array<const Properties*, 2> everywhere);

private:
    struct Turn {
        std::uint64_t key;
        std::uint32_t item;
    };
    std::vector<DrawItem> items;
    std::vector<Turn> turns;
};

}
