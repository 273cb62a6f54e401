/*
 * Paints a text field's state onto its face, label, sentence and warning. `created` listens to the
 * field's state and notice, and each signal runs `show`, which works out the whole look afresh
 * from the field instead of following single changes. Colours and the outline's width go through
 * `Replaced` members, with nullopt where the state asks for nothing special.
 */
#include "engine/interface/Look.h"

namespace engine {

static const ComponentClass<FieldLook> fieldLookClass("FieldLook");
static constexpr float strongOutline = 6;

void FieldLook::describe(Fields<FieldLook>& f) {
    f("face", &FieldLook::face);
    f.optional("sentence", &FieldLook::sentence);
    f.optional("warning", &FieldLook::warning);
    f.optional("writingOutline", &FieldLook::writingOutline);
    f.optional("errorOutline", &FieldLook::errorOutline);
    f.optional("disabledOutline", &FieldLook::disabledOutline);
    f.optional("disabledColor", &FieldLook::disabledColor);
    f.optional("disabledText", &FieldLook::disabledText);
}

void FieldLook::created() {
    auto* field = node().get<TextField>();
    if (!field) return;
    field->stateChanged.subscribe(this, [this](ButtonState) { show(); });
    field->noticeChanged.subscribe(this, [this] { show(); });
}

void FieldLook::show() {
    const auto* field = node().get<TextField>();
    if (!field || !face) return;
    const bool isWrong = !field->error().empty(), isDisabled = field->state() == ButtonState::disabled;
    std::optional<Color> edge;
    // An error outranks the closed state, and that outranks writing; with none of them `edge`
    // stays empty.
    if (isWrong)
        edge = errorOutline;
    else if (isDisabled)
        edge = disabledOutline;
    else if (field->isWriting())
        edge = writingOutline;
    // A closed field gets the wide outline only for an error, even while somebody writes in it.
    const bool isStrong = isWrong || (field->isWriting() && !isDisabled);
    outlineColor.show(face->outlineColor, edge, [this](Color wanted) { face->outlineColor = wanted; });
    outline.show(face->outline, isStrong ? std::optional(strongOutline) : std::nullopt,
                 [this](float wanted) { face->outline = wanted; });
    color.show(face->color(), isDisabled ? std::optional(disabledColor) : std::nullopt,
               [this](Color wanted) { face->setColor(wanted); });
    // outline and outlineColor are plain fields and report nothing when set.
    face->changed();
    if (Label* label = field->label.get())
        textColor.show(label->color(), isDisabled ? std::optional(disabledText) : std::nullopt,
                       [label](Color wanted) { label->setColor(wanted); });
    if (sentence) sentence->setText(field->error());
    if (warning) warning->node().setActive(isWrong);
}

}
