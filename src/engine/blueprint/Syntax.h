#pragma once

// The lines of a blueprint file as a tree, before anybody knows what they mean.
namespace engine::blueprint {

struct Mistake {
    // What it costs: a setting can be left out, but code counts on each element that its class needs.
    enum class Cost { Setting, Blueprint };
    std::string file;  // name and ending
    int line;
    std::string text;
    Cost cost = Cost::Setting;
    std::string message() const { return file + ":" + std::to_string(line) + ": " + text; }
    friend auto operator<=>(const Mistake&, const Mistake&) = default;
};

struct Setting {
    std::string key, value;
    int line;
};

struct Line {
    enum class Kind { Element, Part, Record, State, Expose, Tablet };
    Kind kind = Kind::Element;
    std::string word;  // the kind of the element, the class of the part, the field, the state
    std::string name;  // of the element
    int number = 0;
    std::vector<Setting> settings;
    std::vector<std::unique_ptr<Line>> inside;
};

struct File {
    std::string name;                             // "StageScreen"
    std::vector<std::unique_ptr<Line>> elements;  // at the margin: the blueprint, then its pieces
};

std::shared_ptr<const File> parse(std::string name, std::string_view text, std::vector<Mistake>& mistakes);

// Splits at a separator outside quotes and brackets.
std::vector<std::string> splitOutside(std::string_view text, char separator);
// "did you mean ...?" for the nearest of the words, or nothing when none is near.
std::string suggestion(std::string_view wrong, const std::vector<std::string>& words);

}
