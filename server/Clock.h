// What time it is in the valley, and how long things take there.
#pragma once

#include <cstdint>
#include <tuple>

namespace sample {

class World;

// Milliseconds since 1970, so that it goes on while the servers rest.
double now();
// Seconds, as the tables and the calendar count, and the same as now() counts it: `now() + ms(3 * Day)`.
constexpr int32_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr double ms(double seconds) { return seconds * 1'000; }
// So many seconds by the tables, in milliseconds; fewer for whoever doesn't want to wait.
double seconds(double byTheTables);
extern double longestWait;  // in seconds; ./run lets things take their time
// How many seconds are left until then, as the client counts them; never less than none.
int32_t secondsUntil(double end);

double midnight();  // the next one
int64_t today();    // as the days since 1970
// True once a day, for what may be done again then; `last` is when it was asked before.
bool isNewDay(int64_t& last);
// What he has of something comes back up to `most`: the first one at `next`, then one after each interval, also
// while the player was away. True if there is more of it now.
template <class Count>
bool regain(Count& has, int most, double& next, double byTheTables) {
    const Count before = has;
    for (; has < most && now() >= next; ++has) next += seconds(byTheTables);
    return has != before;
}
// For what nobody does for long as fast as his game could ask for it: so many at once, and then one every `each`
// milliseconds.
struct RateLimit {
    double spent = 0;
    bool allows(double each, int atOnce);
    auto fields() { return std::tie(); }  // nothing of it outlives the servers
};

// Sets the servers' calendar, before anybody asks what time it is. `device` is what the device says, and `ahead` how many
// seconds later it shall be at least. Returns how many it is. The valley's clock goes on from where it was left, however
// the device's was set meanwhile: else everything that waits for a moment would wait for the lost time once more.
int64_t wakeClock(World& world, int64_t device, int64_t ahead);

}  // namespace sample
