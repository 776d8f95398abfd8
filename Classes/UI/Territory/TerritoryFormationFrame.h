// The screen over a map with squares, on which the player places his heroes for each of his three line-ups.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/HeroTeams/PickedFigure.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class Hero;
class INode;
struct CellTypeInfo;

class TerritoryFormationFrame : public BaseFrame {
public:
    TerritoryFormationFrame() : BaseFrame("TerritoryFormation.xml") {}
    static TerritoryFormationFrame* Instance() { return single<TerritoryFormationFrame>(); }
    // Whether a hero can fight for territory: a fighting hero who has level 100 or more, or is awakened.
    static bool isEligible(const Hero& hero);
    static bool hasEligibleHero();  // whether the player has such a hero

    void Close(bool animated = false) override;
    // Called when the player touches the map: selects the hero on this square, or places the one that is
    // chosen in the list.
    void SendHero(const CellTypeInfo* square);
    // Called when a new round has begun, in which dead heroes live again.
    void ReviveDeadHeros();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // How many heroes fit into a line-up.
    static constexpr size_t MostHeroes = std::size(MSG_REQUEST_TERRITORY_SET_LINEUP{}.heroes);
    using Place = ConsortiaTerritoryMgr::Place;
    using Places = std::vector<Place>;
    Places& lineup() { return m_lineups[size_t(m_chosenLineup)]; }
    static Places savedLineup(int index);  // the line-up that the server has stored
    // The line-up that was sent, until the server has answered; then the stored one.
    static Places latestLineup(int index);

    void chooseLineup(int index);
    // While the chosen line-up is fighting, it can't change: tells the player so, and returns true.
    bool refusesChanges() const;
    void saveLineup();
    void showLineup();
    void showHeroes();  // shows the heroes in the list
    void showHint();    // how to place heroes, or why some of them can't be chosen
    void showFigures();
    void clearFigures();
    void addFigure(const Place& place);
    void pick(uint32_t hero);  // selects a hero on the map; 0: none

    std::array<Places, ConsortiaTerritoryMgr::Lineups> m_lineups;  // the line-ups with the player's changes
    int m_chosenLineup = 0;
    TabStrip m_tabs;
    HeroList m_heroes;
    GuardianPanel m_guardian;
    uint32_t m_chosenInList = 0, m_chosenOnMap = 0;     // ids of heroes; 0: none
    std::map<uint32_t, engine::Weak<INode>> m_figures;  // the heroes on the map, by id
    PickedFigure m_mark;
};
