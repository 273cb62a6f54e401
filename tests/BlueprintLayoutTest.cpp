#include <gtest/gtest.h>

#include <filesystem>

#include "engine/blueprint/Blueprint.h"
#include "engine/describe/Json.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"

using namespace engine;

namespace {

struct Phone : Device {
    int width, height;
    std::string spoken;
    Phone(int width, int height, std::string language) : width(width), height(height), spoken(std::move(language)) {}
    std::string language() const override { return spoken; }
    Device::Screen screen() const override { return {.width = width, .height = height}; }
};

// The texts of the game and those of the samples.
std::map<std::string, std::string> textsOf(const std::string& language) {
    std::map<std::string, std::string> texts;
    for (const char* folder : {"content/Data/Localization/", "content/blueprints/Blueprints/Samples/"})
        for (auto& [key, text] : readJson<std::map<std::string, std::string>>(*Folder(folder).read(language + ".lang"))) texts[key] = text;
    return texts;
}

Rect inCanvas(Element& element, const Rect& own) {
    Rect all{Vec2(1e9f), Vec2(-1e9f)};
    for (Vec2 corner : {own.min, own.max, Vec2(own.min.x, own.max.y), Vec2(own.max.x, own.min.y)}) {
        const Vec2 at(element.node().toWorld(Vec3(corner, 0)));
        all.min = glm::min(all.min, at), all.max = glm::max(all.max, at);
    }
    return all;
}

Vec2 overlap(const Rect& a, const Rect& b) { return glm::min(a.max, b.max) - glm::max(a.min, b.min); }

// One blueprint on one device in one language.
class Sheet {
public:
    Sheet(const std::string& path, int width, int height, const std::string& language)
        : world({.device = std::make_shared<Phone>(width, height, language)}), scope(world) {
        world.part<TextSource>().find = [texts = textsOf(language)](std::string_view file, std::string_view key) -> std::optional<std::string> {
            auto found = texts.find(std::string(file) + "." + std::string(key));
            return found == texts.end() ? std::nullopt : std::optional(found->second);
        };
        world.part<Blueprints>().isPreview = true;
        Node& root = Node::create("Canvas");
        canvas = &root.add<Canvas>();
        Blueprint::load(world, path)->instantiate(&root);
        for (int i = 0; i < 40; ++i) world.frame();  // what comes in has come
        canvas->layOutNow();
        collect(canvas->element(), 1, inCanvas(canvas->element(), canvas->element().rect()));
    }

    // What somebody would see at once and call careless.
    std::vector<std::string> faults() {
        std::vector<std::string> found;
        const Rect screen = inCanvas(canvas->element(), canvas->element().rect());
        constexpr float slack = 3;
        for (std::size_t i = 0; i < texts.size(); ++i) {
            const Text& text = texts[i];
            auto report = [&](const std::string& what) { found.push_back("\"" + text.label->text() + "\" " + what); };
            if (text.label->isCut()) report("is cut");
            else if (text.label->shrunkTo() < 0.79f) report("is shrunk to " + std::to_string(text.label->shrunkTo()));
            const Rect room = inCanvas(text.label->element(), text.label->element().rect());
            if (text.place.min.x < room.min.x - slack || text.place.max.x > room.max.x + slack) report("runs out of its place");
            if (text.isFixed && (text.place.min.x < screen.min.x || text.place.max.x > screen.max.x || text.place.min.y < screen.min.y || text.place.max.y > screen.max.y))
                report("leaves the screen");
            for (std::size_t j = i + 1; j < texts.size(); ++j) {
                const Vec2 common = overlap(text.place, texts[j].place);
                if (common.x > slack && common.y > 10 && !isCovered(text, texts[j])) report("lies on \"" + texts[j].label->text() + "\"");
            }
        }
        return found;
    }

private:
    struct Text {
        Label* label;
        Rect place;
        bool isFixed;       // does not scroll
        std::size_t order;  // of all that is drawn
    };
    struct Cover { Rect place; std::size_t order; };

    void collect(Element& element, float alpha, Rect window, bool isFixed = true) {
        if (!element.node().isActiveInTree()) return;
        if (auto* group = element.node().get<CanvasGroup>()) alpha *= group->alpha();
        if (alpha < 0.05f) return;
        for (auto& part : element.node().components()) {
            auto* graphic = dynamic_cast<Graphic*>(part.get());
            if (!graphic || !graphic->isActive()) continue;
            ++drawn;
            const Rect place = inCanvas(element, element.rect());
            if (auto* label = dynamic_cast<Label*>(graphic)) {
                if (label->text().empty() || label->color().a <= 0) continue;
                const Rect letters = inCanvas(element, label->textRect());
                if (overlap(letters, window).x > 0 && overlap(letters, window).y > 0) texts.push_back({label, letters, isFixed, drawn});
            } else if (graphic->color().a * alpha > 0.6f) {
                covers.push_back({place, drawn});
            }
        }
        if (element.node().get<Mask>()) {
            const Rect own = inCanvas(element, element.rect());
            window = {glm::max(window.min, own.min), glm::min(window.max, own.max)};
        }
        isFixed = isFixed && !element.node().get<ScrollView>();
        for (Node* child : element.node().children())
            if (Element* inner = Element::of(*child)) collect(*inner, alpha, window, isFixed);
    }
    // Something between them hides the lower one.
    bool isCovered(const Text& lower, const Text& upper) const {
        return std::ranges::any_of(covers, [&](const Cover& cover) {
            if (cover.order < lower.order || cover.order > upper.order) return false;
            const Rect both{glm::max(lower.place.min, upper.place.min), glm::min(lower.place.max, upper.place.max)};
            return glm::all(glm::greaterThanEqual(overlap(cover.place, both) + 1.0f, both.size()));
        });
    }

    World world;
    World::Scope scope;
    Canvas* canvas;
    std::vector<Text> texts;
    std::vector<Cover> covers;
    std::size_t drawn = 0;
};

std::vector<std::string> interfaceBlueprints() {
    std::vector<std::string> paths;
    const std::filesystem::path folder = "content/blueprints/Blueprints";
    for (auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".blueprint") paths.push_back(file.path().lexically_relative(folder).replace_extension().string());
    std::ranges::sort(paths);
    return paths;
}

}

// Phones from long to short, a tablet, and each language, of which German is the longest and Japanese breaks anywhere.
TEST(BlueprintLayout, NoTextIsCutOrCoveredAnywhere) {
    for (const std::string& path : interfaceBlueprints())
        for (auto [width, height] : {std::pair(1080, 1920), {1080, 2400}, {1536, 2048}})
            for (const char* language : {"en", "de", "ja"})
                for (const std::string& fault : Sheet(path, width, height, language).faults())
                    ADD_FAILURE() << path << " " << width << "x" << height << " " << language << ": " << fault;
}
