#pragma once

#include <string>
#include <string_view>

namespace engine {
class Label;
class ScrollView;
}  // namespace engine

// The edition's "terms" or "privacy" policy, as plain text.
std::string editionText(std::string_view document);

// Shows a text of any length in a scroll view, from its beginning. The label keeps the width of its area.
void showFromTop(engine::ScrollView& view, engine::Label& label, std::string text);
// Shows a document in a scroll view, from its beginning, with a band behind each heading. A heading is a short line
// that opens a paragraph and isn't a sentence.
void showDocument(engine::ScrollView& view, engine::Label& label, std::string text);
