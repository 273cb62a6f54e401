#pragma once
#include "engine/describe/Type.h"

namespace engine {

// The path of a file, as blueprints write it. What it leads to is part of the type, so that no sound is taken for a
// mesh.
template <class What>
struct PathOf {
    std::string path;
    friend bool operator==(const PathOf&, const PathOf&) = default;
};
template <class What>
struct TextForm<PathOf<What>> {
    static std::string write(const PathOf<What>& name) { return name.path; }
    static std::optional<PathOf<What>> read(std::string_view text) { return PathOf<What>{std::string(text)}; }
};

}
