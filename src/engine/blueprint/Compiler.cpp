/*
 * Turns blueprint files into plans and keeps the finished blueprints by file name.
 * Blueprints::load parses the text and has BlueprintCompiler compile the first element as the
 * blueprint itself and the others as pieces, each compiled when first asked for and then reused. A
 * blueprint used inside another goes through the same load, so `reading` holds the chain of files
 * still open. Mistakes gather in one list on the way; if any that counts is left at the end, the
 * list is thrown and the plan is not kept.
 */
#include "engine/blueprint/Compiler.h"
#include "engine/async/Background.h"
#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"
#include "engine/text/Letters.h"

namespace engine {

using namespace blueprint;

BlueprintCompiler::BlueprintCompiler(Blueprints& library, std::shared_ptr<const File> file,
                                     std::vector<Mistake>& mistakes)
    : library(library), file(std::move(file)), mistakes(mistakes) {
    // Element 0 is the blueprint itself, so the pieces start at 1. The parameter `file` has been
    // moved from by now, hence `this->file`.
    for (std::size_t i = 1; i < this->file->elements.size(); ++i) {
        const Line& line = *this->file->elements[i];
        if (line.name.empty())
            mistake(line.number, "a piece needs a name: \"" + line.word + " MyPiece\"");
        else if (!pieces.emplace(line.name, Piece{&line}).second)
            mistake(line.number, "two pieces are called \"" + line.name + "\"");
    }
}

Plan BlueprintCompiler::compile() {
    if (file->elements.empty()) return {};
    Plan plan = compileElement(*file->elements[0], file->name, false);
    // Pieces that nothing has asked for are compiled too, so that their mistakes come out. The
    // open calls need a second loop: compiling a later piece may still mark an earlier one as
    // used.
    for (auto& [name, piece] : pieces) pieceBlueprint(piece);
    for (auto& [name, piece] : pieces)
        if (!piece.isUsed && piece.blueprint)
            for (const OpenCall& call : Blueprints::planOf(*piece.blueprint).openCalls)
                mistake(call.line, call.label + ": nothing above it has a method \"" + call.method + "\"");
    return plan;
}

// None when that file has mistakes, which are noted beside those of this one.
std::shared_ptr<const Blueprint> BlueprintCompiler::load(const std::string& path) {
    try {
        return library.load(path);
    } catch (const BlueprintError& error) {
        mistakes.insert(mistakes.end(), error.mistakes.begin(), error.mistakes.end());
        return nullptr;
    }
}

BlueprintCompiler::Piece* BlueprintCompiler::piece(const std::string& name) {
    auto found = pieces.find(name);
    return found == pieces.end() ? nullptr : &found->second;
}

std::shared_ptr<const Blueprint> BlueprintCompiler::pieceBlueprint(Piece& piece) {
    if (piece.blueprint) return piece.blueprint;
    // `isOpen` holds while the piece is being compiled. If A holds B and B holds A, the second
    // request for A finds it open and returns nothing; the element in B becomes a broken node and
    // the outer compilation still runs to its end.
    if (std::exchange(piece.isOpen, true)) {
        mistake(piece.line->number, "\"" + piece.line->name + "\" contains itself", Cost::Blueprint);
        return nullptr;
    }
    Plan plan = compileElement(*piece.line, piece.line->name, true);
    piece.isOpen = false;
    return piece.blueprint = Blueprints::make(piece.line->name, std::move(plan));
}

Plan BlueprintCompiler::compileElement(const Line& line, const std::string& name, bool isPiece) {
    return Body(*this, isPiece).build(line, name);
}

// --- the library

std::string Blueprints::fileOf(const std::string& path) {
    // "Kit/Button" becomes "blueprints/Kit/Button.blueprint". The result is also the key in
    // `known` and `reading`, so a path with the leading "Blueprints/" (11 letters) and one without
    // it share an entry.
    std::string_view below = path;
    if (below.starts_with("Blueprints/")) below.remove_prefix(11);
    std::string folder = below.starts_with("Kit/") ? "blueprints/" : "blueprints/Blueprints/";
    return folder + std::string(below) + ".blueprint";
}

bool Blueprints::exists(const std::string& path) const {
    // A no is kept like a yes until forget(), so a file added later is not seen before that.
    auto [found, isNew] = existing.try_emplace(path);
    if (isNew) found->second = world.part<Content>().exists(fileOf(path));
    return found->second;
}

std::shared_ptr<const Blueprint> Blueprints::load(const std::string& path) {
    std::string fileName = fileOf(path), name = shortName(path);
    if (auto found = known.find(fileName); found != known.end()) return found->second;
    auto text = world.part<Content>().read(fileName);
    if (!text) {
        tellContentMistake(fileName + ": is missing");
        throw std::runtime_error("there is no blueprint \"" + path + "\"");
    }
    if (std::ranges::find(reading, fileName) != reading.end())
        throw BlueprintError({{name + ".blueprint", 1, "the blueprint contains itself", Mistake::Cost::Blueprint}});
    reading.push_back(fileName);
    std::vector<Mistake> mistakes;
    Plan plan;
    try {
        const bool isText = text->find('\0') == text->npos;
        if (const int line = lineOfForeignLetter(*text))
            mistakes.push_back(
                {name + ".blueprint", line, notUtf8, isText ? Mistake::Cost::Setting : Mistake::Cost::Blueprint});
        if (isText) plan = BlueprintCompiler(*this, parse(name, *text, mistakes), mistakes).compile();
    } catch (const BlueprintError& inner) {
        mistakes.insert(mistakes.end(), inner.mistakes.begin(), inner.mistakes.end());
    }
    reading.pop_back();
    // An inner blueprint with mistakes hands them over each time it is used. unique() drops only
    // equal neighbours, so the sort has to come first.
    std::ranges::sort(mistakes);
    mistakes.erase(std::ranges::unique(mistakes).begin(), mistakes.end());
    if (leavesOutMistakes) {
        const std::string own = name + ".blueprint";  // those of other files were told when they were read
        std::map<std::string, int> times;             // one slip may bring about the same mistake in many lines
        for (auto& mistake : mistakes) times[mistake.text] += mistake.file == own;
        // With the same text in three lines of this file, the first takes the count 3 and leaves
        // 0: it is told with "more lines like this: 2", and the other two stay silent.
        for (auto& mistake : mistakes)
            if (const int alike = mistake.file == own ? std::exchange(times[mistake.text], 0) : 0)
                tellContentMistake(fileName + ":" + std::to_string(mistake.line) + ": " + mistake.text +
                                   (alike > 1 ? "; more lines like this: " + std::to_string(alike - 1) : ""));
        std::erase_if(mistakes, [](auto& mistake) { return mistake.cost == Mistake::Cost::Setting; });
    }
    if (!mistakes.empty()) throw BlueprintError(std::move(mistakes));
    return known[fileName] = make(name, std::move(plan));
}

// By a library of its own, so that this one can be used meanwhile.
Promise<> Blueprints::readAhead(std::vector<std::string> paths) {
    std::erase_if(paths, [this](const std::string& path) { return known.contains(fileOf(path)); });
    if (paths.empty()) return Promise<>::resolved();
    auto apart = std::make_shared<Blueprints>(world);
    apart->isPreview = isPreview;
    apart->leavesOutMistakes = leavesOutMistakes;
    apart->isAhead = true;
    apart->known = known;
    return inBackground(world,
                        [apart, paths = std::move(paths)] {
                            for (auto& path : paths) try {
                                    apart->load(path);
                                } catch (const std::exception&) {  // told when it is loaded
                                }
                        })
        .then(detached([this, apart, before = timesForgotten] {
            // After a forget() in the meantime the results may stem from old files and are
            // dropped. merge() adds only what is not there yet, so blueprints loaded here
            // meanwhile stay the ones in use.
            if (before != timesForgotten) return;
            known.merge(apart->known);
            existing.merge(apart->existing);
        }));
}

}
