#pragma once

// What a translation has to keep of its text, in the same order: the places for values and the marks of colours.
// tools/scripts/translations.py reads the pattern from this line.
constexpr const char* marks = R"(%[-+0-9.]*[dsf%]|\{\}|\[[A-Z]+\d*\]|</?c\b[^>]*>)";
