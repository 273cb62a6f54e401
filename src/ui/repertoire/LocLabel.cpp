/*
 * Looks up a translated text by file and key and writes it beside itself, at creation and whenever
 * the language changes.
 */
#include "ui/repertoire/LocLabel.h"

#include "engine/interface/TextField.h"
#include "ui/localization/LocManager.h"

namespace Game {

void LocLabel::describe(Fields<LocLabel>& f) {
    f("file", &LocLabel::file);
    f("key", &LocLabel::key);
    f("allCaps", &LocLabel::allCaps);
}

void LocLabel::execute() {
    // Without a key the present text stays. Code that sets the key later must call execute()
    // itself.
    if (key.empty() || !LocManager::instance()) return;
    std::string text = LocManager::instance()->defaultTranslate(file, key);
    if (allCaps) text = markedAsCapitals(text);
    if (auto* label = node().get<Label>()) label->setText(text, Marks::Read);
    // The field gets the plain text, with the marks parsed out.
    if (auto* field = node().get<TextField>()) field->setText(encodeUtf8(parseRichText(text).text));
}

const ComponentClass<LocLabel> locLabelClass("LocLabel");

}
