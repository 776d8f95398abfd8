// Notifications that remind the player of the game: at most three for each user are scheduled, and after
// three in a day no more are added.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct NotifiInfo {
    int id;         // `kind` + `index` of PlatformImpl::CreateNotification
    int64_t fires;  // seconds since 1970
    std::string text;
};

class Reminders {
public:
    // Adds a reminder, or replaces the one with the same id. Times are in seconds since 1970.
    void add(int64_t user, NotifiInfo reminder, int64_t now);
    void remove(int64_t user, int id);
    void clear();

    const std::vector<NotifiInfo>& scheduled(int64_t user) { return m_scheduled[user]; }

private:
    // Counts the reminders that have appeared, and begins a new day if the last one is over.
    void countFired(int64_t user, int64_t now);
    void schedule(int64_t user);

    // By user, and sorted by time. Reminders wait in `m_pending` until they are among the next three.
    std::map<int64_t, std::vector<NotifiInfo>> m_pending, m_scheduled;
    std::map<int64_t, int> m_fired;  // by user: how many have appeared since the day began
    int64_t m_dayBegan = 0;
};
