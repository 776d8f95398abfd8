// Draws guilds and their members in lists and on cards.
#pragma once

#include <string>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/GuildRecords.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

class BaseFrame;
class D_EditBox;
class D_Image;

// Here, `banner` is the id of a `T_CorpsBannerInfo`.

// Shows a guild's banner; hides the picture if there is no such banner.
void showBanner(D_Image* picture, int banner);

// Shows a banner, with a glow if it costs sparks.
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
void showMemberCount(D_Canvas* row, int members, int maxMembers);
// A member's office, or else the title for what he has given (`merit`): in "JobLabel" and "JobImg".
void showJob(D_Canvas* row, uint8_t job, int32_t merit);
// Fills a member's row (base/guild_member.xml): name, power, what he has given, and his office or title.
void showMember(D_Canvas* row, const MSG_RESP_CONSORTIAMEMBER_TEMP& member);

// Writes a number into an input box. 0 is only shown as a hint, so that the player needn't delete it first.
void showNumber(D_EditBox* box, int64_t number);

// A row in a list of guilds to join.
struct GuildRow {
    GuildToJoin guild;
    const char (&name)[32];
    int banner;
};
void showGuild(D_Canvas* row, const GuildRow& shown);
// Shows on the button whether the player has applied to the guild. The button is grey if he has, or if
// `Guild::refusal` gives a reason.
void showJoinButton(D_Canvas* button, const GuildToJoin& guild);
// Updates the buttons to join in a whole list, whose rows have the guilds' ids as tags. `guilds` has their
// values by id.
template <class Guilds>
void showJoinButtons(const D_ListBox* list, const Guilds& guilds) {
    for (int i = 0; list && i < list->Count(); ++i) {
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvs");
        if (const auto guild = guilds.find(row->getTag()); guild != guilds.end())
            showJoinButton(row->Find<D_Canvas>("JionCanvs"), GuildToJoin::of(guild->second));
    }
}
// Shows the battle power that applicants need, in a row's or card's "LimitBattlePowerCanvas".
void showNeededPower(D_Canvas* row, int power);

// A guild's card (base/guild_card.xml), which members and other players see.
class GuildCard {
public:
    void attach(BaseFrame* frame, const std::string& canvas);
    void setText();
    void show(const MSG_RESP_CONSORTIAMYSELF& guild);
    void show(const MSG_RESP_RANKCONSORTIA_TEMP& guild, const GuildSeason& season);
    void setNotice(const std::string& notice) { m_notice.SetText(notice); }
    void setWealth(int32_t wealth);
    void stop() { m_banner.stop(); }  // stops the banner's glow

private:
    template <class Record>  // `Record`: either of the record types that `show` takes
    void showSummary(const Record& guild);
    void showSeason(const GuildSeason& season);

    D_Canvas* m_card = nullptr;
    BannerView m_banner;
    PagedText m_notice;
};
