// A function bound to an object, which the callback doesn't keep alive.
#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>

#include "engine/base/Ref.h"

namespace engine {

template <class Signature>
class Callback;

// bind(this, &Screen::onTap) can be compared: binding the same pair twice gives equal callbacks. bind(owner,
// lambda) equals only its own copies. An unset callback, or one whose target is deleted, does nothing and
// returns R(). The target stays alive until the call returns.
template <class R, class... Args>
class Callback<R(Args...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class T, class M>
    static Callback member(T* target, M method) {
        static_assert(sizeof(M) <= sizeof(Storage));
        Callback c;
        c.m_target = static_cast<Ref*>(target);
        std::memcpy(c.m_method.data(), &method, sizeof method);
        c.m_invoke = [](Ref* object, const Storage& storage, Args... args) -> R {
            M method;
            std::memcpy(&method, storage.data(), sizeof method);
            return (static_cast<T*>(object)->*method)(std::forward<Args>(args)...);
        };
        return c;
    }

    static Callback function(Ref* owner, std::function<R(Args...)> f) {
        Callback c;
        c.m_target = owner;
        c.m_function = std::make_shared<std::function<R(Args...)>>(std::move(f));
        return c;
    }

    R operator()(Args... args) const {
        // Copies first: the call may replace or destroy this callback.
        Ptr<Ref> target(m_target.get());
        if (!target) return R();
        if (auto f = m_function) return (*f)(std::forward<Args>(args)...);
        Storage method = m_method;
        return m_invoke(target, method, std::forward<Args>(args)...);
    }

    Ref* target() const { return m_target.get(); }
    explicit operator bool() const { return target() != nullptr; }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.target() == b.target() && a.m_invoke == b.m_invoke && a.m_method == b.m_method &&
               a.m_function == b.m_function;
    }

private:
    // Has room for a pointer to any member function.
    using Storage = std::array<unsigned char, 2 * sizeof(void*)>;

    // A callback has either a method, which `m_invoke` calls, or a function.
    Weak<Ref> m_target;
    Storage m_method{};
    R (*m_invoke)(Ref*, const Storage&, Args...) = nullptr;
    std::shared_ptr<std::function<R(Args...)>> m_function;
};

template <class T, class C, class R, class... Args>
Callback<R(Args...)> bind(T* target, R (C::*method)(Args...)) {
    return Callback<R(Args...)>::member(static_cast<C*>(target), method);
}

template <class T, class C, class R, class... Args>
Callback<R(Args...)> bind(T* target, R (C::*method)(Args...) const) {
    return Callback<R(Args...)>::member(static_cast<C*>(target), method);
}

namespace detail {
// Finds out the signature of the std::function that `bind` makes from a lambda.
template <class Signature>
Callback<Signature> bindFunction(Ref* owner, std::function<Signature> f) {
    return Callback<Signature>::function(owner, std::move(f));
}
}  // namespace detail

template <class F>
requires(!std::is_member_function_pointer_v<F>) auto bind(Ref* owner, F&& f) {
    return detail::bindFunction(owner, std::function(std::forward<F>(f)));
}

}  // namespace engine
