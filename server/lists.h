#pragma once

#include <algorithm>

// std::erase_if, for the lists in messages and saved records.
template <class List, class Test>
void eraseIf(List& list, Test test) {
    list.erase(std::remove_if(list.begin(), list.end(), test), list.end());
}
