#pragma once

#include <algorithm>

// std::erase_if, for the lists in messages and saved records.
template <class List, class Test>
void eraseIf(List& list, Test test) {
    list.erase(std::remove_if(list.begin(), list.end(), test), list.end());
}

// Returns the entry with this key from a list in a message or saved record. Adds the entry if there is none yet.
template <class List, class Entry, class Key>
Entry& entryFor(List& list, Key key, Key (Entry::*keyOf)() const, void (Entry::*setKey)(Key)) {
    if (const auto found = std::ranges::find(list, key, keyOf); found != list.end()) return *found;
    Entry& added = *list.Add();
    (added.*setKey)(key);
    return added;
}
