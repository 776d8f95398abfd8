// The guilds that a player could join: the strongest in a list, others by name.
#pragma once

#include <map>

#include "Classes/Net/GuildRecords.h"

struct MSG_RESP_RANKCONSORTIA;
struct MSG_RESP_RANKCONSORTIA_EX;
class D_ListBox;
class MyConsortiaFrame;

class GuildFinder {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();
    void refresh();  // asks for the list
    void openSearch();
    void markFull();            // the one that he wanted to join
    void refreshJoinButtons();  // he has asked one, or been refused

    // The list, or what the search has found, by the kind in the answer; then how these have fared.
    void Server_RespRankConsortia(const MSG_RESP_RANKCONSORTIA& message);
    void Server_RespRankConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& message);

private:
    void search();
    void showAll(D_ListBox* list, const std::vector<MSG_RESP_RANKCONSORTIA_TEMP>& guilds);
    void join(int32_t guildId);
    void view(int32_t guildId);

    MyConsortiaFrame* m_frame = nullptr;
    D_ListBox *m_list = nullptr, *m_found = nullptr;
    std::map<int32_t, MSG_RESP_RANKCONSORTIA_TEMP> m_guilds;
    std::map<int32_t, GuildSeason> m_seasons;
    int32_t m_appliedTo = 0;
};
