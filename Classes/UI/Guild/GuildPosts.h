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
    void markFull();  // notes that the guild to which the player has applied last from here is full
    void refreshJoinButtons() { showJoinButtons(m_list, m_posts); }
    // Requests the page again after the guild's own post has expired; the page before if this one had only
    // one post.
    void DoRequestConsortiaRecruiMentInfo();

    // Shows the page that has arrived, in place of the last one.
    void AppendItems_Recruit(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& message);

private:
    // `ownPostSeconds`: seconds until the post of the player's guild ends.
    void showPost(D_Canvas* row, const GuildPost& post, int32_t ownPostSeconds);
    void setUnchecked(bool unchecked);  // ticks the form's box "without an application", or clears it
    void publish();
    void showTip(D_Control* beside);
    void join(int32_t guildId);

    MyConsortiaFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_list = nullptr;    // the list of posts; null until the page is opened
    D_EditBox* m_wealth = nullptr;  // the form's field for what the guild pays for its post
    Pager m_pager;
    InnerPop m_tip;  // explains the own post
    Countdown m_ownPostTime;
    std::map<int32_t, GuildPost> m_posts;  // by guild
    int32_t m_appliedTo = 0;  // the guild to which the player has applied last from here; 0: none
    int32_t m_spent = 0;      // wealth that was paid for the own post
    // Whether new members need no application: in the own post, and in the form for the next one.
    bool m_postUnchecked = false, m_formUnchecked = false;
};
