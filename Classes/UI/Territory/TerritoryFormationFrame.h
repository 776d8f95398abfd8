// Over the ground with its squares: who is in which of the three line-ups, and where everybody stands.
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
    // Seasoned ones only.
    static bool isEligible(const Hero& hero);
    static bool hasEligibleHero();  // of the player's heroes, who is

    void Close(bool animated = false) override;
    // The ground was touched.
    void SendHero(const CellTypeInfo* square);
    void ReviveDeadHeros();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    static constexpr size_t Most = 6;
    using Place = ConsortiaTerritoryMgr::Place;
    using Places = std::vector<Place>;
    Places& team() { return m_teams[size_t(m_team)]; }
    Places known(int team) const;  // as the server has it

    void chooseTeam(int team);
    bool isBusy();  // says so: it fights, and stays as it is
    void saveTeam();
    void showTeam();
    void showHeroes();
    void showFigures();
    void clearFigures();
    void addFigure(const Place& place);
    void pick(uint32_t hero);  // on the ground; 0: nobody

    std::array<Places, ConsortiaTerritoryMgr::Lineups> m_teams;
    int m_team = 0;
    TabStrip m_tabs;
    HeroList m_heroes;
    GuardianPanel m_guardian;
    uint32_t m_chosenInList = 0, m_chosenOnMap = 0;  // in the list; on the ground
    std::map<uint32_t, engine::Weak<INode>> m_figures;
    PickedFigure m_mark;
};
