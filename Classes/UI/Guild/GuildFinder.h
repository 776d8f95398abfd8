// The pages on which the player finds a guild to join: a list from the server, and a search by name.
#pragma once

#include <map>
#include <vector>

#include "Classes/Net/GuildRecords.h"

struct MSG_RESP_RANKCONSORTIA;
struct MSG_RESP_RANKCONSORTIA_EX;
class D_ListBox;
class MyConsortiaFrame;

class GuildFinder {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();    // empties both lists
    void refresh();  // requests the list
    void openSearch();
    void markFull();            // notes that the guild to which the player has applied last from here is full
    void refreshJoinButtons();  // updates the buttons to join in both lists

    // The first answer has the list or the result of the search, as its `kind` says; the second has the
    // results of these guilds in battles.
    void Server_RespRankConsortia(const MSG_RESP_RANKCONSORTIA& message);
    void Server_RespRankConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& message);

private:
    void search();  // searches for the name that the player has typed
    void showAll(D_ListBox* list, const std::vector<MSG_RESP_RANKCONSORTIA_TEMP>& guilds);
    void join(int32_t guildId);
    void view(int32_t guildId);

    MyConsortiaFrame* m_frame = nullptr;
    D_ListBox *m_listed = nullptr, *m_found = nullptr;  // the server's list, and what the search has found
    std::map<int32_t, MSG_RESP_RANKCONSORTIA_TEMP> m_guilds;  // the guilds in both lists, by id
    std::map<int32_t, GuildSeason> m_seasons;                 // the season results of these guilds, by id
    int32_t m_appliedTo = 0;  // the guild to which the player has applied last from here; 0: none
};
