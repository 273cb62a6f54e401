/*
 * Lays out each blueprint in a world of its own, with a made-up device, and looks for what a
 * player could not read or tap. The paths of the files become the cases of one suite, and the
 * prefix "Kit/" marks a piece that is tried in a column instead of filling the screen. A Sheet
 * does the work: its constructor loads, fills and lays out the blueprint, and faults() gathers
 * what is wrong. The texts and the folder of longer samples are kept and shared by the sheets. A
 * further test reads the files without laying them out.
 */
#include "Readable.h"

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
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/SafeArea.h"
#include "engine/interface/TextField.h"

using namespace engine;

namespace {

// In pixels. `notch` and `bar` are what covers the top and the bottom.
struct Form {
    int width, height, notch, bar;
};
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
    // Keeps the texts of a language for later sheets. A std::map leaves its elements in place when
    // it grows, so the reference that a Sheet's TextSource holds stays good. The samples are read
    // second and win where both files have a key.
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
        {"action", "Nochmal"},
        {"Body", "Dein Startgeld von 500 Münzen wird nicht zurückerstattet."},
        {"Title", "Schlagweite"},
        {"result", "Hole-in-One"},
        {"hintLabel", "Name deines Vereins"},
        {"progressAmountLabel", "12.400 / 100.000"}};
    // Goes from the label upwards, so the nearest name in the table wins: a label inside "badge"
    // inside "Tab" gets "99+", not "Abgeschlossen". A node that is just called "label" tells
    // nothing and is passed over.
    for (const Node* node = &label.node(); node; node = node->parent())  // a kind may hold others
        if (auto found = texts.find(node->name() == "label" ? "" : node->name()); found != texts.end())
            return found->second;
    if (auto found = texts.find(kind); found != texts.end()) return found->second;
    return "Teilnahme bestätigen";
}

// With the prefix "Kit/", the file "Badge.blueprint" in the folder becomes "Kit/Badge". The paths
// are sorted, because a folder is walked in no fixed order.
std::vector<std::string> blueprintsIn(const std::filesystem::path& folder, const std::string& prefix) {
    std::vector<std::string> paths;
    std::error_code isMissing;  // seen by the test program as a test without cases
    for (auto& file : std::filesystem::recursive_directory_iterator(folder, isMissing))
        if (file.path().extension() == ".blueprint")
            paths.push_back(prefix + file.path().lexically_relative(folder).replace_extension().string());
    std::ranges::sort(paths);
    return paths;
}

// Names of players, names from the server and its messages, each as long as it can get. Figures stay as they are.
std::string lengthened(const std::string& sample) {
    // The number of words decides what the sample is taken for: "Ann" becomes a long name, "Summer
    // Cup" with its 2 words a long title, and 5 words or more a whole message.
    const auto words = std::ranges::count(sample, ' ') + 1;
    if (std::ranges::none_of(sample, [](unsigned char c) { return std::isalpha(c); })) return sample;
    if (words == 1) return "Maximiliane-Ute";
    if (words < 5) return "Freundschaftsturnier am Herbstsee";
    return "Maximiliane-Ute hat dich zum Freundschaftsturnier am Herbstsee eingeladen. Es beginnt heute um 18 Uhr, "
           "kostet 12.500 Münzen und dauert drei Tage; die besten zehn teilen sich den Preis.";
}

// The blueprints again, with longer samples.
const std::filesystem::path& longSamples() {
    // This world is there for its data folder. It is static because the files must outlast the
    // sheets that read them.
    static World disk;
    static const std::filesystem::path folder = [] {
        Folder made = disk.part<DataFolder>();
        static const std::regex sample("sample=\"([^\"]*)\"");
        for (auto& path : blueprintsIn("content/blueprints", "blueprints/")) {
            const std::string text = *Folder("content").read(path + ".blueprint");
            std::string longer;
            auto from = text.begin();
            // Copies what stands between the samples and puts a longer text in the place of each.
            // With sample="Ann" the copy runs up to and with the opening quote, then comes the
            // long name, and `from` moves to the closing quote.
            for (std::sregex_iterator found(text.begin(), text.end(), sample), end; found != end; ++found) {
                longer.append(from, text.begin() + found->position(1)) += lengthened(found->str(1));
                from = text.begin() + found->position(1) + found->length(1);
            }
            // Only blueprints with a sample are written. The test for long names takes a missing
            // file to mean that there is nothing to try.
            if (!longer.empty()) made.write(path + ".blueprint", longer.append(from, text.end()));
        }
        return made.at("");
    }();
    return folder;
}

// One blueprint on one device in one language.
class Sheet {
public:
    enum class Samples { AsWritten, Long };
    // The folder of longer samples stands before "content", so that a longer copy is found first
    // and the other files in their usual place.
    Sheet(const std::string& path, const Form& form, const std::string& language, Samples samples)
        : world({.contentFolders = {samples == Samples::Long ? longSamples() : "content", "content", "build/content"},
                 .device = std::make_shared<Handheld>(form, language)}),
          scope(world) {
        // File "common" and key "ok" ask for "common.ok". A missing text is noted as a fault, not
        // thrown. The function keeps `this`, so a Sheet must stay where it was made.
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
        // The texts go in before the frames run, so that the layout reckons with them. substr(4)
        // cuts off "Kit/".
        if (isKind) fill(path.substr(4));
        if (made->findBelow<SafeArea>()) made->setParent(&root);  // it fills the screen
        for (int i = 0; i < 40; ++i) world.frame();               // what comes in has come
        canvas->layOutNow();
        // A screen that knows of notches keeps clear of them; a part of a screen leaves that to the screen.
        const float unit = canvas->size().y / float(form.height);
        // With a canvas 1800 units high on 2400 pixels, `unit` is 0.75 and a notch of 96 pixels
        // becomes 72 units. Without a SafeArea both stay 0.
        if (root.findBelow<SafeArea>()) notch = float(form.notch) * unit, bar = float(form.bar) * unit;
    }

    // What a player would notice at once and call careless, or could not tap.
    std::vector<std::string> faults() {
        Readable screen(*canvas, canvas->element());
        // y grows upwards, so the bar raises the lower end and the notch lowers the upper one.
        screen.safe.min.y += bar, screen.safe.max.y -= notch;
        screen.mayEnd = [this](const Label& label) {  // only names
            const std::string& own = label.node().name();
            return label.setting.endsInEllipsis &&
                   (made->name() == "ListRow" || own == "nameLabel" || own == "titleLabel");
        };
        for (auto& faults : {screen.textFaults(), screen.coverFaults(), screen.touchFaults()})
            found.insert(found.end(), faults.begin(), faults.end());
        // A piece of the kit stands in a place made up for this test, which says nothing about how
        // far a finger must reach.
        if (!isKind)
            for (auto& fault : outOfReach(world)) found.push_back(std::move(fault));
        // Moves the list out, so faults() is good for one call. It returns a value and not a
        // reference, because in the loops of the tests the Sheet may be gone before the first
        // fault is told.
        return std::move(found);
    }

private:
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
        // The label of a text field may be empty until somebody types, so it is left alone. Hidden
        // labels are filled too.
        const auto* field = made->get<TextField>();
        for (Label* label : made->findAllBelow<Label>(Inactive::Include))
            if (label->text().empty() && !(field && field->label == label)) label->setText(longTextFor(kind, *label));
    }

    std::vector<std::string> found;
    bool isKind = false;
    World world;
    // Declared after the world, so that it ends before the world does.
    World::Scope scope;
    Canvas* canvas;
    Node* made;
    float notch = 0, bar = 0;  // units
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
    // A setting such as title=titleLabel.text on an Expose line means that whoever uses the kind
    // writes a text under `title`, so that key is looked at too.
    for (auto& line : file->elements.at(0)->inside)
        for (auto& exposed : line->settings)
            if (line->kind == blueprint::Line::Kind::Expose &&
                (exposed.value.ends_with(".text") || exposed.value.ends_with(".tabs")))
                keys.insert(exposed.key);
    return kind == "Tabs" ? keys.insert("tabs"), keys : keys;
}

// Goes through a line and what is inside it. `text=common.ok` is a key and `text="OK"` has quotes,
// so both pass, and `text=99` passes because it has no letters. A bare word that readTextKey()
// doesn't accept is told.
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
        // GoogleTest takes letters, digits and underscores in the name of a case: "Kit/Badge"
        // becomes "Kit_Badge".
        std::ranges::replace_if(
            name, [](unsigned char c) { return !std::isalnum(c); }, '_');
        return name;
    }
};

}

// Phones from long to short, a tablet, and each language: German is the longest, and Japanese breaks anywhere.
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

// A text that is neither would be the same in every language. If it is meant to be, it has quotes.
TEST_P(BlueprintLayout, TextsAreKeysOrStandInQuotes) {
    std::vector<blueprint::Mistake> mistakes;
    const std::string name = std::filesystem::path(GetParam()).filename().string();
    const auto file = blueprint::parse(name, *Folder("content/blueprints").read(fileOf(GetParam())), mistakes);
    for (auto& element : file->elements) lookForBareTexts(*element, name);
}
// The paths are relative, so the tests must be run from the folder that holds `content`. The
// prefixes here are what the rest goes by to tell a screen from a piece of the kit.
INSTANTIATE_TEST_SUITE_P(Game, BlueprintLayout, testing::ValuesIn(blueprintsIn("content/blueprints/Blueprints", "")),
                         BlueprintLayout::nameOf);
INSTANTIATE_TEST_SUITE_P(Kit, BlueprintLayout, testing::ValuesIn(blueprintsIn("content/blueprints/Kit", "Kit/")),
                         BlueprintLayout::nameOf);
