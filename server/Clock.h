// The servers' clock, and how long things take.
#pragma once

#include <cstdint>
#include <tuple>

namespace sample {

class World;

// Returns the milliseconds since 1970: time goes on while the servers don't run.
double now();
// Durations in seconds, as in the tables. now() counts milliseconds: `now() + ms(3 * Day)`.
constexpr int32_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr double ms(double seconds) { return seconds * 1'000; }
// Converts a table's duration from seconds to milliseconds. It is cut to `longestWait`, so that tests needn't
// wait.
double seconds(double byTheTables);
extern double longestWait;         // in seconds; 5 unless the program or a test sets it
constexpr double Unlimited = 1e9;  // for `longestWait`: all durations are those of the tables
// Returns the seconds until `end`, rounded up, as the client counts them; 0 if it has passed.
int32_t secondsUntil(double end);

double midnight();  // the next midnight, in milliseconds since 1970
int64_t today();    // in days since 1970
// True at the first call of each day, to renew what is limited by day. `last` stores the day of the last
// call.
bool isNewDay(int64_t& last);
// Refills something that the player uses up, such as attempts: adds one at `next`, then one after each
// `interval` (a table's, in seconds), until `has` is `most`. The time while he was away counts, too. Returns
// whether he has more now.
template <class Count>
bool regain(Count& has, int most, double& next, double interval) {
    const Count before = has;
    for (; has < most && now() >= next; ++has) next += seconds(interval);
    return has != before;
}
// Uses up one attempt, or one of whatever else `regain` refills. The wait for the next one begins now if the
// player had `most`.
template <class Count>
void useUp(Count& has, int most, double& next, double interval) {
    const bool wasFull = has == most;
    --has;
    if (wasFull) next = now() + seconds(interval);
}
// Limits how often a client may request something: up to `atOnce` times at once, then once every `each`
// milliseconds. Each feature derives a struct of its own, which `Account::get` returns.
struct RateLimit {
    // Each allowed request moves this time on by `each`, up to `atOnce` * `each` beyond now().
    double spent = 0;
    bool allows(double each, int atOnce);
    auto fields() { return std::tie(); }  // isn't saved
};

// Sets the servers' calendar; has to be called before the first `now`. `device` is the device's time in
// seconds since 1970; the calendar is ahead of it by at least `ahead` seconds. Returns by how many seconds it
// is ahead. The calendar doesn't go back behind the last minute in which a player was online, even if the
// device's clock was set back: else the player would wait for that time twice.
int64_t wakeClock(World& world, int64_t device, int64_t ahead);

}  // namespace sample
