#include "engine/Object.h"

namespace engine {

namespace {
std::vector<Object*> released;
}  // namespace

void Object::queueForFreeing() {
    if (std::exchange(queued, true)) return;
    released.push_back(this);
}

void Object::freeReleased() {
    // Freeing an object can release others; they are appended and freed in the same round.
    for (std::size_t i = 0; i < released.size(); ++i) {
        Object* object = released[i];
        object->queued = false;
        if (object->references == 0) delete object;
    }
    released.clear();
}

}  // namespace engine
