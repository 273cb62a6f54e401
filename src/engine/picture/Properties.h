#pragma once
#include <utility>
#include <variant>
#include <vector>

#include "engine/picture/GraphicsDevice.h"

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

}
