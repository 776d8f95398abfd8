// The map of the war for territory: forts, roads, and the line-ups of the player and his guild. If the player
// taps a fort, a menu offers to send his line-ups there.
//
// TerritoryFrameTroops.cpp draws the line-ups, and TerritoryFrameOrders.cpp has the menu and what it does.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Logic/Territory/GraphRegion.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Territory/FortMenu.h"
#include "Classes/UI/Territory/TerritoryWidgets.h"

class D_ScrollView;
struct MSG_RESP_CONSORTIAMEMBER;

class TerritoryFrame : public BaseFrame {
public:
    TerritoryFrame() : BaseFrame("territory.xml") {}
    static TerritoryFrame* Instance() { return single<TerritoryFrame>(); }

    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    bool IsNoNeedToStore(int state) const override;
    void Update(float seconds);            // once a second
    void repositionSprite(float seconds);  // every frame: moves the line-ups, and updates the map
    void CameraMoveToMyCamp();
    void RespTerritoryUpdateFort(int fort);  // a fort has changed: closes its menu if that is open
    void setMemberNames(const MSG_RESP_CONSORTIAMEMBER& members);  // the names of the guild's members

    void _fortClick(int fort);  // opens the fort's menu
    enum Operator_Error {
        NoError = 0,
        CannotEnter = 1,  // another guild fights for the fort
        NoWay = 2,        // no path leads there over the guild's own forts
        NotOffered = 3    // there is no such line-up, or it fights, is at the fort, or on its way to it
    };
    // Whether a line-up can be sent to the fort whose menu is open. `path` gets the forts on its way there,
    // with both ends; empty if it can't.
    Operator_Error _reconfirmOperatorTeamStatus(int lineup, std::vector<uint8_t>& path);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void _initMapUI();
    void addTiles();
    void refreshMap();    // updates forts and roads if the war has changed
    void openOwnRoads();  // lets paths use only roads between own forts
    void requestLineupCounts();

    // --- TerritoryFrameTroops.cpp. `seconds`: since the last frame
    void showOwnLineups(float seconds);
    void showMemberLineups(float seconds);
    // Returns a member's name; empty if it isn't known yet: then the names are requested.
    std::string nameOf(int64_t userId);

    // --- TerritoryFrameOrders.cpp
    void _optClick(int button);     // handles a tap on a button of the menu, by `FortMenu::Button`
    void _optTeamMenu(int lineup);  // sends a line-up to the chosen fort
    void _hideOperatorBtn();        // closes the menu
    // Returns the middle of a fort's menu. If the menu wouldn't fit into the window there, moves the map.
    engine::Point menuPlace(engine::Point fort);

    D_ScrollView* m_map = nullptr;
    int m_mapNumber = 0;      // the map that is drawn; 0: none
    int m_drawnChanges = -1;  // `ConsortiaTerritoryMgr::changes` when the map was drawn; -1: draw it anew
    TerritoryWidgets m_widgets;
    std::vector<Ty_UI_Troop> m_ownTroops, m_memberTroops;
    std::map<int64_t, std::string> m_names;  // names of the guild's members
    bool m_namesAsked = false;
    ccwalk::GraphRegion m_graph;
    FortMenu m_menu;
    int m_fort = 0;          // the fort whose menu is open; 0: none
    float m_untilCount = 0;  // seconds until the player can request the number of line-ups again
    float m_untilLight = 0;  // seconds until roads are lit anew
};
