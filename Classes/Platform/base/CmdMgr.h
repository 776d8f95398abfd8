// The event bus: listeners are called when an event is sent, by its number. Main thread only.
//
//     NC::AddListener(NC::RageChanges, this, &Strip::showRage);   // void showRage(int rage)
//     NC::AddListener(NC::FriendApplications, [this] { refresh(FriendInvitations); });
//     NC::Notify(NC::RageChanges, rage);
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <typeinfo>
#include <variant>
#include <vector>

#include "Classes/Platform/base/BusEvents.h"

namespace NC {

using any = std::variant<std::string, int, unsigned, float, bool>;

// Thrown when a listener wants a value that isn't sent with the event: a mistake in the program.
struct bad_any_cast : std::bad_cast {
    const char* what() const noexcept override { return "bad any cast"; }
};

class CmdMgr {
public:
    static CmdMgr& GetInstance();

    // Adds a listener for the life of the process: what it refers to must live as long.
    void AddListener(uint32_t id, std::function<void()> listener);
    // Sends an event: calls the listeners in the order in which they were added. Those that are added
    // meanwhile only get later events.
    void Notify(uint32_t id, std::vector<any> arguments);
    // Returns a value of the event that is being sent; positions count from 1.
    template <class T>
    const T& argument(size_t position) const {
        if (m_arguments && position - 1 < m_arguments->size())
            if (auto value = std::get_if<T>(&(*m_arguments)[position - 1])) return *value;
        refuse(position, typeid(T));
    }

private:
    [[noreturn]] void refuse(size_t position, const std::type_info& wanted) const;

    std::map<uint32_t, std::vector<std::function<void()>>> m_listeners;
    uint32_t m_id = 0;
    const std::vector<any>* m_arguments = nullptr;
};

template <class T>
const T& GetCurrentArg(size_t position) {
    return CmdMgr::GetInstance().argument<T>(position);
}

inline void AddListener(uint32_t id, std::function<void()> listener) {
    CmdMgr::GetInstance().AddListener(id, std::move(listener));
}

// The member function takes the first values of the event, by their exact types.
template <class T, class C, class... Args>
void AddListener(uint32_t id, T* object, void (C::*method)(Args...)) {
    AddListener(id, [object, method] {
        [&]<size_t... I>(std::index_sequence<I...>) {
            (object->*method)(GetCurrentArg<std::decay_t<Args>>(I + 1)...);
        }
        (std::index_sequence_for<Args...>());
    });
}

template <class... Args>
void Notify(uint32_t id, const Args&... args) {
    CmdMgr::GetInstance().Notify(id, {any(args)...});
}

}  // namespace NC
