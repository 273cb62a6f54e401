#pragma once
#include "engine/blueprint/Plan.h"

namespace engine {

// A component that shows texts of the language files by itself.
class TextUser {
public:
    virtual void languageChanged() = 0;  // also when there are newer texts in the same one

protected:
    ~TextUser() = default;
};
// To be called after `TextSource` gives other texts: brings all that stands in the world up to date.
void changeTexts(World& world);

// Keeps the texts that a blueprint names by their key in the player's language. What code has written over them stays.
class KeyedTexts final : public Component, public TextUser {
public:
    static KeyedTexts& buildOn(Node& root);  // of a tree that is being built
    void add(blueprint::BuiltField field, const blueprint::TextKey& key, const TextSource& texts);
    void languageChanged() override;

private:
    struct Text {
        blueprint::BuiltField field;
        blueprint::TextKey key;
        blueprint::Value shown;
    };
    std::vector<Text> list;
};

}
