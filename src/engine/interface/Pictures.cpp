#include "engine/interface/Pictures.h"

#include <fstream>

#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/text/Font.h"
#include "engine/text/FontFile.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr int sheetSide = 2048, mostOnSheet = 640, gutter = 4;  // pixels; larger pictures get a texture of their own

// Colours multiplied by alpha, so that edges do not take on what is hidden beside them.
std::vector<std::uint8_t> multiplied(const Image& image, int edge) {
    int width = image.width + 2 * edge, height = image.height + 2 * edge;
    std::vector<std::uint8_t> out(std::size_t(width) * std::size_t(height) * 4);
    std::uint8_t* to = out.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, to += 4) {
            const std::uint8_t* from =
                image.at(std::clamp(x - edge, 0, image.width - 1), std::clamp(y - edge, 0, image.height - 1));
            for (int part = 0; part < 3; ++part) to[part] = std::uint8_t((from[part] * from[3] + 127) / 255);
            to[3] = from[3];
        }
    return out;
}

}

static const ContentNameOf<PictureName> pictureNames("picture", [](World& world, std::string_view name) {
    return name.empty() || world.part<Pictures>().exists(name);
});

struct Pictures::Sheet {
    TexturePointer texture;
    struct Shelf { int top, height, end; };
    std::vector<Shelf> shelves;

    bool reserve(int width, int height, int& x, int& y) {
        int top = 0;
        for (auto& shelf : shelves) {
            top = shelf.top + shelf.height;
            if (height > shelf.height || height < shelf.height / 2 || shelf.end + width > sheetSide) continue;
            x = shelf.end, y = shelf.top, shelf.end += width;
            return true;
        }
        if (top + height > sheetSide) return false;
        shelves.push_back({top, height, width});
        x = 0, y = top;
        return true;
    }
};

void Pictures::Setting::describe(Fields<Setting>& f) {
    f("scale", &Setting::scale);
    f("border", &Setting::border);
    f("file", &Setting::file);
}

Pictures::Pictures(World& world) : world(world), content(world.part<Content>()) {
    if (auto text = content.read("pictures/pictures.json")) readJsonInto(settings, *text);
    if (auto text = content.read("pictures/icons.json")) readJsonInto(icons, *text);
}

// The typeface's package lists its signs in a style sheet: .ph-fill.ph-acorn:before { content: "\eb9a"; }
std::optional<Pictures::Sign> Pictures::signOf(std::string_view name) const {
    auto ours = icons.find(std::string(name));
    if (ours != icons.end()) name = ours->second;
    bool isBold = name.starts_with("bold/");
    if (isBold) name.remove_prefix(5);
    std::string weight = isBold ? "bold" : "fill";
    auto& all = signs[weight];
    if (all.empty()) {
        all[""] = 0;
        std::ifstream file("node_modules/@phosphor-icons/web/src/" + weight + "/style.css");
        std::string sheet{std::istreambuf_iterator<char>(file), {}}, mark = ".ph-" + weight + ".ph-";
        for (std::size_t at = sheet.find(mark); at != sheet.npos; at = sheet.find(mark, at + 1)) {
            std::size_t begin = at + mark.size(), end = sheet.find(':', begin), code = sheet.find('\\', begin);
            if (end == sheet.npos || code == sheet.npos) break;
            all[sheet.substr(begin, end - begin)] = char32_t(std::strtoul(sheet.c_str() + code + 1, nullptr, 16));
        }
    }
    auto found = all.find(name);
    if (found == all.end() || !found->second) return std::nullopt;
    Font* font = world.part<Fonts>().find("icons-" + weight);
    if (!font || font->files().empty()) return std::nullopt;
    return Sign{font->files().front().get(), found->second};
}

bool Pictures::exists(std::string_view path) const {
    if (auto setting = settings.find(std::string(path)); setting != settings.end() && !setting->second.file.empty())
        return exists(setting->second.file);
    return (path.starts_with("icons/") && signOf(path.substr(6))) ||
           content.exists("pictures/" + std::string(path) + ".png") ||
           content.exists("pictures/" + std::string(path) + ".jpg");
}

SpritePointer Pictures::find(std::string_view path) {
    if (path.empty()) return nullptr;
    auto [found, isNew] = loaded.try_emplace(std::string(path));
    SpritePointer& sprite = found->second;  // stays in its place when loading adds others
    if (isNew) sprite = load(std::string(path));
    return sprite;
}

SpritePointer Pictures::find(std::string_view path, const Image& decoded) {
    auto [found, isNew] = loaded.try_emplace(std::string(path));
    if (!found->second) found->second = build(found->first, decoded);
    return found->second;
}

SpritePointer Pictures::build(const std::string& path, const Image& image) {
    auto sprite = std::make_shared<Sprite>();
    sprite->path = path;
    auto setting = settings.find(path);
    float scale = setting == settings.end() ? 1 : setting->second.scale;
    sprite->size = Vec2(image.width, image.height) / scale;
    if (setting != settings.end()) {
        const Edges& border = setting->second.border;
        sprite->border = {border.left / scale, border.top / scale, border.right / scale, border.bottom / scale};
    }
    upload(*sprite, image);
    return sprite;
}

SpritePointer Pictures::load(const std::string& path) {
    auto sprite = std::make_shared<Sprite>();
    sprite->path = path;
    if (auto sign = path.starts_with("icons/") ? signOf(path.substr(6)) : std::nullopt) {
        constexpr float usualIcon = 54;
        sprite->iconFile = sign->file;
        sprite->iconGlyph = sign->file->glyphOf(sign->code);
        sprite->size = Vec2(usualIcon);
        return sprite;
    }
    if (auto setting = settings.find(path); setting != settings.end() && !setting->second.file.empty())
        return find(setting->second.file);
    for (const char* ending : {".png", ".jpg"}) {
        auto data = content.read("pictures/" + path + ending);
        if (!data) continue;
        try {
            return build(path, world.part<Graphics>().hasDevice() ? decodeImage(*data) : decodeImageSize(*data));
        } catch (const std::runtime_error& error) {
            logError("picture " + path + ": " + error.what());
            return nullptr;
        }
    }
    logError("there is no picture " + path);
    return nullptr;
}

SpritePointer Pictures::make(const Image& image, float pixelsPerUnit) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = Vec2(image.width, image.height) / pixelsPerUnit;
    GraphicsDevice* device = world.part<Graphics>().hasDevice() ? &world.part<Graphics>().device() : nullptr;
    if (device && image.width > 0 && image.height > 0) {
        sprite->texture =
            device->texture(Texture::Settings{.width = image.width, .height = image.height, .filter = Filter::Mipmaps},
                            multiplied(image, 0).data());
        sprite->texture->buildMipmaps();
    }
    return sprite;
}

void Pictures::finish() {
    for (auto& texture : std::exchange(unfinished, {})) texture->buildMipmaps();
}

SpritePointer Pictures::fromTexture(TexturePointer texture, bool isUpsideDown) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = Vec2(texture->width(), texture->height());
    sprite->texture = std::move(texture);
    if (isUpsideDown) std::swap(sprite->uv.min.y, sprite->uv.max.y);
    return sprite;
}

// Without a graphics system, as in most tests, pictures have their size only.
void Pictures::upload(Sprite& sprite, const Image& image) {
    if (!world.part<Graphics>().hasDevice()) return;
    GraphicsDevice& device = world.part<Graphics>().device();
    if (std::max(image.width, image.height) > mostOnSheet) {
        sprite.texture =
            device.texture(Texture::Settings{.width = image.width, .height = image.height, .filter = Filter::Mipmaps},
                           multiplied(image, 0).data());
        sprite.texture->buildMipmaps();
        return;
    }
    // Places start at multiples of the gutter, so that the smaller copies of the sheet keep pictures apart.
    int width = (image.width + 2 * gutter + gutter - 1) / gutter * gutter,
        height = (image.height + 2 * gutter + gutter - 1) / gutter * gutter;
    int x = 0, y = 0;
    if (!sheet || !sheet->reserve(width, height, x, y)) {
        sheet = std::make_shared<Sheet>();
        std::vector<std::uint8_t> empty(std::size_t(sheetSide) * sheetSide * 4);
        sheet->texture = device.texture(
            Texture::Settings{.width = sheetSide, .height = sheetSide, .filter = Filter::Mipmaps}, empty.data());
        sheet->reserve(width, height, x, y);
    }
    sheet->texture->write(x, y, image.width + 2 * gutter, image.height + 2 * gutter, multiplied(image, gutter).data());
    if (std::ranges::find(unfinished, sheet->texture) == unfinished.end()) unfinished.push_back(sheet->texture);
    sprite.texture = sheet->texture;
    Vec2 from = Vec2(x + gutter, y + gutter) / float(sheetSide),
         size = Vec2(image.width, image.height) / float(sheetSide);
    sprite.uv = {{from.x, from.y + size.y}, {from.x + size.x, from.y}};
}

}
