#include "engine/interface/TextField.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Picture.h"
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

char32_t asTaken(char32_t letter, TextKind kind) {
    return kind == TextKind::number || kind == TextKind::email ? narrow(letter) : letter;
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
        label->setting.overflows = true;
        label->setting.wraps = kind == TextKind::any;
    }
    if (kind == TextKind::any)
        for (Label* text : {label.get(), hint.get()})
            if (text)
                text->setting.wraps = true, text->setting.mostLines = 0, text->textPlace = Place::top, text->restyle();
    node().world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (hasFocus) handle(event);
    });
    node().world().part<PointerInput>().focusChanged.subscribe(this, [this](Component* component) {
        if (!hasFocus || component == this) return;
        if (!dynamic_cast<TextField*>(component)) Device::current().stopWriting();
        endWriting();
    });
    show();
}

void TextField::endWriting() {
    if (!composing.empty()) insert(std::exchange(composing, {}));  // what the player saw there stays
    hasFocus = false;
    show();
    refresh();
    noticeChanged();
    onEndEdit(text());
}

void TextField::disabled() {
    leave();
    Pressable::disabled();
}

// What stands in a single line is chosen, so that typing replaces it. Who is to go on behind it gets the text afterwards.
void TextField::focus() {
    if (hasFocus || !canBePressed()) return;
    hasFocus = true;
    at = written.size();
    mark = kind == TextKind::any ? at : 0;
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
    moveTo(at);
}
void TextField::dragged(PointerEvent& event) {
    if (hasFocus) placeCaret(event);
}
void TextField::placeCaret(const PointerEvent& event) {
    if (!label || !composing.empty()) return;  // until then the caret is the input method's
    Element& box = label->element();
    const Vec2 point(box.node().toLocal(Vec3(event.point, 0)));
    at = written.empty() ? 0 : label->characterAt({point.x - box.rect().min.x, box.rect().max.y - point.y});
    show();
}

void TextField::setTextSilently(std::string_view text) {
    written.clear();
    for (const char32_t each : decodeUtf8(text)) {
        const char32_t letter = asTaken(each, kind);
        if (isAllowed(letter, kind) && (!mostCharacters || written.size() < std::size_t(mostCharacters)))
            written += letter;
    }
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
    for (const char32_t each : letters) {
        const char32_t letter = asTaken(each, kind);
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
    if (event.kind == InputKind::Composing) {
        composing = decodeUtf8(event.text);
        if (!composing.empty()) erase(first, end);  // it takes the place of what is chosen
        return show();
    }
    if (event.kind == InputKind::Text) {
        composing.clear();
        insert(decodeUtf8(event.text));
        return show();
    }
    if (event.kind != InputKind::KeyDown || !composing.empty()) return;  // until then keys are the input method's
    Device& device = *node().world().settings().device;
    auto chosen = [&] { return encodeUtf8(std::u32string_view(written).substr(first, end - first)); };
    switch (event.key) {
        case Key::Backspace: return first < end ? erase(first, end) : erase(letterBefore(written, at), at);
        case Key::Delete: return first < end ? erase(first, end) : erase(at, letterAfter(written, at));
        case Key::Left: return moveTo(first < end ? first : letterBefore(written, at));
        case Key::Right: return moveTo(first < end ? end : letterAfter(written, at));
        case Key::Up: return moveTo(lineAway(-1));
        case Key::Down: return moveTo(lineAway(1));
        case Key::Home: return moveTo(endOfLine(LineEnd::First));
        case Key::End: return moveTo(endOfLine(LineEnd::Last));
        case Key::SelectAll: mark = 0, at = written.size(); return show();
        case Key::Copy:
            if (first < end && kind != TextKind::password) device.setClipboard(chosen());
            return;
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

std::size_t TextField::lineAway(int lines) const {
    if (!label || kind != TextKind::any) return at;
    const Label::Stretch place = label->caretAt(at);
    return label->characterAt({place.x, place.middle() + float(lines) * place.height});
}

std::size_t TextField::endOfLine(LineEnd end) const {
    if (!label || kind != TextKind::any) return end == LineEnd::First ? 0 : written.size();
    constexpr float far = 1e6f;
    return label->characterAt({end == LineEnd::First ? -far : far, label->caretAt(at).middle()});
}

void TextField::showText() {
    if (kind == TextKind::password) return label->setText(encodeUtf8(std::u32string(written.size(), U'•')));
    if (composing.empty()) return label->setText(text());
    auto part = [this](std::size_t from, std::size_t count) {
        return escapeMarks(encodeUtf8(std::u32string_view(written).substr(from, count)));
    };
    label->setText(part(0, at) + "<u>" + escapeMarks(encodeUtf8(composing)) + "</u>" + part(at, written.npos),
                   Marks::Read);
}

void TextField::show() {
    if (!isAttached() || !node().isAwake()) return;
    if (label) showText();
    if (hint) hint->node().setActive(written.empty() && composing.empty());
    if (caret) caret->node().setActive(hasFocus);
    const bool isKnown = label && Element::of(label->node());  // its place; not while both are created
    if (isKnown) follow(label->caretAt(at + (kind == TextKind::password ? 0 : composing.size())));
    showChosen();
}

// A text longer than the field moves along under its caret.
void TextField::follow(const Label::Stretch& place) {
    Element& box = label->element();
    Vec2 shift = box.anchoredPosition();
    if (kind == TextKind::any) {
        const float least = place.top + place.height - box.height();
        shift.y = hasFocus ? std::clamp(shift.y, std::max(0.0f, least), std::max({0.0f, least, place.top})) : 0;
    } else {
        const float room = box.width() - (caret ? caret->width() : 0);
        shift.x = hasFocus ? std::clamp(shift.x, -place.x, std::max(-place.x, room - place.x)) : 0;
    }
    box.setAnchoredPosition(shift);
    if (caret) caret->setAnchoredPosition({place.x + shift.x, box.height() / 2 - place.middle() + shift.y});
}

void TextField::showChosen() {
    if (!chosen) return;
    std::vector<Label::Stretch> stretches;
    if (hasFocus && at != mark && label) stretches = label->stretchesOf(std::min(at, mark), std::max(at, mark));
    chosen->node().setActive(!stretches.empty());
    for (auto& more : moreChosen) more->node().setActive(false);
    for (std::size_t line = 0; line < stretches.size(); ++line) {
        const Label::Stretch& stretch = stretches[line];
        const Element& box = label->element();
        Element& shown = chosenOn(line);
        shown.node().setActive(true);
        shown.setSizeAlong(Element::X, stretch.width);
        shown.setAnchoredPosition(box.anchoredPosition() + Vec2(stretch.x, box.height() / 2 - stretch.middle()));
    }
}

Element& TextField::chosenOn(std::size_t line) {
    if (line == 0) return *chosen;
    while (moreChosen.size() < line) {
        Node& made = Node::create(chosen->name(), chosen->node().parent());
        made.setSiblingIndex(chosen->node().siblingIndex());
        Element& place = Element::on(made);
        place.setAt(chosen->at());
        place.setSize(chosen->size());
        if (auto* look = chosen->node().get<Picture>()) made.add<Picture>().setColor(look->color());
        moreChosen.emplace_back(place);
    }
    return *moreChosen[line - 1];
}

void TextField::update() {  // the caret goes and comes each half second, but not while writing
    if (!hasFocus || !caret) return;
    double since = node().world().time.real - lastMove;
    caret->node().setActive(int(since * 2) % 2 == 0);
}

}
