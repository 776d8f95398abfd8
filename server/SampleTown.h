// Tilda's town as the game server keeps it: what stands where, and what is being worked on.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class SampleTown {
public:
    SampleTown();

    struct Entry {  // as it is sent
        int32_t workTime, stored;
        uint16_t x, y, id;
        uint8_t baseId;
        int8_t level;  // counts from 0; -1 during the first construction
    };
    std::vector<Entry> buildings;
    Entry* find(int32_t id);

    enum Tent : uint8_t { CoinTent = 41, DewTent = 42, ThingsTent = 43 };  // pedlars'
    static constexpr int WorkTime = 5;  // seconds for whatever the builders do; hedges grow at once

    std::vector<std::string> messages(int64_t user) const;
    static constexpr int DrillTime = 4;  // seconds for each soldier

    // The answers to a request about buildings and soldiers; none to others.
    std::vector<std::string> answer(uint16_t request, const std::string& bytes);
    // What is reported by itself, when work has come to its end.
    std::vector<std::string> finished();

private:
    struct Job {
        int32_t building;
        double ends;
        bool removes;
    };
    std::vector<std::string> create(uint8_t kind, uint16_t x, uint16_t y);
    std::vector<std::string> work(Entry& building);
    std::string complete(Entry& building);
    void begin(Entry& building, bool removes);

    std::vector<Job> m_jobs;

    // Who is being trained, in the order of its barracks.
    struct Recruit {
        int32_t barracks, soldier;
        double ends;
    };
    std::vector<std::string> drill(uint16_t request, const std::string& bytes);
    std::vector<Recruit> m_recruits;
};
