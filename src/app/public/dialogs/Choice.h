#pragma once

#include <functional>
#include <string>
#include <string_view>

// A question whose "no" does something too, and bears that word: `noWord` is its picture. Who taps beside the dialog,
// or presses Escape, answers nothing.
void choose(std::string_view question, const std::string& noWord, std::function<void(bool yes)> answered);
