#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Fields.h"
#include "engine/files/Content.h"
#include "engine/interface/Placement.h"
#include "engine/picture/GraphicsDevice.h"

namespace engine {

class Content;
class FontFile;
class Graphic;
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
    std::shared_ptr<const void> room;  // on a texture that it shares; free for others with its last copy

    bool isIcon() const { return iconFile != nullptr; }
};
using SpritePointer = std::shared_ptr<const Sprite>;

// The name of a picture, as blueprints write it: below "pictures/", without ending.
using PictureName = PathOf<Sprite>;

// All pictures of the interface (`world.part<Pictures>()`). Small ones share large textures, so that many are drawn at
// once; those that nobody holds any more go after a while. "pictures/pictures.json" tells scale and border of those
// that need it. An icon is "icons/" and a name of "pictures/icons.json" or of the icon typeface itself: "icons/golf",
// "icons/bold/arrow-up".
class Pictures {
public:
    explicit Pictures(World& world);

    // In the game, files are decoded beside the frames: a picture then has its size at once and is seen a little later.
    // Tools and tests want the first frame whole.
    bool areReadBesideFrames = false;
    Promise<> allRead() const;            // what has been asked for until now can be seen, or is damaged
    void showOnceRead(Graphic& graphic);  // builds it again when a picture has come

    bool exists(std::string_view path) const;   // from any thread
    SpritePointer find(std::string_view path);  // none, and logged once, when it is missing or damaged
    // The same, for a caller that has read the file beside the frames.
    SpritePointer find(std::string_view path, const Image& decoded);
    SpritePointer letter(FontFile& file, unsigned glyph);  // of a typeface that has pictures
    // From elsewhere: downloaded, or drawn by a camera. The caller keeps them.
    SpritePointer make(std::shared_ptr<const Image> image, float pixelsPerUnit = 1, const Edges& border = {});
    SpritePointer make(const Image& image);  // for a caller that draws it at once
    void forget() { loaded.clear(); }        // after files have changed; those in use stay with their users
    void finish();                           // before drawing: the smaller copies of what was loaded
    static SpritePointer fromTexture(TexturePointer texture, bool isUpsideDown = false);

private:
    struct Setting {
        float scale = 1;   // pixels of a unit
        Edges border;      // in pixels
        std::string file;  // another name for this picture
        static void describe(Fields<Setting>& f);
    };
    struct Sign {
        std::string typeface;
        char32_t code = 0;
    };
    struct Known {
        SpritePointer sprite;
        double heldUntil = 0;  // by somebody else; real time of the world
    };
    // What the graphics system gets of a picture.
    struct Points {
        int width, height;
        int edge;  // of the gutter around them, when it goes onto a sheet
        std::vector<std::uint8_t> values;
    };
    struct Place {
        TexturePointer texture;
        int x = 0, y = 0;
        int written = 0;                   // rows
        std::shared_ptr<const void> room;  // as that of a sprite
    };
    struct Arrived {
        std::weak_ptr<Sprite> sprite;
        std::shared_ptr<const Points> points;
        Promise<> isSeen;
        Place place;
    };
    struct Sheet;
    static Points pointsOf(const Image& image);

    const std::string* otherName(std::string_view path) const;
    std::optional<Sign> signOf(std::string_view name) const;
    SpritePointer load(const std::string& path);
    std::shared_ptr<Sprite> build(const std::string& path, const Image& size) const;
    void readBeside(const std::shared_ptr<Sprite>& sprite, std::function<Points()> read);
    FontFile* fileOf(const Sign& sign) const;
    void upload(Sprite& sprite, const Points& points);
    Place placeFor(const Points& points);
    static std::size_t write(Place& place, const Points& points, std::size_t atMost);
    void show(Sprite& sprite, const Place& place, const Points& points);
    void takeArrived();
    void letGo();

    World& world;
    const Content& content;
    std::map<std::string, Setting, std::less<>> settings;
    std::map<std::string, std::string> icons;  // our names and those of the typeface
    mutable std::map<std::string, std::map<std::string, char32_t, std::less<>>> signs;  // of each weight
    mutable std::mutex signsMutex;
    std::unordered_map<std::string, Known> loaded;
    std::vector<std::weak_ptr<Sheet>> sheets;  // held by the pictures on them
    std::vector<TexturePointer> unfinished;
    std::vector<Promise<>> reading;
    std::deque<Arrived> arrived;  // decoded, and not with the graphics system yet
    std::vector<Ref<Graphic>> waiting;
    double lastLook = 0;
    Object owner;
};

}
