// Raids as the game server follows them: it names a town, hears what is lost and robbed there, and says how
// it has ended.
#pragma once

#include <map>

#include "server/SampleAccount.h"

class SampleRaid {
public:
    explicit SampleRaid(SampleAccount& player) : m_player(player) {}

    // The answers to a request about other towns; none to others.
    std::vector<std::string> answer(uint16_t request, const std::string& bytes);

    SampleAccount neighbour;  // whose town it is

private:
    std::vector<std::string> town(bool forBattle);
    std::vector<std::string> finish();
    void lose(const std::string& message, bool mine);

    SampleAccount& m_player;
    uint32_t m_raids = 0;
    bool m_begun = false;
    int m_percent = 0;  // destroyed
    bool m_lampFell = false;
    int32_t m_money = 0, m_crystal = 0;
    std::map<int32_t, int> m_theirs, m_ours, m_spells;  // lost and used: how many, or for heroes their level
    std::vector<uint8_t> m_sent;                        // heroes
};
