/*
 * Reads HTML in one pass, from tag to tag, and turns it into a flat list of page parts. The text
 * before a tag is cleaned and added to the part in the making; the tag then ends that part, puts a
 * mark into it, or starts a stretch that is skipped. Parts reach the list through finish(),
 * pictures through addPicture(). The result owns its strings, so the HTML need not live on after
 * the call.
 */
#include "features/news/pages/PageText.h"

#include <map>
#include <optional>

#include "engine/text/PlainText.h"
#include "engine/text/RichText.h"

namespace Game {

using namespace engine;

namespace {

// Its rest is a view into the HTML being read, so a Tag must not outlive that text.
struct Tag {
    std::string name;  // in lower case; "/p" ends a paragraph
    std::string_view rest;

    // The value of an attribute; empty without it.
    std::string attribute(std::string_view wanted) const {
        std::size_t at = 0;
        while ((at = rest.find(wanted, at)) != rest.npos) {
            // A blank has to stand before the name, so a search for "src" passes over "data-src".
            // A name without "=" and a quoted value right behind it is passed over too, and the
            // search goes on.
            const bool isWhole = at > 0 && std::isspace(static_cast<unsigned char>(rest[at - 1]));
            at += wanted.size();
            if (!isWhole || at + 1 >= rest.size() || rest[at] != '=') continue;
            const char quote = rest[at + 1];
            if (quote != '"' && quote != '\'') continue;
            const std::size_t end = rest.find(quote, at + 2);
            return end == rest.npos ? "" : std::string(rest.substr(at + 2, end - at - 2));
        }
        return "";
    }
};

// The character for what stands between "&" and ";"; none when it is not known here.
std::optional<std::string> signOf(std::string_view name) {
    static const std::map<std::string_view, std::string_view> signs{
        {"amp", "&"},  {"lt", "<"},        {"gt", ">"},         {"quot", "\""},
        {"apos", "'"}, {"nbsp", "\u00A0"}, {"ndash", "\u2013"}, {"copy", "\u00A9"}};
    if (const auto known = signs.find(name); known != signs.end()) return std::string(known->second);
    return std::nullopt;
}

class PageReader {
public:
    std::vector<PagePart> read(std::string_view html) {
        while (!html.empty()) {
            const std::size_t text = beginOfTag(html);
            if (skipped.empty()) add(html.substr(0, text));
            html.remove_prefix(text);
            if (html.empty()) break;
            // A comment may contain ">", so it ends only at "-->". Other tags end at the first
            // ">".
            const bool isComment = html.starts_with("<!--");
            const std::size_t end = html.find(isComment ? "-->" : ">");
            // A tag that is never closed ends the reading; what was gathered before it is still
            // returned.
            if (end == html.npos) break;
            if (!isComment) take(tagOf(html.substr(1, end - 1)));
            html.remove_prefix(end + (isComment ? 3 : 1));
        }
        // Text after the last tag has no tag behind it that would end its part.
        finish();
        return std::move(parts);
    }

private:
    // Where the next tag begins, or the text's length when there is none. The "<" of "1 < 2" begins no tag.
    static std::size_t beginOfTag(std::string_view html) {
        std::size_t at = html.find('<');
        while (at != html.npos && at + 1 < html.size() && !std::isalpha(static_cast<unsigned char>(html[at + 1])) &&
               html[at + 1] != '/' && html[at + 1] != '!')
            at = html.find('<', at + 1);
        return std::min(at, html.size());
    }
    // The name "BR/" becomes "br", so tags that close themselves need no cases of their own in
    // take().
    static Tag tagOf(std::string_view inside) {
        const std::size_t end = std::min(inside.find_first_of(" \t\r\n"), inside.size());
        std::string name = inLowerCase(inside.substr(0, end));
        if (name.size() > 1 && name.ends_with('/')) name.pop_back();
        return {std::move(name), inside.substr(end)};
    }

    void take(const Tag& tag) {
        using Kind = PagePart::Kind;
        const std::string& name = tag.name;
        // While something is skipped, only its own end tag counts: a title inside the head changes
        // nothing.
        if (!skipped.empty()) {
            if (name == "/" + skipped) skipped.clear();
            return;
        }
        if (name == "head" || name == "title" || name == "script" || name == "style") return void(skipped = name);
        if (name == "h1") return begin(Kind::Title);
        if (name == "h2" || name == "h3") return begin(Kind::Heading);
        if (name == "li") return begin(Kind::Item);
        // Goes on to the list of blocks below on purpose, since a list also ends the text before
        // it.
        if (name == "ol" || name == "ul") itemNumber = name == "ol" ? 1 : 0;
        if (name == "img") return addPicture(tag);
        if (name == "br") return void(part.text += '\n');
        if (name == "b" || name == "strong") return open("b");
        if (name == "/b" || name == "/strong") return close("b");
        if (name == "a") return openLink(tag.attribute("href"));
        if (name == "/a") return closeLink();
        for (const char* block : {"p", "div", "ol", "ul", "section", "article", "main", "header", "footer", "body"})
            if (name == block || name == std::string("/") + block) return begin(Kind::Paragraph);
        if (name.starts_with("/h") || name == "/li") begin(Kind::Paragraph);
    }

    // Several blanks and line breaks become one blank; at the beginning they are left out.
    void add(std::string_view text) {
        std::string plain;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const bool isBlank = std::isspace(static_cast<unsigned char>(text[i]));
            // At the start of a piece, the end of the part so far decides. So "a " followed by "
            // b" from the next piece gives one blank.
            const bool followsBlank = plain.empty() ? endsInBlank() : plain.back() == ' ';
            if (isBlank) {
                if (!followsBlank) plain += ' ';
                continue;
            }
            // An "&" without a known name and ";" behind it stays as it is: "Q&A" is kept letter
            // by letter.
            const std::size_t end = text[i] == '&' ? text.find(';', i) : text.npos;
            const auto sign = end == text.npos ? std::nullopt : signOf(text.substr(i + 1, end - i - 1));
            plain += sign ? *sign : std::string(1, text[i]);
            if (sign) i = end;
        }
        // A no-break space counts as text here, so a paragraph that holds just that becomes a
        // part.
        hasText = hasText || plain.find_first_not_of(' ') != plain.npos;
        // Escaped after the signs are decoded, so that a "<" written as "&lt;" is covered. The
        // marks from open() and openLink() are added outside this method and stay marks.
        part.text += escapeMarks(plain);
    }
    bool endsInBlank() const { return !hasText || part.text.ends_with(' ') || part.text.ends_with('\n'); }

    void open(const std::string& mark) { part.text += "<" + mark + ">"; }
    void close(const std::string& mark) { part.text += "</" + mark + ">"; }
    void openLink(std::string address) {
        // A value in single quotes can contain a double quote, which would end the address in the
        // mark too early. Without a link mark, the text still shows.
        if (isInLink || address.empty() || address.find('"') != address.npos) return;
        isInLink = true;
        part.text += "<link=\"" + address + "\"><u>";
    }
    void closeLink() {
        if (std::exchange(isInLink, false)) part.text += "</u></link>";
    }

    void begin(PagePart::Kind kind) {
        finish();
        part.kind = kind;
        if (kind != PagePart::Kind::Item) return;
        // An "ol" sets the number to 1, so its items get "1.", "2." and so on; at 0 an item gets
        // the dot.
        part.sign = itemNumber ? std::to_string(itemNumber++) + "." : "\u2022";
    }
    void addPicture(const Tag& tag) {
        finish();
        parts.push_back({PagePart::Kind::Picture, tag.attribute("alt"), tag.attribute("src"), {}});
    }
    void finish() {
        // An open link is closed before the part is stored, so that its mark does not reach into
        // the next part.
        closeLink();
        while (part.text.ends_with(' ') || part.text.ends_with('\n')) part.text.pop_back();
        // Asks hasText and not whether the text is empty, because a part with nothing but marks or
        // line breaks has a text as well.
        if (hasText) parts.push_back(part);
        part = {PagePart::Kind::Paragraph, {}, {}, {}};
        hasText = false;
    }

    std::vector<PagePart> parts;
    PagePart part{PagePart::Kind::Paragraph, {}, {}, {}};
    bool hasText = false, isInLink = false;
    int itemNumber = 0;   // of the next item; 0 in a list without numbers
    std::string skipped;  // the tag whose content is skipped
};

}

std::vector<PagePart> readPage(std::string_view html) { return PageReader().read(html); }

}
