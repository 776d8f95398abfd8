// A ranking of players that the server keeps, ten a page: with a way to any page, visits to their towns, and
// a menu to befriend them.
//
//     <Canvas Name="RankCanvas" X="20" Y="16" W="920" H="568" Style="base/rank_board.xml"/>
//     m_board.attach(this, "RankCanvas", EntranceRanks, request);     asks for a page by its number
//     m_board.open();                                                  when the screen opens
//     m_board.show(m.page, m.total, players, [&](D_Canvas* row, int i) { … });     when a page has come
//
// A ranking with rows of its own has a layout with the same names; it may do without the menu.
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
    int64_t userId = 0;
    std::string name;
    int64_t points = 0;
    std::string guild;  // its flag flies over the visited town
    uint8_t banner = 0;
    bool isOwnGuild = false;
};

class RankBoard {
public:
    // From a visit the player comes home through this entrance. The screen closes as he leaves.
    void attach(BaseFrame* frame, const std::string& canvas, int entrance,
                std::function<void(int page)> request);
    // Empty, and on its way to the page on which the player stands.
    void open();
    void show(int page, int total, const std::vector<RankedPlayer>& players,
              const std::function<void(D_Canvas* row, int i)>& fillMore = {});
    // For what the player's own place says beside the list.
    void makeRoomForOwn(D_Control* own) { ::makeRoomForOwn(own, m_list, m_own); }
    // The request could not go out.
    void stay();
    Pager& pager() { return m_pager; }

private:
    void fill(D_Canvas* row, int rank, const RankedPlayer& player);
    void visit(const RankedPlayer& player);

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_ListBox* m_list = nullptr;
    int m_own = -1;  // his row on this page
    int m_entrance = 0;
    std::function<void(int)> m_request;
    Pager m_pager;
    PersonMenu m_menu;
};
