/*
 * Turns marked-up text into plain characters, links and spans on the layout. Read walks the text
 * and hands what stands between angle brackets to ReadTag; what that refuses stays in the text as
 * it stands. An opening tag changes the current span and goes on a stack; a closing tag leaves the
 * stack, and the span is built again from the style and the tags still open. Either way a new span
 * starts at the current character count.
 */
#include <charconv>

#include "engine/base/utf8.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/text_markup.h"

namespace engine {

namespace {

// Asks for two characters, so that a lone quote mark isn't taken for both ends.
std::string_view Unquoted(std::string_view value) {
    return value.size() >= 2 && value.front() == '"' && value.back() == '"' ? value.substr(1, value.size() - 2) : value;
}

// A number and what follows it, such as "0.6" and "em".
std::optional<std::pair<float, std::string_view>> ReadNumber(std::string_view value) {
    float number = 0;
    // The "e" in "0.6em" has no digits behind it and so is no exponent: the number ends before it
    // and "em" is left as the unit.
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    if (error != std::errc{}) return std::nullopt;
    return std::pair{number, value.substr(static_cast<std::size_t>(end - value.data()))};
}

}  // namespace

void TextLayout::MarkupReader::Read(std::string_view text) {
    AddSpan();
    for (std::size_t at = 0; at < text.size();) {
        if (text[at] == '<' && m_layout.m_style.hasMarkup) {
            const std::size_t end = text.find('>', at);
            // A refused tag costs just its "<". In "1 < 2 <b>x" the first try is " 2 <b", which no
            // name matches; reading goes on behind the first "<" and still finds the real tag.
            if (end != std::string_view::npos && ReadTag(text.substr(at + 1, end - at - 1))) {
                at = end + 1;
                continue;
            }
        }
        std::string_view rest = text.substr(at);
        const char32_t character = TakeCharacter(rest);
        at = text.size() - rest.size();
        // Dropped, so that a line end of "\r\n" counts as one character.
        if (character != '\r') m_layout.m_characters += character;
    }
    while (!m_open.empty()) Close(m_open.back().name);
}

bool TextLayout::MarkupReader::ReadTag(std::string_view tag) {
    // Behind noparse no other closing tag counts, or its text would lose them.
    if (tag.starts_with('/')) return (!m_isPlain || tag == "/noparse") && Close(tag.substr(1));
    if (m_isPlain) return false;
    if (tag == "br") {
        m_layout.m_characters += U'\n';
        return true;
    }
    const std::size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    const std::string_view value = equals == std::string_view::npos ? std::string_view() : tag.substr(equals + 1);
    if (name == "sprite") {
        AddSprite(Unquoted(value));
        return true;
    }
    Span tried = m_span;
    if (!Apply(name, value, tried)) return false;
    if (name == "noparse") m_isPlain = true;
    if (name == "link") m_layout.m_links.push_back({std::string(Unquoted(value)), Count(), 0});
    // Taken after the link was added, so it points at that link's entry; for other names the
    // number is not read.
    m_open.push_back({std::string(name), std::string(value), static_cast<int>(m_layout.m_links.size()) - 1});
    m_span = std::move(tried);
    AddSpan();
    return true;
}

bool TextLayout::MarkupReader::Close(std::string_view name) {
    // Searches from the innermost tag outwards: of two open colours the later one ends first.
    std::size_t place = m_open.size();
    while (place > 0 && m_open[place - 1].name != name) --place;
    if (place == 0) return false;
    if (name == "noparse") m_isPlain = false;
    if (name == "link") {
        TextLink& link = m_layout.m_links[static_cast<std::size_t>(m_open[place - 1].link)];
        link.length = Count() - link.firstCharacter;
    }
    // At the end of Read, the name views the very tag erased here, so it must not be used below.
    m_open.erase(m_open.begin() + static_cast<std::ptrdiff_t>(place) - 1);
    // What is still open counts, in whatever order tags are closed.
    m_span = Start();
    // Oldest first, so inner tags win. Sizes replace each other: 50% within 50% gives 0.5, not
    // 0.25.
    for (const Tag& tag : m_open) Apply(tag.name, tag.value, m_span);
    AddSpan();
    return true;
}

bool TextLayout::MarkupReader::Apply(std::string_view name, std::string_view value, Span& span) const {
    if (name == "b") {
        span.isBold = true;
    } else if (name == "u") {
        span.isUnderlined = true;
    } else if (name == "color") {
        const auto color = Color::FromText(Unquoted(value));
        if (!color) return false;
        span.color = color;
    } else if (name == "size") {
        const auto size = ReadNumber(value);
        if (!size || size->first < 0) return false;
        // With a style size of 36, "150%" and "54" both come to 1.5.
        span.scale = size->second == "%" ? size->first / 100 : size->first / m_layout.m_style.size;
    } else if (name == "mspace") {
        const auto width = ReadNumber(value);
        if (!width) return false;
        span.monospace = width->second == "em" ? width->first : width->first / m_layout.m_style.size;
    } else if (name == "font") {
        // The name, and perhaps material="NAME" behind it.
        const std::size_t blank = value.find(' ');
        span.font = Unquoted(value.substr(0, blank));
        constexpr std::string_view k_material = "material=";
        const std::size_t material = value.find(k_material);
        if (material != std::string_view::npos)
            span.material = Fonts::Material(Unquoted(value.substr(material + k_material.size())));
    } else if (name != "link" && name != "noparse") {
        return false;
    }
    return true;
}

void TextLayout::MarkupReader::AddSprite(std::string_view name) {
    m_layout.m_spans.push_back(m_span);
    m_layout.m_spans.back().firstCharacter = Count();
    m_layout.m_spans.back().sprite = PictureLibrary::Find(name);
    m_layout.m_characters += U'\uFFFC';
    AddSpan();
}

void TextLayout::MarkupReader::AddSpan() {
    m_layout.m_spans.push_back(m_span);
    m_layout.m_spans.back().firstCharacter = Count();
}

// The state with no tag open. The constructor calls it too, which works because m_layout is
// declared before m_span.
TextLayout::Span TextLayout::MarkupReader::Start() const {
    Span span;
    span.font = m_layout.m_style.font;
    span.isBold = m_layout.m_style.isBold;
    return span;
}

}  // namespace engine
