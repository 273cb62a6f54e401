#pragma once
#include "engine/blueprint/Blueprint.h"

namespace engine {

// Gives the lines of a file their meaning. Every mistake is noted and the rest goes on, so that all come at once.
class BlueprintCompiler {
public:
    BlueprintCompiler(Blueprints& library, std::shared_ptr<const blueprint::File> file,
                      std::vector<blueprint::Mistake>& mistakes);
    blueprint::Plan compile();

private:
    using Line = blueprint::Line;
    using Plan = blueprint::Plan;
    using Target = blueprint::Target;
    struct Piece {
        const Line* line;
        std::shared_ptr<const Blueprint> blueprint;
        bool isOpen = false, isUsed = false;
    };
    // A setting that names another element; looked up once all of them are there.
    struct Late {
        Target target;
        std::string text, label;
        int node, line;
    };
    class Body;

    std::shared_ptr<const Blueprint> load(const std::string& path);
    Piece* piece(const std::string& name);
    std::shared_ptr<const Blueprint> pieceBlueprint(Piece& piece);
    Plan compileElement(const Line& line, const std::string& name, bool isPiece);
    void mistake(int line, std::string text) { mistakes.push_back({file->name + ".blueprint", line, std::move(text)}); }

    Blueprints& library;
    std::shared_ptr<const blueprint::File> file;
    std::vector<blueprint::Mistake>& mistakes;
    std::map<std::string, Piece> pieces;
};

}
