// How guilds and their members look, in every list and on every card.
#pragma once

#include <string>

#include "Classes/Net/GuildRecords.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

class BaseFrame;
class D_EditBox;
class D_Image;
class D_Label;

// Its picture; hidden when there is no such banner.
void showBanner(D_Image* picture, int banner);

// The same on a card of its own, where banners glow that were paid for.
class BannerView {
public:
    void attach(D_Image* picture) { m_picture = picture; }
    void show(int banner);
    void stop() { m_glow.stop(); }
    int banner() const { return m_banner; }

private:
    D_Image* m_picture = nullptr;
    int m_banner = 0;
    Effects m_glow;
};

// "12/25" in a row's or card's "MemberCanvas".
void showMembers(D_Canvas* row, int members, int maxMembers);
// An office, or the title that he has earned with what he gave: in "JobLabel" and "JobImg".
void showJob(D_Canvas* row, uint8_t job, int32_t merit);
// Name, power, what he gave and his place: base/guild_member.xml.
void showMember(D_Canvas* row, const MSG_RESP_CONSORTIAMEMBER_TEMP& member);

// Into a box for typing. 0 is only hinted at, so that nobody has to delete it first.
void showNumber(D_EditBox* box, int64_t number);

// A row of the guilds that one could join.
struct GuildRow {
    int32_t id;
    const char (&name)[32];
    int banner, members, maxMembers, neededPower;
};
void showGuild(D_Canvas* row, const GuildRow& guild);
// Whether he could join, or has asked already.
void showJoin(D_Canvas* button, int32_t guildId, int members, int maxMembers, int neededPower);
// The same for a list, whose rows bear the ids, by what is known of these guilds.
template <class Guilds>
void showJoins(const D_ListBox* list, const Guilds& guilds) {
    for (int i = 0; list && i < list->Count(); ++i) {
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvs");
        if (const auto guild = guilds.find(row->getTag()); guild != guilds.end())
            showJoin(row->Find<D_Canvas>("JionCanvs"), guild->first, guild->second.members,
                     guild->second.maxMembers, guild->second.neededPower);
    }
}
void showNeededPower(D_Canvas* row, int power);

// A guild's card, as members and strangers see it: its looks are base/guild_card.xml.
class GuildCard {
public:
    void attach(BaseFrame* frame, const std::string& canvas);
    void setText();
    void show(const MSG_RESP_CONSORTIAMYSELF& guild);
    void show(const MSG_RESP_RANKCONSORTIA_TEMP& guild, const GuildSeason& season);
    void setNotice(const std::string& notice) { m_notice.SetText(notice); }
    void setWealth(int32_t wealth);
    void stop() { m_banner.stop(); }

private:
    void show(const std::string& name, int banner, int64_t power, int32_t rank);
    void show(const GuildSeason& season);

    D_Canvas* m_card = nullptr;
    BannerView m_banner;
    PagedText m_notice;
};
