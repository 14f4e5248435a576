#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/text_layout.h"

namespace engine {

// Takes the tags out of a text and notes what they say as spans of the layout.
class TextLayout::MarkupReader {
public:
    explicit MarkupReader(TextLayout& layout) : m_layout(layout), m_span(Start()) {}
    void Read(std::string_view text);

private:
    struct Tag {
        std::string name, value;
        int link;  // for links: which
    };

    // False when it is no tag after all, and so part of the text.
    bool ReadTag(std::string_view tag);
    bool Close(std::string_view name);
    bool Apply(std::string_view name, std::string_view value, Span& span) const;
    void AddSprite(std::string_view name);
    void AddSpan();
    Span Start() const;
    int Count() const { return static_cast<int>(m_layout.m_characters.size()); }

    TextLayout& m_layout;
    Span m_span;
    std::vector<Tag> m_open;
    bool m_isPlain = false;
};

}  // namespace engine
