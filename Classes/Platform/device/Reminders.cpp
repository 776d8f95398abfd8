#include "Classes/Platform/device/Reminders.h"

#include <algorithm>

namespace {

constexpr size_t MostScheduled = 3;
constexpr int EnoughADay = 3;
constexpr int64_t Day = 86'400;

void insert(std::vector<NotifiInfo>& list, NotifiInfo reminder) {
    auto later = [](const NotifiInfo& a, const NotifiInfo& b) { return a.fires < b.fires; };
    list.insert(std::upper_bound(list.begin(), list.end(), reminder, later), reminder);
}

}  // namespace

void Reminders::add(int64_t user, NotifiInfo reminder, int64_t now) {
    countFired(user, now);
    if (m_fired[user] >= EnoughADay) return;
    remove(user, reminder.id);
    insert(m_pending[user], std::move(reminder));
    schedule(user);
}

void Reminders::schedule(int64_t user) {
    auto &pending = m_pending[user], &scheduled = m_scheduled[user];
    while (!pending.empty()) {
        if (scheduled.size() >= MostScheduled) {
            if (pending.front().fires >= scheduled.back().fires) return;
            scheduled.pop_back();
        }
        insert(scheduled, pending.front());
        pending.erase(pending.begin());
    }
}

void Reminders::countFired(int64_t user, int64_t now) {
    // The reminders of all users count, since they appear on the same device.
    for (auto& [owner, list] : m_scheduled)
        m_fired[user] += int(std::erase_if(list, [now](const NotifiInfo& r) { return r.fires <= now; }));
    if (now - m_dayBegan < Day) return;
    m_fired.clear();
    m_dayBegan = now;
}

void Reminders::remove(int64_t user, int id) {
    auto same = [id](const NotifiInfo& r) { return r.id == id; };
    if (!std::erase_if(m_pending[user], same)) std::erase_if(m_scheduled[user], same);
}

void Reminders::clear() {
    m_pending.clear();
    m_scheduled.clear();
}
