/*
 * Finds pictures by their path, keeps them while they are used, and brings their points into
 * textures. find gives a sprite at once that may have its size only; the file is read and decoded
 * in the background and queued in `arrived`. Before each drawing takeArrived writes a limited
 * number of bytes, and show then gives the sprite its texture. Small pictures share sheets, large
 * ones have a texture each. letGo drops what nobody has held for a while, and with it the place on
 * its sheet.
 */
#include "engine/interface/Pictures.h"

#include <fstream>

#include "engine/async/Background.h"
#include "engine/files/WrittenFile.h"
#include "engine/interface/Graphic.h"
#include "engine/object/LoadedThing.h"
#include "engine/text/Font.h"
#include "engine/text/FontFile.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr int sheetSide = 2048, mostOnSheet = 640, gutter = 4;  // pixels; larger pictures get a texture of their own
constexpr double keptFor = 10, lookEvery = 1;        // seconds: the next screen often shows the same pictures
// As much as a picture of 1024 by 1024 pixels at four bytes each.
constexpr std::size_t mostUploadedAFrame = 4 << 20;  // bytes

// Colours multiplied by alpha, so that edges do not take on what is hidden beside them.
std::vector<std::uint8_t> multiplied(const Image& image, int edge) {
    int width = image.width + 2 * edge, height = image.height + 2 * edge;
    std::vector<std::uint8_t> out(std::size_t(width) * std::size_t(height) * 4);
    std::uint8_t* to = out.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, to += 4) {
            // Outside the picture the nearest pixel of its border is repeated. This fills the
            // gutter, so that smoothing at the border meets the picture's own colours and not
            // those of its neighbour.
            const std::uint8_t* from =
                image.at(std::clamp(x - edge, 0, image.width - 1), std::clamp(y - edge, 0, image.height - 1));
            // The 127 rounds to the nearest value: 200 at an alpha of 130 gives 26127 / 255 = 102,
            // where plain division would give 101.
            for (int part = 0; part < 3; ++part) to[part] = std::uint8_t((from[part] * from[3] + 127) / 255);
            to[3] = from[3];
        }
    return out;
}

bool hasOwnTexture(int width, int height) { return std::max(width, height) > mostOnSheet; }

// Textures for files that are still being read. The graphics system has to clear their memory, and the first write to a
// new one waits for that. By the time that the file has been read, it is done.
class TexturesAhead {
public:
    explicit TexturesAhead(World& world) : world(world) {}
    void prepare(int width, int height) { made.push_back(make(width, height)); }
    bool has(int width, int height) const { return find(width, height) != made.end(); }
    // Hands out a prepared texture of just this size and takes it off the list, so that nobody
    // else gets it. If there is none, one is made now.
    TexturePointer take(int width, int height) {
        const auto found = find(width, height);
        if (found == made.end()) return make(width, height);
        TexturePointer texture = *found;
        made.erase(found);
        return texture;
    }
    void forget() { made.clear(); }

private:
    std::vector<TexturePointer>::const_iterator find(int width, int height) const {
        return std::ranges::find_if(
            made, [&](const auto& each) { return each->width() == width && each->height() == height; });
    }
    TexturePointer make(int width, int height) {
        auto texture = world.part<Graphics>().device().texture(
            Texture::Settings{.width = width, .height = height, .filter = Filter::Mipmaps});
        LoadedThing::isCalled(texture.get(), "pictures of the interface");
        return texture;
    }
    World& world;
    std::vector<TexturePointer> made;
};
}

static const ContentNameOf<PictureName> pictureNames("picture", [](World& world, std::string_view name) {
    // An empty name is valid, as it stands for no picture.
    return name.empty() || world.part<Pictures>().exists(name);
});

// Shelves as high as their first picture, with the places on them that are free.
struct Pictures::Sheet {
    TexturePointer texture;
    struct Gap {
        int from, end;
    };
    struct Shelf {
        int top, height;
        std::vector<Gap> gaps;
    };
    std::vector<Shelf> shelves;

    // Finds a free place of this size and writes x and y only when it gives true. The sizes are
    // those with the gutter, already rounded.
    bool reserve(int width, int height, int& x, int& y) {
        int top = 0;
        for (Shelf& shelf : shelves) {
            // Set before the shelf can be passed over, so that after the loop it is the end of the
            // last one, where a new shelf may begin.
            top = shelf.top + shelf.height;
            // A shelf takes what is at least half as high as itself: one of 100 takes heights from
            // 50 to 100. Lower pictures would waste too much of it.
            if (height > shelf.height || height < shelf.height / 2) continue;
            auto gap = std::ranges::find_if(shelf.gaps, [&](const Gap& each) { return each.end - each.from >= width; });
            if (gap == shelf.gaps.end()) continue;
            x = gap->from, y = shelf.top, gap->from += width;
            return true;
        }
        if (top + height > sheetSide) return false;
        shelves.push_back({top, height, {{width, sheetSide}}});
        x = 0, y = top;
        return true;
    }
    // Needs the x, y and width of an earlier reserve, as the shelf is found by its top. The shelf
    // itself stays, with its height, even when it is empty.
    void giveBack(int x, int y, int width) {
        auto& gaps = std::ranges::find(shelves, y, &Shelf::top)->gaps;
        gaps.insert(std::ranges::upper_bound(gaps, x, {}, &Gap::from), {x, x + width});
        // Joins gaps that touch, so that wide pictures fit again. Giving back 100 to 200 between
        // the gaps 0 to 100 and 200 to 2048 leaves a single one from 0 to 2048. Going from the
        // end, an erased gap does not shift those still to be looked at.
        for (std::size_t i = gaps.size() - 1; i > 0; --i)
            if (gaps[i - 1].end == gaps[i].from)
                gaps[i - 1].end = gaps[i].end, gaps.erase(gaps.begin() + std::ptrdiff_t(i));
    }
};

void Pictures::Setting::describe(Fields<Setting>& f) {
    f("scale", &Setting::scale);
    f("border", &Setting::border);
    f("file", &Setting::file);
}

Pictures::Pictures(World& world) : world(world), content(world.part<Content>()) {
    const auto read = readWrittenFile<std::map<std::string, Setting>>(content, "pictures/pictures.json");
    settings.insert(read.begin(), read.end());  // JSON knows no other maps
    icons = readWrittenFile<decltype(icons)>(content, "pictures/icons.json");
    // What has arrived is taken in first, so that letGo sees whether prepared textures are still
    // needed.
    world.beforeDrawing.subscribe(&owner, [this] { takeArrived(), letGo(); });
}

// A setting with a `file` makes its path stand for another picture. find and exists follow such
// names one after the other, so a chain of them has to end at a real one. Scale and border then
// come from the setting of that last path.
const std::string* Pictures::otherName(std::string_view path) const {
    auto setting = settings.find(path);
    return setting == settings.end() || setting->second.file.empty() ? nullptr : &setting->second.file;
}

// The typeface's package lists its signs in a style sheet: .ph-fill.ph-acorn:before { content: "\eb9a"; }
std::optional<Pictures::Sign> Pictures::signOf(std::string_view name) const {
    // Our own name for a sign may stand for one of the typeface, which may begin with "bold/";
    // without that the filled weight is meant.
    auto ours = icons.find(std::string(name));
    if (ours != icons.end()) name = ours->second;
    bool isBold = name.starts_with("bold/");
    if (isBold) name.remove_prefix(5);
    std::string weight = isBold ? "bold" : "fill";
    // This method is const but fills `signs` at the first question for a weight, so the lock
    // covers both the reading and the search.
    std::lock_guard lock(signsMutex);
    auto& all = signs[weight];
    if (all.empty()) {
        // Marks the weight as read, so that a style sheet that cannot be opened is not tried again
        // each time. The code 0 counts as not found below.
        all[""] = 0;
        std::ifstream file("node_modules/@phosphor-icons/web/src/" + weight + "/style.css");
        std::string sheet{std::istreambuf_iterator<char>(file), {}}, mark = ".ph-" + weight + ".ph-";
        for (std::size_t at = sheet.find(mark); at != sheet.npos; at = sheet.find(mark, at + 1)) {
            // From the line shown above, the name is what stands between the mark and the colon,
            // and the code is the hexadecimal number after the backslash; strtoul stops at the
            // closing quote.
            std::size_t begin = at + mark.size(), end = sheet.find(':', begin), code = sheet.find('\\', begin);
            if (end == sheet.npos || code == sheet.npos) break;
            all[sheet.substr(begin, end - begin)] = char32_t(std::strtoul(sheet.c_str() + code + 1, nullptr, 16));
        }
    }
    auto found = all.find(name);
    if (found == all.end() || !found->second) return std::nullopt;
    return Sign{"icons-" + weight, found->second};
}

FontFile* Pictures::fileOf(const Sign& sign) const {
    Font* font = world.part<Fonts>().find(sign.typeface);
    return font && !font->files().empty() ? font->files().front().get() : nullptr;
}

bool Pictures::exists(std::string_view path) const {
    if (const std::string* other = otherName(path)) return exists(*other);
    return (path.starts_with("icons/") && signOf(path.substr(6))) ||
           content.exists("pictures/" + std::string(path) + ".png") ||
           content.exists("pictures/" + std::string(path) + ".jpg");
}

SpritePointer Pictures::find(std::string_view path) {
    if (path.empty()) return nullptr;
    if (const std::string* other = otherName(path)) return find(*other);
    // The entry is made before loading and stays even if load gives null. So a missing picture is
    // looked for, and complained about, once.
    auto [found, isNew] = loaded.try_emplace(std::string(path));
    if (isNew) found->second.sprite = load(found->first);
    found->second.heldUntil = world.time.real;
    return found->second.sprite;
}

// For a picture that is already decoded. The image is used only if the path has no sprite yet, and
// it is written at once instead of in the background.
SpritePointer Pictures::find(std::string_view path, const Image& decoded) {
    Known& known = loaded[std::string(path)];
    known.heldUntil = world.time.real;
    if (!known.sprite) {
        auto sprite = build(std::string(path), decoded);
        if (world.part<Graphics>().hasDevice()) upload(*sprite, pointsOf(decoded));
        known.sprite = std::move(sprite);
    }
    return known.sprite;
}

SpritePointer Pictures::letter(FontFile& file, unsigned glyph) {
    const std::string name = "letters/" + std::to_string(glyph);
    auto [known, isNew] = loaded.try_emplace(name);
    // The entry just made has no sprite, so find fills that same one. A glyph without a drawing,
    // such as a space, keeps its null and is not drawn again.
    if (isNew)
        if (const Image drawn = file.picture(glyph); !drawn.isEmpty()) return find(name, drawn);
    return known->second.sprite;
}

Pictures::Points Pictures::pointsOf(const Image& image) {
    // From here on an edge of 0 means a texture of its own; placeFor and show go by it.
    const int edge = hasOwnTexture(image.width, image.height) ? 0 : gutter;
    return {image.width, image.height, edge, multiplied(image, edge)};
}

std::shared_ptr<Sprite> Pictures::build(const std::string& path, const Image& size) const {
    auto sprite = std::make_shared<Sprite>();
    sprite->path = path;
    auto setting = settings.find(path);
    float scale = setting == settings.end() ? 1 : setting->second.scale;
    // Settings give the border in pixels of the file, and the scale turns both into units: 200
    // pixels at a scale of 2 are 100 units.
    sprite->size = Vec2(size.width, size.height) / scale;
    if (setting != settings.end()) {
        const Edges& border = setting->second.border;
        sprite->border = {border.left / scale, border.top / scale, border.right / scale, border.bottom / scale};
    }
    return sprite;
}

SpritePointer Pictures::load(const std::string& path) {
    const auto sign = path.starts_with("icons/") ? signOf(path.substr(6)) : std::nullopt;
    if (FontFile* file = sign ? fileOf(*sign) : nullptr) {
        constexpr float usualIcon = 54;
        auto sprite = std::make_shared<Sprite>();
        sprite->path = path;
        sprite->iconFile = file;
        sprite->iconGlyph = file->glyphOf(sign->code);
        sprite->size = Vec2(usualIcon);
        return sprite;
    }
    if (sign) return nullptr;                      // its typeface is missing, which was told
    constexpr std::size_t largestHead = 64 << 10;  // bytes that a picture needs to tell its size
    for (const char* ending : {".png", ".jpg"}) {
        const std::string file = "pictures/" + path + ending;
        // The beginning of the file is enough for the size, so the layout is right from the first
        // frame, long before the points are there.
        auto head = content.readBeginning(file, largestHead);
        if (!head) continue;
        try {
            const Image size = decodeImageSize(*head);
            auto sprite = build(path, size);
            // Without a graphics system, as in most tests, pictures have their size only.
            if (!world.part<Graphics>().hasDevice()) return sprite;
            // Without reading beside the frames the whole file is decoded here, and the sprite is
            // complete when it is returned.
            if (!areReadBesideFrames) {
                upload(*sprite, pointsOf(decodeImage(content.read(file).value())));
                return sprite;
            }
            // A large picture gets its texture prepared now. For a small one a sheet is prepared
            // only if none is alive and none is waiting already, so that ten pictures asked for
            // together do not make ten sheets.
            if (auto& ahead = world.part<TexturesAhead>(); hasOwnTexture(size.width, size.height))
                ahead.prepare(size.width, size.height);
            else if (std::ranges::all_of(sheets, &std::weak_ptr<Sheet>::expired) && !ahead.has(sheetSide, sheetSide))
                ahead.prepare(sheetSide, sheetSide);
            readBeside(sprite, [this, file] {
                return orTold(file, [&] { return pointsOf(decodeImage(content.read(file).value())); });
            });
            // The sprite has no texture yet, which Picture::build takes as the sign to wait
            // through showOnceRead.
            return sprite;
        } catch (const std::runtime_error& error) {
            tellContentMistake(file + ": " + error.what());
            return nullptr;
        }
    }
    tellContentMistake("pictures/" + path + ".png: is missing");
    return nullptr;
}

// --- beside the frames

void Pictures::readBeside(const std::shared_ptr<Sprite>& sprite, std::function<Points()> read) {
    // Settled when the picture is shown, when nobody wants it any more, or when reading has
    // failed, so that allRead does not wait for ever on a broken file.
    Promise<> isSeen;
    inBackground(world, [read = std::move(read)] { return std::make_shared<const Points>(read()); })
        .then(&owner,
              [this, isSeen, wanted = std::weak_ptr(sprite)](const std::shared_ptr<const Points>& points) {
                  arrived.push_back({wanted, points, isSeen});
              })
        .catchError(&owner, [isSeen](const Failure&) { isSeen.resolve(); });
    std::erase_if(reading, [](const Promise<>& each) { return !each.isPending(); });
    reading.push_back(isSeen);
}

void Pictures::takeArrived() {
    if (arrived.empty()) return;
    std::vector<Promise<>> seen;
    // Pictures are taken in the order in which they arrived, until the bytes of this frame are
    // used up.
    for (std::size_t left = mostUploadedAFrame; !arrived.empty() && left > 0; arrived.pop_front()) {
        auto& [wanted, points, isSeen, place] = arrived.front();
        if (const auto sprite = wanted.lock()) {  // otherwise nobody waits for it any more
            if (!place.texture) place = placeFor(*points);
            const std::size_t bytes = write(place, *points, left);
            // Leaves the loop without pop_front, so the picture stays in front with its place and
            // the rows written so far. One of 2048 by 1024 pixels has 8 MiB and needs two frames
            // of 512 rows each.
            if (place.written < points->height + 2 * points->edge) break;  // the rest goes with the next frame
            // write puts down at least one row and may exceed what is left; the minimum keeps the
            // unsigned number from wrapping round.
            left -= std::min(left, bytes);
            show(*sprite, place, *points);
        }
        seen.push_back(isSeen);
    }
    if (seen.empty()) return;
    // Swapped out first, because a graphic whose picture is still to come enters itself again when
    // it is next built.
    for (auto& graphic : std::exchange(waiting, {}))
        if (graphic) graphic->changed();
    // Last of all, so that whoever waited finds the sprites complete and the graphics told.
    for (auto& each : seen) each.resolve();
}

Promise<> Pictures::allRead() const { return allOf(reading); }

void Pictures::showOnceRead(Graphic& graphic) {
    // Without anything on its way a graphic is not entered, as no arrival would ever take it off
    // the list.
    if (!arrived.empty() || std::ranges::any_of(reading, &Promise<>::isPending)) waiting.emplace_back(&graphic);
}

void Pictures::letGo() {
    const double now = world.time.real;
    if (now - lastLook < lookEvery) return;
    lastLook = now;
    for (auto& [name, known] : loaded)
        if (!known.sprite || known.sprite.use_count() > 1) known.heldUntil = now;  // a missing one is told of once
    std::erase_if(loaded, [now](const auto& each) { return now - each.second.heldUntil > keptFor; });
    std::erase_if(sheets, [](auto& sheet) { return sheet.expired(); });
    // Prepared textures that no picture took would hold their memory for nothing once all reading
    // is done.
    if (arrived.empty() && std::ranges::none_of(reading, &Promise<>::isPending)) world.part<TexturesAhead>().forget();
}

// Such a sprite has no path and is not entered in `loaded`; it lives as long as those who hold it.
SpritePointer Pictures::make(std::shared_ptr<const Image> image, float pixelsPerUnit, const Edges& border) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = Vec2(image->width, image->height) / pixelsPerUnit;
    sprite->border = border;
    if (!world.part<Graphics>().hasDevice() || image->isEmpty()) return sprite;
    if (areReadBesideFrames)
        readBeside(sprite, [image = std::move(image)] { return pointsOf(*image); });
    else
        upload(*sprite, pointsOf(*image));
    return sprite;
}

SpritePointer Pictures::make(const Image& image) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = Vec2(image.width, image.height);
    if (world.part<Graphics>().hasDevice() && !image.isEmpty()) upload(*sprite, pointsOf(image));
    return sprite;
}

void Pictures::finish() {
    // show gathers each texture once, so many pictures written to one sheet cost one building of
    // its smaller copies. Until this has run, those copies do not have the new pictures.
    for (auto& texture : std::exchange(unfinished, {})) texture->buildMipmaps();
}

SpritePointer Pictures::fromTexture(TexturePointer texture, bool isUpsideDown) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = Vec2(texture->width(), texture->height());
    sprite->texture = std::move(texture);
    // Swapping the two ends of v turns the picture over without touching its points.
    if (isUpsideDown) std::swap(sprite->uv.min.y, sprite->uv.max.y);
    return sprite;
}

void Pictures::upload(Sprite& sprite, const Points& points) {
    Place place = placeFor(points);
    // The limit is the size of all points, so one call writes every row.
    write(place, points, points.values.size());
    show(sprite, place, points);
}

Pictures::Place Pictures::placeFor(const Points& points) {
    auto& textures = world.part<TexturesAhead>();
    if (!points.edge) return {.texture = textures.take(points.width, points.height)};
    // Places start at multiples of the gutter, so that the smaller copies of the sheet keep pictures apart.
    int width = (points.width + 2 * gutter + gutter - 1) / gutter * gutter,
        height = (points.height + 2 * gutter + gutter - 1) / gutter * gutter;
    // A picture 101 pixels wide needs 101 + 8 = 109 with its gutters, and gets 112.
    int x = 0, y = 0;
    std::shared_ptr<Sheet> sheet;
    // The first living sheet with room is taken. It must be null again after one that was full, or
    // the picture would go there without a place.
    for (auto& each : sheets)
        if (sheet = each.lock(); sheet && sheet->reserve(width, height, x, y))
            break;
        else
            sheet = nullptr;
    if (!sheet) {
        sheet = std::make_shared<Sheet>();
        sheet->texture = textures.take(sheetSide, sheetSide);  // each picture covers its surroundings with its gutter
        // Cannot fail on an empty sheet: what is not over 640 pixels is far smaller than 2048,
        // even with its gutters.
        sheet->reserve(width, height, x, y);
        sheets.push_back(sheet);
    }
    // Runs when the last copy of `room` is gone. As it holds the sheet itself, a sheet lives just
    // as long as a place on it is taken, although `sheets` knows it weakly.
    const auto giveBack = [sheet, x, y, width](auto) { sheet->giveBack(x, y, width); };
    return {.texture = sheet->texture, .x = x, .y = y, .room = std::shared_ptr<const void>(sheet.get(), giveBack)};
}

// As many of the rows that are left as have room in `atMost` bytes, and one at least; gives their bytes.
std::size_t Pictures::write(Place& place, const Points& points, std::size_t atMost) {
    const int width = points.width + 2 * points.edge, height = points.height + 2 * points.edge;
    const std::size_t row = std::size_t(width) * 4;
    // Needs at least one row that is still to be written, since the upper bound must not fall
    // below 1.
    const int rows = std::clamp(int(atMost / row), 1, height - place.written);
    place.texture->write(place.x, place.y + place.written, width, rows,
                         &points.values[std::size_t(place.written) * row]);
    place.written += rows;
    return std::size_t(rows) * row;
}

void Pictures::show(Sprite& sprite, const Place& place, const Points& points) {
    sprite.texture = place.texture;
    sprite.room = place.room;
    if (std::ranges::find(unfinished, place.texture) == unfinished.end()) unfinished.push_back(place.texture);
    // With a texture of its own the picture fills it, and the sprite keeps the uv it has.
    if (!points.edge) return;
    const Vec2 from = Vec2(place.x + points.edge, place.y + points.edge) / float(sheetSide),
               size = Vec2(points.width, points.height) / float(sheetSide);
    // Rows are written from the top, so the lower edge has the larger v. For a picture 50 high at
    // y = 0 with an edge of 4, v runs from 54 / 2048 at the bottom to 4 / 2048 at the top, and the
    // gutter stays outside.
    sprite.uv = {{from.x, from.y + size.y}, {from.x + size.x, from.y}};
}
}
