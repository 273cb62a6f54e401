/*
 * Turns the JSON files of materials into shared Material objects and finds the shader program that
 * each is drawn with. Materials::find answers from its map; on a miss, load lays what the file
 * says over a copy of plain(). ShaderKind constructors fill one registry of shader texts, from
 * which Material::program looks up its own by name when it draws. The finished program is kept for
 * each way of drawing until a keyword of the material or the scenery's revision changes. Colours
 * enter through setColor in linear light and come back through color() as a screen shows them.
 */
#include "engine/picture/Material.h"

#include "engine/files/WrittenFile.h"
#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/PictureFile.h"
#include "engine/picture/SceneShader.h"
#include "engine/picture/Scenery.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// Views only: the texts given to a ShaderKind have to live as long as the registry does.
struct ShaderTexts {
    std::string_view vertex, fragment;
};
// A static inside a function is made on first use, so ShaderKind objects in other .cpp files can
// register before main, in whatever order their files are initialised.
std::map<std::string, ShaderTexts>& shaderKinds() {
    static std::map<std::string, ShaderTexts> all;
    return all;
}

using ColorName = PathOf<Color>;  // "sand/60%"

// What a material's file may say.
struct MaterialFile {
    std::string shader = "surface", picture;
    ColorName color;
    Blend blend = Blend::None;
    // Optional, so that load can tell a queue that was left out from one that was chosen.
    std::optional<int> queue;
    bool twoSided = false;
    std::vector<std::string> keywords;
    OrderedMap<std::string, float> numbers;
    OrderedMap<std::string, ColorName> colors;

    static void describe(Fields<MaterialFile>& f) {
        f("shader", &MaterialFile::shader);
        f("color", &MaterialFile::color);
        f("picture", &MaterialFile::picture);
        f("blend", &MaterialFile::blend);
        f("queue", &MaterialFile::queue);
        f("twoSided", &MaterialFile::twoSided);
        f("keywords", &MaterialFile::keywords);
        f("numbers", &MaterialFile::numbers);
        f("colors", &MaterialFile::colors);
    }
};

std::string mistakeInColor(const std::string& text, Written&) {
    return readColor(text) ? "" : "\"" + text + "\" is no colour";
}

}

static std::string fileOf(const std::string& name) { return "materials/" + name + ".json"; }

ShaderKind::ShaderKind(std::string name, std::string_view vertex, std::string_view fragment) {
    // A later kind of the same name replaces the texts of the earlier one.
    shaderKinds()[std::move(name)] = {vertex, fragment};
}

constexpr float screenPower = 2.2f;  // as the shaders turn linear light into what a screen shows

// Only red, green and blue are bent: 0.5 becomes about 0.22. Alpha is a share, not light, and
// stays as it is.
Vec4 inLight(const Color& color) {
    return {power(color.r, screenPower), power(color.g, screenPower), power(color.b, screenPower), color.a};
}

void Material::setColor(ValueName value, const Color& color) { values.set(value, inLight(color)); }

// Undoes inLight, so 0.22 comes back as about 0.5. A value that was never set reads as white.
Color Material::color(ValueName value) const {
    Vec4 linear = values.get(value, Vec4(1));
    auto shown = [](float part) { return power(part, 1 / screenPower); };
    return {shown(linear.x), shown(linear.y), shown(linear.z), linear.w};
}

void Material::setPicture(TexturePointer picture) {
    // What was drawn to has its bottom row first.
    values.set("_MainTex_ST", picture && picture->isDrawnTo() ? Vec4(1, -1, 0, 1) : Vec4(1, 1, 0, 0));
    // The pointer may be moved only now, as the choice above still had to ask it.
    if (picture)
        values.set("_MainTex", std::move(picture));
    else
        values.remove("_MainTex");
}

void Material::changeKeyword(const std::string& keyword, bool isOn) {
    // Programs are thrown away only on a real change; enabling a keyword twice costs nothing.
    if (isOn ? keywords.insert(keyword).second : keywords.erase(keyword) > 0) programs.clear();
}

static bool isKnown(const std::string& keyword, const ShaderTexts& shader) {
    // Matches the end of both "#ifdef FLAT" and "#ifndef FLAT". The line break keeps FLAT from
    // being found in FLATTER.
    const std::string asked = "def " + keyword + "\n";
    return materialShader(shader.vertex).find(asked) != std::string::npos ||
           materialShader(shader.fragment).find(asked) != std::string::npos;
}

ShaderProgram& Material::program(Scenery& scenery, std::string_view way) const {
    for (const Made& made : programs)
        if (made.way == way && made.sceneryRevision == scenery.keywordRevision()) return *made.program;
    auto found = shaderKinds().find(shader);
    // The fallback needs a kind called "surface" to be registered by the time something is drawn.
    if (found == shaderKinds().end()) {
        tellContentMistake(fileOf(name) + ": no shader is called \"" + shader + "\"");
        found = shaderKinds().find("surface");
    }
    // A set is walked in sorted order, so the material's own keywords come out the same whatever
    // order they were enabled in.
    std::vector<std::string> all(keywords.begin(), keywords.end());
    // Those that the shader has no use for would only make it be compiled again.
    for (const auto& keyword : scenery.keywords())
        if (!keywords.contains(keyword) && (found->second.vertex.find(keyword) != std::string_view::npos ||
                                            found->second.fragment.find(keyword) != std::string_view::npos))
            all.push_back(keyword);
    if (!way.empty()) all.emplace_back(way);
    // The outdated entry of this way goes first, which leaves at most one for each way.
    std::erase_if(programs, [&](const Made& made) { return made.way == way; });
    programs.push_back({std::string(way), scenery.keywordRevision(),
                        scenery.device().program(found->first, materialShader(found->second.vertex),
                                                 materialShader(found->second.fragment), std::move(all))});
    return *programs.back().program;
}

MaterialPointer seeThroughMaterial(std::string shader) {
    auto material = std::make_shared<Material>();
    material->shader = std::move(shader);
    material->queue = Queue::transparent;
    material->blend = Blend::Normal;
    material->cull = Cull::None;
    // Without a depth of its own, it cannot hide things drawn after it. Depth is still tested, so
    // nearer solid things cover it.
    material->writesDepth = false;
    return material;
}

bool Materials::exists(const std::string& path) const { return world.part<Content>().exists(fileOf(path)); }

MaterialPointer Materials::plain() {
    // The plain material lives in the same map, under the empty path.
    auto& material = materials[""];
    if (!material) {
        material = std::make_shared<Material>();
        material->setColor("color", Palette::cream);
    }
    return material;
}

MaterialPointer Materials::find(const std::string& path) {
    if (auto found = materials.find(path); found != materials.end()) return found->second;
    // The right side runs first, so a load that throws leaves no empty entry behind.
    return materials[path] = load(path);
}

MaterialPointer Materials::load(const std::string& path) {
    auto& content = world.part<Content>();
    const auto file = readWrittenFile<MaterialFile>(content, fileOf(path), {{typeid(ColorName), mistakeInColor}});
    auto material = std::make_shared<Material>(*plain());
    material->name = path;
    material->shader = file.shader;
    material->blend = file.blend;
    // A queue in the file wins over the one that follows from the blend, but has no say in
    // writesDepth, which depends on the blend alone.
    material->queue = file.queue.value_or(file.blend == Blend::None ? Queue::solid : Queue::transparent);
    material->writesDepth = file.blend == Blend::None;
    if (file.twoSided) material->cull = Cull::None;
    for (const auto& keyword : file.keywords) {
        material->enable(keyword);
        const auto shader = shaderKinds().find(file.shader);
        if (shader != shaderKinds().end() && !isKnown(keyword, shader->second))
            tellContentMistake(fileOf(path) + ": unknown keyword \"" + keyword + "\"");
    }
    // Numbers go in unchanged, colours in linear light. The file's own "color" is set last and so
    // wins over an entry "color" among "colors".
    for (const auto& [name, number] : file.numbers) material->values.set(name, number);
    for (const auto& [name, color] : file.colors) material->setColor(name, *readColor(color.path));
    if (!file.color.path.empty()) material->setColor("color", *readColor(file.color.path));
    // Without a graphics device the picture is not even read, and the material keeps its colour
    // alone.
    if (!file.picture.empty() && world.part<Graphics>().hasDevice())
        if (const Image picture = readPicture(content, file.picture); !picture.isEmpty()) {
            auto texture = world.part<Graphics>().device().texture(picture, Filter::Mipmaps, Wrap::Repeat);
            LoadedThing::isCalled(texture.get(), file.picture);
            material->setPicture(std::move(texture));
        }
    return material;
}

}
