// The editor over the season's map. The player places heroes there, and can give each a talent and an
// inscription. The season lends all of them; the last ones of each kind cost sparks.
#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "Classes/Data/Modes.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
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

    // The player has tapped the map; `square` is null beside all squares, and `at` isn't used.
    void SendHero(engine::Point at, const CellTypeInfo* square);
    void SaveTeam();                    // saves the line-up on the device, unless it is empty
    void RespHeroChampionshipBuyNum();  // called when the player has unlocked an entry
    void Close(bool animated = false) override;

    // --- Taps on entries, which are numbered from 0
    using List = Player_HeroChampionship::Pool;  // each has its own list below the map
    using enum Player_HeroChampionship::Pool;
    void tapEntry(List list, int entry);
    // A tap on the line-up at the right: opens the list of talents or inscriptions for the hero at `place`.
    void equip(List with, int place);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Nobody = -1, Nowhere = 255;
    struct Fighter {
        T_ChampionshipHero row;
        int cell = Nowhere;         // the number of his square, from 1
        std::array<int, 3> gear{};  // ids of the hero's talent and inscription, by `List`; 0: he has none
        Hero* figure = nullptr;     // while the hero is on the map
    };
    // A talent or an inscription.
    struct Gear {
        int id, limit;         // `limit`: how many heroes can have it
        uint32_t title, text;  // ids of texts
        std::string icon;
    };
    static constexpr const char* emptyIcons[] = {"", "ui/res/frame/frame_talent.png",
                                                 "ui/res/frame/frame_posy.png"};  // by `List`
    static_assert(std::size(emptyIcons) == Inscriptions + 1);

    void readSeason();                                           // fills `m_fighters` and `m_gear`
    void loadTeam();                                             // places the saved line-up
    static ChampionshipFighter entryOf(const Fighter& fighter);  // as it is saved
    bool isChanged() const;
    size_t room() const;         // how many heroes the season allows
    int onCell(int cell) const;  // the hero there, or `Nobody`
    void back();                 // leaves the editor; asks first if the heroes on the map aren't saved

    // --- Heroes on the map, by their index in `m_fighters`
    void join(int hero, int cell);
    void leave(int hero);
    void clearTeam();
    void place(int hero);  // shows the hero on his square
    void pick(int hero);   // chooses and marks the hero; `Nobody`: none
    void moveChosen(int cell);
    void refreshChanged();  // shows a change, and enables the button to save

    // --- ChampionshipEditLists.cpp
    D_ListBox* list(List list) const;
    void refresh();                                               // shows all lists
    void buy(List list);                                          // unlocks the next entry
    void give(List list, int entry);                              // gives the entry to the hero `m_equipped`
    int usesLeft(List list, const Gear& gear) const;              // how many more heroes can have `gear`
    const Gear* gearOf(const Fighter& fighter, List list) const;  // null: he has none
    void showHeroes();
    void showGear(List list);
    void showTeam();
    void showHeroTip(int entry);
    void showGearTip(const Gear& gear, D_Control* over);
    void hideTips();

    std::vector<Fighter> m_fighters;          // all heroes of the season
    std::array<std::vector<Gear>, 3> m_gear;  // the season's talents and inscriptions, by `List`
    std::set<int> m_team;                     // heroes on the map, by index
    int m_chosenInList = Nobody;              // the hero chosen in the list
    int m_chosenOnMap = Nobody;               // the hero chosen on the map
    int m_equipped = Nobody;                  // the hero who gets a talent or an inscription
    List m_list = Heroes;                     // the list that is shown
    GuardianPanel m_guardian;
    PickedFigure m_mark;
};
