// The map of the war for territory: forts, roads, and the line-ups of the player and his guild. If the player
// taps a fort, a menu offers to send his line-ups there.
#pragma once

#include <list>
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
    void repositionSprite(float seconds);  // every frame
    void CameraMoveToMyCamp();
    void RespTerritoryUpdateFort(int fort);
    void setMemberNames(const MSG_RESP_CONSORTIAMEMBER& members);  // the names of the guild's members

    enum Operator_Error {
        NoError = 0,
        CannotEnter = 1,  // another guild fights for the fort
        NoWay = 2,        // no path leads there over the guild's own forts
        NotOffered = 3    // there is no such line-up, or it fights, is at the fort, or on its way to it
    };
    // Whether a line-up can be sent to the chosen fort. `way` gets its path there.
    Operator_Error _reconfirmOperatorTeamStatus(int lineup, std::vector<uint8_t>& way);
    void _fortClick(int fort);
    int selected() const { return m_fort; }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void _initMapUI();
    void refreshMap();  // updates roads and forts if the war has changed
    void limitToOwnRoads();
    void _optClick(int tag);        // a button of the menu, by FortMenu::Button
    void _optTeamMenu(int lineup);  // sends a line-up to the chosen fort
    void _hideOperatorBtn();        // closes the menu
    engine::Point menuPlace(engine::Point fort);
    void checkForts();
    void showTroops(float seconds);
    void showMemberLineups(float seconds);
    std::string nameOf(int64_t userId);

    D_ScrollView* m_map = nullptr;
    FortMenu m_menu;
    int m_mapNumber = 0, m_seen = -1;  // m_seen: the value of `changes()` at the last update
    std::list<Ty_UI_Fort> m_forts;
    std::vector<Ty_UI_FortLine> m_lines;
    std::vector<Ty_UI_Troop> m_troops, m_comrades;  // the player's line-ups, and those of his guild
    std::map<int64_t, std::string> m_names;         // names of the guild's members
    bool m_namesAsked = false;
    ccwalk::GraphRegion m_graph;
    int m_fort = 0;          // the chosen fort; 0: none
    float m_untilCheck = 0;  // seconds until the player can request the forts again
    float m_untilLight = 0;  // seconds until roads are drawn anew
};
