#pragma once
#include <unordered_map>

#include "engine/describe/Fields.h"
#include "engine/describe/PathOf.h"
#include "engine/interface/Placement.h"
#include "engine/picture/GraphicsDevice.h"

namespace engine {

class Content;
class FontFile;
class World;

// A picture that the interface can show: part of a texture, or a sign from an icon typeface, which takes any colour.
// Its size and its border are in units.
struct Sprite {
    std::string path;
    Vec2 size{0};
    Edges border;  // stays as it is when the picture is stretched; the middle gives way
    TexturePointer texture;
    Rect uv{Vec2(0, 1), Vec2(1, 0)};  // min is the lower left corner
    FontFile* iconFile = nullptr;
    unsigned iconGlyph = 0;

    bool isIcon() const { return iconFile != nullptr; }
};
using SpritePointer = std::shared_ptr<const Sprite>;

// The name of a picture, as blueprints write it: below "pictures/", without ending.
using PictureName = PathOf<Sprite>;

// All pictures of the interface (`world.part<Pictures>()`). Small ones share large textures, so that many are drawn at
// once. "pictures/pictures.json" tells scale and border of those that need it. An icon is "icons/" and a name of
// "pictures/icons.json" or of the icon typeface itself: "icons/golf", "icons/bold/arrow-up".
class Pictures {
public:
    explicit Pictures(World& world);

    bool exists(std::string_view path) const;
    SpritePointer find(std::string_view path);  // none, and logged once, when it is missing or damaged
    // The same, for who has read the file beside the frames.
    SpritePointer find(std::string_view path, const Image& decoded);
    // From elsewhere: downloaded, or drawn by a camera. The caller keeps them.
    SpritePointer make(const Image& image, float pixelsPerUnit = 1);
    void forget() { loaded.clear(); }  // after files have changed; those in use stay with their users
    void finish();  // before drawing: the smaller copies of what was loaded
    static SpritePointer fromTexture(TexturePointer texture, bool isUpsideDown = false);

private:
    struct Setting {
        float scale = 1;  // pixels of a unit
        Edges border;     // in pixels
        std::string file; // another name for this picture
        static void describe(Fields<Setting>& f);
    };
    struct Sign { FontFile* file = nullptr; char32_t code = 0; };
    std::optional<Sign> signOf(std::string_view name) const;
    void upload(Sprite& sprite, const Image& image);
    SpritePointer load(const std::string& path);
    SpritePointer build(const std::string& path, const Image& image);

    World& world;
    const Content& content;
    std::map<std::string, Setting> settings;
    std::map<std::string, std::string> icons;  // our names and those of the typeface
    mutable std::map<std::string, std::map<std::string, char32_t, std::less<>>> signs;  // of each weight
    std::unordered_map<std::string, SpritePointer> loaded;
    struct Sheet;
    std::shared_ptr<Sheet> sheet;
    std::vector<TexturePointer> unfinished;
};

}
