#include "Classes/Platform/base/CmdMgr.h"

#include "engine/base/Log.h"

namespace NC {

CmdMgr& CmdMgr::GetInstance() {
    static CmdMgr bus;
    return bus;
}

void CmdMgr::AddListener(uint32_t id, std::function<void()> listener) {
    m_listeners[id].push_back(std::move(listener));
}

void CmdMgr::Notify(uint32_t id, std::vector<any> arguments) {
    auto entry = m_listeners.find(id);
    if (entry == m_listeners.end()) return;

    // A listener may send another event. The next listeners of this event must still get its own values.
    struct Restore {
        CmdMgr& bus;
        uint32_t id = bus.m_id;
        const std::vector<any>* arguments = bus.m_arguments;
        ~Restore() {
            bus.m_id = id;
            bus.m_arguments = arguments;
        }
    } restore{*this};
    for (size_t i = 0, count = entry->second.size(); i < count; ++i) {
        m_id = id;
        m_arguments = &arguments;
        auto listener = entry->second[i];  // a copy, since a listener that adds another one moves the list
        listener();
    }
}

void CmdMgr::refuse(size_t position, const std::type_info& wanted) const {
    const char* sent = "nothing";
    if (m_arguments && position - 1 < m_arguments->size())
        sent =
            std::visit([](const auto& value) { return typeid(value).name(); }, (*m_arguments)[position - 1]);
    engine::log("event %u: argument %zu is %s, a listener wants %s", m_id, position, sent, wanted.name());
    throw bad_any_cast();
}

}  // namespace NC
