/*
 * Reads the list of typefaces and opens the files of each one when it is first asked for by name.
 * A character is looked up in the files of its typeface, then in that typeface's own fallbacks,
 * then in the shared ones, which are gathered when a character first gets that far. Fallback files
 * may be opened in the background beforehand; they wait in a part of the world, under their file
 * names, until a typeface takes them out.
 */
#include "engine/text/Font.h"

#include "engine/async/Background.h"
#include "engine/files/WrittenFile.h"
#include "engine/text/FontFile.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// Where typefaces lie that are not part of the content itself: packages of the set-up and of the system.
const std::filesystem::path fontFolders[] = {"content/fonts", "build/content/fonts", "node_modules",
                                             "/usr/share/fonts/truetype", "/usr/share/fonts/opentype"};

constexpr const char* fontList = "fonts/fonts.json";

// One typeface in it. A file may name the face inside a collection: "noto/NotoSansCJK-Bold.ttc#1".
struct FontSetting {
    std::string name;
    std::vector<std::string> files;
    float sizeAsFallback = 1;
    bool isFallback = false;             // for all others, in the order of the list
    std::vector<std::string> fallbacks;  // asked before those

    static void describe(Fields<FontSetting>& f) {
        f("name", &FontSetting::name);
        f("files", &FontSetting::files);
        f("sizeAsFallback", &FontSetting::sizeAsFallback);
        f("isFallback", &FontSetting::isFallback);
        f("fallbacks", &FontSetting::fallbacks);
    }
};

}

Font::Font(std::string name, std::vector<std::shared_ptr<FontFile>> files, float sizeAsFallback)
    : sizeAsFallback(sizeAsFallback), title(std::move(name)), parts(std::move(files)) {}

// The first file speaks for the whole typeface, so the order of the files in the list matters.
float Font::ascent() const { return parts.empty() ? 1 : parts.front()->ascent(); }
float Font::descent() const { return parts.empty() ? 0.25f : parts.front()->descent(); }

struct Fonts::Entry {
    FontSetting setting;
    std::unique_ptr<Font> font;  // none until it is asked for
    bool isUnknown = false;      // asked for, but not in the list
};

Fonts::Fonts(World& world) : content(world.part<Content>()) {
    for (auto& setting : readWrittenFile<std::vector<FontSetting>>(content, fontList))
        entries.push_back(std::make_unique<Entry>(Entry{std::move(setting), nullptr, false}));
}
// Has to stand here, where Entry is complete: the header only declares it, and unique_ptr can't
// delete it there.
Fonts::~Fonts() = default;

// For "noto/NotoSansCJK-Bold.ttc#1" the part before the mark is looked for in the folders and face
// 1 is opened; without a mark it is the whole name and face 0. The first folder that has the file
// decides: if it can't be read there, later folders are not tried.
static std::shared_ptr<FontFile> openFont(const std::string& file) {
    std::size_t mark = file.find('#');
    int index = mark == file.npos ? 0 : std::atoi(file.c_str() + mark + 1);
    const char* mistake = " is missing";
    for (auto& folder : fontFolders)
        if (auto path = folder / file.substr(0, mark); std::filesystem::exists(path)) {
            if (auto font = FontFile::open(path, index)) return font;
            mistake = " can't be read";
            break;
        }
    tellContentMistake(std::string(fontList) + ": the typeface " + file + mistake);
    return nullptr;
}

namespace {
struct OpenedFonts {  // by the names of their files, until somebody asks for them
    std::map<std::string, std::shared_ptr<FontFile>> files;
    Object reader;
};
}

void openFallbackFontsBesideFrames(World& world) {
    auto& opened = world.part<OpenedFonts>();
    for (auto& setting : readWrittenFile<std::vector<FontSetting>>(world.part<Content>(), fontList))
        for (auto& file : setting.files)
            if (setting.isFallback)
                inBackground(world, [file] {
                    return openFont(file);
                }).then(&opened.reader, [&opened, file](const std::shared_ptr<FontFile>& font) {
                    if (font) opened.files[file] = font;
                });
}

std::shared_ptr<FontFile> Fonts::open(const std::string& file) {
    auto& opened = World::current().part<OpenedFonts>().files;
    const auto found = opened.find(file);
    // Not opened yet, or no shared fallback: the caller waits for the file here.
    if (found == opened.end()) return openFont(file);
    const auto font = found->second;
    opened.erase(found);  // it is ours from now on
    return font;
}

Font* Fonts::find(std::string_view name) {
    for (auto& entry : entries) {
        if (entry->setting.name != name) continue;
        if (!entry->font && !entry->isUnknown) {
            std::vector<std::shared_ptr<FontFile>> files;
            for (auto& file : entry->setting.files)
                if (auto opened = open(file)) files.push_back(std::move(opened));
            // Stored before the fallbacks are looked up, so that two typefaces which name each
            // other find it and don't recurse forever.
            entry->font = std::make_unique<Font>(entry->setting.name, std::move(files), entry->setting.sizeAsFallback);
            // Looking up a fallback may append an unknown name to `entries`, which can move its
            // elements and leave `entry` dangling. After that only `made` may be used.
            Font* made = entry->font.get();
            for (auto& fallback : std::vector(entry->setting.fallbacks)) made->fallbacks.push_back(find(fallback));
            return made;
        }
        return entry->font.get();
    }
    tellContentMistake(std::string(fontList) + ": there is no typeface \"" + std::string(name) + "\"");
    // Remembers the name, so that the next search ends at this entry with null and logs nothing.
    entries.push_back(std::make_unique<Entry>(Entry{{std::string(name)}, nullptr, true}));
    return nullptr;
}

Font& Fonts::standard() {
    Font* font = find("regular");
    return font ? *font : withoutLetters;
}

// Of a fallback only the files are searched, not the fallbacks that it has itself. A glyph from
// the typeface keeps size 1; one from a fallback whose sizeAsFallback is 0.9 gets 0.9.
Fonts::Found Fonts::glyphFor(const Font& font, char32_t character) {
    auto search = [&](const Font& in, float size) -> Found {
        for (auto& file : in.files())
            if (unsigned glyph = file->glyphOf(character)) return {file.get(), glyph, size};
        return {};
    };
    if (Found found = search(font, 1); found.file) return found;
    for (auto& fallback : font.fallbacks)
        if (fallback)
            if (Found found = search(*fallback, fallback->sizeAsFallback); found.file) return found;
    // The loop goes by index because find may append to `entries` meanwhile.
    if (!std::exchange(areFallbacksOpen, true))
        for (std::size_t i = 0; i < entries.size(); ++i)
            if (entries[i]->setting.isFallback) fallbacks.push_back(find(entries[i]->setting.name));
    for (auto& fallback : fallbacks)
        if (fallback)
            if (Found found = search(*fallback, fallback->sizeAsFallback); found.file) return found;
    return {font.files().empty() ? nullptr : font.files().front().get(), 0, 1};
}

}
