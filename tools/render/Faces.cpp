/*
 * Turns the list in people/faces.json into numbered portraits. The Fields description fills a
 * FaceRecipe from each entry, whose colours are still text; face() reads them into a Face for the
 * painter.
 */
#include "Faces.h"

#include "FacePainter.h"
#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/text/PlainText.h"

using namespace engine;

namespace {

struct FaceRecipe {  // content/people/README.md tells what each says
    Hair hair{};
    Hat hat{};
    Beard beard{};
    Glasses glasses{};
    std::string skin, hairColour, hatColour, shirt, ground;
    bool hasCollar = false;

    static void describe(Fields<FaceRecipe>& f) {
        f("hair", &FaceRecipe::hair), f("hat", &FaceRecipe::hat), f("beard", &FaceRecipe::beard);
        f("glasses", &FaceRecipe::glasses), f("hasCollar", &FaceRecipe::hasCollar), f("skin", &FaceRecipe::skin);
        f("hairColour", &FaceRecipe::hairColour), f("hatColour", &FaceRecipe::hatColour);
        f("shirt", &FaceRecipe::shirt), f("ground", &FaceRecipe::ground);
    }
    Face face() const {
        auto colour = [](const std::string& text) {
            // A colour left out becomes ink, so a recipe need not name a hat's colour without a
            // hat. Text that is no colour stops the whole run.
            if (text.empty()) return Palette::ink;
            if (auto read = readColor(text)) return *read;
            throw std::runtime_error("people/faces.json: no such colour: " + text);
        };
        // Given by position, so this order must follow the members of Face; the five colours would
        // swap unnoticed.
        return {hair,
                hat,
                beard,
                glasses,
                colour(skin),
                colour(hairColour),
                colour(hatColour),
                colour(shirt),
                colour(ground),
                hasCollar};
    }
};

}

int renderFaces(const std::string& content) {
    const auto text = Folder(content).read("people/faces.json");
    if (!text) throw std::runtime_error("no " + content + "/people/faces.json");
    const auto target = std::filesystem::path(content) / "images/people";
    std::filesystem::create_directories(target);
    // Numbers follow the order of the list, from face-01. An entry put in between shifts the names
    // of all after it.
    int number = 0;
    for (auto& recipe : readJson<std::vector<FaceRecipe>>(*text))
        writePng(target / formatted("face-%02d.png", ++number), FacePainter::paint(recipe.face()));
    return 0;
}
