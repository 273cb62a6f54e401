#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "FingerReach.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/describe/Json.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/PointerInput.h"
#include "engine/interface/SafeArea.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/TextField.h"

using namespace engine;

namespace {

struct Form { int width, height, notch, bar; };  // pixels; what covers the top, and the bottom
constexpr Form forms[] = {{1080, 1920, 0, 0}, {1080, 2400, 96, 64}, {1536, 2048, 48, 40}};

struct Handheld : Device {
    Form form;
    std::string spoken;
    Handheld(Form form, std::string language) : form(form), spoken(std::move(language)) {}
    std::string language() const override { return spoken; }
    Device::Screen screen() const override {
        return {.width = form.width, .height = form.height, .safeTop = form.notch, .safeBottom = form.bar};
    }
};

// The texts of the game and those of the samples.
const std::map<std::string, std::string>& textsOf(const std::string& language) {
    static std::map<std::string, std::map<std::string, std::string>> known;
    auto& texts = known[language];
    if (texts.empty())
        for (const char* folder : {"content/Data/Localization/", "content/blueprints/Blueprints/Samples/"})
            for (auto& [key, text] :
                 readJson<std::map<std::string, std::string>>(*Folder(folder).read(language + ".lang")))
                texts[key] = text;
    return texts;
}

// What a kind of the kit may have to hold: German, as long as such texts get.
std::string longTextFor(const std::string& kind, const Label& label) {
    static const std::map<std::string, std::string> texts{
        {"Badge", "Neu"},
        {"PriceTag", "CHF 119.90"},
        {"TimerPill", "12T 04Std"},
        {"CurrencyPill", "1.234.567"},
        {"Stepper", "99"},
        {"rank", "1.204"},
        {"figure", "+12"},
        {"badge", "99+"},
        {"Tab", "Abgeschlossen"},
        {"TabBarPlace", "Ausrüstung"},
        {"gain", "+1.200"},
        {"coins", "12.450"},
        {"gems", "860"},
        {"heading", "Turnierübersicht"},
        {"caption", "Anmeldeschluss heute um 18 Uhr"},
        {"Toast", "Keine Verbindung. Deine Runde ist gespeichert."},
        {"action", "Nochmal"},
        {"Body", "Dein Startgeld von 500 Münzen wird nicht zurückerstattet."},
        {"Title", "Schlagweite"},
        {"result", "Hole-in-One"},
        {"hintLabel", "Name deines Vereins"},
        {"progressAmountLabel", "12.400 / 100.000"}};
    for (const Node* node = &label.node(); node; node = node->parent())  // a kind may hold others
        if (auto found = texts.find(node->name() == "label" ? "" : node->name()); found != texts.end())
            return found->second;
    if (auto found = texts.find(kind); found != texts.end()) return found->second;
    return "Teilnahme bestätigen";
}

std::vector<std::string> blueprintsIn(const std::filesystem::path& folder, const std::string& prefix) {
    std::vector<std::string> paths;
    std::error_code isMissing;  // seen by the test program as a test without cases
    for (auto& file : std::filesystem::recursive_directory_iterator(folder, isMissing))
        if (file.path().extension() == ".blueprint")
            paths.push_back(prefix + file.path().lexically_relative(folder).replace_extension().string());
    std::ranges::sort(paths);
    return paths;
}

// What players call themselves, what the server names things, and what it has to say, each as long as it gets. Figures
// stay as they are.
std::string lengthened(const std::string& sample) {
    const auto words = std::ranges::count(sample, ' ') + 1;
    if (std::ranges::none_of(sample, [](unsigned char c) { return std::isalpha(c); })) return sample;
    if (words == 1) return "Maximiliane-Ute";
    if (words < 5) return "Freundschaftsturnier am Herbstsee";
    return "Maximiliane-Ute hat dich zum Freundschaftsturnier am Herbstsee eingeladen. Es beginnt heute um 18 Uhr, "
           "kostet 12.500 Münzen und dauert drei Tage; die besten zehn teilen sich den Preis.";
}

// The blueprints again, with longer samples.
const std::filesystem::path& longSamples() {
    static World disk;
    static const std::filesystem::path folder = [] {
        Folder made = disk.part<DataFolder>();
        static const std::regex sample("sample=\"([^\"]*)\"");
        for (auto& path : blueprintsIn("content/blueprints", "blueprints/")) {
            const std::string text = *Folder("content").read(path + ".blueprint");
            std::string longer;
            auto from = text.begin();
            for (std::sregex_iterator found(text.begin(), text.end(), sample), end; found != end; ++found) {
                longer.append(from, text.begin() + found->position(1)) += lengthened(found->str(1));
                from = text.begin() + found->position(1) + found->length(1);
            }
            if (!longer.empty()) made.write(path + ".blueprint", longer.append(from, text.end()));
        }
        return made.at("");
    }();
    return folder;
}

Rect inCanvas(const Element& element, const Rect& own) {
    Rect all{Vec2(1e9f), Vec2(-1e9f)};
    for (Vec2 corner : {own.min, own.max, Vec2(own.min.x, own.max.y), Vec2(own.max.x, own.min.y)}) {
        const Vec2 at(element.node().toWorld(Vec3(corner, 0)));
        all.min = glm::min(all.min, at), all.max = glm::max(all.max, at);
    }
    return all;
}
Rect inCanvas(const Element& element) { return inCanvas(element, element.rect()); }

Rect common(const Rect& a, const Rect& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }
bool isSeen(const Rect& rect, float least = 0) { return rect.width() > least && rect.height() > least; }
bool holds(const Rect& outer, const Rect& inner, float slack) {
    return glm::all(glm::lessThanEqual(outer.min, inner.min + slack)) &&
           glm::all(glm::greaterThanEqual(outer.max, inner.max - slack));
}

// One blueprint on one device in one language.
class Sheet {
public:
    enum class Samples { AsWritten, Long };
    Sheet(const std::string& path, const Form& form, const std::string& language, Samples samples)
        : world({.contentFolders = {samples == Samples::Long ? longSamples() : "content", "content", "build/content"},
                 .device = std::make_shared<Handheld>(form, language)}),
          scope(world) {
        world.part<TextSource>().find = [this, &texts = textsOf(language)](
                                            std::string_view file, std::string_view key) -> std::optional<std::string> {
            const std::string whole = std::string(file) + "." + std::string(key);
            if (auto text = texts.find(whole); text != texts.end()) return text->second;
            found.push_back("there is no text \"" + whole + "\"");
            return std::nullopt;
        };
        world.part<Blueprints>().isPreview = true;
        Node& root = Node::create("Canvas");
        canvas = &root.add<Canvas>();
        isKind = path.starts_with("Kit/");
        made = &Blueprint::load(world, path)->instantiate(isKind ? &column(root) : &root);
        if (isKind) fill(path.substr(4));
        if (made->findBelow<SafeArea>()) made->setParent(&root);  // it fills the screen
        for (int i = 0; i < 40; ++i) world.frame();  // what comes in has come
        canvas->layOutNow();
        screen = inCanvas(canvas->element());
        // Whoever knows of notches keeps clear of them; a part of a screen leaves that to the screen.
        const float unit = canvas->size().y / float(form.height);
        safe = screen;
        if (root.findBelow<SafeArea>()) safe.min.y += float(form.bar) * unit, safe.max.y -= float(form.notch) * unit;
        collect(canvas->element(), 1, screen);
    }

    // What somebody would see at once and call careless, or could not tap.
    std::vector<std::string> faults() {
        for (std::size_t i = 0; i < texts.size(); ++i) lookAt(texts[i], i);
        for (const Target& target : targets) lookAt(target);
        if (!isKind)
            for (auto& fault : outOfReach(world)) found.push_back(std::move(fault));
        return std::move(found);
    }

private:
    struct Text {
        Label* label;
        Rect place, seen;   // whole, and within its window
        bool isFixed;       // does not scroll
        std::size_t order;  // of all that is drawn
    };
    struct Cover { const Element* element; Rect place; std::size_t order; };
    struct Target {
        const Element* element;
        Rect place;
        bool isFixed, isWhole;  // the second: its window cuts nothing off
    };
    static constexpr float slack = 3;  // units

    // Where kinds of the kit stand on most screens.
    static Node& column(Node& root) {
        Node& node = Node::create("column", &root);
        Element& element = Element::on(node);
        element.setAt(Place::center);
        element.setSize({Extent::fixed(984), Extent::fixed(1600)});
        node.add<LinearLayout>();
        return node;
    }
    void fill(const std::string& kind) {
        const auto* field = made->get<TextField>();
        for (Label* label : made->findAllBelow<Label>(Inactive::Include))
            if (label->text().empty() && !(field && field->label == label)) label->setText(longTextFor(kind, *label));
    }

    void collect(Element& element, float alpha, Rect window, bool isFixed = true) {
        if (!element.node().isActiveInTree()) return;
        if (auto* group = element.node().get<CanvasGroup>()) alpha *= group->alpha();
        if (alpha < 0.05f) return;
        const Rect place = inCanvas(element);
        for (auto& part : element.node().components()) {
            auto* graphic = dynamic_cast<Graphic*>(part.get());
            if (!graphic || !graphic->isActive()) continue;
            ++drawn;
            if (auto* label = dynamic_cast<Label*>(graphic)) {
                if (label->text().empty() || label->color().a <= 0) continue;
                const Rect letters = inCanvas(element, label->textRect());
                const Rect seen = common(letters, window);
                if (isSeen(seen)) texts.push_back({label, letters, seen, isFixed, drawn});
            } else if (graphic->color().a * alpha > 0.6f && !graphic->isEmpty()) {
                covers.push_back({&element, common(place, window), drawn});
            }
        }
        if (element.node().get<ClickHandler>() && isSeen(common(place, window), fingertip / 2))
            targets.push_back({&element, common(place, window), isFixed, holds(window, place, 1)});
        if (element.node().get<Mask>()) window = common(window, place);
        isFixed = isFixed && !element.node().get<ScrollView>();
        for (Node* child : element.node().children())
            if (Element* inner = Element::of(*child)) collect(*inner, alpha, window, isFixed);
    }

    void lookAt(const Text& text, std::size_t index) {
        auto report = [&](const std::string& what) { found.push_back("\"" + text.label->text() + "\" " + what); };
        const std::string& own = text.label->node().name();  // only names may end so
        const bool mayEnd = text.label->setting.endsInEllipsis &&
                            (made->name() == "ListRow" || own == "nameLabel" || own == "titleLabel");
        if (text.label->isCut() && !mayEnd) report("is cut");
        else if (text.label->shrunkTo() < 0.79f) report("is shrunk to " + std::to_string(text.label->shrunkTo()));
        const Rect room = inCanvas(text.label->element());
        if (text.place.min.x < room.min.x - slack || text.place.max.x > room.max.x + slack)
            report("runs out of its place");
        if (text.isFixed && !holds(safe, text.place, slack)) report("leaves the screen");
        for (std::size_t i = index + 1; i < texts.size(); ++i) {
            const Rect both = common(text.seen, texts[i].seen);
            if (both.width() > slack && both.height() > 10 && !isCovered(both, text.order, texts[i].order))
                report("lies on \"" + texts[i].label->text() + "\"");
        }
        for (const Cover& cover : covers) {
            if (cover.order < text.order || cover.element->node().isInside(text.label->node())) continue;
            const Rect both = common(text.seen, cover.place);
            const bool isWhole = holds(cover.place, text.seen, slack);  // a page over a page
            if (!isWhole && both.width() > slack && both.height() > 14 && !isCovered(both, text.order, cover.order))
                report("is covered in part by " + cover.element->node().name());
        }
    }

    // Something drawn between them hides what they share.
    bool isCovered(const Rect& both, std::size_t lower, std::size_t upper) const {
        return std::ranges::any_of(covers, [&](const Cover& cover) {
            return cover.order > lower && cover.order < upper && holds(cover.place, both, 1);
        });
    }

    void lookAt(const Target& target) {
        auto report = [&](const std::string& what) { found.push_back(target.element->node().path() + " " + what); };
        if (target.isFixed && !holds(screen, target.place, 48)) report("leaves the screen");
        if (!holds(screen, target.place, 0) || holds(target.place, screen, 0))
            return;  // the second: a veil below a modal
        Node* hit = world.part<PointerInput>().nodeAt(canvas->toPixels(target.place.center()));
        const Element* above = Element::of(hit);
        const bool isOwn = hit && (hit->isInside(target.element->node()) || target.element->node().isInside(*hit));
        if (!isOwn && above && !holds(inCanvas(*above), target.place, 1)) report("is covered by " + hit->name());
        if (!target.isWhole) return;  // it can be scrolled into sight
        // A small one is as large as a fingertip, unless another begins there.
        const Vec2 missing = glm::max(Vec2(fingertip) - target.place.size(), Vec2(0)) * 0.5f;
        const Rect finger{target.place.min - missing, target.place.max + missing};
        for (const Target& other : targets) {
            if (&other == &target || other.element->node().isInside(target.element->node()) ||
                holds(other.place, target.place, 1))
                continue;
            if (isSeen(common(finger, other.place), slack) && !holds(target.place, other.place, 1))
                report("has no room beside " + other.element->node().name());
        }
    }

    static constexpr float fingertip = 96;  // units
    std::vector<std::string> found;
    bool isKind = false;
    World world;
    World::Scope scope;
    Canvas* canvas;
    Node* made;
    Rect screen, safe;
    std::vector<Text> texts;
    std::vector<Cover> covers;
    std::vector<Target> targets;
    std::size_t drawn = 0;
};

std::string fileOf(const std::string& path) {
    return (path.starts_with("Kit/") ? "" : "Blueprints/") + path + ".blueprint";
}

// The keys under which a kind of the kit takes texts.
std::set<std::string> textKeysOf(const std::string& kind) {
    std::set<std::string> keys{"text", "sample"};
    const auto text = Folder("content/blueprints/Kit").read(kind + ".blueprint");
    std::vector<blueprint::Mistake> mistakes;
    if (!text) return keys;
    const auto file = blueprint::parse(kind, *text, mistakes);
    for (auto& line : file->elements.at(0)->inside)
        for (auto& exposed : line->settings)
            if (line->kind == blueprint::Line::Kind::Expose &&
                (exposed.value.ends_with(".text") || exposed.value.ends_with(".tabs")))
                keys.insert(exposed.key);
    return kind == "Tabs" ? keys.insert("tabs"), keys : keys;
}

void lookForBareTexts(const blueprint::Line& line, const std::string& fileName) {
    const bool isKind = line.kind == blueprint::Line::Kind::Element && line.word != fileName;  // there it is the class
    const auto keys = isKind ? textKeysOf(line.word) : std::set<std::string>();
    for (auto& each : line.settings) {
        if (!keys.contains(each.key) && !each.key.ends_with(".text")) continue;
        for (const std::string& text : blueprint::splitOutside(each.value, ',')) {
            const bool isRows = each.key == "sample" && text.find('*') != text.npos;
            const bool hasWords = std::ranges::any_of(text, [](unsigned char c) { return std::isalpha(c); });
            if (hasWords && !isRows && !text.starts_with('"') && !blueprint::readTextKey(text))
                ADD_FAILURE() << "line " << each.line << ": " << each.key << "=" << text << " is no key of a text";
        }
    }
    for (auto& inside : line.inside)
        if (line.kind != blueprint::Line::Kind::Expose) lookForBareTexts(*inside, fileName);
}

// Each blueprint is a case of its own: `./test Splash` runs one.
struct BlueprintLayout : testing::TestWithParam<std::string> {
    static std::string nameOf(const testing::TestParamInfo<std::string>& info) {
        std::string name = info.param;
        std::ranges::replace_if(name, [](unsigned char c) { return !std::isalnum(c); }, '_');
        return name;
    }
};

}

// Phones from long to short, a tablet, and each language, of which German is the longest and Japanese breaks anywhere.
TEST_P(BlueprintLayout, EveryTextCanBeReadAndEveryButtonTapped) {
    const std::string& path = GetParam();
    for (const Form& form : forms)
        for (const char* language : {"en", "de", "ja"}) {
            if (path.starts_with("Kit/") && language != std::string_view("de")) continue;  // long texts are filled in
            for (const std::string& fault : Sheet(path, form, language, Sheet::Samples::AsWritten).faults())
                ADD_FAILURE() << form.width << "x" << form.height << " " << language << ": " << fault;
        }
}

TEST_P(BlueprintLayout, LongNamesAndMessagesHaveRoom) {
    if (!std::filesystem::exists(longSamples() / "blueprints" / fileOf(GetParam()))) return;  // it shows none
    for (const Form& form : forms)
        for (const std::string& fault : Sheet(GetParam(), form, "de", Sheet::Samples::Long).faults())
            ADD_FAILURE() << form.width << "x" << form.height << ": " << fault;
}

// Such a text would be shown in every language as it stands. One that is meant so has quotes.
TEST_P(BlueprintLayout, TextsAreKeysOrStandInQuotes) {
    std::vector<blueprint::Mistake> mistakes;
    const std::string name = std::filesystem::path(GetParam()).filename().string();
    const auto file = blueprint::parse(name, *Folder("content/blueprints").read(fileOf(GetParam())), mistakes);
    for (auto& element : file->elements) lookForBareTexts(*element, name);
}
INSTANTIATE_TEST_SUITE_P(Game, BlueprintLayout, testing::ValuesIn(blueprintsIn("content/blueprints/Blueprints", "")),
                         BlueprintLayout::nameOf);
INSTANTIATE_TEST_SUITE_P(Kit, BlueprintLayout, testing::ValuesIn(blueprintsIn("content/blueprints/Kit", "Kit/")),
                         BlueprintLayout::nameOf);
