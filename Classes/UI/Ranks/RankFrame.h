// The rankings: players by battle power and by races, and guilds. Players can be visited, attacked or
// befriended from here.
#pragma once

#include <array>
#include <map>
#include <string>

#include "Classes/Net/GuildRecords.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Ranks/RankBoard.h"

struct MSG_RESP_RANKCONSORTIA;
struct MSG_RESP_RANKCONSORTIA_EX;
class D_Canvas;

class RankFrame : public FormBase {
public:
    // The rankings, each on a page of its own.
    enum E_RankFrameTab {
        Power = 1,
        Racing = 2,
        RacingInClass = 3,  // only players with the same title
        GuildWealth = 4,
        GuildPower = 5,
        LastTab = GuildPower
    };

    RankFrame() : FormBase("Rank.xml") {}
    static RankFrame* Instance() { return single<RankFrame>(); }

    void Show(E_RankFrameTab tab);
    void ShowFor(const ScreenTarget& target) override;

    // The first two show a page that has arrived. The third stores the guilds' season results, which `view`
    // needs.
    void AppendItem(const MSG_RESP_RANKINFO& page);
    void AppendItemConsortia(const MSG_RESP_RANKCONSORTIA& message);
    void AppendItemConsortiaEx(const MSG_RESP_RANKCONSORTIA_EX& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    struct Board {
        RankBoard list;
        bool asked = false;  // whether a page was requested
    };
    // In all these functions `tab` is an `E_RankFrameTab`.
    Board& board(int tab) { return m_boards[size_t(tab - 1)]; }
    static bool isRacing(int tab) { return tab == Racing || tab == RacingInClass; }
    static std::string canvas(int tab);  // the path of the tab's page in the layout
    void _changeTab(int tab);
    void request(int tab, int page);
    // Show the player, or his guild, below the list. `rank` 0: he isn't ranked, or no page has arrived yet.
    // `nobility`: the number of the player's title, from 1; 0: unknown.
    void showOwn(int tab, int rank, int nobility);
    void showOwnGuild(int tab);
    D_Canvas* fillOwn(int tab, int rank, const std::string& name, const std::string& points);
    void showAward(D_Canvas* row, int tab, int rank);
    static void showBadge(D_Canvas* row, int tab, int nobility, int64_t power);
    void explain(D_Control* icon, int resource);  // a tap on the icon then explains the resource
    void attack(int64_t user);
    void view(int32_t guild);  // opens the window about this guild

    TabStrip m_buttons;  // the buttons at the top: players by battle power, races and guilds
    std::array<Board, LastTab> m_boards;
    int m_tab = Power;                                        // the ranking that is shown
    std::array<int, 3> m_last{Power, Racing, GuildWealth};    // the ranking that each button has shown last
    std::map<int32_t, MSG_RESP_RANKCONSORTIA_TEMP> m_guilds;  // the guilds from all pages so far, by id
    std::map<int32_t, GuildSeason> m_seasons;                 // the guilds' season results, by id
};
