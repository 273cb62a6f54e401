#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/describe/Fields.h"

namespace engine {

namespace blueprint {

// "stage.title" outside quotes: the key "title" of the language file "stage".
struct TextKey {
    std::string file, key;
};
std::optional<TextKey> readTextKey(std::string_view text);
std::string readQuoted(std::string_view text);  // without quotes it stands as it is

// A value of a described type, read once and copied into each object that is built.
class Value {
public:
    Value() = default;
    explicit Value(const Type& type)
        : type(&type), place(::operator new(type.size), [&type](void* value) {
              type.destroy(value);
              ::operator delete(value);
          }) {
        type.construct(place.get());
    }

    explicit operator bool() const { return type != nullptr; }
    const Type* type = nullptr;
    std::shared_ptr<void> place;
};

// Reads the written value into an object of this type. False, with what was expected, when it does not fit.
bool readValue(const Type& type, void* value, std::string_view text, std::string& expected);

}

// Where texts of blueprints come from. Without it a key is shown as it is, and none is missed.
struct TextSource {
    std::function<std::optional<std::string>(std::string_view file, std::string_view key)> find;
    std::string textOf(const blueprint::TextKey& key) const;  // the key itself when there is none
};

}
