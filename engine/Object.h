#pragma once

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

// Reference-counted objects. Their memory stays until the end of the frame, so that a handler can remove its own screen
// and go on working.
namespace engine {

class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() {
        if (anchor) *anchor = nullptr;
    }

    // Whether anything still holds the object. If not, every Weak to it counts as null.
    virtual bool exists() const { return references > 0; }

    // Frees the objects that nothing holds any more. The loop calls it once a frame.
    static void freeReleased();

protected:
    int references = 0;

private:
    template <class>
    friend class Ref;
    template <class>
    friend class Weak;
    void retain() { ++references; }
    void release() {
        if (--references == 0) queueForFreeing();
    }
    void queueForFreeing();

    const std::shared_ptr<Object*>& remembered() {
        if (!anchor) anchor = std::make_shared<Object*>(this);
        return anchor;
    }

    bool queued = false;
    std::shared_ptr<Object*> anchor;  // outlives the object, for each Weak to it
};

// A reference that keeps its object alive.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : pointer(object) {
        if (pointer) base(pointer)->retain();
    }
    Ref(const Ref& other) : Ref(other.pointer) {}
    Ref(Ref&& other) noexcept : pointer(std::exchange(other.pointer, nullptr)) {}
    template <std::derived_from<T> U>
    Ref(const Ref<U>& other) : Ref(other.get()) {}
    ~Ref() {
        if (pointer) base(pointer)->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(pointer, other.pointer);
        return *this;
    }

    T* get() const { return pointer; }
    T* operator->() const { return pointer; }
    T& operator*() const { return *pointer; }
    explicit operator bool() const { return pointer; }
    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.get() == b.get();
    }
    friend bool operator==(const Ref& a, const T* b) { return a.pointer == b; }

private:
    static Object* base(T* object) { return object; }
    T* pointer = nullptr;
};

template <class T, class... Arguments>
Ref<T> make(Arguments&&... arguments) {
    return Ref<T>(new T(std::forward<Arguments>(arguments)...));
}

// A reference that doesn't keep its object alive. It counts as null once nothing else holds the object.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : pointer(object), anchor(object ? static_cast<Object*>(object)->remembered() : nullptr) {}
    Weak(const Ref<T>& object) : Weak(object.get()) {}

    T* get() const { return anchor && *anchor && (*anchor)->exists() ? pointer : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }

private:
    T* pointer = nullptr;
    std::shared_ptr<Object*> anchor;
};

}  // namespace engine
