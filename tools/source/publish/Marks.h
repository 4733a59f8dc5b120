#pragma once

// What a translation must keep of its text, in the same order: placeholders and colour tags.
// tools/scripts/translations.py reads the pattern from this file.
constexpr const char* marks = R"(%[-+0-9.]*[dsf%]|\{\}|\[[A-Z]+\d*\]|</?c\b[^>]*>)";
