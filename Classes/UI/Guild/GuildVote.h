// The vote for a new leader, which begins when the leader hasn't played for long.
#pragma once

#include <utility>
#include <vector>

#include "Classes/Net/GuildRecords.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/Pager.h"

struct MSG_RESP_CONSORTIAVOTE;
struct MSG_RESP_CONSORTIAVOTEINFO;
class D_Canvas;
class D_ListBox;
class MyConsortiaFrame;

class GuildVote {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();
    void open();

    // Shows the page of candidates that has arrived, in place of the last one.
    void AppendItems_Vote(const MSG_RESP_CONSORTIAVOTEINFO& message);
    // A member has voted.
    void Server_RespConsortiaVote(const MSG_RESP_CONSORTIAVOTE& message);

private:
    void vote(int64_t candidate);
    GuildJob officeOf(int64_t userId) const;  // a candidate's office, which the list's records lack

    MyConsortiaFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_candidates = nullptr;
    std::vector<std::pair<int64_t, int>> m_votes;  // candidates in the list, with their votes
    Pager m_pager;
    Countdown m_left;      // time until the vote ends
    bool m_voted = false;  // whether the player has voted
};
