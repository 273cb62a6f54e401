#include "engine/interface/TextField.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"
#include "engine/text/Letters.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<TextField> textFieldClass("TextField");

bool isAllowed(char32_t letter, TextKind kind) {
    if (letter == '\n') return kind == TextKind::any;
    if (letter < 0x20 || letter == 0x7F) return false;
    if (kind == TextKind::number) return letter >= '0' && letter <= '9';
    if (kind == TextKind::email) return letter > ' ' && letter != ',' && letter != ';';
    return true;
}
}

void TextField::describe(Fields<TextField>& f) {
    f.property("text", &TextField::text, &TextField::setTextSilently);
    f.event("onValueChanged", &TextField::onValueChanged);
    f.event("onSubmit", &TextField::onSubmit);
    f.event("onEndEdit", &TextField::onEndEdit);
    f.optional("label", &TextField::label);
    f.optional("hint", &TextField::hint);
    f.optional("caret", &TextField::caret);
    f.optional("chosen", &TextField::chosen);
    f.optional("next", &TextField::next);
    f.optional("kind", &TextField::kind);
    f.optional("mostCharacters", &TextField::mostCharacters);
    f.property("error", &TextField::error, &TextField::setError);
    f.property("interactable", &Pressable::interactable, &Pressable::setInteractable);
}

void TextField::created() {
    Pressable::created();
    if (label) {
        label->setMarks(Marks::AsText);
        label->setting.wraps = kind == TextKind::any;
        label->setting.overflows = true;
    }
    node().world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (hasFocus) handle(event);
    });
    node().world().part<PointerInput>().focusChanged.subscribe(this, [this](Component* component) {
        if (hasFocus && component != this) {
            hasFocus = false;
            if (!dynamic_cast<TextField*>(component)) Device::current().stopWriting();
            show();
            refresh();
            noticeChanged();
            onEndEdit(text());
        }
    });
    show();
}

void TextField::disabled() {
    leave();
    Pressable::disabled();
}

void TextField::focus() {
    if (hasFocus || !canBePressed()) return;
    hasFocus = true;
    at = mark = written.size();
    node().world().part<PointerInput>().setFocus(this);
    if (Canvas* canvas = element().canvas()) {
        const Rect place = element().worldRect();
        const Vec2 from = canvas->toPixels({place.min.x, place.max.y}),
                   to = canvas->toPixels({place.max.x, place.min.y});
        Device::current().startWriting({int(from.x), int(from.y), int(to.x - from.x), int(to.y - from.y)});
    }
    show();
    noticeChanged();
}

void TextField::setError(std::string sentence) {
    if (complaint == sentence) return;
    complaint = std::move(sentence);
    noticeChanged();
}

void TextField::leave() {
    if (hasFocus) node().world().part<PointerInput>().setFocus(nullptr);
}

void TextField::pointerClicked(PointerEvent& event) {
    if (event.button != 0 || !canBePressed()) return;
    focus();
    placeCaret(event);
    mark = at;
}
void TextField::dragged(PointerEvent& event) {
    if (hasFocus) placeCaret(event);
}
void TextField::placeCaret(const PointerEvent& event) {
    if (!label) return;
    Element& box = label->element();
    float x = box.node().toLocal(Vec3(event.point, 0)).x - box.rect().min.x;
    at = written.empty() ? 0 : label->characterAt(x);
    show();
}

void TextField::setTextSilently(std::string_view text) {
    written.clear();
    for (char32_t letter : decodeUtf8(text))
        if (isAllowed(letter, kind) && (!mostCharacters || written.size() < std::size_t(mostCharacters)))
            written += letter;
    at = mark = written.size();
    show();
}
void TextField::setText(std::string_view text) {
    std::u32string before = written;
    setTextSilently(text);
    if (written != before) onValueChanged(this->text());
}

// --- writing

void TextField::changed() {
    mark = at;
    show();
    setError({});
    onValueChanged(text());
}

void TextField::erase(std::size_t first, std::size_t end) {
    if (first >= end) return;
    written.erase(first, end - first);
    at = first;
    changed();
}

void TextField::insert(std::u32string_view letters) {
    std::u32string before = written;
    std::size_t first = std::min(at, mark);
    written.erase(first, std::max(at, mark) - first);
    at = mark = first;
    for (char32_t letter : letters) {
        if (!isAllowed(letter, kind) || (mostCharacters && written.size() >= std::size_t(mostCharacters))) continue;
        written.insert(at++, 1, letter);
    }
    if (written != before) changed();
}

// Once this key has reached everybody: the next field would take it for its own.
void TextField::goOn() {
    node().world().post([field = next] {
        if (field) field->focus();
    });
}

void TextField::handle(const InputEvent& event) {
    lastMove = node().world().time.real;
    std::size_t first = std::min(at, mark), end = std::max(at, mark);
    if (event.kind == InputKind::Text) return insert(decodeUtf8(event.text));
    if (event.kind != InputKind::KeyDown) return;
    Device& device = *node().world().settings().device;
    auto chosen = [&] { return encodeUtf8(std::u32string_view(written).substr(first, end - first)); };
    switch (event.key) {
        case Key::Backspace: return first < end ? erase(first, end) : erase(letterBefore(written, at), at);
        case Key::Delete: return first < end ? erase(first, end) : erase(at, letterAfter(written, at));
        case Key::Left: at = mark = first < end ? first : letterBefore(written, at); return show();
        case Key::Right: at = mark = first < end ? end : letterAfter(written, at); return show();
        case Key::Home: at = mark = 0; return show();
        case Key::End: at = mark = written.size(); return show();
        case Key::SelectAll: mark = 0, at = written.size(); return show();
        case Key::Copy: if (first < end && kind != TextKind::password) device.setClipboard(chosen()); return;
        case Key::Cut:
            if (first < end && kind != TextKind::password) device.setClipboard(chosen()), erase(first, end);
            return;
        case Key::Paste: return insert(decodeUtf8(device.clipboard()));
        case Key::Back: return leave();
        case Key::Enter: {
            if (kind == TextKind::any) return insert(U"\n");
            Ref<TextField> self = this;
            onSubmit(text());
            if (!self || !hasFocus) return;
            return next ? goOn() : leave();
        }
        case Key::Tab: return next ? goOn() : void();
        default: return;
    }
}

void TextField::show() {
    if (!isAttached() || !node().isAwake()) return;
    if (label) label->setText(kind == TextKind::password ? encodeUtf8(std::u32string(written.size(), U'•')) : text());
    if (hint) hint->node().setActive(written.empty());
    if (caret) caret->node().setActive(hasFocus);
    if (chosen) chosen->node().setActive(hasFocus && at != mark);
    if (!label || kind == TextKind::any || !Element::of(label->node())) return;  // not created yet
    // A text longer than the field moves along under its caret.
    Element& box = label->element();
    float room = box.width() - (caret ? caret->width() : 0), place = label->caretAt(at), shift = box.anchoredPosition().x;
    shift = hasFocus ? std::clamp(shift, -place, std::max(-place, room - place)) : 0;
    box.setAnchoredPosition({shift, box.anchoredPosition().y});
    if (caret) caret->setAnchoredPosition({place + shift, caret->anchoredPosition().y});
    if (!chosen || at == mark) return;
    const float other = label->caretAt(mark);
    chosen->setSizeAlong(Element::X, std::abs(other - place));
    chosen->setAnchoredPosition({std::min(place, other) + shift, chosen->anchoredPosition().y});
}

void TextField::update() {  // the caret goes and comes each half second, but not while writing
    if (!hasFocus || !caret) return;
    double since = node().world().time.real - lastMove;
    caret->node().setActive(int(since * 2) % 2 == 0);
}

}
