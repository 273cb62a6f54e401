#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/picture/GraphicsDevice.h"

namespace engine {

// Values for a shader by name: of a material, of one renderer, or of all. What a shader does not know it skips.
class Properties {
public:
    using Value = std::variant<float, Vec2, Vec3, Vec4, Mat4, std::vector<Vec4>, TexturePointer>;

    void set(std::string_view name, Value value) {
        for (auto& [known, old] : values)
            if (known == name) return void(old = std::move(value));
        values.emplace_back(name, std::move(value));
    }
    template <class T> T get(std::string_view name, T fallback = {}) const {  // the fallback for another kind, too
        const Value* value = find(name);
        const T* found = value ? std::get_if<T>(value) : nullptr;
        return found ? *found : fallback;
    }
    const Value* find(std::string_view name) const {
        for (auto& [known, value] : values)
            if (known == name) return &value;
        return nullptr;
    }
    bool isEmpty() const { return values.empty(); }
    void clear() { values.clear(); }
    void apply(ShaderProgram& program) const;

private:
    std::vector<std::pair<std::string, Value>> values;
};

}
