// The editor over the season's map. The player places heroes there, and can give each a talent and an
// inscription. The season lends all of them; the last ones of each kind cost sparks.
#pragma once

#include <array>
#include <set>

#include "Classes/Data/Modes.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/HeroTeams/PickedFigure.h"

class D_ListBox;
class Hero;
class INode;
struct CellTypeInfo;
struct ChampionshipFighter;

class HeroChampionshipEditFrame : public BaseFrame {
public:
    HeroChampionshipEditFrame() : BaseFrame("HeroChampionshipEdit.xml") {}
    static HeroChampionshipEditFrame* Instance() { return single<HeroChampionshipEditFrame>(); }

    // The player has tapped the map; `square` is null beside all squares.
    void SendHero(engine::Point at, const CellTypeInfo* square);
    void SaveTeam();
    void RespHeroChampionshipBuyNum();
    void Close(bool animated = false) override;

    // The lists. `tapEntry` handles a tap on the lists below, `equip` a tap on the line-up at the right.
    // Entries are numbered from 0.
    enum List { Heroes = 0, Talents = 1, Inscriptions = 2 };
    static constexpr const char* emptyIcons[] = {"", "ui/res/frame/frame_talent.png",
                                                 "ui/res/frame/frame_posy.png"};
    static_assert(std::size(emptyIcons) == Inscriptions + 1);
    void tapEntry(List list, int entry);
    void equip(List with, int place);  // `place` is an entry of the line-up

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Nobody = -1, Nowhere = 255;
    struct Fighter {
        T_ChampionshipHero kind;
        int cell = Nowhere;
        std::array<int, 3> gear{};  // ids of the hero's talent and inscription, by `List`; 0: he has none
        Hero* figure = nullptr;     // while the hero is on the map
    };
    // A talent or an inscription.
    struct Gear {
        int id, limit;  // `limit`: how many heroes can have it
        uint32_t title, text;
        std::string icon;
    };

    void readSeason();
    void loadTeam();
    static ChampionshipFighter entryOf(const Fighter& fighter);  // as it is saved
    bool isChanged() const;
    size_t room() const;         // how many heroes the season allows
    int onCell(int cell) const;  // the hero there, or `Nobody`

    void join(int fighter, int cell);
    void leave(int fighter);
    void place(int fighter);
    void pick(int fighter);
    void refreshChanged();  // shows a change, and enables the button to save
    void back();

    // --- ChampionshipEditLists.cpp
    void refresh();
    void buy(List list);
    void give(List list, int entry);
    int usesLeft(List list, const Gear& gear) const;
    void showHeroes();
    void showGear(List list);
    void showTeam();
    void showHeroTip(int entry);
    void showGearTip(const Gear& gear, D_Control* over);
    void hideTips();
    D_ListBox* list(List list) const;

    std::vector<Fighter> m_fighters;          // all heroes of the season; functions get them by index
    std::array<std::vector<Gear>, 3> m_gear;  // the season's talents and inscriptions, by `List`
    std::set<int> m_team;                     // heroes on the map, by index
    int m_chosenInList = Nobody;              // the hero chosen in the list
    int m_chosenOnMap = Nobody;               // the hero chosen on the map
    int m_equipped = Nobody;                  // the hero who gets a talent or an inscription
    List m_list = Heroes;
    GuardianPanel m_guardian;
    PickedFigure m_mark;
};
