/*
 * Remembers which fields were filled from text keys and fills them again when the language
 * changes, unless something else has written to them since.
 */
#include "engine/blueprint/KeyedTexts.h"

#include "engine/blueprint/States.h"

namespace engine {

using blueprint::Value;

static const ComponentClass<KeyedTexts> keyedTextsClass("KeyedTexts");

static std::string& stringIn(const Value& value) { return *static_cast<std::string*>(value.place.get()); }

void changeTexts(World& world) {
    auto states = world.findAll<States>(true);
    // States give back their texts first and write them again last; while they are in place,
    // languageChanged would take those fields for changed and leave them out.
    for (States* each : states) each->takeBackTexts();
    for (TextUser* each : world.findAll<TextUser>(true)) each->languageChanged();
    for (States* each : states) each->writeTexts();
}

KeyedTexts& KeyedTexts::buildOn(Node& root) {
    return static_cast<KeyedTexts&>(root.buildComponent(*findComponentClass(typeid(KeyedTexts))));
}

void KeyedTexts::add(blueprint::BuiltField field, const blueprint::TextKey& key, const TextSource& texts) {
    Value text(field.path.type());
    stringIn(text) = texts.textOf(key);
    field.write(text);
    list.push_back({std::move(field), key, std::move(text)});
}

void KeyedTexts::languageChanged() {
    auto& texts = world().part<TextSource>();
    for (Text& text : list) {
        // Skips fields whose owner is gone, and those that no longer hold the text last shown.
        if (!text.field.owner || stringIn(text.field.read()) != stringIn(text.shown)) continue;
        stringIn(text.shown) = texts.textOf(text.key);
        text.field.write(text.shown);
    }
}

}
