#include "engine/Object.h"

namespace engine {

namespace {
std::vector<Object*>& released() {
    static auto* list = new std::vector<Object*>;  // never destroyed: objects may be released while the program ends
    return *list;
}
}  // namespace

void Object::queueForFreeing() {
    if (std::exchange(queued, true)) return;
    released().push_back(this);
}

void Object::freeReleased() {
    // Freeing an object can release others; they are appended and freed in the same round.
    auto& list = released();
    for (std::size_t i = 0; i < list.size(); ++i) {
        Object* object = list[i];
        object->queued = false;
        if (object->references == 0) delete object;
    }
    list.clear();
}

}  // namespace engine
