// A ranking of players or guilds, ten on a page. It can jump to any page, visit the players' towns, and
// open a menu to befriend them.
//
//     <Canvas Name="RankCanvas" X="20" Y="16" W="920" H="568" Style="base/rank_board.xml"/>
//     m_board.attach(this, "RankCanvas", EntranceRanks, request);     asks for a page by its number
//     m_board.open();                                                  when the screen opens
//     m_board.show(m.page, m.total, players, [&](D_Canvas* row, int i) { … });     when a page has arrived
//
// A ranking whose rows look different needs a layout of its own, with the same names for its controls. The
// menu and the visit buttons may be missing.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Common/RankRow.h"
#include "Classes/UI/Friends/PersonMenu.h"

class D_ListBox;

struct RankedPlayer {
    static constexpr int64_t Guild = -1;
    int64_t userId = 0;  // `Guild`: the row is about a guild
    std::string name;
    int64_t points = 0;
    std::string guild;  // whose flag is shown over the visited town
    uint8_t banner = 0;
    bool isOwnGuild = false;
};

class RankBoard {
public:
    // `canvas` is the board's path in the layout of `frame`. `entrance`: an `E_ChoosePlayerEntrance` for the
    // screen that opens when the player returns from a visit. When he leaves for a visit, `frame` closes.
    // `request` requests a page, which counts from 0; for -1 see `Pager::requestOwnPage`.
    void attach(BaseFrame* frame, const std::string& canvas, int entrance,
                std::function<void(int page)> request);
    // Clears the list, and requests page -1: see `Pager::requestOwnPage`.
    void open();
    // Shows a page. `total`: how many entries the whole ranking has. `fillMore` fills what a row shows
    // besides place, name and points.
    void show(int page, int total, const std::vector<RankedPlayer>& players,
              const std::function<void(D_Canvas* row, int i)>& fillMore = {});
    // `own` shows the rank of the player or his guild below the list. If this page contains that rank, hides
    // `own` and scrolls to the row.
    void makeRoomForOwn(D_Control* own) { ::makeRoomForOwn(own, m_list, m_ownRow); }
    // Called if `request` has sent nothing: the page stays, and the player can request others.
    void cancelRequest();
    Pager& pager() { return m_pager; }

private:
    void fill(D_Canvas* row, int rank, const RankedPlayer& player);
    void visit(const RankedPlayer& player);

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_ListBox* m_list = nullptr;
    int m_ownRow = -1;  // row of the player or his guild on this page; -1: none
    int m_entrance = 0;
    std::function<void(int)> m_request;
    Pager m_pager;
    PersonMenu m_menu;
};
