// The board on which guilds look for members: the player joins a guild from there, or its leader publishes a
// post.
#pragma once

#include <map>

#include "Classes/Net/GuildRecords.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Guild/GuildLook.h"

struct MSG_RESP_CONSORTIA_RECRUITMENT_INFO;
class D_Canvas;
class D_Control;
class D_EditBox;
class D_ListBox;
class MyConsortiaFrame;

class GuildPosts {
public:
    void attach(MyConsortiaFrame* frame);
    void setText();
    void reset();
    void open();
    void hideTip() { m_tip.hide(); }
    void markFull();  // marks `m_appliedTo` as full
    void refreshJoinButtons() { showJoins(m_list, m_posts); }
    // Requests the page again after the guild's own post has expired; the page before if this one had only
    // one post.
    void DoRequestConsortiaRecruiMentInfo();

    void AppendItems_Recruit(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& message);

private:
    void showPost(D_Canvas* row, const GuildPost& post, int32_t seconds);
    void tick(bool unchecked);  // ticks the box "without an application", or clears it
    void publish();
    void showTip(D_Control* beside);
    void join(int32_t guildId);

    MyConsortiaFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_list = nullptr;
    D_EditBox* m_wealth = nullptr;
    Pager m_pager;
    InnerPop m_tip;  // explains the own post
    Countdown m_left;
    std::map<int32_t, GuildPost> m_posts;
    int32_t m_appliedTo = 0;  // the guild that the player has tried to join last from here
    int32_t m_spent = 0;      // wealth that was paid for the own post
    // Whether new members need no application: in the own post, and in the form for the next one.
    bool m_postUnchecked = false, m_formUnchecked = false;
};
