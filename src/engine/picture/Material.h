#pragma once
#include "engine/describe/Fields.h"
#include "engine/files/Content.h"
#include "engine/math/Palette.h"
#include "engine/picture/DrawList.h"

namespace engine {

class Scenery;
class World;

// Shaders that materials choose by name; game code may add its own, each in the .cpp file of its owner:
//     static const ShaderKind rings("rings", ringsVertex, ringsFragment);
// The texts follow the rules of materialShader, in SceneShader.h.
struct ShaderKind {
    ShaderKind(std::string name, std::string_view vertex, std::string_view fragment);
};

Vec4 inLight(const Color& color);  // as shaders compute with it

// How a surface looks. Shared by the renderers that show it: what changes one of them only belongs into that renderer's
// own values, or into a copy.
class Material {
public:
    std::string name;
    std::string shader = "surface";
    Properties values;  // "color" in linear light, and what the shader knows else: see materialShader
    int queue = Queue::solid;
    Blend blend = Blend::None;
    Cull cull = Cull::Back;
    bool testsDepth = true, writesDepth = true;

    void setColor(ValueName value, const Color& color);
    Color color(ValueName value = "color") const;
    void setPicture(TexturePointer picture);  // or none

    void enable(const std::string& keyword) { changeKeyword(keyword, true); }
    void disable(const std::string& keyword) { changeKeyword(keyword, false); }
    bool isEnabled(const std::string& keyword) const { return keywords.contains(keyword); }

    // With the material's keywords, those of the whole scenery, and one for the way of drawing.
    ShaderProgram& program(Scenery& scenery, std::string_view way = {}) const;

private:
    void changeKeyword(const std::string& keyword, bool isOn);
    std::set<std::string> keywords;
    struct Made {
        std::string way;
        int sceneryRevision;
        ProgramPointer program;
    };
    mutable std::vector<Made> programs;
};
using MaterialPointer = std::shared_ptr<Material>;
MaterialPointer seeThroughMaterial(std::string shader);  // for what has two sides and hides nothing: lines, smoke

// As blueprints write a material: "flag/cloth" is materials/flag/cloth.json.
using MaterialName = PathOf<Material>;

// All materials of a game (`world.part<Materials>()`). A file says what differs from a plain cream surface:
//     { "color": "brass", "picture": "course/rope", "blend": "Normal", "keywords": ["FLAT"], "numbers": { "hem": 0.09 }
//     }
class Materials {
public:
    explicit Materials(World& world) : world(world) {}
    bool exists(const std::string& path) const;
    MaterialPointer find(const std::string& path);  // what is missing or wrong in its file is told once
    MaterialPointer plain();

private:
    MaterialPointer load(const std::string& path);
    World& world;
    std::unordered_map<std::string, MaterialPointer> materials;
};

}
