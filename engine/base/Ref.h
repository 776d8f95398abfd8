// Reference counts, for objects that several others own, or that callbacks call: nodes, actions, textures,
// screens.
#pragma once

#include <cstddef>
#include <utility>

namespace engine {

class Ref;

namespace detail {
// Shared by all `Weak` pointers to an object. Outlives the object as long as one of them exists.
struct WeakLink {
    Ref* target;  // null once the object is deleted
    int holders;  // the `Weak` pointers, and the object itself
};
}  // namespace detail

// Counted by `retain` and `release`, or through Ptr. A new object has a count of 1; objects on the stack, in
// statics or as members simply keep it. Threads mustn't share an object, and only the main thread has a pool.
class Ref {
public:
    Ref() = default;
    Ref(const Ref&) = delete;
    Ref& operator=(const Ref&) = delete;
    virtual ~Ref();

    void retain() { ++m_count; }
    void release();
    // Gives the caller's count to the pool, which releases it at the end of the frame.
    Ref* autorelease();
    int retainCount() const { return m_count; }

    // The function that `scheduleUpdate` schedules. `dt`: seconds since the last call.
    virtual void update(float dt);

private:
    template <class T>
    friend class Weak;
    detail::WeakLink* link();
    static void drop(detail::WeakLink* link);

    int m_count = 1;
    detail::WeakLink* m_link = nullptr;
};

// Releases the objects that were given to the pool. Called at the end of each frame.
void emptyPool();

// For `create` functions: the object lives until the end of the frame, or longer if it is retained.
template <class T>
T* autoreleased(T* object) {
    object->autorelease();
    return object;
}

// Keeps its object alive.
template <class T>
class Ptr {
public:
    Ptr() = default;
    Ptr(std::nullptr_t) {}
    Ptr(T* object) : m_object(object) {
        if (m_object) m_object->retain();
    }
    Ptr(const Ptr& other) : Ptr(other.m_object) {}
    Ptr(Ptr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
    Ptr(const Ptr<U>& other) : Ptr(other.get()) {}
    ~Ptr() {
        if (m_object) m_object->release();
    }
    Ptr& operator=(Ptr other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    // Takes over the count of 1 that a new object has.
    static Ptr adopt(T* object) {
        Ptr p;
        p.m_object = object;
        return p;
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    operator T*() const { return m_object; }

private:
    T* m_object = nullptr;
};

// Points to an object without keeping it alive; null once the object is deleted.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) {
        if (!object) return;
        m_link = static_cast<Ref*>(object)->link();
        ++m_link->holders;
        m_object = object;
    }
    Weak(const Weak& other) : m_link(other.m_link), m_object(other.m_object) {
        if (m_link) ++m_link->holders;
    }
    Weak(Weak&& other) noexcept
        : m_link(std::exchange(other.m_link, nullptr)), m_object(std::exchange(other.m_object, nullptr)) {}
    ~Weak() {
        if (m_link) Ref::drop(m_link);
    }
    Weak& operator=(Weak other) noexcept {
        std::swap(m_link, other.m_link);
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* get() const { return m_link && m_link->target ? m_object : nullptr; }
    T* operator->() const { return get(); }
    operator T*() const { return get(); }

private:
    detail::WeakLink* m_link = nullptr;
    T* m_object = nullptr;
};

}  // namespace engine
