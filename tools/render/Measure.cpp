#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "Screen.h"
#include "SeenVisit.h"

#include "../../tests/FingerReach.h"
#include "../../tests/Readable.h"
#include "assets/WebImage.h"
#include "engine/interface/Group.h"
#include "engine/text/PlainText.h"
#include "ui/localization/Languages.h"

using namespace engine;

namespace {

constexpr int coarse = 2;         // colours show as well with so many points fewer, each way
constexpr float halfFinger = 55;  // units: its pad is 6 mm wide. Rows of a list are just as high

// What answers a tap in its middle now.
std::vector<Element*> allTargets(World& world) {
    std::vector<Element*> found;
    for (Element* element : world.findAll<Element>()) {
        const auto* pressable = element->node().get<Pressable>();
        if (!element->node().get<ClickHandler>() || (pressable && !pressable->canBePressed())) continue;
        const Vec2 middle = element->canvas()->toPixels(element->worldRect().center());
        const Node* hit = world.part<PointerInput>().nodeAt(middle);
        while (hit && !hit->get<ClickHandler>()) hit = hit->parent();
        if (hit == &element->node()) found.push_back(element);
    }
    return found;
}

// Without what the border of a list cuts off.
Rect seenPart(const Element& element) {
    Rect seen = element.worldRect();
    for (const Node* above = element.node().parent(); above; above = above->parent())
        if (const Element* window = Element::of(*above); window && above->get<Mask>())
            seen = {glm::max(seen.min, window->worldRect().min), glm::min(seen.max, window->worldRect().max)};
    return seen;
}

// Targets that lie too close together: a finger in the middle of one also lies on the other.
std::vector<std::string> crowdedTargets(World& world) {
    std::vector<std::string> faults;
    const auto targets = allTargets(world);
    for (const Element* one : targets) {
        if (seenPart(*one).height() < one->worldRect().height() - 1) continue;  // it can be scrolled into sight
        for (const Element* other : targets) {
            if (one == other || one->node().isInside(other->node()) || other->node().isInside(one->node())) continue;
            const Vec2 middle = one->worldRect().center();
            const Rect beside = seenPart(*other);
            if (beside.contains(middle)) continue;  // it lies below, such as the ground that closes a window
            if (glm::distance(middle, glm::clamp(middle, beside.min, beside.max)) < halfFinger)
                faults.push_back(one->node().path() + " is too small beside " + other->node().name());
        }
    }
    return faults;
}

// Pictures from the web that do not come: their place is empty, or shows the usual one.
std::vector<std::string> missingPictures(World& world) {
    std::vector<std::string> faults;
    for (const Game::WebImage* picture : world.findAll<Game::WebImage>())
        if (picture->node().isActiveInTree() && picture->image && !picture->imageUrl.empty() &&
            !picture->isFetching() && (picture->image->isEmpty() || picture->image->sprite() == picture->defaultImage))
            faults.push_back(picture->node().path() + " lacks " + picture->imageUrl);
    return faults;
}

// How much of each text can be seen now: 0 to 1.
std::map<const Label*, float> strengths(World& world) {
    std::map<const Label*, float> found;
    for (const Label* label : world.findAll<Label>()) {
        float& strength = found[label] = label->color().a;
        for (const Node* node = &label->node(); node; node = node->parent())
            if (const auto* group = node->get<CanvasGroup>()) strength *= group->alpha();
    }
    return found;
}

// A film, which is drawn later, hides all below.
bool isHidden(const Canvas& canvas) {
    return std::ranges::any_of(canvas.node().world().findAll<Graphic>(), [&](const Graphic* graphic) {
        const Canvas* its = graphic->element().canvas();
        return its && its->order > canvas.order && graphic->color().a == 1 &&
               glm::all(glm::greaterThanEqual(graphic->element().worldRect().size(), its->size() - 1.f));
    });
}

// Looks at each screen of a visit that a picture would be taken of, and prints what is wrong with it, each fault once.
class MeasuredVisit final : public SeenVisit {
public:
    MeasuredVisit(const std::string& steps, const Order& order)
        : SeenVisit(steps, order), language(order.language), keepsPictures(!order.picture.empty()) {}
    int faults() const { return int(told.size()); }

private:
    using Faults = std::map<std::string, std::string>;  // what is wrong, and by how much

    void looks(const std::string& name) override {
        const auto look = [&](Shape shape) {
            measure(formatted("%s, %s, %dx%d: ", name.c_str(), language.c_str(), shape.width, shape.height));
            if (keepsPictures) pictures().take(formatted("%s-%dx%d", name.c_str(), shape.width, shape.height));
        };
        inEachShape(look, coarse);
    }
    // What flies past or fades is no fault, only what is still there a second later.
    void measure(const std::string& where) {
        constexpr double lasting = 1;  // seconds
        const Faults seen = lookForFaults();
        if (std::ranges::all_of(seen, [&](const auto& fault) { return told.contains(fault.first); })) return;
        player().rest(lasting);
        for (const auto& [fault, figure] : lookForFaults())
            if (seen.contains(fault) && told.insert(fault).second)
                std::printf("%s%s%s\n", where.c_str(), fault.c_str(), figure.c_str()), std::fflush(stdout);
    }
    Faults lookForFaults() {
        Faults found;
        const auto keep = [&](const std::vector<std::string>& faults) {
            for (const std::string& fault : faults) {
                const std::size_t end = fault.ends_with(" to 1") ? fault.rfind(':') : fault.size();
                found.emplace(fault.substr(0, end), fault.substr(end));
            }
        };
        World& world = player().world;
        const auto before = strengths(world);
        const Image ground = withoutTexts();
        const auto after = strengths(world);
        const auto isFading = [&](const Label& label) {
            const auto was = before.find(&label), is = after.find(&label);
            return was == before.end() || is == after.end() || was->second != is->second;
        };
        for (Canvas* canvas : world.findAll<Canvas>()) {
            if (isHidden(*canvas)) continue;
            Readable screen(*canvas, canvas->element(), isFading);
            keep(screen.textFaults()), keep(screen.coverFaults()), keep(screen.faintTexts(ground));
        }
        keep(outOfReach(world)), keep(crowdedTargets(world)), keep(missingPictures(world));
        return found;
    }
    Image withoutTexts() {
        std::vector<std::pair<Ref<Graphic>, float>> hidden;
        for (Label* label : player().world.findAll<Label>()) {
            hidden.emplace_back(label, label->alpha());
            static_cast<Graphic*>(label)->setAlpha(0);
        }
        Image ground = pictures().look(1);
        for (auto& [label, alpha] : hidden)
            if (label) label->setAlpha(alpha);
        return ground;
    }

    const std::string language;
    const bool keepsPictures;
    std::set<std::string> told;
};

}

// All screens of the visits, or of those that are named: texts that are cut, shrunk or covered, too small or too faint,
// what a finger can't reach or tell from its neighbour, and pictures that don't come. With FILE.png it keeps a small
// picture of each, too.
int renderMeasured(const std::vector<std::string>& words) {
    Order order;
    std::vector<std::string> visits, spoken;
    std::string album;
    for (const std::string& word : words) {
        if (std::sscanf(word.c_str(), "%dx%d", &order.width, &order.height) == 2)
            order.hasSize = true;
        else if (std::ranges::any_of(Game::allLanguages(), [&](auto& each) { return each.code == word; }))
            spoken.push_back(word);
        else if (word.ends_with(".png"))
            album = word.substr(0, word.size() - 4);
        else
            visits.push_back(word);
    }
    if (spoken.empty())
        for (const Game::Language& each : Game::allLanguages()) spoken.push_back(each.code);
    if (visits.empty())
        for (auto& file : std::filesystem::directory_iterator("tools/render/visits")) visits.push_back(file.path());
    std::ranges::sort(visits);
    int faults = 0;
    for (const std::string& visit : visits)
        for (const std::string& language : spoken) {
            order.language = language;
            if (!album.empty())
                order.picture = album + "-" + std::filesystem::path(visit).stem().string() + "-" + language + ".png";
            MeasuredVisit measured(visit, order);
            measured.walk();
            faults += measured.faults();
        }
    return faults > 0;
}
